/*
 * Checks which locks count for which question, against one shared list of locks. The first test
 * asks by id; the second goes through a table of pointer targets and asks twice for each row, once
 * for locked and once for unselectable.
 */
import { expect, test } from 'vitest'
import type { PointerTarget } from './editContext'
import {
  isPointerTargetLocked,
  isPointerTargetUnselectable,
  isTopicLocked,
  isTopicUnselectable,
  isZoneContentLocked,
  isZoneLocked,
  type LockedObject,
} from './lockedObjects'

const locks: readonly LockedObject[] = [
  { kind: 'topic', id: 'a' },
  { kind: 'topic', id: 'b', unselectable: true },
  { kind: 'zone', id: 'zone' },
  { kind: 'matrix-head', matrixTopicId: 'matrix', secondaryHeadId: 'head' },
  { kind: 'legend', unselectable: true },
]

test('a lock counts for a question only with the flags that the question asks for', () => {
  expect([isTopicLocked('a', locks), isTopicUnselectable('a', locks)]).toEqual([true, false])
  expect([isTopicLocked('b', locks), isTopicUnselectable('b', locks)]).toEqual([true, true])
  expect([isZoneLocked('zone', locks), isZoneContentLocked('zone', locks)]).toEqual([true, false])
  // The id 'zone' is locked, but as a zone, so asking for a topic of that id finds nothing.
  expect([isTopicLocked('zone', locks), isTopicLocked('a', null)]).toEqual([false, false])
})

// The play button belongs to the locked topic 'b' and still counts as free, and a locked head
// leaves the other head of its matrix free.
test.each<[target: PointerTarget, isLocked: boolean, isUnselectable: boolean]>([
  [{ kind: 'topic', id: 'b' }, true, true],
  [{ kind: 'marker', id: 'star', topicId: 'a' }, true, false],
  [{ kind: 'web-video-play-button', topicId: 'b' }, false, false],
  [{ kind: 'zone-fold-button', id: 'zone' }, true, false],
  [{ kind: 'matrix-head', matrixTopicId: 'matrix', secondaryHeadId: 'head' }, true, false],
  [{ kind: 'matrix-head', matrixTopicId: 'matrix', secondaryHeadId: 'other' }, false, false],
  [{ kind: 'legend-item', markerId: 'star' }, true, true],
  [{ kind: 'legend' }, false, false],
])('%o', (target, isLocked, isUnselectable) => {
  expect(isPointerTargetLocked(target, locks)).toBe(isLocked)
  expect(isPointerTargetUnselectable(target, locks)).toBe(isUnselectable)
})
