/*
 * Turns a laid-out fishbone into lines: the backbone, the slanted line with arrows that joins a
 * bone to it, and the level lines from a bone to its children. Points are moved by tPoint into a
 * frame where the backbone grows to the right and the bone stands above it, worked out there, and
 * moved back by rPoint. The slanted line and the level lines both build on startOfSlantedLine,
 * which is what makes them meet. Offsets and spacings of the branches must exist before, as the
 * lines are derived from them.
 */
import { mapPathPoints, type Path } from '../../basics/geometry/path'
import { intersectionsOfPathWithSegment } from '../../basics/geometry/pathIntersections'
import { nearestPointTo, type Point, translate } from '../../basics/geometry/point'
import { rightOf, zeroRect } from '../../basics/geometry/rect'
import type { Transposer } from '../../basics/geometry/transposer'
import { invertVector, vectorFor, vectorWithLength } from '../../basics/geometry/vector'
import type { BranchConnectionShape } from '../../layout/figures/branch'
import type { ConnectionShapeContext, TopicContext } from '../../layout/figures/topicContext'
import { oppositeGrowthDirection, transposerForGrowthDirection } from '../../layout/queries/growthDirections'
import { childConnectionEndPoint, connectionPointOnNode } from '../../layout/topic/connections/connectionPoints'
import { topicBranchOuterBoundsOf } from '../../layout/topic/passes/branchBounds'
import type { LineDrawing, ViewRecord } from '../../toolkit/view/viewRecord'
import { shapeViewForLine } from '../../toolkit/view/viewTree'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import { colorOfAxisLine } from '../connections/axisLine'
import {
  computeConnectionLine,
  computeConnectionSourceArrow,
  computeConnectionTargetArrow,
} from '../connections/connectionLines'
import { primaryDirectionOf } from '../dropping/dropTargets'
import { bonePositionOf } from './fishboneDirections'
import { fishboneSlantPoint, headFrameFor } from './fishboneFrames'
import { startOfSlantedLine } from './subBonePlacement'

/**
 * The ids depend on nothing but the ids of the topics, so a line keeps its id from one layout to
 * the next.
 */
export const fishboneConnectionViewIds = {
  backbone: (headId: string) => `fishbone-backbone-line:${headId}`,
  line: (headId: string, boneId: string) => `fishbone-topic-connection:${headId}:${boneId}`,
  sourceArrow: (headId: string, boneId: string) => `fishbone-topic-connection-arrow-start:${headId}:${boneId}`,
  targetArrow: (headId: string, boneId: string) => `fishbone-topic-connection-arrow-end:${headId}:${boneId}`,
  group: (boneId: string) => `fishbone-topic-connection-group:${boneId}`,
}

/** The backbone, from the head to the end of its branch; nothing without bones. */
export function fishHeadBackgroundViews(context: TopicContext): readonly ViewRecord[] {
  const { topicId, topicFigure } = context
  const { node, branch, viewAttributes } = topicFigure
  if (viewAttributes.visibleChildrenTopics.length === 0) return []
  const backbone = primaryDirectionOf(context)
  const frame = headFrameFor(backbone)
  const start = connectionPointOnNode(node, backbone)
  // In the cell of a table the bounds of the branch are those of the cell: the line keeps to the bones.
  const bounds = topicBranchOuterBoundsOf({ sheetFigure: context.sheetFigure, topicFigure, node, branch })
  // In the frame the far end of the branch is its right edge, whichever way the backbone grows,
  // and y = 0 is the level of the head's origin.
  const end = frame.rPoint({ x: rightOf(frame.tRect(bounds)), y: 0 })
  const line = computeConnectionLine({
    ...context,
    connectionPath: [{ moveTo: start }, { lineTo: end }],
    connectionFillPath: viewAttributes.isConnectionLineTapered
      ? taperedLine(start, end, viewAttributes.connectionLineWidth, backbone)
      : null,
  })
  if (line === null) return []
  const id = fishboneConnectionViewIds.backbone(topicId)
  return [shapeViewForLine(id, line, colorOfAxisLine(context), viewAttributes.connectionLineWidth)]
}

