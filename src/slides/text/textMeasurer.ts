import type { Point } from '../../basics/geometry/point'
import type { Size } from '../../basics/geometry/size'
import { cssPx } from '../../toolkit/svg/cssText'
import type { TextBox } from '../records/box'
import { appendTextWithLineBreaks, applyNoteStyles, fontShorthandForTextBox } from './cssText'

/** Lays texts out as the page will, in slide units. */
export interface TextMeasurer {
  measureText(text: string, style: TextStyle, options: MeasuringOptions): TextMeasurement
  /** The markup enters the page as it is: it must have been cleaned. */
  measureHtml(html: string, style: TextStyle, maxWidth: number): HtmlMeasurement
  /** Takes the measuring element out of the page; the next measurement makes a new one. */
  remove(): void
}

/** Values of CSS properties; an empty one is not set. */
export type TextStyle = Readonly<Record<'font' | 'text-indent' | 'overflow-wrap' | 'letter-spacing', string>>

export interface MeasuringOptions {
  /** Where lines wrap. A word that can't break may be wider. */
  readonly maxWidth: number
  /** An icon that follows the last word. */
  readonly traillingIconSize?: Size
  readonly traillingIconLeftMargin?: number
  readonly disallowShortTrailingLine?: boolean
}

export interface HtmlMeasurement extends Size {
  readonly lineCount: number
}

export interface TextMeasurement extends HtmlMeasurement {
  readonly fontSize: number
  readonly lineHeight: number
  /** As the page reports it. */
  readonly letterSpacing: string
  /** Only looked for when such a line is disallowed and no icon follows. */
  readonly hasShortTrailingLine: boolean
  readonly traillingIconOffset: Point | null
}

/** A last line is short up to this fraction of the text's width. */
export const SHORT_TRAILING_LINE_RATIO = 0.2

export function measureTextBox(measurer: TextMeasurer, box: TextBox, options: MeasuringOptions): TextMeasurement {
  return measurer.measureText(box.text ?? '', textStyleOf(box), options)
}

export function measureHtmlBox(measurer: TextMeasurer, box: TextBox, maxWidth: number): HtmlMeasurement {
  return measurer.measureHtml(box.html ?? '', textStyleOf(box), maxWidth)
}

function textStyleOf(box: TextBox): TextStyle {
  return {
    font: fontShorthandForTextBox(box),
    'text-indent': box.textIndent ?? '',
    'overflow-wrap': box.overflowWrap ?? '',
    'letter-spacing': box.letterSpacing ?? '',
  }
}

/** Measures no text twice. It is for one slide: a font that loads later changes the answers. */
export function rememberingMeasurer(measurer: TextMeasurer): TextMeasurer {
  const measurements = new Map<string, TextMeasurement>()
  return {
    ...measurer,
    measureText(text, style, options) {
      const key = JSON.stringify([text, style, options])
      const measurement = measurements.get(key) ?? measurer.measureText(text, style, options)
      measurements.set(key, measurement)
      return measurement
    },
  }
}

/** Measures in a hidden element of the page, which is made on first use. */
export function makeTextMeasurer(): TextMeasurer {
  let elements: MeasuringElements | null = null

  function styledElements(style: TextStyle, maxWidth: number): MeasuringElements {
    elements ??= addMeasuringElements()
    const { block } = elements
    block.style.cssText = `position: absolute; left: 0; top: 0; max-width: ${cssPx(maxWidth)}`
    for (const [property, value] of Object.entries(style)) block.style.setProperty(property, value)
    return elements
  }

  return {
    measureText: (text, style, options) => measureTextIn(styledElements(style, options.maxWidth), text, options),
    measureHtml: (html, style, maxWidth) => measureHtmlIn(styledElements(style, maxWidth).block, html),
    remove() {
      elements?.outer.remove()
      elements = null
    },
  }
}

interface MeasuringElements {
  readonly outer: HTMLElement
  readonly block: HTMLElement
  readonly span: HTMLElement
}

function addMeasuringElements(): MeasuringElements {
  const outer = document.createElement('div')
  const container = outer.appendChild(document.createElement('div'))
  const block = container.appendChild(document.createElement('div'))
  const span = Object.assign(document.createElement('span'), { id: 'text-measure-span' })
  // Contained, so that a measurement lays out nothing else, however much the page shows.
  outer.style.cssText =
    'position: absolute; left: 0; top: 0; width: 0; height: 0; pointer-events: none; visibility: hidden; opacity: 0; contain: strict'
  container.style.cssText = 'position: absolute; width: 10000px; height: 0'
  document.body.append(outer)
  return { outer, block, span }
}

