import { expect, test } from 'vitest'
import { withoutDeepNesting } from './htmlNesting'

test.each(['<div>', '<b a="b"></i>', '<X/>', '<svg><td>'])('the text stays of %s, nested deep', tags => {
  expect(withoutDeepNesting(`a${tags.repeat(10_000)}b`)).toBe('a b')
})

test.each(['<p>a<br>', '<tr><td>a', '<div><b>a</b></div>', '</div>', '<'])('a long row of %s stays as it is', piece => {
  const html = piece.repeat(10_000)
  expect(withoutDeepNesting(html) === html).toBe(true)
})
