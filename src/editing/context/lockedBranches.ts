import { rememberingLast } from '../../basics/remembering'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { ancestorTopicFiguresOf } from '../../layout/queries/topicFigures'
import type { ExecutorOptions } from './executor'
import { hasTopicsLocked, type LockedObject } from './lockedObjects'

// A branch that holds a locked topic can't be deleted, moved, duplicated, folded, copied or cut.

/** Whether any of the topics is locked, or has a locked one in its branch. */
export function hasBranchesLocked(topicIds: readonly string[], options: ExecutorOptions): boolean {
  const { sheetFigure, lockedObjects } = options
  if (!lockedObjects?.length) return false
  return (
    hasTopicsLocked(topicIds, lockedObjects) ||
    (!!sheetFigure && touchesLockedTopicKeys(topicIds, lastAffectedKeys(sheetFigure, lockedObjects)))
  )
}

export function touchesLockedTopicKeys(
  topicIds: readonly string[],
  affectedKeys: ReadonlySet<string> | null | undefined,
): boolean {
  return !!affectedKeys?.size && topicIds.some(id => affectedKeys.has(keyOf(id)))
}

/** The keys of the ancestors of all locked topics. */
export function affectedModelKeysForLockedObjects(
  sheetFigure: SheetFigure,
  lockedObjects: readonly LockedObject[] | undefined,
): ReadonlySet<string> {
  const keys = new Set<string>()
  for (const lock of lockedObjects ?? []) {
    if (lock.kind !== 'topic') continue
    if (lock.parentTopicId) keys.add(keyOf(lock.parentTopicId))
    for (const { topicId } of ancestorTopicFiguresOf(lock.parentTopicId ?? lock.id, sheetFigure.topicFigureByTopicId)) {
      if (keys.has(keyOf(topicId))) break
      keys.add(keyOf(topicId))
    }
  }
  return keys
}

// Every command is asked after every change whether it applies: they share one answer.
const lastAffectedKeys = rememberingLast(affectedModelKeysForLockedObjects)

function keyOf(topicId: string): string {
  return `topic:${topicId}`
}
