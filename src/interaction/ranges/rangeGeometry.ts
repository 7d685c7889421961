import { compactMap } from '../../basics/existence'
import type { Point } from '../../basics/geometry/point'
import { type Rect, rightOf } from '../../basics/geometry/rect'
import type { TopicRangeConstraint } from '../../layout/figures/branch'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { absoluteBoundsOfTopicNode, absoluteBranchBoundsOf } from '../../layout/queries/figureBounds'
import { oppositeGrowthDirection, transposerForSide } from '../../layout/queries/growthDirections'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import { cornerPointOfRectFor } from '../handling/resizeDirections'

// Boundaries and summaries span a range of siblings, with a handle at each of its ends. Everything is reckoned in the
// frame in which the dragged handle lies on the right.

export type RangeHandle = 'start' | 'end'

export const RANGE_HANDLES: readonly RangeHandle[] = ['start', 'end']

/** A range as it is laid out. */
export interface ShownRange {
  readonly parent: TopicFigure
  readonly rangeStart: number
  readonly rangeEnd: number
  /** From the start to the end. */
  readonly growthDirection: LinearGrowthDirection
  /** In sheet coordinates. */
  readonly bounds: Rect
}

function sideOfHandle(growthDirection: LinearGrowthDirection, handle: RangeHandle): LinearGrowthDirection {
  return handle === 'end' ? growthDirection : oppositeGrowthDirection(growthDirection)
}

export function rangeHandlePosition(
  outlineRect: Rect,
  growthDirection: LinearGrowthDirection,
  handle: RangeHandle,
): Point {
  return cornerPointOfRectFor(sideOfHandle(growthDirection, handle), outlineRect)
}

/** The children beyond which the range can't grow, such as those on one side of a map. */
function rangeConstraintContaining({ parent, rangeStart, rangeEnd }: ShownRange): TopicRangeConstraint {
  const { topicRangeConstraints } = parent.supplementaries
  const containing = topicRangeConstraints.find(
    ({ minIndex, maxIndex }) => minIndex <= rangeStart && rangeEnd <= maxIndex,
  )
  return containing ?? { minIndex: 0, maxIndex: parent.viewAttributes.visibleChildrenTopics.length - 1 }
}

/** The children that a handle passes, from the other end of the range to the farthest that it may reach. */
function childrenWithinReach(range: ShownRange, handle: RangeHandle, sheetFigure: SheetFigure): readonly TopicFigure[] {
  const { minIndex, maxIndex } = rangeConstraintContaining(range)
  const children = range.parent.viewAttributes.visibleChildrenTopics
  const ids =
    handle === 'end'
      ? children.slice(range.rangeStart, maxIndex + 1)
      : children.slice(minIndex, range.rangeEnd + 1).reverse()
  return compactMap(ids, id => sheetFigure.topicFigureByTopicId.get(id))
}

/** The bounds with the handle's edge at the pointer, as far as there are topics to take in or to let go. */
export function resizedRangeBounds(
  range: ShownRange,
  handle: RangeHandle,
  pointer: Point,
  sheetFigure: SheetFigure,
): Rect {
  const children = childrenWithinReach(range, handle, sheetFigure)
  const [fixed, farthest] = [children[0], children.at(-1)]
  if (!fixed || !farthest) return range.bounds
  const { tRect, tPoint, rRect } = transposerForSide(sideOfHandle(range.growthDirection, handle))
  const lowerLimit = rightOf(tRect(absoluteBoundsOfTopicNode(fixed)))
  const upperLimit = rightOf(tRect(absoluteBranchBoundsOf(farthest)))
  const edge = Math.max(lowerLimit, Math.min(tPoint(pointer).x, upperLimit))
  const bounds = tRect(range.bounds)
  return rRect({ ...bounds, width: edge - bounds.x })
}

export type RangeChange = { readonly rangeStart: number } | { readonly rangeEnd: number }

/** The range takes in every topic whose anchor point the pointer has reached, and keeps one at least. Null: no change. */
export function rangeChangeForResizeHandleDrop(
  range: ShownRange,
  handle: RangeHandle,
  pointer: Point,
  sheetFigure: SheetFigure,
): RangeChange | null {
  const { tPoint } = transposerForSide(sideOfHandle(range.growthDirection, handle))
  const further = childrenWithinReach(range, handle, sheetFigure).slice(1)
  const firstBeyond = further.findIndex(({ anchorPoint }) => tPoint(anchorPoint).x > tPoint(pointer).x)
  const reached = firstBeyond === -1 ? further.length : firstBeyond
  const { rangeStart, rangeEnd } = range
  if (reached === rangeEnd - rangeStart) return null
  return handle === 'end' ? { rangeEnd: rangeStart + reached } : { rangeStart: rangeEnd - reached }
}
