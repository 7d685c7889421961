/*
 * Gives each topic a figure that holds hardly any data itself: most getters read a record of the
 * topic from the store, and a small state names the records in force for layout factors, layout,
 * paddings and margins. That state starts at the estimated records and moves on to the coordinated
 * and validated ones. The figure finds this out when it is read, by comparing its own count with
 * the shared `PassProgress`, so nobody has to tell it. `snapshotTopicFigure` turns such a figure
 * into plain members, without its anchor point and with the supplementaries still in their late
 * form.
 */
import { TopicType } from '../../document/vocabulary/topicType'
import type { LazyBoundaryFigure } from '../figures/boundaryFigure'
import type { InsetsByTopicId } from '../figures/branch'
import type { RunContext } from '../figures/runContext'
import type { FigureLookup, SheetFigureView } from '../figures/sheetFigure'
import type { LazySummaryFigure } from '../figures/summaryFigure'
import type {
  LazyTopicFigure,
  TopicComputedStyle,
  TopicExtendedAttributes,
  TopicModelAttributes,
  TopicStyleCascade,
} from '../figures/topicFigure'
import type { TopicNodeJustification } from '../figures/topicNode'
import type { TopicViewAttributes } from '../figures/topicViewAttributes'
import type { LayoutRecords } from '../store/layoutRecords'
import { MemberwiseRecord } from '../store/memberwiseRecord'
import type { ReusabilityHelper } from '../store/reusability'
import type { RecordSlot } from '../store/storeMembers'
import type { ExpectedHalves } from './passes/expectedHalves'
import type { UnplacedTopicFigure } from './placedFigure'
import type { TopicPlaces } from './topicPlaces'

/** The run context of the stages that make topics: they move the figures on. */
export interface TopicStageContext extends RunContext {
  readonly sheetFigure: SheetFigureInProgress
}

export interface SheetFigureInProgress extends SheetFigureView {
  readonly topicFigureByTopicId: FigureLookup<LazyTopicFigure>
  readonly boundaryFigureByBoundaryId: FigureLookup<LazyBoundaryFigure>
  readonly summaryFigureBySummaryTopicId: FigureLookup<LazySummaryFigure>
  readonly passProgress: PassProgress
  readonly topicPlaces: TopicPlaces
  readonly expectedHalves: ExpectedHalves
  /** Those whose view attributes were computed since texts were last asked for. */
  readonly restyledTopics: Set<string>
  readonly bundleReadings: ReusabilityHelper['bundleReadings']
}

/**
 * The presence of the member decides, not its value: a finished sheet figure must not carry
 * `passProgress` at all, since `in` answers true even for an undefined one.
 */
export function isInProgress(sheetFigure: SheetFigureView): sheetFigure is SheetFigureInProgress {
  return 'passProgress' in sheetFigure
}

/** The passes move it on. */
export interface PassProgress {
  /** How many passes have been through the whole sheet. */
  countOfEndedPasses: number
}

/**
 * What differs from pass to pass. The keys are names of record kinds, so moving on to another pass
 * swaps names and copies no layout.
 */
type LayoutState = Pick<
  LazyTopicFigure,
  'isNodeJustificationAvailable' | 'keyOfLayoutFactors' | 'keyOfLayout' | 'keyOfOuterPaddings' | 'keyOfMargins'
>

/** The walk of each pass, and the records that are in force once it has been through a topic. */
const PASSES: readonly { readonly walk: string; readonly result: Partial<LayoutState> }[] = [
  { walk: 'topicEstimatePass', result: { keyOfLayout: 'fullyEstimatedTopicLayout' } },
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
      keyOfLayoutFactors: 'validatedTopicLayoutFactors',
      keyOfLayout: 'fullyValidatedTopicLayout',
      keyOfOuterPaddings: 'validatedTopicOuterPaddings',
      keyOfMargins: 'validatedTopicMargins',
    },
  },
]

/**
 * One empty map shared by all topics without children or summaries, so these answers are also the
 * same object from one read to the next. Nothing may be written into it.
 */
