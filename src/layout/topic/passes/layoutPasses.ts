import { requireValue } from '../../../basics/existence'
import type { TextView } from '../../../toolkit/view/viewRecord'
import { computeTopicOuterPaddings } from '../../boundary/outerPaddings'
import { runExtensionChain } from '../../extensions/extensionChain'
import type { LayoutFactors } from '../../figures/branch'
import {
  type LayoutFactorsContext,
  type LayoutIntent,
  type PreviousPass,
  type TopicContext,
  topicFigureContext,
} from '../../figures/topicContext'
import type { LazyTopicFigure } from '../../figures/topicFigure'
import { SHEET_KEY } from '../../store/layoutRecords'
import type { ReusabilityHelper } from '../../store/reusability'
import type { AttachedElements } from '../attachedElements'
import type { TopicStageContext } from '../storedTopicFigure'
import { growthConstraintsForTopic } from './growthConstraints'
import { computeTopicNodeJustification, computeTopicNodeJustifiedWidthByDepthLevel } from './justification'
import { computeTopicEstimate, isBranchRepeated } from './topicEstimate'
import {
  computeLayoutFactors,
  drawTopicNode,
  drawTopicNodeContent,
  layoutAround,
  reviseTopicLayout,
  withBranchBounds,
} from './topicLayout'

/**
 * Lays out every topic of the sheet, three times: first each by itself, then with what the others turned out to need,
 * and once more to settle what that changed. The later passes leave out the branches that they would only repeat.
 *
 * Answers whether they are done: the run has to begin anew when it turns out that it expected the wrong halves of a map.
 */
export function runTopicLayoutPasses(
  context: TopicStageContext,
  store: ReusabilityHelper,
  elements: AttachedElements = {},
): boolean {
  const { sheetFigure } = context
  const { rootTopics } = sheetFigure.modelAttributes
  const endPass = (): void => {
    store.sweep()
    sheetFigure.passProgress.countOfEndedPasses += 1
  }
  for (const topicId of rootTopics) registerEstimatedNodeContents(context, topicId, store)
  for (const topicId of rootTopics) registerEstimatedTopicLayout(context, topicId, store, elements)
  endPass()
  store.set('topicNodeJustifiedWidthByDepthLevel', SHEET_KEY, () => {
    const { centralTopicId } = sheetFigure.modelAttributes
    if (centralTopicId === null) return new Map()
    const { depthLevel } = requireValue(sheetFigure.topicFigureByTopicId.get(centralTopicId)).modelAttributes
    return computeTopicNodeJustifiedWidthByDepthLevel(
      depthLevel,
      store.getMember('topicEstimate', centralTopicId, 'nodeWidths'),
    )
  })
  for (const [name, register] of [
    ['coordinatePass', registerCoordinatedTopicLayout],
    ['validatePass', registerValidatedTopicLayout],
  ] as const) {
    // Within a walk, so that the sweep drops the records of a root topic that is gone: its branch may be left out now.
    store.visit(name, SHEET_KEY, () => {
      for (const topicId of sheetFigure.modelAttributes.rootTopics) register(context, topicId, store, elements)
    })
    endPass()
    if (sheetFigure.expectedHalves.takeCorrections()) return false
  }
  return true
}

/** The texts that the contents of the topics will most likely show. */
export function expectedTextsOf(context: TopicStageContext, topicIds: Iterable<string>): readonly TextView[] {
  const texts: TextView[] = []
  for (const id of topicIds) {
    // A topic that a failed run has styled may be gone.
    if (!context.sheetFigure.topicFigureByTopicId.get(id)) continue
    const topicContext = topicFigureContext(context, id)
    const text = runExtensionChain(topicContext, () => null, context.extensions.topicExtensions?.expectedText)
    if (text) texts.push(text)
  }
  return texts
}

/**
 * Draws the content of every visible topic, as the estimates need it. That asks for the sizes of nearly all texts, so
 * that they can be measured together before anything is placed.
 */
export function registerEstimatedNodeContents(
  context: TopicStageContext,
  topicId: string,
  store: ReusabilityHelper,
): void {
  store.visit('topicContentPass', topicId, () => {
    const topicContext = passContext(context, topicId, 'estimate', NO_PREVIOUS_PASS)
    store.set('estimatedTopicLayoutFactors', topicId, () =>
      computeLayoutFactors(topicContext, context.extensions.topicExtensions?.estimatedLayoutFactors),
    )
    store.set('estimatedTopicNodeContent', topicId, () => drawTopicNodeContent(topicContext))
    const { allVisibleSubtopics } = topicContext.topicFigure.viewAttributes
    for (const id of allVisibleSubtopics) registerEstimatedNodeContents(context, id, store)
  })
}

