/*
 * Assembles the layout extensions that turn a topic into a timeline and its children into nodes on
 * the axis. First the family is settled from the topic's structure class and the family of its
 * parent; the other answers then depend on it, from layout factors and placement to lines, drop
 * targets and navigation. A base covers the horizontal form completely. The sided, vertical and
 * symmetric forms replace only what differs and leave the rest to it through next. The
 * computations themselves are imported, so what is decided here is which of them answers for which
 * topic.
 */
import { requireValue } from '../../basics/existence'
import { TopicType } from '../../document/vocabulary/topicType'
import type { ExtensionFunction } from '../../layout/extensions/extensionChain'
import {
  type LayoutExtensions,
  mergeLayoutExtensions,
  type TopicExtensions,
} from '../../layout/extensions/layoutExtensions'
import type { SupplementariesContext, TopicContext } from '../../layout/figures/topicContext'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import {
  structureClassesForDirections,
  structureClassVariantsForDirections,
} from '../../layout/queries/growthDirections'
import { ArrowShapeClass, InternalBranchConnectionClass } from '../../toolkit/vocabulary/shapeIds'
import { ArrowPaddingLevel, ConnectionSpacingLevel } from '../../toolkit/vocabulary/spacingLevels'
import { MapStructureClass, StructureFamily, TimelineStructureClass } from '../../toolkit/vocabulary/structureClasses'
import { computeDropTargetsForBranch } from '../dropping/dropTargets'
import { computeSidedDropTargets } from '../dropping/sidedDropping'
import { navigationThroughChildren } from '../navigation'
import { answeringFor, withOnlyFittingClass } from '../structureFamily'
import {
  computeTimelineLayoutFactors,
  computeTimelineNodeLayoutFactors,
  horizontalAxis,
  sidedAxis,
  symmetricAxis,
  TIMELINE_CLASS_VARIANTS,
  TIMELINE_NODE_SECONDARY_DIRECTION,
  verticalAxis,
} from './timelineDirections'
import {
  computeTimelineDropTargets,
  makeTimelineDropIndicator,
  makeTimelineNodeDropIndicator,
  makeVerticalTimelineDropIndicator,
} from './timelineDropping'
import { sidedTimelineConnectionShape, timelineBaselineView, timelineConnectionShape } from './timelineLines'
import { computeSidedTimelineBranch, computeTimelineBranch, computeTimelineNodeBranch } from './timelinePlacement'

/**
 * Children follow one another along an axis that leaves their topic, and grow to its two sides in turn:
 *
 *               ├ subtopic                  ├ subtopic
 *     topic ── first ──── second ──────── third
 *                            ├ subtopic
 */
export function makeTimelineStructureExtensions(): LayoutExtensions {
  // The order counts: the base answers for every timeline without asking next, so the special
  // forms would never have their turn behind it. The symmetric form must also settle the family of
  // its nodes before the base can call them timeline nodes.
  return mergeLayoutExtensions([
    makeSymmetricTimelineExtensions(),
    makeVerticalTimelineExtensions(),
    makeSidedTimelineExtensions(),
    makeTimelineBaseExtensions(),
  ])
}

const { Timeline, TimelineNode } = StructureFamily
/**
 * Widened to plain strings, so that includes accepts the structure class of any topic.
 */
const CLASSES: readonly string[] = Object.values(TimelineStructureClass)
const { Horizontal, Vertical, VerticalBTT, SidedHorizontal, SidedHorizontalRTL } = TimelineStructureClass
const { SymmetricVertical, SymmetricVerticalBTT } = TimelineStructureClass

