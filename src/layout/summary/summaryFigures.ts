/*
 * Stores the values of one summary under a key per stage and offers a figure that reads them back.
 * The register functions hand the store a computation together with the id of the summary topic.
 * The computations find their inputs through figures in the sheet, so a stage relies on the values
 * of earlier ones. All layout stages share one computation and differ in the key, to which they
 * also switch the figure. A snapshot finally copies the values out of reach of later stages.
 */
import { requireValue } from '../../basics/existence'
import type { SummaryContext } from '../figures/elementContexts'
import type { RunContext } from '../figures/runContext'
import type { LazySummaryFigure, SummaryFigure, SummaryLayoutKind } from '../figures/summaryFigure'
import { StoredRangeFigure } from '../ranges/storedRangeFigure'
import type { ReusabilityHelper } from '../store/reusability'
import type { TopicStageContext } from '../topic/storedTopicFigure'
import { computeSummaryLayout } from './summaryLayout'
import {
  computeSummaryComputedStyle,
  computeSummaryStyleCascade,
  computeSummaryViewAttributes,
  summaryModelAttributesFrom,
} from './summaryStyle'

// The stages of a run for one summary, which goes by the id of its topic. The topic whose children it covers takes it
// along through its own stages; the summary topic is laid out like any other topic.

export function registerSummaryModelAttributes(
  context: RunContext,
  summaryTopicId: string,
  store: ReusabilityHelper,
): void {
  // This stage passes the run context on as it is, whereas the later ones look up the summary
  // figure first and fail without it.
  store.set('summaryModelAttributes', summaryTopicId, () => summaryModelAttributesFrom(context, summaryTopicId))
}

export function registerSummaryStyleComputations(
  context: RunContext,
  summaryTopicId: string,
  store: ReusabilityHelper,
): void {
  const summaryContext = summaryFigureContext(context, summaryTopicId)
  store.set('summaryStyleCascade', summaryTopicId, () => computeSummaryStyleCascade(summaryContext))
  store.set('summaryComputedStyle', summaryTopicId, () => computeSummaryComputedStyle(summaryContext))
  store.set('summaryViewAttributes', summaryTopicId, () => computeSummaryViewAttributes(summaryContext))
}

/**
 * The same computation runs under three keys, so results can differ only through what the figures
 * hold at each stage, such as the offsets in the parent's branch.
 */
export const registerEstimatedSummaryLayout = layoutStage('estimatedSummaryLayout')
export const registerCoordinatedSummaryLayout = layoutStage('coordinatedSummaryLayout')
export const registerValidatedSummaryLayout = layoutStage('validatedSummaryLayout')

function layoutStage(kind: SummaryLayoutKind) {
  return (context: TopicStageContext, summaryTopicId: string, store: ReusabilityHelper): void => {
    // The context is built inside the computation, so the figure is looked up when the store runs
    // it.
    store.set(kind, summaryTopicId, () => computeSummaryLayout(summaryFigureContext(context, summaryTopicId)))
    // The figure moves to the new key after the value has been set; the other way round, a layout
    // read in between could meet a key without a value.
    requireValue(context.sheetFigure.summaryFigureBySummaryTopicId.get(summaryTopicId)).keyOfLayout = kind
  }
}

export function registerSummarySupplementaries(
  context: RunContext,
  summaryTopicId: string,
  store: ReusabilityHelper,
): void {
  const { parentTopicFigure } = summaryFigureContext(context, summaryTopicId)
  // A summary is laid out relative to its parent topic, so it shares the parent's anchor point and
  // adds no offset here.
  store.set('summaryAnchorPoint', summaryTopicId, () => parentTopicFigure().anchorPoint)
}

/** Fails for a summary that has no figure; its functions, for a topic that has none. */
function summaryFigureContext(context: RunContext, summaryTopicId: string): SummaryContext {
  const { summaryFigureBySummaryTopicId, topicFigureByTopicId } = context.sheetFigure
  const summaryFigure = requireValue(summaryFigureBySummaryTopicId.get(summaryTopicId))
  return {
    ...context,
    summaryTopicId,
    summaryFigure,
    // These are functions so that a stage which needs neither topic, such as the style stage, can
    // run before those figures exist. The parent's id comes from the model attributes, which must
    // be stored before the call.
    parentTopicFigure: () => requireValue(topicFigureByTopicId.get(summaryFigure.modelAttributes.parentTopicId)),
    summaryTopicFigure: () => requireValue(topicFigureByTopicId.get(summaryTopicId)),
  }
}

export function makeLazySummaryFigure(summaryTopicId: string, store: ReusabilityHelper): LazySummaryFigure {
  return new StoredSummaryFigure(summaryTopicId, store)
}

/**
 * Model, style and anchor getters name a fixed key. The layout getters name only a field of the
 * layout, because the key changes from stage to stage.
 */
class StoredSummaryFigure extends StoredRangeFigure<SummaryLayoutKind> implements LazySummaryFigure {
  constructor(
    readonly summaryTopicId: string,
    store: ReusabilityHelper,
  ) {
    super(summaryTopicId, store, 'summaryModelAttributes', 'estimatedSummaryLayout', [
      'estimatedSummaryLayout',
      'coordinatedSummaryLayout',
      'validatedSummaryLayout',
    ])
  }

  get isValidForLayout(): boolean {
    // View attributes are the last value that registerSummaryStyleComputations sets, so their
    // presence marks the end of the style stage. It says nothing about the layout.
    return this.store.has('summaryViewAttributes', this.summaryTopicId)
  }

  get modelAttributes() {
    return this.read('summaryModelAttributes')
  }
  get styleCascade() {
    return this.read('summaryStyleCascade')
  }
  get computedStyle() {
    return this.read('summaryComputedStyle')
  }
  get viewAttributes() {
    return this.read('summaryViewAttributes')
  }
  get anchorPoint() {
    return this.read('summaryAnchorPoint')
  }
  get content() {
    return this.readLayout('content')
  }
  get body() {
    return this.readLayout('body')
  }
  get summaryTopicOffset() {
    return this.readLayout('summaryTopicOffset')
  }
  get bounds() {
    return this.readLayout('bounds')
  }
}

/** The summary as plain data, which knows nothing of the store. */
export function snapshotSummaryFigure(figure: SummaryFigure): SummaryFigure {
  // Reads each value once, the anchor point included, so take the snapshot after
  // registerSummarySupplementaries. The copy is shallow: nested objects are shared with the
  // figure.
  return {
    summaryTopicId: figure.summaryTopicId,
    modelAttributes: figure.modelAttributes,
    styleCascade: figure.styleCascade,
    computedStyle: figure.computedStyle,
    viewAttributes: figure.viewAttributes,
    content: figure.content,
    body: figure.body,
    summaryTopicOffset: figure.summaryTopicOffset,
    bounds: figure.bounds,
    anchorPoint: figure.anchorPoint,
  }
}
