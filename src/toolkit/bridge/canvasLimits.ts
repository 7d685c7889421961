import type { Size } from '../../basics/geometry/size'
import { nextTick } from '../async/runners'

// Browsers don't tell how large a canvas may be: one that is too large just stays empty. So canvases are tried out.

/** Whether a canvas of that size can be drawn on. */
export function testCanvasSupportMaxSize(width: number, height: number): boolean {
  const canvas = document.createElement('canvas')
  canvas.width = width
  canvas.height = height
  try {
    const context = canvas.getContext('2d')
    if (!context) return false
    const x = canvas.width - 1
    const y = canvas.height - 1
    context.fillRect(x, y, 1, 1)
    return context.getImageData(x, y, 1, 1).data[3] !== 0
  } catch {
    return false
  } finally {
    // Gives the memory back at once instead of with the next garbage collection.
    canvas.width = 0
    canvas.height = 0
  }
}

/** Limits of known engines and devices, and steps down from there. */
const sides = [65535, 32767, 16384, 11180, 8192, 4096, 2048, 1024]
const squareSides = [23168, 16384, 14188, 11402, 11180, 10836, 8192, 6826, 5792, 4096, 2048, 1024]

export interface CanvasLimits {
  isUsable(width: number, height: number): boolean
  /** Each as the size of a canvas that works. */
  largestWidth(): Promise<Size>
  largestHeight(): Promise<Size>
  largestArea(): Promise<Size>
}

/** What the largest usable sizes are. Each answer is found once. */
export function makeCanvasLimits(isUsable: CanvasLimits['isUsable']): CanvasLimits {
  return {
    isUsable,
    largestWidth: remembered(() => firstUsable(sides.map(side => ({ width: side, height: 1 })))),
    largestHeight: remembered(() => firstUsable(sides.map(side => ({ width: 1, height: side })))),
    largestArea: remembered(() => firstUsable(squareSides.map(side => ({ width: side, height: side })))),
  }

  async function firstUsable(sizes: readonly Size[]): Promise<Size> {
    for (const size of sizes) {
      if (isUsable(size.width, size.height)) return size
      // Large canvases take long to try: the page gets to work in between.
      await new Promise<void>(nextTick)
    }
    return { width: 1, height: 1 }
  }
}

function remembered<Value>(find: () => Promise<Value>): () => Promise<Value> {
  let found: Promise<Value> | null = null
  return () => {
    found ??= find()
    return found
  }
}
