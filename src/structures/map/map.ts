/*
 * Places the topics around a central one on two sides, with the first `countOfFirstHalf` of them
 * on the right and the rest on the left. That count is expected first, from which the layout
 * factors give each topic a side; the branch is then computed, and later passes take the sides
 * from the computed offsets. Drop targets, drop indicator and navigation split the children at the
 * count found in the branch, so they depend on a finished branch. The children run clockwise,
 * which is why the left side reads from bottom to top wherever order matters.
 */
import { type Point, translate } from '../../basics/geometry/point'
import { invertVector } from '../../basics/geometry/vector'
import { TopicType } from '../../document/vocabulary/topicType'
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { DropTarget, GrowthConstraints, LayoutFactors, NavigationRules } from '../../layout/figures/branch'
import type {
  DropIndicatorContext,
  LayoutFactorsContext,
  RevisedLayoutFactorsContext,
  TopicContext,
} from '../../layout/figures/topicContext'
import type { TopicFigure, TopicSupplementaries } from '../../layout/figures/topicFigure'
import type { TopicNode } from '../../layout/figures/topicNode'
import { connectionPointOnNode, expansionInDirection } from '../../layout/topic/connections/connectionPoints'
import type { ViewRecord } from '../../toolkit/view/viewRecord'
import { ConnectionSpacingLevel } from '../../toolkit/vocabulary/spacingLevels'
import { MapStructureClass, StructureFamily } from '../../toolkit/vocabulary/structureClasses'
import { dropIndicatorForBranch } from '../dropping/dropIndicators'
import { computeDropTargetsForBranch } from '../dropping/dropTargets'
import { childGrowthDirectionsFor } from '../placement/growthFrames'
import { answeringFor, withOnlyFittingClass } from '../structureFamily'
import {
  computeMapBranch,
  expectedCountOfRightHalf,
  hasCountOfFirstHalf,
  LEFT_SIDE,
  type MapSide,
  minimumBaselineLengthForMap,
  positionOf,
  RIGHT_SIDE,
  splitListAt,
} from './mapHalves'

export const MAP_STRUCTURE_FAMILY = StructureFamily.Map

export interface MapStructureOptions {
  /** Leaves root topics without a structure to the other families. */
  readonly skipsFallbackForRootTopics?: boolean
}

/**
 * Main topics stand on both sides of their topic, clockwise from the top right:
 *
 *     fourth ──┐       ┌── first
 *              ├ topic ┤
 *      third ──┘       └── second
 */
