/*
 * Builds the layout rules for topics whose children stand in a stack beside them, held by one
 * brace. The side is settled first, in the layout factors; the effective structure class is then
 * read back from the growth direction, and the available variants from that class. A second set of
 * rules goes by the line class instead of the family: it empties the ordinary connections and
 * supplies the brace as a background view. The two sets meet in the style cascade, where the
 * family proposes the brace as its line class.
 */
import { type LayoutExtensions, mergeLayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { LayoutFactors } from '../../layout/figures/branch'
import type { LayoutFactorsContext } from '../../layout/figures/topicContext'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import type { TopicViewAttributes } from '../../layout/figures/topicViewAttributes'
import { structureClassVariantsForDirections } from '../../layout/queries/growthDirections'
import { ArrowShapeClass, InternalBranchConnectionClass } from '../../toolkit/vocabulary/shapeIds'
import { ArrowPaddingLevel, ConnectionSpacingLevel } from '../../toolkit/vocabulary/spacingLevels'
import { BraceMapStructureClass, StructureFamily } from '../../toolkit/vocabulary/structureClasses'
import { type SideByClass, sideForNewcomer, sideOfTopic } from '../sideChoice'
import { stackedChildrenExtensions } from '../stackedChildren'
import { answeringFor, familyExtensions, layoutFactorsForOneSide } from '../structureFamily'
import { braceAnchorPoint, braceMapBackgroundViews } from './braceLine'

/**
 * One brace in place of the branch lines holds the children together:
 *
 *            ⎧ first
 *     topic  ⎨ second
 *            ⎩ third
 */
export function makeBraceMapStructureExtensions(): LayoutExtensions {
  const inFamily = answeringFor(StructureFamily.BraceMap)
  return mergeLayoutExtensions([
    familyExtensions({
      family: StructureFamily.BraceMap,
      classes: Object.values(BraceMapStructureClass),
      // Null from the side choice is passed on as null, so no class is made up for a newcomer
      // without a side.
      classForNewcomer: topicFigure => {
        const side = sideForNewcomer(topicFigure, SIDE_BY_CLASS)
        return side === null ? null : CLASS_BY_SIDE[side]
      },
    }),
    stackedChildrenExtensions(inFamily, () => 'down', {
      contentAlign: 'branchEdge',
      ignoresBaselineSnapping: true,
      computeCustomAnchorPoint: braceAnchorPoint,
    }),
    {
      topicExtensions: {
        styleCascade: { lineClass: { preUserValue: inFamily(() => InternalBranchConnectionClass.Brace) } },
        isSameInAllPasses: inFamily(() => true),
        layoutFactors: inFamily(computeBraceMapLayoutFactors),
        supplementaries: {
          effectiveStructureClass: inFamily(({ topicFigure }) =>
            topicFigure.layoutFactors.primaryGrowthDirection === 'left' ? CLASS_BY_SIDE.left : CLASS_BY_SIDE.right,
          ),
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
    braceLineExtensions,
  ])
}

/**
 * These two tables are inverses of one another and have to change together: one turns a chosen
 * side into a class, the other reads the side out of a class.
 */
const CLASS_BY_SIDE = { right: BraceMapStructureClass.Right, left: BraceMapStructureClass.Left }
const SIDE_BY_CLASS: SideByClass = new Map([
  [BraceMapStructureClass.Right, 'right'],
  [BraceMapStructureClass.Left, 'left'],
])

/**
 * Without a side from the topic the map grows to the right, while the children stack downwards in
 * both cases. The effective structure class treats anything but 'left' as right, which agrees with
 * this fallback.
 */
export function computeBraceMapLayoutFactors(context: LayoutFactorsContext): LayoutFactors {
  return layoutFactorsForOneSide(context, sideOfTopic(context, SIDE_BY_CLASS) ?? 'right', 'down')
}

/** For the topics whose line is a brace. It asks for its own spacing, and takes the place of the lines to the children. */
const braceLineExtensions: LayoutExtensions = {
  topicExtensions: {
    viewAttributes: {
      majorSpacingLevel: ({ viewAttributes }, next) =>
        hasBrace(viewAttributes) ? ConnectionSpacingLevel.Thin : next(),
      // The medium padding applies just where the line has no target arrow; with an arrow, the
      // next rule in the chain decides.
      connectionArrowPaddingLevel: ({ viewAttributes }, next) =>
        hasBrace(viewAttributes) && viewAttributes.connectionTargetArrowShapeClass === ArrowShapeClass.None
          ? ArrowPaddingLevel.Medium
          : next(),
      // For a brace the answer is false without asking the rest of the chain.
      enableOutwardOffset: ({ viewAttributes }, next) => !hasBrace(viewAttributes) && next(),
      isConnectionLineVisibleForUnfoldButton: ({ viewAttributes }, next) => !hasBrace(viewAttributes) && next(),
    },
    // An empty path marks the connection as replaced. The rule for the line below recognises it by
    // its length and returns null, which also drops the arrows, since connectionViews stops at a
    // missing line.
    connectionShape: ({ topicFigure }, next) => (hasBraceLine(topicFigure) ? { path: [] } : next()),
    // The length is tested as well as the class, so a path with commands, such as the two that
    // lead to an unfold button, still goes on to the next rule.
    connectionLine: ({ topicFigure, connectionPath }, next) =>
      hasBraceLine(topicFigure) && connectionPath.length === 0 ? null : next(),
    supplementaries: {
      backgroundViews: (context, next) =>
        hasBraceLine(context.topicFigure) ? braceMapBackgroundViews(context) : next(),
    },
  },
}

/**
 * Takes bare attributes because the rules above run while the view attributes are being worked
 * out; hasBraceLine serves those that have a topic figure.
 */
function hasBrace({ connectionShapeClass }: Pick<TopicViewAttributes, 'connectionShapeClass'>): boolean {
  return connectionShapeClass === InternalBranchConnectionClass.Brace
}

function hasBraceLine({ viewAttributes }: TopicFigure): boolean {
  return hasBrace(viewAttributes)
}
