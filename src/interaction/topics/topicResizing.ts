/*
 * Lets the left or right edge of a selected topic be dragged to change its width. The hit tester
 * offers a handle, a lift on it starts a session, and each drag stores the bounds that the topic
 * would have. The sheet changes only on the drop, which computes the bounds once more from the
 * last point. Until then, other code can ask for the provisional bounds through the session.
 */
import type { Point } from '../../basics/geometry/point'
import { type Rect, rectCenteredAt } from '../../basics/geometry/rect'
import type { EditSession, PointerTarget } from '../../editing/context/editContext'
import { isTopicLocked } from '../../editing/context/lockedObjects'
import { plainTopicsOf } from '../../editing/context/selections'
import { resizeTopic } from '../../editing/dragging/resizedTopics'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { transposerForSide } from '../../layout/queries/growthDirections'
import { absoluteOutlineBoundsOfTopicNode, topicNodesIntersectingWithRect } from '../../layout/queries/topicsInRect'
import { dragSessionOf, dragStartedAt, makeDragRequestHandler } from '../handling/dragGesture'
import type { HitTester, HitTestInput } from '../handling/hitTesting'
import type { RequestHandler } from '../handling/requestHandler'
import type { SupportingViewComposer } from '../handling/supportingViews'

// The width of a selected topic follows its left or right edge.

type Edge = 'left' | 'right'

/** `tolerance` is by how much the pointer may miss an edge sideways, in content units. */
export function makeHitTesterForTopicResizeHandle(tolerance?: number): HitTester {
  return {
    testOthers(hit) {
      const { input, point, sheetFigure, zoomScale, options } = hit
      for (const id of plainTopicsOf(input.selection) ?? []) {
        const figure = sheetFigure.topicFigureByTopicId.get(id)
        if (!figure || figure.viewAttributes.isOutOfScope) continue
        const target = hitTestTopicResizeHandle(point, figure, zoomScale, tolerance)
        // Locks and neighbouring topics are looked at only once the point is at a handle. If
        // either speaks against it, the remaining selected topics still get their turn.
        if (target && !isTopicLocked(id, options.lockedObjects) && !isMeantForTopic(hit, figure)) return target
      }
      return null
    },
  }
}

/**
 * On a topic, its own or the next, only what is close to the edge is the handle's: a short topic that is selected could
 * neither be dragged nor tapped otherwise. A mouse has more room there, as a fold button often covers the outer side.
 */
function isMeantForTopic({ point, pointerType, sheetFigure }: HitTestInput, resized: TopicFigure): boolean {
  const { x, width } = absoluteOutlineBoundsOfTopicNode(resized)
  const distance = Math.min(Math.abs(point.x - x), Math.abs(point.x - x - width))
  // A sixth of the width at most, so a narrow topic keeps at least its middle two thirds. For a
  // mouse, a topic 30 wide gives the handle 5 units from each edge, and one 60 wide gives 8
  // instead of 10. Other pointers get no more than 2.
  if (distance <= Math.min(pointerType === 'mouse' ? 8 : 2, width / 6)) return false
  const spot = rectCenteredAt(point, { width: 1, height: 1 })
  // Asks only for the first topic under the point, as one is enough to decide.
  return !topicNodesIntersectingWithRect(spot, sheetFigure).next().done
}

export function hitTestTopicResizeHandle(
  point: Point,
  figure: TopicFigure,
  zoomScale: number,
  tolerance = 5,
): PointerTarget | null {
  if (!figure.viewAttributes.isNodeWidthCustomizable) return null
  // Grows as the map is zoomed out: 3 units at a scale of 1 or more, 6 at a scale of 0.5.
  const distance = 3 / Math.min(zoomScale, 1)
  const { x, y, width, height } = absoluteOutlineBoundsOfTopicNode(figure)
  if (point.y < y - distance || point.y > y + height + distance) return null
  // The handle is centred that distance outside the outline. With a right edge at 200, a scale of
  // 1 and a tolerance of 5, it reaches from 198 to 208. The tolerance itself isn't scaled.
  const isAt = (edgeX: number) => Math.abs(point.x - edgeX) <= tolerance
  // Where both handles of a very narrow topic cover the point, the left one wins.
  const orientation = isAt(x - distance) ? 'left' : isAt(x + width + distance) ? 'right' : null
  return orientation && { kind: 'topic-resize-handle', topicId: figure.topicId, orientation, quickLiftingEnabled: true }
}

