import { SVGToOtherType } from '../../../toolkit/bridge/rasterising'
import { bytesOfDataURL } from '../../../toolkit/bridge/resources'
import { withJPEGDensity, withPNGDensity } from './density'
import { EMPTY_PICTURE, type PictureRequest, RASTER_SCALE, sheetPictureOf } from './sheetPicture'

/** A view unit is a point. */
const DOTS_PER_INCH = 72 * RASTER_SCALE
const JPEG_QUALITY = 0.92

export async function exportPNG(request: PictureRequest): Promise<Uint8Array> {
  const { markup } = await sheetPictureOf(request, { padding: 40, liesOnWhite: false })
  return withPNGDensity(await encoded(markup, 'image/png'), DOTS_PER_INCH)
}

export async function exportJPEG(request: PictureRequest): Promise<Uint8Array> {
  const { markup } = await sheetPictureOf(request, { padding: 50, liesOnWhite: true })
  return withJPEGDensity(await encoded(markup, 'image/jpeg', JPEG_QUALITY), DOTS_PER_INCH)
}

async function encoded(markup: string, type: string, quality?: number): Promise<Uint8Array> {
  // A canvas that cannot be encoded answers "data:,".
  const bytes = bytesOfDataURL(await SVGToOtherType(markup, RASTER_SCALE, undefined, type, quality))
  if (bytes.length === 0) throw new Error(EMPTY_PICTURE)
  return bytes
}
