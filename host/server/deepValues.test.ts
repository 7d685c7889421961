import { OutgoingMessage } from '@hocuspocus/server'
import { expect, test } from 'vitest'
import * as Y from 'yjs'
import { insertIntoSharedList, type SharedList } from '../../src/collaboration/binding/sharedJson'
import { bringsDeepValue } from './deepValues'

const nested = (levels: number) => Array.from({ length: levels }).reduce<object>(inner => ({ inner }), {})
const messageOf = (update: Uint8Array) =>
  new OutgoingMessage('doc.id').createSyncMessage().writeUpdate(update).toUint8Array()

test.each([
  [2, false],
  [1000, true],
])('a value of %i levels in a message is too deep: %s', (levels, isTooDeep) => {
  const document = new Y.Doc()
  document.getMap('metadata').set('key', nested(levels))
  expect(bringsDeepValue(messageOf(Y.encodeStateAsUpdate(document)), new Y.Doc())).toBe(isTooDeep)
})

test.each([
  [300, false],
  [600, true],
])(
  'shared values of %i levels, one in the other, are too deep: %s, in whatever order they come',
  (levels, isTooDeep) => {
    const document = new Y.Doc()
    const updates: Uint8Array[] = []
    document.on('update', update => updates.unshift(update))
    const outer = document.getArray('content')
    document.transact(() => insertIntoSharedList(outer, 0, nested(levels)))
    let innermost = outer.get(0) as Y.Map<unknown>
    while (innermost.size > 0) innermost = innermost.get('inner') as Y.Map<unknown>
    document.transact(() => insertIntoSharedList(innermost.set('more', new Y.Array()) as SharedList, 0, nested(levels)))

    const server = new Y.Doc()
    const findings = updates.map(update => {
      const finding = bringsDeepValue(messageOf(update), server)
      Y.applyUpdate(server, update)
      return finding
    })
    expect(findings).toEqual([false, isTooDeep])
  },
)

test('values that are nested one by one are too deep in the end, and a large map is looked through only now and then', () => {
  const server = new Y.Doc()
  const document = new Y.Doc()
  const durations: number[] = []
  const findings: boolean[] = []
  document.on('update', update => {
    const start = performance.now()
    findings.push(bringsDeepValue(messageOf(update), server))
    durations.push(performance.now() - start)
    Y.applyUpdate(server, update)
  })
  const topics = document.getArray('content')
  document.transact(() =>
    insertIntoSharedList(
      topics,
      0,
      Array.from({ length: 3000 }, () => nested(3)),
    ),
  )
  let innermost = topics.get(0) as SharedList
  for (let level = 0; level < 1001; level++) {
    innermost.insert(0, [new Y.Array()])
    innermost = innermost.get(0) as SharedList
  }
  expect(findings.indexOf(true)).toBeGreaterThan(990)
  const [first = 0, ...next] = durations.slice(0, 500)
  expect(next.reduce((sum, duration) => sum + duration, 0)).toBeLessThan(20 * first)
})
