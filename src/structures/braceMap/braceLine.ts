/*
 * Computes the brace that joins a topic to its children. The nodes of the first and last visible
 * child give the vertical extent, and the topic's own edge gives the tip; each half then becomes a
 * centre line and, if tapered, a filled outline, which `connectionViews` turns into shapes. All
 * points are relative to the topic, so the nodes of children are moved by their offsets in the
 * branch first.
 */
import { requireValue } from '../../basics/existence'
import { clockwiseQuarterOvalTo, type Path } from '../../basics/geometry/path'
import { type Point, translate } from '../../basics/geometry/point'
import { bottomOf, centerOf, rectOf, rightOf, topOf } from '../../basics/geometry/rect'
import type { BranchConnectionShape } from '../../layout/figures/branch'
import type { TopicContext } from '../../layout/figures/topicContext'
import type { TopicNode } from '../../layout/figures/topicNode'
import { transposerForSide } from '../../layout/queries/growthDirections'
import type { GroupView, ShapeView } from '../../toolkit/view/viewRecord'
import { connectionViews } from '../connections/connectionLines'
import { primaryDirectionOf } from '../dropping/dropTargets'

const DISTANCE_OF_TIP = 12

/** Relative to the topic's anchor point, which lies elsewhere when the title is not in the middle of the node. */
export function braceAnchorPoint({ nodeView }: TopicNode): Point {
  return { x: 0, y: centerOf(nodeView).y }
}

/** The brace from a topic to its children, in two halves with a color each; nothing without children. */
export function braceMapBackgroundViews(context: TopicContext): readonly GroupView[] {
  const { topicId, topicFigure, sheetFigure } = context
  const { node, branch, viewAttributes } = topicFigure
  const { visibleChildrenTopics, connectableChildrenTopics, connectionLineWidth, isConnectionLineTapered } =
    viewAttributes
  const firstId = visibleChildrenTopics[0]
  const lastId = visibleChildrenTopics.at(-1)
  if (firstId === undefined || lastId === undefined) return []

  const frame = transposerForSide(primaryDirectionOf(context))
  const edge = rightOf(frame.tRect(rectOf(node.nodeView)))
  // Distances are counted in a frame where the children lie to the right, and the point is then
  // turned back, so one formula serves both sides. Only x comes from there; y is set afterwards as
  // given. With an edge at 50 the tip is at 62 in that frame.
  const pointBeyondEdge = (distance: number, y: number): Point => ({ ...frame.rPoint({ x: edge + distance, y: 0 }), y })
  const nodeRectOf = (id: string) => {
    const { nodeView } = requireValue(sheetFigure.topicFigureByTopicId.get(id)).node
    return translate(rectOf(nodeView), requireValue(branch.offsetForChildTopicById.get(id)))
  }
  const first = nodeRectOf(firstId)
  const last = nodeRectOf(lastId)
  // A single child is embraced from its top to its bottom, as its centre alone would leave the
  // brace without height. With several, the arms point at the centres: nodes centred at 20 and 120
  // give just these two values.
  const [top, bottom] = firstId === lastId ? [topOf(first), bottomOf(first)] : [centerOf(first).y, centerOf(last).y]
  const tip = pointBeyondEdge(DISTANCE_OF_TIP, centerOf(node.nodeView).y)
  const reach = branch.majorSpacing - branch.arrowSpacing

  const half = (name: 'upper' | 'lower', y: number, childId: string | undefined): readonly ShapeView[] => {
    const id = `brace-topic-connection-${name}`
    const ids = {
      line: `${id}:${topicId}`,
      sourceArrow: `${id}-arrow-begin:${topicId}`,
      targetArrow: `${id}-arrow-end:${topicId}`,
    }
    // When no child is connectable, both halves take the color of the first visible one.
    const child = sheetFigure.topicFigureByTopicId.get(childId ?? firstId)
    const color = requireValue(child).viewAttributes.connectionLineColor
    return connectionViews(
      context,
      braceHalfLine(tip, pointBeyondEdge(reach, y), connectionLineWidth, isConnectionLineTapered),
      ids,
      color,
    )
  }
  const subviews = [
    ...half('upper', top, connectableChildrenTopics[0]),
    ...half('lower', bottom, connectableChildrenTopics.at(-1)),
  ]
  // Only the height follows the brace; the subviews carry their points relative to the topic, so
  // the group stays at the origin.
  const frameOfGroup = { x: 0, y: 0, width: 0, height: Math.abs(bottom - top) }
  return [{ id: `brace-topic-connection-group:${topicId}`, type: 'group', subviews, ...frameOfGroup }]
}

