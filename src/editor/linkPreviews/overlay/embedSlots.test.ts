/*
 * Checks who gets, keeps and loses one of the few slots for running embeds. Each test makes its
 * own slots, so no state passes between them. Where no capacity is set, one page runs at a time.
 */
import { expect, test } from 'vitest'
import { embedCapacityForMemory, makeEmbedSlots } from './embedSlots'

test('the memory of the device allows one to three pages', () => {
  const gibibytes = [-1, 4.9, 5, 6.9, 7, 64]
  // Both thresholds are inclusive: 5 already gives two pages and 7 three.
  expect(gibibytes.map(size => embedCapacityForMemory(size * 2 ** 30))).toEqual([1, 1, 2, 2, 3, 3])
  expect(embedCapacityForMemory(null)).toBe(1)
})

test('a chosen page takes the slot of the oldest inactive one, which then waits to be chosen too', () => {
  const slots = makeEmbedSlots()
  slots.setCapacity(2)
  expect(slots.autoLoad(['a', 'b', 'c'])).toEqual(['a', 'b'])
  slots.activate('a')
  expect([slots.userLoad('a'), slots.userLoad('c')]).toEqual([null, 'b'])
  slots.releaseAll()
  // Releasing frees both slots but keeps b deferred since its eviction, so only c loads.
  expect(slots.autoLoad(['b', 'c'])).toEqual(['c'])
  // As while their topics are folded.
  slots.retain(new Set())
  expect(slots.autoLoad(['b', 'c'])).toEqual(['c'])
})

test('a page that is deferred leaves its slot to the next one', () => {
  const slots = makeEmbedSlots()
  slots.autoLoad(['a'])
  slots.defer('a')
  expect(slots.autoLoad(['a', 'b'])).toEqual(['b'])
})

test.each([
  ['before', ['b'], []],
  ['after', [], ['b']],
])('a page that was used stays, and one that nobody has used gives way, also if it came %s', (_, earlier, later) => {
  const slots = makeEmbedSlots()
  slots.setCapacity(2)
  slots.autoLoad(earlier)
  slots.userLoad('a')
  slots.activate('a')
  // As by any press in the map.
  slots.activate(null)
  slots.autoLoad(later)
  // Activating null leaves a inactive but still marked as used, so b goes first whichever of them
  // is older.
  expect([slots.userLoad('c'), slots.isLive('a')]).toEqual(['b', true])
})

test('of two pages that were used, the one that was used last stays', () => {
  const slots = makeEmbedSlots()
  slots.setCapacity(2)
  slots.autoLoad(['a', 'b'])
  // This leaves a used last, so b goes although a has been live longer.
  for (const key of ['b', 'a', null]) slots.activate(key)
  expect(slots.userLoad('c')).toBe('b')
})

test('the active page gives way where there is no other', () => {
  const slots = makeEmbedSlots()
  slots.userLoad('a')
  slots.activate('a')
  // With one slot and its page active, eviction falls back to the oldest live key.
  expect(slots.userLoad('b')).toBe('a')
})
