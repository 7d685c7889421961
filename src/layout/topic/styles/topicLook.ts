import { TOPIC_STYLE_KEYS } from '../../../toolkit/vocabulary/styleKeys'
import type { LayoutInput } from '../../engine/layoutInput'
import type { ComputationWatch, SharedLook } from '../../extensions/lazyPropertyRecord'
import { oneForEachRun } from '../../figures/runContext'
import type { TopicContext } from '../../figures/topicContext'
import type { TopicFigure, TopicModelAttributes } from '../../figures/topicFigure'
import { isInProgress } from '../storedTopicFigure'

// Most topics of a map look like many others: they have the same class and the same style of their own, or none, and
// stand below topics that look alike. What can be told from that alone is found out once for all of them.
//
// Nobody has to say which computations these are. For a look they run in a context that notices when they ask for more,
// such as the title or the topic's place among its siblings; then every topic gets an answer of its own.

type StyleRecord = 'extendedAttributes' | 'styleCascade' | 'computedStyle'

/** The records that topics must have in common, beside their class, to count as looking alike. */
export interface LookRecords {
  readonly own: readonly StyleRecord[]
  readonly parent: readonly StyleRecord[]
}

/** Null for a topic that has more of its own than a title, children and a style that many others have too. */
export function lookOf(context: TopicContext, records: LookRecords): SharedLook<TopicContext> | null {
  let look = looksOfRun(context).ofPlaceOf(context.topicFigure.modelAttributes, records)
  if (look === null) return null
  for (const name of records.own) look = look.narrowedBy(context.topicFigure[name])
  if (records.parent.length === 0) return look
  const parent = context.parentTopicFigure()
  for (const name of records.parent) look = look.narrowedBy(parent?.[name])
  return look
}

class TopicLook implements SharedLook<TopicContext> {
  firstRecord: object | null = null
  private readonly narrower = new Map<unknown, TopicLook>()
  private answer: { readonly value: unknown } | null = null
  /** What the answer depends on, beside the look. */
  private readonly readings: SheetReadings = new Map()
  private repeatReadings: (() => void) | null = null

  constructor(private readonly records: LookRecords) {}

  /** The look of those among these topics that have something else in common too. */
  narrowedBy(trait: unknown): TopicLook {
    let look = this.narrower.get(trait)
    if (!look) {
      look = new TopicLook(this.records)
      this.narrower.set(trait, look)
    }
    return look
  }

  answerFor<Answer>(context: TopicContext, work: (watch: ComputationWatch<TopicContext>) => Answer): Answer {
    if (this.answer) {
      this.repeatReadings ??= repeaterOf(context, this.readings)
      this.repeatReadings()
    } else this.answer = { value: work(watchComputations(context, this.records, this.readings)) }
    // A look is asked by one kind of work.
    return this.answer.value as Answer
  }
}

/** The members that were read, by the records of the sheet that they belong to. */
type SheetReadings = Map<SheetRecord | 'input', Set<string>>

type SheetRecord = 'modelAttributes' | 'stats' | 'styleCascade' | 'computedStyle' | 'viewAttributes'
const SHEET_RECORDS: ReadonlySet<string> = new Set<SheetRecord>([
  'modelAttributes',
  'stats',
  'styleCascade',
  'computedStyle',
  'viewAttributes',
])

/** To find out what topics have in common takes as long as to style so many of them. */
const TOPICS_IN_OWN_STYLE = 20

/** Each run has its own: within one, the records of the sheet stay as they are. */
class LooksOfRun {
  private readonly widest = new Map<LookRecords, TopicLook>()
  /** A topic asks for all its looks one after the other. */
  private lastAttributes: TopicModelAttributes | null = null
  private lastPlace: string | null = null
  /** How many topics have had this place and style of their own so far. */
  private readonly countOfStyled = new Map<string, number>()

  ofPlaceOf(attributes: TopicModelAttributes, records: LookRecords): TopicLook | null {
    if (attributes !== this.lastAttributes) {
      this.lastAttributes = attributes
      this.lastPlace = this.commonPlaceOf(attributes)
    }
    if (this.lastPlace === null) return null
    let widest = this.widest.get(records)
    if (!widest) {
      widest = new TopicLook(records)
      this.widest.set(records, widest)
    }
    return widest.narrowedBy(this.lastPlace)
  }

  private commonPlaceOf(attributes: TopicModelAttributes): string | null {
    const place = placeOf(attributes)
    const style = place === null ? '' : ownStyleOf(attributes)
    if (style === '') return place
    const styledPlace = `${place} ${style}`
    const count = (this.countOfStyled.get(styledPlace) ?? 0) + 1
    this.countOfStyled.set(styledPlace, count)
    return count > TOPICS_IN_OWN_STYLE ? styledPlace : null
  }
}

const looksOfRun = oneForEachRun(() => new LooksOfRun())

/** Answers what has the running computation depend on all that the answer has read of the sheet. */
function repeaterOf({ sheetFigure, input }: TopicContext, readings: SheetReadings): () => void {
  const read = (): void => {
    for (const [name, members] of readings) {
      const record: object = name === 'input' ? input : sheetFigure[name]
      for (const member of members) Reflect.get(record, member)
    }
  }
  if (!isInProgress(sheetFigure)) return read
  return sheetFigure.bundleReadings(Array.from(readings, ([name, members]) => `${name}: ${[...members]}`).join(), read)
}

