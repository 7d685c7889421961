import { resolveSelector } from '../access'
import type { InsertPosition, Repository } from '../elements'

/** Where the position lies in the list; its end without a position, and -1 for one that is invalid. */
export function insertIndexFor(
  repo: Repository,
  list: readonly string[],
  position: InsertPosition | null | undefined,
): number {
  if (position?.at !== undefined) return position.at < 0 ? -1 : Math.min(position.at, list.length)
  const neighbor = position?.after ?? position?.before
  if (neighbor === undefined) return list.length
  const id = resolveSelector(repo, neighbor)
  const index = id === null ? -1 : list.indexOf(id)
  return index !== -1 && position?.after !== undefined ? index + 1 : index
}

/** The list with the ids inserted, at its end where the position is invalid. Ids that it had already move there. */
export function insertAtPosition(
  repo: Repository,
  list: readonly string[],
  ids: readonly string[],
  position: InsertPosition | null | undefined,
): string[] {
  const index = insertIndexFor(repo, list, position)
  return insertAtIndex(list, ids, index === -1 ? list.length : index)
}

export function insertAtIndex(list: readonly string[], ids: readonly string[], index: number): string[] {
  const inserted = new Set(ids)
  const rest = (id: string) => !inserted.has(id)
  return [...list.slice(0, index).filter(rest), ...inserted, ...list.slice(index).filter(rest)]
}

/** For lists that hold each id once. */
export function without(list: readonly string[] = [], id: string): readonly string[] {
  const index = list.indexOf(id)
  if (index === -1) return list
  // Faster than a filter by far, which counts when many topics leave a long list one by one.
  const others = [...list]
  others.splice(index, 1)
  return others
}
