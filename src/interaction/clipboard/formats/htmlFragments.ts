import type { ClipboardItem } from '../../../editing/context/clipboardItem'
import { KnownMimeType, textsOfItems } from './clipboardItems'

// Copied HTML is one element whose attributes say where it came from. Other versions of the app read and write the very
// same texts, so the escaping stays as it is, although it leaves ampersands alone.

export const FragmentAttribute = {
  DocumentId: 'korva-vk-document-fragment-id',
  RichTextId: 'korva-vk-rich-text-fragment-id',
  MarkerId: 'korva-vk-marker-id',
  CustomMarkers: 'korva-vk-custom-markers',
} as const

export function makeFragmentId(): string {
  return `${Date.now()}-${Math.round(Math.random() * 10000)}`
}

/** Fails for a key that would end the attribute early. */
export function wrapHTMLWithAttributes(
  html: string,
  attributes: Readonly<Record<string, string>>,
  tag = 'div',
): string {
  const written = Object.entries(attributes).map(([key, value]) => {
    if (/[="]/.test(key)) throw new Error(`Unexpected character in attribute key: "${key}"`)
    return ` ${escapeHTMLAttribute(key)}="${escapeHTMLAttribute(value)}"`
  })
  return `<${tag}${written.join('')}>${html}</${tag}>`
}

export function htmlParagraphsFromTexts(texts: readonly string[]): string {
  return texts.map(text => `<p>${escapeHTMLText(text)}</p>`).join('')
}

/** The values of one attribute in all HTML items that have it, in their order. */
export function fragmentAttributesOf(items: readonly ClipboardItem[], name: string): string[] {
  return textsOfItems(items, KnownMimeType.HtmlText).flatMap(html => htmlAttributesOfFirstDiv(html).get(name) || [])
}

/** Only attributes as `wrapHTMLWithAttributes` writes them: in double quotes, and without blanks. */
export function htmlAttributesOfFirstDiv(html = ''): ReadonlyMap<string, string> {
  const attributes = new Map<string, string>()
  const start = html.indexOf('<div ')
  const end = html.indexOf('>', start)
  if (start < 0 || end < 0) return attributes
  for (const piece of html.slice(start, end).split(' ')) {
    const [, key, value] = /^([^="]+)="([^"]*)"$/.exec(piece.trim()) ?? []
    if (key && value !== undefined) attributes.set(unescapeHTMLAttribute(key), unescapeHTMLAttribute(value))
  }
  return attributes
}

// Words without a value match too, so that the search never starts again inside one.
const DECLARATION = /([\w-]+)(?: *:\s+(?:"((?:\\.|[^"\\])*)"[^;]*|'([^']*)'[^;]*|([^;]*)))?/g

/** Only declarations with white space after the colon count. Of a list that starts with a quoted value, only that. */
export function parseInlineStyleDeclarations(style: string): ReadonlyMap<string, string> {
  const properties = new Map<string, string>()
  for (const [, name, doubleQuoted, singleQuoted, bare] of style.matchAll(DECLARATION)) {
    const value = doubleQuoted ?? singleQuoted ?? bare
    if (name && value !== undefined) properties.set(name, value)
  }
  return properties
}

export function escapeHTMLText(text: string): string {
  return text.replaceAll('<', '&lt;').replaceAll('>', '&gt;')
}

export function unescapeHTMLText(text: string): string {
  return text.replaceAll('&gt;', '>').replaceAll('&lt;', '<')
}

export function escapeHTMLAttribute(text: string): string {
  return escapeHTMLText(text).replaceAll('"', '&quot;').replaceAll(' ', '&nbsp;')
}

export function unescapeHTMLAttribute(text: string): string {
  return unescapeHTMLText(text.replaceAll('&nbsp;', ' ')).replaceAll('&quot;', '"')
}
