/*
 * Hit tests the legend and its items, and moves the legend by dragging. A press on an unlocked
 * legend opens a drag session with the source 'legend'. While it runs, the sheet stays as it is
 * and the supporting view composer merely patches the legend's view; the drop then writes the new
 * position into the sheet. Preview and drop take their offset from the same session.
 */
import { translate, zeroPoint } from '../../basics/geometry/point'
import { isPointInside } from '../../basics/geometry/rect'
import { isLegendLocked } from '../../editing/context/lockedObjects'
import { relativeRectOfSubview } from '../../toolkit/view/viewTree'
import { dragOffsetOf, dragSessionOf, dragStartedAt, makeDragRequestHandler } from '../handling/dragGesture'
import type { HitTester } from '../handling/hitTesting'
import type { RequestHandler } from '../handling/requestHandler'
import type { SupportingViewComposer } from '../handling/supportingViews'

export function makeHitTesterForLegend(): HitTester {
  return {
    testOthers: ({ point, sheetFigure: { legendFigure } }) =>
      legendFigure && isPointInside(point, legendFigure.legendView) ? { kind: 'legend' } : null,
  }
}

export function makeHitTesterForLegendItem(): HitTester {
  return {
    testOthers({ point, sheetFigure: { legendFigure } }) {
      if (!legendFigure || !isPointInside(point, legendFigure.legendView)) return null
      const { viewAttributes, content, legendView } = legendFigure
      // Where item rectangles overlap, the first in sorted order wins. An item without a view
      // cannot be hit.
      const item = viewAttributes.sortedItems.find(({ id }) => {
        const view = content.itemViews.get(id)
        // The item's rectangle is relative to the legend, so it is shifted by the legend's
        // position before it is compared with the point.
        return view && isPointInside(point, translate(relativeRectOfSubview(view.id, legendView), legendView))
      })
      return item ? { kind: 'legend-item', markerId: item.id } : null
    },
  }
}

export function makeRequestHandlerForMovingLegendByDragging(): RequestHandler {
  return makeDragRequestHandler({
    source: 'legend',
    lift: (target, { point, lockedObjects }) =>
      target.kind === 'legend' && !isLegendLocked(lockedObjects) ? { ...dragStartedAt(point), source: 'legend' } : null,
    drag: session => session,
    drop(session, { context: { sheet }, sheetFigure }) {
      if (!sheetFigure.legendFigure) return null
      // A sheet without a stored position counts from zero: an offset of (30, -10) is stored as it
      // is, while a stored (100, 50) becomes (130, 40).
      const legendPosition = translate(sheet.legendPosition ?? zeroPoint, dragOffsetOf(session))
      return { sheet: sheet.asMutable().attrs({ legendPosition }).commit() }
    },
  })
}

export function makeSupportingViewComposerForMovingLegend(): SupportingViewComposer {
  return ({ sheetFigure, pointerTarget, editSession }) => {
    if (!editSession) return pointerTarget?.kind === 'legend' ? { cursor: 'grab' } : {}
    const session = dragSessionOf(editSession, 'legend')
    const legendView = sheetFigure?.legendFigure?.legendView
    // A running session that is not a legend drag leaves both the view and the cursor alone.
    if (!session || !legendView) return {}
    const { id, type, x, y } = translate(legendView, dragOffsetOf(session))
    return { patches: [{ id, type, x, y, opacity: 0.5 }], cursor: 'grabbing' }
  }
}
