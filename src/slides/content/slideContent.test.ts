/*
 * Checks how `buildSlideContent` places the topics of one small outline: their level, branch
 * index, header topic, siblings and summary cover. The first test reads the shared provider as it
 * is; the second hides the attributes of one topic to see where it still turns up.
 */
import { expect, it } from 'vitest'
import { providerOf } from './outlineProvider'
import { buildSlideContent } from './slideContent'

/**
 * The root has subtopics at 0 to 2 only, so the second summary ends past them. Summary topics have
 * the root as parent but are not among its subtopics.
 */
const provider = providerOf(
  {
    id: 'root',
    children: [{ id: 'a' }, { id: 'b', children: [{ id: 'b1', children: [{ id: 'b11' }] }] }, { id: 'c' }],
    summaries: [
      { topicId: 'sum', startIndex: 0, endIndex: 1 },
      { topicId: 'overlong', startIndex: 2, endIndex: 5 },
    ],
    summaryTopics: [{ id: 'sum', children: [{ id: 'sum1' }] }, { id: 'overlong' }],
  },
  [{ id: 'float', children: [{ id: 'float1' }] }],
)
const idsOf = (topics: readonly { id: string }[] = []) => topics.map(topic => topic.id).join(' ')

// `sum` takes index 1 from `b`, the last topic it covers. `overlong` gets none, since nothing
// stands at index 5, yet its cover still holds `c`.
it.each([
  ['root', 'centralTopic', undefined, undefined, 'root float', ''],
  ['b', 'mainTopic', 1, undefined, 'a b c', ''],
  ['b11', 'subtopic', 1, 'b', 'b11', ''],
  ['sum', 'summaryTopic', 1, undefined, '', 'a b'],
  ['sum1', 'subtopic', 1, 'sum', 'sum1', ''],
  ['overlong', 'summaryTopic', undefined, undefined, '', 'c'],
  ['float', 'floatingTopic', 0, undefined, 'root float', ''],
  ['float1', 'mainTopic', undefined, undefined, 'float1', ''],
])('places %s in its map', (id, ...expected) => {
  const content = buildSlideContent(id, provider, 'one-by-one')
  const { topicLevel, mainBranchIndex, headerTopic, siblingTopics, summarySubtopics } = content ?? {}
  expect([topicLevel, mainBranchIndex, headerTopic?.id, idsOf(siblingTopics), idsOf(summarySubtopics)]).toEqual(
    expected,
  )
})

it('keeps a topic without attributes among the subtopics, but gives it neither content nor a place among siblings', () => {
  const getTopicAttributes = (id: string) => (id === 'a' ? null : provider.getTopicAttributes(id))
  const contentOf = (id: string) => buildSlideContent(id, { ...provider, getTopicAttributes }, 'one-by-one')
  expect(contentOf('a')).toBeNull()
  expect(contentOf('root')?.subtopics[0]).toEqual({ id: 'a', title: '' })
  expect(idsOf(contentOf('b')?.siblingTopics)).toBe('b c')
})
