/*
 * Finds the rectangle that a boundary has to surround, relative to the parent topic. A range of
 * type 'parent' takes the whole branch of that topic; other ranges unite the branches of the
 * covered children and then widen the result by the inner boundaries. The bounds of inner
 * boundaries are read from their figures, so these have to be laid out before the outer one.
 */
import { requireValue } from '../../basics/existence'
import { translate, zeroPoint } from '../../basics/geometry/point'
import { bottomOf, boundsOfRects, leftOf, type Rect, rightOf, topOf, zeroRect } from '../../basics/geometry/rect'
import type { BoundaryContent } from '../figures/boundaryFigure'
import type { RangeAllocation } from '../figures/branch'
import type { BoundaryContext } from '../figures/elementContexts'
import { transposerForGrowthDirection } from '../queries/growthDirections'
import { topicBranchOuterBounds } from '../topic/passes/branchBounds'

/** What a boundary surrounds. Before the covered topics have a place, everything lies at the origin with size 0. */
export function computeBoundaryContent(context: BoundaryContext, isContentValid: boolean): BoundaryContent {
  return context.boundaryFigure.modelAttributes.rangeType === 'parent'
    ? contentOfBranch(context, isContentValid)
    : contentOfChildren(context, isContentValid)
}

function contentOfBranch(
  { boundaryFigure, parentTopicFigure, sheetFigure }: BoundaryContext,
  isContentValid: boolean,
): BoundaryContent {
  let contentBounds: Rect = zeroRect
  // The parent's figure is asked for only here, since its branch is needed for valid content
  // alone.
  if (isContentValid) {
    const { node, branch, viewAttributes } = parentTopicFigure()
    contentBounds = topicBranchOuterBounds(sheetFigure, node, branch, {
      childrenTopics: viewAttributes.visibleChildrenTopics,
      normalBoundaries: viewAttributes.visibleNormalBoundaries,
      summaryTopics: viewAttributes.visibleSummaryTopics,
      calloutId: viewAttributes.visibleCalloutId,
      masterBoundaries: boundaryFigure.viewAttributes.innerBoundaryAllocations.map(({ id }) => id),
    })
  }
  // No child is covered on its own, so the maps stay empty. The directions are fixed, and
  // `computeBoundaryBounds` returns for this range type before it would look at single children.
  return {
    isContentValid,
    contentGrowthDirection: 'right',
    rangeGrowthDirection: 'down',
    offsetForCoveredChildTopicById: new Map(),
    boundsForCoveredChildTopicById: new Map(),
    boundsOfCoveredChildrenTopics: contentBounds,
    contentBounds,
  }
}

function contentOfChildren(
  { boundaryFigure, parentTopicFigure, sheetFigure }: BoundaryContext,
  isContentValid: boolean,
): BoundaryContent {
  const { visibleChildrenTopics, innerBoundaryAllocations } = boundaryFigure.viewAttributes
  const parent = parentTopicFigure()
  // The first covered child decides both directions for the whole range. A range without visible
  // children fails here.
  const firstChildId = requireValue(visibleChildrenTopics[0])
  const { passiveGrowthDirectionForChildTopicById, rangeGrowthDirectionForChildTopicById } = parent.layoutFactors

  // Both maps get their keys in the order of the children, and setting a key again below keeps its
  // place. `outerPaddingsByChild` relies on that order to tell the first child from the last.
  const offsets = new Map(visibleChildrenTopics.map(id => [id, zeroPoint]))
  const bounds = new Map(visibleChildrenTopics.map(id => [id, zeroRect]))
  if (isContentValid) {
    const { offsetForChildTopicById } = parent.branch
    for (const id of visibleChildrenTopics) {
      const offset = offsetForChildTopicById.get(id) ?? zeroPoint
      offsets.set(id, offset)
      // Branch bounds are relative to the child itself: a branch from x = -10 with an offset of 99
      // begins at x = 89 for the parent. A child without a figure counts as a point at its offset.
      bounds.set(id, translate(sheetFigure.topicFigureByTopicId.get(id)?.branch.bounds ?? zeroRect, offset))
    }
  }

  const boundsOfCoveredChildrenTopics = requireValue(boundsOfRects([...bounds.values()]))
  return {
    isContentValid,
    contentGrowthDirection: passiveGrowthDirectionForChildTopicById.get(firstChildId) ?? 'right',
    rangeGrowthDirection: rangeGrowthDirectionForChildTopicById.get(firstChildId) ?? 'down',
    offsetForCoveredChildTopicById: offsets,
    boundsForCoveredChildTopicById: bounds,
    boundsOfCoveredChildrenTopics,
    contentBounds: isContentValid
      ? innerBoundaryAllocations.reduce(
          (rect, allocation) => extendByInnerBoundary(rect, allocation, sheetFigure),
          boundsOfCoveredChildrenTopics,
        )
      : boundsOfCoveredChildrenTopics,
  }
}

/** Before and after the range, an inner boundary counts only where it begins and ends within the outer one. */
function extendByInnerBoundary(
  rect: Rect,
  { id, starts, ends }: RangeAllocation,
  { boundaryFigureByBoundaryId }: BoundaryContext['sheetFigure'],
): Rect {
  const inner = boundaryFigureByBoundaryId.get(id)
  if (!inner) return rect
  // In the transposed frame the range runs from top to bottom, so `starts` and `ends` concern top
  // and bottom whatever the real direction is. Left and right are extended in any case.
  const frame = transposerForGrowthDirection(inner.content.rangeGrowthDirection)
  const own = frame.tRect(rect)
  const added = frame.tRect(inner.bounds)
  const left = Math.min(leftOf(own), leftOf(added))
  const right = Math.max(rightOf(own), rightOf(added))
  // With the range from 0 to 40 and an inner boundary from -9 to 49 that only starts inside, the
  // result goes from -9 to 40.
  const top = starts ? Math.min(topOf(own), topOf(added)) : topOf(own)
  const bottom = ends ? Math.max(bottomOf(own), bottomOf(added)) : bottomOf(own)
  return frame.rRect({ x: left, y: top, width: right - left, height: bottom - top })
}
