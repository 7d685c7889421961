/*
 * Encodes a picture of 9000 by 1000 pixels while stubs replace the page's Worker and, where a file
 * results, has the browser decode it and compares 16 pixels. Stubs that extend Worker enter
 * themselves in a shared list, where the tests read how much was posted to them and whether they
 * were terminated.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { encodePNG } from './encodePNG'

const workers: WatchedWorker[] = []

class WatchedWorker extends Worker {
  readonly requests: unknown[] = []
  readonly answer = new Promise(resolve => this.addEventListener('message', resolve, { once: true }))
  isEnded = false

  constructor(...settings: ConstructorParameters<typeof Worker>) {
    super(...settings)
    workers.push(this)
  }
  override postMessage(request: unknown, transfer: unknown): void {
    this.requests.push(request)
    super.postMessage(request, transfer as Transferable[])
  }
  override terminate(): void {
    this.isEnded = true
    super.terminate()
  }
}

class ForbiddenWorker {
  constructor() {
    throw new Error('No workers here')
  }
}

class FailingWorker extends WatchedWorker {
  constructor() {
    super('data:text/javascript,throw 1')
  }
}

/**
 * An empty script loads without an error, so nothing but the lack of a message tells that it will
 * not answer.
 */
class SilentWorker extends WatchedWorker {
  constructor() {
    super('data:text/javascript,')
  }
}

// A worker left in the list would be workers[0] for the next test and spoil its counts.
afterEach(() => {
  vi.unstubAllGlobals()
  workers.length = 0
})

// So large that it is drawn in several steps. The left half is transparent.
const [width, height] = [9000, 1000]
const markup =
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">` +
  '<rect x="4500" width="4500" height="500" fill="#123456"/><rect x="4500" y="500" width="4500" height="500" fill="red"/></svg>'
const encode = (draw: () => Promise<string>, isOpaque = false) =>
  encodePNG([[{ draw, contents: { x: 0, y: 0, width, height } }]], 1, 144, isOpaque)

async function colorsOf(png: Uint8Array<ArrayBuffer>): Promise<number[][]> {
  const context = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true })!
  context.drawImage(await createImageBitmap(new Blob([png])), 0, 0)
  // Column by column, in the order of colors: two columns in each half, and in each the first and
  // last row of both rectangles.
  const places = [0, 4499, 4500, 8999].flatMap(x => [0, 499, 500, 999].map(y => [x, y] as const))
  return places.map(([x, y]) => Array.from(context.getImageData(x, y, 1, 1).data))
}

/**
 * One array, which fill puts into colors eight times: the opaque case finds those places by
 * identity, not by value.
 */
const nothing = [0, 0, 0, 0]
const blue = [0x12, 0x34, 0x56, 255]
const red = [255, 0, 0, 255]
const colors = [...Array(8).fill(nothing), blue, blue, red, red, blue, blue, red, red]

it('compresses beside the page', async () => {
  vi.stubGlobal('Worker', WatchedWorker)
  const draw = async () => {
    // Holds the markup back until the worker has answered, so that no rows exist before.
    await workers[0]?.answer
    return markup
  }
  expect(await colorsOf(await encode(draw))).toEqual(colors)
  expect(workers.map(({ requests, isEnded }) => [requests.length, isEnded])).toEqual([[4, true]])
})

it.each([
  ['are forbidden', { Worker: ForbiddenWorker }],
  ['fail', { Worker: FailingWorker }],
  ['never answer', { Worker: SilentWorker }],
  ['are forbidden and the browser is old', { Worker: ForbiddenWorker, CompressionStream: undefined }],
])('makes the same picture where workers %s', async (_, globals) => {
  for (const [name, value] of Object.entries(globals)) vi.stubGlobal(name, value)
  expect(await colorsOf(await encode(async () => markup))).toEqual(colors)
  // A constructor that throws leaves the list empty, and this holds by itself.
  expect(workers.every(({ requests, isEnded }) => requests.length === 1 && isEnded)).toBe(true)
})

// The error leaves deflatePixels through its finally, which ends the compression.
it('leaves no worker behind when the picture cannot be drawn', async () => {
  vi.stubGlobal('Worker', WatchedWorker)
  await expect(encode(async () => 'no picture')).rejects.toThrow('The image cannot be loaded')
  expect(workers.map(({ isEnded }) => isEnded)).toEqual([true])
})

it('leaves out the alpha of an opaque picture', async () => {
  // Goes beneath the others, as replace changes the first match alone. Without it the left half,
  // stored as zeros without alpha, would be black.
  const opaque = markup.replace('<rect', '<rect width="4500" height="1000" fill="white"/><rect')
  const png = await encode(async () => opaque, true)
  expect(await colorsOf(png)).toEqual(colors.map(color => (color === nothing ? [255, 255, 255, 255] : color)))
})
