/*
 * Gathers all drawings into one list of folder, name and finished SVG text. Drawings on a grid
 * pass through `svgOf` with the size of their folder, while addons and watermarks arrive as text
 * and are passed on unchanged.
 */
import { addons, watermarks } from './addons'
import { illustrations } from './illustrations'
import { markerSets } from './markerSets'
import { type Drawing, disc, svgOf } from './pen'
import { smileys } from './smileys'
import { stickers } from './stickers'
import { symbols } from './symbols'

interface Folder {
  readonly size: readonly [width: number, height: number]
  /**
   * Left out for markers, so `svgOf` falls back to 1; illustrations come out at 320 by 240.
   */
  readonly pixels?: number
  readonly drawings: Readonly<Record<string, Drawing>>
}

/** Pictures by their paths without extension. */
const folders: Readonly<Record<string, Folder>> = {
  markers: { size: [24, 24], drawings: onGround({ ...markerSets, ...smileys, ...symbols }) },
  illustrations: { size: [160, 120], pixels: 2, drawings: illustrations },
  stickers: { size: [48, 48], pixels: 2, drawings: stickers },
}

/** All that the host serves to the pages. */
export const pictures = [
  ...Object.entries(folders).flatMap(([folder, { size, pixels, drawings }]) =>
    Object.entries(drawings).map(([name, drawing]) => ({ folder, name, svg: svgOf(...size, drawing, pixels) })),
  ),
  ...Object.entries(addons).map(([name, svg]) => ({ folder: 'addons', name, svg })),
  ...Object.entries(watermarks).map(([name, svg]) => ({ folder: 'watermarks', name, svg })),
]

/** Markers overlap in a topic: each hides what lies behind it. */
function onGround(drawings: Folder['drawings']): Folder['drawings'] {
  // The white disc goes first and fills the whole width of the grid, so a badge of radius 11 keeps
  // a white rim of 1.
  return Object.fromEntries(
    Object.entries(drawings).map(([name, drawing]) => [name, [disc('white', 12, 12, 12), ...drawing]]),
  )
}
