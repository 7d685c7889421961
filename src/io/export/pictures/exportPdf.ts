import { concatTransformationMatrix, drawObject, PDFDocument } from '@cantoo/pdf-lib'
import { deflatePixels } from './deflatedPixels'
import { type PictureRequest, RASTER_SCALE, sheetPictureOf } from './sheetPicture'

/** One page, a point for each view unit, that a picture of the sheet fills. */
export async function exportPdf(request: PictureRequest): Promise<Uint8Array<ArrayBuffer>> {
  const { pieces, width, height } = await sheetPictureOf(request, { padding: 40, liesOnWhite: true })
  // Not by way of a PNG, which the writer would decode and encode anew.
  const pixels = await deflatePixels(pieces, RASTER_SCALE, withoutAlpha)

  const pdf = await PDFDocument.create()
  const image = pdf.context.stream(pixels.data, {
    Type: 'XObject',
    Subtype: 'Image',
    Width: pixels.width,
    Height: pixels.height,
    ColorSpace: 'DeviceRGB',
    BitsPerComponent: 8,
    Filter: 'FlateDecode',
  })
  const page = pdf.addPage([width, height])
  const name = page.node.newXObject('Image', pdf.context.register(image))
  page.pushOperators(concatTransformationMatrix(width, 0, 0, height, 0, 0), drawObject(name))
  return pdf.save()
}

/** The red, green and blue bytes alone, in the memory of the picture itself. */
export function withoutAlpha({ data }: ImageData): Uint8Array<ArrayBuffer> {
  const bytes = new Uint8Array(data.buffer, data.byteOffset, data.length)
  let to = 0
  for (let from = 0; from < bytes.length; from += 4) {
    bytes[to++] = bytes[from]!
    bytes[to++] = bytes[from + 1]!
    bytes[to++] = bytes[from + 2]!
  }
  return bytes.subarray(0, to)
}