const NO_INSETS: InsetsByTopicId = new Map()
const NOT_JUSTIFIED: TopicNodeJustification = {}

export function makeLazyTopicFigure(
  topicId: string,
  store: ReusabilityHelper,
  progress: PassProgress,
  places: TopicPlaces,
): LazyTopicFigure {
  return new StoredTopicFigure(topicId, store, progress, places)
}

/**
 * Reads everything from the store. A class, because a run makes thousands of them and reads them all the time: their
 * members have to be on a prototype.
 */
class StoredTopicFigure implements LazyTopicFigure {
  /**
   * Index in `PASSES` of the next pass to look at. It also counts ended passes that left this
   * topic out, so it doesn't tell how many have touched it.
   */
  private countOfPasses = 0
  /** Changes with every step of a pass. */
  private readonly state: { -readonly [Name in keyof LayoutState]: LayoutState[Name] } = {
    isNodeJustificationAvailable: false,
    keyOfLayoutFactors: 'estimatedTopicLayoutFactors',
    keyOfLayout: 'estimatedTopicLayout',
    keyOfOuterPaddings: 'estimatedTopicOuterPaddings',
    keyOfMargins: 'estimatedTopicMargins',
  }

  // The records that computations ask for hundreds of times.
  private model: MemberwiseRecord<TopicModelAttributes> | null = null
  private view: MemberwiseRecord<TopicViewAttributes> | null = null
  /**
   * These fields keep the way to a record, not its value: the first read looks up the slot, and
   * later reads ask that same slot again.
   */
  private extended: RecordSlot<TopicExtendedAttributes> | null = null
  private cascade: RecordSlot<TopicStyleCascade> | null = null
  private computed: RecordSlot<TopicComputedStyle> | null = null

  constructor(
    readonly topicId: string,
    private readonly store: ReusabilityHelper,
    private readonly progress: PassProgress,
    private readonly places: TopicPlaces,
  ) {}

  /**
   * A pass that skips a branch, because nothing in it changed, doesn't touch its figures: they notice by themselves. One
   * that leaves a branch out leaves the records of the pass before in force.
   */
  private get current(): StoredTopicFigure['state'] {
    const { countOfEndedPasses } = this.progress
    // The bound includes the pass under way, whose index equals the count of ended ones. With one
    // pass ended and an own count of 0, the loop applies the estimate pass if it went through the
    // topic, then looks at the coordinate pass.
    for (; this.countOfPasses <= countOfEndedPasses; this.countOfPasses++) {
      const pass = PASSES[this.countOfPasses]
      // Once the validate pass is counted too, the index is 3 and there is nothing left to move on
      // to.
      if (pass === undefined) break
      // Results are applied in the order of the passes, so later keys replace earlier ones. An
      // ended pass that left the topic out is counted and changes nothing. A pass still under way
      // that hasn't reached the topic stops the loop without being counted, so the next read asks
      // about it again.
      if (this.store.isPassed(pass.walk, this.topicId)) Object.assign(this.state, pass.result)
      else if (this.countOfPasses === countOfEndedPasses) break
    }
    return this.state
  }

  private slot<Kind extends keyof LayoutRecords>(kind: Kind): RecordSlot<LayoutRecords[Kind]> {
    return this.store.slotOf(kind, this.topicId)
  }

  private get viewRecord(): MemberwiseRecord<TopicViewAttributes> {
    this.view ??= new MemberwiseRecord(this.slot('topicViewAttributes'))
    return this.view
  }

  /**
   * Asks only whether the view attributes exist and doesn't read them.
   */
  get isValidForLayout(): boolean {
    return this.viewRecord.slot.exists()
  }

  get isNodeJustificationAvailable(): boolean {
    return this.current.isNodeJustificationAvailable
  }
  /**
   * Like the setters below, this writes through `current`, so passes already through the topic are
   * applied first. Written straight to `state`, the value could be overwritten by the next read as
   * it catches up with them.
   */
  set isNodeJustificationAvailable(isNodeJustificationAvailable) {
    this.current.isNodeJustificationAvailable = isNodeJustificationAvailable
  }

