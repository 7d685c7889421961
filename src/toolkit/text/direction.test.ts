/*
 * Checks where texts are cut by direction and at which side their lines begin.
 */
import { expect, test } from 'vitest'
import { isRightToLeft, lineStartOf, splitByDirection } from './direction'

test.each([
  ['plain, 1 2', 'plain, 1 2'],
  ['«שלום» Word 12, עולם!', '<«שלום» >Word 12<, עולם!>'],
  ['1. see שלום, עולם.', '1. see <שלום, עולם>.'],
  ['הiPhone', '<ה>iPhone'],
  ['مرحبا', '<مرحبا>'],
  ['', ''],
])('%s is cut into %s', (text, expected) => {
  // Angle brackets mark right-to-left parts. In the third text the comma between two Hebrew words
  // joins them, while the final period goes with the left-to-right paragraph.
  const parts = splitByDirection(text, isRightToLeft(text))
  expect(parts.map(part => (part.isRightToLeft ? `<${part.text}>` : part.text)).join('')).toBe(expected)
})

test.each([
  ['spring', 'left'],
  ['春', 'left'],
  ['', 'left'],
  ['2026 – 👍', 'left'],
  ['ربيع', 'right'],
  ['3. «אביב» and spring', 'right'],
  ['spring אביב', 'left'],
])('the lines of "%s" begin on the %s', (text, side) => {
  expect(lineStartOf(text)).toBe(side)
})
