/*
 * Counts exact color matches in a screenshot by letting the tested browser decode it. `run` sends
 * `count` there as source text, so it can use its arguments and what a page offers, but nothing
 * else from this module.
 */
import type { Rect } from '../../src/basics/geometry/rect'
import type { WebKit } from './webKit'

export type Rgb = readonly [red: number, green: number, blue: number]

/** How many pixels of exactly that color a PNG, in base64, has in each of the areas. */
export const countPixels = (browser: WebKit, png: string, color: Rgb, areas: readonly Rect[]): Promise<number[]> =>
  browser.run(count, png, color, areas)

async function count(png: string, color: Rgb, areas: readonly Rect[]): Promise<number[]> {
  const picture = Object.assign(new Image(), { src: `data:image/png;base64,${png}` })
  await picture.decode()
  const canvas = Object.assign(document.createElement('canvas'), { width: picture.width, height: picture.height })
  const context = canvas.getContext('2d', { willReadFrequently: true })!
  context.drawImage(picture, 0, 0)
  return areas.map(({ x, y, width, height }) => {
    const { data } = context.getImageData(x, y, Math.ceil(width), Math.ceil(height))
    let found = 0
    // Each pixel takes four bytes, and `color` has three values, so the fourth, alpha, is not
    // compared.
    for (let at = 0; at < data.length; at += 4) if (color.every((value, index) => data[at + index] === value)) found++
    return found
  })
}
