/*
 * Draws small SVG pieces and large ones through rasterisePieces and looks at the rows that it
 * hands over. One test follows the order and number of rows over several bands, the other compares
 * pictures whose contents are cut down with the same picture drawn whole.
 */
import { expect, test } from 'vitest'
import type { Rect } from '../../../basics/geometry/rect'
import { rasterisePieces } from './rasterisedPieces'

const svgOf = (content: string, width: number, height: number) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${content}</svg>`

test('a large picture comes in bands from the top, without a gap', async () => {
  const rowsOfColor: number[] = []
  let rowCount = 0
  const corner = '<rect width="9000" height="500" fill="red"/><rect y="500" width="9000" height="500" fill="blue"/>'
  const contents = { x: 0, y: 0, width: 9000, height: 1000 }
  const pieces = Array.from({ length: 3 }, () => [{ draw: async () => svgOf(corner, 9000, 1000), contents }])
  const size = await rasterisePieces(pieces, 1, async ({ pixels, width, height }) => {
    // The lowest byte is the red one: 255 in the upper half, 0 in the blue lower half. The first
    // pixel stands for its row.
    for (let row = 0; row < height; row++) if ((pixels[row * width]! & 0xff) === 255) rowsOfColor.push(rowCount + row)
    expect(height).toBeLessThan(1000)
    rowCount += height
    return new Int32Array(pixels.length)
  })
  expect([size, rowCount]).toEqual([{ width: 9000, height: 1000 }, 1000])
  expect([rowsOfColor.length, rowsOfColor.at(-1)]).toEqual([500, 499])
})

test('a piece is drawn where it has contents, and looks around them as at their edge', async () => {
  const spot = '<rect width="60" height="40" fill="lime"/><rect x="30" y="10" width="5" height="5" fill="red"/>'
  const drawnWith = async (...contentsOfPieces: Rect[]) => {
    const rows: Int32Array[] = []
    const pieces = [contentsOfPieces.map(contents => ({ draw: async () => svgOf(spot, 60, 40), contents }))]
    const size = await rasterisePieces(pieces, 2, async ({ pixels }) => {
      rows.push(pixels)
      // The rows are kept for the comparison, so their memory must not be given back to be drawn
      // over.
      return new Int32Array(pixels.length)
    })
    return { size, rows }
  }
  const whole = await drawnWith({ x: 0, y: 0, width: 60, height: 40 })
  expect(whole.size).toEqual({ width: 120, height: 80 })
  // At scale 2 this covers columns 58 to 72 and rows 18 to 32, around the red square at 60 to 69
  // and 20 to 29. Its lime edge fills the rest.
  expect(await drawnWith({ x: 29, y: 9, width: 7.2, height: 7.2 })).toEqual(whole)
  expect(await drawnWith({ x: -50, y: 8, width: 90, height: 900 })).toEqual(whole)
  const nothing = { x: 0, y: 0, width: 0, height: 0 }
  // Each piece is 40 pixels wide. The empty ones still read one pixel, which is lime, and spread
  // it over their place.
  expect(await drawnWith(nothing, { x: 29, y: 9, width: 7, height: 7 }, nothing)).toEqual(whole)
  // Here that one pixel fills the whole picture, and the red square is lost.
  expect(await drawnWith(nothing)).not.toEqual(whole)
})
