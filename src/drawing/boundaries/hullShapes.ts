import { inset, insetsOf } from '../../basics/geometry/insets'
import type { Path } from '../../basics/geometry/path'
import { distanceBetween, type Point, translate } from '../../basics/geometry/point'
import { cornersOf, type Rect, rectOf } from '../../basics/geometry/rect'
import { oppositeGrowthDirection } from '../../layout/queries/growthDirections'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import { BOUNDARY_MARGIN, type BoundaryBodyFrame } from './boundaryBodyShape'
import { convexHullOf } from './convexHull'

/**
 * The corners of a polygon that follows the covered topics on the side of their parent, and is straight on the side
 * towards which they grow.
 */
export function hullOfCoveredTopics(frame: BoundaryBodyFrame): readonly Point[] {
  const direction = frame.context.content.contentGrowthDirection
  return convexHullOf([
    ...cornersOnSide(frame.borderRect, direction),
    ...coveredNodeRects(frame).flatMap(rect => cornersOnSide(rect, oppositeGrowthDirection(direction))),
  ])
}

function cornersOnSide(rect: Rect, side: LinearGrowthDirection): readonly [Point, Point] {
  const { topLeft, topRight, bottomLeft, bottomRight } = cornersOf(rect)
  switch (side) {
    case 'up':
      return [topLeft, topRight]
    case 'down':
      return [bottomLeft, bottomRight]
    case 'left':
      return [topLeft, bottomLeft]
    case 'right':
      return [topRight, bottomRight]
  }
}

/** The nodes of all covered topics and of everything below them, each with the boundary's margin around it. */
function coveredNodeRects({ context, lineWidth }: BoundaryBodyFrame): readonly Rect[] {
  const { topicFigureByTopicId } = context.sheetFigure
  const margin = insetsOf(-(BOUNDARY_MARGIN + lineWidth / 2))
  const contentInset = BOUNDARY_MARGIN + lineWidth
  const { x: left, y: top } = context.content.contentBounds
  const rects: Rect[] = []
  const waiting = coveredTopics(context)
  for (let topic = waiting.pop(); topic; topic = waiting.pop()) {
    const [topicId, anchor] = topic
    const figure = topicFigureByTopicId.get(topicId)
    if (!figure) continue
    const nodeRect = translate(
      rectOf(figure.node.nodeView),
      anchor.x - left + contentInset,
      anchor.y - top + contentInset,
    )
    rects.push(inset(nodeRect, margin))
    for (const [childId, offset] of figure.branch.offsetForChildTopicById) {
      waiting.push([childId, translate(offset, anchor)])
    }
  }
  return rects
}

/** The topics that the boundary itself covers, with their anchor points relative to that of their parent. */
function coveredTopics({ content, boundaryFigure }: BoundaryBodyFrame['context']): [topicId: string, anchor: Point][] {
  // Before the first layout, the figures of the topics are not complete, and nothing is drawn.
  if (!content.isContentValid) return []
  const { rangeType, parentTopicId } = boundaryFigure.modelAttributes
  if (rangeType === 'parent') return [[parentTopicId, { x: 0, y: 0 }]]
  return [...content.offsetForCoveredChildTopicById]
}

const CORNER_RADIUS = 14

export function roundedPolygonPath(corners: readonly Point[]): Path {
  if (corners.length <= 1) return []
  const pieces = corners.map((corner, index) => {
    const next = corners[(index + 1) % corners.length]!
    const length = distanceBetween(corner, next)
    const pointAt = (distance: number): Point => ({
      x: corner.x + ((next.x - corner.x) * distance) / length,
      y: corner.y + ((next.y - corner.y) * distance) / length,
    })
    if (length <= CORNER_RADIUS) {
      const end = { x: (corner.x + next.x) / 2, y: (corner.y + next.y) / 2 }
      return { commands: [{ quadTo: end, cp: corner }], end }
    }
    const end = pointAt(length - CORNER_RADIUS)
    return { commands: [{ quadTo: pointAt(CORNER_RADIUS), cp: corner }, { lineTo: end }], end }
  })
  return [{ moveTo: pieces.at(-1)!.end }, ...pieces.flatMap(({ commands }) => commands), 'close']
}
