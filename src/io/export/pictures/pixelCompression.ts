import { Zlib } from 'fflate'
import { type PixelFormat, pixelWriters } from './pixelBytes'
import type { PixelRows } from './rasterisedPieces'

/** Makes a zlib stream of a picture's rows. */
export interface PixelCompression {
  /** Takes the memory of the rows, and answers memory of that length for the next ones. */
  push(rows: PixelRows): Promise<PixelRows['pixels']>
  finish(): Promise<Uint8Array<ArrayBuffer>>
}

/** Holds up the thread that it runs in. */
export function compressPixels(format: PixelFormat): PixelCompression {
  const bytesOf = pixelWriters[format]()
  // The browser's own compression is several times as fast; the oldest browsers don't have it.
  const { push, finish } = typeof CompressionStream === 'undefined' ? deflateByLibrary() : deflateByBrowser()
  return {
    async push(rows) {
      await push(bytesOf(rows))
      return rows.pixels
    },
    finish,
  }
}

interface Deflating {
  push(bytes: Uint8Array<ArrayBuffer>): Promise<void>
  finish(): Promise<Uint8Array<ArrayBuffer>>
}

function deflateByBrowser(): Deflating {
  const { readable, writable } = new CompressionStream('deflate')
  const writer = writable.getWriter()
  const result = new Response(readable).arrayBuffer()
  return {
    push: bytes => writer.write(bytes),
    async finish() {
      await writer.close()
      return new Uint8Array(await result)
    },
  }
}

function deflateByLibrary(): Deflating {
  const chunks: Uint8Array<ArrayBuffer>[] = []
  const stream = new Zlib(chunk => chunks.push(chunk.slice()))
  return {
    push: async bytes => stream.push(bytes),
    async finish() {
      stream.push(new Uint8Array(0), true)
      return new Uint8Array(await new Blob(chunks).arrayBuffer())
    },
  }
}
