/*
 * Converts between colors and "#" texts; alpha comes first when read, and first or last when
 * written. Reading cuts the text by its length, and a channel without digits becomes null, which
 * is turned into an error only at the outermost step.
 */
import { type Rgba, rgba } from './rgba'

/** Reads what the host writes: "#AARRGGBB", "#RRGGBB" and "#RGB"; fails for everything else. */
export function parseARGBColor(text: string | null | undefined): Rgba {
  const color = text?.startsWith('#') ? readColor(text) : null
  if (color === null) throw new Error(`Invalid color value: ${text}`)
  return color
}

function readColor(text: string): Rgba | null {
  if (text.length === 9) {
    const alpha = leadingHexOf(text.slice(1, 3))
    // Unreadable alpha counts as opaque, while an unreadable channel rejects the text.
    return colorOf([text.slice(3, 5), text.slice(5, 7), text.slice(7, 9)], 1, alpha === null ? 1 : alpha / 255)
  }
  if (text.length === 7) return colorOf([text.slice(1, 3), text.slice(3, 5), text.slice(5, 7)], 1, 1)
  // One digit runs to 15, so the factor 17 takes F to 255.
  if (text.length === 4) return colorOf([text.slice(1, 2), text.slice(2, 3), text.slice(3, 4)], 255 / 15, 1)
  return null
}

function colorOf(channels: readonly [string, string, string], scale: number, alpha: number): Rgba | null {
  const [r, g, b] = [leadingHexOf(channels[0]), leadingHexOf(channels[1]), leadingHexOf(channels[2])]
  return r === null || g === null || b === null ? null : rgba(r * scale, g * scale, b * scale, alpha)
}

/** Only the leading hexadecimal digits count; null without one. */
function leadingHexOf(text: string): number | null {
  // The pattern keeps out signs, which parseInt would accept: "-1" gives null, "1G" gives 1.
  const digits = /^[0-9a-f]+/i.exec(text)?.[0]
  return digits === undefined ? null : Number.parseInt(digits, 16)
}

export function toARGBString({ r, g, b, a }: Rgba): string {
  return `#${pairOf(a * 255)}${pairOf(r)}${pairOf(g)}${pairOf(b)}`
}

export function toRGBAString({ r, g, b, a }: Rgba): string {
  return `#${pairOf(r)}${pairOf(g)}${pairOf(b)}${pairOf(a * 255)}`
}

function pairOf(value: number): string {
  // The mask wraps instead of limiting: 256 becomes "00".
  return (Math.round(value) & 255).toString(16).toUpperCase().padStart(2, '0')
}