export function makeMapStructureExtensions({
  skipsFallbackForRootTopics = false,
}: MapStructureOptions = {}): LayoutExtensions {
  // Wraps answers that are for maps alone. The unwrapped ones below also concern topics that
  // aren't maps, and pass on with `next()`.
  const inFamily = answeringFor(MAP_STRUCTURE_FAMILY)
  return {
    registeredTopicStructureClasses: MAP_CLASSES,
    topicExtensions: {
      // A map class is not enough: where radial structures aren't allowed, the topic goes on to
      // the other families.
      structureFamily: ({ structureClass, extendedAttributes }, next) =>
        MAP_CLASSES.includes(structureClass) && extendedAttributes.allowsRadialStructures
          ? MAP_STRUCTURE_FAMILY
          : next(),
      extendedAttributes: {
        // Main topics are free to be anything.
        parentRecommendedStructureFamily: ({ extendedAttributes }, next) =>
          extendedAttributes.parentStructureFamily === MAP_STRUCTURE_FAMILY ? null : next(),
        // Applies to root topics alone, and not when the option leaves them to other families.
        fallbackStructureFamily: ({ topicFigure }, next) =>
          topicFigure.modelAttributes.topicType === TopicType.Root && !skipsFallbackForRootTopics
            ? MAP_STRUCTURE_FAMILY
            : next(),
      },
      viewAttributes: {
        majorSpacingLevel: inFamily(() => ConnectionSpacingLevel.Thin),
        isFreePositioningSupported: inFamily(() => true),
        isBranchFoldable: inFamily(() => false),
        balancedMapSupport: inFamily(() => ({
          balancedStructureClass: MapStructureClass.MapClockWise,
          unbalancedStructureClass: MapStructureClass.MapUnbalanced,
        })),
        isBalancedMapEnabled: inFamily(context => desiredClassOf(context) !== MapStructureClass.MapUnbalanced),
      },
      layoutFactors: inFamily(computeMapLayoutFactors),
      coordinatedLayoutFactors: inFamily(sidesFromComputedOffsets),
      validatedLayoutFactors: inFamily(sidesFromComputedOffsets),
      // The symmetric class differs in its node: lines leave from fixed points at the sides. With
      // other classes the node stays as it is.
      node: (context, next) =>
        desiredClassOf(context) === MapStructureClass.MapUnbalancedSymmetric
          ? withHorizontalConnectionPoints(next())
          : next(),
      branch: inFamily(context => computeMapBranch(context)),
      supplementaries: {
        effectiveStructureClass: inFamily(context => desiredClassOf(context) ?? MapStructureClass.MapClockWise),
        // Also asked of topics that aren't maps, to find out whether they could become one; null
        // stands for those that can't.
        availableMajorStructureClasses: ({ topicFigure, supplementaries }, next) =>
          withOnlyFittingClass(next(), MAP_CLASSES, effectiveMapClass(topicFigure, supplementaries)),
        availableMinorStructureClasses: inFamily(() => [
          MapStructureClass.MapClockWise,
          MapStructureClass.MapUnbalanced,
        ]),
        dropTargets: inFamily(dropTargetsForMapHalves),
        navigationRules: inFamily(() => ({ left: ['lastChild'], right: ['firstChild'] })),
        navigationRulesForChildTopicById: inFamily(navigationRulesForMapHalves),
        topicRangeConstraints: inFamily(({ topicFigure: { branch, viewAttributes } }) => {
          // Keeps a range of topics within one side. Five topics with a count of 3 give 0 to 2 and
          // 3 to 4. An empty side gives a maximum below its minimum, such as 0 to -1, and thus no
          // index at all.
          const { countOfFirstHalf = 0 } = branch
          return [
            { minIndex: 0, maxIndex: countOfFirstHalf - 1 },
            { minIndex: countOfFirstHalf, maxIndex: viewAttributes.visibleChildrenTopics.length - 1 },
          ]
        }),
      },
      singleChildPassiveGrowthDirection: inFamily(({ childOffset }) => sideOfOffset(childOffset)),
      dropIndicatorView: inFamily(dropIndicatorForMapHalves),
    },
  }
}

const MAP_CLASSES: readonly string[] = Object.values(MapStructureClass)

/**
 * Takes just the figure, so contexts of different stages can be passed.
 */
function desiredClassOf({ topicFigure }: Pick<TopicContext, 'topicFigure'>): string | null {
  return topicFigure.extendedAttributes.desiredStructureClass
}

/** The class under which the topic is, or would be, a map; null for a topic that can't be one. */
function effectiveMapClass({ extendedAttributes }: TopicFigure, supplementaries: TopicSupplementaries): string | null {
  // For a topic that is no map yet, the balanced clockwise class is the one it would start with.
  if (extendedAttributes.structureFamily === MAP_STRUCTURE_FAMILY) return supplementaries.effectiveStructureClass
  return extendedAttributes.allowsRadialStructures ? MapStructureClass.MapClockWise : null
}

/**
 * Makes the factors for the first pass, before offsets exist. The sides rest on the expected count
 * and may still change once the branch has been computed.
 */
