import { relativeLuminance } from '../../toolkit/color/colorMath'
import { type Rgba, rgba } from '../../toolkit/color/rgba'

/** Of textures and watermarks on a white sheet, and where the sheet has no color. */
export const DEFAULT_TEXTURE_COLOR: Rgba = Object.freeze(rgba(217, 221, 229))

const NEARLY_WHITE = 240
const DARKER_BY = 34
const LIGHTER_BY = 40

/** A color that just shows on the background: darker on light ones, lighter on dark ones. */
export function textureColorForBackground(background: Rgba | null): Rgba | null {
  if (background === null) return null
  const { r, g, b } = background
  if (Math.min(r, g, b) >= NEARLY_WHITE) return DEFAULT_TEXTURE_COLOR
  const shifted =
    relativeLuminance(background) >= 0.5
      ? (channel: number) => Math.max(0, Math.round(channel - DARKER_BY))
      : (channel: number) => Math.min(255, Math.round(channel + LIGHTER_BY))
  return rgba(shifted(r), shifted(g), shifted(b))
}
