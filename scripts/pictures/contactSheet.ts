import { chromium } from 'playwright-core'
import { getMarkerById } from '../../src/themes/pictures/markers'
import { findChromium } from '../chromium'

interface Picture {
  readonly folder: string
  readonly name: string
  readonly svg: string
}

/** In pixels. Markers also show at the size that they have on a topic, on light and on dark. */
const largeWidths: Readonly<Record<string, number>> = { markers: 60, illustrations: 230, watermarks: 268 }

/** Takes one picture of them all. */
export async function takeContactSheet(pictures: readonly Picture[], file: string): Promise<void> {
  const figures = pictures.map(({ folder, name, svg }) => {
    const source = `data:image/svg+xml;base64,${Buffer.from(svg).toString('base64')}`
    const image = (width: number) => `<img src="${source}" width="${width}">`
    const small = folder === 'markers' ? `<div><i>${image(20)}</i><b>${image(20)}</b></div>` : ''
    return `<figure>${image(largeWidths[folder] ?? 110)}${small}<figcaption>${captionOf(name)}</figcaption></figure>`
  })
  const style = `
    body { margin: 12px; font: 9px sans-serif; color: #565e6e; display: flex; flex-wrap: wrap; gap: 8px }
    body { align-items: end; background: #fff }
    figure { margin: 0; min-width: 92px; text-align: center }
    i, b { display: inline-block; padding: 3px; margin: 2px; line-height: 0; border-radius: 4px }
    b { background: #2d3a8c }`
  const browser = await chromium.launch({ executablePath: findChromium() })
  try {
    const page = await browser.newPage({ viewport: { width: 1424, height: 800 } })
    await page.setContent(`<style>${style}</style>${figures.join('')}`)
    await page.screenshot({ path: file, fullPage: true })
  } finally {
    await browser.close()
  }
}

/** A marker's English name; for the others the words of the file's name. */
function captionOf(name: string): string {
  const words = name.slice(name.lastIndexOf('/') + 1).replace(/[-_]/g, ' ')
  return getMarkerById(name)?.name ?? words.charAt(0).toUpperCase() + words.slice(1)
}
