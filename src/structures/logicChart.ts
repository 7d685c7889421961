/*
 * Puts the children of a topic in one column to its left or right and answers what the layout asks
 * about such a topic. The side is chosen once, while the layout factors are computed; effective
 * class, drop targets, navigation and drop indicator then work from the primary direction instead
 * of choosing again. Answers wrapped in `inFamily` are for topics of this family, while the
 * unwrapped ones test their own condition and otherwise pass on to `next()`. The choice of the
 * side is a pure function of directions and classes, so it can also tell which class a topic of
 * another family would get.
 */
import type { LayoutExtensions } from '../layout/extensions/layoutExtensions'
import type { LayoutFactors } from '../layout/figures/branch'
import type { DropIndicatorContext, LayoutFactorsContext } from '../layout/figures/topicContext'
import type { TopicFigure, TopicSupplementaries } from '../layout/figures/topicFigure'
import type { ViewRecord } from '../toolkit/view/viewRecord'
import { ALL_GROWTH_DIRECTIONS, type GrowthDirection } from '../toolkit/vocabulary/growthDirection'
import { LogicChartStructureClass, StructureFamily } from '../toolkit/vocabulary/structureClasses'
import { dropIndicatorForBranch } from './dropping/dropIndicators'
import { computeDropTargetsForBranch, primaryDirectionOf } from './dropping/dropTargets'
import { navigationRulesForBranch, navigationRuleToChildren } from './navigation'
import { computeChildOffsetsAlongSecondary } from './placement/standardBranch'
import {
  answeringFor,
  layoutFactorsForOneSide,
  unexpectedPrimaryDirection,
  withOnlyFittingClass,
} from './structureFamily'

export const LOGIC_CHART_STRUCTURE_FAMILY = StructureFamily.LogicChart
export const LOGIC_CHART_SECONDARY_DIRECTION = 'down'

/**
 * Children stand below each other on one side of their topic:
 *
 *             ┌─ child
 *     topic ──┼─ child
 *             └─ child
 *
 * Topics without a structure of their own are laid out like this, and so are the main topics of a map.
 */
export function makeLogicChartStructureExtensions(): LayoutExtensions {
  const inFamily = answeringFor(LOGIC_CHART_STRUCTURE_FAMILY)
  return {
    registeredTopicStructureClasses: LOGIC_CHART_CLASSES,
    topicExtensions: {
      // The list holds the obsolete classes too, so a topic with an old class still becomes a
      // logic chart.
      structureFamily: ({ structureClass }, next) =>
        LOGIC_CHART_CLASSES.includes(structureClass) ? LOGIC_CHART_STRUCTURE_FAMILY : next(),
      extendedAttributes: {
        // Hands the family down: a child of a logic chart is recommended to be one as well.
        parentRecommendedStructureFamily: ({ extendedAttributes }, next) =>
          extendedAttributes.parentStructureFamily === LOGIC_CHART_STRUCTURE_FAMILY
            ? LOGIC_CHART_STRUCTURE_FAMILY
            : next(),
      },
      layoutFactors: inFamily(computeLogicChartLayoutFactors),
      branch: inFamily(context =>
        computeChildOffsetsAlongSecondary(context, { secondaryGrowthDirection: LOGIC_CHART_SECONDARY_DIRECTION }),
      ),
      supplementaries: {
        effectiveStructureClass: inFamily(context => logicChartClassForSide(primaryDirectionOf(context))),
        // Not limited to the family, because a topic with another structure also has to know which
        // logic chart class it could change to. The class passed here is null when neither side is
        // allowed.
        availableMajorStructureClasses: ({ topicFigure, supplementaries }, next) =>
          withOnlyFittingClass(next(), LOGIC_CHART_CLASSES, effectiveLogicChartClass(topicFigure, supplementaries)),
        availableMinorStructureClasses: inFamily(({ topicFigure }) => {
          // Follows the order of `SIDES`, right before left. A topic that may grow left, up and
          // down gets the left class alone, and one that may grow to neither side gets an empty
          // list.
          const { allowedGrowthDirections } = topicFigure.layoutFactors
          return SIDES.filter(side => allowedGrowthDirections.includes(side)).map(side => logicChartClassForSide(side))
        }),
        dropTargets: inFamily(context =>
          computeDropTargetsForBranch(context, { secondaryGrowthDirection: LOGIC_CHART_SECONDARY_DIRECTION }),
        ),
        navigationRules: inFamily(context =>
          navigationRuleToChildren(primaryDirectionOf(context), LOGIC_CHART_SECONDARY_DIRECTION),
        ),
        navigationRulesForChildTopicById: inFamily(context =>
          navigationRulesForBranch(
            context.topicFigure.viewAttributes.visibleChildrenTopics,
            primaryDirectionOf(context),
            LOGIC_CHART_SECONDARY_DIRECTION,
          ),
        ),
      },
      dropIndicatorView: inFamily(logicChartDropIndicator),
    },
  }
}

/**
 * Read when the extensions are made, not while the module loads, so it can stand below the
 * function that uses it.
 */
