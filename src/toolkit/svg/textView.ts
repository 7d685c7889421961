/*
 * Builds the HTML that shows a text view inside a foreignObject and later changes it in place. A
 * new element holds a plain container with an empty span; `updateTextView` then writes the
 * differences between two views into it, and swaps the container where a link comes or goes.
 * Differences are taken from `previous`, not read from the page, so callers must pass the view
 * that was written last. The style writer also serves text measuring, which passes null to style a
 * fresh container.
 */
import { hasChanges } from '../../basics/equality'
import { drawnSpansOf } from '../text/drawnText'
import { TextLineWrapRule } from '../text/textEnums'
import type { TextView } from '../view/viewRecord'
import { cssFontFamilies, cssPx, toCSSColor } from './cssText'
import {
  expectElement,
  isNamedElement,
  type NodeFactory,
  SVGNamespace,
  setAnchorHref,
  setOrRemoveAttribute,
  XHTMLNamespace,
} from './elements'
import { renderRichTextSpans } from './richTextSpans'
import { safeLinkTarget } from './safeLink'

// A text view is HTML inside a foreignObject, so that the page's own engine wraps, aligns and shapes the text:
//
//   foreignObject > div or a (container, carries the style) > span (holder) > span … (one per text span)

const wrapStyle =
  'overflow: visible; text-overflow: clip; white-space: break-spaces; overflow-wrap: break-word; display: block;'
const plainContainerStyle =
  'user-select: none; -webkit-user-select: none; line-height: normal; text-decoration-skip-ink: none; ' +
  `unicode-bidi: plaintext; ${wrapStyle}`
/**
 * The two `unset` values take away the browser's own link color and underline.
 */
const linkContainerStyle =
  'user-select: none; -webkit-user-select: none; line-height: normal; text-decoration: unset; color: unset; ' +
  wrapStyle

type Container = HTMLDivElement | HTMLAnchorElement

export function createTextViewElement(document: NodeFactory): SVGForeignObjectElement {
  const element = document.createElementNS(SVGNamespace, 'foreignObject')
  // Lines that reach beyond the width and height of the element still show.
  element.style.overflow = 'visible'
  element.append(createPlainContainer(document))
  return element
}

/**
 * The empty span must come first in the container, as `textHolderOf` looks for it there.
 */
function createPlainContainer(document: NodeFactory): HTMLDivElement {
  const container = document.createElement('div')
  container.setAttribute('xmlns', XHTMLNamespace)
  container.dir = 'auto'
  container.style.cssText = plainContainerStyle
  container.append(document.createElement('span'))
  return container
}

function createLinkContainer(document: NodeFactory): HTMLAnchorElement {
  const container = document.createElement('a')
  container.setAttribute('xmlns', XHTMLNamespace)
  container.target = '_blank'
  container.rel = 'noopener'
  container.style.cssText = linkContainerStyle
  container.append(document.createElement('span'))
  return container
}

/** The element that holds a text view's spans. */
export function textHolderOf(container: Element): HTMLSpanElement {
  return expectElement(container.firstElementChild, 'span')
}

/** Brings the element of a text view from the state of `previous` (null for a new element) to that of `view`. */
export function updateTextView(
  element: SVGForeignObjectElement,
  view: TextView,
  previous: TextView | null,
  document: NodeFactory,
  rendersHyperlinks: boolean,
): void {
  // Null stands for plain text from here on, whether links are switched off or the view has no
  // target that may be used.
  const href = rendersHyperlinks ? safeLinkTarget(view.href) : null
  const present = element.firstElementChild
  const isKept = isNamedElement(present, href === null ? 'div' : 'a')
  const container = isKept ? present : href === null ? createPlainContainer(document) : createLinkContainer(document)
  if (!isKept) element.replaceChildren(container)
  // A new container has none of the earlier styles, spans or target, so it is compared with null.
  // Width and height belong to the outer element, which stays, and are compared with `previous`.
  const drawn = isKept ? previous : null

  if (view.width !== previous?.width) setOrRemoveAttribute(element, 'width', view.width)
  if (view.height !== previous?.height) setOrRemoveAttribute(element, 'height', view.height)
  // When a link loses its text color, an empty value would bring back the browser's link color;
  // `unset` keeps it away.
  updateTextElementStyle(container, view, drawn, href === null ? {} : { color: 'unset' })
  if (
    !drawn ||
    hasChanges(view.content, drawn.content) ||
    view.textDecoration !== drawn.textDecoration ||
    hasChanges(view.textBackgroundColor, drawn.textBackgroundColor) ||
    view.clampedLines !== drawn.clampedLines
  ) {
    // Long content is cut just as for measuring, so the measured size fits what is drawn.
    renderRichTextSpans(textHolderOf(container), drawnSpansOf(view.content), document, view)
  }
  if (href !== null && view.href !== drawn?.href) setAnchorHref(container, href)
}

