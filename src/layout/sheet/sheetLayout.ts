import { requireValue } from '../../basics/existence'
import { zeroPoint } from '../../basics/geometry/point'
import type { TextView } from '../../toolkit/view/viewRecord'
import {
  registerBoundaryModelAttributes,
  registerBoundaryStyleComputations,
  registerBoundarySupplementaries,
  registerCoordinatedBoundaryLayout,
  registerEstimatedBoundaryLayout,
  registerInitializedBoundaryLayout,
  registerValidatedBoundaryLayout,
  snapshotBoundaryFigure,
} from '../boundary/boundaryFigures'
import type { LayoutInstruments } from '../engine/instruments'
import type { LayoutInput } from '../engine/layoutInput'
import type { LayoutExtensions } from '../extensions/layoutExtensions'
import type { SheetFigure } from '../figures/sheetFigure'
import { makeLegendFigure } from '../legend/legendFigure'
import {
  computeVisibleRelationships,
  registerDeferredRelationshipFigures,
  registerRelationshipModelAttributes,
  registerSheetRelationshipFigures,
} from '../relationship/relationshipFigures'
import { SHEET_KEY } from '../store/layoutRecords'
import type { ReusabilityHelper } from '../store/reusability'
import {
  registerCoordinatedSummaryLayout,
  registerEstimatedSummaryLayout,
  registerSummaryModelAttributes,
  registerSummaryStyleComputations,
  registerSummarySupplementaries,
  registerValidatedSummaryLayout,
  snapshotSummaryFigure,
} from '../summary/summaryFigures'
import { computeSummaryMargins } from '../summary/summaryMargins'
import type { AttachedElements } from '../topic/attachedElements'
import { ExpectedHalves } from '../topic/passes/expectedHalves'
import {
  expectedTextsOf,
  registerEstimatedNodeContents,
  registerEstimatedTopicLayout,
  runTopicLayoutPasses,
} from '../topic/passes/layoutPasses'
import type { TopicStageContext } from '../topic/storedTopicFigure'
import { TopicPlaces } from '../topic/topicPlaces'
import {
  placeTopicBranch,
  registerTopicModelAttributes,
  registerTopicStyleComputations,
  registerTopicSupplementaries,
} from '../topic/topicStages'
import { registerZoneFigures, registerZoneModelAttributes } from '../zone/zoneFigures'
import { computeRootTopicOffsets } from './rootTopicOffsets'
import { computeSheetBounds } from './sheetBounds'
import { makeSheetFigureInRun } from './sheetFigureInRun'
import { computeSheetModelAttributes } from './sheetModelAttributes'
import { snapshotSheetFigure } from './sheetSnapshot'
import { computeSheetStats } from './sheetStats'
import { computeSheetComputedStyle, computeSheetStyleCascade } from './sheetStyle'
import { computeSheetViewAttributes } from './sheetViewAttributes'
import { makeInputTracker } from './trackedInput'

/** With fewer topics, two runs are over sooner than a font has come. */
const TOPICS_WORTH_WAITING = 500

/** Lays out one version of a sheet after the other, each starting from the one before. */
export interface SheetLayout {
  (input: LayoutInput): SheetFigure
  /** Null when hundreds of titles get a font that isn't there yet: there is a figure as soon as its task has ended. */
  (input: LayoutInput, mayWaitForFonts: boolean): SheetFigure | null
}

export function makeSheetLayout(
  store: ReusabilityHelper,
  instruments: LayoutInstruments,
  extensions: LayoutExtensions,
  shownFigure: SheetFigure | null = null,
): SheetLayout {
  const inputTracker = makeInputTracker(store)
  const topicPlaces = new TopicPlaces(store)
  const expectedHalves = new ExpectedHalves(store)
  const restyledTopics = new Set<string>()
  let formerFigure: SheetFigure | null = null
  let completeFigure = shownFigure

  const startRun = (
    input: LayoutInput,
    outdatedSheetFigureRef: TopicStageContext['outdatedSheetFigureRef'],
  ): TopicStageContext => {
    inputTracker.update(input)
    const sheetFigure = makeSheetFigureInRun(
      store,
      input.sheet?.id ?? null,
      topicPlaces,
      expectedHalves,
      restyledTopics,
    )
    const context: TopicStageContext = {
      input: inputTracker.input,
      sheetFigure,
      instruments,
      extensions,
      outdatedSheetFigureRef,
    }
    readModel(context, store)
    computeStyles(context, store)
    sheetFigure.startComputingLayouts()
    return context
  }

  /**
   * All that comes before the first pass that needs the places of other topics. Answers whether no text was measured on
   * the way: rather than to go on with their estimated sizes, the run starts anew.
   */
  const estimateLayouts = (context: TopicStageContext, expectedTexts: readonly TextView[]): boolean => {
    // Asked for together and in advance, most texts have their sizes when the contents are drawn.
    for (const text of expectedTexts) instruments.measureText(text)
    restyledTopics.clear()
    instruments.finishMeasuring()
    for (const id of rootTopicsOf(context)) registerEstimatedNodeContents(context, id, store)
    // A run that starts anew must not find anything in doubt that this one has met.
    store.sweep()
    if (instruments.finishMeasuring()) return false
    for (const id of rootTopicsOf(context)) registerEstimatedTopicLayout(context, id, store, attachedElements)
    store.sweep()
    return !instruments.finishMeasuring()
  }

  const isWorthWaitingForFonts = (texts: readonly TextView[]): boolean =>
    texts.length >= TOPICS_WORTH_WAITING && texts.filter(instruments.isFontExpectedFor).length >= TOPICS_WORTH_WAITING

  function layOut(input: LayoutInput): SheetFigure
  function layOut(input: LayoutInput, mayWaitForFonts: boolean): SheetFigure | null
  function layOut(input: LayoutInput, mayWaitForFonts = false): SheetFigure | null {
    const outdatedSheetFigureRef = { current: formerFigure, complete: completeFigure }
    store.begin()
    expectedHalves.forget()
    let context = startRun(input, outdatedSheetFigureRef)
    let expectedTexts = expectedTextsOf(context, restyledTopics)
    // The run stays open: the next one takes up where it stopped, as after a failed one.
    if (mayWaitForFonts && isWorthWaitingForFonts(expectedTexts)) return null
    // Some nodes find their width by trial: they ask for another measurement, a few times. And a map may find, once, that
    // it has to divide its main topics in another way.
    while (!estimateLayouts(context, expectedTexts) || !runTopicLayoutPasses(context, store, attachedElements)) {
      store.restart()
      context = startRun(input, outdatedSheetFigureRef)
      expectedTexts = expectedTextsOf(context, restyledTopics)
    }
    computePlaces(context, store)

    instruments.flush()
    store.flush()

    const figure = snapshotSheetFigure(store, input.sheet?.id ?? null, topicPlaces, instruments.pendingTasks())
    outdatedSheetFigureRef.current = null
    outdatedSheetFigureRef.complete = null
    formerFigure = figure
    if (figure.pendingTasks === 0) completeFigure = figure
    return figure
  }
  return layOut
}

