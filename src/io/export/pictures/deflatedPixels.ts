import type { Size } from '../../../basics/geometry/size'
import { compressInBackground } from './backgroundCompression'
import type { PixelFormat } from './pixelBytes'
import { rasterisePieces, type SVGPieces } from './rasterisedPieces'
import { EMPTY_PICTURE } from './sheetPicture'

/** The picture that pieces of SVG markup make at a scale, as a zlib stream of its rows, the top ones first. */
export async function deflatePixels(
  pieces: SVGPieces,
  scale: number,
  format: PixelFormat,
): Promise<Size & { readonly data: Uint8Array<ArrayBuffer> }> {
  const area = pieces.flat().reduce((sum, { contents }) => sum + contents.width * contents.height, 0)
  const compression = compressInBackground(format, area * scale ** 2)
  try {
    const size = await rasterisePieces(pieces, scale, compression.push)
    if (size.width === 0 || size.height === 0) throw new Error(EMPTY_PICTURE)
    return { ...size, data: await compression.finish() }
  } finally {
    compression.end()
  }
}
