/*
 * Checks that the link reader hands back the same list while no link has changed, and reads a
 * right one otherwise. Each row edits a sheet whose only link is on `a1`, then goes back to the
 * sheet before the edit.
 */
import { expect, test } from 'vitest'
import { requireValue } from '../../basics/existence'
import type { SheetView } from '../../document/views/sheetView'
import { topicOf, updateTopics } from '../../editing/context/sheetChanges'
import { contextOf } from '../../editing/context/sketch.fixture'
import { withLink } from './links.fixture'
import { makeTopicLinkReader, topicLinkEntries } from './topicLinks'

const linked = withLink(contextOf('root(a(a1) b)').sheet, 'a1', { title: 'Card' })
const without = (id: string) => (sheet: SheetView) =>
  requireValue(topicOf(sheet, id)?.asRemovable()).remove().ownerSheet

test.each<[string, (sheet: SheetView) => SheetView, boolean]>([
  ['a new title of the linked topic', sheet => updateTopics(sheet, ['a1'], { title: 'New' }), false],
  ['the removal of another topic', without('b'), false],
  ['a new link', sheet => withLink(sheet, 'b', {}), true],
  ['another address', sheet => updateTopics(sheet, ['a1'], { href: 'https://other.org' }), true],
  ['another card', sheet => withLink(sheet, 'a1', { mode: 'embed' }), true],
  ['the removal of the branch with the link', without('a'), true],
])('the links after %s, and after its undoing', (_, edit, areReadAnew) => {
  const entriesOf = makeTopicLinkReader()
  // Must come before the edited sheet is read, since the reader compares each sheet with the one
  // it was given last.
  const before = entriesOf(linked)
  const edited = edit(linked)
  expect(entriesOf(edited)).toEqual(topicLinkEntries(edited))
  expect(entriesOf(edited) !== before).toBe(areReadAnew)
  // Going back compares in the other direction, so a removed link has to be found again.
  expect(entriesOf(linked)).toEqual(before)
})
