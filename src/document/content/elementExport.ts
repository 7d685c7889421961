/*
 * Finds one element by its id, has the writer for its kind serialize it, and gives back a copy of
 * that JSON without the ids of its styles. The lookup tries one kind after another and stops at
 * the first that fits. The stripping then descends only where elements or styles nest, and builds
 * new objects on the way, so what the writers returned stays unchanged.
 */
import { asSummaryElement, lookupElement } from '../repository/access'
import type { JsonObject, JsonValue } from '../repository/elements'
import type { Document } from '../views/document'
import { serializeRelationshipContent, serializeSheetContent } from './sheetWriter'
import { serializeBoundaryContent, serializeSummaryContent, serializeTopicContent } from './topicWriter'

/**
 * The stored form of one element with everything below it, without style ids, which differ at every writing.
 * Null for zones and for ids that name nothing.
 */
export function exportElementContent(document: Document, id: string): JsonObject | null {
  const json = serializeElement(document, id, false)
  return json && stripStyleIds(json)
}

/** The same for the element alone, without the elements below it. */
export function exportElementOwnContent(document: Document, id: string): JsonObject | null {
  const json = serializeElement(document, id, true)
  return json && stripStyleIds(json)
}

/**
 * The flag reaches only the topic and sheet writers; the other kinds come out the same in both
 * exports.
 */
function serializeElement(document: Document, id: string, alone: boolean): JsonObject | null {
  const element = document.query({ id })
  const topic = element?.asTopic()
  if (topic) return serializeTopicContent(topic, {}, alone)
  const sheet = element?.asSheet()
  if (sheet) return serializeSheetContent(sheet, undefined, alone)
  const relationship = element?.asRelationship()
  if (relationship) return serializeRelationshipContent(relationship)
  const boundary = element?.asBoundary()
  if (boundary) return serializeBoundaryContent(boundary)
  // Summaries are found through their topics.
  const topicId = asSummaryElement(lookupElement(document.internalRepository, id))?.topicId
  // When the lookup yields no topic id, the query is skipped instead of being made with undefined.
  const summary = topicId === undefined ? null : document.query({ id: topicId })?.asSummary()
  return summary ? serializeSummaryContent(summary) : null
}

/**
 * Keys that hold a list of elements directly; "children" is handled apart because it holds such
 * lists by name, one level deeper.
 */
const elementLists: ReadonlySet<string> = new Set(['boundaries', 'summaries', 'relationships', 'zones'])

/**
 * Values under other keys are passed on by reference, so an "id" or "style" inside an extension's
 * content is kept.
 */
function stripStyleIds(element: JsonObject): JsonObject {
  const stripped: Record<string, JsonValue> = {}
  for (const [key, value] of Object.entries(element)) {
    // This value is the style itself, while a theme holds styles by name and is therefore stripped
    // one level deeper.
    if (key === 'style') stripped[key] = withoutId(value)
    else if (key === 'rootTopic') stripped[key] = mapObject(value, stripStyleIds)
    else if (key === 'theme') stripped[key] = mapObject(value, theme => mapMembers(theme, withoutId))
    else if (key === 'children') stripped[key] = mapObject(value, lists => mapMembers(lists, stripList))
    else stripped[key] = elementLists.has(key) ? stripList(value) : value
  }
  return stripped
}

const stripList = (list: JsonValue): JsonValue =>
  Array.isArray(list) ? list.map((member: JsonValue) => mapObject(member, stripStyleIds)) : list

/**
 * Only the outermost id goes: { id: 'x', properties: { id: 'y' } } becomes { properties: { id: 'y'
 * } }.
 */
const withoutId = (value: JsonValue): JsonValue => mapObject(value, ({ id: _, ...others }) => others)

/**
 * To typeof, null and lists are objects too; they must come back unchanged here.
 */
const mapObject = (value: JsonValue, map: (object: JsonObject) => JsonValue): JsonValue =>
  typeof value === 'object' && value !== null && !Array.isArray(value) ? map(value as JsonObject) : value

const mapMembers = (object: JsonObject, map: (member: JsonValue) => JsonValue): JsonObject =>
  Object.fromEntries(Object.entries(object).map(([key, member]) => [key, map(member)]))
