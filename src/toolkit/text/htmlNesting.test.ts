/*
 * Checks that HTML nested too deep shrinks to its text, while long but shallow rows stay
 * unchanged.
 */
import { expect, test } from 'vitest'
import { withoutDeepNesting } from './htmlNesting'

test.each([
  '<div>',
  '<X/>',
  '<svg><td>',
  '<b a="b"></i>',
  '<span><div></span></div>',
  '<div a="</div>">',
  '<div><!--</div>-->',
  '<svg/><path/>',
])('the text stays of %s, nested deep', tags => {
  expect(withoutDeepNesting(`a${tags.repeat(10_000)}b`) === 'a b').toBe(true)
})

test('the text stays of looks that each paragraph would open anew', () => {
  // A thousand open elements are allowed, but each tag differs: the sum of cubes passes its limit
  // at the 168th.
  const looks = Array.from({ length: 1000 }, (_, index) => `<b class=${index}>`)
  expect(withoutDeepNesting(`<p>${looks.join('')}a<p>b`)).toBe(' a b')
})

test.each([
  '<p>a<br>',
  '<tr><td>a',
  '<ul><li>a<li>b</ul>',
  '<div><b>a</b></div>',
  '<svg><path d="M0 0"/></svg>',
  '<!-- <a> --><style><b></style><i title="<u>">a</i>',
  '</div>',
  '<',
])('a long row of %s stays as it is', piece => {
  const html = piece.repeat(10_000)
  expect(withoutDeepNesting(html) === html).toBe(true)
})
