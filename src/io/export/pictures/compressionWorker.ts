import type { PixelFormat } from './pixelBytes'
import { compressPixels, type PixelCompression } from './pixelCompression'
import type { PixelRows } from './rasterisedPieces'

/** In this order: the format, rows of the picture, and null for its end. Each gets an answer before the next is sent. */
export type CompressionRequest = PixelFormat | PixelRows | null

let compression: PixelCompression

self.onmessage = async ({ data: request }: MessageEvent<CompressionRequest>) => {
  try {
    if (typeof request === 'string') {
      compression = compressPixels(request)
      self.postMessage(null)
    } else {
      const answer = request ? await compression.push(request) : await compression.finish()
      self.postMessage(answer, { transfer: [answer.buffer] })
    }
  } catch (error) {
    // Tells the page.
    reportError(error)
  }
}
