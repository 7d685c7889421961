/*
 * Reads a topic tree into nested patches without recursing by depth. beginTopic reads a topic's
 * own fields, and readBranch, a generator, then fills in children, callout, boundaries and
 * summaries on the same patch object. Walks of topics further down are yielded to runDeepWalk
 * instead of being called, so a patch is already linked to its parent before its own branch is
 * read. Summaries come after the children and find their topics in a separate list of the same
 * children object.
 */
import { type DeepWalk, runDeepWalk } from '../../../basics/deepWalk'
import { doesExist } from '../../../basics/existence'
import { isRawObject, listOf, type RawObject } from '../../../basics/rawJson'
import type { BoundaryPatch, SummaryPatch, TopicPatch } from '../../repository/patches'
import { ExtensionProviders } from '../../vocabulary/extensionIds'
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
  list,
  number,
  object,
  point,
  type ReadingContext,
  readFields,
  text,
  texts,
  warn,
} from './fieldReading'
import { attributedTitle, style } from './styleReading'

/** Reads a topic with everything below it; null for what is no topic. */
export function readTopic(value: unknown, context: ReadingContext): TopicPatch | null {
  const topic = beginTopic(value, context)
  if (topic === null) return null
  // The walk returns nothing of interest: it completes the patch that beginTopic made, which is
  // why the same object can be returned afterwards.
  runDeepWalk(readBranch(topic))
  return topic.patch
}

/**
 * The branch is read later than the topic's own fields and still needs the raw JSON and the
 * context, so the owner is kept next to the patch.
 */
interface BegunTopic {
  readonly patch: TopicPatch
  readonly owner: FieldOwner
}

/** Reads the topic alone. */
function beginTopic(value: unknown, context: ReadingContext): BegunTopic | null {
  const owner = identify(value, context)
  if (owner === null) return null
  const patch: TopicPatch = { id: owner.id }
  readFields(patch, owner.json, owner, topicFields)
  return { patch, owner }
}

const topicLists = [
  ['attached', 'children'],
  ['detached', 'detachedChildren'],
] as const

/** Reads what hangs on a topic. */
function* readBranch({ patch, owner }: BegunTopic): DeepWalk {
  const { boundaries, summaries } = owner.json
  // A topic without children may still have boundaries or summaries, so absence is treated as an
  // empty object and not reported.
  const children = doesExist(owner.json.children) ? owner.json.children : {}
  if (isRawObject(children)) {
    for (const [key, field] of topicLists) {
      const members = children[key]
      if (!doesExist(members)) continue
      if (!Array.isArray(members)) {
        warn(owner, 'INVALID_FIELD', `children.${key}`, members)
        continue
      }
      const topics: TopicPatch[] = []
      // The list is attached before it is filled, so an empty stored list stays an empty list.
      // Members that can't be begun leave no gap in it.
      patch[field] = topics
      for (const member of members) {
        const topic = beginTopic(member, owner.context)
        if (topic === null) continue
        topics.push(topic.patch)
        // Yielded, not delegated with yield*, so that no chain of generators grows with the depth
        // of the tree. Skipping topics without a branch changes no result, because their walk
        // would find nothing to read.
        if (hasBranch(topic.owner.json)) yield readBranch(topic)
      }
    }
    // Delegation is fine here: readCallout adds one level and yields the callout's own branch to
    // the runner.
    if (doesExist(children.callout)) yield* readCallout(patch, children.callout, owner)
  } else warn(owner, 'INVALID_FIELD', 'children', children)
  if (doesExist(boundaries)) readBoundaries(patch, boundaries, 'boundaries', owner)
  if (Array.isArray(summaries)) patch.summaries = yield* readSummaries(summaries, children, owner.context)
  else if (doesExist(summaries)) warn(owner, 'INVALID_FIELD', 'summaries', summaries)
}

/** Most topics have nothing below them. */
const hasBranch = ({ children, boundaries, summaries }: RawObject) =>
  doesExist(children) || doesExist(boundaries) || doesExist(summaries)

/** Only the first one counts. */
function* readCallout(patch: TopicPatch, callouts: unknown, owner: FieldOwner): DeepWalk {
  // An empty list and a value that is no list both leave this undefined, which ends in the warning
  // below. Further callouts are ignored without one.
  const first: unknown = Array.isArray(callouts) ? callouts[0] : undefined
  const topic = isIdentified(first) ? beginTopic(first, owner.context) : null
  if (topic === null) {
    warn(owner, 'DROPPED_ELEMENT', 'children.callout', first)
    return
  }
  patch.callout = topic.patch
  yield readBranch(topic)
}

/**
 * Keys of the nested image object land directly on the topic's patch, so its "width" becomes
 * imageWidth and can't be confused with customWidth.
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
 * Holds only what belongs to the topic itself. Children, boundaries and summaries are left out
 * because readBranch handles them as part of the walk.
 */
