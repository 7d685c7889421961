import type { LayoutFactorsContext } from '../layout/figures/topicContext'
import type { TopicFigure } from '../layout/figures/topicFigure'
import { ALL_GROWTH_DIRECTIONS, type GrowthDirection } from '../toolkit/vocabulary/growthDirection'

// For structures that stand on one side of their topic, and have a class for each side.

export type Side = 'left' | 'right'
export type SideByClass = ReadonlyMap<string | null, Side>

/** Where the topic's children stand; null when it can grow to neither side. */
export function sideOfTopic({ constraints, topicFigure }: LayoutFactorsContext, sideByClass: SideByClass): Side | null {
  const { allowedGrowthDirections, preferredGrowthDirections = ALL_GROWTH_DIRECTIONS } = constraints()
  const { userSpecifiedStructureClass, validatedSkeletonRecommendedStructureClass } = topicFigure.extendedAttributes
  return sideForSnappingOffsets(
    allowedGrowthDirections,
    preferredGrowthDirections,
    sideByClass.get(userSpecifiedStructureClass) ?? null,
    sideByClass.get(validatedSkeletonRecommendedStructureClass) ?? null,
  )
}

/** Where the children of a topic of another structure would stand if it took this one. */
export function sideForNewcomer(
  { extendedAttributes, layoutFactors }: TopicFigure,
  sideByClass: SideByClass,
): Side | null {
  return sideForSnappingOffsets(
    layoutFactors.allowedGrowthDirections,
    layoutFactors.preferredGrowthDirections ?? ALL_GROWTH_DIRECTIONS,
    null,
    sideByClass.get(extendedAttributes.validatedSkeletonRecommendedStructureClass) ?? null,
  )
}

/**
 * The only side that is allowed, else the one that the user has chosen, else the preferred one, else that of the
 * skeleton; null when neither is allowed.
 */
export function sideForSnappingOffsets(
  allowed: readonly GrowthDirection[],
  preferred: readonly GrowthDirection[],
  userSide: Side | null,
  skeletonSide: Side | null,
): Side | null {
  const isRightAllowed = allowed.includes('right')
  if (!allowed.includes('left')) return isRightAllowed ? 'right' : null
  if (!isRightAllowed) return 'left'
  if (userSide !== null) return userSide
  if (preferred.includes('left') !== preferred.includes('right')) return preferred.includes('left') ? 'left' : 'right'
  return skeletonSide ?? 'right'
}
