/*
 * Checks that the first letter alone picks the side, past digits, signs and emoji, and that
 * without letters it is the left.
 */
import { expect, it } from 'vitest'
import { lineStartOf } from './lineStart'

it.each([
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