/** The topic's content must be there already. */
export function registerEstimatedTopicLayout(
  context: TopicStageContext,
  topicId: string,
  store: ReusabilityHelper,
  elements: AttachedElements = {},
): void {
  store.visit('topicEstimatePass', topicId, () => {
    const figure = requireValue(context.sheetFigure.topicFigureByTopicId.get(topicId))
    const topicContext = passContext(context, topicId, 'estimate', NO_PREVIOUS_PASS)
    const hooks = context.extensions.topicExtensions
    const { allVisibleSubtopics, visibleBoundaries, visibleSummaryTopics } = figure.viewAttributes

    for (const id of allVisibleSubtopics) registerEstimatedTopicLayout(context, id, store, elements)
    for (const id of visibleBoundaries) elements.boundaries?.registerInitializedLayout(context, id, store)
    registerRoomForChildren(
      topicContext,
      figure,
      store,
      elements,
      'estimatedTopicOuterPaddings',
      'estimatedTopicMargins',
    )

    store.set('estimatedTopicLayout', topicId, () => {
      const nodeContent = store.slotOf('estimatedTopicNodeContent', topicId).read()
      return layoutAround(
        nodeContent,
        drawTopicNode({ ...topicContext, nodeContent }),
        topicContext,
        hooks?.estimatedBranch,
      )
    })
    figure.keyOfLayout = 'estimatedTopicLayout'
    for (const id of visibleSummaryTopics) elements.summaries?.registerEstimatedLayout(context, id, store)
    for (const id of visibleBoundaries) elements.boundaries?.registerEstimatedLayout(context, id, store)
    store.set('fullyEstimatedTopicLayout', topicId, () => withBranchBounds(topicContext))
    figure.keyOfLayout = 'fullyEstimatedTopicLayout'

    store.set('topicEstimate', topicId, () => computeTopicEstimate(topicContext, store))
  })
}

/** The names under which one of the later passes keeps its records and finds its hooks. */
const REVISING_PASSES = {
  coordinate: {
    visit: 'topicCoordinatePass',
    layoutFactors: 'coordinatedTopicLayoutFactors',
    outerPaddings: 'coordinatedTopicOuterPaddings',
    margins: 'coordinatedTopicMargins',
    layout: 'coordinatedTopicLayout',
    fullLayout: 'fullyCoordinatedTopicLayout',
    layoutFactorsHook: 'coordinatedLayoutFactors',
    branchHook: 'coordinatedBranch',
    layoutHook: 'coordinatedLayout',
    registerElementLayout: 'registerCoordinatedLayout',
  },
  validate: {
    visit: 'topicValidatePass',
    layoutFactors: 'validatedTopicLayoutFactors',
    outerPaddings: 'validatedTopicOuterPaddings',
    margins: 'validatedTopicMargins',
    layout: 'validatedTopicLayout',
    fullLayout: 'fullyValidatedTopicLayout',
    layoutFactorsHook: 'validatedLayoutFactors',
    branchHook: 'validatedBranch',
    layoutHook: 'validatedLayout',
    registerElementLayout: 'registerValidatedLayout',
  },
} as const

export const registerCoordinatedTopicLayout = revisingPass('coordinate')
export const registerValidatedTopicLayout = revisingPass('validate')

/** A pass that lays a topic and its branch out again, knowing what the last pass that went through it came to. */
function revisingPass(intent: keyof typeof REVISING_PASSES) {
  const names = REVISING_PASSES[intent]
  return function register(
    context: TopicStageContext,
    topicId: string,
    store: ReusabilityHelper,
    elements: AttachedElements = {},
    factorsOfParent?: { readonly before: LayoutFactors; readonly now: LayoutFactors },
  ): void {
    if (isBranchRepeated(topicId, store, factorsOfParent)) {
      store.leaveOut(names.visit, topicId)
      return
    }
    store.visit(names.visit, topicId, () => {
      const figure = requireValue(context.sheetFigure.topicFigureByTopicId.get(topicId))
      if (store.get(names.fullLayout, topicId, { noTrack: true }) === undefined) supersedeRecordsInForce(figure, store)
      const previousPass = previousPassOf(figure, store)
      const previousLayout =
        figure.keyOfLayout === 'fullyEstimatedTopicLayout' ? 'estimatedTopicLayout' : 'coordinatedTopicLayout'
      const topicContext = passContext(context, topicId, intent, previousPass)
      const hooks = context.extensions.topicExtensions
      const { allVisibleSubtopics, visibleBoundaries, visibleSummaryTopics } = figure.viewAttributes

      if (intent === 'coordinate') {
        store.set('topicNodeJustification', topicId, () => computeTopicNodeJustification(topicContext))
        figure.isNodeJustificationAvailable = true
      }
      store.set(names.layoutFactors, topicId, () =>
        computeLayoutFactors(topicContext, hooks?.[names.layoutFactorsHook]),
      )
      figure.keyOfLayoutFactors = names.layoutFactors
      registerRoomForChildren(topicContext, figure, store, elements, names.outerPaddings, names.margins)
      const factors = { before: previousPass.computedLayoutFactors(), now: figure.layoutFactors }
      for (const id of allVisibleSubtopics) register(context, id, store, elements, factors)

      store.set(names.layout, topicId, () =>
        reviseTopicLayout(topicContext, hooks?.[names.branchHook], () =>
          store.getMember(previousLayout, topicId, 'node'),
        ),
      )
      figure.keyOfLayout = names.layout
      for (const id of visibleSummaryTopics) elements.summaries?.[names.registerElementLayout](context, id, store)
      for (const id of visibleBoundaries) elements.boundaries?.[names.registerElementLayout](context, id, store)
      store.set(names.fullLayout, topicId, () =>
        runExtensionChain(topicContext, () => withBranchBounds(topicContext), hooks?.[names.layoutHook]),
      )
      figure.keyOfLayout = names.fullLayout
    })
  }
}