const topicFields: FieldTable<TopicPatch> = [
  ['class', classes('topic')],
  ['title', text('title')],
  ['titleUnedited', boolean('titleUnedited')],
  ['attributedTitle', attributedTitle],
  [
    'notes',
    object((patch, notes) => {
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
      const ids = markers.flatMap(marker =>
        isRawObject(marker) && typeof marker.markerId === 'string' ? marker.markerId : [],
      )
      // If no usable marker id remains, the field stays unset instead of becoming an empty list.
      if (ids.length > 0) patch.markers = ids
    }),
  ],
  ['style', style],
  ['customWidth', number('customWidth')],
  ['extensions', list(readTopicExtensions)],
]

const noteContentOf = (note: unknown) => (isRawObject(note) && typeof note.content === 'string' ? note.content : null)

/** Numbering travels as an extension and is kept in fields of its own. */
function readTopicExtensions(patch: TopicPatch, entries: readonly unknown[]): void {
  const extensions = readExtensions(entries)
  if (!extensions) return
  const numbering = extensions[ExtensionProviders.Numbering]
  if (numbering) {
    // Content that is no object counts as empty, so no numbering field is set. Each field is
    // checked by itself, and a bad pattern doesn't cost the others.
    const { pattern, tiered, fixedIndex } = isRawObject(numbering.content) ? numbering.content : {}
    if (typeof pattern === 'string') patch.numberingPattern = pattern
    if (typeof tiered === 'boolean') patch.numberingTiered = tiered
    if (isNumber(fixedIndex)) patch.numberingFixedIndex = fixedIndex
    // Has to happen before the count below. Otherwise numbering would be kept twice, and a topic
    // with numbering alone would get an extensions field.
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
      // "master" stands for the whole parent and has no numbers. For other values the type is set
      // only once both numbers were read, so 'children' comes with a start and an end.
      if (value === 'master') patch.rangeType = 'parent'
      else if (readRange(patch, value, key, owner)) patch.rangeType = 'children'
    },
  ],
]

const readBoundaries = elements('boundaries', readBoundary)

function readBoundary(value: unknown, context: ReadingContext): BoundaryPatch | null {
  const owner = identify(value, context)
  if (!owner) return null
  const patch: BoundaryPatch = { id: owner.id }
  readFields(patch, owner.json, owner, boundaryFields)
  return patch
}

const summaryFields: FieldTable<SummaryPatch> = [
  ['class', classes('summary')],
  ['style', style],
]

/** Summary topics stand in a list of their own beside the other children; the summaries name them. */
function* readSummaries(
  members: readonly unknown[],
  children: unknown,
  context: ReadingContext,
): DeepWalk<SummaryPatch[]> {
  const topics = new Map<unknown, unknown>()
  for (const member of isRawObject(children) ? listOf(children.summary) : []) {
    // The first topic with a given id wins. Ids aren't checked here, but a lookup uses a textual
    // topicId, so members with other ids are never found.
    if (isRawObject(member) && !topics.has(member.id)) topics.set(member.id, member)
  }
  const summaries: SummaryPatch[] = []
  for (const member of members) {
    const owner = identify(member, context)
    if (owner === null) continue
    const summary: SummaryPatch = { id: owner.id }
    readFields(summary, owner.json, owner, summaryFields)
    const { topicId, range } = owner.json
    if (typeof topicId !== 'string') {
      warn(owner, 'DROPPED_ELEMENT', 'topicId', topicId)
      continue
    }
    // A summary can't stand without its topic: if the id is unknown or the topic is unreadable,
    // the summary is dropped. A bad range further down is only reported, and the summary stays.
    const topic = topics.has(topicId) ? beginTopic(topics.get(topicId), context) : null
    if (topic === null) {
      warn(owner, 'DROPPED_ELEMENT', 'topic', topicId)
      continue
    }
    summary.topic = topic.patch
    yield readBranch(topic)
    if (doesExist(range)) readRange(summary, range, 'range', owner)
    summaries.push(summary)
  }
  return summaries
}

/** Reads "(0,2)": the first and the last child, whatever the brackets are. */
function readRange(
  patch: { rangeStart?: number | null; rangeEnd?: number | null },
  value: unknown,
  key: string,
  owner: FieldOwner,
): boolean {
  // "(0,2)" loses its first and last character, splits into "0" and "2" and gives 0 and 2. "(3)"
  // leaves the end undefined and is rejected, as is a piece that starts with no number. Nothing is
  // written to the patch unless both are valid.
  const [start, end] = typeof value === 'string' ? value.slice(1, -1).split(',', 2).map(leadingNumberOf) : []
  if (start === undefined || end === undefined || Number.isNaN(start) || Number.isNaN(end)) {
    warn(owner, 'INVALID_FIELD', key, value)
    return false
  }
  patch.rangeStart = start
  patch.rangeEnd = end
  return true
}

/**
 * Takes the piece alone because map also passes the index. Given to map directly, parseInt would
 * use it as the radix, and the "2" of "(0,2)" would be read with radix 1 and become NaN.
 */
const leadingNumberOf = (piece: string) => Number.parseInt(piece, 10)
