/*
 * Builds maps from nothing, once by commands and once by typing, and checks that they survive
 * saving and opening. Commands act on the current selection, so the order of the steps decides
 * where a topic, boundary or relationship lands. Ids are read from the selection events, and a
 * topic counts as inserted only when its title is drawn.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { getSkeletonThemeGroups } from '../../src/themes/builtinThemes'
import { NEW_FILE_DEFAULT_COLOR_THEME_ID, NEW_FILE_DEFAULT_SKELETON_THEME_ID } from '../../src/themes/defaultThemes'
import { type OpenHost, openHost } from '../openHost'

let host: OpenHost
beforeAll(async () => {
  host = await openHost()
})
afterAll(() => host.close())

/**
 * Answers an empty text if nothing is selected, which the tests below poll for.
 */
const idOfSelected = async () => ((await host.event('UpdateSelectedTopics')).ids as readonly string[])[0] ?? ''

/** Inserts a topic, names it, and waits until it is drawn. Answers its id. */
async function insert(command: string, title: string): Promise<string> {
  await host.send(command)
  await host.send('FinishEditingTitle')
  // The new topic is still selected after its title field is closed, so this id is its own.
  const id = await idOfSelected()
  await host.send('ChangeTitle', { kind: 'topics', id, title })
  await expect.poll(() => host.placeOf(title)).not.toBeNull()
  return id
}

async function pictureFromTheCenter(): Promise<Buffer> {
  // Selection and scrolling would make two pictures of one map differ, so both are put into the
  // same state first. Only the second picture is answered.
  await host.send('DeselectAll')
  await host.picture()
  await host.send('FocusCenter')
  return host.picture()
}

test('a new map is built by commands, takes every skeleton, and looks the same when it is opened again', async () => {
  await host.open('samples/plain')
  await host.forgetEvents()
  await host.menu('File', 'New')
  await expect.poll(() => host.event('UpdateColorTheme')).toEqual({ colorTheme: NEW_FILE_DEFAULT_COLOR_THEME_ID })
  expect(await host.event('UpdateSkeleton')).toEqual({ skeleton: NEW_FILE_DEFAULT_SKELETON_THEME_ID })
  await host.forgetEvents()
  // Makes the editor report its actions anew after the events were forgotten. A new map has
  // nothing to undo.
  await host.send('SelectAll')
  expect(await host.event('UpdateDisabledActions')).toContain('Undo')

  await host.send('SelectTopic', { id: await idOfSelected() })
  const trip = await insert('AddSubTopic', 'Trip')
  await insert('AddSubTopic', 'Tickets')
  await host.send('AddTopicsTask')
  const hotel = await insert('AddTopicAfter', 'Hotel')
  await host.send('AddMarker', { markerId: 'priority-1' })
  // Extends the selection from Hotel to Tickets, so that boundary and summary span both.
  await host.send('MultiSelectingTopicsByDirection', { direction: 'up' })
  await host.send('AddBoundary')
  await insert('AddSummary', 'Booked')
  await host.send('SelectTopic', { id: trip })
  await insert('AddTopicBefore', 'Packing')
  await host.send('SelectTopic', { id: hotel })
  // Moves to Tickets and then extends down to Hotel, which gives the relationship its two ends.
  await host.send('Navigate', { direction: 'up' })
  await host.send('MultiSelectingTopicsByDirection', { direction: 'down' })
  await host.send('AddRelationship')

  const skeletons = getSkeletonThemeGroups().flatMap(({ items }) => items.map(({ id }) => id))
  // The default comes last, so the map is compared in the look it began with.
  for (const id of [...skeletons.reverse(), NEW_FILE_DEFAULT_SKELETON_THEME_ID]) {
    await host.send('ChangeSkeleton', { id })
    expect(await host.event('UpdateSkeleton')).toEqual({ skeleton: id })
  }

  const built = await pictureFromTheCenter()
  await host.save('Built')
  await host.open('maps/Built')
  await expect.poll(() => host.placeOf('Booked')).not.toBeNull()
  // Compared byte by byte, so a shift of one pixel would fail.
  expect((await pictureFromTheCenter()).equals(built)).toBe(true)
  expect(host.errors).toEqual([])
})

test('what is typed first names a new map or sheet, and a floating topic comes from the menu', async () => {
  await host.open('samples/plain')
  await host.forgetEvents()
  await host.menu('File', 'New')
  // Keys typed before a topic is selected would name nothing.
  await expect.poll(idOfSelected).not.toBe('')
  // The line break presses Enter, which ends the title.
  await host.page.keyboard.type('Harbour\n')
  await expect.poll(() => host.placeOf('Harbour')).not.toBeNull()
  await host.menu('Insert', 'Floating topic')
  await host.page.keyboard.type('Boat\n')
  await expect.poll(() => host.placeOf('Boat')).not.toBeNull()
  // Boat must be a topic of its own and not a new name for Harbour.
  expect(await host.placeOf('Harbour')).not.toBeNull()

  // Otherwise the selection in the first sheet would satisfy the wait below too early.
  await host.forgetEvents()
  await host.menu('Map', 'New sheet')
  await expect.poll(idOfSelected).not.toBe('')
  await host.page.keyboard.type('Crew\n')
  await expect.poll(() => host.placeOf('Crew')).not.toBeNull()
})