/** Where a former run has left the topic out of this pass, the records of the pass before stood for its result. */
function supersedeRecordsInForce(figure: LazyTopicFigure, store: ReusabilityHelper): void {
  const { topicId, keyOfLayoutFactors, keyOfLayout, keyOfOuterPaddings, keyOfMargins } = figure
  for (const kind of [keyOfLayoutFactors, keyOfLayout, keyOfOuterPaddings, keyOfMargins, 'topicEstimate'] as const) {
    store.supersede(kind, topicId)
  }
}

/** The topic's own records as they are before the pass in progress. */
function previousPassOf(
  { topicId, keyOfLayoutFactors, keyOfLayout }: LazyTopicFigure,
  store: ReusabilityHelper,
): PreviousPass {
  return {
    computedLayoutFactors: () => store.slotOf(keyOfLayoutFactors, topicId).read(),
    computedNodeContent: () => store.getMember(keyOfLayout, topicId, 'nodeContent'),
    computedNode: () => store.getMember(keyOfLayout, topicId, 'node'),
    computedBranch: () => store.getMember(keyOfLayout, topicId, 'branch'),
  }
}

const NO_PREVIOUS_PASS: Partial<PreviousPass> = {}

/**
 * One context for all that a pass computes of a topic. It names every member that is added on the way, as a copy that
 * only replaces members is made in a fraction of the time.
 */
function passContext<Previous extends Partial<PreviousPass>>(
  context: TopicStageContext,
  topicId: string,
  layoutIntent: LayoutIntent,
  previousPass: Previous,
): LayoutFactorsContext & Previous {
  const { topicFigure, parentTopicFigure } = topicFigureContext(context, topicId)
  const passed: LayoutFactorsContext & { readonly nodeContent: undefined; readonly node: undefined } = {
    input: context.input,
    sheetFigure: context.sheetFigure,
    instruments: context.instruments,
    extensions: context.extensions,
    outdatedSheetFigureRef: context.outdatedSheetFigureRef,
    topicId,
    topicFigure,
    parentTopicFigure,
    layoutIntent,
    constraints: () => growthConstraintsForTopic({ topicId, topicFigure, parentTopicFigure }),
    computedLayoutFactors: previousPass.computedLayoutFactors,
    computedNodeContent: previousPass.computedNodeContent,
    computedNode: previousPass.computedNode,
    computedBranch: previousPass.computedBranch,
    nodeContent: undefined,
    node: undefined,
  }
  // It has all members of the previous pass.
  return passed as LayoutFactorsContext as LayoutFactorsContext & Previous
}

/** The room that boundaries and summaries need. Most topics have no children or no summaries, and so no such record. */
function registerRoomForChildren(
  context: TopicContext,
  figure: LazyTopicFigure,
  store: ReusabilityHelper,
  { summaries }: AttachedElements,
  keyOfOuterPaddings: LazyTopicFigure['keyOfOuterPaddings'],
  keyOfMargins: LazyTopicFigure['keyOfMargins'],
): void {
  const { visibleChildrenTopics, visibleSummaryTopics } = figure.viewAttributes
  if (visibleChildrenTopics.length > 0) {
    store.set(keyOfOuterPaddings, figure.topicId, () => computeTopicOuterPaddings(context))
  }
  figure.keyOfOuterPaddings = keyOfOuterPaddings
  if (visibleSummaryTopics.length > 0) {
    store.set(keyOfMargins, figure.topicId, () => summaries?.computeMargins(context) ?? new Map())
  }
  figure.keyOfMargins = keyOfMargins
}
