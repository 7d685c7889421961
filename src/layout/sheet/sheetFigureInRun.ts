/*
 * Gives the stages of one layout run a single object to read the sheet from. Its getters go to the
 * store at each access instead of holding copies, so a stage sees what earlier stages have set.
 * Topic, boundary and summary figures are made on demand and kept for the run, while relationship
 * and zone figures are the stored records themselves. The run calls startComputingLayouts once
 * model and styles are done, and from then on the lazy lookups hide figures that are not valid for
 * layout.
 */
import { makeLazyBoundaryFigure } from '../boundary/boundaryFigures'
import type { FigureLookup } from '../figures/sheetFigure'
import { type LayoutRecords, SHEET_KEY } from '../store/layoutRecords'
import type { ReusabilityHelper } from '../store/reusability'
import type { RecordSlot } from '../store/storeMembers'
import { makeLazySummaryFigure } from '../summary/summaryFigures'
import type { ExpectedHalves } from '../topic/passes/expectedHalves'
import { makeLazyTopicFigure, type PassProgress, type SheetFigureInProgress } from '../topic/storedTopicFigure'
import { type TopicPlaces, topicEndFigure } from '../topic/topicPlaces'

/** The sheet figure while a run makes it. All its records are in the store: who reads one depends on it. */
export interface SheetFigureInRun extends SheetFigureInProgress {
  /** From then on, the lookups answer only elements that are visible. */
  startComputingLayouts(): void
}

export function makeSheetFigureInRun(
  store: ReusabilityHelper,
  sheetId: string | null,
  topicPlaces: TopicPlaces,
  expectedHalves: ExpectedHalves,
  restyledTopics: Set<string>,
): SheetFigureInRun {
  // Shared by all lazy lookups below, so one call switches them together.
  let isComputingLayouts = false
  // The topic figures and the sheet figure hold this same object, so a pass counted in it is seen
  // by all of them.
  const passProgress: PassProgress = { countOfEndedPasses: 0 }
  const records = makeSheetRecordReader(store)

  /** Figures are made when they are first asked for, and live for one run. */
  function lazyFigures<Figure extends { readonly isValidForLayout: boolean }>(
    makeFigure: (id: string, store: ReusabilityHelper) => Figure,
  ): FigureLookup<Figure> {
    const figures = new Map<string, Figure>()
    return {
      get(id) {
        let figure = figures.get(id)
        if (!figure) {
          figure = makeFigure(id, store)
          figures.set(id, figure)
        }
        // Validity is tested at each call and not when the figure is made: a figure handed out
        // while styles are computed can be hidden later, and it stays in the map meanwhile.
        return isComputingLayouts && !figure.isValidForLayout ? undefined : figure
      },
    }
  }

  const topicFigureByTopicId = lazyFigures(id => makeLazyTopicFigure(id, store, passProgress, topicPlaces))

  function storedFigures<Kind extends 'relationshipFigure' | 'zoneFigure'>(
    kind: Kind,
  ): FigureLookup<LayoutRecords[Kind]> {
    // Nothing is cached or filtered here, so the answer is whatever record the store has at that
    // moment.
    return { get: id => store.get(kind, id) }
  }

  return {
    sheetId,
    pendingTasks: 0,
    passProgress,
    topicPlaces,
    expectedHalves,
    restyledTopics,
    bundleReadings: store.bundleReadings,
    // There is no way back. A run that starts anew makes another sheet figure, which begins with
    // the flag unset.
    startComputingLayouts() {
      isComputingLayouts = true
    },
    get modelAttributes() {
      return records('sheetModelAttributes')
    },
    get stats() {
      return records('sheetStats')
    },
    get styleCascade() {
      return records('sheetStyleCascade')
    },
    get computedStyle() {
      return records('sheetComputedStyle')
    },
    get viewAttributes() {
      return records('sheetViewAttributes')
    },
    get scopeOffset() {
      // This offset and the offsets of the root topics are members of one record. Read through the
      // record reader, each is a dependency of its own.
      return records('sheetRootTopicOffsets').scopeOffset
    },
    get offsetForRootTopicById() {
      return records('sheetRootTopicOffsets').offsetForRootTopicById
    },
    get topicNodeJustifiedWidthByDepthLevel() {
      // Set in the course of the run: a stage that reads it too early gets an error instead of a
      // wrong width.
      return required(store, 'topicNodeJustifiedWidthByDepthLevel')
    },
    get visibleRelationships() {
      return required(store, 'sheetVisibleRelationships')
    },
    get visibleZones() {
      return required(store, 'sheetVisibleZones')
    },
    get legendFigure() {
      // A sheet may have no legend, so a missing record is answered with null and does not throw.
      return store.get('legendFigure', SHEET_KEY) ?? null
    },
    get bounds() {
      return required(store, 'sheetBounds')
    },
    topicFigureByTopicId,
    boundaryFigureByBoundaryId: lazyFigures(makeLazyBoundaryFigure),
    summaryFigureBySummaryTopicId: lazyFigures(makeLazySummaryFigure),
    relationshipEndFigureByRelationshipEndId: {
      // A relationship can end at a topic or at another element. Topics are tried first, and an id
      // whose topic is unknown or hidden falls through to the stored end figures.
      get(id) {
        const topicFigure = topicFigureByTopicId.get(id)
        return topicFigure ? topicEndFigure(topicFigure) : store.get('relationshipEndFigure', id)
      },
    },
    relationshipFigureByRelationshipId: storedFigures('relationshipFigure'),
    zoneFigureByZoneId: storedFigures('zoneFigure'),
  }
}

