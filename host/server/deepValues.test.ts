/*
 * Checks on which side of 2500 levels an update falls, as bringsDeepValue counts them against the
 * document that would receive it. The updates come whole, in a row where each builds on the one
 * before, and as edits below what the server wrote itself, which doesn't count. The last test also
 * compares the time of the checks with that of copying the document.
 */
import { expect, test } from 'vitest'
import * as Y from 'yjs'
import {
  fillMainDocument,
  type SharedList,
  type SharedMap,
  sharedContentOf,
} from '../../src/collaboration/binding/sharedJson'
import { bringsDeepValue } from './deepValues'

/**
 * The innermost empty object is a level too: nested(2) is { inner: { inner: {} } }, three levels.
 */
const nested = (levels: number) => Array.from({ length: levels }).reduce<object>(inner => ({ inner }), {})

// Shared and plain levels add up: 2400 lists and 91 plain levels stay just below 2500, while 2450
// lists go beyond it.
test.each([
  [0, 2500, true],
  [2400, 90, false],
  [2450, 90, true],
])('in %i shared lists, one in the other, a plain value of %i levels is too deep: %s', (lists, levels, isTooDeep) => {
  const document = new Y.Doc()
  let innermost = sharedContentOf(document)
  for (let list = 0; list < lists; list++) {
    innermost.push([new Y.Array()])
    innermost = innermost.get(0) as SharedList
  }
  innermost.push([nested(levels)])
  expect(bringsDeepValue(Y.encodeStateAsUpdate(document), new Y.Doc())).toBe(isTooDeep)
})

// Eight times 312 is 2496, eight times 313 is 2504. Seven times 313 is only 2191, so just the
// eighth update is refused, the one at index 7.
test.each([
  [312, false],
  [313, true],
])('lists that eight updates nest by %i levels each are too deep: %s', (levels, isTooDeep) => {
  const server = new Y.Doc()
  fillMainDocument(server, { content: ['a', 'b'], metadata: {} })
  const document = new Y.Doc()
  Y.applyUpdate(document, Y.encodeStateAsUpdate(server))
  const updates: Uint8Array[] = []
  document.on('update', update => updates.push(update))
  let innermost = sharedContentOf(document)
  for (let step = 0; step < 8; step++) {
    document.transact(() => {
      for (let level = 0; level < levels; level++) {
        // It stands beside others, and names none that holds it.
        innermost.push([new Y.Array()])
        innermost = innermost.get(2) as SharedList
        innermost.push(['a', 'b'])
      }
    })
  }
  // Here the holders are found in the update itself, so this must run before the server's document
  // takes any of the updates in.
  expect(bringsDeepValue(Y.mergeUpdates(updates), server)).toBe(isTooDeep)
  const findings = updates.map(update => {
    const finding = bringsDeepValue(update, server)
    // The next update hangs below this one, and its holders are then looked up in the server's
    // document.
    Y.applyUpdate(server, update)
    return finding
  })
  expect(findings.indexOf(true)).toBe(isTooDeep ? 7 : -1)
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
  // Walks the 1500 levels down to the empty map at the bottom.
  while (innermost.size > 0) innermost = innermost.get('inner') as SharedMap
  const deepen = () => {
    innermost = innermost.set('inner', new Y.Map()) as SharedMap
  }
  document.transact(() => Array.from({ length: 1500 }).forEach(deepen))
  for (let edit = 0; edit < 1100; edit++) deepen()
  // Finding 0 is the transaction with 1500 levels, and each later edit adds one. The map of edit
  // 1000 stands at level 2500 and counts as one more itself, which makes 2501. The server's own
  // 1500 levels are left out.
  expect(findings.indexOf(true)).toBe(1000)
  // 1101 checks in less than the time of twenty copies: on average, one takes less than a fiftieth
  // of a copy.
  expect(checking).toBeLessThan(20 * copying)
})
