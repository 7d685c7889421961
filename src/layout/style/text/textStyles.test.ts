/*
 * Checks the conversions between stored styles, title attributes, span attributes and CSS, above
 * all that nothing is lost on the way and that unreadable values vanish.
 */
import { expect, test } from 'vitest'
import { rgba } from '../../../toolkit/color/rgba'
import {
  changedStyleAttributes,
  styleFromTextAttributes,
  type TextStyle,
  textAttributesFromCss,
  textAttributesFromStyle,
  textAttributesFromTitleView,
  titleTextAttributesFromStyle,
} from './textStyles'

/**
 * Written just as `styleFromTextAttributes` writes, with "pt", eight upper-case digits and a comma
 * and blank between families; otherwise the way back would not give an equal object.
 */
const STYLE: TextStyle = {
  fontFamily: 'Arial, Segoe UI',
  fontSize: '14pt',
  fontWeight: '700',
  fontStyle: 'italic',
  textColor: '#FF0000FF',
  textBackgroundColor: '#00000080',
  textDecoration: 'underline',
}

test('a style survives the way through spans, and a title looks the same on either way', () => {
  const attributes = textAttributesFromStyle(STYLE)
  expect(attributes).toEqual({
    fontFamily: ['Arial', 'Segoe UI'],
    fontSize: 14,
    fontWeight: 700,
    fontItalic: true,
    textColor: rgba(255, 0, 0),
    textBackgroundColor: rgba(0, 0, 0, 128 / 255),
    textDecoration: 'underline',
  })
  expect(styleFromTextAttributes(attributes)).toEqual(STYLE)
  // The second way leads through the title attributes and has to end in the same span attributes.
  const titleSpan = { text: 'a', ...titleTextAttributesFromStyle(STYLE) }
  expect(textAttributesFromTitleView(titleSpan)).toEqual({ text: 'a', ...attributes })
})

test('what is absent, empty or no value leaves no trace', () => {
  const style = { fontFamily: '', fontSize: 'big', fontWeight: null, textColor: 'red' }
  // The keys are compared because `toEqual` would overlook keys that are present but undefined.
  expect(Object.keys(textAttributesFromStyle(style))).toEqual([])
  expect(Object.keys(titleTextAttributesFromStyle(style))).toEqual([])
  expect(Object.keys(styleFromTextAttributes({ fontFamily: [] }))).toEqual([])
  // A weight out of range becomes 400 instead of vanishing, and an italic of false is a value that
  // stays.
  expect(textAttributesFromStyle({ fontWeight: '5000', fontStyle: 'normal' })).toEqual({
    fontWeight: 400,
    fontItalic: false,
  })
})

test('only what differs from the reference is a change', () => {
  expect(changedStyleAttributes({ ...STYLE, fontSize: '9pt' }, STYLE)).toEqual({ fontSize: '9pt' })
  expect(changedStyleAttributes(null, STYLE)).toEqual({})
})

// Alpha 50% is 127.5 of 255 and becomes 128, since the color passes through hex digits.
test.each([
  ['rgb(255, 0, 10)', rgba(255, 0, 10)],
  ['rgba(100% 0% 0% / 50%)', rgba(255, 0, 0, 128 / 255)],
  ['#f0A', rgba(255, 0, 170)],
  ['Navy', rgba(0, 0, 128)],
  ['currentcolor', undefined],
  ['rgb(a, b, c)', undefined],
])('reads the CSS color %s', (color, expected) => {
  // The font size goes along to show that an unreadable color removes only itself.
  const attributes = textAttributesFromCss(
    new Map([
      ['color', color],
      ['font-size', '12px'],
    ]),
  )
  expect(attributes).toEqual(expected ? { textColor: expected, fontSize: 12 } : { fontSize: 12 })
})
