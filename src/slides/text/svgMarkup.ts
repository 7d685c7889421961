import type { Size } from '../../basics/geometry/size'

/** The root element of SVG markup; null for a URL or anything else that doesn't parse. */
export function parseSvgMarkup(text: string): Element | null {
  if (!/^\s*</.test(text)) return null
  const parsed = new DOMParser().parseFromString(text, 'image/svg+xml')
  return parsed.querySelector('parsererror') ? null : parsed.documentElement
}

export function isSvgMarkup(text: string): boolean {
  return parseSvgMarkup(text) !== null
}

/** The whole numbers at the start of the root's width and height attributes; 0 where there is none. */
export function svgIntrinsicSize(markup: string): Size {
  const rootTag = /<svg\b[^>]*>/.exec(markup)?.[0] ?? ''
  return {
    width: Number(/\swidth\s*=\s*["']\s*(\d+)/.exec(rootTag)?.[1] ?? 0),
    height: Number(/\sheight\s*=\s*["']\s*(\d+)/.exec(rootTag)?.[1] ?? 0),
  }
}

/** Path data with its numbers as plain decimals, which is all that paths can be morphed from. */
export function pathData(commands: TemplateStringsArray, ...numbers: readonly number[]): string {
  return String.raw(commands, ...numbers.map(value => Math.round(value * 1000) / 1000))
}
