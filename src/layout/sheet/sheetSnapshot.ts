/*
 * Reads the records in the store and puts them together as one SheetFigure. Records of the sheet
 * as a whole are looked up under SHEET_KEY, those of elements are collected into maps by id. Topic
 * figures get their places first, because the topics' relationship ends are derived from the
 * placed figures.
 */
import { requireValue } from '../../basics/existence'
import type { RelationshipEndFigure } from '../figures/relationshipFigure'
import type { SheetFigure } from '../figures/sheetFigure'
import type { TopicFigure } from '../figures/topicFigure'
import { type LayoutRecords, SHEET_KEY } from '../store/layoutRecords'
import type { ReusabilityHelper } from '../store/reusability'
import { type TopicPlaces, topicEndFigure } from '../topic/topicPlaces'

/** Gathers what a completed run has made into plain data. */
export function snapshotSheetFigure(
  store: ReusabilityHelper,
  sheetId: string | null,
  topicPlaces: TopicPlaces,
  pendingTasks: number,
): SheetFigure {
  // For records that the run must have made already. The legend figure is read without this
  // helper, since null is a valid value of it.
  const record = <Kind extends keyof LayoutRecords>(kind: Kind): NonNullable<LayoutRecords[Kind]> =>
    requireValue(store.get(kind, SHEET_KEY))
  const { offsetForRootTopicById, scopeOffset } = record('sheetRootTopicOffsets')
  // A run makes these records for visible elements alone.
  const topicFigureByTopicId = topicPlaces.place(store.collect('topicFigure'))
  // Collected right away, so that a later read of the getter below doesn't have to ask the store
  // again.
  const otherEnds = store.collect('relationshipEndFigure')
  let allEnds: ReadonlyMap<string, RelationshipEndFigure> | null = null
  return {
    sheetId,
    modelAttributes: record('sheetModelAttributes'),
    stats: record('sheetStats'),
    styleCascade: record('sheetStyleCascade'),
    computedStyle: record('sheetComputedStyle'),
    viewAttributes: record('sheetViewAttributes'),
    topicFigureByTopicId,
    boundaryFigureByBoundaryId: store.collect('boundaryFigure'),
    summaryFigureBySummaryTopicId: store.collect('summaryFigure'),
    relationshipFigureByRelationshipId: store.collect('relationshipFigure'),
    zoneFigureByZoneId: store.collect('zoneFigure'),
    // Only hands that draw relationships ask for them.
    get relationshipEndFigureByRelationshipEndId() {
      // Merged on the first read and kept, so repeated reads give the same map.
      allEnds ??= withTopicEnds(otherEnds, topicFigureByTopicId)
      return allEnds
    },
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

function withTopicEnds(
  otherEnds: ReadonlyMap<string, RelationshipEndFigure>,
  topicFigures: ReadonlyMap<string, TopicFigure>,
): ReadonlyMap<string, RelationshipEndFigure> {
  // A copy, so the collected map stays as it is. Should an id be in both, the topic's end wins.
  const ends = new Map(otherEnds)
  for (const [id, figure] of topicFigures) ends.set(id, topicEndFigure(figure))
  return ends
}
