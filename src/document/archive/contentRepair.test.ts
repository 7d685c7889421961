/*
 * Feeds damaged sheets to repairContent and compares the outcome with the sheets expected. Fresh
 * ids come from a counter, so the expectations also fix the order in which elements claim their
 * ids: the root topic and what hangs on it, then zones, then relationships. Every outcome passes
 * through the content reader before it is compared, and an exception there fails the test.
 */
import { expect, test } from 'vitest'
import { deserializeDocumentContent } from '../content/reading/contentReader'
import { repairContent } from './contentRepair'

const repaired = (content: unknown) => {
  let count = 0
  const sheets = repairContent(content, () => `new${++count}`)
  // Whatever comes out can be read.
  deserializeDocumentContent(sheets, {})
  return sheets
}

const attached = (...children: object[]) => ({ children: { attached: children } })
const line = (id: string, end1Id: unknown, end2Id: unknown) => ({ id, end1Id, end2Id })

// In the first case the second 'a' becomes new1, the 7, which is no text, new2, and the
// relationship, whose own id is taken too, new3, while its end 'a' still leads to the first.
test.each<[string, object, object]>([
  [
    'the first element with an id keeps it, and relationships lead to it',
    { rootTopic: { id: 'r', ...attached({ id: 'a' }, { id: 'a' }, { id: 7 }) }, relationships: [line('a', 'a', 'r')] },
    {
      rootTopic: { id: 'r', ...attached({ id: 'a' }, { id: 'new1' }, { id: 'new2' }) },
      relationships: [line('new3', 'a', 'r')],
    },
  ],
  [
    'zones count like all others, and relationships may end at them',
    {
      rootTopic: { id: 'r' },
      zones: [{ id: 'r' }, { id: 'z' }],
      relationships: [line('z', 'z', 'r'), line('l', 'r', 's')],
    },
    { rootTopic: { id: 'r' }, zones: [{ id: 'new1' }, { id: 'z' }], relationships: [line('new2', 'z', 'r')] },
  ],
  [
    'each summary gets a topic of its own, the one that stands beside it',
    {
      rootTopic: {
        id: 'r',
        children: { attached: [{ id: 't' }], summary: [{ id: 't' }, { id: 'u' }] },
        summaries: [
          { id: '1', topicId: 't' },
          { id: '2', topicId: 't' },
          { id: '3', topicId: 'u' },
          { id: '4', topicId: 'gone' },
          { id: '5' },
        ],
      },
    },
    {
      rootTopic: {
        id: 'r',
        children: { attached: [{ id: 't' }], summary: [{ id: 'new1' }, { id: 'u' }] },
        summaries: [
          { id: '1', topicId: 'new1' },
          { id: '3', topicId: 'u' },
        ],
      },
    },
  ],
  [
    'a legend without markers says so with an object',
    { rootTopic: { id: 'r' }, legend: { visibility: 'visible', markers: [] } },
    { rootTopic: { id: 'r' }, legend: { visibility: 'visible', markers: {} } },
  ],
])('%s', (_, sheet, expected) => {
  // The sheet claims 's' as its id, yet no relationship may end at a sheet, which is why the zones
  // case loses its second line.
  expect(repaired([{ id: 's', ...sheet }])).toEqual([{ id: 's', ...expected }])
})

test('sheets without a root topic go, and with the last one all hope', () => {
  // The sheet that is dropped has claimed 's' by then, so the one that stays gets new1.
  expect(repaired([{ id: 's' }, { id: 's', rootTopic: { id: 'r' } }])).toEqual([{ id: 'new1', rootTopic: { id: 'r' } }])
  expect(() => repaired([{ id: 's', rootTopic: null }])).toThrow('data exception.')
})

test('tens of thousands of elements with the same id are no trouble', () => {
  const same = Array.from({ length: 30_000 }, () => ({ id: 'x', topicId: 'x', end1Id: 'x', end2Id: 'x' }))
  const branch = { id: 'a', ...attached(...same) }
  const rootTopic = { id: 'r', children: { attached: [branch], summary: same }, summaries: same }
  const [sheet] = repaired([{ id: 's', rootTopic, relationships: same }])
  // None is dropped: both ends 'x' lead to the first element with that id, and relationships may
  // share ends, whereas summaries may not share a topic.
  expect(sheet?.relationships).toHaveLength(same.length)
})
