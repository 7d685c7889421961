/*
 * Puts the children of a topic in one column to its left or right, by merging general building
 * blocks with the few answers that are special to this family. Two tables connect sides and
 * classes: one reads a side from a class, the other makes a class from a side. The layout factors
 * fix the side first, and the effective class is then derived from the primary direction, so that
 * a sheet with an obsolete class reports the current one.
 */
import { type LayoutExtensions, mergeLayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { LayoutFactors } from '../../layout/figures/branch'
import type { DropIndicatorContext, LayoutFactorsContext } from '../../layout/figures/topicContext'
import { structureClassVariantsForDirections } from '../../layout/queries/growthDirections'
import type { ViewRecord } from '../../toolkit/view/viewRecord'
import type { GrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import { LogicChartStructureClass, StructureFamily } from '../../toolkit/vocabulary/structureClasses'
import { primaryDirectionOf } from '../dropping/dropTargets'
import { type SideByClass, sideForNewcomer, sideOfTopic } from '../sideChoice'
import { dropIndicatorForStackedChildren, stackedChildrenExtensions } from '../stackedChildren'
import { answeringFor, familyExtensions, layoutFactorsForOneSide } from '../structureFamily'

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
  return mergeLayoutExtensions([
    familyExtensions({
      family: LOGIC_CHART_STRUCTURE_FAMILY,
      classes: Object.values(LogicChartStructureClass),
      // Says which class a topic would get on becoming a logic chart. A null side passes through
      // as null, meaning that no class fits.
      classForNewcomer: topicFigure => logicChartClassForSide(sideForNewcomer(topicFigure, SIDE_BY_CLASS)),
    }),
    stackedChildrenExtensions(inFamily, () => LOGIC_CHART_SECONDARY_DIRECTION),
    {
      topicExtensions: {
        isSameInAllPasses: inFamily(() => true),
        layoutFactors: inFamily(computeLogicChartLayoutFactors),
        supplementaries: {
          effectiveStructureClass: inFamily(context => logicChartClassForSide(primaryDirectionOf(context))),
          availableMinorStructureClasses: inFamily(({ topicFigure, supplementaries }) =>
            structureClassVariantsForDirections(
              [CLASS_BY_SIDE],
              supplementaries.effectiveStructureClass,
              topicFigure.layoutFactors.allowedGrowthDirections,
            ),
          ),
        },
      },
    },
  ])
}

/**
 * Holds the current classes alone. Classes written from this table are therefore current ones,
 * even where an obsolete class was read.
 */
const CLASS_BY_SIDE = { right: LogicChartStructureClass.Right, left: LogicChartStructureClass.Left }

// The obsolete classes are read, but never made.
const SIDE_BY_CLASS: SideByClass = new Map([
  [LogicChartStructureClass.Right, 'right'],
  [LogicChartStructureClass.Left, 'left'],
  [LogicChartStructureClass.ObsoleteRight, 'right'],
  [LogicChartStructureClass.ObsoleteLeft, 'left'],
])

/**
 * Falls back to the right when no side can be found, because the factors need a direction in any
 * case.
 */
export function computeLogicChartLayoutFactors(context: LayoutFactorsContext): LayoutFactors {
  const side = sideOfTopic(context, SIDE_BY_CLASS) ?? 'right'
  return layoutFactorsForOneSide(context, side, LOGIC_CHART_SECONDARY_DIRECTION)
}

/**
 * Passes the same secondary direction as the extensions above, so the indicator follows the column
 * in which the children stand.
 */
export function logicChartDropIndicator(context: DropIndicatorContext): ViewRecord | null {
  return dropIndicatorForStackedChildren(context, () => LOGIC_CHART_SECONDARY_DIRECTION)
}

/** Null stays null. */
export function logicChartClassForSide(side: GrowthDirection): string
/**
 * With a side that is known, the signature above spares callers the check for null.
 */
export function logicChartClassForSide(side: GrowthDirection | null): string | null
export function logicChartClassForSide(side: GrowthDirection | null): string | null {
  if (side === null) return null
  // Whatever isn't left gives the right class, including up and down.
  return side === 'left' ? CLASS_BY_SIDE.left : CLASS_BY_SIDE.right
}
