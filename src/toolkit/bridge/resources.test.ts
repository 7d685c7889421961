/*
 * Checks the encoder against known texts and Node's own Base64, and the cutting of a path down to
 * its last segment.
 */
import { expect, test } from 'vitest'
import { encodeBase64, getResName } from './resources'

test('Base64 of texts and of bytes, however many', () => {
  expect(encodeBase64('')).toBe('')
  expect(encodeBase64('é')).toBe('w6k=')
  // Two more than a multiple of 3, so the result needs padding.
  const bytes = Uint8Array.from({ length: 100_001 }, (_, i) => i % 251)
  expect(encodeBase64(bytes)).toBe(Buffer.from(bytes).toString('base64'))
  expect(encodeBase64(bytes.buffer)).toBe(encodeBase64(bytes))
})

test('names of resources', () => {
  expect(['a/b/c.png', 'a/', 'c.png'].map(getResName)).toEqual(['c.png', '', 'c.png'])
})
