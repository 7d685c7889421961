import { Zlib } from 'fflate'
import type { Surface } from '../../../toolkit/bridge/rasterising'
import type { Size } from '../../../toolkit/geometry/size'
import { EMPTY_PICTURE } from './sheetPicture'

/** Read at a time, so that the picture is never in memory twice. */
const PIXELS_IN_BAND = 2 ** 20

/** The red, green and blue bytes of all rows, top first, as a zlib stream. */
export function deflatedPixelsOf({ canvas: { width, height }, ctx }: Surface): Size & { readonly data: Blob } {
  if (width === 0 || height === 0) throw new Error(EMPTY_PICTURE)
  const chunks: Uint8Array<ArrayBuffer>[] = []
  const stream = new Zlib(chunk => chunks.push(chunk.slice()))
  const bandHeight = Math.ceil(PIXELS_IN_BAND / width)
  for (let top = 0; top < height; top += bandHeight) {
    const { data } = ctx.getImageData(0, top, width, Math.min(bandHeight, height - top))
    stream.push(withoutAlpha(data), top + bandHeight >= height)
  }
  return { width, height, data: new Blob(chunks) }
}

function withoutAlpha(rgba: Uint8ClampedArray): Uint8Array {
  const rgb = new Uint8Array((rgba.length / 4) * 3)
  for (let from = 0, to = 0; from < rgba.length; from += 4, to += 3) {
    rgb[to] = rgba[from] ?? 0
    rgb[to + 1] = rgba[from + 1] ?? 0
    rgb[to + 2] = rgba[from + 2] ?? 0
  }
  return rgb
}
