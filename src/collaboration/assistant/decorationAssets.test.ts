/*
 * Takes the lookup through its stages, from exact ids down to file names that must be unique.
 */
import { expect, test } from 'vitest'
import { resolveDecorationAssetPath } from './decorationAssets'

/**
 * Two cats share a file name, so "cat" alone is ambiguous. The group isn't packaged, but its items
 * still count, and the sea lies outside the folder of stickers.
 */
const catalogue = [
  {
    packaged: false,
    resource: 'stickers/group.svg',
    items: [
      { id: '1', resource: 'stickers/pets/cat.svg' },
      { id: '2', resource: 'stickers/wild/cat.svg' },
      { id: '3', original: 'stickers/wild/owl.png' },
      { id: '4', original: 'illustrations/sea.svg' },
    ],
  },
]

test.each([
  ['2', 'stickers/pets/cat.svg', 'stickers/wild/cat.svg'],
  ['unknown', 'stickers/pets/cat.svg', 'stickers/pets/cat.svg'],
  ['cat', 'stickers/wild/cat.png', 'stickers/wild/cat.svg'],
  ['owl', null, 'stickers/wild/owl.png'],
  [null, 'elsewhere/owl.png', 'stickers/wild/owl.png'],
  ['cat', null, null],
  ['group', null, null],
  ['4', null, null],
])('the sticker with the id %s and the file %s', (id, relativeResource, path) => {
  expect(resolveDecorationAssetPath({ kind: 'sticker', id, relativeResource }, catalogue)).toBe(path)
})
