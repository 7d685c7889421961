/** A color: channels 0 to 255, alpha 0 to 1. */
export interface Rgba {
  readonly r: number
  readonly g: number
  readonly b: number
  readonly a: number
}

export function rgba(r: number, g: number, b: number, a = 1): Rgba {
  return { r, g, b, a }
}

export function white(): Rgba {
  return rgba(255, 255, 255)
}

export function blackColor(): Rgba {
  return rgba(0, 0, 0)
}

export function transparentColor(): Rgba {
  return rgba(0, 0, 0, 0)
}

const SIX_DIGITS = /^#[0-9a-f]{6}$/i
const EIGHT_DIGITS = /^#[0-9a-f]{8}$/i

/** Reads "#rrggbb" and, where alpha is allowed, "#rrggbbaa", in either case; null for any other text. */
export function colorFromHexText(text: string, allowsAlpha = false): Rgba | null {
  const hasAlpha = allowsAlpha && EIGHT_DIGITS.test(text)
  if (!hasAlpha && !SIX_DIGITS.test(text)) return null
  const value = Number.parseInt(text.slice(1, 7), 16)
  const alpha = hasAlpha ? Number.parseInt(text.slice(7), 16) / 255 : 1
  return rgba(value >> 16, (value >> 8) & 255, value & 255, alpha)
}

/** "#RRGGBB", channels rounded and limited to 0 to 255; alpha is not written. */
export function hexTextOfColor({ r, g, b }: Rgba): string {
  return `#${pairOf(r)}${pairOf(g)}${pairOf(b)}`
}

function pairOf(channel: number): string {
  const value = Math.min(255, Math.max(0, Math.round(channel)))
  return value.toString(16).toUpperCase().padStart(2, '0')
}
