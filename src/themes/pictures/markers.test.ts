/*
 * Checks the marker lookup, the rule that markers of one group exclude each other, and the picker
 * list with its translated names. It runs against the real marker table, which the module turns
 * into its maps on import.
 */
import { expect, test } from 'vitest'
import { getMarkerById, getMarkerGroupOrderList, isSameMarkerGroup } from './markers'

// Sharing needs two different ids in one known group: two unknown ids both lack a group, yet must
// not match.
test.each([
  ['flag-red', 'flag-blue', true],
  ['symbol_forward', 'c_simbol-plus', true],
  ['c_symbol_heart', 'symbol-heart', true],
  ['star-red', 'half-star-red', false],
  ['flag-red', 'flag-red', false],
  ['flag-red', 'my-own-marker', false],
  ['my-own-marker', 'my-other-marker', false],
])('%s and %s share a place on a topic: %s', (a, b, isSame) => {
  expect(isSameMarkerGroup(a, b)).toBe(isSame)
  expect(isSameMarkerGroup(b, a)).toBe(isSame)
})

test('a marker that is no longer offered is found, but not listed', () => {
  expect(getMarkerById('other-yes')).toMatchObject({ groupId: 'other', hidden: true, name: 'Yes' })
  const listed = getMarkerGroupOrderList('en-US').flatMap(({ markers }) => markers.map(({ markerId }) => markerId))
  expect(listed).toContain('other-clock')
  expect(listed).not.toContain('other-yes')
  // The lookup is a Map, so names that plain objects inherit find nothing.
  expect(getMarkerById('toString')).toBeNull()
})

test('groups have their names from a translator or in a language', () => {
  expect(getMarkerGroupOrderList(id => `<${id}>`)[0]).toMatchObject({ id: 'priority', name: '<priority>' })
  expect(getMarkerGroupOrderList('fr-FR')[0]).toMatchObject({ id: 'priority', name: 'Priorité' })
})
