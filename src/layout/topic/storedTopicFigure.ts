import type { LayoutRecords } from '../engine/layoutRecords'
import type { ReusabilityHelper } from '../engine/reusability'
import type { LazyBoundaryFigure } from '../figures/boundaryFigure'
import type { RunContext } from '../figures/runContext'
import type { FigureLookup, SheetFigureView } from '../figures/sheetFigure'
import type { LazySummaryFigure } from '../figures/summaryFigure'
import type { LazyTopicFigure, TopicFigure } from '../figures/topicFigure'
import type { TopicNodeJustification } from '../figures/topicNode'

/** The run context of the stages that make topics: they move the figures on. */
export interface TopicStageContext extends RunContext {
  readonly sheetFigure: SheetFigureInProgress
}

export interface SheetFigureInProgress extends SheetFigureView {
  readonly topicFigureByTopicId: FigureLookup<LazyTopicFigure>
  readonly boundaryFigureByBoundaryId: FigureLookup<LazyBoundaryFigure>
  readonly summaryFigureBySummaryTopicId: FigureLookup<LazySummaryFigure>
}

type LayoutState = Pick<
  LazyTopicFigure,
  'isNodeJustificationAvailable' | 'keyOfLayoutFactors' | 'keyOfLayout' | 'keyOfOuterPaddings' | 'keyOfMargins'
>

/** The walk of each pass, and the records that are in force once it has been through a topic. */
const PASSES: readonly { readonly walk: string; readonly result: LayoutState }[] = [
  {
    walk: 'topicEstimatePass',
    result: {
      isNodeJustificationAvailable: false,
      keyOfLayoutFactors: 'estimatedTopicLayoutFactors',
      keyOfLayout: 'fullyEstimatedTopicLayout',
      keyOfOuterPaddings: 'estimatedTopicOuterPaddings',
      keyOfMargins: 'estimatedTopicMargins',
    },
  },
  {
    walk: 'topicCoordinatePass',
    result: {
      isNodeJustificationAvailable: true,
      keyOfLayoutFactors: 'coordinatedTopicLayoutFactors',
      keyOfLayout: 'fullyCoordinatedTopicLayout',
      keyOfOuterPaddings: 'coordinatedTopicOuterPaddings',
      keyOfMargins: 'coordinatedTopicMargins',
    },
  },
  {
    walk: 'topicValidatePass',
    result: {
      isNodeJustificationAvailable: true,
      keyOfLayoutFactors: 'validatedTopicLayoutFactors',
      keyOfLayout: 'fullyValidatedTopicLayout',
      keyOfOuterPaddings: 'validatedTopicOuterPaddings',
      keyOfMargins: 'validatedTopicMargins',
    },
  },
]

const NOT_JUSTIFIED: TopicNodeJustification = {}

export function makeLazyTopicFigure(topicId: string, store: ReusabilityHelper): LazyTopicFigure {
  return new StoredTopicFigure(topicId, store)
}

/**
 * Reads everything from the store. A class, because a run makes thousands of them and reads them all the time: their
 * members have to be on a prototype.
 */
class StoredTopicFigure implements LazyTopicFigure {
  private countOfPasses = 0
  private state: LayoutState = {
    isNodeJustificationAvailable: false,
    keyOfLayoutFactors: 'estimatedTopicLayoutFactors',
    keyOfLayout: 'estimatedTopicLayout',
    keyOfOuterPaddings: 'estimatedTopicOuterPaddings',
    keyOfMargins: 'estimatedTopicMargins',
  }

  constructor(
    readonly topicId: string,
    private readonly store: ReusabilityHelper,
  ) {}

  /**
   * A pass that skips a branch, because nothing in it changed, doesn't touch its figures: they notice by themselves.
   */
  private get current(): LayoutState {
    for (;;) {
      const pass = PASSES[this.countOfPasses]
      if (pass === undefined || !this.store.isPassed(pass.walk, this.topicId)) return this.state
      this.state = pass.result
      this.countOfPasses += 1
    }
  }

  private read<Kind extends keyof LayoutRecords>(kind: Kind): LayoutRecords[Kind] {
    const record = this.store.get(kind, this.topicId)
    if (record === undefined) throw new Error(`Topic ${this.topicId} has no ${kind}`)
    return record
  }

