import { filterNonNullable } from '../../basics/existence'
import { nextTick } from '../async/runners'
import { uriForData } from '../svg/dataUri'
import { XLinkNamespace } from '../svg/elements'
import { makeCanvasLimits, testCanvasSupportMaxSize } from './canvasLimits'
import { encodeBase64 } from './resources'

/** The largest side of a tile, in canvas pixels: larger drawing steps are not reliable. */
const TILE_SIZE = 10000

const canvasLimits = makeCanvasLimits(testCanvasSupportMaxSize)

interface Surface {
  readonly canvas: HTMLCanvasElement
  readonly ctx: CanvasRenderingContext2D
}
let surface: Surface | null = null

/** The page's one canvas for conversions. Each conversion sets its size anew. */
export function getCanvas2d(): Surface {
  if (!surface) {
    const canvas = document.createElement('canvas')
    const ctx = canvas.getContext('2d', { willReadFrequently: true })
    if (!ctx) throw new Error('Failed to create canvas context')
    surface = { canvas, ctx }
  }
  return surface
}

/** Draws SVG markup at a multiple of its own size and answers the picture as a data URL. */
export async function SVGToOtherType(
  svgText: string,
  scale = 1,
  _resultType?: string,
  mimeType = 'image/png',
  quality?: number,
): Promise<string> {
  const image = await loadSVG(svgText)
  const { width, height } = image
  const usableScale = await recalcCanvasScaleByLimit(width, height, scale)
  await new Promise<void>(nextTick)
  const picture = await drawnOnSharedCanvas(image, usableScale, mimeType, quality)
  return picture ? readBlobAsDataURL(picture) : 'data:,'
}

/** Null for a picture that cannot be encoded. */
function drawnOnSharedCanvas(
  image: HTMLImageElement,
  scale: number,
  mimeType: string,
  quality?: number,
): Promise<Blob | null> {
  const { width, height } = image
  const { canvas, ctx } = getCanvas2d()
  try {
    canvas.width = width * scale
    canvas.height = height * scale
    ctx.imageSmoothingEnabled = false
    drawImage2Canvas(image, width, height, canvas, canvas.width, canvas.height)
    // Takes what is on the canvas now, and encodes it while the page works: a large picture takes many seconds.
    return new Promise(resolve => canvas.toBlob(resolve, mimeType, quality))
  } finally {
    // It can hold a gigabyte.
    canvas.width = canvas.height = 1
  }
}

export async function loadSVG(markup: string): Promise<HTMLImageElement> {
  return loadImage(await readBlobAsDataURL(new Blob([markup], { type: 'image/svg+xml;charset=utf-8' })))
}

export function loadImage(source: string): Promise<HTMLImageElement> {
  return new Promise((resolve, reject) => {
    const image = new Image()
    image.onload = () => resolve(image)
    image.onerror = () => reject(new Error('The image cannot be loaded'))
    image.src = source
  })
}

/** Draws the whole image stretched over the canvas, tile by tile. The edge tiles reach past the edge and are cut. */
export function drawImage2Canvas(
  image: CanvasImageSource,
  sourceWidth: number,
  sourceHeight: number,
  destinationCanvas: HTMLCanvasElement,
  destinationWidth: number,
  destinationHeight: number,
): void {
  const destination = destinationCanvas.getContext('2d')
  const tile = document.createElement('canvas')
  const tileWidth = Math.min(TILE_SIZE, destinationWidth)
  const tileHeight = Math.min(TILE_SIZE, destinationHeight)
  tile.width = tileWidth
  tile.height = tileHeight
  const tileContext = tile.getContext('2d')
  if (!destination || !tileContext) throw new Error('Failed to create canvas context')

  const columns = countTiles(destinationWidth, tileWidth)
  const rows = countTiles(destinationHeight, tileHeight)
  const sliceWidth = (sourceWidth / destinationWidth) * tileWidth
  const sliceHeight = (sourceHeight / destinationHeight) * tileHeight
  destination.clearRect(0, 0, destinationWidth, destinationHeight)
  for (let row = 0; row < rows; row++) {
    for (let column = 0; column < columns; column++) {
      const left = column * sliceWidth
      const top = row * sliceHeight
      tileContext.clearRect(0, 0, tileWidth, tileHeight)
      tileContext.drawImage(image, left, top, sliceWidth, sliceHeight, 0, 0, tileWidth, tileHeight)
      destination.drawImage(tile, column * tileWidth, row * tileHeight)
    }
  }
}