/** What all timelines have in common, and all of the horizontal one. */
export function makeTimelineBaseExtensions(): LayoutExtensions {
  const forTimeline = answeringFor(Timeline)
  const forNode = answeringFor(TimelineNode)
  // Three records: what depends on the structure or line class and therefore tests it itself, what
  // holds for the nodes, and what holds for the timeline. The nodes come before the timeline
  // because one answer of the last record, the available major classes, is not limited to a
  // family.
  return mergeLayoutExtensions([
    {
      registeredTopicStructureClasses: CLASSES,
      topicExtensions: {
        // The same class means two things: on a topic elsewhere it makes a timeline, on a child of
        // a timeline just another node. Without the look at the parent, such a child would begin a
        // timeline of its own.
        structureFamily: ({ structureClass, extendedAttributes }, next) => {
          if (!CLASSES.includes(structureClass)) return next()
          return extendedAttributes.parentStructureFamily === Timeline ? TimelineNode : Timeline
        },
        extendedAttributes: {
          // Unlike the family above, this ignores the topic's own class: under a timeline a child
          // is a node whatever it asks for.
          parentForcedStructureFamily: ({ extendedAttributes }, next) =>
            extendedAttributes.parentStructureFamily === Timeline ? TimelineNode : next(),
        },
        viewAttributes: {
          // Tied to the line class and not to the family, so a timeline drawn with other lines,
          // the sided ones included, gets its spacing from next.
          majorSpacingLevel: ({ viewAttributes }, next) =>
            viewAttributes.connectionShapeClass === InternalBranchConnectionClass.Timeline
              ? ConnectionSpacingLevel.Medium
              : next(),
          // Leaves a small gap before an arrowhead. Without an arrowhead the gap is none, so that
          // the line reaches its target and the axis looks unbroken.
          connectionArrowPaddingLevel: ({ viewAttributes }, next) => {
            if (viewAttributes.connectionShapeClass !== InternalBranchConnectionClass.Timeline) return next()
            return viewAttributes.connectionTargetArrowShapeClass === ArrowShapeClass.None
              ? ArrowPaddingLevel.None
              : ArrowPaddingLevel.ExtraThin
          },
        },
        // The line class alone selects the shape. The family only proposes that class, through the
        // style cascade further down, so the two may differ.
        connectionShape: (context, next) => {
          switch (context.topicFigure.viewAttributes.connectionShapeClass) {
            case InternalBranchConnectionClass.Timeline:
              return timelineConnectionShape(context)
            case InternalBranchConnectionClass.SidedTimeline:
              return sidedTimelineConnectionShape(context)
            default:
              return next()
          }
        },
      },
    },
    {
      topicExtensions: {
        layoutFactors: forNode(computeTimelineNodeLayoutFactors),
        branch: forNode(computeTimelineNodeBranch),
        supplementaries: {
          ...showingClassOfTimeline(forNode),
          dropTargets: forNode(context =>
            computeDropTargetsForBranch(context, {
              secondaryGrowthDirection: TIMELINE_NODE_SECONDARY_DIRECTION,
              passiveGrowthDirectionForEachChildTopic:
                context.topicFigure.layoutFactors.passiveGrowthDirectionForEachChildTopic,
            }),
          ),
          ...navigationThroughChildren(forNode, () => TIMELINE_NODE_SECONDARY_DIRECTION),
        },
        dropIndicatorView: forNode(makeTimelineNodeDropIndicator),
      },
    },
    {
      topicExtensions: {
        styleCascade: { lineClass: { preUserValue: forTimeline(() => InternalBranchConnectionClass.Timeline) } },
        layoutFactors: forTimeline(context => computeTimelineLayoutFactors(context, horizontalAxis)),
        branch: forTimeline(computeTimelineBranch),
        supplementaries: {
          effectiveStructureClass: forTimeline(({ topicFigure }) => timelineClassOf(topicFigure)),
          // Runs for topics of other families too, since they need a timeline on offer. The
          // timeline classes in the list are cut down to one: its own for a timeline, the
          // horizontal one for others. Nodes do not get here, as their record answers first.
          availableMajorStructureClasses: ({ topicFigure }, next) =>
            withOnlyFittingClass(
              next(),
              CLASSES,
              topicFigure.extendedAttributes.structureFamily === Timeline ? timelineClassOf(topicFigure) : Horizontal,
            ),
          availableMinorStructureClasses: forTimeline(({ topicFigure }) =>
            structureClassesForDirections(
              TIMELINE_CLASS_VARIANTS,
              timelineClassOf(topicFigure),
              topicFigure.layoutFactors.allowedGrowthDirections,
            ),
          ),
          availableSubMinorStructureClasses: forTimeline(({ topicFigure }) =>
            structureClassVariantsForDirections(
              TIMELINE_CLASS_VARIANTS,
              timelineClassOf(topicFigure),
              topicFigure.layoutFactors.allowedGrowthDirections,
            ),
          ),
          dropTargets: forTimeline(computeTimelineDropTargets),
          ...navigationThroughChildren(forTimeline, axis => axis),
        },
        dropIndicatorView: forTimeline(makeTimelineDropIndicator),
      },
    },
  ])
}

/** The nodes stand above and below a baseline instead of on the axis. */
export function makeSidedTimelineExtensions(): LayoutExtensions {
  // Covers both directions of the sided form. For other timelines each answer below falls through
  // to the base.
  const forSided = answeringForTimelines(SidedHorizontal, SidedHorizontalRTL)
  return {
    topicExtensions: {
      styleCascade: { lineClass: { preUserValue: forSided(() => InternalBranchConnectionClass.SidedTimeline) } },
      viewAttributes: { connectionSourceArrowShapeClass: forSided(() => ArrowShapeClass.Dot) },
      layoutFactors: forSided(context => computeTimelineLayoutFactors(context, sidedAxis)),
      branch: forSided(computeSidedTimelineBranch),
      supplementaries: {
        dropTargets: forSided(context => computeSidedDropTargets(context)),
        backgroundViews: forSided((context, next) =>
          context.topicFigure.viewAttributes.visibleChildrenTopics.length === 0
            ? next()
            : [timelineBaselineView(context)],
        ),
      },
    },
  }
}

