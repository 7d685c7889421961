/*
 * Checks when the map follows a title that is moved by something other than typing. Each case
 * sends the same title at two heights and looks at which areas the viewport was asked to reveal.
 */
import { expect, test } from 'vitest'
import type { Rect } from '../../basics/geometry/rect'
import type { SupportingViews } from '../../interaction/handling/supportingViews'
import { publisher, pusher } from '../../toolkit/streams/streams'
import { emptyViewportMetrics } from '../../toolkit/viewport/viewportMetrics'
import type { SheetStage } from './sheetStage'
import { keepTypedTextInView } from './typedText'

// The view is 500 high and the title 20. At 100 or 200 it is inside, at 800 or 900 outside, so
// only the step from 100 to 900 pushes it out.
test.each([
  { what: 'is pushed out of view', from: 100, to: 900, follows: true },
  { what: 'moves within the view', from: 100, to: 200, follows: false },
  { what: 'moves while the person looks elsewhere', from: 800, to: 900, follows: false },
  {
    what: 'is pushed out of view while a finger moves the map',
    from: 100,
    to: 900,
    isMovedByHand: true,
    follows: false,
  },
])('a title that $what by others: the map follows it ($follows)', ({ from, to, isMovedByHand = false, follows }) => {
  const revealed: Rect[] = []
  const $supportingViews = pusher<SupportingViews>()
  keepTypedTextInView($supportingViews, {
    $shownMetrics: publisher({ ...emptyViewportMetrics(), viewportSize: { width: 500, height: 500 } }),
    textInputManager: { isActive: () => true },
    viewport: { isMovedByHand: () => isMovedByHand, reveal: (area: Rect) => revealed.push(area) },
  } as unknown as SheetStage)
  const titleAt = (y: number) => ({ id: 'title', active: true, content: [], x: 0, y, width: 80, height: 20 })
  // The content stays empty, so no step counts as typing. The first title only serves as the one
  // to compare with.
  for (const y of [from, to]) $supportingViews.next({ textInputView: titleAt(y) } as unknown as SupportingViews)
  expect(revealed).toEqual(follows ? [{ x: 0, y: to, width: 80, height: 20 }] : [])
})