/** The slanted line of a bone with its arrows. It belongs to the bone, but looks like the lines of the head. */
export function fishboneBackgroundViews(context: TopicContext): readonly ViewRecord[] {
  const { topicId, topicFigure } = context
  const head = context.parentTopicFigure()
  const offset = head?.branch.offsetForChildTopicById.get(topicId)
  // Without a head, or before the head's branch has an offset for this bone, there is nothing to
  // draw a line to.
  if (!head || !offset) return []
  const { frame, spacingsOfHead } = bonePositionOf(context)
  const offsetInFrame = frame.tPoint(offset)
  // This point is relative to the bone's own origin. It keeps the head's arrow spacing, measured
  // as depth, between the outline and the end of the line.
  const nearNode = translate(pointOnOutline(context, frame), fishboneSlantPoint(spacingsOfHead.arrowSpacing))
  // The backbone lies at y = 0 of the head, which is y = -offsetInFrame.y as seen from the bone.
  // With an offset of -200 and nearNode at y = 30, the line still has to descend 200 - 30 = 170,
  // and so moves about 98 back towards the head.
  const heightOverBackbone = -offsetInFrame.y - nearNode.y
  const end = frame.rPoint(nearNode)
  const start = frame.rPoint(translate(nearNode, fishboneSlantPoint(heightOverBackbone)))

  const { viewAttributes } = head
  const { connectionLineWidth, connectionSourceArrowShapeClass, connectionTargetArrowShapeClass } = viewAttributes
  // The primary direction of a bone leads to the backbone, so its opposite is the way the line
  // runs from start to end. The tapered outline is therefore widest at the backbone.
  const lane = oppositeGrowthDirection(primaryDirectionOf(context))
  // The path runs from the backbone to the bone, which makes the backbone the source and the bone
  // the target.
  const connectionPath: Path = [{ moveTo: start }, { lineTo: end }]
  const lineContext = { ...context, connectionPath, connectionLineWidth }
  const line = computeConnectionLine({
    ...lineContext,
    connectionFillPath: viewAttributes.isConnectionLineTapered
      ? taperedLine(start, end, connectionLineWidth, lane)
      : null,
    connectionLinePattern: viewAttributes.connectionLinePattern,
  })
  const sourceArrow = computeConnectionSourceArrow({
    ...lineContext,
    arrowShapeClass: connectionSourceArrowShapeClass,
  })
  const targetArrow = computeConnectionTargetArrow({
    ...lineContext,
    arrowShapeClass: connectionTargetArrowShapeClass,
  })

  const ids = fishboneConnectionViewIds
  const drawings: readonly (readonly [string, LineDrawing | null])[] = [
    [ids.line(head.topicId, topicId), line],
    [ids.sourceArrow(head.topicId, topicId), sourceArrow],
    [ids.targetArrow(head.topicId, topicId), targetArrow],
  ]
  // Width, pattern and arrow shapes come from the head, but the color is the bone's own.
  const { connectionLineColor } = topicFigure.viewAttributes
  const subviews = drawings.flatMap(([id, drawing]) =>
    drawing ? [shapeViewForLine(id, drawing, connectionLineColor, connectionLineWidth)] : [],
  )
  return [{ id: ids.group(topicId), type: 'group', subviews, ...zeroRect }]
}

/** Goes on into a notch, as that between the legs of a star, until the slanted line meets the outline of the node. */
function pointOnOutline(context: TopicContext, frame: Transposer): Point {
  const { node } = context.topicFigure
  const start = startOfSlantedLine(context, node, frame)
  // Measures how far the connection point lies above the start of the line. For a line that starts
  // at the connection point itself this is 0, and the start is kept.
  const depthOfNotch = start.y - frame.tPoint(connectionPointOnNode(node, primaryDirectionOf(context))).y
  if (depthOfNotch < LEAST_NOTCH) return start
  // The bounding path has its own origin, apart from the topic's by the anchor point. The segment
  // is moved into the coordinates of the path, and the crossing found is moved back.
  const origin = invertVector(node.nodeConnectiveAnchorPoint)
  const from = frame.rPoint(start)
  // A negative depth follows the same slanted line upwards into the node: for a height of 100 it
  // ends 100 higher and about 58 further from the head.
  const to = frame.rPoint(translate(start, fishboneSlantPoint(-node.nodeView.height)))
  const crossings = intersectionsOfPathWithSegment(
    node.nodeConnectiveBoundingPath,
    translate(from, origin),
    translate(to, origin),
    CROSSING_TOLERANCE,
  )
  // The segment can cross the outline several times; the crossing nearest to the start is the
  // first one the line meets. Without a crossing the start is kept.
  const nearest = nearestPointTo(translate(from, origin), crossings)
  return nearest ? frame.tPoint(translate(nearest, node.nodeConnectiveAnchorPoint)) : start
}

const LEAST_NOTCH = 2
const CROSSING_TOLERANCE = 0.01

/** The level line from the slanted line of a bone to one of its children. */
export function fishboneConnectionShape(context: ConnectionShapeContext): BranchConnectionShape {
  const { topicFigure, childOffset, childNode, arrowSpacing } = context
  const { frame, awayFromHead } = bonePositionOf(context)
  const end = childConnectionEndPoint(childOffset, childNode, awayFromHead, arrowSpacing)
  const startOfBone = startOfSlantedLine(context, topicFigure.node, frame)
  // Going down the slanted line by this depth gives a start at the same height as the end, so the
  // line is level. If the bone starts at y = 30 and the child connects at y = 90, the depth is 60
  // and the joint lies about 35 nearer to the head.
  const depth = frame.tPoint(end).y - startOfBone.y
  const start = frame.rPoint(translate(startOfBone, fishboneSlantPoint(depth)))
  return { path: [{ moveTo: start }, { lineTo: end }] }
}

/** The outline of a line that is three times as wide as the line where it starts, and as wide as the line at its end. */
function taperedLine(start: Point, end: Point, lineWidth: number, direction: LinearGrowthDirection): Path {
  const { tPoint, rPoint } = transposerForGrowthDirection(direction)
  const from = tPoint(start)
  const to = tPoint(end)
  const along = vectorFor(to, from)
  // A vector at right angles to the line. It is added on one side of the start and subtracted on
  // the other, so a line width of 2 gives 3 + 3 = 6 at the start against 1 + 1 = 2 at the end.
  const across = vectorWithLength({ x: -along.y, y: along.x }, 1.5 * lineWidth)
  return mapPathPoints(rPoint)([
    { moveTo: translate(from, across) },
    { lineTo: translate(to, -lineWidth / 2) },
    { lineTo: translate(to, lineWidth / 2) },
    { lineTo: vectorFor(from, across) },
    'close',
  ])
}
