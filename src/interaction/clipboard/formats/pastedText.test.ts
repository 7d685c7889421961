/*
 * Checks how clipboard text is prepared for typing, given the HTML beside it. The ending is always
 * "|", so a bar in the expected text shows where it replaced trailing line breaks.
 */
import { expect, test } from 'vitest'
import { pastedText } from './pastedText'

const cell = '<table><tr><td>'

test.each([
  ['a\r\n', cell, 'a'],
  ['a \n\n', '<p>a </p>', 'a |'],
  ['a\tb\r\n', cell, 'a\tb|'],
  ['a\n', '<div korva-vk-rich-text-fragment-id="1">', 'a\n'],
  ['"a ""b""\nc"\r\n', cell, 'a "b"\vc'],
  ['"a\r\nb"\t"c"\t"d\ne"', cell, 'a\vb\t"c"\td\ve'],
  ['"a\nb"\n', undefined, '"a\nb"|'],
  ['"a\nb"\n', '<p>"a</p><p>b"</p>', '"a\nb"|'],
  ['"""a\n"""\nb\n', undefined, '"""a\n"""\nb|'],
])('%j with the HTML %j is typed in front of a word as %j', (text, html, typed) => {
  expect(pastedText(text, html, '|')).toBe(typed)
})
