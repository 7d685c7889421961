/*
 * Makes boundaries selectable, outlines them, and supplies what the shared range code needs to
 * resize them. Hit testing comes in two variants that divide the topics between them, depending on
 * whether their boundaries are drawn over the node. The object boundaryRanges translates between
 * boundaries and the general notion of a range; the handles, the drag and the outline all go
 * through it, which is why the outline follows the handle during a drag.
 */
import { compactMap } from '../../basics/existence'
import { isPointInside } from '../../basics/geometry/rect'
import type { Size } from '../../basics/geometry/size'
import { isBoundaryLocked, isBoundaryUnselectable } from '../../editing/context/lockedObjects'
import { boundaryIdOfPointerTarget } from '../../editing/context/pointerTargets'
import { selectedBoundariesOf } from '../../editing/context/selections'
import { absoluteBodyBoundsOfBoundary, absoluteTitleBoundsOf } from '../../layout/queries/figureBounds'
import { dragSessionOf } from '../handling/dragGesture'
import type { HitTester } from '../handling/hitTesting'
import type { RequestHandler } from '../handling/requestHandler'
import type { SupportingViewComposer } from '../handling/supportingViews'
import { applyPreselectionEffect, makeDefaultOutlineFactory, objectsToOutline } from '../supportingViews/outlines'
import {
  boundsIfBeingResized,
  makeHitTesterForRangeHandles,
  makeRequestHandlerForResizingRanges,
  makeSupportingViewComposerForRangeHandles,
  type RangeKind,
  shownRangeOf,
} from './rangeResizing'

/** For boundaries that lie beneath their parent's node: to be asked after the node. */
export const makeHitTesterForBoundary = (): HitTester => makeBoundaryHitTester(false)

/** For boundaries that are drawn over their parent's node: to be asked before the node. */
export const makeHitTesterForBoundaryOverNode = (): HitTester => makeBoundaryHitTester(true)

function makeBoundaryHitTester(isOverNode: boolean): HitTester {
  return {
    testTopic({ point, sheetFigure, topicFigure: { viewAttributes } }) {
      // Each variant passes over the topics that belong to the other, so a boundary is found at
      // one point of the testing order and not at both.
      if (viewAttributes.isOutOfScope || viewAttributes.areBoundariesOverNode !== isOverNode) return null
      const id = viewAttributes.visibleBoundaries.find(each => {
        const figure = sheetFigure.boundaryFigureByBoundaryId.get(each)
        // The title counts as part of the boundary, even where it lies outside the body. Without a
        // figure there are no parts, and the boundary can't be hit.
        const parts = figure ? [absoluteBodyBoundsOfBoundary(figure), absoluteTitleBoundsOf(figure)] : []
        return parts.some(bounds => isPointInside(point, bounds))
      })
      return id === undefined ? null : { kind: 'boundary', id }
    },
  }
}

export function identifierOfBoundaryOutlineView(boundaryId: string): string {
  return `boundary-outline:${boundaryId}`
}

export function makeSupportingViewComposerForSelectedBoundaries(): SupportingViewComposer {
  return ({ sheetFigure, selection, pointerTarget, editSession, zoomScale, isFocused, lockedObjects }) => {
    const outlined = objectsToOutline(selectedBoundariesOf(selection), boundaryIdOfPointerTarget(pointerTarget))
    const views = compactMap(outlined, ({ id, isPreselected }) => {
      const figure = sheetFigure?.boundaryFigureByBoundaryId.get(id)
      // An unselectable boundary loses only its preselection; if it is already selected, it is
      // still outlined.
      if (!figure || (isPreselected && isBoundaryUnselectable(id, lockedObjects))) return null
      // During a resize the bounds in the session take precedence over the laid-out ones, which
      // change only once the drop has altered the sheet.
      const bounds = boundsIfBeingResized(boundaryRanges, id, editSession) ?? absoluteBodyBoundsOfBoundary(figure)
      const outline = makeDefaultOutlineFactory(zoomScale)(identifierOfBoundaryOutlineView(id), bounds, isFocused)
      return applyPreselectionEffect(outline, isPreselected)
    })
    return { views }
  }
}

/**
 * Serves as the source of the drag session, the kind of the pointer target and the prefix of the
 * handle views' ids, so these agree.
 */
const source = 'boundary-resize-handle'

/**
 * Read only inside functions that run later, so the composer above may refer to it before its
 * declaration.
 */
const boundaryRanges: RangeKind = {
  source,
  selectedIdsOf: selectedBoundariesOf,
  resizableRangeOf(id, sheetFigure) {
    const figure = sheetFigure.boundaryFigureByBoundaryId.get(id)
    // Null here removes the handles, their hit test and the drag at once, since all of them ask
    // for the range first.
    if (!figure || figure.viewAttributes.disablesResizing) return null
    return shownRangeOf(figure, absoluteBodyBoundsOfBoundary(figure), sheetFigure)
  },
  isLocked: isBoundaryLocked,
  targetOfHandle: (boundaryId, orientation) => ({ kind: source, boundaryId, orientation, quickLiftingEnabled: true }),
  handleOfTarget: target =>
    target?.kind === source ? { id: target.boundaryId, orientation: target.orientation } : null,
  // When a drag goes on, way is the running session itself. The fields after the spread have to
  // follow it, or the old bounds would overwrite the new ones.
  sessionOf: (way, { id, orientation, bounds }) => ({
    ...way,
    source,
    sourceBoundaryId: id,
    orientation,
    newBoundaryBounds: bounds,
  }),
  // The reverse of sessionOf: it reads the same three values back, and gives nothing for a session
  // of another source.
  resizeOf(editSession) {
    const session = dragSessionOf(editSession, source)
    return (
      session && { id: session.sourceBoundaryId, orientation: session.orientation, bounds: session.newBoundaryBounds }
    )
  },
  // Every step may fail, for instance when the boundary is gone or can't take the new range. The
  // result is then undefined, and the drop leaves the sheet alone.
  move: (sheet, id, change) => sheet.query({ id })?.asBoundary()?.asMovable(change)?.move().ownerSheet,
  keepsCursorInOtherSessions: false,
}

export function makeHitTesterForBoundaryResizeHandle(handleSize?: Size): HitTester {
  return makeHitTesterForRangeHandles(boundaryRanges, handleSize)
}

export function makeRequestHandlerForResizingSelectedBoundaryByDraggingResizeHandles(): RequestHandler {
  return makeRequestHandlerForResizingRanges(boundaryRanges)
}

export function makeSupportingViewComposerForBoundaryResizeHandles(handleViewSize?: Size): SupportingViewComposer {
  return makeSupportingViewComposerForRangeHandles(boundaryRanges, handleViewSize)
}
