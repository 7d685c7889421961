/*
 * Checks that hasNotes and the outline agree on what counts as notes: plain text or HTML alone is
 * enough, and two empty strings are none.
 */
import { expect, test } from 'vitest'
import { contextOf } from '../../../editing/context/sketch.fixture'
import { getOutlineModel } from '../outlineModel'
import { hasNotes } from './notesPanel'

test.each([
  [{ text: 'a', html: '' }, true],
  [{ text: null, html: '<p>a</p>' }, true],
  [{ text: '', html: '' }, false],
])('the notes %j count in the menus and in the outline: %s', (notes, isNote) => {
  const context = contextOf('r*', { r: { notes } })
  const [[root]] = getOutlineModel(context.sheet, null).nodes
  expect([hasNotes(context), root?.topicInfos]).toEqual([isNote, isNote ? ['note'] : []])
})
