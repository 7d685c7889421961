/*
 * Checks the readers of style values by a table of function, text and expected result, and then
 * the writing of colors and the order of font families.
 */
import { expect, test } from 'vitest'
import { DEFAULT_FONT_FAMILY_LIST } from './styleCascade'
import {
  colorOf,
  drawnTextDecorationOf,
  fontFamilyListOfCascade,
  fontWeightOf,
  hexColorOf,
  hexColorValueOf,
  nonZeroNumberTextOf,
  numberTextOf,
  parseFontFamilyList,
  textDecorationOf,
} from './styleValues'

// Null stands for a text that can't be read, which differs from a readable zero: "0pt" is null
// only for `nonZeroNumberTextOf`. Number texts are parsed and printed anew, so "-.50em" becomes
// "-0.5".
test.each([
  [numberTextOf, '12pt', '12'],
  [numberTextOf, '-.50em', '-0.5'],
  [numberTextOf, 'thin', null],
  [numberTextOf, 'Infinity', null],
  [nonZeroNumberTextOf, '0pt', null],
  [nonZeroNumberTextOf, '0.5', '0.5'],
  [hexColorValueOf, 'none', '#00000000'],
  [hexColorValueOf, '#1a2B3c', '#1a2B3c'],
  [hexColorValueOf, '#fff', null],
  [hexColorValueOf, 'red', null],
  [colorOf, '#1a2B3c80', { r: 26, g: 43, b: 60, a: 128 / 255 }],
  [colorOf, '1a2b3c', null],
  [fontWeightOf, 'bold', 700],
  [fontWeightOf, '600', 600],
  [fontWeightOf, '0', null],
  [fontWeightOf, '1001', null],
  [textDecorationOf, 'underline line-through underline', 'underline line-through'],
  [textDecorationOf, 'underline nonexistent', 'none'],
  [textDecorationOf, 'wavy', ''],
  [drawnTextDecorationOf, 'underline line-through', 'line-through underline'],
  [drawnTextDecorationOf, 'wavy', 'none'],
  [parseFontFamilyList, `Arial, 'Segoe UI', "A, B" ,, `, ['Arial', 'Segoe UI', 'A, B']],
])('%o of %s is %o', (read: (value: string) => unknown, value, expected) => {
  expect(read(value)).toEqual(expected)
})

test('colors are written with wrapped channels and a clamped alpha', () => {
  // Red 255.6 rounds to 256 and wraps to 00, whereas alpha 1.5 is held at 1 and gives FF.
  expect(hexColorOf({ r: 255.6, g: 0, b: 10, a: 1.5 })).toBe('#00000AFF')
})

test('a title falls back on the CJK families before the built-in ones', () => {
  const levels = {
    preUserValue: null,
    userValue: `Arial, 'Segoe UI'`,
    globalValue: null,
    userClassValue: null,
    preDefaultClassValue: null,
    defaultClassValue: null,
    preDefaultValue: null,
    defaultValue: DEFAULT_FONT_FAMILY_LIST,
    value: `Arial, 'Segoe UI'`,
  }
  // The sheet's CJK family comes after the user's families and before the default list, and the
  // levels that are null add no names.
  expect(fontFamilyListOfCascade(levels, 'PingFang SC', null).slice(0, 6)).toEqual([
    'Arial',
    'Segoe UI',
    'PingFang SC',
    'Lumenhand',
    'sans-serif',
    'Microsoft YaHei',
  ])
})
