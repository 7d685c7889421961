/*
 * Lets a summary topic and its descendants continue in the direction of the topics summed up. The
 * topic type and the parent's family first decide who belongs here. The layout factors then settle
 * one direction, which is also handed to each child as its only preferred one and so travels down
 * level by level. Placement, drop targets, navigation and the class shown all follow from that
 * direction.
 */
import { TopicType } from '../../document/vocabulary/topicType'
import { type LayoutExtensions, mergeLayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { LayoutFactors } from '../../layout/figures/branch'
import type { LayoutFactorsContext } from '../../layout/figures/topicContext'
import { isVerticalGrowthDirection } from '../../layout/queries/growthDirections'
import { ALL_GROWTH_DIRECTIONS, type LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import {
  LogicChartStructureClass,
  OrgChartStructureClass,
  StructureFamily,
} from '../../toolkit/vocabulary/structureClasses'
import { primaryDirectionOf } from '../dropping/dropTargets'
import { stackedChildrenExtensions } from '../stackedChildren'
import { answeringFor, layoutFactorsForOneSide } from '../structureFamily'

/**
 * The topic of a summary grows on in the direction of the topics that it sums up, and so does everything below it:
 *
 *     topic ─┬─ first ──┐           ┌─ child
 *            └─ second ─┴─ summary ─┴─ child
 */
export function makeSummaryStructureExtensions(): LayoutExtensions {
  const inFamily = answeringFor(StructureFamily.Summary, StructureFamily.SummarySubtopic)
  return mergeLayoutExtensions([
    stackedChildrenExtensions(inFamily, secondaryDirectionFor),
    {
      topicExtensions: {
        extendedAttributes: {
          // Goes by the topic's type alone, so a structure class stored on a summary topic doesn't
          // take it out of the family.
          primarilyForcedStructureFamily: ({ topicFigure }, next) =>
            topicFigure.modelAttributes.topicType === TopicType.Summary ? StructureFamily.Summary : next(),
          // Both families count as parents, otherwise the direction would be lost after the first
          // level. This is only a preference: a subtopic with a class of its own can leave the
          // family.
          parentPreferredStructureFamily: ({ extendedAttributes: { parentStructureFamily } }, next) =>
            parentStructureFamily === StructureFamily.Summary ||
            parentStructureFamily === StructureFamily.SummarySubtopic
              ? StructureFamily.SummarySubtopic
              : next(),
        },
        layoutFactors: inFamily(computeSummaryTopicLayoutFactors),
        supplementaries: {
          effectiveStructureClass: inFamily(context => CLASS_FOR_DIRECTION[primaryDirectionOf(context)]),
          availableMajorStructureClasses: answeringFor(StructureFamily.Summary)(({ supplementaries }) => [
            supplementaries.effectiveStructureClass,
          ]),
          availableMinorStructureClasses: inFamily(({ supplementaries }) => [supplementaries.effectiveStructureClass]),
        },
      },
    },
  ])
}

/** The structures that look the same. */
const CLASS_FOR_DIRECTION: Readonly<Record<LinearGrowthDirection, string>> = {
  right: LogicChartStructureClass.Right,
  left: LogicChartStructureClass.Left,
  down: OrgChartStructureClass.Down,
  up: OrgChartStructureClass.Up,
}

/**
 * Beside the topic the children form a column, above or below it a row: "left" gives "down", and
 * "up" gives "right".
 */
function secondaryDirectionFor(primary: LinearGrowthDirection): LinearGrowthDirection {
  return isVerticalGrowthDirection(primary) ? 'right' : 'down'
}

export function computeSummaryTopicLayoutFactors(context: LayoutFactorsContext): LayoutFactors {
  const isSummaryTopic = context.topicFigure.extendedAttributes.structureFamily === StructureFamily.Summary
  const primary = isSummaryTopic ? directionOfCoveredTopics(context) : inheritedDirection(context)
  const secondary = secondaryDirectionFor(primary)
  const factors = layoutFactorsForOneSide(context, primary, secondary)
  // Narrows the topic to the one direction, in place of what its constraints brought along. The
  // children keep their allowed directions and only have their preference set.
  const onlyPrimary = [primary]
  return {
    ...factors,
    allowedGrowthDirections: onlyPrimary,
    preferredGrowthDirections: onlyPrimary,
    secondaryGrowthDirection: secondary,
    constraintsForChildTopicById: new Map(
      Array.from(factors.constraintsForChildTopicById, ([id, constraints]) => [
        id,
        { ...constraints, preferredGrowthDirections: onlyPrimary },
      ]),
    ),
  }
}

function directionOfCoveredTopics({
  topicId,
  sheetFigure,
  parentTopicFigure,
}: LayoutFactorsContext): LinearGrowthDirection {
  // The first topic covered decides for the whole summary.
  const [firstId = ''] =
    sheetFigure.summaryFigureBySummaryTopicId.get(topicId)?.viewAttributes.visibleChildrenTopics ?? []
  // Asks for the side of that one child, since a parent such as a map can have children on several
  // sides. Without a parent figure or an entry for the child, the summary grows to the right.
  return parentTopicFigure()?.layoutFactors.passiveGrowthDirectionForChildTopicById.get(firstId) ?? 'right'
}

/**
 * This order decides, not that of the constraints: preferred directions of "up" and "left" give
 * "left".
 */
const DIRECTIONS_BY_RANK = ['right', 'left', 'down', 'up'] as const

function inheritedDirection({ constraints }: LayoutFactorsContext): LinearGrowthDirection {
  const { allowedGrowthDirections, preferredGrowthDirections = ALL_GROWTH_DIRECTIONS } = constraints()
  // The allowed directions count only when none is preferred, as with an empty list.
  return (
    DIRECTIONS_BY_RANK.find(direction => preferredGrowthDirections.includes(direction)) ??
    DIRECTIONS_BY_RANK.find(direction => allowedGrowthDirections.includes(direction)) ??
    'right'
  )
}