function readModel(context: TopicStageContext, store: ReusabilityHelper): void {
  const { rootTopics, zones, relationships } = store.set('sheetModelAttributes', SHEET_KEY, () =>
    computeSheetModelAttributes(context),
  )
  for (const id of rootTopics) registerTopicModelAttributes(context, id, store, attachedElements)
  for (const id of zones) registerZoneModelAttributes(context, id, store)
  for (const id of relationships) registerRelationshipModelAttributes(context, id, store)
  store.set('sheetStats', SHEET_KEY, () => computeSheetStats(context))
  store.sweep()
}

function computeStyles(context: TopicStageContext, store: ReusabilityHelper): void {
  store.set('sheetStyleCascade', SHEET_KEY, () => computeSheetStyleCascade(context))
  store.set('sheetComputedStyle', SHEET_KEY, () => computeSheetComputedStyle(context))
  store.set('sheetViewAttributes', SHEET_KEY, () => computeSheetViewAttributes(context))
  // Within a walk, so that the sweep also drops the styles of a floating topic that has gone into a folded branch.
  store.visit('stylePass', SHEET_KEY, () => {
    for (const id of rootTopicsOf(context)) registerTopicStyleComputations(context, id, store, attachedElements)
  })
  // What the layouts see is what has a style now.
  store.sweep()
}

function computePlaces(context: TopicStageContext, store: ReusabilityHelper): void {
  store.set('sheetRootTopicOffsets', SHEET_KEY, () => computeRootTopicOffsets(context))
  const { offsetForRootTopicById } = context.sheetFigure
  for (const id of rootTopicsOf(context)) {
    placeTopicBranch(context, id, offsetForRootTopicById.get(id) ?? zeroPoint, store)
  }
  for (const id of rootTopicsOf(context)) registerTopicSupplementaries(context, id, store, attachedElements)
  // An auto-fitting zone surrounds the relationships of its topics; a relationship to a zone ends at its outline.
  computeVisibleRelationships(context, store)
  const relationshipsToZones = registerSheetRelationshipFigures(context, store)
  registerZoneFigures(context, store)
  registerDeferredRelationshipFigures(context, relationshipsToZones, store)
  store.set('legendFigure', SHEET_KEY, () => makeLegendFigure(context))
  store.set('sheetBounds', SHEET_KEY, () => computeSheetBounds(context))
}

function rootTopicsOf({ sheetFigure }: TopicStageContext): readonly string[] {
  return sheetFigure.modelAttributes.rootTopics
}

const attachedElements: AttachedElements = {
  boundaries: {
    registerModelAttributes: registerBoundaryModelAttributes,
    registerStyleComputations: registerBoundaryStyleComputations,
    registerInitializedLayout: registerInitializedBoundaryLayout,
    registerEstimatedLayout: registerEstimatedBoundaryLayout,
    registerCoordinatedLayout: registerCoordinatedBoundaryLayout,
    registerValidatedLayout: registerValidatedBoundaryLayout,
    registerSupplementaries(context, id, store) {
      registerBoundarySupplementaries(context, id, store)
      store.set('boundaryFigure', id, () =>
        snapshotBoundaryFigure(requireValue(context.sheetFigure.boundaryFigureByBoundaryId.get(id))),
      )
    },
  },
  summaries: {
    registerModelAttributes: registerSummaryModelAttributes,
    registerStyleComputations: registerSummaryStyleComputations,
    registerEstimatedLayout: registerEstimatedSummaryLayout,
    registerCoordinatedLayout: registerCoordinatedSummaryLayout,
    registerValidatedLayout: registerValidatedSummaryLayout,
    computeMargins: computeSummaryMargins,
    registerSupplementaries(context, id, store) {
      registerSummarySupplementaries(context, id, store)
      store.set('summaryFigure', id, () =>
        snapshotSummaryFigure(requireValue(context.sheetFigure.summaryFigureBySummaryTopicId.get(id))),
      )
    },
  },
}
