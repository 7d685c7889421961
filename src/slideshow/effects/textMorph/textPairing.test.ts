/*
 * Writes each result of pairTexts as a flat list of strings, so that a case shows what stays, goes
 * and comes in the order returned. Matched pieces must also read the same in both texts.
 */
import { expect, it } from 'vitest'
import { textIn } from './indexRange'
import { pairTexts } from './textPairing'

/** What moves stands as it is, what goes has a minus and what comes a plus. */
function unitsOf(oldText: string, newText: string): string[] {
  return pairTexts(oldText, newText).map(({ from, to }) => {
    if (from && to) expect(textIn(newText, to)).toBe(textIn(oldText, from))
    return from ? `${to ? '' : '-'}${textIn(oldText, from)}` : `+${textIn(newText, to!)}`
  })
}

// Two blanks against one keep "one" and "two" apart in the fourth case: joined, they would be 8
// characters against 7.
it.each([
  ['b c a', 'a b c', ['b c', 'a']],
  ['to be or to see', 'to see', ['to see', '-to be or']],
  ['go on, go', 'go', ['go', '-on, go']],
  ['one  two', 'one two three four', ['one', 'two', '+three four']],
  ['Why the unbelie...', 'Why the unbelievable works', ['Why the', 'unbelie', '-...', '+vable works']],
  ['我们今天去学校', '我们明天去学校', ['我们', '天去学校', '-今', '+明']],
  ['我你 A 世界', '他你 A 世人', ['A', '你', '世', '-我', '-界', '+他', '+人']],
  ['你好😀', '你好😁', ['你好', '-😀', '+😁']],
  [' \n', 'new', ['+new']],
])('pairs %j with %j', (oldText, newText, units) => {
  expect(unitsOf(oldText, newText)).toEqual(units)
})
