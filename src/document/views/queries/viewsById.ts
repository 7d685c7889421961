/*
 * Turns ids stored in records into views, for the getters of the other views. Each function goes
 * through find and so through the query cache of the document, and then converts the result to the
 * wanted kind. An element of another kind therefore counts as missing. The view classes are
 * imported as types only: several of them import this module, and real imports would close a cycle
 * at run time.
 */
import { requireValue } from '../../../basics/existence'
import { ownerSheetIdOf } from '../../repository/access'
import type { BoundaryView } from '../boundaryView'
import type { Document } from '../document'
import type { RelationshipEndView } from '../relationshipEndView'
import type { RelationshipView } from '../relationshipView'
import type { SheetView } from '../sheetView'
import type { SummaryView } from '../summaryView'
import type { TopicView } from '../topicView'
import type { ZoneView } from '../zoneView'
import type { ElementQueryResult } from './elementQueryResult'

// The ways from an id to a view. "require" fails where the element is missing; "find" answers null.

type Id = string | null | undefined

/**
 * Takes null and undefined so that callers can pass an optional field of a record unchecked; no
 * query is made for them.
 */
function find(document: Document, id: Id): ElementQueryResult | null {
  return id === null || id === undefined ? null : document.query({ id })
}

/**
 * Null has three causes that callers can't tell apart: no id, no such element, or an element that
 * is not a topic.
 */
export function findTopic(document: Document, id: Id): TopicView | null {
  return find(document, id)?.asTopic() ?? null
}

export function findZone(document: Document, id: Id): ZoneView | null {
  return find(document, id)?.asZone() ?? null
}

export function requireSheet(document: Document, id: Id): SheetView {
  return requireValue(find(document, id)?.asSheet())
}

export function requireOwnerSheet(document: Document, elementId: string): SheetView {
  // An element without an owner sheet fails in requireSheet, just like an unknown sheet.
  return requireSheet(document, ownerSheetIdOf(document.internalRepository, elementId))
}

export function requireTopic(document: Document, id: Id): TopicView {
  return requireValue(find(document, id)?.asTopic())
}

/**
 * No list counts as an empty one, but a single id that leads to no topic fails the whole call
 * instead of shortening the answer. The order of the ids is kept.
 */
export function requireTopics(document: Document, ids: readonly string[] | undefined): readonly TopicView[] {
  return ids ? ids.map(id => requireTopic(document, id)) : []
}

export function requireRelationship(document: Document, id: Id): RelationshipView {
  return requireValue(find(document, id)?.asRelationship())
}

export function requireRelationships(
  document: Document,
  ids: readonly string[] | undefined,
): readonly RelationshipView[] {
  return ids ? ids.map(id => requireRelationship(document, id)) : []
}

export function requireRelationshipEnd(document: Document, id: Id): RelationshipEndView {
  return requireValue(find(document, id)?.asRelationshipEnd())
}

export function requireBoundary(document: Document, id: Id): BoundaryView {
  return requireValue(find(document, id)?.asBoundary())
}

/** By the id of the summary topic. */
export function requireSummary(document: Document, topicId: Id): SummaryView {
  // The id of the summary's own record fails here, because document.query answers null for it.
  return requireValue(find(document, topicId)?.asSummary())
}

export function requireZone(document: Document, id: Id): ZoneView {
  return requireValue(find(document, id)?.asZone())
}
