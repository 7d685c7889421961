/*
 * Checks the width at which tab titles wrap, measuring text by its number of letters.
 */
import { expect, it } from 'vitest'
import { zeroSize } from '../../toolkit/geometry/size'
import type { TextView } from '../../toolkit/view/viewRecord'
import { maxTabTextWidth } from './titleTab'

/** Letters are 10 wide. */
const measureText = ({ content }: TextView) => {
  // Joined before splitting, so that a word across two spans counts whole: "Sev" and "eral"
  // measure 70.
  const lines = content.map(({ text }) => text).join('')
  return { width: 10 * Math.max(...lines.split('\n').map(line => line.length)), height: 0 }
}

it.each([
  ['Several words', 80],
  ['日本語のタイトル', 80],
  ['https://example.com/an/address', 200],
])('on a narrow frame, "%s" wraps at %d', (text, width) => {
  // Cuts inside the first word.
  const [first, rest] = [text.slice(0, 3), text.slice(3)]
  const view: TextView = { id: 'title', type: 'text', content: [{ text: first }, { text: rest }] }
  expect(maxTabTextWidth(view, 25, zeroSize, { measureText })).toBe(width)
})
