import { type Insets, zeroInsets } from '../../basics/geometry/insets'
import type { BoundaryFigure } from '../figures/boundaryFigure'
import type { InsetsByTopicId, RangeAllocation } from '../figures/branch'
import type { FigureLookup } from '../figures/sheetFigure'
import type { TopicContext } from '../figures/topicContext'
import { transposerForGrowthDirection } from '../queries/growthDirections'

type PaddedBoundary = Pick<BoundaryFigure, 'content' | 'outerPaddingsForChildTopicById'>

/** Per visible child of a topic, the room that the boundaries around it need. */
export function computeTopicOuterPaddings({
  topicFigure,
  sheetFigure,
}: Pick<TopicContext, 'topicFigure' | 'sheetFigure'>): InsetsByTopicId {
  const { visibleChildrenTopics, boundaryAllocationStackForChildTopicById: stacks } = topicFigure.viewAttributes
  return new Map(
    visibleChildrenTopics.map(childId => [
      childId,
      maxChildBoundaryOuterPaddings(childId, stacks.get(childId) ?? [], sheetFigure.boundaryFigureByBoundaryId),
    ]),
  )
}

/**
 * The largest paddings that boundaries ask for on each side of a child; before and after it only where a boundary
 * begins or ends there. Nested boundaries don't add up: an outer one has made room for the inner ones itself.
 */
export function maxChildBoundaryOuterPaddings(
  childId: string,
  allocations: readonly RangeAllocation[],
  boundaryFigures: FigureLookup<PaddedBoundary>,
): Insets {
  let largest: Insets = zeroInsets
  for (const { id, starts, ends } of allocations) {
    const figure = boundaryFigures.get(id)
    const paddings = figure?.outerPaddingsForChildTopicById.get(childId)
    if (!figure || !paddings) continue
    const frame = transposerForGrowthDirection(figure.content.rangeGrowthDirection)
    const known = frame.tInsets(largest)
    const asked = frame.tInsets(paddings)
    largest = frame.rInsets({
      left: Math.max(known.left, asked.left),
      top: starts ? Math.max(known.top, asked.top) : known.top,
      right: Math.max(known.right, asked.right),
      bottom: ends ? Math.max(known.bottom, asked.bottom) : known.bottom,
    })
  }
  return largest
}
