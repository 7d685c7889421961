/*
 * Lays out topics whose children hang off a vertical line, on one side of it or on both, and
 * answers questions about dropping, navigation and the classes on offer. The layout factors come
 * first: they settle the class in force, whether the line runs up or down, and the side of each
 * child. Later answers read this back through treeChartClassOf, sideOfChildren and the primary
 * direction instead of deriving it again. The node has to be ready before the branch, because a
 * branch-aligned chart measures its indent from the connection point on the node.
 */
import { type LayoutExtensions, mergeLayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { Branch, DropTarget, GrowthConstraints, LayoutFactors } from '../../layout/figures/branch'
import type {
  BranchContext,
  DropIndicatorContext,
  LayoutFactorsContext,
  TopicContext,
} from '../../layout/figures/topicContext'
import type { TopicExtendedAttributes, TopicFigure } from '../../layout/figures/topicFigure'
import {
  isVerticalGrowthDirection,
  structureClassesForDirections,
  structureClassVariantsForDirections,
} from '../../layout/queries/growthDirections'
import type { GroupView } from '../../toolkit/view/viewRecord'
import type { GrowthDirection, LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import { BranchConnectionClass } from '../../toolkit/vocabulary/shapeIds'
import { StructureFamily, TreeChartStructureClass } from '../../toolkit/vocabulary/structureClasses'
import { dropIndicatorForBranch } from '../dropping/dropIndicators'
import { computeDropTargetsForBranch, primaryDirectionOf } from '../dropping/dropTargets'
import { computeSidedDropTargets, dropIndicatorForSidedBranch } from '../dropping/sidedDropping'
import { navigationThroughChildren } from '../navigation'
import { spacingsForTopic } from '../placement/branchSpacing'
import { childGrowthDirectionsFor } from '../placement/growthFrames'
import { computeSidedChildOffsets, sidesForChildrenByAllocation } from '../placement/sidedBranch'
import { computeChildOffsetsAlongSecondary } from '../placement/standardBranch'
import { answeringFor, familyExtensions, unexpectedPrimaryDirection } from '../structureFamily'
import { treeChartBaseIndent, treeChartNodeConnectionPoints } from './treeChartTrunk'

/**
 * Children stand below each other along a line that runs down from their topic, like the files of a folder; or they
 * stand above each other along a line that runs up:
 *
 *     topic
 *       ├── first
 *       └── second
 */
export function makeTreeChartStructureExtensions(): LayoutExtensions {
  const inFamily = answeringFor(StructureFamily.TreeChart)
  return mergeLayoutExtensions([
    familyExtensions({
      family: StructureFamily.TreeChart,
      classes: Object.values(TreeChartStructureClass),
      classForNewcomer: treeChartClassToOffer,
    }),
    {
      topicExtensions: {
        styleCascade: {
          lineClass: {
            preUserValue: inFamily(({ topicFigure: { extendedAttributes } }, next) => {
              // The class comes from the extended attributes and not through treeChartClassOf, so
              // that the line style can be settled without any layout factors.
              const { validatedSkeletonRecommendedStructureClass } = extendedAttributes
              const chosenClass = classChosenByUser(extendedAttributes) ?? validatedSkeletonRecommendedStructureClass
              return chosenClass === Sided ? BranchConnectionClass.Elbow : next()
            }),
          },
        },
        isSameInAllPasses: inFamily(() => true),
        layoutFactors: inFamily(computeTreeChartLayoutFactors),
        node: inFamily((context, next) => treeChartNodeConnectionPoints(context, next())),
        branch: inFamily(computeTreeChartBranch),
        supplementaries: {
          effectiveStructureClass: inFamily(({ topicFigure }) => treeChartClassOf(topicFigure)),
          availableMinorStructureClasses: inFamily(({ topicFigure }) => treeChartMinorClasses(topicFigure)),
          availableSubMinorStructureClasses: inFamily(({ topicFigure }) =>
            structureClassVariantsForDirections(
              ORIENTATION_PAIRS,
              treeChartClassOf(topicFigure),
              topicFigure.layoutFactors.allowedGrowthDirections,
            ),
          ),
          dropTargets: inFamily(treeChartDropTargets),
          ...navigationThroughChildren(inFamily, vertical => vertical),
        },
        dropIndicatorView: inFamily(makeTreeChartDropIndicator),
      },
    },
  ])
}

/**
 * Both lines must stand above ORIENTATION_PAIRS and the lists below, which read these names while
 * the module loads. The functions further up read them only when they are called.
 */
const { Right, Left, Sided, BranchAlignedLeft, BranchAlignedRight } = TreeChartStructureClass
const { RightBTT, LeftBTT, SidedBTT, BranchAlignedLeftBTT, BranchAlignedRightBTT } = TreeChartStructureClass

/** Each form of the chart, growing down and growing up. */
const ORIENTATION_PAIRS = [
  { down: Left, up: LeftBTT },
  { down: Right, up: RightBTT },
  { down: Sided, up: SidedBTT },
  { down: BranchAlignedLeft, up: BranchAlignedLeftBTT },
  { down: BranchAlignedRight, up: BranchAlignedRightBTT },
]

/**
 * Null is part of the element type so that classChosenByUser can look up a class that may be
 * unset; the list itself holds no null.
 */
const CLASSES: readonly (string | null)[] = Object.values(TreeChartStructureClass)
const CLASSES_GROWING_UP: readonly string[] = ORIENTATION_PAIRS.map(({ up }) => up)
/**
 * A branch-aligned class is named after the edge from which the line goes on, and the children
 * stand towards the other edge. BranchAlignedRight has its line at the right edge and its children
 * to the left of that line, so it belongs here and BranchAlignedLeft does not.
 */
const CLASSES_WITH_CHILDREN_ON_THE_LEFT: readonly string[] = [Left, LeftBTT, BranchAlignedRight, BranchAlignedRightBTT]
/**
 * Left and Right are not in this list because they depend on the directions that are open:
 * classWithoutChoice uses a recommended Left just to settle a tie, and ends with Right.
 */
const CLASSES_TAKEN_FROM_SKELETONS: readonly string[] = [Sided, BranchAlignedLeft, BranchAlignedRight]

/**
 * Goes from the class to the vertical direction, then to a side for each child, from which the
 * constraints of that child follow. The class can't be asked from treeChartClassOf here, since
 * that reads the layout factors that are still being made.
 */
export function computeTreeChartLayoutFactors({ constraints, topicFigure }: LayoutFactorsContext): LayoutFactors {
  const { extendedAttributes, viewAttributes } = topicFigure
  const ownConstraints = constraints()
  const effectiveStructureClass =
    classChosenByUser(extendedAttributes) ??
    classWithoutChoice(ownConstraints, extendedAttributes.validatedSkeletonRecommendedStructureClass)
  // A class that grows up does so only where 'up' is allowed. If just 'right' and 'down' are
  // allowed, RightBTT gets the direction 'down' but stays the effective class, so the direction
  // must be read from primaryGrowthDirection and can't be told from the class.
  const growsUp =
    CLASSES_GROWING_UP.includes(effectiveStructureClass) && ownConstraints.allowedGrowthDirections.includes('up')
  const vertical = growsUp ? 'up' : 'down'

  const children = viewAttributes.visibleChildrenTopics
  // For a sided chart this is 'right', as neither sided class is in the list. It has to agree with
  // the 'right' that computeTreeChartBranch and makeTreeChartDropIndicator pass for such charts.
  const side = CLASSES_WITH_CHILDREN_ON_THE_LEFT.includes(effectiveStructureClass) ? 'left' : 'right'
  const isSided = isSidedClass(effectiveStructureClass)
  const sideOfChild: ReadonlyMap<string, LinearGrowthDirection> = isSided
    ? sidesForChildrenByAllocation(
        children,
        viewAttributes.boundaryAllocationStackForChildTopicById,
        viewAttributes.summaryAllocationStackForChildTopicById,
        side,
      )
    : new Map(children.map(id => [id, side]))
  return {
    ...ownConstraints,
    primaryGrowthDirection: vertical,
    effectiveStructureClass,
    passiveGrowthDirectionForEachChildTopic: side,
    passiveGrowthDirectionForChildTopicById: sideOfChild,
    constraintsForChildTopicById: new Map(
      Array.from(sideOfChild, ([id, sideOfThis]) => {
        // In a sided chart the directions are also handed on as preferred ones. Otherwise the
        // spread of false adds no key, and classWithoutChoice falls back to an empty list of
        // preferences.
        const directions = childGrowthDirectionsFor(sideOfThis)
        return [id, { allowedGrowthDirections: directions, ...(isSided && { preferredGrowthDirections: directions }) }]
      }),
    ),
    rangeGrowthDirectionForChildTopicById: new Map(children.map(id => [id, vertical])),
  }
}

/** Null also for a class of another structure that could not be laid out where the topic is. */
function classChosenByUser({ userSpecifiedStructureClass: userClass }: TopicExtendedAttributes): string | null {
  // Null lets the callers go on to the next candidate with ??, so a class from another structure
  // is passed over without an error.
  return CLASSES.includes(userClass) ? userClass : null
}

/** Charts that grow up are only ever chosen by the user. */
function classWithoutChoice(
  { allowedGrowthDirections: allowed, preferredGrowthDirections: preferred = [] }: GrowthConstraints,
  skeletonClass: string | null,
): string {
  // These classes win before any direction is looked at; the allowed directions don't restrict
  // them.
  if (skeletonClass !== null && CLASSES_TAKEN_FROM_SKELETONS.includes(skeletonClass)) return skeletonClass
  // Left needs 'left' to be open, and either 'right' to be closed or a recommended Left to settle
  // the tie. ['left'] leads to Left; ['left', 'right'] leads to Right unless skeletonClass is
  // Left; ['down'] leads to Right.
  const leadToTheLeft = (directions: readonly GrowthDirection[]): boolean =>
    directions.includes('left') && (!directions.includes('right') || skeletonClass === Left)
  // One of the lists is enough: if only ['left'] is allowed, the result is Left even where
  // ['right'] is preferred.
  return leadToTheLeft(preferred) || leadToTheLeft(allowed) ? Left : Right
}

function isSidedClass(structureClass: string): boolean {
  return structureClass === Sided || structureClass === SidedBTT
}

/** The class of a topic whose layout factors are those of a tree chart. */
function treeChartClassOf({ layoutFactors }: TopicFigure): string {
  return layoutFactors.effectiveStructureClass ?? Right
}

/**
 * In the grid's justified family the layout factors already name a tree chart class, which is
 * kept. For other topics they serve as growth constraints only, and their own class is ignored.
 * That second way can't yield a class that grows up.
 */
function treeChartClassToOffer(topicFigure: TopicFigure): string {
  const { structureFamily, validatedSkeletonRecommendedStructureClass } = topicFigure.extendedAttributes
  return structureFamily === StructureFamily.JustifiedTreeChartOfGrid
    ? treeChartClassOf(topicFigure)
    : classWithoutChoice(topicFigure.layoutFactors, validatedSkeletonRecommendedStructureClass)
}

export function treeChartMinorClasses(topicFigure: TopicFigure): readonly string[] {
  const { allowedGrowthDirections } = topicFigure.layoutFactors
  return structureClassesForDirections(ORIENTATION_PAIRS, treeChartClassOf(topicFigure), allowedGrowthDirections)
}

export function computeTreeChartBranch(context: BranchContext): Branch {
  const spacings = spacingsForTopic(context, { isTreeLikeStructure: true, excludesArrowSpacingFromMajorSpacing: true })
  const vertical = primaryDirectionOf(context)
  // The option above keeps the arrow spacing out of majorSpacing, so it is added here, once.
  const indent = spacings.majorSpacing + spacings.arrowSpacing
  if (isSidedClass(treeChartClassOf(context.topicFigure))) {
    return computeSidedChildOffsets(context, {
      spacings,
      secondaryGrowthDirection: vertical,
      passiveGrowthDirectionForFirstChildTopic: 'right',
      baseIndent: indent,
    })
  }
  // With the line at the left edge, 40 to the left of the anchor point, a major spacing of 20 and
  // an arrow spacing of 4, the indent is -40 + 24 = -16: the children begin 24 to the right of the
  // line. Charts that are not branch-aligned have a base indent of 0 and count from the anchor
  // point.
  return computeChildOffsetsAlongSecondary(context, {
    spacings,
    secondaryGrowthDirection: vertical,
    passiveGrowthDirectionForEachChildTopic: sideOfChildren(context),
    baseIndent: treeChartBaseIndent(context) + indent,
  })
}

/**
 * For a sided chart this is one value for the whole topic; the sides of its single children are in
 * passiveGrowthDirectionForChildTopicById.
 */
function sideOfChildren({ topicFigure }: Pick<TopicContext, 'topicFigure'>): LinearGrowthDirection {
  return topicFigure.layoutFactors.passiveGrowthDirectionForEachChildTopic ?? 'right'
}

function treeChartDropTargets(context: TopicContext): readonly DropTarget[] {
  const vertical = primaryDirectionOf(context)
  return treeChartClassOf(context.topicFigure) === Sided
    ? computeSidedDropTargets(context, { secondaryGrowthDirection: vertical })
    : computeDropTargetsForBranch(context, {
        secondaryGrowthDirection: vertical,
        passiveGrowthDirectionForEachChildTopic: sideOfChildren(context),
      })
}

/**
 * Takes the spacings from the finished branch instead of computing them again, so the topic must
 * have been laid out before.
 */
export function makeTreeChartDropIndicator(context: DropIndicatorContext): GroupView {
  const { topicFigure } = context
  const { layoutFactors, branch, viewAttributes } = topicFigure
  const { primaryGrowthDirection: vertical } = layoutFactors
  // Any direction but up or down ends in an error here, rather than in an indicator at a
  // meaningless place.
  if (!isVerticalGrowthDirection(vertical)) throw unexpectedPrimaryDirection(vertical, topicFigure)
  const children = viewAttributes.visibleChildrenTopics
  const options = { baseIndent: branch.majorSpacing + branch.arrowSpacing }
  return isSidedClass(treeChartClassOf(topicFigure))
    ? dropIndicatorForSidedBranch(context, children, vertical, vertical, 'right', options)
    : dropIndicatorForBranch(context, children, vertical, vertical, sideOfChildren(context), options)
}