  /**
   * Stays at the estimated record even after the estimate pass, which brings a new key for the
   * layout alone.
   */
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
    this.model ??= new MemberwiseRecord(this.slot('topicModelAttributes'))
    return this.model.read()
  }
  get stats() {
    return this.slot('topicStats').read()
  }
  get extendedAttributes() {
    this.extended ??= this.slot('topicExtendedAttributes')
    return this.extended.read()
  }
  get styleCascade() {
    this.cascade ??= this.slot('topicStyleCascade')
    return this.cascade.read()
  }
  get computedStyle() {
    this.computed ??= this.slot('topicComputedStyle')
    return this.computed.read()
  }
  get extendedStyle() {
    return this.slot('topicExtendedStyle').read()
  }
  get availableExtendedStyle() {
    return this.slot('topicAvailableExtendedStyle').read()
  }
  get viewAttributes() {
    return this.viewRecord.read()
  }
  get nodeJustification() {
    if (this.current.isNodeJustificationAvailable) return this.slot('topicNodeJustification').read()
    // More than one ended pass means the coordinate pass is over. If the flag is still false by
    // then, that pass left the branch out and the estimate answers with the node's own width. With
    // a count of 0 or 1 the topic may still get its turn, so it counts as not justified yet.
    const isLeftOut = this.progress.countOfEndedPasses > 1
    return isLeftOut ? this.slot('topicEstimate').readMember('nodeJustification') : NOT_JUSTIFIED
  }
  get layoutFactors() {
    return this.slot(this.current.keyOfLayoutFactors).read()
  }
  get outerPaddingsForChildTopicById() {
    // Without visible children the answer is the same in every pass, so no record is asked for.
    if (this.viewAttributes.visibleChildrenTopics.length === 0) return NO_INSETS
    return this.slot(this.current.keyOfOuterPaddings).read()
  }
  get marginsForChildTopicById() {
    // Margins hang on the visible summary topics, not on the children: a topic with children but
    // no summaries gets the empty map here.
    if (this.viewAttributes.visibleSummaryTopics.length === 0) return NO_INSETS
    return this.slot(this.current.keyOfMargins).read()
  }
  get nodeContent() {
    // Content, node and branch all go by `keyOfLayout`, so at any one moment they come from the
    // layout of the same pass. The key is looked up at each access and mustn't be kept across
    // steps of a pass.
    return this.slot(this.current.keyOfLayout).readMember('nodeContent')
  }
  get node() {
    return this.slot(this.current.keyOfLayout).readMember('node')
  }
  get branch() {
    return this.slot(this.current.keyOfLayout).readMember('branch')
  }
  get supplementaries() {
    return new MemberwiseRecord(this.slot('topicSupplementaries')).read()
  }
  get lateSupplementaries() {
    return this.slot('topicSupplementaries').readLate()
  }
  get calloutConnectionGroup() {
    if (this.modelAttributes.topicType !== TopicType.Callout) return null
    // A callout without a stored group answers null, just like a topic that is no callout, so
    // callers have one case to handle.
    return this.store.get('topicCalloutConnectionGroup', this.topicId) ?? null
  }
  get anchorPoint() {
    return this.places.anchorPointOf(this.topicId)
  }
}

/** The topic as plain data, which knows nothing of the store. */
export function snapshotTopicFigure(figure: LazyTopicFigure): UnplacedTopicFigure {
  // Reads the records in force at this moment, so the passes whose results are wanted must be
  // through the topic. The anchor point is left to `placeFigure`, so a topic that has merely moved
  // can keep its members. The value of `lateSupplementaries` isn't asked for here:
  // `reuseUnplacedFigure` does that once all members have proved equal.
  return {
    members: {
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
      calloutConnectionGroup: figure.calloutConnectionGroup,
    },
    lateSupplementaries: figure.lateSupplementaries,
  }
}
