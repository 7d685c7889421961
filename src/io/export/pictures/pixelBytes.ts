import type { PixelRows } from './rasterisedPieces'

/** How the pixels of a file are stored, before they are compressed: each row as it is or `filtered`, with or without alpha. */
export type PixelFormat = 'rgb' | 'filteredRGB' | 'filteredRGBA'

/** Answers bytes that last until the next rows. */
export type PixelWriter = (rows: PixelRows) => Uint8Array<ArrayBuffer>

export const pixelWriters: { readonly [Format in PixelFormat]: () => PixelWriter } = {
  rgb: () => withoutAlpha,
  filteredRGB: () => makeRowFilter(3),
  filteredRGBA: () => makeRowFilter(4),
}

/** Every row is stored as differences to the pixels on their left, which photos are far smaller by. */
const SUBTRACTED_LEFT = 1

/** New memory for every part of a picture takes longer than the work. */
function makeRowFilter(bytesInPixel: number): PixelWriter {
  let memory = new Uint8Array()
  return ({ pixels, width, height }) => {
    const length = height * (1 + bytesInPixel * width)
    if (memory.length < length) memory = new Uint8Array(length)
    memory.fill(0)
    let [from, to] = [0, 0]
    for (let row = 0; row < height; row++) {
      memory[to++] = SUBTRACTED_LEFT
      let left = 0
      for (let column = 0; column < width; column++, to += bytesInPixel) {
        const pixel = pixels[from++]!
        if (pixel === left) continue
        for (let byte = 0; byte < bytesInPixel; byte++) memory[to + byte] = (pixel >> (8 * byte)) - (left >> (8 * byte))
        left = pixel
      }
    }
    return memory.subarray(0, length)
  }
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
