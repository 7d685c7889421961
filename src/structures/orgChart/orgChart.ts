/*
 * Chooses whether an org chart grows down or up, and derives the rest of its behavior from that
 * choice. The layout factors come first, out of the directions the surroundings allow and the
 * class the topic asks for. The class shown to the user is then read back from the computed
 * direction, not from the request, so it can't contradict the layout.
 */
import { type LayoutExtensions, mergeLayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { LayoutFactors } from '../../layout/figures/branch'
import type { LayoutFactorsContext } from '../../layout/figures/topicContext'
import { structureClassVariantsForDirections } from '../../layout/queries/growthDirections'
import { OrgChartStructureClass, StructureFamily } from '../../toolkit/vocabulary/structureClasses'
import { stackedChildrenExtensions } from '../stackedChildren'
import { answeringFor, familyExtensions, layoutFactorsForOneSide } from '../structureFamily'

/**
 * Children stand beside each other below their topic, or above it:
 *
 *              topic
 *        ┌───────┼───────┐
 *      first  second   third
 */
export function makeOrgChartStructureExtensions(): LayoutExtensions {
  const inFamily = answeringFor(StructureFamily.OrgChart)
  return mergeLayoutExtensions([
    familyExtensions({
      family: StructureFamily.OrgChart,
      classes: Object.values(OrgChartStructureClass),
      // A newcomer gets the first allowed class, or null when no class fits the allowed
      // directions.
      classForNewcomer: ({ layoutFactors }) => allowedClasses(layoutFactors)[0] ?? null,
    }),
    stackedChildrenExtensions(inFamily, () => 'right'),
    {
      topicExtensions: {
        isSameInAllPasses: inFamily(() => true),
        layoutFactors: inFamily(computeOrgChartLayoutFactors),
        supplementaries: {
          effectiveStructureClass: inFamily(({ topicFigure }) =>
            topicFigure.layoutFactors.primaryGrowthDirection === 'up'
              ? OrgChartStructureClass.Up
              : OrgChartStructureClass.Down,
          ),
          availableMinorStructureClasses: inFamily(({ topicFigure }) => allowedClasses(topicFigure.layoutFactors)),
        },
      },
    },
  ])
}

const CLASSES_BY_DIRECTION = { down: OrgChartStructureClass.Down, up: OrgChartStructureClass.Up }

/**
 * With both directions allowed this gives Down, then Up; with up alone, just Up. The order
 * matters, since a newcomer takes the first entry.
 */
function allowedClasses({ allowedGrowthDirections }: LayoutFactors): readonly string[] {
  return structureClassVariantsForDirections(
    [CLASSES_BY_DIRECTION],
    OrgChartStructureClass.Down,
    allowedGrowthDirections,
  )
}

/**
 * Down is the fallback: up wins only if it is allowed and either down isn't or the topic asks for
 * Up. So a topic that asks for Down where only up is allowed grows up, and one with another class
 * or none grows down where both are.
 */
export function computeOrgChartLayoutFactors(context: LayoutFactorsContext): LayoutFactors {
  const { allowedGrowthDirections: allowed } = context.constraints()
  const { desiredStructureClass } = context.topicFigure.extendedAttributes
  const growsUp =
    allowed.includes('up') && (!allowed.includes('down') || desiredStructureClass === OrgChartStructureClass.Up)
  // The row runs to the right, as in the rule given to stackedChildrenExtensions; the two must
  // agree, or siblings would be placed in one direction and navigated in another.
  return layoutFactorsForOneSide(context, growsUp ? 'up' : 'down', 'right')
}
