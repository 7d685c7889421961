import type { Point } from '../../basics/geometry/point'
import { type Rect, rectOf } from '../../basics/geometry/rect'
import type { Size } from '../../basics/geometry/size'
import type { Rgba } from '../../toolkit/color/rgba'
import { cssPx } from '../../toolkit/svg/cssText'
import { richTextIndexOfElement } from '../../toolkit/svg/elements'
import { renderRichTextSpans } from '../../toolkit/svg/richTextSpans'
import { drawnSpansOf } from '../../toolkit/text/drawnText'
import type { TextLocation, TextRange } from '../../toolkit/text/textRange'
import type { TextSpan } from '../../toolkit/text/textSpan'
import type { ViewportMetrics } from '../../toolkit/viewport/viewportMetrics'
import type { RichTextEditorState } from './richTextEditor'
import type { TextInputView } from './textInputView'
import { endOfSpans, startOfText } from './textOperations'

// The editable element mirrors the editor, one child for each run that has text:
//
//   div[contenteditable] > span … > text

/** Unseen until it is activated. It wraps and decorates as drawn texts do. */
export function makeTextInputElement(document: Document, markerAttribute: string): HTMLDivElement {
  const element = document.createElement('div')
  element.setAttribute(markerAttribute, '')
  element.setAttribute('type', 'text')
  element.setAttribute('contenteditable', 'true')
  element.dir = 'auto'
  element.style.cssText = `
    opacity: 0; pointer-events: none; user-select: text; -webkit-user-select: text; position: absolute; resize: none;
    border: none; border-radius: 0; outline: none; padding: 0; margin: 0; line-height: normal; cursor: text;
    overflow: hidden; background: none; color: black; unicode-bidi: plaintext; white-space: break-spaces;
    overflow-wrap: break-word; text-decoration-skip-ink: none;`
  return element
}

export function positionTextInputOverView(element: HTMLElement, rect: Rect, metrics: ViewportMetrics): void {
  const { contentMargins, contentBounds, zoomScale } = metrics
  Object.assign(element.style, {
    left: cssPx(contentMargins.left + zoomScale * (rect.x - contentBounds.x)),
    top: cssPx(contentMargins.top + zoomScale * (rect.y - contentBounds.y)),
    width: cssPx(rect.width),
    height: cssPx(rect.height),
    transformOrigin: '0 0',
    transform: `scale(${zoomScale})`,
  })
}

/** Tiny and in the middle of the viewport, so that the browser has no reason to scroll while it has the focus. */
export function parkTextInput(element: HTMLElement, size: Size, metrics: ViewportMetrics): void {
  const { viewportLocation, viewportSize } = metrics
  Object.assign(element.style, {
    left: cssPx(viewportLocation.x + (viewportSize.width - size.width) / 2),
    top: cssPx(viewportLocation.y + (viewportSize.height - size.height) / 2),
    transformOrigin: 'center',
    transform: 'scale(0.05)',
  })
}

export function renderEditorStateIntoElement(
  element: HTMLElement,
  { textSpans, defaultAttributes }: RichTextEditorState,
  derivedTextColors: TextInputView['derivedTextColors'] = [],
): void {
  const shown = drawnSpansOf(textSpans).map((span): TextSpan => {
    const background = span.textBackgroundColor ?? defaultAttributes?.textBackgroundColor
    const derived =
      background && !span.textColor
        ? derivedTextColors.find(pair => isSameColor(pair.textBackgroundColor, background))
        : undefined
    return { ...defaultAttributes, ...span, ...(derived && { textColor: derived.textColor }) }
  })
  renderRichTextSpans(element, shown, element.ownerDocument, defaultAttributes ?? {})
  // The caret's places are counted in one text for each run.
  element.normalize()
  // An empty last line has no height, and takes no caret, without something in it.
  const last = element.lastElementChild
  if (last?.textContent?.endsWith('\n')) last.append(element.ownerDocument.createElement('br'))
}

/** Stored colors keep their alpha in eight bits. */
function isSameColor(a: Rgba, b: Rgba): boolean {
  return a.r === b.r && a.g === b.g && a.b === b.b && Math.round(a.a * 255) === Math.round(b.a * 255)
}

