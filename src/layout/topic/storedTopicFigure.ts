import type { LayoutRecords } from '../engine/layoutRecords'
import type { ReusabilityHelper } from '../engine/reusability'
import type { LazyBoundaryFigure } from '../figures/boundaryFigure'
import type { RunContext } from '../figures/runContext'
import type { FigureLookup, SheetFigureView } from '../figures/sheetFigure'
import type { LazySummaryFigure } from '../figures/summaryFigure'
import type {
  LazyTopicFigure,
  TopicComputedStyle,
  TopicExtendedAttributes,
  TopicFigure,
  TopicModelAttributes,
  TopicStyleCascade,
  TopicViewAttributes,
} from '../figures/topicFigure'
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

/** The records that computations ask for hundreds of times: each of them finds these once. */
class SeenRecords {
  modelAttributes: TopicModelAttributes | null = null
  extendedAttributes: TopicExtendedAttributes | null = null
  styleCascade: TopicStyleCascade | null = null
  computedStyle: TopicComputedStyle | null = null
  viewAttributes: TopicViewAttributes | null = null

  clear(): void {
    this.modelAttributes = null
    this.extendedAttributes = null
    this.styleCascade = null
    this.computedStyle = null
    this.viewAttributes = null
  }
}

/**
 * Reads everything from the store. A class, because a run makes thousands of them and reads them all the time: their
 * members have to be on a prototype.
 */
class StoredTopicFigure implements LazyTopicFigure {
  private countOfPasses = 0
  /** Changes with every step of a pass. */
  private readonly state: { -readonly [Name in keyof LayoutState]: LayoutState[Name] } = {
    isNodeJustificationAvailable: false,
    keyOfLayoutFactors: 'estimatedTopicLayoutFactors',
    keyOfLayout: 'estimatedTopicLayout',
    keyOfOuterPaddings: 'estimatedTopicOuterPaddings',
    keyOfMargins: 'estimatedTopicMargins',
  }

  /** Of each kind the latest record as other topics see it, who ask for it again and again. */
  private memberwise: Map<MemberwiseKind, { readonly record: object; readonly view: object }> | null = null
  private readonly seen = new SeenRecords()
  /** The latest computation that has asked for such a record, and for the state. */
  private seenBy: object | null = null
  private stateUsedBy: object | null = null

  constructor(
    readonly topicId: string,
    private readonly store: ReusabilityHelper,
  ) {}

  /**
   * A pass that skips a branch, because nothing in it changed, doesn't touch its figures: they notice by themselves.
   */
  private get current(): StoredTopicFigure['state'] {
    // No pass goes on while something is computed.
    const computation = this.store.runningComputation()
    if (computation !== null && computation === this.stateUsedBy) return this.state
    this.stateUsedBy = computation
    for (;;) {
      const pass = PASSES[this.countOfPasses]
      if (pass === undefined || !this.store.isPassed(pass.walk, this.topicId)) return this.state
      Object.assign(this.state, pass.result)
      this.countOfPasses += 1
    }
  }

  private get seenNow(): SeenRecords {
    const computation = this.store.runningComputation()
    if (computation === null || computation !== this.seenBy) {
      this.seenBy = computation
      this.seen.clear()
    }
    return this.seen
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
  private readMembers<Kind extends MemberwiseKind>(kind: Kind): LayoutRecords[Kind] {
    const { store, topicId } = this
    const reader = store.readerKey()
    if (reader === null || reader === topicId) return this.read(kind)
    const record = store.get(kind, topicId, { noTrack: true })
    if (record === undefined) return this.read(kind)
    this.memberwise ??= new Map()
    const known = this.memberwise.get(kind)
    if (known?.record === record) return known.view as LayoutRecords[Kind]
    const view = new Proxy(record, new MemberReader(kind, topicId, store))
    this.memberwise.set(kind, { record, view })
    return view
  }

  get isValidForLayout(): boolean {
    return this.store.has('topicViewAttributes', this.topicId)
  }

  get isNodeJustificationAvailable(): boolean {
    return this.current.isNodeJustificationAvailable
  }
  set isNodeJustificationAvailable(isNodeJustificationAvailable) {
    this.current.isNodeJustificationAvailable = isNodeJustificationAvailable
  }

  get keyOfLayoutFactors(): LayoutState['keyOfLayoutFactors'] {
    return this.current.keyOfLayoutFactors
  }
  set keyOfLayoutFactors(keyOfLayoutFactors) {
    this.current.keyOfLayoutFactors = keyOfLayoutFactors
  }

  get keyOfLayout(): LayoutState['keyOfLayout'] {
    return this.current.keyOfLayout
  }
  set keyOfLayout(keyOfLayout) {
    this.current.keyOfLayout = keyOfLayout
  }

  get keyOfOuterPaddings(): LayoutState['keyOfOuterPaddings'] {
    return this.current.keyOfOuterPaddings
  }
  set keyOfOuterPaddings(keyOfOuterPaddings) {
    this.current.keyOfOuterPaddings = keyOfOuterPaddings
  }

  get keyOfMargins(): LayoutState['keyOfMargins'] {
    return this.current.keyOfMargins
  }
  set keyOfMargins(keyOfMargins) {
    this.current.keyOfMargins = keyOfMargins
  }

  get modelAttributes() {
    const seen = this.seenNow
    seen.modelAttributes ??= this.readMembers('topicModelAttributes')
    return seen.modelAttributes
  }
  get stats() {
    return this.read('topicStats')
  }
  get extendedAttributes() {
    const seen = this.seenNow
    seen.extendedAttributes ??= this.read('topicExtendedAttributes')
    return seen.extendedAttributes
  }
  get styleCascade() {
    const seen = this.seenNow
    seen.styleCascade ??= this.read('topicStyleCascade')
    return seen.styleCascade
  }
  get computedStyle() {
    const seen = this.seenNow
    seen.computedStyle ??= this.read('topicComputedStyle')
    return seen.computedStyle
  }
  get extendedStyle() {
    return this.read('topicExtendedStyle')
  }
  get availableExtendedStyle() {
    return this.read('topicAvailableExtendedStyle')
  }
  get viewAttributes() {
    const seen = this.seenNow
    seen.viewAttributes ??= this.readMembers('topicViewAttributes')
    return seen.viewAttributes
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

type MemberwiseKind = 'topicModelAttributes' | 'topicViewAttributes' | 'topicSupplementaries'

/** Has whoever reads a record depend on the members that he reads, and on all of it when he looks for others. */
class MemberReader<Kind extends MemberwiseKind> implements ProxyHandler<LayoutRecords[Kind]> {
  constructor(
    private readonly kind: Kind,
    private readonly topicId: string,
    private readonly store: ReusabilityHelper,
  ) {}

  get(target: LayoutRecords[Kind], name: string | symbol): unknown {
    if (typeof name === 'string' && isMemberOf(target, name)) return this.store.getMember(this.kind, this.topicId, name)
    this.store.get(this.kind, this.topicId)
    return undefined
  }

  has(target: LayoutRecords[Kind], name: string | symbol): boolean {
    this.store.get(this.kind, this.topicId)
    return Reflect.has(target, name)
  }

  ownKeys(target: LayoutRecords[Kind]): (string | symbol)[] {
    this.store.get(this.kind, this.topicId)
    return Reflect.ownKeys(target)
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
