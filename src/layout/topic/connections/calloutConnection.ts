/*
 * Builds the filled wedge that links a callout topic to its parent, both as a shape and as a view
 * to draw. The group function takes the offset that the parent's branch has computed, so the
 * parent must be laid out first. The shape function then works in the parent's coordinates: it
 * finds the tip on the parent's outline, a base point inside the callout and two corners beside
 * that base, and shifts the result by the negated offset. Each step has a fallback for lines that
 * cross no outline, so a path comes out even when the two nodes overlap.
 */
import { requireValue } from '../../../basics/existence'
import { inset, insetsOf } from '../../../basics/geometry/insets'
import { mapPathPoints, type Path, pathForRect } from '../../../basics/geometry/path'
import { intersectionsOfPathWithLine } from '../../../basics/geometry/pathIntersections'
import { controlBoundsOfPath } from '../../../basics/geometry/pathWalk'
import { distanceBetween, nearestPointTo, type Point, translate } from '../../../basics/geometry/point'
import { bottomRightOf, centerOf, type Rect, rectCenteredAt, topLeftOf } from '../../../basics/geometry/rect'
import { closestPointOnSegment } from '../../../basics/geometry/segment'
import { invertVector, lengthOfVector, type Vector, vectorFor } from '../../../basics/geometry/vector'
import { TopicType } from '../../../document/vocabulary/topicType'
import { relativeRectOfSubview } from '../../../toolkit/view/viewTree'
import type { CalloutConnectionGroup, CalloutConnectionShape } from '../../figures/branch'
import type { TopicFigure } from '../../figures/topicFigure'
import type { TopicNode, TopicNodeContent } from '../../figures/topicNode'

const CROSSING_TOLERANCE = 0.01
/** Half the width of the wedge at the callout's edge; deeper inside the callout it grows up to three times that. */
const HALF_WIDTH = 6

/** The wedge that joins a callout to its topic; null for every other topic. */
export function computeCalloutConnectionGroup(context: {
  readonly topicId: string
  readonly topicFigure: Pick<TopicFigure, 'modelAttributes' | 'viewAttributes' | 'node'>
  readonly parentTopicFigure: () => Pick<TopicFigure, 'viewAttributes' | 'node' | 'nodeContent' | 'branch'> | null
}): CalloutConnectionGroup | null {
  const { topicId, topicFigure } = context
  // The type is checked before parentTopicFigure is called, so other topics need no parent here.
  if (topicFigure.modelAttributes.topicType !== TopicType.Callout) return null
  const parent = context.parentTopicFigure()
  if (parent === null) {
    throw new Error('No parent topic figure found when computing the connection group for a callout')
  }
  const { calloutOffset } = parent.branch
  if (calloutOffset === null) {
    throw new Error('No computed offset found when computing the connection group for a callout')
  }
  const calloutConnectionShape = computeCalloutConnectionShape(
    topicFigure.node,
    parent.node,
    parent.nodeContent,
    calloutOffset,
    parent.viewAttributes.usesNodeContentAsCalloutTargetBounds,
  )
  const { path } = calloutConnectionShape
  // The view's frame is the bounds of the path, and the path inside it is moved so that those
  // bounds start at zero. Both must come from the same bounds, or the wedge would be drawn out of
  // place.
  const bounds = requireValue(controlBoundsOfPath(path))
  const color = topicFigure.viewAttributes.calloutConnectionShapeFillColor
  return {
    calloutConnectionShape,
    calloutConnectionView: {
      id: `callout-connection-line:${topicId}`,
      type: 'shape',
      path: movedPath(path, invertVector(topLeftOf(bounds))),
      fillColor: color,
      strokeColor: color,
      lineWidth: 0,
      ...bounds,
    },
  }
}

/**
 * A triangle with its tip on the outline of the parent and its base inside the callout. Computed in the coordinates of
 * the parent, answered in those of the callout.
 *
 *      ╭─────────────╮  callout
 *      ╰──S─────M────╯
 *          ╲   ╱
 *      ╭─────h───────╮  parent
 */
