/*
 * Checks the measurer against real browser layout: the expected numbers follow from font size and
 * line height, or from text laid out in the same page. All tests share one measurer and one base
 * style, 40px type on lines of 60px. A measurement leaves its element in the page until remove is
 * called, so the hook after each test takes it out and the next test starts with new elements.
 */
import { afterEach, expect, it } from 'vitest'
import { makeTextMeasurer } from './textMeasurer'

const measurer = makeTextMeasurer()
const style = {
  font: 'normal normal 40px/1.5em monospace',
  'text-indent': '',
  'overflow-wrap': '',
  'letter-spacing': '',
}
const widthOf = (text: string) => measurer.measureText(text, style, { maxWidth: 5000 }).width

afterEach(() => {
  measurer.remove()
  document.body.style.width = ''
})

it('counts wrapped and broken lines, and tells a short last line unless an icon follows it', () => {
  // The room is ten characters wide. A lone x is a tenth of that, within the limit of 0.2 for a
  // short line, but xyz is 0.3. The 2013 letters fill 201 lines and leave three over, again 0.3.
  const options = { maxWidth: widthOf('0123456789'), disallowShortTrailingLine: true }
  expect(measurer.measureText('one\r\n0123456789 x', style, options)).toMatchObject({
    width: options.maxWidth,
    height: 180,
    lineCount: 3,
    hasShortTrailingLine: true,
  })
  expect(measurer.measureText('0123456789 xyz', style, options).hasShortTrailingLine).toBe(false)
  const endless = measurer.measureText('x'.repeat(2013), { ...style, 'overflow-wrap': 'break-word' }, options)
  expect(endless).toMatchObject({ lineCount: 202, hasShortTrailingLine: false })

  const icon = { traillingIconSize: { width: 40, height: 40 }, traillingIconLeftMargin: 10 }
  const withIcon = measurer.measureText('0123456789 x', style, { ...options, ...icon })
  // Two lines of 60 make 120; less half of 60 + 40, that puts the icon at 70, centred on the last
  // line.
  expect(withIcon).toMatchObject({ lineCount: 2, hasShortTrailingLine: false, traillingIconOffset: { y: 70 } })
  expect(withIcon.traillingIconOffset?.x).toBeCloseTo(widthOf('x') + 10, -0.5)
})

it.each([
  ['https://example.org/unbreakableunbreakable', 'Modak-Regular.ttf', 565],
  ['salt letter seed garden', 'Modak-Bold.otf', 520],
])('gives a width in which a centred text breaks its lines where they broke: %s', async (text, file, maxWidth) => {
  const face = await new FontFace('Kerned', `url(/resources/fernwing/fonts/files/${file})`).load()
  document.fonts.add(face)
  const font = 'normal normal 100px/1.4em Kerned'
  const { width, height } = measurer.measureText(text, { ...style, font, 'overflow-wrap': 'break-word' }, { maxWidth })
  const box = document.body.appendChild(document.createElement('div'))
  box.textContent = text
  box.style.cssText = `width: ${width}px; font: ${font}; overflow-wrap: break-word; text-align: center`
  expect(box.getBoundingClientRect().height).toBeCloseTo(height, 0)
  box.remove()
  // Both cases register the same family name, so a face left behind could be used for the next
  // one.
  document.fonts.delete(face)
})

it.each([30, 36, 45, 48])('measures a full line of type of %d no wider than its room', size => {
  const font = `normal normal ${size}px/1.5em sans-serif`
  const maxWidth = 12 * size
  const { width, lineCount } = measurer.measureText('今'.repeat(30), { ...style, font }, { maxWidth })
  expect([width, lineCount]).toEqual([maxWidth, 3])
})

it('measures the same in a page that is scrolled sideways', () => {
  const unscrolled = widthOf('a title')
  document.body.style.width = '5000px'
  scrollTo(100, 0)
  expect([scrollX, widthOf('a title')]).toEqual([100, unscrolled])
})

it("doesn't count the margins of a note's only paragraph as lines, and leaves nothing in the page", () => {
  const before = document.body.childElementCount
  // The height is one line of 60 and 80 of margins. With the margins counted as text, 140 / 60
  // would round to two lines.
  expect(measurer.measureHtml('<p>one line</p>', style, 1000)).toMatchObject({ lineCount: 1, height: 140 })
  measurer.remove()
  expect(document.body.childElementCount).toBe(before)
})

it('never gives the browser thousands of joined letters in one piece', () => {
  const text = 'سهمك'.repeat(1000)
  measurer.measureText(text, style, { maxWidth: 500 })
  // The span still holds the text, because the element stays until the hook removes it.
  const span = document.getElementById('text-measure-span')!
  expect(span.textContent).toContain(text)
  expect(Math.max(...[...span.childNodes].map(node => node.textContent!.length))).toBeLessThan(200)
})
