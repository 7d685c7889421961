/*
 * Reduces a callout to its bare node by answering the layout questions with fixed, mostly empty
 * values. Styles and view attributes are decided by the topic type, which also forces the
 * structure family. Layout factors, branch and supplementaries are then answered by family. The
 * branch has no spacing and no button metrics, and the groups for connections and buttons are
 * null, so the bounds of the node are those of the branch.
 */
import { zeroPoint } from '../../basics/geometry/point'
import { NONE } from '../../basics/lists'
import { TopicType } from '../../document/vocabulary/topicType'
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { Branch } from '../../layout/figures/branch'
import type { BranchContext, TopicContext } from '../../layout/figures/topicContext'
import { LinePattern } from '../../toolkit/vocabulary/patterns'
import { ArrowShapeClass, BranchConnectionClass } from '../../toolkit/vocabulary/shapeIds'
import { LogicChartStructureClass, StructureFamily } from '../../toolkit/vocabulary/structureClasses'
import { answeringFor } from '../structureFamily'

/** A callout shows nothing but itself, without border and branch lines; its wedge is part of its node. */
export function makeCalloutStructureExtensions(): LayoutExtensions {
  const inFamily = answeringFor(StructureFamily.Callout)
  // In the layout factors the spread of the constraints has to come first, because the fixed
  // direction and the empty maps after it override what the constraints say.
  return {
    topicExtensions: {
      styleCascade: {
        borderLineWidth: { preUserValue: forCallouts('0') },
        borderLinePattern: { preUserValue: forCallouts(LinePattern.None) },
        arrowEndClass: { preUserValue: forCallouts(ArrowShapeClass.None) },
        lineClass: { preUserValue: forCallouts(BranchConnectionClass.Straight) },
        linePattern: { preUserValue: forCallouts(LinePattern.Solid) },
      },
      extendedAttributes: {
        primarilyForcedStructureFamily: forCallouts(StructureFamily.Callout),
        // This looks at the family of the parent, not at the topic's own type, so a topic below a
        // callout prefers the callout family even when it is no callout itself.
        parentPreferredStructureFamily: ({ extendedAttributes }, next) =>
          extendedAttributes.parentStructureFamily === StructureFamily.Callout ? StructureFamily.Callout : next(),
      },
      viewAttributes: {
        visibleChildrenTopics: forCallouts(NONE),
        visibleNormalBoundaries: forCallouts(NONE),
        visibleMasterBoundaries: forCallouts(NONE),
        visibleSummaryTopics: forCallouts(NONE),
        visibleCalloutId: forCallouts(null),
        allowChangingNodeBorderLineColor: forCallouts(false),
        allowChangingConnectionLineColor: forCallouts(false),
        allowChangingConnectionLineWidth: forCallouts(false),
      },
      layoutFactors: inFamily(({ constraints }) => ({
        ...constraints(),
        primaryGrowthDirection: 'right',
        passiveGrowthDirectionForChildTopicById: NOTHING_BY_ID,
        constraintsForChildTopicById: NOTHING_BY_ID,
        rangeGrowthDirectionForChildTopicById: NOTHING_BY_ID,
      })),
      branch: inFamily(branchWithoutChildren),
      supplementaries: {
        effectiveStructureClass: inFamily(() => LogicChartStructureClass.Right),
        availableMajorStructureClasses: inFamily(({ supplementaries }) => [supplementaries.effectiveStructureClass]),
        availableMinorStructureClasses: inFamily(({ supplementaries }) => [supplementaries.effectiveStructureClass]),
        connectionGroup: inFamily(() => null),
        foldButtonGroup: inFamily(() => null),
        unfoldButtonGroup: inFamily(() => null),
      },
    },
  }
}

/**
 * One empty map serves all three per-child factors. Its value type is never, which fits maps of
 * any value type, and a lookup gives undefined, so readers need their own fallback.
 */
const NOTHING_BY_ID: ReadonlyMap<string, never> = new Map<string, never>()

/**
 * For a callout the value is returned and the rest of the chain is not asked; other topics get
 * whatever next gives. The second type parameter lets the value stand in a slot that also admits
 * other types.
 */
function forCallouts<Value>(value: Value) {
  return <Other>({ topicFigure }: TopicContext, next: () => Value | Other): Value | Other =>
    topicFigure.modelAttributes.topicType === TopicType.Callout ? value : next()
}

/**
 * For a topic of the callout type the list of visible children is empty, and so is the map. A
 * topic that is in the family by its parent may still list children, say 'a' and 'b'; both then
 * get the zero point, so that a lookup by id finds an offset. The bounds are the node view itself,
 * not a copy.
 */
function branchWithoutChildren({ topicFigure, node }: BranchContext): Branch {
  return {
    majorSpacing: 0,
    minorSpacing: 0,
    arrowSpacing: 0,
    offsetForChildTopicById: new Map(topicFigure.viewAttributes.visibleChildrenTopics.map(id => [id, zeroPoint])),
    calloutOffset: null,
    foldButtonMetrics: null,
    bounds: node.nodeView,
  }
}
