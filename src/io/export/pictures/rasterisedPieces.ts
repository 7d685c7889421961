import { bottomOf, type Rect, rightOf, scaleRect } from '../../../basics/geometry/rect'
import type { Size } from '../../../basics/geometry/size'
import { clamp } from '../../../basics/numbers'
import { nextTick } from '../../../toolkit/async/runners'
import { makeCanvasLimits, testCanvasSupportMaxSize } from '../../../toolkit/bridge/canvasLimits'
import { loadSVG, recalcCanvasScaleByLimit } from '../../../toolkit/bridge/rasterising'

/** A part of a large picture is drawn at once that takes a fraction of a second. */
export const PIXELS_IN_BAND = 2 ** 23

/** A part of a picture, as markup of the size of the whole. */
export interface SVGPiece {
  /** Asked for one by one: to make and to read the markup of a large picture takes seconds. */
  readonly draw: () => Promise<string>
  /** In the markup's coordinates; what lies around looks like the edge of this. */
  readonly contents: Rect
}

/** Rows of equal height from the top, each of them in pieces of equal width from the left. */
export type SVGPieces = readonly (readonly SVGPiece[])[]

export interface PixelRows {
  /** Four bytes each: red, green, blue and alpha. What follows the rows means nothing. */
  readonly pixels: Int32Array<ArrayBuffer>
  readonly width: number
  readonly height: number
}

/**
 * Draws a picture at a multiple of its own size, or as large as it can, and passes on the pixels from the top to the
 * bottom: some rows at a time, so that the page gets to work in between and the whole is never in memory. Who takes them
 * answers memory of the same length for the next ones.
 */
export async function rasterisePieces(
  pieces: SVGPieces,
  scale: number,
  take: (rows: PixelRows) => Promise<PixelRows['pixels']>,
): Promise<Size> {
  const ctx = document.createElement('canvas').getContext('2d', { willReadFrequently: true })
  if (!ctx) throw new Error('Failed to create canvas context')
  let size: Size | null = null
  let memory = new Int32Array()
  let loading = loadPieces(pieces[0])
  for (const index of pieces.keys()) {
    const loaded = await loading
    // While somebody takes the rows of these.
    loading = loadPieces(pieces[index + 1])
    loading.catch(() => {})
    if (loaded[0]) size ??= await usableSizeOf(loaded[0].image, scale)
    if (!size) continue
    const { width, height } = size
    const end = Math.floor((height * (index + 1)) / pieces.length)
    const bandHeight = Math.min(height, Math.ceil(PIXELS_IN_BAND / width))
    if (memory.length === 0) memory = new Int32Array(width * bandHeight)
    for (let top = Math.floor((height * index) / pieces.length); top < end; top += bandHeight) {
      const rowCount = Math.min(bandHeight, end - top)
      for (const [column, piece] of loaded.entries()) {
        const left = Math.floor((width * column) / loaded.length)
        const right = Math.floor((width * (column + 1)) / loaded.length)
        drawPiece(ctx, piece, size, { x: left, y: top, width: right - left, height: rowCount }, memory)
        await nextTask()
      }
      memory = await take({ pixels: memory, width, height: rowCount })
      await nextTask()
    }
  }
  ctx.canvas.width = ctx.canvas.height = 0
  return size ?? { width: 0, height: 0 }
}

async function loadPieces(row: readonly SVGPiece[] = []): Promise<readonly LoadedPiece[]> {
  const loaded: LoadedPiece[] = []
  for (const { draw, contents } of row) {
    await nextTask()
    const markup = await draw()
    await nextTask()
    loaded.push({ image: await loadSVG(markup), contents })
  }
  return loaded
}

interface LoadedPiece {
  readonly image: HTMLImageElement
  readonly contents: Rect
}

/** Puts what a piece shows in some place of the picture into the memory, which begins with the place's first row. */
function drawPiece(
  ctx: CanvasRenderingContext2D,
  { image, contents }: LoadedPiece,
  size: Size,
  place: Rect,
  memory: Int32Array,
): void {
  const { canvas } = ctx
  const [xScale, yScale] = [size.width / image.width, size.height / image.height]
  // No more than that: to read pixels takes longer than to draw them.
  const part = wholePixelsOf(scaleRect(contents, xScale, yScale), place)
  // With every new size it gets new memory.
  if (canvas.width < part.width) canvas.width = part.width
  if (canvas.height < part.height) canvas.height = part.height
  ctx.resetTransform()
  ctx.clearRect(0, 0, part.width, part.height)
  ctx.setTransform(xScale, 0, 0, yScale, -part.x, -part.y)
  ctx.drawImage(image, 0, 0)
  const pixels = new Int32Array(ctx.getImageData(0, 0, part.width, part.height).data.buffer)
  for (let row = 0; row < place.height; row++) {
    const start = row * size.width
    const first = clamp(place.y + row - part.y, 0, part.height - 1) * part.width
    const last = first + part.width - 1
    memory.fill(pixels[first]!, start + place.x, start + part.x)
    memory.set(pixels.subarray(first, last + 1), start + part.x)
    memory.fill(pixels[last]!, start + rightOf(part), start + rightOf(place))
  }
}

/** Those of the contents that lie in the place, but one at least: it shows how the rest looks. */
function wholePixelsOf(contents: Rect, place: Rect): Rect {
  const x = clamp(Math.floor(contents.x), place.x, rightOf(place) - 1)
  const y = clamp(Math.floor(contents.y), place.y, bottomOf(place) - 1)
  const right = clamp(Math.ceil(rightOf(contents)), x + 1, rightOf(place))
  const bottom = clamp(Math.ceil(bottomOf(contents)), y + 1, bottomOf(place))
  return { x, y, width: right - x, height: bottom - y }
}

const LARGEST_SIDE = 65535
const LARGEST_AREA = 16384 ** 2

/** To try out a canvas of a gigabyte takes seconds. Those that hold so many pixels hold far more. */
const PIXELS_TRIED_OUT = 2 ** 25

/** No canvas has to hold the whole picture. */
const limits = makeCanvasLimits((width, height) => {
  if (Math.max(width, height) > LARGEST_SIDE || width * height > LARGEST_AREA) return false
  return testCanvasSupportMaxSize(width, Math.min(height, Math.ceil(PIXELS_TRIED_OUT / width)))
})

async function usableSizeOf({ width, height }: Size, scale: number): Promise<Size> {
  const usableScale = await recalcCanvasScaleByLimit(width, height, scale, limits)
  return { width: Math.floor(width * usableScale), height: Math.floor(height * usableScale) }
}

const nextTask = () => new Promise<void>(nextTick)
