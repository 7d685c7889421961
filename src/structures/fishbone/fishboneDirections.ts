/*
 * Settles all directions in a fishbone: which way the backbone grows, on which side of it each
 * bone stands, and where the children of a bone may grow. The head's factors are computed first,
 * since a bone reads the backbone's direction and the spacings from the figure of its parent. The
 * bone stores both in its own factors, and bonePositionOf later rebuilds the bone's frame from
 * them without going back to the head. The remaining functions translate between sides and the two
 * fishbone classes.
 */
import { requireValue } from '../../basics/existence'
import type { Transposer } from '../../basics/geometry/transposer'
import type { LayoutFactors, Spacings } from '../../layout/figures/branch'
import type { LayoutFactorsContext, TopicContext } from '../../layout/figures/topicContext'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { assertLinearGrowthDirection, oppositeGrowthDirection } from '../../layout/queries/growthDirections'
import {
  ALL_GROWTH_DIRECTIONS,
  type GrowthDirection,
  type LinearGrowthDirection,
} from '../../toolkit/vocabulary/growthDirection'
import { FishboneStructureClass } from '../../toolkit/vocabulary/structureClasses'
import { spacingsForTopic } from '../placement/branchSpacing'
import { childGrowthDirectionsFor } from '../placement/growthFrames'
import { sidesForChildrenByAllocation } from '../placement/sidedBranch'
import { type Side, type SideByClass, sideForSnappingOffsets } from '../sideChoice'
import { boneFrameFor } from './fishboneFrames'

/**
 * These fields are optional because other structures leave them out. The head fills spacings, and
 * a bone fills the two parent fields.
 */
declare module '../../layout/figures/branch' {
  interface LayoutFactors {
    /** Of the head of a fishbone. */
    readonly spacings?: Spacings
    /** What a bone knows of its head: where the backbone grows, and the head's spacings. */
    readonly parentPrimaryGrowthDirection?: LinearGrowthDirection
    readonly parentSpacings?: Spacings
  }
}

/**
 * The side is where the backbone grows, so a left-headed fishbone maps to 'right'. Classes of
 * other structures are missing here, and a lookup for them falls back to null.
 */
const SIDE_BY_CLASS: SideByClass = new Map([
  [FishboneStructureClass.LeftHeaded, 'right'],
  [FishboneStructureClass.RightHeaded, 'left'],
])

/** Null stays null. */
export function fishboneClassForSide(side: GrowthDirection): string
export function fishboneClassForSide(side: GrowthDirection | null): string | null
export function fishboneClassForSide(side: GrowthDirection | null): string | null {
  if (side === null) return null
  // Every direction except 'left' gives the left-headed class, including 'up' and 'down'.
  return side === 'left' ? FishboneStructureClass.RightHeaded : FishboneStructureClass.LeftHeaded
}

/** The class under which a topic of another structure would become the head of a fishbone; null when it can't. */
export function fishboneClassForNewcomer({ layoutFactors, extendedAttributes }: TopicFigure): string | null {
  // Without preferences the list is empty here, whereas a topic that already is a head counts all
  // directions as preferred. The null passed below stands in the place of the user's own choice of
  // class.
  const { allowedGrowthDirections, preferredGrowthDirections = [] } = layoutFactors
  const skeletonSide = SIDE_BY_CLASS.get(extendedAttributes.skeletonRecommendedStructureClass) ?? null
  return fishboneClassForSide(
    sideForSnappingOffsets(allowedGrowthDirections, preferredGrowthDirections, null, skeletonSide),
  )
}

