import { concatTransformationMatrix, drawObject, PDFDocument } from '@cantoo/pdf-lib'
import { deflatePixels } from './deflatedPixels'
import { type PictureRequest, RASTER_SCALE, sheetPictureOf } from './sheetPicture'

/** One page, a point for each view unit, that a picture of the sheet fills. */
export async function exportPdf(request: PictureRequest): Promise<Uint8Array> {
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

/** The red, green and blue bytes alone. */
export function withoutAlpha({ data }: ImageData): Uint8Array<ArrayBuffer> {
  const rgb = new Uint8Array((data.length / 4) * 3)
  for (let from = 0, to = 0; from < data.length; from += 4, to += 3) {
    rgb[to] = data[from] ?? 0
    rgb[to + 1] = data[from + 1] ?? 0
    rgb[to + 2] = data[from + 2] ?? 0
  }
  return rgb
}
