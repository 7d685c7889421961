/*
 * Checks that endless words are cut into pieces that join to the same text.
 */
import { expect, test } from 'vitest'
import { textPiecesOf } from './drawnText'

test.each([
  ['x', 2000],
  ['አማርኛ', 300],
  ['𞤀𞤣', 300],
  ['\t', 2000],
])('an endless row of %j is written in pieces', (letters, times) => {
  const text = `${letters.repeat(times)} end`
  const pieces = textPiecesOf(text)
  expect(pieces.join('')).toBe(text)
  for (const piece of pieces) expect(piece).toMatch(/^.{0,220}$/u)
})

// The pattern admits whole signs only, so a cut inside one fails.
test.each(['لا', 'น้ำ', 'ក្ក', '\u1112\u1161\u11ab'])('an endless word is never cut within %s', sign => {
  for (const piece of textPiecesOf(sign.repeat(700))) expect(piece).toMatch(new RegExp(`^(${sign}){1,100}$`))
})

test('a web address of a thousand letters stays whole', () => {
  // At 1020 characters, below 2000, only rows beyond ASCII count as endless.
  const address = `https://example.com/${'ex'.repeat(500)}`
  expect(textPiecesOf(address)).toEqual([address])
})