export function computeCalloutConnectionShape(
  calloutNode: Pick<TopicNode, 'nodeView' | 'nodeConnectiveBoundingPath' | 'nodeConnectiveAnchorPoint'>,
  parentNode: Pick<TopicNode, 'nodeView' | 'nodeShape'>,
  parentNodeContent: Pick<TopicNodeContent, 'nodeContentView'>,
  calloutOffset: Point,
  usesNodeContentAsCalloutTargetBounds: boolean,
): CalloutConnectionShape {
  const { width, height } = calloutNode.nodeView
  const calloutOutline = movedPath(
    calloutNode.nodeConnectiveBoundingPath,
    translate(calloutOffset, calloutNode.nodeConnectiveAnchorPoint),
  )
  // Either outline is given in the coordinates of the parent's node view, so the view's own
  // position is added to reach the parent's.
  const target = movedPath(
    usesNodeContentAsCalloutTargetBounds
      ? pathForRect(relativeRectOfSubview(parentNodeContent.nodeContentView.id, parentNode.nodeView))
      : closedOutlineOf(parentNode),
    parentNode.nodeView,
  )
  const parentCenter = centerOf(parentNode.nodeView)

  // Aims from the middle of the callout at the middle of the parent, and takes the crossing on the
  // callout's side. Without a crossing the tip falls back to the parent's center.
  const tip = crossingNearestTo(calloutOffset, target, calloutOffset, parentCenter) ?? parentCenter
  const base = basePoint(tip, rectCenteredAt(calloutOffset, { width, height }))
  const edge = crossingNearestTo(tip, calloutOutline, tip, base) ?? base

  const toEdge = distanceBetween(tip, edge)
  // Widening the base by the ratio of the two distances keeps the wedge HALF_WIDTH to each side
  // where it enters the callout. With the edge 20 from the tip and the base 40, the ratio is 2, so
  // 12 at the base gives 6 at the edge. The cap of 3 stops a tip close to the edge from blowing up
  // the width, and also stands in for a division by zero.
  const halfWidth = HALF_WIDTH * (toEdge === 0 ? 3 : Math.min(3, distanceBetween(tip, base) / toEdge))
  const across = unitNormalOf(vectorFor(base, tip))
  // Pulls a corner back to where the wedge's side meets the callout's outline. If that side misses
  // the outline, the search runs from the corner towards the base, and last the corner stays as it
  // is.
  const cornerOnOutline = (side: number): Point => {
    const corner = { x: base.x + side * halfWidth * across.x, y: base.y + side * halfWidth * across.y }
    return (
      crossingNearestTo(tip, calloutOutline, tip, corner) ??
      crossingNearestTo(corner, calloutOutline, corner, base) ??
      corner
    )
  }
  const path: Path = [{ moveTo: tip }, { lineTo: cornerOnOutline(-1) }, { lineTo: cornerOnOutline(1) }, 'close']
  const toCallout = invertVector(calloutOffset)
  return {
    path: movedPath(path, toCallout),
    anchorPoint: translate(
      { x: Math.min(calloutOffset.x, parentCenter.x), y: Math.min(calloutOffset.y, parentCenter.y) },
      toCallout,
    ),
  }
}

// An open border, such as an underline, does not surround the node.
function closedOutlineOf({ nodeShape: { path, borderPath } }: Pick<TopicNode, 'nodeShape'>): Path {
  // An empty border path has no last command, so it falls back to the node's path as well.
  return borderPath !== undefined && borderPath.at(-1) === 'close' ? borderPath : path
}

/** The point nearest to the tip on the middle line of the callout, half its smaller side away from all edges. */
function basePoint(tip: Point, calloutRect: Rect): Point {
  // Insetting by half the smaller side flattens the rectangle to a segment: 100 by 40 around (0,
  // 0) leaves (-30, 0) to (30, 0).
  const middle = inset(calloutRect, insetsOf(Math.min(calloutRect.width, calloutRect.height) / 2))
  const point = closestPointOnSegment(tip, topLeftOf(middle), bottomRightOf(middle))
  if (point.x !== tip.x || point.y !== tip.y) return point
  // The wedge needs a direction.
  return { x: point.x * (1 - 1e-7), y: point.y * (1 - 1e-7) }
}

function unitNormalOf(v: Vector): Vector {
  // A zero vector has no normal, and dividing by its length would give NaN coordinates, so a fixed
  // direction is used.
  const length = lengthOfVector(v)
  return length === 0 ? { x: 1, y: 0 } : { x: -v.y / length, y: v.x / length }
}

function crossingNearestTo(reference: Point, path: Path, lineStart: Point, lineEnd: Point): Point | null {
  return nearestPointTo(reference, intersectionsOfPathWithLine(path, lineStart, lineEnd, CROSSING_TOLERANCE))
}

function movedPath(path: Path, { x, y }: Vector): Path {
  return mapPathPoints(point => ({ x: point.x + x, y: point.y + y }))(path)
}
