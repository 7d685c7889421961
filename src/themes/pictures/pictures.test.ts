import { existsSync } from 'node:fs'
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
  expect(paths.filter(path => !existsSync(`resources/fernwing/${path}`))).toEqual([])
})
