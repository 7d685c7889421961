/*
 * Pins down how stored settings of background textures and watermarks are completed, and what
 * tiles are made from them. The cases share one area and one white context, so that expected
 * colors, sizes and counts can be written as plain numbers. Settings are checked first, then the
 * views: when a view is reused, how its stamps are spaced, and when there is none.
 */
import { describe, expect, it } from 'vitest'
import { rgba } from '../../toolkit/color/rgba'
import type { SheetBackgroundTexture, SheetWatermark } from '../figures/sheetFigure'
import { makeBackgroundTextureView, resolveBackgroundTextureSettings } from './backgroundTexture'
import { textureColorForBackground } from './derivedColor'
import { makeWatermarkView, resolveWatermarkSettings } from './watermark'

const area = { x: 0, y: 0, width: 500, height: 300 }
const onWhite = { backgroundColor: rgba(255, 255, 255), fontFamily: ' ' }

// One case for each way to choose: 240 in every channel is light enough for the fixed default;
// 250, 250, 200 is light but has a channel below 240, so each channel drops by 34; black rises by
// 40.
it.each([
  [rgba(240, 240, 240), rgba(217, 221, 229)],
  [rgba(250, 250, 200), rgba(216, 216, 166)],
  [rgba(0, 0, 0), rgba(40, 40, 40)],
])('a texture just shows on the background %o', (background, color) => {
  expect(textureColorForBackground(background)).toEqual(color)
})

describe('a background texture', () => {
  // Opacity 2 is clamped to 1. A color with alpha digits is not accepted for a texture and falls
  // back to the default, while a watermark takes it. Dots default to full opacity, grids to half.
  it.each<[Partial<SheetBackgroundTexture>, object]>([
    [{}, { color: '#D9DDE5', opacity: 0.5, density: 'normal' }],
    [
      { opacity: 2, color: '#abcdef' },
      { color: '#ABCDEF', opacity: 1 },
    ],
    [{ color: '#abcdef80' }, { color: '#D9DDE5', opacity: 0.5 }],
    [{ style: 'dots' }, { opacity: 1 }],
  ])('stored as %o fills its gaps', (settings, expected) => {
    const { resolved } = resolveBackgroundTextureSettings({ style: 'grid', ...settings }, onWhite)
    expect(resolved).toMatchObject(expected)
  })

  it('knows what is stored', () => {
    // Opacity 0 counts as stored: what matters is that a value is there, not that it is truthy.
    const { isExplicit } = resolveBackgroundTextureSettings({ style: 'dots', opacity: 0 }, onWhite)
    expect(isExplicit).toEqual({ style: true, opacity: true, color: false, density: false })
  })

  it('is the same view until the area changes', () => {
    const texture = { style: 'grid' } as const
    // The texture is the same object in all three calls, while area and context are copied, so
    // equal contents must be enough for these two.
    const view = makeBackgroundTextureView(texture, area, onWhite)
    expect(view?.fillTile?.width).toBe(16)
    expect(makeBackgroundTextureView(texture, { ...area }, { ...onWhite })).toBe(view)
    expect(makeBackgroundTextureView(texture, { ...area, x: 1 }, onWhite)).not.toBe(view)
  })
})

describe('a watermark', () => {
  // The alpha digits 80 are 128 in decimal, hence 128 / 255. Weight, size and scale out of range
  // give way to defaults instead of being clamped. An image height that is not stored follows the
  // width of 60.
  it.each<[Partial<SheetWatermark>, object]>([
    [{ color: '#11223380' }, { color: '#112233', opacity: 128 / 255, fontFamily: 'Lumenhand', fontSize: 22 }],
    [
      { color: '#112233', fontWeight: 2000, fontSize: -1 },
      { opacity: 0.8, fontWeight: 400, fontSize: 22 },
    ],
    [
      { kind: 'image', imageWidth: 60, imageScale: 7 },
      { opacity: 0.5, imageHeight: 60, imageScale: 1 },
    ],
  ])('stored as %o fills its gaps', (settings, expected) => {
    expect(resolveWatermarkSettings({ kind: 'text', ...settings }, onWhite).resolved).toMatchObject(expected)
  })

  it('shows only the beginning of a text that would hold up the page', () => {
    const { text } = resolveWatermarkSettings({ kind: 'text', text: 'a'.repeat(1_000_000) }, onWhite).resolved
    expect(text.length).toBeLessThan(20_000)
  })

  it.each([
    ['ab', 30],
    ['水', 26],
  ])('of the text %s has room for it before it is measured', (text, width) => {
    const stamps = makeWatermarkView({ kind: 'text', text }, area, onWhite, null, null)?.fillTile?.views
    expect(stamps).toHaveLength(18)
    expect(stamps?.[17]).toMatchObject({ id: 'canvas-watermark-stamp-17', width, height: 28 })
  })

  it('takes any angle', () => {
    // Multiplying 1e308 by π exceeds the largest double, and the sine of Infinity is NaN, which
    // would fail the comparison below.
    const settings = { kind: 'text', text: 'x', rotationDegrees: 1e308 } as const
    const tile = makeWatermarkView(settings, area, onWhite, null, { width: 100, height: 20 })?.fillTile
    expect(tile?.width).toBeLessThan(300)
  })

  it('repeats its stamps without a seam', () => {
    const settings = { kind: 'text', text: 'x', rotationDegrees: 90, density: 'dense' } as const
    const tile = makeWatermarkView(settings, area, onWhite, null, { width: 100, height: 20 })?.fillTile
    // Turned by 90 degrees a stamp is 20 wide and 100 high; the gaps are 28 and 40.
    expect([tile?.width, tile?.height]).toEqual([expect.closeTo(48), expect.closeTo(280)])
    // The tile is 20 + 28 wide and 2 * (100 + 40) high, so it holds two rows. Copies one tile
    // width to either side fill in what a stamp loses at the edge.
    const places = tile?.views?.map(({ x = 0, y = 0 }) => [Math.round(x), Math.round(y)])
    expect(places?.slice(3, 6)).toEqual([
      [-48, 0],
      [0, 0],
      [48, 0],
    ])
    // The second row is shifted by half a tile both ways: 48 / 2 and 280 / 2.
    expect(places?.[13]).toEqual([24, 140])
  })

  it('shows nothing without a text, and no image before it is loaded', () => {
    const image = { kind: 'image', src: 'zuq:resources/mark.png' } as const
    expect(makeWatermarkView({ kind: 'text', text: '  ' }, area, onWhite, null, null)).toBeNull()
    expect(makeWatermarkView(image, area, onWhite, null, null)).toBeNull()
    // The image is drawn from the source passed in, not from the src in the settings.
    expect(makeWatermarkView(image, area, onWhite, 'data:,', null)?.fillTile?.views?.[0]).toMatchObject({
      src: 'data:,',
      width: 120,
      height: 120,
    })
  })
})
