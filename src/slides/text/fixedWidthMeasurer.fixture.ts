import { SHORT_TRAILING_LINE_RATIO, type TextMeasurer } from './textMeasurer'

/**
 * For tests without a page: every character is half as wide as the font is high, and lines break at blanks, or anywhere
 * in a word that is too long when wrapping is "break-word".
 */
export const fixedWidthMeasurer: TextMeasurer = {
  measureText(text, style, { maxWidth, traillingIconSize: icon, traillingIconLeftMargin = 0, ...options }) {
    const [, size = '12', leading = '1', unit] = /([\d.]+)px\/([\d.]+)(em|px)/.exec(style.font) ?? []
    const fontSize = Number(size)
    const lineHeight = Number(leading) * (unit === 'px' ? 1 : fontSize)
    const letterWidth = fontSize / 2
    const lines = wrap(text, Math.max(1, Math.floor(maxWidth / letterWidth)), style['overflow-wrap'] === 'break-word')
    const lastWidth = (lines.at(-1)?.length ?? 0) * letterWidth
    const iconX = lastWidth + traillingIconLeftMargin
    const width = Math.ceil(Math.max(icon ? iconX + icon.width : 0, ...lines.map(line => line.length * letterWidth)))
    const height = lines.length * lineHeight
    return {
      width,
      height,
      fontSize,
      lineHeight,
      lineCount: lines.length,
      letterSpacing: style['letter-spacing'] || 'normal',
      hasShortTrailingLine:
        !!options.disallowShortTrailingLine && !icon && lastWidth <= SHORT_TRAILING_LINE_RATIO * width,
      traillingIconOffset: icon ? { x: iconX, y: height - (lineHeight + icon.height) / 2 } : null,
    }
  },
  measureHtml: (html, style, maxWidth) =>
    fixedWidthMeasurer.measureText(html.replace(/<[^>]*>/g, ' '), style, { maxWidth }),
  remove() {},
}

function wrap(text: string, length: number, breaksWords: boolean): string[] {
  const longWord = breaksWords ? `[^ \\n]{1,${length}}` : '[^ \\n]+'
  return text.match(new RegExp(`[^ \\n].{0,${length - 1}}(?= |$)|${longWord}`, 'gm')) ?? []
}
