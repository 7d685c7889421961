/*
 * Pins down the exact results of the color helpers, whose conventions differ from one another.
 * Theme colors are printed in lower case with fractions cut, while span and host colors are
 * printed in upper case and rounded. The expected values therefore depend on which printer is
 * used, and a change of rounding shows up here first.
 */
import { expect, test } from 'vitest'
import { parseARGBColor, toARGBString, toRGBAString } from './argbText'
import {
  blendColors,
  complementaryColor,
  contrastRatioBetween,
  hexStringToRgbObject,
  hexToHsl,
  hsbToHex,
  hsbToRgba,
  hslToHex,
  mostContrastingColor,
  parseHexColor,
  pickAccessibleTextColor,
  pickReadableTextColor,
  rgbaToHex8,
  rgbToHsb,
  rotateHue,
} from './colorMath'
import { colorFromHexText, hexTextOfColor, rgba } from './rgba'

test('colors of spans', () => {
  expect(colorFromHexText('#1a2B3c')).toEqual(rgba(26, 43, 60))
  expect(colorFromHexText('#1a2b3c80', true)).toEqual(rgba(26, 43, 60, 128 / 255))
  // Eight digits need the second argument, and neither a missing "#" nor the short form is
  // accepted.
  for (const text of ['#1a2b3c80', '1a2b3c', '#fff', '']) expect(colorFromHexText(text)).toBeNull()
  expect(hexTextOfColor(rgba(300.4, -3, 60, 0.5))).toBe('#FF003C')
})

test.each([
  ['#abc', rgba(170, 187, 204)],
  ['abc', rgba(170, 187, 204)],
  ['#AABBCC80', rgba(170, 187, 204, 128 / 255)],
  ['zz', null],
  ['#12345', null],
  ['', null],
])('theme color text %j', (text, color) => {
  expect(parseHexColor(text)).toEqual(color)
  // The same texts that give null above fall back to opaque white here.
  expect(hexStringToRgbObject(text)).toEqual(color ?? rgba(255, 255, 255))
})

test('printing cuts fractions', () => {
  // Alpha 0.5 is 127.5 of 255, cut to 7f; rounding would give 80.
  expect(rgbaToHex8(rgba(254.99, 0, 0, 0.5))).toBe('#fe00007f')
  // The way through HSL leaves blue a hair below 41, so cutting turns 29 into 28.
  expect(hslToHex(hexToHsl('#000229'))).toBe('#000228ff')
  expect(complementaryColor('#ff0000')).toBe('#00feffff')
  // Without degrees the hue turns by 45: green is 0.75 of 255, 191.25, cut to bf.
  expect(rotateHue('#ff0000')).toBe('#ffbf00ff')
  expect(rotateHue('#ff0000', 60)).toBe('#feff00ff')
})

test('the first of blended colors lies on top', () => {
  // Alpha is 128/255, so red keeps 128 and the blue below adds 255 - 128 = 127.
  expect(blendColors('#ff000080', null, '#0000ff')).toEqual(rgba(128, 0, 127))
  // With nothing below it, a color keeps its alpha.
  expect(blendColors('#ff000080', 'none')?.a).toBe(128 / 255)
  expect(blendColors('none', '', null)).toBeNull()
})

test('contrast is measured on white', () => {
  expect(contrastRatioBetween('#ffffff', '#000000')).toBeCloseTo(21)
  expect(contrastRatioBetween('#777777', '#ffffff')).toBeCloseTo(4.478, 3)
  // Half-transparent black is first painted on white, giving the gray 127.
  expect(contrastRatioBetween('#00000080', 'none')).toBeCloseTo(4.004, 3)
})

test('hue, saturation and brightness', () => {
  expect(rgbToHsb(rgba(128, 64, 200))).toEqual({ h: 268, s: 68, b: 78 })
  // Hue 359 lies in the last sector; the channels 127.5, 63.75 and 64.8 round to 128, 64 and 65.
  expect(hsbToHex({ h: 359, s: 50, b: 50 })).toBe('#804041ff')
  expect(hsbToRgba({ h: 360, s: 100, b: 100 })).toEqual(rgba(255, 0, 0))
  expect(hexToHsl('#cccccc').l).toBe(80)
})

test('readable text colors', () => {
  expect(pickReadableTextColor('#1F2766', ['#ffff00'])).toBe('#ffffff')
  expect(pickReadableTextColor('#ffff00', ['#ffffff', '#101010'])).toBe('#101010')
  expect(pickReadableTextColor('#ffff00', { theme: { map: { colorList: '#eeeeee #000080' } } })).toBe('#000080')
  // Without a color list the candidates are white and #101010.
  expect(pickReadableTextColor('#ffff00', { theme: {} })).toBe('#101010')
  expect(pickAccessibleTextColor('#777777')).toBe('#000000')
  // Neither given color reaches 4.5, so the choice starts again with white and black; white has
  // only 4.478.
  expect(pickAccessibleTextColor('#777777', '#888888', '#666666')).toBe('#000000')
  // Both blacks tie, and the first is kept.
  expect(mostContrastingColor('#ffffff', ['#eeeeee', '#000000', '#000'])).toBe('#000000')
})

test('colors of the host have alpha first', () => {
  expect(parseARGBColor('#80FF0000')).toEqual(rgba(255, 0, 0, 128 / 255))
  expect(parseARGBColor('#ZZFF0000').a).toBe(1)
  expect(parseARGBColor('#F0f')).toEqual(rgba(255, 0, 255))
  // "#-10000" has a valid length, but its first pair "-1" starts with no digit.
  for (const text of ['red', '#12345', '#-10000', '', null]) {
    expect(() => parseARGBColor(text)).toThrow(`Invalid color value: ${text}`)
  }
  expect(toARGBString(parseARGBColor('#80a1b2c3'))).toBe('#80A1B2C3')
  expect(toRGBAString(rgba(256, 1.5, 0, 0.5))).toBe('#00020080')
})
