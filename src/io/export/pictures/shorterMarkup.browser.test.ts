/*
 * Draws a few styled texts in the live page, shortens their markup, and checks that the computed
 * looks of the elements inside the foreignObjects stay equal while the markup gets shorter.
 */
import { expect, it } from 'vitest'
import { makePreviewSVG } from '../../../toolkit/svg/svgLayer'
import type { TextView } from '../../../toolkit/view/viewRecord'
import { shortenMarkup } from './shorterMarkup'

it('shorter markup leaves every text its looks, whatever its font is called', () => {
  // Two font names hold quotes, braces, a line break or a closing style tag, which would end a
  // rule early if they reached the stylesheet unescaped.
  const texts = [
    {},
    {},
    { fontSize: 30, href: 'https://example.org' },
    { fontFamily: ['x"; } span { color: red } "'], fontItalic: true },
    { fontFamily: ['a\n} span { color: red }</style>'], textColor: { r: 0, g: 0, b: 255, a: 1 } },
  ].map((looks, index): TextView => ({ id: `text-${index}`, type: 'text', content: [{ text: 'x' }], ...looks }))
  const view = { id: 'map', type: 'group', subviews: texts } as const
  const svg = makePreviewSVG(view, document, { rendersHyperlinks: true })
  // Computed styles need elements that are attached to a document.
  document.body.append(svg)
  const looks = () =>
    Array.from(svg.querySelectorAll('foreignObject *'), element => {
      const style = getComputedStyle(element)
      return Array.from(style, name => `${name}: ${style.getPropertyValue(name)}`)
    })
  const before = looks()
  const { length } = svg.outerHTML
  shortenMarkup(svg)
  expect(looks()).toEqual(before)
  expect(svg.outerHTML.length).toBeLessThan(length)
})
