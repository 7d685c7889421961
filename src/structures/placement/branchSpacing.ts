import { requireValue } from '../../basics/existence'
import { clamp } from '../../basics/numbers'
import type { Branch, Spacings } from '../../layout/figures/branch'
import type { FigureLookup } from '../../layout/figures/sheetFigure'
import type { TopicContext } from '../../layout/figures/topicContext'
import { isVerticalGrowthDirection } from '../../layout/queries/growthDirections'
import { classSpacingsFor } from '../../layout/topic/node/nodePaddings'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import { ArrowPaddingLevel, ConnectionSpacingLevel } from '../../toolkit/vocabulary/spacingLevels'
import type { TopicClass } from '../../toolkit/vocabulary/topicClass'

export interface SpacingOptions {
  /** Structures with a common trunk ask their branch lines for another spacing level. */
  readonly isTreeLikeStructure?: boolean
  readonly excludesArrowSpacingFromMajorSpacing?: boolean
}

/** The distances inside the topic's branch. They go by the class of the topic itself, whatever its children are. */
export function spacingsForTopic(
  { topicFigure, sheetFigure }: Pick<TopicContext, 'topicFigure' | 'sheetFigure'>,
  { isTreeLikeStructure = false, excludesArrowSpacingFromMajorSpacing = false }: SpacingOptions = {},
): Spacings {
  const { viewAttributes } = topicFigure
  const { primaryClass } = topicFigure.modelAttributes
  const isCompact = sheetFigure.viewAttributes.isCompactLayoutEnabled
  const arrowSpacing =
    viewAttributes.connectionArrowLength + arrowPaddingFor(viewAttributes.connectionArrowPaddingLevel)
  const level = isTreeLikeStructure ? viewAttributes.treeLikeMajorSpacingLevel : viewAttributes.majorSpacingLevel
  return {
    majorSpacing:
      majorSpacingFor(isCompact, primaryClass, level) + (excludesArrowSpacingFromMajorSpacing ? 0 : arrowSpacing),
    minorSpacing: minorSpacingFor(isCompact, primaryClass),
    arrowSpacing,
  }
}

export function majorSpacingFor(isCompact: boolean, topicClass: TopicClass, level: ConnectionSpacingLevel): number {
  const { majorSpacing } = classSpacingsFor(topicClass, isCompact)
  return level === ConnectionSpacingLevel.Thin ? majorSpacing : 2 * majorSpacing
}

export function minorSpacingFor(isCompact: boolean, topicClass: TopicClass): number {
  return classSpacingsFor(topicClass, isCompact).minorSpacing
}

export const ARROW_PADDING_BY_LEVEL: Readonly<Record<ArrowPaddingLevel, number>> = {
  [ArrowPaddingLevel.None]: 0,
  [ArrowPaddingLevel.ExtraThin]: 4,
  [ArrowPaddingLevel.Thin]: 8,
  [ArrowPaddingLevel.Medium]: 16,
}

export function arrowPaddingFor(level: ArrowPaddingLevel): number {
  return ARROW_PADDING_BY_LEVEL[level]
}

/**
 * By how much many children stand further away from their parent, so that the lines to the outer ones don't get too
 * steep: it grows with the length of the stack, from none for a short one up to a limit.
 */
export function extraSpacingForCrowdedBranches(
  childIds: readonly string[],
  secondaryGrowthDirection: LinearGrowthDirection,
  topicFigureByTopicId: FigureLookup<{ readonly branch: Pick<Branch, 'bounds'> }>,
): number {
  const isVertical = isVerticalGrowthDirection(secondaryGrowthDirection)
  const { leastCount, shortest, longest, share } = isVertical ? CROWDED_COLUMN : CROWDED_ROW
  if (childIds.length < leastCount) return 0
  let length = 0
  for (const id of childIds) {
    const { width, height } = requireValue(topicFigureByTopicId.get(id)).branch.bounds
    length += isVertical ? height : width
  }
  return share * (clamp(length, shortest, longest) - shortest)
}

const CROWDED_COLUMN = { leastCount: 8, shortest: 400, longest: 800, share: 0.15 }
const CROWDED_ROW = { leastCount: 7, shortest: 1000, longest: 1600, share: 0.09 }