type ModelKey = keyof TopicModelAttributes

/** A look says nothing of these. */
const INDIVIDUAL_ATTRIBUTES: ReadonlySet<string> = new Set<ModelKey>([
  'parentTopicId',
  'topicIndex',
  'title',
  'titleUnedited',
  'attributedTitle',
  'numberingIndex',
  'taskLockDuration',
])
const PLACE_ATTRIBUTES: ReadonlySet<string> = new Set<ModelKey>([
  'topicType',
  'depthLevel',
  'primaryClass',
  'levelClass',
  'effectiveClass',
  'notesDisplay',
])
const CHILDREN_ATTRIBUTES: ReadonlySet<string> = new Set<ModelKey>(['childrenTopics', 'allSubtopics'])

const STYLE_ATTRIBUTES: ReadonlySet<string> = new Set<ModelKey>(TOPIC_STYLE_KEYS)

/** Where in a map a topic stands, as far as it shows; null for one that stores more than title, children and style. */
function placeOf(attributes: TopicModelAttributes): string | null {
  for (const name in attributes) {
    if (isUnset(attributes[name as ModelKey])) continue
    if (INDIVIDUAL_ATTRIBUTES.has(name) || PLACE_ATTRIBUTES.has(name) || CHILDREN_ATTRIBUTES.has(name)) continue
    if (!STYLE_ATTRIBUTES.has(name)) return null
  }
  const { primaryClass, depthLevel, notesDisplay, childrenTopics } = attributes
  return `${primaryClass} ${depthLevel} ${notesDisplay} ${childrenTopics.length === 0 ? 'leaf' : ''}`
}

function ownStyleOf(attributes: TopicModelAttributes): string {
  let style = ''
  for (const name of TOPIC_STYLE_KEYS) {
    const value = attributes[name]
    if (!isUnset(value)) style += `${name}: ${JSON.stringify(value)}; `
  }
  return style
}

function isUnset(value: unknown): boolean {
  return value === null || value === false || (Array.isArray(value) && value.length === 0)
}

function watchComputations(
  context: TopicContext,
  records: LookRecords,
  readings: SheetReadings,
): ComputationWatch<TopicContext> {
  let asksForMore = false
  const askForMore = (): void => {
    asksForMore = true
  }
  const isLeaf = context.topicFigure.modelAttributes.childrenTopics.length === 0
  const watchModel = (attributes: TopicModelAttributes): TopicModelAttributes =>
    watched(attributes, name => {
      if (INDIVIDUAL_ATTRIBUTES.has(name) || (CHILDREN_ATTRIBUTES.has(name) && !isLeaf)) askForMore()
    })
  const watchFigure = (figure: TopicFigure, known: readonly string[]): TopicFigure =>
    watched(figure, name => {
      if (!known.includes(name)) askForMore()
    })
  const noteReadingsOf = <Record extends object>(record: Record, name: SheetRecord | 'input'): Record => {
    const members = readings.get(name) ?? new Set()
    readings.set(name, members)
    return watched(record, member => void members.add(member))
  }
  const { topicId, topicFigure, parentTopicFigure, sheetFigure, input, instruments } = context
  const modelAttributes = watchModel(topicFigure.modelAttributes)
  return {
    context: {
      get topicId() {
        askForMore()
        return topicId
      },
      topicFigure: new Proxy(topicFigure, {
        get(figure, name) {
          if (name === 'modelAttributes') return modelAttributes
          if (!records.own.some(known => known === name)) askForMore()
          return Reflect.get(figure, name, figure)
        },
      }),
      parentTopicFigure: () => {
        const parent = parentTopicFigure()
        if (records.parent.length === 0) askForMore()
        return parent && watchFigure(parent, records.parent)
      },
      sheetFigure: new Proxy(sheetFigure, {
        get(figure, name) {
          if (isSheetRecord(name)) return noteReadingsOf(figure[name], name)
          askForMore()
          return Reflect.get(figure, name, figure)
        },
      }),
      input: watchInput(noteReadingsOf(input, 'input'), askForMore),
      instruments: watched(instruments, askForMore),
      extensions: context.extensions,
      outdatedSheetFigureRef: watched(context.outdatedSheetFigureRef, askForMore),
      layoutIntent: context.layoutIntent,
    },
    isContent(computation) {
      asksForMore = false
      computation()
      return !asksForMore
    },
  }
}

/** Documents and link previews hold what belongs to single topics. */
function watchInput(input: LayoutInput, askForMore: () => void): LayoutInput {
  return watched(input, name => {
    if (name === 'sheet' || name === 'linkPreviews') askForMore()
  })
}

function isSheetRecord(name: string | symbol): name is SheetRecord {
  return typeof name === 'string' && SHEET_RECORDS.has(name)
}

function watched<Record extends object>(record: Record, onReading: (name: string) => void): Record {
  return new Proxy(record, {
    get(target, name) {
      if (typeof name === 'string') onReading(name)
      return Reflect.get(target, name, target)
    },
  })
}
