import { concatTransformationMatrix, drawObject, PDFDocument } from '@cantoo/pdf-lib'
import { deflatePixels } from './deflatedPixels'
import { type PictureRequest, RASTER_SCALE, sheetPictureOf } from './sheetPicture'

/** One page, a point for each view unit, that a picture of the sheet fills. */
export async function exportPdf(request: PictureRequest): Promise<Uint8Array<ArrayBuffer>> {
  const { pieces, width, height } = await sheetPictureOf(request, { padding: 40, liesOnWhite: true })
  // Not by way of a PNG, which the writer would decode and encode anew.
  const pixels = await deflatePixels(pieces, RASTER_SCALE, 'rgb')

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
