/*
 * Takes sheets, topics, relationships, boundaries, summaries and zones out of a document, with one
 * transaction per call that leads to a next document. Sheets and topics go in two steps: a static
 * `make` answers null where nothing can be removed, and `remove` then works on the document and
 * ids that `make` stored. The other kinds go through plain functions. The id of the parent or
 * sheet to answer is read while the removed element can still be looked up, and its view is then
 * taken from the next document.
 */
import { requireValue } from '../../basics/existence'
import { parentTopicIdOf } from '../repository/indexes'
import {
  removeBoundary,
  removeRelationships,
  removeSheetElements,
  removeSummary,
  removeTopicFromParent,
  removeZone,
} from '../repository/removal'
import { runDocumentTransaction } from '../repository/transaction'
import type { Document } from '../views/document'
import { requireOwnerSheet, requireSheet, requireTopic } from '../views/queries/viewsById'
import type { SheetView } from '../views/sheetView'
import type { TopicView } from '../views/topicView'
import type { TopicSelection } from './selections'
import { editSheetsOf } from './sheetTransaction'

/** Null for the only sheet of a workbook. */
export class SheetRemover {
  private constructor(
    private readonly document: Document,
    private readonly sheetId: string,
  ) {}

  static make(document: Document, sheetId: string): SheetRemover | null {
    // Counts the sheets only; whether one of them has this id is not checked here.
    return document.internalRepository.sheets.length > 1 ? new SheetRemover(document, sheetId) : null
  }

  remove(): Document {
    const repository = runDocumentTransaction(this.document.internalRepository, (draft, context) => {
      // Registered whether or not the sheet has tasks, unlike in `editSheetsOf`, which looks for
      // tasks first.
      context.registerTaskRecalculation()
      removeSheetElements(draft, this.sheetId)
    })
    return this.document.withRepository(repository)
  }
}

/** Null for a topic without a parent. */
export class TopicRemover {
  private constructor(
    private readonly document: Document,
    private readonly topicId: string,
    private readonly parentId: string,
  ) {}

  static make(document: Document, topicId: string): TopicRemover | null {
    const parentId = parentTopicIdOf(document.internalRepository, topicId)
    // The parent is stored with the document that it was read from, so `remove` need not look it
    // up again.
    return parentId === null ? null : new TopicRemover(document, topicId, parentId)
  }

  /** Answers the parent topic. */
  remove(): TopicView {
    const { document, topicId, parentId } = this
    const next = editSheetsOf(document, [topicId], draft => removeTopicFromParent(draft, topicId, parentId), {
      recalculatesTasks: true,
    })
    return requireTopic(next, parentId)
  }
}

/** Removes those of the topics that have a parent; null when none has. */
export class TopicsRemover {
  private constructor(
    private readonly document: Document,
    private readonly topicIds: readonly string[],
  ) {}

  static make(document: Document, topicIds: readonly string[]): TopicsRemover | null {
    // Judged on the document before any removal, so a topic and its own child both stay in the
    // list.
    const removable = topicIds.filter(id => parentTopicIdOf(document.internalRepository, id) !== null)
    return removable.length > 0 ? new TopicsRemover(document, removable) : null
  }

  /** Answers the parents that are still there. */
  remove(): TopicSelection {
    const parentIds = new Set<string>()
    const next = editSheetsOf(
      this.document,
      this.topicIds,
      draft => {
        for (const topicId of this.topicIds) {
          // Null for a topic that went with an earlier one.
          const parentId = parentTopicIdOf(draft, topicId)
          if (parentId === null) continue
          // Suppose b is a child of a, and a is a child of r. The order [a, b] collects only r,
          // because b has gone with a. The order [b, a] collects a and then r, and a is itself
          // removed afterwards.
          parentIds.add(parentId)
          removeTopicFromParent(draft, topicId, parentId)
        }
      },
      { recalculatesTasks: true },
    )
    // At least one parent survives: a removed topic with no removed topic above it leaves its
    // parent in place.
    return requireValue(selectTopics(next, parentIds))
  }
}

export function removeRelationshipOf(document: Document, id: string): SheetView {
  // A list with one id never takes the empty branch, so a sheet comes back.
  return requireValue(removeRelationshipsOf(document, [id]))
}

/** Answers the sheet of the first relationship. */
export function removeRelationshipsOf(document: Document, ids: readonly string[]): SheetView | null {
  const [firstId] = ids
  if (firstId === undefined) return null
  // Read from the old document, since the next one no longer has the relationship that leads to
  // the sheet.
  const sheetId = requireOwnerSheet(document, firstId).id
  // The ids may lie on several sheets; all of them are edited, though only the first one's sheet
  // is answered.
  const next = editSheetsOf(document, ids, draft => removeRelationships(draft, ids))
  return requireSheet(next, sheetId)
}

export function removeBoundaryOf(document: Document, id: string): TopicView {
  const parentId = parentTopicIdOf(document.internalRepository, id)
  return requireTopic(
    editSheetsOf(document, [id], draft => removeBoundary(draft, id)),
    parentId,
  )
}

/** Answers the topics that had the boundaries. */
export function removeBoundariesOf(document: Document, ids: readonly string[]): TopicSelection | null {
  // Must come before the edit, after which the boundaries no longer lead to their topics. Two
  // boundaries of one topic give one parent.
  const parentIds = parentIdsOf(document, ids)
  const next = editSheetsOf(document, ids, draft => {
    for (const id of ids) removeBoundary(draft, id)
  })
  return selectTopics(next, parentIds)
}

export function removeSummaryOf(document: Document, topicId: string): TopicView {
  const parentId = parentTopicIdOf(document.internalRepository, topicId)
  // Here `topicId` is the summary's own topic, and the answer is the parent of that topic.
  return requireTopic(removeSummariesFrom(document, [topicId]), parentId)
}

/** Answers the topics that had the summaries. */
export function removeSummariesOf(document: Document, topicIds: readonly string[]): TopicSelection | null {
  const parentIds = parentIdsOf(document, topicIds)
  return selectTopics(removeSummariesFrom(document, topicIds), parentIds)
}

/**
 * Shared by the single and the plural form. Unlike the removal of boundaries, relationships and
 * zones, it asks for task recalculation.
 */
function removeSummariesFrom(document: Document, topicIds: readonly string[]): Document {
  return editSheetsOf(
    document,
    topicIds,
    draft => {
      for (const id of topicIds) removeSummary(draft, id)
    },
    { recalculatesTasks: true },
  )
}

export function removeZoneOf(document: Document, id: string): SheetView {
  return requireValue(removeZonesOf(document, [id]))
}

/** Answers the sheet of the first zone. */
export function removeZonesOf(document: Document, ids: readonly string[]): SheetView | null {
  const [firstId] = ids
  if (firstId === undefined) return null
  const sheetId = requireOwnerSheet(document, firstId).id
  const next = editSheetsOf(document, ids, draft => {
    for (const id of ids) removeZone(draft, id)
  })
  return requireSheet(next, sheetId)
}

function parentIdsOf(document: Document, ids: readonly string[]): ReadonlySet<string> {
  // An id without a parent yields an empty list, which `flatMap` drops: parents p, null, p become
  // the set {p}.
  return new Set(ids.flatMap(id => parentTopicIdOf(document.internalRepository, id) ?? []))
}

function selectTopics(document: Document, ids: ReadonlySet<string>): TopicSelection | null {
  // A set keeps insertion order, so the topics are asked for in the order in which their ids were
  // collected.
  return document.queryList(Array.from(ids, id => ({ id }))).asTopics()
}
