/*
 * Turns a paper's name or its millimetres into whole CSS pixels, and pixels back into millimetres.
 * Names go through the table and sizes straight on; both then take the same rounding and the same
 * check.
 */
import type { Size } from '../../../basics/geometry/size'

const CSS_PX_PER_INCH = 96
const MM_PER_INCH = 25.4

/** Upright: width and height. */
export const PAPER_SIZES_MM = {
  A3: [297, 420],
  A4: [210, 297],
  A5: [148, 210],
  B4: [250, 353],
  B5: [176, 250],
  B4Jis: [257, 364],
  B5Jis: [182, 257],
  Letter: [216, 279],
  Legal: [216, 356],
  Executive: [184, 267],
  Folio: [216, 330],
  Roc16K: [197, 273],
  Postcard: [100, 148],
  PostcardDouble: [148, 200],
  Envelope10: [105, 241],
  EnvelopeC5: [162, 229],
  EnvelopeDL: [110, 220],
  EnvelopeMonarch: [98, 191],
} as const

export type PaperName = keyof typeof PAPER_SIZES_MM

export const mmToPx = (mm: number): number => Math.round((mm / MM_PER_INCH) * CSS_PX_PER_INCH)

/**
 * With the default, 794 pixels give 210 mm; `Math.ceil` gives 211, for a caller that must not get
 * less.
 */
export const pxToMm = (px: number, round = Math.round): number => round((px / CSS_PX_PER_INCH) * MM_PER_INCH)

/** In CSS pixels, from a name or from millimetres. Throws for a name or a size that is no paper. */
export function resolvePaperSize(pageSize: PaperName | Size): Size {
  // Own keys only, since every object inherits names such as `constructor`.
  if (typeof pageSize === 'string' && !Object.hasOwn(PAPER_SIZES_MM, pageSize)) {
    throw new Error(`Unknown page size: ${pageSize}`)
  }
  const [width, height] = typeof pageSize === 'string' ? PAPER_SIZES_MM[pageSize] : [pageSize.width, pageSize.height]
  const paper = { width: mmToPx(width), height: mmToPx(height) }
  // Checked after rounding, so 0.1 mm, which comes to 0 pixels, is refused like NaN or a negative
  // side.
  if (!Object.values(paper).every(side => Number.isFinite(side) && side > 0)) {
    throw new Error(`Invalid page size: ${width} × ${height} mm`)
  }
  return paper
}
