/*
 * Turns the color notations of CSS into "#" texts. Short hexadecimal forms are widened, function
 * notation is split into numbers and printed with alpha last, and what is left is looked up by
 * name. The text is trimmed and put in lower case first, which the patterns and the name table
 * rely on.
 */
import { toRGBAString } from './argbText'
import { rgba } from './rgba'

const BASIC_NAMES: ReadonlyMap<string, string> = new Map([
  ['transparent', '#00000000'],
  ['black', '#000000'],
  ['silver', '#c0c0c0'],
  ['gray', '#808080'],
  ['grey', '#808080'],
  ['white', '#ffffff'],
  ['maroon', '#800000'],
  ['red', '#ff0000'],
  ['purple', '#800080'],
  ['fuchsia', '#ff00ff'],
  ['green', '#008000'],
  ['lime', '#00ff00'],
  ['olive', '#808000'],
  ['yellow', '#ffff00'],
  ['navy', '#000080'],
  ['blue', '#0000ff'],
  ['teal', '#008080'],
  ['aqua', '#00ffff'],
  ['orange', '#ffa500'],
])

const RGB_FUNCTION = /^rgba?\(([^)]*)\)$/

/**
 * A CSS color as "#" and six or eight digits. Reads hexadecimal notations, `rgb()`, which is what browsers report for
 * every color, and the basic names; null for anything else.
 */
export function hexColorOfCss(text: string | null | undefined): string | null {
  const color = text?.trim().toLowerCase()
  if (!color) return null
  if (/^#[0-9a-f]{3,4}$/.test(color)) return color.replace(/[0-9a-f]/g, digit => digit + digit)
  if (color.startsWith('#')) return color
  const channels = color
    .match(RGB_FUNCTION)?.[1]
    ?.split(/[\s,/]+/)
    .filter(channel => channel !== '')
  if (!channels) return BASIC_NAMES.get(color) ?? null
  // A missing channel becomes NaN and ends in null below, but missing alpha means opaque. 50% is
  // 127.5 for a channel and 0.5 for alpha.
  const [r = Number.NaN, g = Number.NaN, b = Number.NaN, a = 1] = channels.map((channel, index) =>
    channel.endsWith('%') ? (Number.parseFloat(channel) / 100) * (index < 3 ? 255 : 1) : Number.parseFloat(channel),
  )
  return [r, g, b, a].every(Number.isFinite) ? toRGBAString(rgba(r, g, b, Math.min(Math.max(a, 0), 1))) : null
}
