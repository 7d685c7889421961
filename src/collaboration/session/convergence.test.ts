/*
 * Lets three simulated pages edit one document in random order, with delays and interruptions,
 * then settles them and compares each page with the server. The choices made here are drawn from a
 * seeded generator, and failures name their seed so that a run can be repeated.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { seededRandom } from '../../../samples/generated'
import { allTopicsWithin } from '../../document/views/queries/traversal'
import { makeRandomEditing } from './randomEditing.fixture'
import { add, documentOn, join, move, remove, rename, serverWith, settle, sketchesOf } from './team.fixture'

// No pass runs by itself here.
beforeAll(() => void vi.useFakeTimers())
afterAll(() => void vi.useRealTimers())

/** Three pages edit at random, and hear of each other at random. */
function faultsOfSession(seed: number): readonly string[] {
  const random = seededRandom(seed)
  const server = serverWith('r(a(a1 a2) b(b1) c d)')
  const pages = [1, 2, 3].map(clientId => join(server, clientId))
  const editing = makeRandomEditing(random)
  // The step from which each page may hear from the server again. A cut at step 40 lasts until
  // step 70, while the page goes on editing.
  const cutUntil = pages.map(() => 0)

  for (let step = 0; step < 120; step++) {
    const index = Math.floor(random() * pages.length)
    const page = pages[index]!
    // One draw picks the action: 40% edit, 10% flush the history, 20% flush the sync, 3% cut the
    // line, and the rest receive or exchange.
    const chance = random()
    if (chance < 0.4) {
      const edit = editing.next(index, page.$doc.value)
      if (edit.kind === 'add') page.edit(add(edit.title, edit.id))
      else if (edit.kind === 'rename') page.edit(rename(edit.id, edit.title))
      else page.edit(edit.kind === 'move' ? move(edit.id, edit.parentId, 0) : remove(edit.id))
    } else if (chance < 0.5) page.history().flushLocalChanges()
    else if (chance < 0.7) page.sync.flush()
    else if (chance < 0.73) cutUntil[index] = step + 30
    else if (step >= cutUntil[index]!) chance < 0.8 ? page.receive() : page.exchange()
  }
  settle(server, pages)

  // Reading fails for an id that is there twice.
  const agreed = documentOn(server)
  const idsOf = ({ sheets }: typeof agreed) =>
    [...allTopicsWithin(sheets.map(sheet => sheet.rootTopic))].map(({ id }) => id)
  for (const page of pages) {
    expect([page.sketch(), idsOf(page.$doc.value)], `seed ${seed}`).toEqual([sketchesOf(agreed), idsOf(agreed)])
  }
  // Agreement alone would not show a loss that all pages share, so the result is also held against
  // the edits made.
  return editing.faultsIn(agreed).map(fault => `seed ${seed}: ${fault}`)
}

test('after random edits all pages agree, and nothing is lost or there twice', () => {
  expect(Array.from({ length: 60 }, (_, seed) => faultsOfSession(seed)).flat()).toEqual([])
})
