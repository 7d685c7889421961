import { type DeepWalk, runDeepWalk } from '../../../basics/deepWalk'
import { newElementId } from '../../../basics/randomId'
import { referencesInNote } from '../../archive/entryPaths'
import type { ExtensionRecord, JsonObject, JsonValue, NameRecord } from '../../repository/elements'
import type { BoundaryView } from '../../views/boundaryView'
import type { SummaryView } from '../../views/summaryView'
import { completeTaskExtension } from '../../views/taskExtension'
import type { TopicView } from '../../views/topicView'
import { ExtensionProviders } from '../../vocabulary/extensionIds'
import { TopicType } from '../../vocabulary/topicType'
import { CALLOUT_SHAPE_KEY, calloutShapeOf } from '../styleKeys'
import { attributedTitleOf, serializeStyleProperties, styleObjectOf } from './styleWriting'

export type ContentObject = Record<string, JsonValue>

/** Is offered every reference that may name a stored resource. */
export type ResourceRegister = (reference: string) => void

export interface TopicRegisters {
  /**
   * Gets note references, the image source, the link and the resources of extensions. Repeats are
   * not filtered out here.
   */
  readonly register?: ResourceRegister
  /** Is told the markers of each topic. */
  readonly registerMarkers?: (markerIds: readonly string[]) => void
  /** Answers what is written in place of each branch below the topic. A callout is no branch. */
  readonly standIn?: StandIn
}

export type StandIn = (topic: TopicView, registers: TopicRegisters) => JsonValue

export function serializeTopicContent(
  topic: TopicView,
  registers: TopicRegisters = {},
  withoutChildren = false,
): ContentObject {
  const json: ContentObject = {}
  runDeepWalk(writeTopic(json, topic, registers, withoutChildren))
  return json
}

/** A callout is a topic that names its shape in its own way. */
export function serializeCalloutContent(callout: TopicView, registers: TopicRegisters = {}): ContentObject {
  const json = serializeTopicContent(callout, registers)
  // Has to follow the walk, which ends by writing the ordinary style that this replaces.
  nameCalloutShape(json, callout)
  return json
}

function* writeTopic(
  json: ContentObject,
  topic: TopicView,
  registers: TopicRegisters,
  withoutChildren = false,
): DeepWalk {
  json.id = topic.id
  // A root topic gains the class `topic`. If it has that already, `classTextOf` drops the repeat:
  // `['a', 'topic']` still gives `a topic`.
  setText(json, 'class', classTextOf(topic.topicType === TopicType.Root ? [...topic.classes, 'topic'] : topic.classes))
  setText(json, 'title', topic.title)
  setPresent(json, 'titleUnedited', topic.titleUnedited)
  setPresent(json, 'attributedTitle', attributedTitleOf(topic))
  const { notes } = topic
  if (notes) {
    if (registers.register) for (const reference of referencesInNote(notes.html)) registers.register(reference)
    json.notes = {
      ...(notes.text === null ? {} : { plain: { content: notes.text } }),
      ...(notes.html === null ? {} : { realHTML: { content: notes.html } }),
    }
  }
  setPresent(json, 'notesDisplay', topic.notesDisplay)
  if (topic.labels.length > 0) json.labels = topic.labels
  if (topic.imageSource !== null) json.image = imageOf(topic, topic.imageSource, registers.register)
  if (topic.customWidth) json.customWidth = topic.customWidth
  if (topic.href !== null) {
    registers.register?.(topic.href)
    json.href = topic.href
  }
  const { markers, position } = topic
  if (markers.length > 0) {
    registers.registerMarkers?.(markers)
    json.markers = markers.map(markerId => ({ markerId }))
  }
  if (position) json.position = { ...position }
  setPresent(json, 'branch', topic.branchState)
  setPresent(json, 'structureClass', topic.structureClass)
  // Numbering is applied last, so that the topic's own fields win over a stored numbering
  // extension.
  const extensions = withNumbering(
    topic,
    extensionListOf(topic.internalElement.extensions, registers.register, (extension, provider) =>
      provider === ExtensionProviders.Task ? completeTaskExtension(extension, topic.ownerSheet) : extension,
    ),
  )
  if (extensions.length > 0) json.extensions = extensions
  // Skipping the branch leaves out boundaries, summaries and the callout too, not just the
  // children.
  if (!withoutChildren) yield* writeBranch(json, topic, registers)
  setPresent(json, 'style', styleObjectOf(topic))
}

function* writeBranch(json: ContentObject, topic: TopicView, registers: TopicRegisters): DeepWalk {
  const { children: attached, detachedChildren, summaries, boundaries, callout } = topic
  const children: ContentObject = {}
  if (attached.length > 0) children.attached = yield* writeTopics(attached, registers)
  if (detachedChildren.length > 0) children.detached = yield* writeTopics(detachedChildren, registers)
  // Set this early, the key stands ahead of `boundaries` and `summaries`. The object stays shared,
  // so summary topics and the callout added below still reach it.
  if (Object.keys(children).length > 0) json.children = children
  if (boundaries.length > 0) json.boundaries = boundaries.map(serializeBoundaryContent)
  if (summaries.length > 0) {
    json.summaries = summaries.map(serializeSummaryContent)
    const summaryTopics = summaries.map(summary => summary.topic)
    children.summary = yield* writeTopics(summaryTopics, registers)
  }
  if (callout) {
    const written: ContentObject = {}
    yield writeTopic(written, callout, { ...registers, standIn: undefined })
    nameCalloutShape(written, callout)
    children.callout = [written]
  }
  // Needed when a summary or the callout is the first to fill the object; otherwise the same
  // object is assigned again.
  if (Object.keys(children).length > 0) json.children = children
}

