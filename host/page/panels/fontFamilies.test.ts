/*
 * Holds the offered font families against the font files on disk, in the order of their
 * declaration.
 */
import { existsSync } from 'node:fs'
import { expect, test } from 'vitest'
import { declaredFonts } from '../../../src/themes/declaredFonts'
import { fontFamilies } from './fontFamilies'

test('people can choose the fonts that are there, and no others', () => {
  const isThere = ({ file }: { readonly file: string }) => existsSync(`resources/fernwing/fonts/files/${file}`)
  // One absent face leaves out the whole family.
  const present = declaredFonts.filter(({ faces }) => faces.every(isThere))
  expect(fontFamilies).toEqual(present.map(({ family }) => family))
})
