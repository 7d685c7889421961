import { type Point, translate, zeroPoint } from '../../basics/geometry/point'
import type { Rect } from '../../basics/geometry/rect'
import type { StackingOptions } from '../../layout/figures/branch'
import type { BranchContext } from '../../layout/figures/topicContext'
import { arePerpendicularDirections, oppositeGrowthDirection } from '../../layout/queries/growthDirections'
import { BASELINE_SNAP_ESCAPE, BASELINE_SNAP_THRESHOLD, snapOffset } from './baselineSnapping'
import { extraSpacingForCrowdedBranches } from './branchSpacing'
import { type ChildInFrame, childInFrame } from './childInFrame'
import { foldPointBeyond, stackFrameFor } from './growthFrames'

/**
 * Places children one after another, lined up at the distance of the major spacing from their parent. Answers their
 * anchor points relative to the parent's. All is computed in the frame of the stack, where it reads:
 *
 *     ┌────────┐ major  ┌───────┐
 *     │        │╌spacing╌ first │
 *     │ parent ├╌╌╌╌╌╌╌╌└───────┘
 *     │        │        ┌────────┐
 *     └────────┘        │ second │
 *                       └────────┘
 */
export function stackChildBranches(
  context: BranchContext,
  childIds: readonly string[],
  parentBounds: Rect,
  options: StackingOptions,
): ReadonlyMap<string, Point> {
  if (childIds.length === 0) return NO_OFFSETS
  const { primaryGrowthDirection, secondaryGrowthDirection, computeCustomAnchorPoint } = options
  const frame = stackFrameFor(secondaryGrowthDirection, options.passiveGrowthDirectionForEachChildTopic)
  const isPerpendicular = arePerpendicularDirections(primaryGrowthDirection, secondaryGrowthDirection)
  const children = childIds.map(id => childInFrame(context, id, frame, computeCustomAnchorPoint))

  const extraSpacing =
    isPerpendicular && options.enableOutwardOffset !== false
      ? extraSpacingForCrowdedBranches(childIds, secondaryGrowthDirection, context.sheetFigure.topicFigureByTopicId)
      : 0
  const pointOnAxis = foldPointBeyond(parentBounds, primaryGrowthDirection, options.majorSpacing + extraSpacing)
  const parentAnchor = computeCustomAnchorPoint?.(context.node) ?? zeroPoint
  const start = frame.tPoint(translate(pointOnAxis, parentAnchor))
  const nearEdge = start.x + commonIndent(children, frame, options)

  const { positions, length } = positionsOneAfterAnother(children, start.y, options.minorSpacing)
  const placed = isPerpendicular
    ? snappedToAxis(centredOnAxis(positions, start.y, options.minimumBaselineLength), start.y, options)
    : secondaryGrowthDirection === oppositeGrowthDirection(primaryGrowthDirection)
      ? positions.map(position => position - length)
      : positions

  return new Map(
    children.map(({ id, anchor, nodeRect, extent }, index) => {
      const alignedRect = options.contentAlign === 'branchEdge' ? extent : nodeRect
      const x = nearEdge - alignedRect.x - anchor.x
      return [id, frame.rPoint({ x, y: placed[index]! - anchor.y })]
    }),
  )
}

const NO_OFFSETS: ReadonlyMap<string, Point> = new Map()

/** How far the line on which the children stand must keep off, so that none of them reaches back over the start. */
function commonIndent(
  children: readonly ChildInFrame[],
  frame: ReturnType<typeof stackFrameFor>,
  { baseIndent = 0, contentAlign, computeCustomIndent }: StackingOptions,
): number {
  const indents = children.map(({ id, node, branch, nodeRect, branchRect, nearRoom }) => {
    const overhang = contentAlign === 'branchEdge' ? 0 : nodeRect.x - branchRect.x
    return computeCustomIndent?.(id, node, branch, frame) ?? nearRoom + overhang
  })
  return baseIndent + Math.max(...indents)
}

/** The place of each child along the stack, and how long the stack is. */
function positionsOneAfterAnother(
  children: readonly ChildInFrame[],
  start: number,
  minorSpacing: number,
): { readonly positions: readonly number[]; readonly length: number } {
  let next = start
  const positions = children.map(({ extent, margins }) => {
    const position = next - extent.y + margins.top
    next += extent.height + margins.top + margins.bottom + minorSpacing
    return position
  })
  return { positions, length: next - minorSpacing - start }
}

/** The first and the last child equally far from the axis; when they are too near each other, all move apart. */
function centredOnAxis(positions: readonly number[], axis: number, minimumBaselineLength = 0): readonly number[] {
  const first = positions[0]!
  const baseline = positions.at(-1)! - first
  const length = Math.max(baseline, minimumBaselineLength)
  const extraStep = positions.length > 1 ? (length - baseline) / (positions.length - 1) : 0
  return positions.map((position, index) => axis - length / 2 + (position - first) + index * extraStep)
}

function snappedToAxis(
  positions: readonly number[],
  axis: number,
  {
    ignoresBaselineSnapping = false,
    thresholdDistanceForBaselineSnapping: threshold = BASELINE_SNAP_THRESHOLD,
    thresholdDifferenceForEscapingBaselineSnapping: escapeDifference = BASELINE_SNAP_ESCAPE,
  }: StackingOptions,
): readonly number[] {
  if (ignoresBaselineSnapping) return positions
  const distances = positions.map(position => position - axis)
  const shift = snapOffset(distances, threshold, escapeDifference)
  return shift === 0 ? positions : positions.map(position => position - shift)
}
