import { requireValue } from '../basics/existence'
import { type ExtensionFunction, restrictToGroups } from '../layout/extensions/extensionChain'
import type { LayoutExtensions } from '../layout/extensions/layoutExtensions'
import type { LayoutFactors } from '../layout/figures/branch'
import type { LayoutFactorsContext, TopicContext } from '../layout/figures/topicContext'
import type { TopicFigure } from '../layout/figures/topicFigure'
import type { GrowthDirection, LinearGrowthDirection } from '../toolkit/vocabulary/growthDirection'
import type { StructureFamily } from '../toolkit/vocabulary/structureClasses'
import { childGrowthDirectionsFor } from './placement/growthFrames'

// What the files of the single structures have in common.

/** Makes functions that answer for the topics of the families; for all others the functions behind them are asked. */
export function answeringFor(...families: readonly StructureFamily[]) {
  return <Context extends TopicContext, Value>(
    answer: (context: Context, next: () => Value) => NoInfer<Value>,
  ): ExtensionFunction<Context, Value> => restrictToGroups<Context, Value, string | null>(familyOf, families, answer)
}

const familyOf = ({ topicFigure }: TopicContext): string | null => topicFigure.extendedAttributes.structureFamily

/** The same for the topics of which something else is true. */
export function answeringWhere(isConcerned: (topicFigure: TopicFigure) => boolean) {
  const isTopicConcerned = ({ topicFigure }: TopicContext): boolean => isConcerned(topicFigure)
  return <Context extends TopicContext, Value>(
    answer: (context: Context, next: () => Value) => NoInfer<Value>,
  ): ExtensionFunction<Context, Value> => restrictToGroups<Context, Value, boolean>(isTopicConcerned, CONCERNED, answer)
}
const CONCERNED = [true]

export interface FamilyClasses {
  readonly family: StructureFamily
  /** As documents store them, in the order in which panels offer them. */
  readonly classes: readonly string[]
  /** The class under which a topic of another family would join; null when it can't. */
  readonly classForNewcomer: (topicFigure: TopicFigure) => string | null
}

/**
 * Gives a family its classes. A topic with one of them belongs to it, and so do those below it for which nothing else
 * is chosen.
 */
export function familyExtensions({ family, classes, classForNewcomer }: FamilyClasses): LayoutExtensions {
  return {
    registeredTopicStructureClasses: classes,
    topicExtensions: {
      structureFamily: ({ structureClass }, next) => (classes.includes(structureClass) ? family : next()),
      extendedAttributes: {
        parentRecommendedStructureFamily: ({ extendedAttributes }, next) =>
          extendedAttributes.parentStructureFamily === family ? family : next(),
      },
      supplementaries: {
        availableMajorStructureClasses: ({ topicFigure, supplementaries }, next) => {
          const isMember = topicFigure.extendedAttributes.structureFamily === family
          const ownClass = isMember ? supplementaries.effectiveStructureClass : classForNewcomer(topicFigure)
          return withOnlyFittingClass(next(), classes, ownClass)
        },
      },
    },
  }
}

/** The directions of a topic whose children all stand on one side of it and grow on in that direction. */
export function layoutFactorsForOneSide(
  { constraints, topicFigure }: LayoutFactorsContext,
  side: LinearGrowthDirection,
  secondary: LinearGrowthDirection,
): LayoutFactors {
  const { visibleChildrenTopics } = topicFigure.viewAttributes
  const forEachChild = <Value>(value: Value): ReadonlyMap<string, Value> =>
    // Most topics are leaves, and share one empty map.
    visibleChildrenTopics.length === 0 ? NO_CHILDREN : new Map(visibleChildrenTopics.map(id => [id, value]))
  return {
    ...constraints(),
    primaryGrowthDirection: side,
    passiveGrowthDirectionForChildTopicById: forEachChild(side),
    rangeGrowthDirectionForChildTopicById: forEachChild(secondary),
    constraintsForChildTopicById: forEachChild({ allowedGrowthDirections: childGrowthDirectionsFor(side) }),
  }
}

const NO_CHILDREN: ReadonlyMap<string, never> = new Map<string, never>()

/** Of a family's own classes, only the one that fits the topic is offered, as the way into the family. */
export function withOnlyFittingClass(
  classes: readonly string[],
  familyClasses: readonly string[],
  fittingClass: string | null,
): readonly string[] {
  // Every topic asks every family, and there are only a few answers.
  let answers = offers.get(classes)
  if (!answers) {
    answers = new WeakMap()
    offers.set(classes, answers)
  }
  let ofFamily = answers.get(familyClasses)
  if (!ofFamily) {
    ofFamily = new Map()
    answers.set(familyClasses, ofFamily)
  }
  let offered = ofFamily.get(fittingClass)
  if (!offered) {
    offered = classes.filter(each => each === fittingClass || !familyClasses.includes(each))
    ofFamily.set(fittingClass, offered)
  }
  return offered
}

/** By what was offered so far, the classes of a family, and the one of them that fits. */
const offers = new WeakMap<readonly string[], WeakMap<readonly string[], Map<string | null, readonly string[]>>>()

/** The class that the topic is laid out as, which its structure has put among the layout factors. */
export function classInForce({ layoutFactors }: TopicFigure): string {
  return requireValue(layoutFactors.effectiveStructureClass)
}

export function unexpectedPrimaryDirection(direction: GrowthDirection, topicFigure: TopicFigure): Error {
  const { effectiveStructureClass } = topicFigure.supplementaries
  return new Error(`Unexpected primary growth direction "${direction}" for structure "${effectiveStructureClass}"`)
}
