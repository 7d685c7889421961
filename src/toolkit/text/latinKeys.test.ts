/*
 * Checks that a letter of another script gives way to the Latin letter of its place, while Latin
 * letters, signs and named keys come back unchanged.
 */
import { expect, test } from 'vitest'
import { latinKeyOf } from './latinKeys'

test.each([
  ['Hebrew', 'ז', 'KeyZ', 'Z'],
  ['Arabic, where one key writes two letters', 'لا', 'KeyB', 'B'],
  ['Greek', 'Σ', 'KeyS', 'S'],
  ['Latin, with letters at other places', 'y', 'KeyZ', 'y'],
  ['Turkish, with an accent where others have their X', 'ö', 'KeyX', 'ö'],
  ['Dvorak, with a sign where others have their Z', ';', 'KeyZ', ';'],
  ['Russian, a key beside the letters', 'ж', 'Semicolon', 'ж'],
  ['any, a key with a name', 'Tab', 'Tab', 'Tab'],
])('a key of a keyboard that is %s', (_, key, code, expected) => {
  // Only the key and the code are read, so a bare object can take the place of an event.
  expect(latinKeyOf({ key, code } as KeyboardEvent)).toBe(expected)
})
