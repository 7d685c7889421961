import { contrastRatioBetween, type Hsl, hslToHex, pickReadableTextColor } from '../../toolkit/color/colorMath'

/** What body text needs to be read with ease. */
const MIN_TEXT_CONTRAST = 4.5

/** The color, or the nearest lighter or darker one on which the text color that is chosen automatically reads well. */
export function readableFillNear({ h, s, l }: Hsl, textColors: readonly string[]): string {
  for (let distance = 0; distance < 100; distance++) {
    for (const lightness of [l - distance, l + distance]) {
      if (lightness < 0 || lightness > 100) continue
      const fill = hslToHex({ h, s, l: lightness })
      if (contrastRatioBetween(fill, pickReadableTextColor(fill, textColors)) >= MIN_TEXT_CONTRAST) return fill
    }
  }
  return hslToHex({ h, s, l })
}
