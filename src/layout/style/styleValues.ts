import { requireValue } from '../../basics/existence'
import { toRGBAString } from '../../toolkit/color/argbText'
import { colorFromHexText, type Rgba, transparentColor } from '../../toolkit/color/rgba'
import { FontStyle, TextAlignment, TextDecoration, TextTransform } from '../../toolkit/text/textEnums'
import type { StyleLevels, StyleValue } from './styleCascade'

// From the texts of style values to typed ones. Every function answers null for what it can't read.

/** What documents store: mostly texts, but numbers are met too. */
type StoredValue = StyleValue | number | undefined

/** The number at the front of the text, so that "12pt" reads as 12. */
export function numberOf(value: StoredValue): number | null {
  if (typeof value === 'number') return value
  const number = Number.parseFloat(value ?? '')
  return Number.isFinite(number) ? number : null
}

export function numberTextOf(value: StoredValue): string | null {
  return numberOf(value)?.toString() ?? null
}

export function nonZeroNumberTextOf(value: StoredValue): string | null {
  const text = numberTextOf(value)
  return text === '0' ? null : text
}

/** The color's text itself; transparent black for "none". */
export function hexColorValueOf(value: StyleValue | undefined): string | null {
  if (value === 'none') return '#00000000'
  return value && colorFromHexText(value, true) ? value : null
}

export function colorOf(value: StyleValue | undefined): Rgba | null {
  if (value === 'none') return NO_COLOR
  if (!value) return null
  let color = colorsByText.get(value)
  if (color === undefined) {
    color = colorFromHexText(value, true)
    if (colorsByText.size >= MOST_COLORS) colorsByText.clear()
    colorsByText.set(value, color)
  }
  return color
}

/** A map has a few colors, which thousands of records hold: as the same objects they are equal at first sight. */
const colorsByText = new Map<string, Rgba | null>()
const MOST_COLORS = 1000
const NO_COLOR = transparentColor()

/** Of a computed style, which holds only texts that can be read. */
export function requiredColorOf(text: string): Rgba {
  return requireValue(colorOf(text))
}

export function requiredNumberOf(text: string): number {
  return requireValue(numberOf(text))
}

/** "#" and eight upper-case digits. */
export function hexColorOf(color: Rgba): string
export function hexColorOf(color: Rgba | null | undefined): string | null
export function hexColorOf(color: Rgba | null | undefined): string | null {
  return color ? toRGBAString({ ...color, a: Math.min(Math.max(color.a, 0), 1) }) : null
}

/** 1 to 1000. */
export function fontWeightOf(value: StoredValue): number | null {
  if (value === 'normal') return 400
  if (value === 'bold') return 700
  const weight = Number.parseInt(`${value}`, 10)
  return weight >= 1 && weight <= 1000 ? weight : null
}

export function isItalicFontStyle(value: StyleValue | undefined): boolean {
  return value === FontStyle.Italic
}

export function fontStyleOf(value: StyleValue | undefined): FontStyle | null {
  return memberOf(Object.values(FontStyle), value)
}

export function textTransformOf(value: StyleValue | undefined): TextTransform | null {
  return memberOf(Object.values(TextTransform), value)
}

export function textAlignOf(value: StyleValue | undefined): TextAlignment | null {
  return memberOf(Object.values(TextAlignment), value)
}

function memberOf<Member extends string>(members: readonly Member[], value: StyleValue | undefined): Member | null {
  return members.find(member => member === value) ?? null
}

const DECORATION_WORDS: ReadonlySet<string> = new Set([TextDecoration.LineThrough, TextDecoration.Underline])

/** The known words of the text in their order, joined by blanks; "none" wherever the text contains that. */
export function textDecorationOf(value: StyleValue | undefined): string | null {
  if (value === null || value === undefined) return null
  if (value.includes(TextDecoration.None)) return TextDecoration.None
  return [...new Set(value.split(/\s+/).filter(word => DECORATION_WORDS.has(word)))].join(' ')
}

/** The same as one of the decorations that can be drawn. */
export function drawnTextDecorationOf(value: StyleValue | undefined): TextDecoration {
  const words = textDecorationOf(value)?.split(' ') ?? []
  const isUnderlined = words.includes(TextDecoration.Underline)
  if (!words.includes(TextDecoration.LineThrough)) return isUnderlined ? TextDecoration.Underline : TextDecoration.None
  return isUnderlined ? TextDecoration.LineThroughAndUnderline : TextDecoration.LineThrough
}

const FAMILY_NAMES = /"([^"]*)"|'([^']*)'|[^,"']+/g

/** The names of a list with commas; quotes keep the commas inside a name. */
export function parseFontFamilyList(value: StyleValue | undefined): string[] {
  return Array.from(value?.matchAll(FAMILY_NAMES) ?? [], ([run, doubleQuoted, singleQuoted]) =>
    (doubleQuoted ?? singleQuoted ?? run).trim(),
  ).filter(name => name !== '')
}

/** Nearly all titles of a map have one of a few lists: they share it. */
const familyListsByLevels = new Map<string, readonly string[]>()
const MOST_FAMILY_LISTS = 500

/** The family that a title asks for, followed by all that can stand in for it. */
export function fontFamilyListOfCascade(
  fontFamily: StyleLevels,
  sheetCjkFontFamily: string | null | undefined,
  inputCjkFontFamily: string | null | undefined,
): readonly string[] {
  const levels = [
    fontFamily.preUserValue,
    fontFamily.userValue,
    fontFamily.globalValue,
    fontFamily.userClassValue,
    fontFamily.preDefaultClassValue,
    fontFamily.defaultClassValue,
    sheetCjkFontFamily,
    inputCjkFontFamily,
    fontFamily.preDefaultValue,
    fontFamily.defaultValue,
  ]
  const key = levels.join('\n')
  let families = familyListsByLevels.get(key)
  if (!families) {
    families = [...new Set(levels.flatMap(parseFontFamilyList))]
    if (familyListsByLevels.size >= MOST_FAMILY_LISTS) familyListsByLevels.clear()
    familyListsByLevels.set(key, families)
  }
  return families
}
