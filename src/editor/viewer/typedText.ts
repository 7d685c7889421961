import { filter, map, type Observable, pairwise, type Subscription } from 'rxjs'
import type { SupportingViews } from '../../interaction/handling/supportingViews'
import type { TextInputView } from '../../interaction/text/textInputView'
import type { Rect } from '../../toolkit/geometry/rect'
import { plainTextOf } from '../../toolkit/text/textSpan'
import type { SheetStage } from './sheetStage'
import { roomToRevealIn } from './viewport/viewportChanges'

/** A title grows with each key while the map stays where it is: on a small screen it would soon grow out of view. */
export function keepTypedTextInView(
  $supportingViews: Observable<SupportingViews>,
  { textInputManager, viewport, $shownMetrics }: SheetStage,
): Subscription {
  function areaToSee(title: TextInputView): Rect {
    const room = $shownMetrics.value && roomToRevealIn($shownMetrics.value)
    const isTooWide = !!room && title.width >= room.width
    const isTooHigh = !!room && title.height >= room.height
    const caret = isTooWide || isTooHigh ? textInputManager.areaAtCaret() : null
    const { x, width } = isTooWide && caret ? caret : title
    const { y, height } = isTooHigh && caret ? caret : title
    return { x, y, width, height }
  }

  return $supportingViews
    .pipe(
      map(({ textInputView }) => textInputView),
      pairwise(),
      filter(
        ([before, title]) =>
          before?.active === true &&
          before.id === title?.id &&
          plainTextOf(before.content) !== plainTextOf(title.content),
      ),
    )
    .subscribe(([, title]) => {
      if (title && textInputManager.isActive()) viewport.reveal(areaToSee(title))
    })
}