/** Writes the style properties whose fields differ from those of `previous`. */
export function updateTextElementStyle(
  container: Container,
  view: TextView,
  previous: TextView | null,
  fallback: { readonly color?: string } = {},
): void {
  // A field that is gone has its default written, or the old value would stay. With `previous`
  // null, missing fields count as equal and the container's initial style holds.
  const { style } = container
  if (hasChanges(view.fontFamily, previous?.fontFamily)) style.fontFamily = cssFontFamilies(view.fontFamily ?? [])
  if (view.fontSize !== previous?.fontSize) style.fontSize = cssPx(view.fontSize)
  if (view.letterSpacing !== previous?.letterSpacing) style.letterSpacing = cssPx(view.letterSpacing)
  if (view.fontWeight !== previous?.fontWeight) style.fontWeight = String(view.fontWeight ?? '')
  if (view.fontItalic !== previous?.fontItalic) style.fontStyle = view.fontItalic ? 'italic' : ''
  if (hasChanges(view.textColor, previous?.textColor)) {
    style.color = toCSSColor(view.textColor) ?? fallback.color ?? ''
  }
  if (view.textAlignment !== previous?.textAlignment) style.textAlign = view.textAlignment ?? ''
  if (view.lineHeight !== previous?.lineHeight) style.lineHeight = String(view.lineHeight ?? 'normal')
  if (view.fontVariantNumeric !== previous?.fontVariantNumeric) {
    style.fontVariantNumeric = view.fontVariantNumeric ?? 'normal'
  }
  // Both fields decide together, so a change of either writes the whole group anew.
  if (view.lineWrap !== previous?.lineWrap || view.clampedLines !== previous?.clampedLines) {
    writeWrapStyle(style, view)
  }
  if (view.maxWidth !== previous?.maxWidth || view.width !== previous?.width) {
    // With a width of 200 and a maximum of 120 the container gets 120px; with 100 and 120 it fills
    // the element. A maximum of 0 or a missing width narrows nothing.
    const isNarrowed = view.maxWidth && view.maxWidth > 0 && view.maxWidth < (view.width ?? 0)
    style.width = isNarrowed ? cssPx(view.maxWidth) : ''
  }
}

function writeWrapStyle(style: CSSStyleDeclaration, view: TextView): void {
  const rule = view.lineWrap ?? TextLineWrapRule.Wrap
  const wraps = rule === TextLineWrapRule.Wrap
  // Below 1 means no clamping. Two clamped lines that wrap give hidden overflow, an ellipsis and
  // `break-spaces`.
  const clampedLines = view.clampedLines && view.clampedLines >= 1 ? view.clampedLines : null
  const isCut = clampedLines !== null || rule === TextLineWrapRule.NowrapEllipsis
  style.overflow = clampedLines !== null || !wraps ? 'hidden' : 'visible'
  style.textOverflow = isCut ? 'ellipsis' : 'clip'
  style.whiteSpace = wraps ? 'break-spaces' : 'nowrap'
  style.overflowWrap = wraps ? 'break-word' : 'normal'
  // Browsers heed `-webkit-line-clamp` only together with this display and the vertical
  // orientation; the empty strings remove both properties again.
  style.display = clampedLines === null ? 'block' : '-webkit-box'
  style.setProperty('-webkit-box-orient', clampedLines === null ? '' : 'vertical')
  style.setProperty('-webkit-line-clamp', clampedLines === null ? '' : String(clampedLines))
}