const LOGIC_CHART_CLASSES: readonly string[] = Object.values(LogicChartStructureClass)
const SIDES = ['right', 'left'] as const

/**
 * Gathers the constraints and the two classes that have a say in the side, then builds the factors
 * for that one side.
 */
export function computeLogicChartLayoutFactors(context: LayoutFactorsContext): LayoutFactors {
  const { allowedGrowthDirections, preferredGrowthDirections } = context.constraints()
  const { userSpecifiedStructureClass, validatedSkeletonRecommendedStructureClass } =
    context.topicFigure.extendedAttributes
  // A missing preference is replaced by all directions. Left and right are then equally welcome,
  // and unless the user's class names a side, the skeleton's class decides.
  const side = sideForSnappingOffsets(
    allowedGrowthDirections,
    preferredGrowthDirections ?? ALL_GROWTH_DIRECTIONS,
    userSpecifiedStructureClass,
    validatedSkeletonRecommendedStructureClass,
  )
  // A topic that may grow to neither side still needs a direction for its children, and takes the
  // right.
  return layoutFactorsForOneSide(context, side ?? 'right', LOGIC_CHART_SECONDARY_DIRECTION)
}

function logicChartDropIndicator(context: DropIndicatorContext): ViewRecord | null {
  const { topicFigure } = context
  const { primaryGrowthDirection: side } = topicFigure.layoutFactors
  // The factors made above hold a single side, so radial ones belong to another structure. The
  // check also narrows the type for the call at the end.
  if (side === 'radial') throw unexpectedPrimaryDirection(side, topicFigure)
  const children = topicFigure.viewAttributes.visibleChildrenTopics
  return dropIndicatorForBranch(context, children, side, LOGIC_CHART_SECONDARY_DIRECTION, side)
}

export function isLogicChartLeftClass(structureClass: string | null): boolean {
  // Accepts the current and the obsolete class, so both lead to the same side. Null gives false.
  return structureClass === LogicChartStructureClass.Left || structureClass === LogicChartStructureClass.ObsoleteLeft
}

export function isLogicChartRightClass(structureClass: string | null): boolean {
  // Not the opposite of the left check: null and classes of other families fail both, and thereby
  // leave the side open.
  return structureClass === LogicChartStructureClass.Right || structureClass === LogicChartStructureClass.ObsoleteRight
}

/** Null stays null. The obsolete classes are read, but never made. */
export function logicChartClassForSide(side: GrowthDirection): string
/**
 * Callers with a known side use the signature above and get a string without a check for null;
 * this one is for a side that may be missing.
 */
export function logicChartClassForSide(side: GrowthDirection | null): string | null
export function logicChartClassForSide(side: GrowthDirection | null): string | null {
  if (side === null) return null
  // Whatever isn't left counts as right, so 'down' would give the right class too.
  return side === 'left' ? LogicChartStructureClass.Left : LogicChartStructureClass.Right
}

/** The class under which the topic is, or would be, a logic chart; null for a topic that can grow to neither side. */
function effectiveLogicChartClass(
  { extendedAttributes, layoutFactors }: TopicFigure,
  supplementaries: TopicSupplementaries,
): string | null {
  // Inside the family the side is already settled, and the class made from it is reused so that
  // the two can't disagree.
  if (extendedAttributes.structureFamily === LOGIC_CHART_STRUCTURE_FAMILY)
    return supplementaries.effectiveStructureClass
  // For a topic of another family the side is worked out as if it were a logic chart. The user's
  // class is left out, so between two allowed sides the preference decides, then the skeleton.
  return logicChartClassForSide(
    sideForSnappingOffsets(
      layoutFactors.allowedGrowthDirections,
      layoutFactors.preferredGrowthDirections ?? ALL_GROWTH_DIRECTIONS,
      null,
      extendedAttributes.validatedSkeletonRecommendedStructureClass,
    ),
  )
}

/**
 * The side to which a topic with its children on one side grows: the only one that is allowed, else the one that the
 * user's class names, else the preferred one, else that of the skeleton's class; null when neither is allowed.
 */
export function sideForSnappingOffsets(
  allowed: readonly GrowthDirection[],
  preferred: readonly GrowthDirection[],
  userClass: string | null,
  skeletonClass: string | null,
): 'left' | 'right' | null {
  // What is allowed comes before every wish: with left, up and down allowed, a right class from
  // the user still ends in left.
  const isRightAllowed = allowed.includes('right')
  if (!allowed.includes('left')) return isRightAllowed ? 'right' : null
  if (!isRightAllowed) return 'left'
  if (isLogicChartLeftClass(userClass)) return 'left'
  if (isLogicChartRightClass(userClass)) return 'right'
  // Applies when exactly one of the two sides is preferred. ['left', 'up'] gives left, whereas
  // ['left', 'right'] and an empty list say nothing about the side and fall through.
  if (preferred.includes('left') !== preferred.includes('right')) return preferred.includes('left') ? 'left' : 'right'
  // Right is the last resort, also when the skeleton has no class at all.
  return isLogicChartLeftClass(skeletonClass) ? 'left' : 'right'
}