function computeMapLayoutFactors(context: LayoutFactorsContext): LayoutFactors {
  const { visibleChildrenTopics, isFreePositioningEnabled } = context.topicFigure.viewAttributes
  const countOfFirstHalf = expectedCountOfRightHalf(context)
  const sides = visibleChildrenTopics.map((id, index): Side => {
    // A position given by the user outweighs the index: a topic at x = -300 grows to the left even
    // as the first one. Without free positioning, or without a position for this topic, the index
    // decides.
    const position = isFreePositioningEnabled ? positionOf(context, id) : null
    if (position) return sideOfOffset(position)
    return index < countOfFirstHalf ? 'right' : 'left'
  })
  const constraints = context.constraints()
  // The constraints are spread first, so that the map's own values after them win.
  return {
    ...constraints,
    primaryGrowthDirection: 'radial',
    countOfFirstHalf,
    ...factorsForSides(visibleChildrenTopics, sides, constraints),
  }
}

/** From the second pass on, main topics grow to the side on which the pass before has put them. */
function sidesFromComputedOffsets(context: RevisedLayoutFactorsContext): LayoutFactors {
  // Keeps the computed factors and replaces just the three maps that depend on the sides. The
  // constraints have to be passed again, since those for the children are built from them.
  const factors = context.computedLayoutFactors()
  const { offsetForChildTopicById } = context.computedBranch()
  const children = context.topicFigure.viewAttributes.visibleChildrenTopics
  const sides = children.map(id => sideOfOffset(offsetForChildTopicById.get(id)))
  return { ...factors, ...factorsForSides(children, sides, context.constraints()) }
}

type Side = 'left' | 'right'

function sideOfOffset(offset: Point | undefined): Side {
  // Exactly above or below the middle counts as right, and so does a child without an offset.
  return offset !== undefined && offset.x < 0 ? 'left' : 'right'
}

/**
 * `sides` runs parallel to `children`, one entry for each id at the same index.
 */
function factorsForSides(
  children: readonly string[],
  sides: readonly Side[],
  constraints: GrowthConstraints,
): Pick<
  LayoutFactors,
  'passiveGrowthDirectionForChildTopicById' | 'rangeGrowthDirectionForChildTopicById' | 'constraintsForChildTopicById'
> {
  // Builds a map from child id to a value that depends on nothing but its side; the lookup by
  // index relies on both lists having the same length.
  const forEachChild = <Value>(valueFor: (side: Side) => Value) =>
    new Map(children.map((id, index) => [id, valueFor(sides[index]!)]))
  return {
    passiveGrowthDirectionForChildTopicById: forEachChild(side => side),
    rangeGrowthDirectionForChildTopicById: forEachChild(side => (side === 'left' ? 'up' : 'down')),
    constraintsForChildTopicById: forEachChild(side => ({
      ...constraints,
      allowedGrowthDirections: childGrowthDirectionsFor(side),
    })),
  }
}

/** Lets branch lines leave the node in the middle of its two sides, instead of aiming at each child. */
export function withHorizontalConnectionPoints(node: TopicNode): TopicNode {
  // Who connects there adds the anchor point and the expansion of the outline itself.
  const pointOnOutline = (side: Side): Point => {
    // Passing the negative expansion pulls the point back to the outline itself, and taking off
    // the anchor makes it relative to that anchor. Otherwise both would be counted twice when a
    // line connects.
    const expansion = expansionInDirection(node.nodeConnectiveBoundingPathExpansion, side)
    return translate(connectionPointOnNode(node, side, -expansion), invertVector(node.nodeConnectiveAnchorPoint))
  }
  return {
    ...node,
    nodePreferredConnectionPoints: {
      ...node.nodePreferredConnectionPoints,
      right: pointOnOutline('right'),
      left: pointOnOutline('left'),
    },
  }
}

/**
 * Ties drop targets to their indicator: the ids made for the left side begin with it, as in
 * 'second-half:root-childless', and the indicator finds its side by it.
 */
const LEFT_HALF_PREFIX = 'second-half:'

/** One side of the map with what placing and dropping among its topics need. */
interface MapHalf extends MapSide {
  readonly idPrefix: string
  readonly childrenTopics: readonly string[]
  /**
   * The place of the side's first topic among all children. It turns an index within the side into
   * one that holds for the whole topic.
   */
  readonly firstChildIndex: number
  readonly minimumBaselineLength: number
}