export function makeRequestHandlerForResizingSelectedTopicByDraggingResizeHandles(): RequestHandler {
  return makeDragRequestHandler({
    source: 'topic-resize-handle',
    lift(target, { point, sheetFigure }) {
      if (target.kind !== 'topic-resize-handle') return null
      const figure = sheetFigure.topicFigureByTopicId.get(target.topicId)
      if (!figure) return null
      // Narrows the orientation to the two edges that are handled here; whatever isn't left counts
      // as right.
      const orientation = target.orientation === 'left' ? 'left' : 'right'
      return {
        ...dragStartedAt(point),
        source: 'topic-resize-handle',
        sourceTopicId: figure.topicId,
        orientation,
        newTopicNodeBounds: topicNodeBoundsForResizing(figure, orientation, point),
      }
    },
    drag(session, { point, sheetFigure }) {
      // The figure is looked up anew on each move, as the layout may have changed since the lift.
      // If the topic is gone, there is no new session to return.
      const figure = sheetFigure.topicFigureByTopicId.get(session.sourceTopicId)
      if (!figure) return null
      return { ...session, newTopicNodeBounds: topicNodeBoundsForResizing(figure, session.orientation, point) }
    },
    drop({ sourceTopicId, orientation }, { context, point, sheetFigure }) {
      const figure = sheetFigure.topicFigureByTopicId.get(sourceTopicId)
      if (!figure) return null
      // The bounds come from the point of the drop and not from the session, whose last move may
      // have been elsewhere.
      return {
        sheet: resizeTopic(context.sheet, sheetFigure, figure, topicNodeBoundsForResizing(figure, orientation, point)),
      }
    },
  })
}

/** The outline with one edge at the pointer, as far as the content lets it come. */
export function topicNodeBoundsForResizing(figure: TopicFigure, edge: Edge, pointer: Point): Rect {
  const { tRect, tPoint, rRect } = transposerForSide(edge)
  const bounds = tRect(absoluteOutlineBoundsOfTopicNode(figure))
  // The edge opposite the dragged one stays where it is, and the transposer lets one formula serve
  // both sides. For the right edge of an outline from 100 to 180 with a minimum width of 50, a
  // pointer at 220 gives a width of 120. One at 130 would give 30, so the width stops at 50. A
  // pointer beyond the opposite edge gives a negative difference and ends at the minimum too.
  return rRect({ ...bounds, width: Math.max(tPoint(pointer).x - bounds.x, figure.node.nodeMinimumWidth) })
}

export function absoluteBoundsOfTopicNodeIfBeingResized(
  { topicId }: Pick<TopicFigure, 'topicId'>,
  editSession: EditSession | null,
): Rect | null {
  const session = dragSessionOf(editSession, 'topic-resize-handle')
  // Null for every topic but the one being resized, and for all of them while no such session
  // runs.
  return session?.sourceTopicId === topicId ? session.newTopicNodeBounds : null
}

export function makeSupportingViewComposerForTopicResizeCursor(): SupportingViewComposer {
  return ({ selection, pointerTarget, editSession }) => {
    // The running session counts as well, so the cursor stays the same when the pointer leaves the
    // handle during a drag.
    const isAtHandle =
      pointerTarget?.kind === 'topic-resize-handle' || dragSessionOf(editSession, 'topic-resize-handle')
    return selection?.kind === 'topics' && isAtHandle ? { cursor: 'ew-resize' } : {}
  }
}
