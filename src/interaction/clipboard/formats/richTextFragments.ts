/*
 * Writes styled text to the clipboard and reads it back. Writing gives a plain text item and an
 * HTML item whose wrapper carries a fresh id; reading looks for that id, turns the spans into runs
 * and compares their text with the plain text. Both directions must agree on escaping and on the
 * CSS they use, or styles get lost on the way.
 */
import type { ClipboardItem } from '../../../editing/context/clipboardItem'
import { textAttributesFromCss } from '../../../layout/style/text/textStyles'
import { hexTextOfColor, type Rgba } from '../../../toolkit/color/rgba'
import { parseInertPage } from '../../../toolkit/notes/inertHTML'
import { cssFontFamilies } from '../../../toolkit/svg/cssText'
import { plainTextOf, type TextSpan } from '../../../toolkit/text/textSpan'
import { htmlItem, KnownMimeType, plainTextItem, plainTextsOfItems, textsOfItems } from './clipboardItems'
import {
  escapeHTMLText,
  FragmentAttribute,
  fragmentAttributesOf,
  htmlAttributesOfFirstDiv,
  makeFragmentId,
  parseInlineStyleDeclarations,
  unescapeHTMLAttribute,
  unescapeHTMLText,
  wrapHTMLWithAttributes,
} from './htmlFragments'

// Text that was copied out of a title keeps its styles in the HTML item, one span element a run.

export function clipboardItemsForRichText(spans: readonly TextSpan[]): ClipboardItem[] {
  const html = wrapHTMLWithAttributes(richTextSpansToHTML(spans), { [FragmentAttribute.RichTextId]: makeFragmentId() })
  return [plainTextItem(plainTextOf(spans)), htmlItem(html)]
}

export function richTextSpansToHTML(spans: readonly TextSpan[]): string {
  return spans
    .map(span => wrapHTMLWithAttributes(escapeHTMLText(span.text), { style: cssStyleOfTextSpan(span) }, 'span'))
    .join('')
}

function cssStyleOfTextSpan(span: TextSpan): string {
  const { fontFamily, fontSize, fontWeight, textColor, textBackgroundColor, fontItalic, textDecoration } = span
  // Empty values drop out below, so an unset attribute writes no declaration. A `fontItalic` of
  // false becomes "normal" first, or it would vanish like an unset one.
  return Object.entries({
    'font-family': fontFamily && cssFontFamilies(fontFamily),
    'font-size': fontSize && `${fontSize}px`,
    'font-weight': fontWeight,
    color: textColor && cssColorOf(textColor),
    'background-color': textBackgroundColor && cssColorOf(textBackgroundColor),
    'font-style': fontItalic === undefined ? null : fontItalic ? 'italic' : 'normal',
    'text-decoration': textDecoration,
  })
    .flatMap(([property, value]) => (value ? `${property}: ${value}` : []))
    .join('; ')
}

function cssColorOf(color: Rgba): string {
  // The opacity as two hex digits, cut off rather than rounded: 0.5 gives 127.5, then 127 and
  // "7f"; 0.02 gives 5, which needs the padding to become "05".
  const alpha = Math.trunc(color.a * 255).toString(16)
  return hexTextOfColor(color).toLowerCase() + alpha.padStart(2, '0')
}

/**
 * Looks for the attribute alone. The text may still differ from the plain text, and
 * `richTextSpansFromClipboard` then answers a plain run.
 */
export function hasRichTextFragment(items: readonly ClipboardItem[]): boolean {
  return fragmentAttributesOf(items, FragmentAttribute.RichTextId).length > 0
}

/** The first plain text with its styles; null without one. */
export function richTextFromClipboardItems(items: readonly ClipboardItem[]): readonly TextSpan[] | null {
  // Compared with undefined further down, because an empty text is still a text and must not give
  // null.
  const [text] = plainTextsOfItems(items)
  return text === undefined ? null : richTextSpansFromClipboard(text, items)
}

/** The text in the styles that were copied with it, if they spell exactly that text; else as one plain run. */
export function richTextSpansFromClipboard(text: string, items: readonly ClipboardItem[]): readonly TextSpan[] {
  for (const html of textsOfItems(items, KnownMimeType.HtmlText)) {
    if (!htmlAttributesOfFirstDiv(html).get(FragmentAttribute.RichTextId)) continue
    const spans = richTextSpansFromHTML(html)
    // A mismatch doesn't end the search: a later HTML item may still fit. Text outside the span
    // elements isn't read, so it makes the comparison fail too.
    if (plainTextOf(spans) === text) return spans
  }
  return [{ text }]
}

function richTextSpansFromHTML(html: string): readonly TextSpan[] {
  // The writer leaves ampersands alone, so the parser must not decode what follows them.
  const elements = parseInertPage(html.replaceAll('&', '&amp;')).querySelectorAll('span')
  return Array.from(elements, element => ({
    text: element.firstChild instanceof Text ? unescapeHTMLText(element.firstChild.data) : '',
    ...textAttributesFromCss(parseInlineStyleDeclarations(unescapeHTMLAttribute(element.getAttribute('style') ?? ''))),
  }))
}
