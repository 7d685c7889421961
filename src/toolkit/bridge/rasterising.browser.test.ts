/*
 * Checks in a real browser how SVG markup becomes a bitmap and how linked images are brought into
 * it. Results are judged by their pixels: most pictures are two flat colors side by side, so a
 * sample on either side of the border shows whether scale and position are right. Size limits are
 * passed in as fixed answers, which keeps those cases independent of the browser's own limits.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import type { CanvasLimits } from './canvasLimits'
import {
  drawImage2Canvas,
  inlineExternalImages,
  loadResourceAsDataURL,
  pngFromSVGString,
  recalcCanvasScaleByLimit,
  SVGToOtherType,
} from './rasterising'

/**
 * Both namespaces are declared because the markup is read as XML, where an `xlink:href` with an
 * undeclared prefix is an error.
 */
const svgOf = (content: string, width = 40, height = 20) =>
  `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" ` +
  `width="${width}" height="${height}">${content}</svg>`
const halves = '<rect width="20" height="20" fill="red"/><rect x="20" width="20" height="20" fill="blue"/>'

/**
 * Decodes a picture and copies it to a canvas, because pixels can only be read there; `at` gives
 * red, green, blue and alpha from 0 to 255.
 */
async function pixelsOf(source: string) {
  const image = new Image()
  image.src = source
  await image.decode()
  const canvas = document.createElement('canvas')
  canvas.width = image.width
  canvas.height = image.height
  const context = canvas.getContext('2d')!
  context.drawImage(image, 0, 0)
  const at = (x: number, y: number) => Array.from(context.getImageData(x, y, 1, 1).data)
  return { width: image.width, height: image.height, at }
}

// Brings back the real `console.warn`, so that one test's silenced warnings don't count in the
// next.
afterEach(() => vi.restoreAllMocks())

describe('an SVG as a bitmap', () => {
  it('is drawn at the asked scale', async () => {
    const { width, height, at } = await pixelsOf(await SVGToOtherType(svgOf(halves), 2))
    expect([width, height]).toEqual([80, 40])
    expect([at(39, 39), at(41, 0)]).toEqual([
      [255, 0, 0, 255],
      [0, 0, 255, 255],
    ])
    await expect(SVGToOtherType('no picture')).rejects.toBeDefined()
  })

  it('goes through tiles where it is too large for one step', () => {
    const source = document.createElement('canvas')
    source.width = 40
    source.height = 20
    const context = source.getContext('2d')!
    context.fillStyle = 'red'
    context.fillRect(0, 0, 30, 20)
    context.fillStyle = 'blue'
    context.fillRect(30, 0, 10, 20)
    const target = document.createElement('canvas')
    target.width = 25_000
    target.height = 4
    drawImage2Canvas(source, 40, 20, target, 25_000, 4)
    const at = (x: number) => Array.from(target.getContext('2d')!.getImageData(x, 3, 1, 1).data)
    // The width grows 625 times, which puts the color border at 30 * 625 = 18,750. The samples at
    // 18,000 and 19,500 are 750 away, more than one enlarged source pixel, so smoothing at the
    // border doesn't reach them.
    expect([at(5), at(18_000), at(19_500), at(24_999)]).toEqual([
      [255, 0, 0, 255],
      [255, 0, 0, 255],
      [0, 0, 255, 255],
      [0, 0, 255, 255],
    ])
  })

  // In the first case only the width is too large: 16,384 / 20,000 gives 0.8192. In the second
  // both sides would fit at scale 2, but the area wouldn't: 4096 squared over 6,000,000 is about
  // 2.796, and its root about 1.672.
  it.each([
    ['width and height', 20_000, 10_000, { side: 16_384, area: 16_384 }, 16_384 / 20_000],
    ['area', 3000, 2000, { side: 16_384, area: 4096 }, Math.sqrt(16_777_216 / 6_000_000)],
  ])('is scaled to the limits of the page: %s', async (_limit, width, height, { side, area }, expected) => {
    const limits: CanvasLimits = {
      isUsable: () => false,
      largestWidth: async () => ({ width: side, height: 1 }),
      largestHeight: async () => ({ width: 1, height: side }),
      largestArea: async () => ({ width: area, height: area }),
    }
    expect(await recalcCanvasScaleByLimit(width, height, 2, limits)).toBeCloseTo(expected, 9)
    // When the size at the asked scale is usable, that scale stays, whatever the largest sizes
    // say.
    expect(await recalcCanvasScaleByLimit(width, height, 2, { ...limits, isUsable: () => true })).toBe(2)
  })

  it('is a PNG with padding and background, or the empty text when it cannot be read', async () => {
    const png = await pngFromSVGString(svgOf(halves), { padding: 3, withBackground: true })
    const { width, at } = await pixelsOf(`data:image/png;base64,${png}`)
    // The padding of 3 on either side is in bitmap pixels and isn't multiplied by the device pixel
    // ratio. So (1, 1) lies in the white padding and (4, 4) in the red half.
    expect(width).toBe(40 * devicePixelRatio + 6)
    expect(at(1, 1)).toEqual([255, 255, 255, 255])
    expect(at(4, 4)).toEqual([255, 0, 0, 255])
    vi.spyOn(console, 'warn').mockImplementation(() => {})
    expect(await pngFromSVGString('<svg')).toBe('')
  })
})

describe('images outside of an SVG', () => {
  it('come in as data, and stay references when they cannot be loaded', async () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
    const picture = URL.createObjectURL(new Blob(['x'], { type: 'image/png' }))
    // One image for each way a reference can stand: plain, with the old prefix, already data, and
    // one that fails to load.
    const images = [`href="${picture}"`, `xlink:href="${picture}"`, 'href="data:,a"', 'href="http://127.0.0.1:1/gone"']
    const markup = svgOf(images.map(attributes => `<image ${attributes}/>`).join(''))
    const { documentElement } = new DOMParser().parseFromString(markup, 'image/svg+xml')
    await inlineExternalImages(documentElement)
    const written = Array.from(documentElement.children, image => image.outerHTML.match(/href="([^"]*)"/)?.[1])
    const data = 'data:image/png;base64,eA=='
    expect(written).toEqual([data, data, 'data:,a', 'http://127.0.0.1:1/gone'])
    // The prefixed reference is replaced under its own name, with no plain `href` added beside it.
    expect(documentElement.children[1]?.hasAttribute('href')).toBe(false)
    expect(warn).toHaveBeenCalledExactlyOnceWith('Failed to load image: http://127.0.0.1:1/gone', expect.any(Error))
    await expect(loadResourceAsDataURL('http://127.0.0.1:1/gone')).rejects.toThrow('(http://127.0.0.1:1/gone)')
  })
})
