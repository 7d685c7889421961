import { type Insets, zeroInsets } from '../../basics/geometry/insets'
import { bottomOf, leftOf, type Rect, rectOf, rightOf, topOf, unionOfRects } from '../../basics/geometry/rect'
import type { BoundaryFigure, BoundaryLayout, BoundaryTitle } from '../figures/boundaryFigure'
import type { BoundaryBodyContext } from '../figures/elementContexts'
import { transposerForGrowthDirection } from '../queries/growthDirections'

/** What the boundary covers with its title, and the room that it therefore needs around the topics inside. */
export function computeBoundaryBounds({
  boundaryFigure,
  parentTopicFigure,
  content,
  body,
  title,
}: BoundaryBodyContext & { readonly title: BoundaryTitle }): Pick<
  BoundaryLayout,
  'bounds' | 'outerPaddingsForChildrenTopics' | 'outerPaddingsForChildTopicById'
> {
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
    outerPaddingsForChildTopicById: outerPaddingsByChild(
      bounds,
      content,
      parentTopicFigure().viewAttributes.isFreePositioningEnabled,
    ),
  }
}

/**
 * Every child keeps its distance from the sides of the boundary, the first and the last one also from its ends. Where
 * the user has put topics freely, the boundary reaches from one to the other, and that is no distance to keep.
 */
function outerPaddingsByChild(
  bounds: Rect,
  { rangeGrowthDirection, boundsForCoveredChildTopicById, boundsOfCoveredChildrenTopics }: BoundaryFigure['content'],
  isFreePositioningEnabled: boolean,
): ReadonlyMap<string, Insets> {
  const frame = transposerForGrowthDirection(rangeGrowthDirection)
  const outer = frame.tRect(bounds)
  const lastIndex = boundsForCoveredChildTopicById.size - 1
  return new Map(
    Array.from(boundsForCoveredChildTopicById, ([id, childBounds], index) => {
      const inner = isFreePositioningEnabled ? boundsOfCoveredChildrenTopics : childBounds
      const { left, top, right, bottom } = insetsBetween(outer, frame.tRect(inner))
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
