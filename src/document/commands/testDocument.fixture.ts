/*
 * Builds small documents for tests from nested calls: `topic` makes the tree, `sheet` wraps its
 * root, and `documentOf` builds the document. Boundaries, summaries, relationships and zones come
 * as builders that a test attaches itself, and `sheetOf` and `selectors` help to look things up
 * afterwards.
 */
import type { Document } from '../views/document'
import type { SheetView } from '../views/sheetView'
import { BoundaryBuilder } from './builders/boundaryBuilder'
import { RelationshipBuilder } from './builders/relationshipBuilder'
import { SheetBuilder } from './builders/sheetBuilder'
import { SummaryBuilder, TopicBuilder } from './builders/topicBuilder'
import { ZoneBuilder } from './builders/zoneBuilder'
import { DocumentBuilder } from './documentBuilder'

// Small documents for tests. Every element goes by a readable id.

export function topic(id: string, ...children: TopicBuilder[]): TopicBuilder {
  // The title equals the id, so an expected list of titles reads like a list of ids.
  return new TopicBuilder({ id, title: id }).children(children)
}

export function boundary(id: string, rangeStart: number, rangeEnd: number): BoundaryBuilder {
  return new BoundaryBuilder({ id, rangeStart, rangeEnd })
}

export function parentBoundary(id: string): BoundaryBuilder {
  // Has no start or end, in contrast to `boundary`, which covers a range.
  return new BoundaryBuilder({ id, rangeType: 'parent' })
}

/** The summary's own record goes by "record of" and the id of its topic. */
export function summary(summaryTopic: TopicBuilder, rangeStart: number, rangeEnd: number): SummaryBuilder {
  return new SummaryBuilder({ id: `record of ${summaryTopic.id}`, topic: summaryTopic.patch, rangeStart, rangeEnd })
}

export function relationship(id: string, source: string, target: string): RelationshipBuilder {
  // The ends are given by id alone; nothing here checks that such elements exist.
  return new RelationshipBuilder({ id, source: { id: source }, target: { id: target } })
}

export function zone(id: string, ...items: string[]): ZoneBuilder {
  return new ZoneBuilder({ id }).items(items.map(item => ({ id: item })))
}

export function sheet(id: string, rootTopic: TopicBuilder): SheetBuilder {
  return new SheetBuilder({ id, rootTopic: rootTopic.patch })
}

export function documentOf(...sheets: SheetBuilder[]): Document {
  return new DocumentBuilder().sheets(sheets).build()
}

/**
 * The default id suits documents whose one sheet is called 'sheet'. A missing sheet throws, so a
 * test stops here with the id in the message.
 */
export function sheetOf(document: Document, id = 'sheet'): SheetView {
  const found = document.query({ id })?.asSheet()
  if (!found) throw new Error(`No sheet ${id}`)
  return found
}

/**
 * For example, 'a' and 'b' become [{ id: 'a' }, { id: 'b' }].
 */
export function selectors(...ids: string[]): { id: string }[] {
  return ids.map(id => ({ id }))
}