/**
 * Splits the visible children at the count of the branch. With 'abcde' and a count of 3, the right
 * half holds a, b and c from index 0, the left half d and e from index 3. A branch without a count
 * puts all of them on the left.
 */
function halvesOf(context: TopicContext): readonly [MapHalf, MapHalf] {
  const { branch, viewAttributes } = context.topicFigure
  const { countOfFirstHalf = 0 } = branch
  const [rightHalf, leftHalf] = splitListAt(viewAttributes.visibleChildrenTopics, countOfFirstHalf)
  const minimumBaselineLength = minimumBaselineLengthForMap(desiredClassOf(context))
  return [
    { ...RIGHT_SIDE, idPrefix: 'first-half:', childrenTopics: rightHalf, firstChildIndex: 0, minimumBaselineLength },
    {
      ...LEFT_SIDE,
      idPrefix: LEFT_HALF_PREFIX,
      childrenTopics: leftHalf,
      firstChildIndex: countOfFirstHalf,
      minimumBaselineLength,
    },
  ]
}

function dropTargetsForMapHalves(context: TopicContext): readonly DropTarget[] {
  // Right before left, so the targets come in the order of the children. With two topics, both on
  // the right, the insertion indexes are 0, 1, 2 and again 2 for the empty left side.
  return halvesOf(context).flatMap(half => computeDropTargetsForBranch(context, half))
}

function dropIndicatorForMapHalves(context: DropIndicatorContext): ViewRecord | null {
  // Without a count the children can't be divided, so there is no place to show.
  if (!hasCountOfFirstHalf(context.topicFigure.branch)) return null
  const [rightHalf, leftHalf] = halvesOf(context)
  // The insertion index can't tell the side, because the end of the right half and the start of
  // the left half share it. The id of the target does.
  const half = context.dropTarget.drop.id.startsWith(LEFT_HALF_PREFIX) ? leftHalf : rightHalf
  return dropIndicatorForBranch(
    context,
    half.childrenTopics,
    half.primaryGrowthDirection,
    half.secondaryGrowthDirection,
    half.passiveGrowthDirectionForEachChildTopic,
    half,
  )
}

/**
 * On the right a later sibling stands lower, so down leads to the next one and left back to the
 * parent.
 */
const RULES_ON_THE_RIGHT: NavigationRules = { left: ['parent'], up: ['prevSibling'], down: ['nextSibling'] }
const RULES_AT_BOTTOM_RIGHT: NavigationRules = { left: ['parent'], up: ['prevSibling'] }
const RULES_AT_BOTTOM_LEFT: NavigationRules = { right: ['parent'], up: ['nextSibling'] }
/**
 * The left side is filled from the bottom, which swaps up and down: the next sibling stands
 * higher.
 */
const RULES_ON_THE_LEFT: NavigationRules = { right: ['parent'], up: ['nextSibling'], down: ['prevSibling'] }

/** Up and down stay on their side: below the lowest topics there is nothing. */
function navigationRulesForMapHalves(context: TopicContext): ReadonlyMap<string, NavigationRules> {
  // With a, b, c on the right and d, e on the left, c and d are the lowest. Neither gets a rule
  // for down, which would otherwise lead across from c to its next sibling d on the other side.
  const [{ childrenTopics: rightHalf }, { childrenTopics: leftHalf }] = halvesOf(context)
  return new Map([
    ...rightHalf.map((id, index) => {
      // The lowest topic on the right is the last of its half; on the left it is the first.
      const isLast = index === rightHalf.length - 1
      return [id, isLast ? RULES_AT_BOTTOM_RIGHT : RULES_ON_THE_RIGHT] as const
    }),
    ...leftHalf.map((id, index) => [id, index === 0 ? RULES_AT_BOTTOM_LEFT : RULES_ON_THE_LEFT] as const),
  ])
}
