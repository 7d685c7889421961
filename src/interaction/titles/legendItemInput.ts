/*
 * Lays the text input over a legend item while its name is edited. The session gives the marker
 * and the typed text, the drawn legend gives the place and the least size, and the result combines
 * an opaque background, a patch that hides the drawn name and the input itself. Without a session
 * there is no standby input here, just null.
 */
import { pathForRect } from '../../basics/geometry/path'
import { translate } from '../../basics/geometry/point'
import { sizedRectAtOrigin } from '../../layout/queries/figureBounds'
import type { ShapeView } from '../../toolkit/view/viewRecord'
import { relativeRectOfSubview } from '../../toolkit/view/viewTree'
import { opacityPatchOf } from '../supportingViews/previews'
import { type TextInputViewComposer, textInputViewFor, titleSessionOf } from './editingViews'

export const legendItemEditingBackgroundViewId = 'legend-item-edting-background'

/** The legend keeps its size: a longer name grows out of it, on a background of its own. */
export function makeTextInputViewComposerForLegendItem(): TextInputViewComposer {
  return input => {
    const session = titleSessionOf(input, 'legend-item')
    const { legendFigure } = input.sheetFigure
    const textView = session && legendFigure?.content.textViews.get(session.markerId)
    if (!session || !legendFigure || !textView) return null
    const { legendView, viewAttributes } = legendFigure
    // The item's place is relative to the legend, so the legend's own position is added.
    const { x, y } = translate(relativeRectOfSubview(textView.id, legendView), legendView)
    const typed = { ...textView, content: [{ text: session.text }] }
    // The drawn name sets the least size: one 40 wide keeps 40 when 30 are typed, and grows to 55
    // when 55 are.
    const measured = textInputViewFor(typed, textView, 0, input.context.instruments.measureText)
    const background: ShapeView = {
      id: legendItemEditingBackgroundViewId,
      type: 'shape',
      path: pathForRect(sizedRectAtOrigin(measured)),
      fillColor: { ...viewAttributes.backgroundColor, a: 1 },
      x,
      y,
      width: measured.width,
      height: measured.height,
    }
    return {
      views: [background],
      patches: [opacityPatchOf(textView, 0)],
      textInputView: { ...measured, x, y, active: true, readonly: session.committed === true },
    }
  }
}
