/*
 * Gathers the layout extensions of the structures into two ordered lists, one for tables and one
 * for branches. Each call runs the factories anew and returns a fresh list, so a caller that needs
 * the same objects again has to keep them. A new structure takes effect here once its factory is
 * called in one of the two lists.
 */
import type { LayoutExtensions } from '../layout/extensions/layoutExtensions'
import { makeBraceMapStructureExtensions } from './braceMap/braceMap'
import { makeCalloutStructureExtensions } from './callout/callout'
import { makeFishboneStructureExtensions } from './fishbone/fishbone'
import { makeGridStructureExtensions } from './grid/grid'
import { makeLogicChartStructureExtensions } from './logicChart/logicChart'
import { makeMapStructureExtensions } from './map/map'
import { makeMatrixStructureExtensions } from './matrix/matrix'
import { makeOrgChartStructureExtensions } from './orgChart/orgChart'
import { makeSummaryStructureExtensions } from './summary/summary'
import { makeTimelineStructureExtensions } from './timeline/timeline'
import { makeTreeChartStructureExtensions } from './treeChart/treeChart'
import { makeTreeTableStructureExtensions } from './treeTable/treeTable'

// Panels offer structures in this order: those with cells, then the others.

export function makeTableStructures(): readonly LayoutExtensions[] {
  return [makeGridStructureExtensions(), makeTreeTableStructureExtensions(), makeMatrixStructureExtensions()]
}

/** Those that join topics by lines, and what surrounds topics in all of them. */
export function makeBranchStructures(): readonly LayoutExtensions[] {
  // The place in the list is the order shown to the user, so a new entry belongs where it should
  // appear. Summary and callout come last, after the structures that arrange topics.
  return [
    makeTimelineStructureExtensions(),
    makeFishboneStructureExtensions(),
    makeOrgChartStructureExtensions(),
    makeTreeChartStructureExtensions(),
    makeBraceMapStructureExtensions(),
    makeMapStructureExtensions(),
    makeLogicChartStructureExtensions(),
    makeSummaryStructureExtensions(),
    makeCalloutStructureExtensions(),
  ]
}