/** Makes a range the selection of the page. That moves the focus into the element. */
export function selectInElement(element: HTMLElement, range: TextRange | null): void {
  const selection = element.ownerDocument.getSelection()
  if (!range) selection?.removeAllRanges()
  else if (!element.hasChildNodes()) selection?.collapse(element, 0)
  else {
    const anchor = domPositionOf(element, range.anchor)
    const focus = domPositionOf(element, range.focus)
    if (anchor && focus) selection?.setBaseAndExtent(...anchor, ...focus)
  }
}

function domPositionOf(element: HTMLElement, { index, offset }: TextLocation): readonly [Node, number] | null {
  const text = [...element.children].find(child => richTextIndexOfElement(child) === index)?.firstChild
  if (text) return [text, Math.min(offset, text.textContent?.length ?? 0)]
  // Of a very long text only the beginning is there.
  const last = element.lastElementChild
  return last && richTextIndexOfElement(last) < index ? [last, last.childNodes.length] : null
}

/**
 * The selection of the page as a range of the spans; null when there is none or an end lies outside the element. An end
 * that is still where `selectInElement` has put it is that of the drawn range: much may lie behind the dots of a text.
 */
export function textRangeFromDOMSelection(
  element: HTMLElement,
  spans: readonly TextSpan[],
  drawnRange: TextRange | null,
): TextRange | null {
  const selection = element.ownerDocument.getSelection()
  if (!selection) return null
  const { anchorNode, anchorOffset, focusNode, focusOffset } = selection
  if (!anchorNode || !focusNode || !element.contains(anchorNode) || !element.contains(focusNode)) return null
  const locationOf = (node: Node, offset: number, drawn: TextLocation | undefined): TextLocation => {
    const [drawnNode, drawnOffset] = (drawn && domPositionOf(element, drawn)) ?? []
    if (drawn && node === drawnNode && offset === drawnOffset) return drawn
    return textLocationFromDOMPosition(element, spans, node, offset)
  }
  return {
    anchor: locationOf(anchorNode, anchorOffset, drawnRange?.anchor),
    focus: locationOf(focusNode, focusOffset, drawnRange?.focus),
  }
}

/** Where in the spans a text lands that is dropped at a point of the window; null outside the element. */
export function textLocationAtPoint(
  element: HTMLElement,
  spans: readonly TextSpan[],
  { x, y }: Point,
): TextLocation | null {
  const caret = element.ownerDocument.caretRangeFromPoint(x, y)
  if (!caret || !element.contains(caret.startContainer)) return null
  return textLocationFromDOMPosition(element, spans, caret.startContainer, caret.startOffset)
}

/** The letter in front of the caret, or behind it at the start of a run, in the window; null without text there. */
export function rectOfLetterAtCaret(element: Element): Rect | null {
  const { focusNode: text, focusOffset = 0 } = element.ownerDocument.getSelection() ?? {}
  if (!text?.textContent || text.nodeType !== text.TEXT_NODE || !element.contains(text)) return null
  const letter = element.ownerDocument.createRange()
  letter.setStart(text, Math.max(0, focusOffset - 1))
  letter.setEnd(text, Math.max(1, focusOffset))
  return rectOf(letter.getBoundingClientRect())
}

/** Whether both ends of the page's selection lie in texts that mirror a span, and not in what an input method added. */
export function isDOMSelectionInSpanText(element: HTMLElement): boolean {
  const selection = element.ownerDocument.getSelection()
  return [selection?.anchorNode, selection?.focusNode].every(
    node => node && element.contains(node) && spanIndexOfText(node) >= 0,
  )
}

function textLocationFromDOMPosition(
  element: HTMLElement,
  spans: readonly TextSpan[],
  node: Node,
  offset: number,
): TextLocation {
  if (node === element) return offset === 0 ? startOfText : endOfSpans(spans)
  const isText = spanIndexOfText(node) >= 0
  const index = isText ? spanIndexOfText(node) : richTextIndexOfElement(node)
  const length = spans[index]?.text.length
  if (length === undefined) return startOfText
  const drawn = drawnSpansOf(spans)
  // Behind the dots that stand for the rest of a very long text.
  if (drawn !== spans && index === drawn.length - 1 && offset >= (isText ? (drawn[index]?.text.length ?? 0) : 1)) {
    return endOfSpans(spans)
  }
  return { index, offset: isText || offset === 0 ? Math.min(offset, length) : length }
}

function spanIndexOfText(node: Node): number {
  return node.nodeType === node.TEXT_NODE && node.parentNode ? richTextIndexOfElement(node.parentNode) : -1
}
