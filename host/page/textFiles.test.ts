/*
 * Checks that textOfFile reads the same word from bytes in several encodings.
 */
import { expect, test } from 'vitest'
import { textOfFile } from './textFiles'

test.each([
  ['UTF-8', Buffer.from('Grüße')],
  ['UTF-8 that was cut off within a letter', Buffer.from('Grüßeü').subarray(0, -1)],
  ['UTF-8 with its mark', Buffer.from('\ufeffGrüße')],
  ['UTF-16', Buffer.from('\ufeffGrüße', 'utf16le')],
  ['UTF-16 with the high bytes first', Buffer.from('\ufeffGrüße', 'utf16le').swap16()],
  ['the encoding of old Windows programs', Buffer.from('Grüße', 'latin1')],
])('a text file in %s keeps its letters', (_, bytes) => {
  // The cut-off ü leaves one lone byte, which decodes to the optional replacement character at the
  // end.
  expect(textOfFile(bytes)).toMatch(/^Grüße\ufffd?$/)
})