function measureTextIn({ block, span }: MeasuringElements, text: string, options: MeasuringOptions): TextMeasurement {
  const { traillingIconSize: iconSize, traillingIconLeftMargin: iconMargin = 0 } = options
  if (block.firstChild !== span) block.replaceChildren(span)
  span.replaceChildren()
  appendTextWithLineBreaks(span, text)
  const icon = iconSize && span.appendChild(makeIconSpacer(iconSize.width + iconMargin, iconSize.height))

  const spanRect = span.getBoundingClientRect()
  const blockRect = block.getBoundingClientRect()
  const computed = getComputedStyle(block)
  const lineHeight = Number.parseFloat(computed.lineHeight)
  const laidOutHeight = Math.ceil(Math.max(spanRect.height, span.scrollHeight, blockRect.height, block.scrollHeight))
  const lineCount = Math.round(laidOutHeight / lineHeight)
  const width = Math.max(0, wholeLengthOf(spanRect.right - blockRect.left))
  const height = lineCount * lineHeight
  const measurement: TextMeasurement = {
    width,
    height,
    fontSize: Number.parseFloat(computed.fontSize),
    lineHeight,
    lineCount,
    letterSpacing: computed.letterSpacing,
    hasShortTrailingLine:
      !!options.disallowShortTrailingLine &&
      !icon &&
      (lastLineWidth(span) ?? width) <= SHORT_TRAILING_LINE_RATIO * width,
    traillingIconOffset:
      icon && iconSize ? { x: icon.offsetLeft + iconMargin, y: height - (lineHeight + iconSize.height) / 2 } : null,
  }
  return lineCount > 1
    ? { ...measurement, width: widthThatKeepsLines(block, span, width, options.maxWidth) }
    : measurement
}

/** Rounded up, but for the smallest length that browsers know: a line may be so much longer than its room. */
function wholeLengthOf(length: number): number {
  return Math.ceil(length - 1 / 64)
}

/**
 * A box just as wide as its text may break a line earlier than the room that the text was measured in. Browsers judge
 * whether a line fits by its kerning towards what follows, from which the break then parts it; and centred lines are
 * without their kerning towards the blank at their end.
 */
function widthThatKeepsLines(block: HTMLElement, span: HTMLElement, width: number, maxWidth: number): number {
  block.style.textAlign = 'center'
  const lines = span.getBoundingClientRect()
  const keepsLines = (candidate: number) => {
    block.style.maxWidth = cssPx(candidate)
    const { width, height } = span.getBoundingClientRect()
    return height <= lines.height && width > lines.width - 1
  }
  let kept = Math.max(width, wholeLengthOf(lines.width))
  while (kept < maxWidth && !keepsLines(kept)) kept++
  return kept
}

function makeIconSpacer(width: number, height: number): HTMLElement {
  const icon = document.createElement('img')
  icon.style.cssText = `display: inline-block; width: ${cssPx(width)}; height: ${cssPx(height)}`
  return icon
}

function measureHtmlIn(block: HTMLElement, html: string): HtmlMeasurement {
  block.innerHTML = html
  applyNoteStyles(block)
  const rect = block.getBoundingClientRect()
  const onlyChild = block.childNodes.length === 1 ? block.firstElementChild : null
  const { marginTop = '0', marginBottom = '0' } = onlyChild ? getComputedStyle(onlyChild) : {}
  const margins = Number.parseFloat(marginTop) + Number.parseFloat(marginBottom)
  const textHeight = Math.ceil(Math.max(rect.height, block.scrollHeight)) - margins
  return {
    width: Math.ceil(rect.width),
    height: Math.ceil(rect.height),
    lineCount: Math.round(textHeight / Number.parseFloat(getComputedStyle(block).lineHeight)),
  }
}

/** How wide the last line of an element's text is; undefined when nothing is behind its last line break. */
function lastLineWidth(element: Element): number | undefined {
  const range = element.ownerDocument.createRange()
  range.selectNodeContents(element)
  const lineBreak = [...element.querySelectorAll('br')].at(-1)
  if (lineBreak) range.setStartAfter(lineBreak)
  if (range.toString() === '') return undefined
  // A line that changes its direction of writing has several rectangles.
  const rects = [...range.getClientRects()]
  const lowest = Math.max(...rects.map(rect => rect.bottom))
  return rects.reduce((width, rect) => (rect.bottom > lowest - 1 ? width + rect.width : width), 0)
}
