import { type AffineTransform, isIdentityTransform } from '../../basics/geometry/affineTransform'
import { type Path, svgPathDataOf } from '../../basics/geometry/path'
import type { Rgba } from '../color/rgba'

// Texts for CSS properties and SVG attributes. Numbers are written in their shortest form that reads back the same.

/** Family names that CSS takes without quotes. */
export const GenericFontFamilyNames: readonly string[] = [
  'inherit',
  'serif',
  'sans-serif',
  'cursive',
  'fantasy',
  'system-ui',
  'monospace',
  'ui-serif',
  'ui-sans-serif',
  'ui-monospace',
  'ui-rounded',
  'BlinkMacSystemFont',
  '-apple-system',
]

const genericFontFamilies = new Set(GenericFontFamilyNames)

export function toCSSColor(color: Rgba): string
export function toCSSColor(color: Rgba | null | undefined): string | null
export function toCSSColor(color: Rgba | null | undefined): string | null {
  return color ? `rgba(${color.r}, ${color.g}, ${color.b}, ${color.a})` : null
}

export function cssDashArray(lengths: readonly number[] | null | undefined): string | null {
  return lengths?.join(' ') ?? null
}

/** The empty text for an absent length: writing it removes the property. */
export function cssPx(length: number | null | undefined): string {
  return length === null || length === undefined ? '' : `${length}px`
}

/** The empty text for the identity. */
export function cssTransformMatrix(transform: AffineTransform): string {
  if (isIdentityTransform(transform)) return ''
  const { a, b, c, d, tx, ty } = transform
  return `matrix(${a}, ${b}, ${c}, ${d}, ${tx}, ${ty})`
}

export function cssFontFamilies(families: readonly string[]): string {
  return families.map(family => (genericFontFamilies.has(family) ? family : cssString(family))).join(', ')
}

export function svgPathData(path: Path): string {
  return path.map(svgPathDataOf).join(' ')
}

/**
 * A text as a quoted CSS string that nothing in the text can end. Font names come from files: a quote or a line feed
 * in one must not start a new declaration, nor a "<" close the style element that holds it.
 */
export function cssString(text: string, quote: '"' | "'" = '"'): string {
  let escaped = ''
  for (const character of text) {
    if (character === '\\' || character === quote) escaped += `\\${character}`
    else if (character === '\0') escaped += '\ufffd'
    else if (character < ' ' || character === '\x7f' || character === '<')
      escaped += `\\${character.charCodeAt(0).toString(16)} `
    else escaped += character
  }
  return quote + escaped + quote
}
