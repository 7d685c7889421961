import type { TaskDependenciesIndex, TaskIndex } from '../schedule/taskIndex'
import type { TopicType } from '../vocabulary/topicType'
import { type RepositoryDraft, writableEntryOf } from './draft'
import type { ElementEntry, Repository, SheetTaskIndexes } from './elements'

// What is derived about elements. Getters answer null (or no ids) for elements that don't exist, and setters do nothing.

/** The topic above a topic, boundary or summary; for a summary topic the topic that owns the summary. */
export function parentTopicIdOf(repo: Repository, id: string): string | null {
  return repo.elements.get(id)?.parentTopicId ?? null
}

export function topicTypeOf(repo: Repository, topicId: string): TopicType | null {
  return repo.elements.get(topicId)?.topicType ?? null
}

/** The summary that a summary topic stands for. */
export function ownerSummaryIdOf(repo: Repository, topicId: string): string | null {
  return repo.elements.get(topicId)?.ownerSummaryId ?? null
}

/** The relationships that end at the element. */
export function incomingRelationshipIdsOf(repo: Repository, id: string): readonly string[] {
  return repo.elements.get(id)?.incomingRelationshipIds ?? []
}

/** The relationships that start at the element. */
export function outgoingRelationshipIdsOf(repo: Repository, id: string): readonly string[] {
  return repo.elements.get(id)?.outgoingRelationshipIds ?? []
}

/** Zero-based; counts the siblings with the same numbering pattern. */
export function numberingIndexOf(repo: Repository, topicId: string): number | null {
  return repo.elements.get(topicId)?.numberingIndex ?? null
}

/** The zone that lists the element among its items. */
export function zoneIdOf(repo: Repository, itemId: string): string | null {
  return repo.elements.get(itemId)?.zoneId ?? null
}

export function taskIndexOf(repo: Repository, topicId: string): TaskIndex | null {
  return taskIndexesOf(repo, topicId)?.tasks.get(topicId) ?? null
}

export function taskDependenciesIndexOf(repo: Repository, topicId: string): TaskDependenciesIndex | null {
  return taskIndexesOf(repo, topicId)?.dependencies.get(topicId) ?? null
}

type SettableIndex = 'parentTopicId' | 'topicType' | 'ownerSummaryId' | 'numberingIndex' | 'zoneId'

/** Writes one index entry of an element, inside a transaction; null clears it. */
export function setIndex<Key extends SettableIndex>(
  draft: RepositoryDraft,
  id: string,
  key: Key,
  value: ElementEntry[Key],
): void {
  const present = draft.elements.get(id)
  if (present === undefined || present[key] === value) return
  const entry: { [Name in Key]: ElementEntry[Name] } | null = writableEntryOf(draft, id)
  if (entry !== null) entry[key] = value
}

type RelationshipSide = 'incomingRelationshipIds' | 'outgoingRelationshipIds'

export function addRelationshipId(
  draft: RepositoryDraft,
  endId: string,
  side: RelationshipSide,
  relationshipId: string,
): void {
  const entry = writableEntryOf(draft, endId)
  if (entry === null) return
  let list = draft.ownLists.get(entry[side])
  if (list === undefined) {
    list = [...entry[side]]
    draft.ownLists.set(list, list)
    entry[side] = list
  }
  list.push(relationshipId)
}

export function removeRelationshipIds(
  draft: RepositoryDraft,
  endId: string,
  side: RelationshipSide,
  relationshipIds: ReadonlySet<string>,
): void {
  const entry = writableEntryOf(draft, endId)
  if (entry !== null) entry[side] = entry[side].filter(id => !relationshipIds.has(id))
}

/** Brings the index in step with a zone whose items change from the old list to the new one. */
export function updateZoneItems(
  draft: RepositoryDraft,
  zoneId: string,
  oldItems: readonly string[],
  newItems: readonly string[],
): void {
  const before = new Set(oldItems)
  const after = new Set(newItems)
  for (const id of before) if (!after.has(id)) setIndex(draft, id, 'zoneId', null)
  for (const id of after) if (!before.has(id)) setIndex(draft, id, 'zoneId', zoneId)
}

/** Frees the items that still belong to the zone. */
export function releaseZoneItems(draft: RepositoryDraft, zoneId: string, items: readonly string[]): void {
  for (const id of items) if (zoneIdOf(draft, id) === zoneId) setIndex(draft, id, 'zoneId', null)
}

/** Replaces the derived task data of a whole sheet; null leaves none. */
export function setSheetTaskIndexes(draft: RepositoryDraft, sheetId: string, indexes: SheetTaskIndexes | null): void {
  if (indexes === null) draft.taskIndexes.delete(sheetId)
  else draft.taskIndexes.set(sheetId, indexes)
}

function taskIndexesOf(repo: Repository, topicId: string): SheetTaskIndexes | null {
  const sheetId = repo.elements.get(topicId)?.sheetId
  return sheetId === undefined ? null : (repo.taskIndexes.get(sheetId) ?? null)
}
