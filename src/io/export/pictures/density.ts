// Writes into a picture's file how many of its pixels make an inch, in place of what it says.

const INCHES_PER_METRE = 39.3701

/** The signature and the chunk "IHDR", which every PNG begins with. */
const PNG_HEADER_LENGTH = 33
/** Its length, its type and its checksum. */
const CHUNK_FRAME_LENGTH = 12

export function withPNGDensity(png: Uint8Array, dotsPerInch: number): Uint8Array {
  const pixelsPerMetre = bigEndian(Math.floor(dotsPerInch * INCHES_PER_METRE), 4)
  const unitIsMetre = 1
  const data = [...pixelsPerMetre, ...pixelsPerMetre, unitIsMetre]
  const chunk = pngChunk('pHYs', new Uint8Array(data))

  const view = new DataView(png.buffer, png.byteOffset, png.length)
  for (let start = PNG_HEADER_LENGTH; start < png.length; start += CHUNK_FRAME_LENGTH + view.getUint32(start)) {
    if (holds(png, start + 4, 'pHYs')) return spliced(png, start, chunk.length, chunk)
  }
  return spliced(png, PNG_HEADER_LENGTH, 0, chunk)
}

/** A piece of a PNG: its length, its type, what it holds and a checksum. */
export function pngChunk(type: string, data: Uint8Array): Uint8Array<ArrayBuffer> {
  const chunk = new Uint8Array(CHUNK_FRAME_LENGTH + data.length)
  chunk.set([...bigEndian(data.length, 4), ...bytesOf(type)])
  chunk.set(data, 8)
  chunk.set(bigEndian(crc32(chunk.subarray(4, 8 + data.length)), 4), 8 + data.length)
  return chunk
}

/** The JFIF header follows the two bytes that every JPEG begins with. */
export function withJPEGDensity(jpeg: Uint8Array, dotsPerInch: number): Uint8Array {
  const unitIsInch = 1
  const density = [unitIsInch, ...bigEndian(dotsPerInch, 2), ...bigEndian(dotsPerInch, 2)]
  if (holds(jpeg, 6, 'JFIF\0')) return spliced(jpeg, 13, density.length, density)
  const [version, noThumbnail] = [bigEndian(0x0101, 2), bigEndian(0, 2)]
  return spliced(jpeg, 2, 0, [0xff, 0xe0, 0, 16, ...bytesOf('JFIF\0'), ...version, ...density, ...noThumbnail])
}

const bytesOf = (text: string) => new TextEncoder().encode(text)

const holds = (file: Uint8Array, start: number, text: string) =>
  bytesOf(text).every((byte, index) => file[start + index] === byte)

const bigEndian = (value: number, length: number) =>
  Array.from({ length }, (_, index) => (value >>> (8 * (length - 1 - index))) & 0xff)

function spliced(file: Uint8Array, start: number, removedCount: number, inserted: ArrayLike<number>): Uint8Array {
  const result = new Uint8Array(file.length - removedCount + inserted.length)
  result.set(file.subarray(0, start))
  result.set(inserted, start)
  result.set(file.subarray(start + removedCount), start + inserted.length)
  return result
}

function crc32(bytes: Uint8Array): number {
  let crc = ~0
  for (const byte of bytes) {
    crc ^= byte
    for (let bit = 0; bit < 8; bit++) crc = (crc >>> 1) ^ (crc & 1 ? 0xedb88320 : 0)
  }
  return ~crc
}
