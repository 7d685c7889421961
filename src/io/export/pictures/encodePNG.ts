import { deflatePixels } from './deflatedPixels'
import type { SVGPieces } from './rasterisedPieces'

const SIGNATURE = new Uint8Array([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a])

const BITS_IN_COLOR = 8
const RGB = 2
const RGBA = 6
/** The only ways to compress and to filter; not interlaced. */
const METHODS = [0, 0, 0]

const INCHES_PER_METRE = 39.3701
const UNIT_IS_METRE = 1

/**
 * The picture that pieces of SVG markup make at a scale, without its alpha where it is opaque. The canvas's own encoder would hold
 * up the page until it is done.
 */
export async function encodePNG(
  pieces: SVGPieces,
  scale: number,
  dotsPerInch: number,
  isOpaque: boolean,
): Promise<Uint8Array<ArrayBuffer>> {
  const { width, height, data } = await deflatePixels(pieces, scale, isOpaque ? 'filteredRGB' : 'filteredRGBA')
  const pixelFormat = [BITS_IN_COLOR, isOpaque ? RGB : RGBA, ...METHODS]
  const dotsPerMetre = Math.floor(dotsPerInch * INCHES_PER_METRE)
  const file = new Blob([
    SIGNATURE,
    ...chunkOf('IHDR', new Uint8Array([...bigEndian(width, height), ...pixelFormat])),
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
