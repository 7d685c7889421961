/*
 * Checks in a real browser what the loader's string output alone cannot show: that the page
 * decodes the data URI as a picture of some size. The second test covers the other way out, a null
 * answer and the box drawn instead, once with a fixed measurer and once with the page's own.
 */
import { expect, it } from 'vitest'
import { makeSyncTextMeasurerForSVG } from '../svg/textMeasurer'
import { makeEquationImageLoader } from './imageLoader'
import { makeEquationFallbackPlaceholderView } from './placeholder'

it.each([
  '\\frac{a}{b}',
  '\\ce{H2O -> H+}',
  '\\text{思维 <b> & "é" \u0001}',
  '\\href{https://example.org/?a&b}{x}',
  '\\texttip{x}{a < b}',
  '\\data{a[b=1, a:b=2}{x}',
])('gives an image that the page can show: %s', async tex => {
  const source = await new Promise<string | null>(makeEquationImageLoader(window)(tex, { baseFontSize: 40 }))
  const image = new Image()
  image.src = source ?? ''
  // Decoding rejects when the browser cannot read the SVG, for example because its XML is
  // malformed, and that fails the test.
  await image.decode()
  expect(image.naturalWidth).toBeGreaterThan(10)
  expect(image.naturalHeight).toBeGreaterThan(10)
})

it('answers null for what cannot be typeset, for which a box stands in', async () => {
  expect(await new Promise<string | null>(makeEquationImageLoader(window)('\\frac'))).toBeNull()
  const measure = () => ({ width: 100, height: 24 })
  const box = makeEquationFallbackPlaceholderView('e', 20, text => `${text}!`, measure)
  // The insets go on both sides: 100 + 2 * 5 = 110 and 24 + 2 * 2 = 28.
  expect(box).toMatchObject({ id: 'e', width: 110, height: 28 })
  expect(box.subviews[1]).toMatchObject({ id: 'text-of:e', content: [{ text: 'Invalid Equation!' }], x: 5, y: 2 })
  const real = makeEquationFallbackPlaceholderView('e', 20, text => text, makeSyncTextMeasurerForSVG(document.body))
  expect(real.width).toBeGreaterThan(100)
})
