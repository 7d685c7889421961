import type { Rgba } from '../color/rgba'
import { textPiecesOf } from '../text/drawnText'
import type { TextDecoration } from '../text/textEnums'
import { normalizeLineBreaks, type TextSpan } from '../text/textSpan'
import { cssFontFamilies, cssPx, toCSSColor } from './cssText'
import { type NodeFactory, setRichTextIndexOfElement } from './elements'

/** What spans without a decoration or background of their own get. */
export interface SpanDefaults {
  readonly textDecoration?: TextDecoration | null
  readonly textBackgroundColor?: Rgba | null
}

export type TextWidthMeasurer = (span: TextSpan) => number

/**
 * Replaces the container's children by one element per span that has text. Each remembers the index of its span, so
 * that positions in the page lead back to the text.
 */
export function renderRichTextSpans(
  container: Element,
  spans: readonly TextSpan[],
  document: NodeFactory,
  defaults: SpanDefaults,
): void {
  let measurer: TextWidthMeasurer | null = null
  const measureWidth: TextWidthMeasurer = span => {
    measurer ??= makeCanvasTextWidthMeasurer(document)
    return measurer(span)
  }
  const elements: Element[] = []
  spans.forEach((span, index) => {
    if (span.text === '') return
    const element = document.createElement('span')
    element.append(...textPiecesOf(normalizeLineBreaks(span.text)))
    applySpanStyle(element, span, defaults, measureWidth)
    setRichTextIndexOfElement(element, index)
    elements.push(element)
  })
  container.replaceChildren(...elements)
}

export function applySpanStyle(
  element: HTMLElement,
  span: TextSpan,
  defaults: SpanDefaults,
  measureWidth: TextWidthMeasurer,
): void {
  const { style } = element
  const decoration = span.textDecoration ?? defaults.textDecoration
  const background = span.textBackgroundColor ?? defaults.textBackgroundColor
  if (span.fontFamily?.length) style.fontFamily = cssFontFamilies(span.fontFamily)
  if (span.fontSize) style.fontSize = cssPx(span.fontSize)
  if (span.fontWeight) style.fontWeight = String(span.fontWeight)
  if (span.textColor) style.color = toCSSColor(span.textColor)
  if (background) style.backgroundColor = toCSSColor(background)
  if (typeof span.fontItalic === 'boolean') style.fontStyle = span.fontItalic ? 'italic' : 'normal'
  if (decoration) style.textDecoration = decoration
  if (span.requiresCanvasMeasurement) {
    style.display = 'inline-block'
    style.width = cssPx(measureWidth(span))
    style.lineHeight = '1'
  }
}

/** Measures how far the ink of a span reaches, which may be less or more than the room its characters take. */
export function makeCanvasTextWidthMeasurer(document: Pick<NodeFactory, 'createElement'>): TextWidthMeasurer {
  const context = document.createElement('canvas').getContext('2d')
  if (!context) throw new Error('Failed to create canvas context')
  return span => {
    context.font = `${span.fontSize}px ${span.fontFamily?.join(', ')}`
    const { actualBoundingBoxLeft, actualBoundingBoxRight } = context.measureText(span.text)
    return actualBoundingBoxLeft + actualBoundingBoxRight
  }
}
