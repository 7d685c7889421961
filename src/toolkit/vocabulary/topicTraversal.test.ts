/*
 * Checks the depth-limited walk over a small tree, and the comparison of revisions, including
 * absent ones. Each found topic is written as its id and depth, so one string shows both order and
 * level.
 */
import { expect, test } from 'vitest'
import { isSameDocumentRevision, topicsWithDepthUpTo } from './topicTraversal'

interface Topic {
  readonly id: string
  readonly children: readonly Topic[]
}
const topicOf = (id: string, ...children: Topic[]): Topic => ({ id, children })

test('topics down to a depth, each before its subtree', () => {
  const topics = [topicOf('a', topicOf('b', topicOf('c')), topicOf('d')), topicOf('e')]
  const found = (maximum: number, level?: number) =>
    [...topicsWithDepthUpTo(topics, maximum, level)].map(({ topic, depthLevel }) => topic.id + depthLevel).join(' ')
  expect(found(1)).toBe('a0 b1 d1 e0')
  // Level 0 puts the given topics at depth 1, so c would be at 3 and is cut off.
  expect(found(2, 0)).toBe('a1 b2 d2 e1')
  // The first depth, 0, already exceeds -1.
  expect(found(-1)).toBe('')
})

test('revisions', () => {
  expect(isSameDocumentRevision({ id: 'a', revisionId: '1' }, { id: 'a', revisionId: '1' })).toBe(true)
  expect(isSameDocumentRevision({ id: 'a', revisionId: '1' }, { id: 'a', revisionId: '2' })).toBe(false)
  expect(isSameDocumentRevision(null, undefined)).toBe(true)
  expect(isSameDocumentRevision(null, { id: 'a', revisionId: '1' })).toBe(false)
})