export function braceHalfLine(tip: Point, end: Point, lineWidth: number, isTapered: boolean): BranchConnectionShape {
  // The path is the centre line in both cases; the outline comes on top for tapered lines.
  const half = { tip, end, ...bendsBetween(tip, end) }
  return { path: braceHalfPath(half), fillPath: isTapered ? braceHalfTaperedOutline(half, lineWidth) : null }
}

/**
 * Half of a brace. It leaves the tip for the spine, runs along it, and turns off to the end of the arm:
 *
 *        ╭── end
 *        │
 *     tip╯
 */
interface BraceHalf {
  readonly tip: Point
  readonly end: Point
  readonly spine: number
  /** Where the spine begins and ends. */
  readonly afterTip: Point
  readonly beforeEnd: Point
}

function bendsBetween(tip: Point, end: Point): Pick<BraceHalf, 'spine' | 'afterTip' | 'beforeEnd'> {
  const spine = (tip.x + end.x) / 2
  // A quarter of the height at most goes to each turn, so that the two never meet and the spine
  // never runs backwards. From (0, 0) to (40, 100) the radius is min(20, 25) = 20, and the spine
  // at x 20 runs from y 20 to 80. At equal heights it is 0, and the half becomes a straight line.
  const radius = Math.min(Math.abs(end.x - tip.x) / 2, Math.abs(end.y - tip.y) / 4)
  const turn = end.y > tip.y ? radius : -radius
  return { spine, afterTip: { x: spine, y: tip.y + turn }, beforeEnd: { x: spine, y: end.y - turn } }
}

function braceHalfPath({ tip, end, spine, afterTip, beforeEnd }: BraceHalf): Path {
  // Each control point is the corner where arm and spine would meet, so the curves leave the ends
  // horizontally and join the spine vertically.
  return [
    { moveTo: tip },
    { quadTo: afterTip, cp: { x: spine, y: tip.y } },
    { lineTo: beforeEnd },
    { quadTo: end, cp: { x: spine, y: end.y } },
  ]
}

/** As thick as the line at both ends, which are round, and four times as thick along the spine. */
function braceHalfTaperedOutline({ tip, end, spine, afterTip, beforeEnd }: BraceHalf, lineWidth: number): Path {
  // The outline goes along one side to the end, round it, and back along the other side. With a
  // line width of 2, h is 4 and p is 1: the spine reaches 4 to each side, 8 in all, and the ends 1
  // up and down. The signs follow the direction of the half, so that each side stays on its own
  // side through both turns; with a fixed sign the two would cross.
  const h = (end.y > tip.y ? 2 : -2) * lineWidth
  const p = ((end.x > tip.x ? 1 : -1) * lineWidth) / 2
  const moved = ({ x, y }: Point, dx: number, dy: number): Point => ({ x: x + dx, y: y + dy })
  const corner = ({ y }: Point): Point => ({ x: spine, y })
  return [
    { moveTo: moved(tip, 0, -p) },
    { quadTo: moved(afterTip, h, -p), cp: moved(corner(tip), h, -p) },
    { lineTo: moved(beforeEnd, h, -p) },
    { quadTo: moved(end, 0, -p), cp: moved(corner(end), h, -p) },
    ...clockwiseQuarterOvalTo(moved(end, p, 0), p, p),
    ...clockwiseQuarterOvalTo(moved(end, 0, p), -p, p),
    { quadTo: moved(beforeEnd, -h, p), cp: moved(corner(end), -h, p) },
    { lineTo: moved(afterTip, -h, p) },
    { quadTo: moved(tip, 0, p), cp: moved(corner(tip), -h, p) },
    ...clockwiseQuarterOvalTo(moved(tip, -p, 0), -p, -p),
    ...clockwiseQuarterOvalTo(moved(tip, 0, -p), p, -p),
  ]
}