function* writeTopics(topics: readonly TopicView[], registers: TopicRegisters): DeepWalk<JsonValue[]> {
  const { standIn } = registers
  if (standIn) return topics.map(topic => standIn(topic, registers))
  const written: ContentObject[] = []
  for (const topic of topics) {
    const json: ContentObject = {}
    // Joins the list while still empty and is filled by the walk yielded next.
    written.push(json)
    yield writeTopic(json, topic, registers)
  }
  return written
}

function nameCalloutShape(json: ContentObject, callout: TopicView): void {
  const properties = serializeStyleProperties(callout)
  // Without style properties or a shape class, the style that the walk wrote stays. Otherwise it
  // is replaced under a fresh id, so writing the same callout twice gives two style ids.
  if (!properties || !callout.shapeClass) return
  const { 'shape-class': _, ...others } = properties
  json.style = {
    id: newElementId(),
    properties: { ...others, [CALLOUT_SHAPE_KEY]: calloutShapeOf(callout.shapeClass) },
  }
}

export function serializeBoundaryContent(boundary: BoundaryView): ContentObject {
  const json: ContentObject = { id: boundary.id }
  setText(json, 'class', classTextOf(boundary.classes))
  // The range type `parent` is written as the word `master`. Any other gives its two numbers: 1
  // and 3 become `(1,3)`.
  json.range = boundary.rangeType === 'parent' ? 'master' : rangeTextOf(boundary)
  setText(json, 'title', boundary.title)
  setPresent(json, 'attributedTitle', attributedTitleOf(boundary))
  setPresent(json, 'style', styleObjectOf(boundary))
  return json
}

/** The summary topic is not part of it: it stands among the children of its parent. */
export function serializeSummaryContent(summary: SummaryView): ContentObject {
  // The view goes by the id of the summary topic, the record has the summary's own.
  const json: ContentObject = { id: summary.internalElement.id }
  setText(json, 'class', classTextOf(summary.classes))
  json.range = rangeTextOf(summary)
  json.topicId = summary.topic.id
  setPresent(json, 'style', styleObjectOf(summary))
  return json
}

/** `read` is what turns a stored record into the one to write. */
export function extensionListOf(
  extensions: NameRecord<ExtensionRecord> | undefined,
  register: ResourceRegister | undefined,
  read: (extension: ExtensionRecord, provider: string) => ExtensionRecord = extension => extension,
): readonly JsonObject[] {
  if (!extensions) return []
  return Object.entries(extensions).map(([provider, stored]) => {
    // `read` comes first, so the resources registered and written are those of the record it
    // answers, not of the stored one.
    const { content, resources } = read(stored, provider)
    if (register) for (const reference of resources) register(reference)
    return {
      provider,
      ...(content ? { content } : {}),
      ...(resources.length > 0 ? { resourceRefs: resources } : {}),
    }
  })
}

export function classTextOf(classes: readonly string[]): string {
  if (classes.length === 0) return ''
  // Trimming precedes the set, so that names differing only in outer blanks merge: `[' a', 'a',
  // '']` gives `a`.
  return [...new Set(classes.map(name => name.trim()))].filter(name => name !== '').join(' ')
}

/**
 * Null and the empty text both leave the key out.
 */
export function setText(json: ContentObject, key: string, value: string | null): void {
  if (value) json[key] = value
}

/**
 * Only null leaves the key out: `false`, 0 and the empty text are written.
 */
export function setPresent(json: ContentObject, key: string, value: JsonValue): void {
  if (value !== null) json[key] = value
}

const rangeTextOf = ({ rangeStart, rangeEnd }: { readonly rangeStart: number; readonly rangeEnd: number }) =>
  `(${rangeStart},${rangeEnd})`

function imageOf(topic: TopicView, source: string, register: ResourceRegister | undefined): ContentObject {
  register?.(source)
  const image: ContentObject = { src: source }
  if (topic.imageWidth) image.width = topic.imageWidth
  if (topic.imageHeight) image.height = topic.imageHeight
  setText(image, 'align', topic.imagePlacement)
  // Without the key the ratio is locked, so that "no" has to be said.
  setPresent(image, 'lockRatio', topic.imageLockRatio)
  setText(image, 'borderColor', topic.imageBorderLineColor)
  if (topic.imageBorderLineWidth) image.borderWidth = topic.imageBorderLineWidth
  if (topic.imageShadowVisible) image.shadowVisible = true
  if (topic.imageOpacity) image.opacity = topic.imageOpacity
  if (topic.imageIsMathJaxImage) image.isMathJaxImage = true
  return image
}

/** Numbering is kept in fields of the topic and travels as an extension. */
function withNumbering(topic: TopicView, extensions: readonly JsonObject[]): readonly JsonObject[] {
  const content: ContentObject = {}
  setPresent(content, 'pattern', topic.numberingPattern)
  setPresent(content, 'tiered', topic.numberingTiered)
  setPresent(content, 'fixedIndex', topic.numberingFixedIndex)
  const isNumbering = (extension: JsonObject) => extension.provider === ExtensionProviders.Numbering
  // With no numbering field set, a stored numbering extension is dropped. A `tiered` of `false`
  // counts as set and gives `{ tiered: false }`.
  if (Object.keys(content).length === 0) {
    return extensions.some(isNumbering) ? extensions.filter(extension => !isNumbering(extension)) : extensions
  }
  // An extension already there keeps its place and its resource references and only gets new
  // content; otherwise one is appended.
  return extensions.some(isNumbering)
    ? extensions.map(extension => (isNumbering(extension) ? { ...extension, content } : extension))
    : [...extensions, { provider: ExtensionProviders.Numbering, content }]
}
