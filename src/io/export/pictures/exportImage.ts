/*
 * Turns a request into the bytes of a PNG or a JPEG, both with a density of 72 times RASTER_SCALE.
 * The PNG is compressed from pieces, the JPEG from the markup of the whole.
 */
import { SVGToOtherType } from '../../../toolkit/bridge/rasterising'
import { bytesOfDataURL } from '../../../toolkit/bridge/resources'
import { withJPEGDensity } from './density'
import { encodePNG } from './encodePNG'
import { EMPTY_PICTURE, type PictureRequest, RASTER_SCALE, sheetPictureOf } from './sheetPicture'

/** A view unit is a point. */
const DOTS_PER_INCH = 72 * RASTER_SCALE
const JPEG_QUALITY = 0.92

export async function exportPNG(request: PictureRequest): Promise<Uint8Array<ArrayBuffer>> {
  const { pieces, isOpaque } = await sheetPictureOf(request, { padding: 40, liesOnWhite: false })
  return encodePNG(pieces, RASTER_SCALE, DOTS_PER_INCH, isOpaque)
}

export async function exportJPEG(request: PictureRequest): Promise<Uint8Array<ArrayBuffer>> {
  const { draw } = await sheetPictureOf(request, { padding: 50, liesOnWhite: true })
  // A canvas that cannot be encoded answers "data:,".
  const jpeg = bytesOfDataURL(await SVGToOtherType(await draw(), RASTER_SCALE, undefined, 'image/jpeg', JPEG_QUALITY))
  // Has to come before the density is written: put into an empty file, the 18 bytes of the header
  // would start at index 2 of an array of 18 and overrun it.
  if (jpeg.length === 0) throw new Error(EMPTY_PICTURE)
  return withJPEGDensity(jpeg, DOTS_PER_INCH)
}
