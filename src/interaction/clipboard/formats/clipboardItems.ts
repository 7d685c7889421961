import type { ClipboardItem } from '../../../editing/context/clipboardItem'
import { normalizeLineBreaks } from '../../../toolkit/text/textSpan'
import { pastedText, SIGN_OF_CELLS } from './pastedText'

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

/** As somebody would type them. */
export function plainTextsOfItems(items: readonly ClipboardItem[]): string[] {
  const html = getHtmlTextContent(items)
  return textsOfItems(items, KnownMimeType.PlainText).map(text => pastedText(text, html))
}

/** As it stands on the clipboard. */
export function getPlainTextContent(items: readonly ClipboardItem[]): string | undefined {
  return textsOfItems(items, KnownMimeType.PlainText)[0]
}

export function isSingleRow(items: readonly ClipboardItem[]): boolean {
  return SIGN_OF_CELLS.test(getHtmlTextContent(items) ?? '') && !/[\r\n]/.test(plainTextsOfItems(items)[0] ?? '')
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
