/*
 * Checks the small writers of CSS, path data and data URIs against exact strings, and the decision
 * about which targets may become links. Quotes, backslashes and "<" in font names get the most
 * attention, since these names end up inside style rules.
 */
import { expect, it } from 'vitest'
import { identityTransform } from '../../basics/geometry/affineTransform'
import { rgba } from '../color/rgba'
import { cssFontFamilies, cssPx, cssTransformMatrix, svgPathData, toCSSColor } from './cssText'
import { makeBase64Encoder, uriForData } from './dataUri'
import { toCSSFontFace } from './fontFaces'
import { safeLinkTarget } from './safeLink'

// The calls run while this table is built, so one that throws stops the collecting of tests
// instead of failing its own case. The long sample has two bytes per letter in UTF-8, 40,000 in
// all, and is compared with what Buffer makes of it.
it.each([
  [toCSSColor(rgba(0, 0, 0, 0.5)), 'rgba(0, 0, 0, 0.5)'],
  [toCSSColor(null), null],
  [cssPx(0), '0px'],
  [cssPx(null), ''],
  [cssTransformMatrix(identityTransform), ''],
  [cssTransformMatrix({ a: 1, b: 0, c: 0, d: 1, tx: 0.1, ty: -2 }), 'matrix(1, 0, 0, 1, 0.1, -2)'],
  [svgPathData([{ moveTo: { x: 0, y: 1.5 } }, { lineTo: { x: 1e-7, y: 2 } }, 'close']), 'M 0 1.5 L 1e-7 2 Z'],
  [cssFontFamilies(['My Font', 'sans-serif', '-apple-system']), '"My Font", sans-serif, -apple-system'],
  [cssFontFamilies(['a"; color: red; "\\', 'b\n</style>']), '"a\\"; color: red; \\"\\\\", "b\\a \\3c /style>"'],
  [uriForData('eA=='), 'data:application/octet-stream;base64,eA=='],
  [makeBase64Encoder(btoa, new TextEncoder())('é'.repeat(20_000)), Buffer.from('é'.repeat(20_000)).toString('base64')],
])('writes %j', (text, expected) => {
  expect(text).toBe(expected)
})

it('writes a face whose name cannot end the rule', () => {
  // The apostrophe gets a backslash, so the quoted family name goes on to its real end. The style
  // isn't given and is written as "normal".
  expect(toCSSFontFace({ family: "O'Neil", source: 'url(a.woff2)', weight: 700 })).toBe(
    [
      '@font-face {',
      "  font-family: 'O\\'Neil';",
      '  font-weight: 700;',
      '  font-style: normal;',
      '  src: url(a.woff2);',
      '}',
    ].join('\n'),
  )
})

// A scheme counts only at the start, so "page/javascript:x" is allowed. Blanks, control
// characters, line breaks and letter case don't hide one.
it.each([
  ['https://example.org', true],
  ['mailto:a@example.org', true],
  ['obsidian://open?vault=data:x', true],
  ['page/javascript:x', true],
  ['javascript:alert(1)', false],
  ['  \u0001JaVa\tScRi\npt:alert(1)', false],
  ['java\uffffscript:alert(1)', false],
  ['vbscript:x', false],
  ['data:text/html,x', false],
  ['blob:https://example.org/1', false],
  ['', false],
])('decides whether %j may become a link', (target, isAllowed) => {
  // An allowed target comes back unchanged; a refused one, the empty one included, gives null.
  expect(safeLinkTarget(target)).toBe(isAllowed ? target : null)
})
