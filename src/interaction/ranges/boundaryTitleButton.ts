/*
 * Offers a button on selected boundaries that have no title, and starts editing the title when it
 * is tapped. The composer and the hit tester both rely on titleButtonsOf for which boundaries
 * qualify and where their buttons stand, so they should be made with the same size and minimum
 * zoom. The tap handler takes the boundary from the pointer target and opens a text edit session,
 * without changing the sheet.
 */
import { compactMap } from '../../basics/existence'
import { translate } from '../../basics/geometry/point'
import { isPointInside, type Rect, topLeftOf } from '../../basics/geometry/rect'
import type { Size } from '../../basics/geometry/size'
import type { Vector } from '../../basics/geometry/vector'
import { isBoundaryLocked } from '../../editing/context/lockedObjects'
import { selectedBoundariesOf } from '../../editing/context/selections'
import { absoluteBodyBoundsOfBoundary } from '../../layout/queries/figureBounds'
import { scaleFactorForReversedZooming } from '../../toolkit/viewport/viewportMetrics'
import type { HitTester } from '../handling/hitTesting'
import type { RequestHandler } from '../handling/requestHandler'
import type { ComposerInput, SupportingViewComposer } from '../handling/supportingViews'
import { MINIMUM_ZOOM_SCALE_FOR_BUTTONS, scaleRectAbout } from '../supportingViews/controlButtons'

// A selected boundary without a title may offer a button that starts one.

export type BoundaryTitleButtonConfiguration = Size & { readonly src: string }

/**
 * Just the part of the composer's input that decides about the buttons, so that the hit tester can
 * put it together from its own input.
 */
type ButtonInput = Pick<ComposerInput, 'sheetFigure' | 'selection' | 'zoomScale' | 'lockedObjects'>

/** From the top left corner of the boundary to the bottom left one of the button, which stands on the outline. */
const BUTTON_OFFSET: Vector = { x: 4, y: -3 }

function titleButtonsOf(
  { sheetFigure, selection, zoomScale = 1, lockedObjects }: ButtonInput,
  { width, height }: Size,
  minZoomScale = MINIMUM_ZOOM_SCALE_FOR_BUTTONS,
): readonly { readonly boundaryId: string; readonly bounds: Rect }[] {
  // The minimum itself is excluded, as with the other buttons that use this limit.
  if (zoomScale <= minZoomScale) return []
  return compactMap(selectedBoundariesOf(selection), boundaryId => {
    const figure = sheetFigure?.boundaryFigureByBoundaryId.get(boundaryId)
    if (!figure?.viewAttributes.titleTextEditable || figure.modelAttributes.title) return null
    if (isBoundaryLocked(boundaryId, lockedObjects)) return null
    // The bottom left corner of the button. For a boundary whose top left corner is at (100, 50)
    // it is (104, 47).
    const foot = translate(topLeftOf(absoluteBodyBoundsOfBoundary(figure)), BUTTON_OFFSET)
    // The y axis points down, so the height is subtracted to put the button above its foot: with a
    // foot at y = 47 and a height of 20, it spans 27 to 47.
    const unscaled = { x: foot.x, y: foot.y - height, width, height }
    // Scaling about the foot leaves that corner in place, so the button grows up and to the right
    // and never slides over the outline. At a scale of 2 the same button spans 7 to 47.
    return { boundaryId, bounds: scaleRectAbout(unscaled, scaleFactorForReversedZooming(zoomScale), foot) }
  })
}

export function makeSupportingViewComposerForAddingBoundaryTitleButton(
  button: BoundaryTitleButtonConfiguration,
  minZoomScale?: number,
): SupportingViewComposer {
  return input => {
    const { pointerTarget, editSession, isFocused = true } = input
    // The buttons give way to any edit session, including the one they start, and to a loss of
    // focus. An unknown focus counts as focused.
    const buttons = editSession || !isFocused ? [] : titleButtonsOf(input, button, minZoomScale)
    // The id is compared with the buttons shown, because a pointer target may name a boundary
    // whose button is not there; the cursor then stays as it is.
    const pointedId = pointerTarget?.kind === 'boundary-adding-title-button' ? pointerTarget.boundaryId : null
    return {
      views: buttons.map(({ boundaryId, bounds }) => ({
        id: `boundary-adding-title-button: ${boundaryId}`,
        type: 'image',
        src: button.src,
        ...bounds,
      })),
      cursor: buttons.some(({ boundaryId }) => boundaryId === pointedId) ? 'pointer' : null,
    }
  }
}

export function makeHitTesterForAddingBoundaryTitleButton(
  button: BoundaryTitleButtonConfiguration,
  minZoomScale?: number,
): HitTester {
  return {
    testOthers({ input: { selection }, point, sheetFigure, zoomScale, options: { lockedObjects } }) {
      const buttons = titleButtonsOf({ sheetFigure, selection, zoomScale, lockedObjects }, button, minZoomScale)
      // The whole image reacts; there is no separate hit region.
      const hit = buttons.find(({ bounds }) => isPointInside(point, bounds))
      return hit ? { kind: 'boundary-adding-title-button', boundaryId: hit.boundaryId } : null
    },
  }
}

export function makeRequestHandlerForStartEditingBoundaryTitleBySingleTappingAddButton(): RequestHandler {
  return (request, context, { lockedObjects }) => {
    const { sheet, pointerTarget, editSession } = context
    if (request.kind !== 'tap' || editSession || pointerTarget?.kind !== 'boundary-adding-title-button') return context
    const { boundaryId } = pointerTarget
    // Existence and lock are checked again here, as the handler relies on the pointer target and
    // not on titleButtonsOf.
    const boundary = sheet.query({ id: boundaryId })?.asBoundary()
    if (!boundary || isBoundaryLocked(boundaryId, lockedObjects)) return context
    const text = boundary.title ?? ''
    return { ...context, editSession: { kind: 'text-edit', source: 'boundary-title', boundaryId, text } }
  }
}
