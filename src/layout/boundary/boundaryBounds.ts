import { concatInsets, type Insets, zeroInsets } from '../../basics/geometry/insets'
import { bottomOf, leftOf, type Rect, rectOf, rightOf, topOf, unionOfRects } from '../../basics/geometry/rect'
import type { BoundaryLayout, BoundaryTitle } from '../figures/boundaryFigure'
import type { BoundaryBodyContext } from '../figures/elementContexts'
import { transposerForGrowthDirection } from '../queries/growthDirections'
import { maxChildBoundaryOuterPaddings } from './outerPaddings'

/** What the boundary covers with its title, and the room that it therefore needs around the topics inside. */
export function computeBoundaryBounds(
  context: BoundaryBodyContext & { readonly title: BoundaryTitle },
): Pick<BoundaryLayout, 'bounds' | 'outerPaddingsForChildrenTopics' | 'outerPaddingsForChildTopicById'> {
  const { boundaryFigure, content, body, title } = context
  const bodyRect = rectOf(body.bodyView)
  const bounds = boundaryFigure.viewAttributes.prefersHiddenTitle
    ? bodyRect
    : unionOfRects(bodyRect, rectOf(title.titleView))
  if (boundaryFigure.modelAttributes.rangeType === 'parent') {
    return { bounds, outerPaddingsForChildrenTopics: zeroInsets, outerPaddingsForChildTopicById: new Map() }
  }
  return {
    bounds,
    outerPaddingsForChildrenTopics: insetsBetween(bounds, content.boundsOfCoveredChildrenTopics),
    outerPaddingsForChildTopicById: outerPaddingsByChild(bounds, context),
  }
}

/**
 * Every child keeps its distance from the sides of the boundary, the first and the last one also from its ends. Where
 * the user puts topics freely, the boundary reaches from one to the other: only its frame takes room there, and the
 * distance is kept by the summaries outside alone.
 */
function outerPaddingsByChild(
  bounds: Rect,
  { boundaryFigure, parentTopicFigure, sheetFigure, content }: BoundaryBodyContext,
): ReadonlyMap<string, Insets> {
  const { rangeGrowthDirection, boundsForCoveredChildTopicById, contentBounds } = content
  const { innerBoundaryAllocations } = boundaryFigure.viewAttributes
  const { viewAttributes, layoutFactors } = parentTopicFigure()
  const insetsOf = (id: string, childBounds: Rect): Insets => {
    const distances = insetsBetween(bounds, childBounds)
    if (!viewAttributes.isFreePositioningEnabled) return distances
    const frames = concatInsets(
      insetsBetween(bounds, contentBounds),
      maxChildBoundaryOuterPaddings(id, innerBoundaryAllocations, sheetFigure.boundaryFigureByBoundaryId),
    )
    return layoutFactors.passiveGrowthDirectionForChildTopicById.get(id) === 'left'
      ? { ...frames, left: distances.left }
      : { ...frames, right: distances.right }
  }
  const frame = transposerForGrowthDirection(rangeGrowthDirection)
  const lastIndex = boundsForCoveredChildTopicById.size - 1
  return new Map(
    Array.from(boundsForCoveredChildTopicById, ([id, childBounds], index) => {
      const { left, top, right, bottom } = frame.tInsets(insetsOf(id, childBounds))
      return [id, frame.rInsets({ left, top: index === 0 ? top : 0, right, bottom: index === lastIndex ? bottom : 0 })]
    }),
  )
}

function insetsBetween(outer: Rect, inner: Rect): Insets {
  return {
    left: leftOf(inner) - leftOf(outer),
    top: topOf(inner) - topOf(outer),
    right: rightOf(outer) - rightOf(inner),
    bottom: bottomOf(outer) - bottomOf(inner),
  }
}
