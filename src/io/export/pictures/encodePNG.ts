import type { SVGPieces } from '../../../toolkit/bridge/rasterising'
import { deflatePixels } from './deflatedPixels'

const SIGNATURE = new Uint8Array([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a])

/** Eight bits for each of red, green, blue and alpha; the only ways to compress and to filter; not interlaced. */
const PIXEL_FORMAT = [8, 6, 0, 0, 0]

/** Every row is stored as differences to the pixels on their left, which lines and texts are smaller by. */
const SUBTRACTED_LEFT = 1

const INCHES_PER_METRE = 39.3701
const UNIT_IS_METRE = 1

/** The picture that pieces of SVG markup make at a scale. The canvas's own encoder would hold up the page until it is done. */
export async function encodePNG(
  pieces: SVGPieces,
  scale: number,
  dotsPerInch: number,
): Promise<Uint8Array<ArrayBuffer>> {
  const { width, height, data } = await deflatePixels(pieces, scale, makeRowFilter())
  const dotsPerMetre = Math.floor(dotsPerInch * INCHES_PER_METRE)
  const file = new Blob([
    SIGNATURE,
    ...chunkOf('IHDR', new Uint8Array([...bigEndian(width, height), ...PIXEL_FORMAT])),
    ...chunkOf('pHYs', new Uint8Array([...bigEndian(dotsPerMetre, dotsPerMetre), UNIT_IS_METRE])),
    ...chunkOf('IDAT', data),
    ...chunkOf('IEND', new Uint8Array()),
  ])
  return new Uint8Array(await file.arrayBuffer())
}

/** A piece of the file: its length, its type, what it holds and a checksum. */
function chunkOf(type: string, data: Uint8Array<ArrayBuffer>): readonly Uint8Array<ArrayBuffer>[] {
  const name = new TextEncoder().encode(type)
  return [bigEndian(data.length), name, data, bigEndian(~addToChecksum(addToChecksum(~0, name), data))]
}

function bigEndian(...values: readonly number[]): Uint8Array<ArrayBuffer> {
  const view = new DataView(new ArrayBuffer(4 * values.length))
  for (const [index, value] of values.entries()) view.setUint32(4 * index, value)
  return new Uint8Array(view.buffer)
}

/** What each byte adds to a checksum (CRC-32). */
const remainders = Int32Array.from({ length: 256 }, (_, byte) => {
  let remainder = byte
  for (let bit = 0; bit < 8; bit++) remainder = (remainder >>> 1) ^ (remainder & 1 ? 0xedb88320 : 0)
  return remainder
})

function addToChecksum(checksum: number, bytes: Uint8Array): number {
  let result = checksum
  for (let index = 0; index < bytes.length; index++) {
    result = (result >>> 8) ^ remainders[(result ^ bytes[index]!) & 0xff]!
  }
  return result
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
