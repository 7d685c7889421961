/*
 * Compares the picture tables with the files on disk: each offered picture must exist, and each
 * marker must be opaque. Paths start at the working directory, so the tests need to run from the
 * folder that holds resources.
 */
import { existsSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { getBuiltinIllustrations } from './illustrations'
import { markerGroupEntries } from './markerGroups'
import { getMarkerById } from './markers'
import { getStickerGroups } from './stickers'

test('the host has a picture for everything that pickers offer and topics show', () => {
  const markerIds = markerGroupEntries.flatMap(({ markers }) => markers.map(([markerId]) => markerId))
  expect(new Set(markerIds).size).toBe(207)
  const paths = [
    ...markerIds.map(id => getMarkerById(id)?.resource),
    ...getStickerGroups().flatMap(({ items }) => items.map(({ resource }) => resource)),
    ...getBuiltinIllustrations().flatMap(({ items = [] }) => items.map(({ original }) => original)),
  ]
  // An id without a record gives an undefined path, which fails here too. Comparing lists makes a
  // failure name the missing files.
  expect(paths.filter(path => !existsSync(`resources/fernwing/${path}`))).toEqual([])
})

test('no marker shows what lies behind it: they overlap in a topic', () => {
  // Two half circles of radius 12 form a white disc 24 wide, which has to be drawn first.
  const ground = /^<svg[^>]*><path fill="#ffffff" d="M0 12a12 12 0 1 0 24 0a12 12 0 1 0 -24 0z"\/>/
  const clear = markerGroupEntries
    .flatMap(({ markers }) => markers.map(([markerId]) => markerId))
    .filter(id => !ground.test(readFileSync(`resources/fernwing/${getMarkerById(id)?.resource}`, 'utf8')))
  expect(clear).toEqual([])
})