  /**
   * For records that change with every key that is typed into a topic's title. Other topics read them too: these come
   * to depend on the members that they read, so that typing doesn't reach the topics around.
   */
  private readMembers<Kind extends 'topicModelAttributes' | 'topicViewAttributes' | 'topicSupplementaries'>(
    kind: Kind,
  ): LayoutRecords[Kind] {
    const { store, topicId } = this
    const reader = store.readerKey()
    if (reader === null || reader === topicId) return this.read(kind)
    const record = store.get(kind, topicId, { noTrack: true })
    if (record === undefined) return this.read(kind)
    return new Proxy(record, {
      get: (target, name) => {
        if (typeof name === 'string' && isMemberOf(target, name)) return store.getMember(kind, topicId, name)
        store.get(kind, topicId)
        return undefined
      },
      has: (target, name) => {
        store.get(kind, topicId)
        return Reflect.has(target, name)
      },
      ownKeys: target => {
        store.get(kind, topicId)
        return Reflect.ownKeys(target)
      },
    })
  }

  get isValidForLayout(): boolean {
    return this.store.has('topicViewAttributes', this.topicId)
  }

  get isNodeJustificationAvailable(): boolean {
    return this.current.isNodeJustificationAvailable
  }
  set isNodeJustificationAvailable(isNodeJustificationAvailable) {
    this.state = { ...this.current, isNodeJustificationAvailable }
  }

  get keyOfLayoutFactors(): LayoutState['keyOfLayoutFactors'] {
    return this.current.keyOfLayoutFactors
  }
  set keyOfLayoutFactors(keyOfLayoutFactors) {
    this.state = { ...this.current, keyOfLayoutFactors }
  }

  get keyOfLayout(): LayoutState['keyOfLayout'] {
    return this.current.keyOfLayout
  }
  set keyOfLayout(keyOfLayout) {
    this.state = { ...this.current, keyOfLayout }
  }

  get keyOfOuterPaddings(): LayoutState['keyOfOuterPaddings'] {
    return this.current.keyOfOuterPaddings
  }
  set keyOfOuterPaddings(keyOfOuterPaddings) {
    this.state = { ...this.current, keyOfOuterPaddings }
  }

  get keyOfMargins(): LayoutState['keyOfMargins'] {
    return this.current.keyOfMargins
  }
  set keyOfMargins(keyOfMargins) {
    this.state = { ...this.current, keyOfMargins }
  }

  get modelAttributes() {
    return this.readMembers('topicModelAttributes')
  }
  get stats() {
    return this.read('topicStats')
  }
  get extendedAttributes() {
    return this.read('topicExtendedAttributes')
  }
  get styleCascade() {
    return this.read('topicStyleCascade')
  }
  get computedStyle() {
    return this.read('topicComputedStyle')
  }
  get extendedStyle() {
    return this.read('topicExtendedStyle')
  }
  get availableExtendedStyle() {
    return this.read('topicAvailableExtendedStyle')
  }
  get viewAttributes() {
    return this.readMembers('topicViewAttributes')
  }
  get nodeJustification() {
    return this.current.isNodeJustificationAvailable ? this.read('topicNodeJustification') : NOT_JUSTIFIED
  }
  get layoutFactors() {
    return this.read(this.current.keyOfLayoutFactors)
  }
  get outerPaddingsForChildTopicById() {
    return this.read(this.current.keyOfOuterPaddings)
  }
  get marginsForChildTopicById() {
    return this.read(this.current.keyOfMargins)
  }
  get nodeContent() {
    return this.store.getMember(this.current.keyOfLayout, this.topicId, 'nodeContent')
  }
  get node() {
    return this.store.getMember(this.current.keyOfLayout, this.topicId, 'node')
  }
  get branch() {
    return this.store.getMember(this.current.keyOfLayout, this.topicId, 'branch')
  }
  get supplementaries() {
    return this.readMembers('topicSupplementaries')
  }
  get calloutConnectionGroup() {
    return this.store.get('topicCalloutConnectionGroup', this.topicId) ?? null
  }
  get anchorPoint() {
    return this.read('topicAnchorPoint')
  }
}

function isMemberOf<Target extends object>(target: Target, name: string): name is keyof Target & string {
  return name in target
}

/** The topic as plain data, which knows nothing of the store. */
export function snapshotTopicFigure(figure: TopicFigure): TopicFigure {
  return {
    topicId: figure.topicId,
    modelAttributes: figure.modelAttributes,
    stats: figure.stats,
    extendedAttributes: figure.extendedAttributes,
    styleCascade: figure.styleCascade,
    computedStyle: figure.computedStyle,
    extendedStyle: figure.extendedStyle,
    availableExtendedStyle: figure.availableExtendedStyle,
    viewAttributes: figure.viewAttributes,
    nodeJustification: figure.nodeJustification,
    layoutFactors: figure.layoutFactors,
    outerPaddingsForChildTopicById: figure.outerPaddingsForChildTopicById,
    marginsForChildTopicById: figure.marginsForChildTopicById,
    nodeContent: figure.nodeContent,
    node: figure.node,
    branch: figure.branch,
    supplementaries: figure.supplementaries,
    calloutConnectionGroup: figure.calloutConnectionGroup,
    anchorPoint: figure.anchorPoint,
  }
}
