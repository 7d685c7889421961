/*
 * Outlines the topics that a summary covers and lets that range be resized. A summary is selected
 * through its topic, so ids here are those of summary topics, and ordinary topics drop out because
 * they have no summary figure. The object summaryRanges adapts summaries to the shared range code,
 * which supplies the handles, their hit test and the drag. The outline reads the bounds of a
 * running resize through the same object and so moves along with the handle.
 */
import { compactMap } from '../../basics/existence'
import { translate } from '../../basics/geometry/point'
import type { Rect } from '../../basics/geometry/rect'
import type { Size } from '../../basics/geometry/size'
import { isTopicLocked } from '../../editing/context/lockedObjects'
import { plainTopicsOf } from '../../editing/context/selections'
import type { SummaryFigure } from '../../layout/figures/summaryFigure'
import { dragSessionOf } from '../handling/dragGesture'
import type { HitTester } from '../handling/hitTesting'
import type { RequestHandler } from '../handling/requestHandler'
import type { SupportingViewComposer } from '../handling/supportingViews'
import { topicsToOutline } from '../selection/topicOutlines'
import { applyPreselectionEffect, makeDefaultOutlineFactory } from '../supportingViews/outlines'
import {
  boundsIfBeingResized,
  makeHitTesterForRangeHandles,
  makeRequestHandlerForResizingRanges,
  makeSupportingViewComposerForRangeHandles,
  type RangeKind,
  shownRangeOf,
} from './rangeResizing'

/** A summary topic that is selected or pointed at shows which topics it sums up. */
export function makeSupportingViewComposerForSelectedSummaries(): SupportingViewComposer {
  return ({ sheetFigure, selection, pointerTarget, editSession, zoomScale, isFocused }) => {
    // Spares the work on sheets without summaries, and covers a missing sheet figure too.
    if (!sheetFigure?.summaryFigureBySummaryTopicId.size) return {}
    const views = compactMap(topicsToOutline(selection, pointerTarget), ({ id, isPreselected }) => {
      const figure = sheetFigure.summaryFigureBySummaryTopicId.get(id)
      // Topics that aren't summaries end here; compactMap leaves them out.
      if (!figure) return null
      // The session's bounds go first while this summary is being resized; otherwise the covered
      // topics set the outline.
      const bounds = boundsIfBeingResized(summaryRanges, id, editSession) ?? boundsOfCoveredTopics(figure)
      const outline = makeDefaultOutlineFactory(zoomScale)(`summary-outline:${id}`, bounds, isFocused)
      return applyPreselectionEffect(outline, isPreselected)
    })
    return { views }
  }
}

/**
 * The layout keeps these bounds relative to the summary's anchor point; outlines and handles need
 * them in sheet coordinates.
 */
function boundsOfCoveredTopics({ content, anchorPoint }: SummaryFigure): Rect {
  return translate(content.boundsOfCoveredChildrenTopics, anchorPoint)
}

const source = 'summary-resize-handle'

/**
 * Unlike boundaries, summaries keep the resize cursor over a handle while a session of another
 * kind runs.
 */
const summaryRanges: RangeKind = {
  source,
  // A selection that isn't one of plain topics counts as empty, so no handles appear.
  selectedIdsOf: selection => plainTopicsOf(selection) ?? [],
  // The selected ids may be of any topics; having a summary figure is what qualifies one for
  // handles.
  resizableRangeOf(id, sheetFigure) {
    const figure = sheetFigure.summaryFigureBySummaryTopicId.get(id)
    return figure ? shownRangeOf(figure, boundsOfCoveredTopics(figure), sheetFigure) : null
  },
  isLocked: isTopicLocked,
  targetOfHandle: (topicId, orientation) => ({ kind: source, topicId, orientation, quickLiftingEnabled: true }),
  handleOfTarget: target => (target?.kind === source ? { id: target.topicId, orientation: target.orientation } : null),
  // The spread comes first, since way may be the running session with older bounds under the same
  // name.
  sessionOf: (way, { id, orientation, bounds }) => ({
    ...way,
    source,
    sourceTopicId: id,
    orientation,
    newSummaryContentBounds: bounds,
  }),
  // Reads back what sessionOf has stored. A session of another source gives no resize, and the
  // laid-out bounds apply.
  resizeOf(editSession) {
    const session = dragSessionOf(editSession, source)
    return (
      session && {
        id: session.sourceTopicId,
        orientation: session.orientation,
        bounds: session.newSummaryContentBounds,
      }
    )
  },
  // The sheet is reached through the topic of the moved summary. If the summary is gone or can't
  // take the change, the chain ends in undefined and the drop does nothing.
  move: (sheet, id, change) => sheet.query({ id })?.asSummary()?.asMovable(change)?.move().topic.ownerSheet,
  keepsCursorInOtherSessions: true,
}

export function makeHitTesterForSummaryResizeHandle(handleSize?: Size): HitTester {
  return makeHitTesterForRangeHandles(summaryRanges, handleSize)
}

export function makeRequestHandlerForResizingSelectedSummaryByDraggingResizeHandles(): RequestHandler {
  return makeRequestHandlerForResizingRanges(summaryRanges)
}

/**
 * The size given here is that of the drawn handles; the area that reacts is set apart from it, by
 * the size given to the hit tester.
 */
export function makeSupportingViewComposerForSummaryResizeHandles(handleViewSize?: Size): SupportingViewComposer {
  return makeSupportingViewComposerForRangeHandles(summaryRanges, handleViewSize)
}