function countTiles(length: number, tileLength: number): number {
  return iDiv(length, tileLength) + (iMod(length, tileLength) === 0 ? 0 : 1)
}

/** The whole quotient. */
export function iDiv(a: number, b: number): number {
  return (a - (a % b)) / b
}

export function iMod(a: number, b: number): number {
  return a % b
}

/** The scale, or the largest one below it at which a picture of that size fits the limits: by default, of one canvas. */
export async function recalcCanvasScaleByLimit(
  width: number,
  height: number,
  scale = 1,
  limits = canvasLimits,
): Promise<number> {
  if (limits.isUsable(width * scale, height * scale)) return scale
  const { width: largestWidth } = await limits.largestWidth()
  const { height: largestHeight } = await limits.largestHeight()
  const area = await limits.largestArea()
  const largestArea = area.width * area.height
  return Math.min(
    scale,
    width * scale > largestWidth ? largestWidth / width : scale,
    height * scale > largestHeight ? largestHeight / height : scale,
    width * scale * height * scale > largestArea ? Math.sqrt(largestArea / (width * height)) : scale,
  )
}

export function readBlobAsDataURL(blob: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(blob)
  })
}

/** The body of the response, whatever its status. The message of a failed request names the URL. */
export async function loadResourceAsDataURL(url: string): Promise<string> {
  const response = await fetch(url).catch(error => {
    if (error instanceof Error) error.message += ` (${url})`
    throw error
  })
  return readBlobAsDataURL(await response.blob())
}

/** Puts the images that an SVG refers to into the SVG. One that cannot be loaded stays a reference. */
export async function inlineExternalImages(svgRoot: Element): Promise<void> {
  await Promise.all(Array.from(svgRoot.getElementsByTagName('image'), inlineImage))
}

async function inlineImage(image: Element): Promise<void> {
  const references = filterNonNullable([
    image.getAttributeNode('href'),
    image.getAttributeNodeNS(XLinkNamespace, 'href') ?? image.getAttributeNode('xlink:href'),
  ])
  const reference = references.find(({ value }) => value !== '')?.value
  if (reference === undefined || reference.startsWith('data:')) return
  try {
    const data = await loadResourceAsDataURL(new URL(reference, document.baseURI).href)
    for (const attribute of references) attribute.value = data
  } catch (error) {
    console.warn(`Failed to load image: ${reference}`, error)
  }
}

interface PNGOptions {
  /** In canvas pixels, on every side. */
  readonly padding?: number
  readonly withBackground?: boolean
}

/** SVG markup as the base-64 text of a PNG at the screen's resolution; the empty text when it cannot be drawn. */
export async function pngFromSVGString(svg: string, options: PNGOptions = {}): Promise<string> {
  const { padding = 0, withBackground = false } = options
  const parsed = new DOMParser().parseFromString(svg, 'image/svg+xml')
  await inlineExternalImages(parsed.documentElement)
  const markup = new XMLSerializer().serializeToString(parsed)
  const image = await loadImage(uriForData(encodeBase64(markup), 'image/svg+xml')).catch(() => null)
  if (!image) {
    console.warn('Failed to draw an SVG as a PNG: its markup cannot be read as an image')
    return ''
  }
  await nextIdlePeriod()

  const scale = window.devicePixelRatio
  const canvas = document.createElement('canvas')
  canvas.width = image.width * scale + 2 * padding
  canvas.height = image.height * scale + 2 * padding
  const context = canvas.getContext('2d')
  if (!context) return ''
  if (withBackground) {
    context.fillStyle = 'white'
    context.fillRect(0, 0, canvas.width, canvas.height)
  }
  context.drawImage(image, padding, padding, image.width * scale, image.height * scale)
  return canvas.toDataURL('image/png').replace('data:image/png;base64,', '')
}

const longestWait = 100

function nextIdlePeriod(): Promise<void> {
  return new Promise(resolve => {
    // Some web views don't tell when they are idle.
    if (typeof requestIdleCallback === 'function') requestIdleCallback(() => resolve(), { timeout: longestWait })
    else setTimeout(resolve)
  })
}
