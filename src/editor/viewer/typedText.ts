import {
  asapScheduler,
  filter,
  map,
  merge,
  type Observable,
  observeOn,
  pairwise,
  type Subscription,
  withLatestFrom,
} from 'rxjs'
import { isStructurallyEqual } from '../../basics/equality'
import { doRectsIntersect, isRectInside, type Rect, rectOf } from '../../basics/geometry/rect'
import type { SupportingViews } from '../../interaction/handling/supportingViews'
import type { TextInputView } from '../../interaction/text/textInputView'
import { plainTextOf } from '../../toolkit/text/textSpan'
import { visibleAreaOf } from '../../toolkit/viewport/viewportMetrics'
import type { SheetStage } from './sheetStage'
import { roomToRevealIn } from './viewport/viewportChanges'

/** Brings an area into view. Where there is no room for all of it while a title is being typed, the caret goes first. */
export function revealAreaOrCaret(
  { textInputManager, viewport, $shownMetrics }: Pick<SheetStage, 'textInputManager' | 'viewport' | '$shownMetrics'>,
  area: Rect,
): void {
  const room = $shownMetrics.value && roomToRevealIn($shownMetrics.value)
  const isTooWide = !!room && area.width >= room.width
  const isTooHigh = !!room && area.height >= room.height
  const caret = (isTooWide || isTooHigh) && textInputManager.isActive() ? textInputManager.areaAtCaret() : null
  const { x, width } = isTooWide && caret ? caret : area
  const { y, height } = isTooHigh && caret ? caret : area
  viewport.reveal({ x, y, width, height })
}

/**
 * A title grows with each key while the map stays where it is: on a small screen it would soon grow out of view. So would
 * it leave the view when a phone is turned, when a soft keyboard makes the page smaller, or when colleagues add topics
 * above it.
 */
export function keepTypedTextInView(
  $supportingViews: Observable<SupportingViews>,
  stage: Pick<SheetStage, 'textInputManager' | 'viewport' | '$shownMetrics'>,
): Subscription {
  const wasTypedInto = (before: TextInputView, title: TextInputView) =>
    plainTextOf(before.content) !== plainTextOf(title.content)
  const isInView = (title: TextInputView) =>
    !!stage.$shownMetrics.value && isRectInside(visibleAreaOf(stage.$shownMetrics.value), rectOf(title))
  // Who looks elsewhere, or is just moving the map, goes on undisturbed.
  const wasPushedOut = (before: TextInputView, title: TextInputView) =>
    isInView(before) && !isInView(title) && !stage.viewport.isMovedByHand()

  const $title = $supportingViews.pipe(map(({ textInputView }) => textInputView))
  const $changed = $title.pipe(
    pairwise(),
    filter(
      ([before, title]) =>
        before?.active === true &&
        before.id === title?.id &&
        (wasTypedInto(before, title) || wasPushedOut(before, title)),
    ),
    map(([, title]) => title),
  )
  const $resized = stage.$shownMetrics.pipe(
    pairwise(),
    filter(([before, now]) => !isStructurallyEqual(before.viewportSize, now.viewportSize)),
    withLatestFrom($title),
    // Who was looking elsewhere stays there.
    filter(([[before], title]) => !!title && doRectsIntersect(visibleAreaOf(before), title)),
    map(([, title]) => title),
    // Once everybody knows of the new size.
    observeOn(asapScheduler),
  )
  return merge($changed, $resized).subscribe(title => {
    if (title && stage.textInputManager.isActive()) revealAreaOrCaret(stage, rectOf(title))
  })
}
