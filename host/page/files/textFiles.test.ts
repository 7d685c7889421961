/*
 * Checks that one word survives decoding from several encodings, and that notes, once turned into
 * Markdown and imported, give the expected tree of topics.
 */
import { expect, test } from 'vitest'
import { imported, sketchOf } from '../../../src/io/markdown/markdown.fixture'
import { markdownOfNotes, textOfFile } from './textFiles'

test.each([
  ['UTF-8', Buffer.from('Grüße')],
  ['UTF-8 that was cut off within a letter', Buffer.from('Grüßeü').subarray(0, -1)],
  ['UTF-8 with its mark', Buffer.from('\ufeffGrüße')],
  ['UTF-16', Buffer.from('\ufeffGrüße', 'utf16le')],
  ['UTF-16 with the high bytes first', Buffer.from('\ufeffGrüße', 'utf16le').swap16()],
  ['the encoding of old Windows programs', Buffer.from('Grüße', 'latin1')],
])('a text file in %s keeps its letters', (_, bytes) => {
  // The cut-off file ends in the first of the two bytes of ü, which decodes to one U+FFFD. Two
  // whole letters, ü and ß, outweigh it, so the text still counts as UTF-8.
  expect(textOfFile(bytes)).toMatch(/^Grüße\ufffd?$/)
})

// Two lines at the top level, as in the first case, end up below a Central Topic.
test.each([
  ['tabs', 'A\r\n\tb\r\n\r\n\t\t- c\r\n24. 12. d', 'Central Topic(A(b(c)), 24. 12. d)'],
  ['blanks', 'A\n  1. b\n    c\n  2. d', 'A(1. b(c), 2. d)'],
  [
    'blanks, in small letters',
    'house\n  call the plumber about the leaking pipe in the kitchen\n  paint',
    'house(call the plumber about the leaking pipe in the kitchen, paint)',
  ],
  ['Markdown', 'A\n\n1. b\n   more\n   - c\n2. d', 'A(b\nmore[1.](c), d[2.])'],
  [
    'prose',
    'Night\n\n  It was dark, and the rain fell on the roofs of the old stone\nhouse.\n\n  Nobody came.',
    'Night(It was dark, and the rain fell on the roofs of the old stone\nhouse., Nobody came.)',
  ],
  ['a Markdown document', '# A\nb\n  c', 'A(b\nc)'],
])('the notes of a text file keep the levels that they have by %s', async (_, text, sketch) => {
  expect(sketchOf((await imported(markdownOfNotes(text))).sheet.rootTopic)).toBe(sketch)
})
