import { expect, test } from 'vitest'
import { withoutSlowMarkup } from './slowHTML'

const looks = Array.from({ length: 150 }, (_, index) => `<b class=${index}>`).join('')
const attributes = (count: number) => Array.from({ length: count }, (_, index) => `a${index}`).join(' ')

test.each([
  ['elements that nest deep', '<div>'.repeat(100_000)],
  ['ends in the wrong order', '<span><div></span></div>'.repeat(10_000)],
  ['looks that each paragraph opens anew', `<p>${looks}${'<p><br>'.repeat(30_000)}`],
  ['attributes that each paragraph repeats', `<p><b ${attributes(400)}>${'<p><br>'.repeat(2000)}`],
  ['an element with many attributes', `<p ${attributes(100_000)}>`],
])('the text stays of %s', (_, html) => {
  expect(withoutSlowMarkup(`a${html}b`)).toBe('a b')
})

test.each([
  '<p>a<br>',
  '<ul><li>a<li>b</ul>',
  '<svg><path d="M0 0"/></svg>',
  '<!-- <a> --><style><b></style><i title="<u>">a</i>',
  '</div>',
])('a long row of %s stays as it is', piece => {
  const html = piece.repeat(10_000)
  expect(withoutSlowMarkup(html) === html).toBe(true)
})

test('a long text stays as it is', () => {
  const html = `<pre>${'12:00 a line of a log\n'.repeat(500_000)}</pre>`
  expect(withoutSlowMarkup(html) === html).toBe(true)
})
