import { requireValue } from '../../document/requireValue'
import type { SheetFigure } from '../figures/sheetFigure'
import { type LayoutRecords, SHEET_KEY } from '../store/layoutRecords'
import type { ReusabilityHelper } from '../store/reusability'

/** Gathers what a completed run has made into plain data. */
export function snapshotSheetFigure(
  store: ReusabilityHelper,
  sheetId: string | null,
  pendingTasks: number,
): SheetFigure {
  const record = <Kind extends keyof LayoutRecords>(kind: Kind): NonNullable<LayoutRecords[Kind]> =>
    requireValue(store.get(kind, SHEET_KEY))
  const { offsetForRootTopicById, scopeOffset } = record('sheetRootTopicOffsets')
  return {
    sheetId,
    modelAttributes: record('sheetModelAttributes'),
    stats: record('sheetStats'),
    styleCascade: record('sheetStyleCascade'),
    computedStyle: record('sheetComputedStyle'),
    viewAttributes: record('sheetViewAttributes'),
    // A run makes these records for visible elements alone.
    topicFigureByTopicId: store.collect('topicFigure'),
    boundaryFigureByBoundaryId: store.collect('boundaryFigure'),
    summaryFigureBySummaryTopicId: store.collect('summaryFigure'),
    relationshipFigureByRelationshipId: store.collect('relationshipFigure'),
    zoneFigureByZoneId: store.collect('zoneFigure'),
    relationshipEndFigureByRelationshipEndId: store.collect('relationshipEndFigure'),
    topicNodeJustifiedWidthByDepthLevel: record('topicNodeJustifiedWidthByDepthLevel'),
    scopeOffset,
    offsetForRootTopicById,
    visibleRelationships: record('sheetVisibleRelationships'),
    visibleZones: record('sheetVisibleZones'),
    legendFigure: store.get('legendFigure', SHEET_KEY) ?? null,
    bounds: record('sheetBounds'),
    pendingTasks,
  }
}
