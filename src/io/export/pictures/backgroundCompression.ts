import type { CompressionRequest } from './compressionWorker'
import CompressionWorker from './compressionWorker?worker&inline'
import type { PixelFormat } from './pixelBytes'
import { compressPixels, type PixelCompression } from './pixelCompression'
import { PIXELS_IN_BAND, type PixelRows } from './rasterisedPieces'

interface BackgroundCompression extends PixelCompression {
  /** To be called in any case: a worker lives until then. */
  end(): void
}

/**
 * Compresses while the page goes on to draw. Many hosts allow no workers, and not all of them say so: the page does it itself
 * unless a worker has answered by the time that the first rows come. What is drawn at once leaves nothing to do meanwhile.
 */
export function compressInBackground(format: PixelFormat, pixelCount: number): BackgroundCompression {
  const worker = pixelCount > PIXELS_IN_BAND ? startWorker() : null
  let isAtWork = false
  if (worker) {
    ask(worker, format).then(
      () => {
        isAtWork = true
      },
      () => {},
    )
  }
  let chosen: PixelCompression | null = null
  const choose = () => {
    chosen ??= worker && isAtWork ? compressByWorker(worker) : compressPixels(format)
    return chosen
  }
  return {
    push: rows => choose().push(rows),
    finish: () => choose().finish(),
    end: () => worker?.terminate(),
  }
}

function startWorker(): Worker | null {
  try {
    return new CompressionWorker()
  } catch {
    return null
  }
}

/** One part of the picture is compressed while the next one is drawn, and no more are waiting: they take much memory. */
function compressByWorker(worker: Worker): PixelCompression {
  let last: Promise<PixelRows['pixels'] | null> = Promise.resolve(null)
  return {
    async push(rows) {
      const { length } = rows.pixels
      const memory = await last
      last = ask(worker, rows, [rows.pixels.buffer])
      // Whoever waits for it next hears of a failure.
      last.catch(() => {})
      return memory ?? new Int32Array(length)
    },
    async finish() {
      await last
      return ask(worker, null)
    },
  }
}

function ask<Answer>(worker: Worker, request: CompressionRequest, transfer: Transferable[] = []): Promise<Answer> {
  return new Promise((resolve, reject) => {
    worker.onmessage = ({ data }) => resolve(data)
    worker.onerror = ({ message }) => reject(new Error(message))
    worker.postMessage(request, transfer)
  })
}