export function computeFishHeadLayoutFactors(context: LayoutFactorsContext): LayoutFactors {
  const { extendedAttributes, viewAttributes } = context.topicFigure
  const { visibleChildrenTopics: bones } = viewAttributes
  const constraints = context.constraints()
  const { allowedGrowthDirections, preferredGrowthDirections = ALL_GROWTH_DIRECTIONS } = constraints
  // Takes the allowed and preferred directions together with the sides of the user's class and of
  // the skeleton's class. If no side comes out of these, the backbone grows to the right.
  const backbone: Side =
    sideForSnappingOffsets(
      allowedGrowthDirections,
      preferredGrowthDirections,
      SIDE_BY_CLASS.get(extendedAttributes.userSpecifiedStructureClass) ?? null,
      SIDE_BY_CLASS.get(extendedAttributes.skeletonRecommendedStructureClass) ?? null,
    ) ?? 'right'
  // Bones take turns from the upper side, except that the ones sharing a boundary stay together.
  // Five bones with the second and third in a boundary give up, down, down, up, down.
  const laneOfBone = sidesForChildrenByAllocation(
    bones,
    viewAttributes.boundaryAllocationStackForChildTopicById,
    viewAttributes.summaryAllocationStackForChildTopicById,
    'up',
  )
  // The constraints come first so that the head's own values replace theirs. Every bone is allowed
  // exactly one direction, back towards the backbone: a bone in the lane 'up' may grow 'down'.
  // computeFishboneLayoutFactors throws if it finds any other number of directions.
  return {
    ...constraints,
    primaryGrowthDirection: backbone,
    passiveGrowthDirectionForChildTopicById: laneOfBone,
    constraintsForChildTopicById: new Map(
      Array.from(laneOfBone, ([id, lane]) => [id, { allowedGrowthDirections: [oppositeGrowthDirection(lane)] }]),
    ),
    rangeGrowthDirectionForChildTopicById: new Map(bones.map(id => [id, backbone])),
    spacings: spacingsForTopic(context),
  }
}

export function computeFishboneLayoutFactors(context: LayoutFactorsContext): LayoutFactors {
  const { visibleChildrenTopics: children } = context.topicFigure.viewAttributes
  const head = requireValue(context.parentTopicFigure())
  const constraints = context.constraints()
  const [towardsBackbone, ...others] = constraints.allowedGrowthDirections
  if (towardsBackbone === undefined || others.length > 0) {
    throw new Error(
      `Topic as a child of the fishbone can ONLY have 1 allowed directions rather than "${constraints.allowedGrowthDirections.length}"`,
    )
  }
  const primary = assertLinearGrowthDirection(towardsBackbone)
  const awayFromHead = assertLinearGrowthDirection(head.layoutFactors.primaryGrowthDirection)
  // A bone limits its children by the direction of the backbone, not by its own. This keeps a
  // fishbone on a bone from growing back over the slanted line.
  const constraintsForChild = { allowedGrowthDirections: childGrowthDirectionsFor(awayFromHead) }
  return {
    ...constraints,
    primaryGrowthDirection: primary,
    parentPrimaryGrowthDirection: awayFromHead,
    passiveGrowthDirectionForEachChildTopic: awayFromHead,
    passiveGrowthDirectionForChildTopicById: new Map(children.map(id => [id, awayFromHead])),
    constraintsForChildTopicById: new Map(children.map(id => [id, constraintsForChild])),
    rangeGrowthDirectionForChildTopicById: new Map(children.map(id => [id, primary])),
    parentSpacings: head.layoutFactors.spacings,
  }
}

/** A bone as seen from its head. */
export interface BonePosition {
  readonly frame: Transposer
  readonly awayFromHead: LinearGrowthDirection
  readonly spacingsOfHead: Spacings
}

/**
 * Works for bones alone, since both parent fields must be present. The lane is the opposite of the
 * bone's growth: one that grows 'down' stands in the lane 'up'. This reverses the step by which
 * the head turned lanes into allowed directions, so placement and dropping use the same frame.
 */
export function bonePositionOf({ topicFigure }: Pick<TopicContext, 'topicFigure'>): BonePosition {
  const { primaryGrowthDirection, parentPrimaryGrowthDirection, parentSpacings } = topicFigure.layoutFactors
  const awayFromHead = requireValue(parentPrimaryGrowthDirection)
  const lane = oppositeGrowthDirection(assertLinearGrowthDirection(primaryGrowthDirection))
  return { frame: boneFrameFor(awayFromHead, lane), awayFromHead, spacingsOfHead: requireValue(parentSpacings) }
}
