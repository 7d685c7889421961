import type { PixelRows } from '../../../toolkit/bridge/rasterising'

/** How the pixels of a file are stored, before they are compressed. */
export type PixelFormat = 'filtered' | 'opaque'

/** Answers bytes that last until the next rows. */
export type PixelWriter = (rows: PixelRows) => Uint8Array<ArrayBuffer>

export const pixelWriters: { readonly [Format in PixelFormat]: () => PixelWriter } = {
  filtered: makeRowFilter,
  opaque: () => withoutAlpha,
}

/** Every row is stored as differences to the pixels on their left, which lines and texts are smaller by. */
const SUBTRACTED_LEFT = 1

/** Red, green, blue and alpha. New memory for every part of a picture takes longer than the work. */
function makeRowFilter(): PixelWriter {
  let memory = new Uint8Array()
  return ({ pixels, width, height }) => {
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

/** The red, green and blue bytes alone, in the memory of the picture itself. */
function withoutAlpha({ pixels, width, height }: PixelRows): Uint8Array<ArrayBuffer> {
  const bytes = new Uint8Array(pixels.buffer, pixels.byteOffset, 4 * width * height)
  let to = 0
  for (let from = 0; from < bytes.length; from += 4) {
    bytes[to++] = bytes[from]!
    bytes[to++] = bytes[from + 1]!
    bytes[to++] = bytes[from + 2]!
  }
  return bytes.subarray(0, to)
}
