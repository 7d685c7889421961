/*
 * Turns the raw JSON of a topic into a patch, and everything below it into nested patches.
 * readTopic identifies the value and then lets a field table work through it: a row pairs a JSON
 * key with a reader that fills fields of the patch. The rows for children lead back to readTopic,
 * so the recursion runs through the tables, and boundaries have a table of their own. Summaries
 * are read last and by hand, because their data stands in two places of the topic. Some unusable
 * parts are dropped with a warning to the owner, others without one.
 */
import type { BoundaryPatch, SummaryPatch, TopicPatch } from '../repository/patches'
import { ExtensionProviders } from '../vocabulary/extensionIds'
import { readExtensions } from './extensionReading'
import {
  boolean,
  classes,
  elements,
  type FieldOwner,
  type FieldTable,
  identify,
  isIdentified,
  isNumber,
  isRawObject,
  list,
  number,
  object,
  point,
  type RawObject,
  type ReadingContext,
  readFields,
  text,
  texts,
  warn,
} from './fieldReading'
import { attributedTitle, style } from './styleReading'

/** Reads a topic with everything below it; null for what is no topic. */
export function readTopic(value: unknown, context: ReadingContext): TopicPatch | null {
  const element = identify(value, context)
  if (!element) return null
  const patch: TopicPatch = { id: element.owner.id }
  readFields(patch, element.json, element.owner, topicFields)
  // A table row receives just the value of its own key, but a summary also needs the topics under
  // children.summary. So this step gets the whole JSON of the topic.
  if (isPresent(element.json.summaries)) readSummaries(patch, element.json, element.owner)
  return patch
}

/**
 * An image has no patch of its own. Its members are flattened into fields of the topic, so {
 * width: 10 } becomes imageWidth: 10.
 */
const imageFields: FieldTable<TopicPatch> = [
  ['src', text('imageSource')],
  ['width', number('imageWidth')],
  ['height', number('imageHeight')],
  ['align', text('imagePlacement')],
  ['lockRatio', boolean('imageLockRatio')],
  ['borderColor', text('imageBorderLineColor')],
  ['borderWidth', number('imageBorderLineWidth')],
  ['shadowVisible', boolean('imageShadowVisible')],
  ['opacity', number('imageOpacity')],
  ['isMathJaxImage', boolean('imageIsMathJaxImage')],
]

/**
 * The key "summary" has no row here, since readSummaries takes those topics and reads the ones
 * that a summary names.
 */
const childrenFields: FieldTable<TopicPatch> = [
  ['attached', elements('children', readTopic, 'children.attached')],
  ['detached', elements('detachedChildren', readTopic, 'children.detached')],
  [
    'callout',
    (patch, value, _key, owner) => {
      // A topic has one callout, though it is stored as a list: the first entry counts. An empty
      // list or another kind of value gives undefined and ends in the warning.
      const callout: unknown = Array.isArray(value) ? value[0] : undefined
      if (isIdentified(callout)) patch.callout = readTopic(callout, owner.context)
      else warn(owner, 'DROPPED_ELEMENT', 'children.callout', callout)
    },
  ],
]

/**
 * This table is built while the module loads. readTopicExtensions and readBoundary are passed by
 * name, so they must stay function declarations, which are hoisted; as constants further down they
 * would throw here. noteContentOf may be a constant because it is called only inside a callback.
 */
const topicFields: FieldTable<TopicPatch> = [
  ['class', classes('topic')],
  ['title', text('title')],
  ['titleUnedited', boolean('titleUnedited')],
  ['attributedTitle', attributedTitle],
  [
    'notes',
    object((patch, notes) => {
      // Both forms are set together, so notes with plain content "n" alone give { text: 'n', html:
      // null }.
      patch.notes = { text: noteContentOf(notes.plain), html: noteContentOf(notes.realHTML) }
    }),
  ],
  ['notesDisplay', text('notesDisplay')],
  ['labels', texts('labels')],
  ['image', object((patch, image, owner) => readFields(patch, image, owner, imageFields))],
  ['href', text('href')],
  ['position', point('position')],
  ['branch', text('branchState')],
  ['structureClass', text('structureClass')],
  [
    'markers',
    list((patch, markers) => {
      // Returning an empty list from flatMap drops an entry that has no text as its markerId: [{
      // markerId: 'm' }, {}] gives ['m'].
      const ids = markers.flatMap(marker =>
        isRawObject(marker) && typeof marker.markerId === 'string' ? marker.markerId : [],
      )
      if (ids.length > 0) patch.markers = ids
    }),
  ],
  ['style', style],
  ['customWidth', number('customWidth')],
  ['extensions', list(readTopicExtensions)],
  ['children', object((patch, children, owner) => readFields(patch, children, owner, childrenFields))],
  ['boundaries', elements('boundaries', readBoundary)],
]

const noteContentOf = (note: unknown) => (isRawObject(note) && typeof note.content === 'string' ? note.content : null)

