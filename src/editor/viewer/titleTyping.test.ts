/*
 * Checks that a figure without the selected topic makes typing await the layout, and that this is
 * told once.
 */
import { expect, test } from 'vitest'
import { contextOf, figureOf } from '../../editing/context/sketch.fixture'
import { makeSheetState } from '../sheets/sheetState'
import { whenTypingAwaitsLayout } from './titleTyping'

test('a figure that comes late, from before an undo, makes the next layout urgent', async () => {
  const { sheet, selection } = contextOf('root(a*)')
  const state = makeSheetState(sheet)
  state.$selection.next(selection)
  state.$sheetFigure.next(figureOf({ sheet }))
  let urgentCount = 0
  whenTypingAwaitsLayout(state).subscribe(() => urgentCount++)
  state.$sheetFigure.next(figureOf(contextOf('root')))
  // A timer runs after the microtasks, so the stream has already told of it by then.
  await new Promise(resolve => setTimeout(resolve))
  expect(urgentCount).toBe(1)
})
