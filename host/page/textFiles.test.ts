import { expect, test } from 'vitest'
import { textOfFile } from './textFiles'

test.each([
  ['UTF-8', Buffer.from('Grüße')],
  ['UTF-8 with its mark', Buffer.from('\ufeffGrüße')],
  ['UTF-16', Buffer.from('\ufeffGrüße', 'utf16le')],
  ['UTF-16 with the high bytes first', Buffer.from('\ufeffGrüße', 'utf16le').swap16()],
  ['the encoding of old Windows programs', Buffer.from('Grüße', 'latin1')],
])('a text file in %s keeps its letters', (_, bytes) => {
  expect(textOfFile(bytes)).toBe('Grüße')
})

test('a damaged letter costs the others nothing', () => {
  expect(textOfFile(Buffer.from('Grüße aus Köln').subarray(0, -3))).toBe('Grüße aus K\ufffd')
})