/**
 * For records that a stage must have set before. Only undefined counts as missing, so an empty
 * list of relationships passes.
 */
function required<Kind extends keyof LayoutRecords>(store: ReusabilityHelper, kind: Kind): LayoutRecords[Kind] {
  const record = store.get(kind, SHEET_KEY)
  if (record === undefined) throw new Error(`The sheet has no ${kind} yet`)
  return record
}

type SheetRecordKind =
  | 'sheetModelAttributes'
  | 'sheetStats'
  | 'sheetStyleCascade'
  | 'sheetComputedStyle'
  | 'sheetViewAttributes'
  | 'sheetRootTopicOffsets'

/**
 * Every topic reads the sheet's records. To depend on single members of them keeps a new floating topic, or another
 * title of the sheet, from having all topics computed anew.
 */
function makeSheetRecordReader(
  store: ReusabilityHelper,
): <Kind extends SheetRecordKind>(kind: Kind) => LayoutRecords[Kind] {
  // One view per kind of record, kept with the record whose members it was built from.
  const views = new Map<
    SheetRecordKind,
    { readonly slot: RecordSlot<object>; readonly record: object; readonly view: object }
  >()
  return <Kind extends SheetRecordKind>(kind: Kind): LayoutRecords[Kind] => {
    let known = views.get(kind)
    // Another record may have other members, so the getters are built anew as soon as the slot
    // holds another object. As long as it holds the same one, the view is reused.
    if (!known || known.record !== known.slot.value) {
      const slot = store.slotOf(kind, SHEET_KEY)
      const record: LayoutRecords[Kind] = slot.value ?? slot.read()
      const view = {}
      for (const name of Object.keys(record) as (keyof LayoutRecords[Kind] & string)[]) {
        // The getter defers the read to the moment of use, which is what ties a reader to this
        // member alone. Being enumerable, the members also show up when a view is spread, but that
        // reads all of them.
        Object.defineProperty(view, name, { enumerable: true, get: () => slot.readMember(name) })
      }
      known = { slot, record, view }
      views.set(kind, known)
    }
    // It has a getter for every member of the record.
    return known.view as LayoutRecords[Kind]
  }
}
