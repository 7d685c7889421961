/*
 * Checks searching and replacing on small fragments where a match crosses elements, touches the
 * end of a line or sits next to its own replacement. Ranges refer to the searchable text, not to
 * the markup.
 */
import { expect, test } from 'vitest'
import { execute, findHTML, replaceHTML, replaceHTMLByRanges } from './finder'
import { parseInertHTML } from './inertHTML'

test('finds literally, across markup, in a text with a line feed after each block', () => {
  const node = parseInertHTML('A<b>.</b>b<br>a.b axb')
  // The node is a "div" itself, so its end adds the last line feed. The dot is taken literally,
  // which leaves out "axb".
  expect(findHTML(node, 'a.b', { isCaseInsensitive: true })).toEqual({
    text: 'A.b\na.b axb\n',
    ranges: [0, 4].map(start => ({ start, length: 3 })),
  })
  expect(findHTML(node, 'a.b').ranges).toHaveLength(1)
  expect(execute('baab', { regexp: /a*/ }).ranges).toEqual([{ start: 1, length: 2 }])
})

test.each([
  ['across nodes', '<i>xa</i><b><u>b</u></b>c<br>', 'ab', '$&', '<i>x$&amp;</i>c<br>'],
  ['not in its own replacement', 'aa', 'a', 'aa', 'aaaa'],
  ['and keeps the blanks of an emptied element', 'a<b>x </b>c', 'x', '', 'a c'],
  ['a match that begins with the end of a line', '<p>a</p><p>bc</p>', '\nb', 'X', '<p>a</p><p>Xc</p>'],
])('replaces %s', (_name, html, text, replacement, expected) => {
  expect(replaceHTML(html, text, replacement).html).toBe(expected)
})

test('ranges count in the changed text, and those outside it are skipped', () => {
  const ranges = [0, -1, 3, 6].map(start => ({ start, length: 1 }))
  // The first range makes "..bc" of "abc". Start 3 then means the "c", and start 6 lies beyond the
  // five units of "..b..".
  expect(replaceHTMLByRanges('a<b>bc</b>', ranges, '..')).toEqual({
    html: '..<b>b..</b>',
    ranges,
    text: 'abc',
    replacedText: '..b..',
  })
})
