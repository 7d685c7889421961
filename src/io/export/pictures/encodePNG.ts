import type { SVGPiece } from '../../../toolkit/bridge/rasterising'
import { deflatePixels } from './deflatedPixels'
import { pngChunk } from './density'

const SIGNATURE = [0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]

/** Eight bits for each of red, green, blue and alpha; the only ways to compress and to filter; not interlaced. */
const PIXEL_FORMAT = [8, 6, 0, 0, 0]

/** Every row is stored as differences to the pixels on their left, which lines and texts are smaller by. */
const SUBTRACTED_LEFT = 1

/** The picture that pieces of SVG markup make at a scale. The canvas's own encoder would hold up the page until it is done. */
export async function encodePNG(pieces: readonly SVGPiece[], scale: number): Promise<Uint8Array<ArrayBuffer>> {
  const { width, height, data } = await deflatePixels(pieces, scale, makeRowFilter())
  const size = new Uint8Array(8)
  new DataView(size.buffer).setUint32(0, width)
  new DataView(size.buffer).setUint32(4, height)
  const file = new Blob([
    new Uint8Array(SIGNATURE),
    pngChunk('IHDR', new Uint8Array([...size, ...PIXEL_FORMAT])),
    pngChunk('IDAT', data),
    pngChunk('IEND', new Uint8Array()),
  ])
  return new Uint8Array(await file.arrayBuffer())
}

/** What it answers lasts until it is called again: new memory for every part of a picture takes longer than the work. */
function makeRowFilter(): (rows: ImageData) => Uint8Array<ArrayBuffer> {
  let memory = new Uint8Array()
  return ({ data, width, height }) => {
    const pixels = new Int32Array(data.buffer, data.byteOffset, width * height)
    const differences = new Int32Array(width)
    const bytes = new Uint8Array(differences.buffer)
    const length = height * (1 + 4 * width)
    if (memory.length < length) memory = new Uint8Array(length)
    for (let row = 0; row < height; row++) {
      let left = 0
      for (let column = 0; column < width; column++) {
        const pixel = pixels[row * width + column]!
        differences[column] = subtractBytes(pixel, left)
        left = pixel
      }
      const start = row * (1 + 4 * width)
      memory[start] = SUBTRACTED_LEFT
      memory.set(bytes, start + 1)
    }
    return memory.subarray(0, length)
  }
}

// As a signed number, like the pixels: others are ten times as slow.
const HIGHEST_BITS = 0x80808080 | 0

/** Each of the four bytes by itself: the highest bits are kept out of the way, so that none borrows from the next. */
function subtractBytes(from: number, value: number): number {
  return (((from | HIGHEST_BITS) - (value & ~HIGHEST_BITS)) | 0) ^ ((from ^ ~value) & HIGHEST_BITS)
}