/** Numbering travels as an extension and is kept in fields of its own. */
function readTopicExtensions(patch: TopicPatch, entries: readonly unknown[]): void {
  const extensions = readExtensions(entries)
  if (!extensions) return
  const numbering = extensions[ExtensionProviders.Numbering]
  if (numbering) {
    // Content that is no object becomes {}, so the three members are undefined and fail the type
    // checks below. Those checks look at the type and not at truthiness, which keeps tiered: false
    // and an index of 0.
    const { pattern, tiered, fixedIndex } = isRawObject(numbering.content) ? numbering.content : {}
    if (typeof pattern === 'string') patch.numberingPattern = pattern
    if (typeof tiered === 'boolean') patch.numberingTiered = tiered
    if (isNumber(fixedIndex)) patch.numberingFixedIndex = fixedIndex
    // Taken out after it was copied, or the numbering would stand in the patch twice. If it was
    // the only extension, the patch gets no extensions at all.
    delete extensions[ExtensionProviders.Numbering]
  }
  if (Object.keys(extensions).length > 0) patch.extensions = extensions
}

const boundaryFields: FieldTable<BoundaryPatch> = [
  ['class', classes('boundary')],
  ['title', text('title')],
  ['attributedTitle', attributedTitle],
  ['style', style],
  [
    'range',
    (patch, value, key, owner) => {
      // "master" carries no numbers. "(0,1)" gives the type "children" with the range 0 to 1, and
      // an unreadable range leaves the type unset after the warning from readRange.
      if (value === 'master') patch.rangeType = 'parent'
      else if (readRange(patch, value, key, owner)) patch.rangeType = 'children'
    },
  ],
]

function readBoundary(value: unknown, context: ReadingContext): BoundaryPatch | null {
  const element = identify(value, context)
  if (!element) return null
  const patch: BoundaryPatch = { id: element.owner.id }
  readFields(patch, element.json, element.owner, boundaryFields)
  return patch
}

/**
 * The keys range and topicId have no rows because readSummary handles them itself: a bad topicId
 * drops the whole summary, which a row cannot do.
 */
const summaryFields: FieldTable<SummaryPatch> = [
  ['class', classes('summary')],
  ['style', style],
]

/** Summary topics stand in a list of their own beside the summaries, which name them. */
function readSummaries(patch: TopicPatch, topic: RawObject, owner: FieldOwner): void {
  const topics = new Map<unknown, unknown>()
  const summaryTopics = isRawObject(topic.children) ? topic.children.summary : null
  for (const member of Array.isArray(summaryTopics) ? summaryTopics : []) {
    // The first of several topics with the same id wins. A member without an id is stored under
    // undefined and is not found later, since the lookup uses texts only.
    if (isRawObject(member) && !topics.has(member.id)) topics.set(member.id, member)
  }
  // Defined inside so that it can see the topics and still have the signature that elements
  // expects.
  const readSummary = (value: unknown, context: ReadingContext): SummaryPatch | null => {
    const element = identify(value, context)
    if (!element) return null
    const summary: SummaryPatch = { id: element.owner.id }
    readFields(summary, element.json, element.owner, summaryFields)
    const { topicId, range } = element.json
    if (typeof topicId !== 'string') {
      warn(element.owner, 'DROPPED_ELEMENT', 'topicId', topicId)
      return null
    }
    if (!topics.has(topicId)) {
      warn(element.owner, 'DROPPED_ELEMENT', 'topic', topicId)
      return null
    }
    summary.topic = readTopic(topics.get(topicId), context)
    // The range is optional. A bad one is warned about, but the summary stays without it.
    if (isPresent(range)) readRange(summary, range, 'range', element.owner)
    return summary
  }
  // elements returns the reader of a table row, so it is called here with the arguments that a row
  // would get.
  elements('summaries', readSummary)(patch, topic.summaries, 'summaries', owner)
}

/** Reads "(0,2)": the first and the last child, whatever the brackets are. */
function readRange(
  patch: { rangeStart?: number | null; rangeEnd?: number | null },
  value: unknown,
  key: string,
  owner: FieldOwner,
): boolean {
  // For "(0,2)" the slice leaves "0,2", which splits into "0" and "2" and gives 0 and 2. A third
  // number would be cut off by the limit.
  const [start, end] = typeof value === 'string' ? value.slice(1, -1).split(',', 2).map(leadingNumberOf) : []
  // A value that is no text, or one like "(4)" with a single piece, leaves an end undefined.
  // Pieces without a leading number give NaN.
  if (start === undefined || end === undefined || Number.isNaN(start) || Number.isNaN(end)) {
    warn(owner, 'INVALID_FIELD', key, value)
    return false
  }
  // Set only when both ends are valid, so a failed reading leaves the patch untouched.
  patch.rangeStart = start
  patch.rangeEnd = end
  return true
}

/**
 * The wrapper keeps map from passing the index as the radix: the second piece would be parsed with
 * radix 1 and give NaN.
 */
const leadingNumberOf = (piece: string) => Number.parseInt(piece, 10)

const isPresent = (value: unknown) => value !== undefined && value !== null