/** The nodes stand on a vertical axis, and their subtopics beside them. */
export function makeVerticalTimelineExtensions(): LayoutExtensions {
  // Only the axis in the layout factors is exchanged. Placement, lines and drop targets remain
  // those of the base, which receive the changed factors with the context.
  const forVertical = answeringForTimelines(Vertical, VerticalBTT)
  return {
    topicExtensions: {
      layoutFactors: forVertical(context => computeTimelineLayoutFactors(context, verticalAxis)),
      dropIndicatorView: answeringFor(TimelineNode)((context, next) => {
        // A node shows the class of its parent timeline as its effective one, so the form of the
        // axis can be read from the node itself. This needs the supplementaries of the node to be
        // there before its drop indicator is made.
        const { effectiveStructureClass } = context.topicFigure.supplementaries
        const isVertical = effectiveStructureClass === Vertical || effectiveStructureClass === VerticalBTT
        return isVertical ? makeVerticalTimelineDropIndicator(context) : next()
      }),
    },
  }
}

/** The nodes stand on a vertical axis, each with its subtopics on both sides like a small map. */
export function makeSymmetricTimelineExtensions(): LayoutExtensions {
  // This wrapper is for the timeline itself; its children are found by forSymmetricNode. They
  // become maps, so what the base holds for timeline nodes no longer reaches them, and the classes
  // they show have to be given here once more.
  const forSymmetric = answeringForTimelines(SymmetricVertical, SymmetricVerticalBTT)
  return {
    topicExtensions: {
      extendedAttributes: {
        structureFamily: forSymmetricNode(() => StructureFamily.Map),
        desiredStructureClass: forSymmetricNode(() => MapStructureClass.MapUnbalancedSymmetric),
      },
      layoutFactors: forSymmetric(context => computeTimelineLayoutFactors(context, symmetricAxis)),
      supplementaries: showingClassOfTimeline(forSymmetricNode),
    },
  }
}

/** Answers for timelines that the user, or else the skeleton, wants in one of the forms. */
function answeringForTimelines(...structureClasses: readonly string[]) {
  // The result is used just like that of answeringFor, with a second condition behind the family.
  return <Context extends TopicContext, Value>(
    answer: (context: Context, next: () => Value) => NoInfer<Value>,
  ): ExtensionFunction<Context, Value> =>
    answeringFor(Timeline)((context, next) => {
      // A topic can be a timeline without a desired class. Null matches no form, so such a
      // timeline goes on to the base and becomes a horizontal one.
      const { desiredStructureClass } = context.topicFigure.extendedAttributes
      const isWanted = desiredStructureClass !== null && structureClasses.includes(desiredStructureClass)
      return isWanted ? answer(context, next) : next()
    })
}

function forSymmetricNode<Context extends TopicContext, Value>(
  answer: (context: Context, next: () => Value) => NoInfer<Value>,
): ExtensionFunction<Context, Value> {
  // Topics that do not match must reach next, or they would lose the family and class that other
  // extensions give them.
  return (context, next) => (isNodeOfSymmetricTimeline(context) ? answer(context, next) : next())
}

function isNodeOfSymmetricTimeline({ topicFigure, parentTopicFigure }: TopicContext): boolean {
  // Children of other types may belong to the same parent but do not stand on the axis, so they
  // keep their own structure.
  if (topicFigure.modelAttributes.topicType !== TopicType.Attached) return false
  // The root has no parent; the optional access lets it fail the next test instead of throwing.
  const parent = parentTopicFigure()?.extendedAttributes
  // The node of another timeline keeps the class that it had before: it is no timeline itself.
  if (parent?.structureFamily !== Timeline) return false
  // The family of a child is decided from the extended attributes of its parent, so those must be
  // complete before the child's are computed.
  const { desiredStructureClass } = parent
  return desiredStructureClass === SymmetricVertical || desiredStructureClass === SymmetricVerticalBTT
}

function timelineClassOf({ layoutFactors }: TopicFigure): string {
  // Layout factors may name no class; the timeline then counts as horizontal, in line with the
  // axis that the base uses.
  return layoutFactors.effectiveStructureClass ?? Horizontal
}

/** The nodes of a timeline have no structure of their own to choose. */
function showingClassOfTimeline(forNodes: ReturnType<typeof answeringFor>): TopicExtensions['supplementaries'] {
  // Reads the effective class from the supplementaries, which must therefore be known before the
  // lists are. Each list ends up with that one class, so there is nothing to switch to.
  const onlyOwnClass = forNodes<SupplementariesContext, readonly string[]>(({ supplementaries }) => [
    supplementaries.effectiveStructureClass,
  ])
  // A node takes its class from the layout factors of its parent. Both wrappers passed in admit
  // only topics below a timeline, so the parent is there; one that let a root through would break
  // this precondition.
  return {
    effectiveStructureClass: forNodes(({ parentTopicFigure }) => timelineClassOf(requireValue(parentTopicFigure()))),
    availableMajorStructureClasses: onlyOwnClass,
    availableMinorStructureClasses: onlyOwnClass,
    availableSubMinorStructureClasses: onlyOwnClass,
  }
}
