import { expect, test } from 'vitest'
import * as Y from 'yjs'
import {
  fillMainDocument,
  type SharedList,
  type SharedMap,
  sharedContentOf,
} from '../../src/collaboration/binding/sharedJson'
import { bringsDeepValue } from './deepValues'

const nested = (levels: number) => Array.from({ length: levels }).reduce<object>(inner => ({ inner }), {})

test.each([
  [2, false],
  [1000, true],
])('a value of %i levels in an update is too deep: %s', (levels, isTooDeep) => {
  const document = new Y.Doc()
  document.getMap('metadata').set('key', nested(levels))
  expect(bringsDeepValue(Y.encodeStateAsUpdate(document), new Y.Doc())).toBe(isTooDeep)
})

test.each([
  [300, false],
  [600, true],
])('shared values of twice %i levels, one in the other, are too deep: %s', (levels, isTooDeep) => {
  const document = new Y.Doc()
  const updates: Uint8Array[] = []
  document.on('update', update => updates.push(update))
  let innermost = document.getArray('content') as SharedList
  for (let step = 0; step < 2; step++) {
    // The one that goes on stands beside others, and names none that holds it.
    document.transact(() => {
      for (let level = 0; level < levels; level++) {
        innermost.insert(0, ['a', 'b'])
        innermost.insert(2, [new Y.Array()])
        innermost = innermost.get(2) as SharedList
      }
    })
  }
  const server = new Y.Doc()
  expect(bringsDeepValue(Y.mergeUpdates(updates), server)).toBe(isTooDeep)
  const findings = updates.map(update => {
    const finding = bringsDeepValue(update, server)
    Y.applyUpdate(server, update)
    return finding
  })
  expect(findings).toEqual([false, isTooDeep])
})

test('a large map that was deep from the beginning is edited at any depth, and an edit is far cheaper than a copy', () => {
  const server = new Y.Doc()
  fillMainDocument(server, { content: [nested(1500), ...Array.from({ length: 3000 }, () => nested(3))], metadata: {} })
  const document = new Y.Doc()
  const start = performance.now()
  Y.applyUpdate(document, Y.encodeStateAsUpdate(server))
  const copying = performance.now() - start

  let checking = 0
  const findings: boolean[] = []
  document.on('update', update => {
    const start = performance.now()
    findings.push(bringsDeepValue(update, server))
    checking += performance.now() - start
    Y.applyUpdate(server, update)
  })
  let innermost = sharedContentOf(document).get(0) as SharedMap
  while (innermost.size > 0) innermost = innermost.get('inner') as SharedMap
  for (let edit = 0; edit < 1100; edit++) innermost = innermost.set('inner', new Y.Map()) as SharedMap
  expect(findings.indexOf(true)).toBe(1000)
  expect(checking).toBeLessThan(20 * copying)
})
