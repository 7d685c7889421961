import { isRawObject } from '../../../basics/rawJson'
import { asSummaryElement, lookupElement } from '../../repository/access'
import type { JsonObject, JsonValue } from '../../repository/elements'
import type { Document } from '../../views/document'
import { serializeRelationshipContent, serializeSheetContent } from './sheetWriter'
import {
  type ContentObject,
  serializeBoundaryContent,
  serializeSummaryContent,
  serializeTopicContent,
} from './topicWriter'

/**
 * The stored form of one element with everything below it, without style ids, which differ at every writing.
 * Null for zones and for ids that name nothing.
 */
export function exportElementContent(document: Document, id: string): JsonObject | null {
  return withoutStyleIds(serializeElement(document, id, false))
}

/** The same for the element alone, without the elements below it. */
export function exportElementOwnContent(document: Document, id: string): JsonObject | null {
  return withoutStyleIds(serializeElement(document, id, true))
}

function serializeElement(document: Document, id: string, alone: boolean): ContentObject | null {
  const element = document.query({ id })
  const topic = element?.asTopic()
  if (topic) return serializeTopicContent(topic, {}, alone)
  const sheet = element?.asSheet()
  if (sheet) return serializeSheetContent(sheet, {}, alone)
  const relationship = element?.asRelationship()
  if (relationship) return serializeRelationshipContent(relationship)
  const boundary = element?.asBoundary()
  if (boundary) return serializeBoundaryContent(boundary)
  // Summaries are found through their topics.
  const topicId = asSummaryElement(lookupElement(document.internalRepository, id))?.topicId
  const summary = topicId === undefined ? null : document.query({ id: topicId })?.asSummary()
  return summary ? serializeSummaryContent(summary) : null
}

/** Takes the ids out of the objects that were just written. */
function withoutStyleIds(json: ContentObject | null): ContentObject | null {
  // The list grows while it is walked: trees may be deeper than the call stack.
  const elements = json ? [json] : []
  for (const element of elements) {
    if (element.style !== undefined) element.style = withoutId(element.style)
    if (isRawObject(element.theme)) {
      element.theme = Object.fromEntries(Object.entries(element.theme).map(([name, style]) => [name, withoutId(style)]))
    }
    for (const below of elementsIn(element)) if (isRawObject(below)) elements.push(below)
  }
  return json
}

function elementsIn(element: ContentObject): readonly (JsonValue | undefined)[] {
  const { rootTopic, children, boundaries, summaries, relationships, zones } = element
  const lists = [...(isRawObject(children) ? Object.values(children) : []), boundaries, summaries, relationships, zones]
  return [rootTopic, ...lists.flat()]
}

function withoutId(value: JsonValue): JsonValue {
  if (!isRawObject(value)) return value
  const { id: _, ...others } = value
  return others
}
