import type { ClipboardItem } from '../../../editing/context/clipboardItem'
import { normalizeLineBreaks } from '../../../toolkit/text/textSpan'

export const KnownMimeType = {
  PlainText: 'text/plain',
  HtmlText: 'text/html',
  PngImage: 'image/png',
  WebpImage: 'image/webp',
  GifImage: 'image/gif',
  JpegImage: 'image/jpeg',
  SvgImage: 'image/svg+xml',
  UrlList: 'text/uri-list',
} as const

/** What separates the lines of copied texts and of lists of ids. */
export const CRLF = '\r\n'

export function plainTextItem(content: string): ClipboardItem {
  return { mimeType: KnownMimeType.PlainText, kind: 'string', content }
}

export function htmlItem(content: string): ClipboardItem {
  return { mimeType: KnownMimeType.HtmlText, kind: 'string', content }
}

/** The contents of the string items of a type, in their order. */
export function textsOfItems(items: readonly ClipboardItem[], mimeType: string): string[] {
  return items.filter(item => item.kind === 'string' && item.mimeType === mimeType).map(({ content }) => content ?? '')
}

/** The plain texts as they would be typed. */
export function plainTextsOfItems(items: readonly ClipboardItem[]): string[] {
  const html = getHtmlTextContent(items)
  return textsOfItems(items, KnownMimeType.PlainText).map(text => typedText(text, html))
}

export function getPlainTextContent(items: readonly ClipboardItem[]): string | undefined {
  return textsOfItems(items, KnownMimeType.PlainText)[0]
}

/** Some spreadsheets write a single cell without its table. */
const SIGN_OF_CELLS = /<td\b|data-sheets-/i

/** A cell of several lines, as spreadsheets write it. Three quotes in a row are rather those of a program. */
const QUOTED_CELL = /(^|[\t\n])"(?!"")([^"]*(?:""[^"]*)*)"(?=\t|\r?\n|$)/g

/**
 * Other programs end a copied cell or paragraph with line breaks, which would be empty lines in a title: `ending` takes
 * their place, but for a lone cell. Line breaks inside a cell become soft ones: they part no topics.
 */
export function typedText(text: string, html = '', ending = ''): string {
  if (html.includes('korva-vk-')) return text
  const hasCells = html === '' ? text.endsWith('\n') : SIGN_OF_CELLS.test(html)
  const unquoted = hasCells ? text.replace(QUOTED_CELL, unquotedCell) : text
  const end = unquoted.trimEnd().length
  const words = unquoted.slice(0, end)
  const isLoneCell = hasCells && !/[\t\r\n]/.test(words)
  return words + unquoted.slice(end).replace(/[\r\n].*/s, isLoneCell ? '' : ending)
}

export function isSingleRow(items: readonly ClipboardItem[]): boolean {
  return SIGN_OF_CELLS.test(getHtmlTextContent(items) ?? '') && !/[\r\n]/.test(plainTextsOfItems(items)[0] ?? '')
}

function unquotedCell(quoted: string, start: string, cell: string): string {
  return cell.includes('\n') ? start + cell.replaceAll('""', '"').replace(/\r?\n/g, '\v') : quoted
}

/** The plain text as it stands in a single title. */
export function getTitleText(items: readonly ClipboardItem[]): string | undefined {
  const [text] = plainTextsOfItems(items)
  return text === undefined ? undefined : normalizeLineBreaks(text)
}

export function getHtmlTextContent(items: readonly ClipboardItem[]): string | undefined {
  return textsOfItems(items, KnownMimeType.HtmlText)[0]
}

/** The lines of all lists of addresses, without blank ones and comments. */
export function urlsOfUriList(items: readonly ClipboardItem[]): string[] {
  return textsOfItems(items, KnownMimeType.UrlList)
    .flatMap(list => list.split(CRLF))
    .filter(line => line.trim() !== '' && !line.trim().startsWith('#'))
}

export type FileItem = ClipboardItem & { readonly resourcePath: string }

/** The files that lie among the document's resources. */
export function fileItemsOf(items: readonly ClipboardItem[]): FileItem[] {
  return items.filter((item): item is FileItem => item.kind === 'file' && typeof item.resourcePath === 'string')
}

export function isImageItem({ mimeType }: ClipboardItem): boolean {
  return mimeType?.startsWith('image/') === true
}

const IMAGE_TYPE_BY_EXTENSION = new Map<string, string>([
  ['png', KnownMimeType.PngImage],
  ['webp', KnownMimeType.WebpImage],
  ['svg', KnownMimeType.SvgImage],
  ['gif', KnownMimeType.GifImage],
  ['jpeg', KnownMimeType.JpegImage],
  ['jpg', KnownMimeType.JpegImage],
])

/** Null for a path whose ending names no known kind of picture. */
export function clipboardItemForImagePath(resourcePath: string): ClipboardItem | null {
  const mimeType = IMAGE_TYPE_BY_EXTENSION.get(/\.(\w+)$/.exec(resourcePath.toLowerCase())?.[1] ?? '')
  if (!mimeType) return null
  return { mimeType, kind: 'file', resourcePath, name: resourcePath.slice(resourcePath.lastIndexOf('/') + 1) }
}
