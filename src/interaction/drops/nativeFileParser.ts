import type { ClipboardItem } from '../../editing/context/clipboardItem'
import { KnownMimeType } from '../clipboard/formats/clipboardItems'
import { type ItemParser, isFolder, startsWithAny, stringOf } from './itemParsers'

/** Marks the type of an empty file that stands for one which the host has stored already. */
export const PRELOADED_MIME_PREFIX = 'application/x-zuq-preloaded;'

/** The addresses of the host's own stickers and illustrations. */
const IMPORTABLE_NATIVE_URI_SCHEMES = ['fernwing://', 'illustration://']

/** A file that the host has stored with the document. */
export interface ImportedFile {
  readonly resourcePath: string
  readonly name: string
  readonly mimeType: string
}

export interface NativeFileSource {
  /** Has the host store what a data text holds, or what one of its own addresses names. Null when it refuses. */
  importDragClipResource(identifier: string): Promise<ImportedFile | null>
  /** The file that the placeholder of this drop stands for. */
  consumePreloadedItem(): ClipboardItem | null
}

/** The page can't store files: it hands them to the host. Folders and empty files are passed over. */
export function makeNativeFileParser({ importDragClipResource, consumePreloadedItem }: NativeFileSource): ItemParser {
  async function identifierOf(item: DataTransferItem): Promise<string | null> {
    if (item.kind === 'string') {
      const text = await stringOf(item)
      return startsWithAny(text, IMPORTABLE_NATIVE_URI_SCHEMES) ? text : null
    }
    const file = isFolder(item) ? null : item.getAsFile()
    return file && file.size > 0 ? dataTextOf(file) : null
  }

  return {
    verify({ kind, type }) {
      if (kind === 'string') return type === KnownMimeType.PlainText ? null : { kind: 'file', mimeType: type }
      return kind === 'file' ? { kind, mimeType: stripPreloadedMimePrefix(type) } : null
    },
    async load(item) {
      if (item.kind === 'file' && item.type.startsWith(PRELOADED_MIME_PREFIX)) return consumePreloadedItem()
      const identifier = await identifierOf(item)
      const imported = identifier === null ? null : await importDragClipResource(identifier)
      return imported && { ...imported, kind: 'file' }
    },
  }
}

function stripPreloadedMimePrefix(type: string): string {
  return type.startsWith(PRELOADED_MIME_PREFIX) ? type.slice(PRELOADED_MIME_PREFIX.length) : type
}

/** "data:<type>;<extension>;<name>;base64,<bytes>". A name without a dot is its own extension. */
async function dataTextOf(file: File): Promise<string> {
  const extension = file.name ? file.name.slice(file.name.lastIndexOf('.') + 1) : extensionFromMime(file.type)
  const name = file.name || `dropped_file.${extension}`
  const header = [file.type || 'application/octet-stream', encodeURIComponent(extension), encodeURIComponent(name)]
  return `data:${header.join(';')};base64,${await fileToBase64(file)}`
}

const EXTENSION_BY_TYPE = new Map<string, string>([
  [KnownMimeType.JpegImage, 'jpg'],
  [KnownMimeType.PngImage, 'png'],
  [KnownMimeType.GifImage, 'gif'],
  [KnownMimeType.WebpImage, 'webp'],
  [KnownMimeType.SvgImage, 'svg'],
  ['application/pdf', 'pdf'],
])

function extensionFromMime(mimeType: string): string {
  return EXTENSION_BY_TYPE.get(mimeType) ?? 'bin'
}

/** The browser's own encoder works beside the page's thread, and is many times faster than a script. */
function fileToBase64(file: File): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onerror = () => reject(reader.error)
    reader.onload = () => {
      const dataUrl = String(reader.result)
      resolve(dataUrl.slice(dataUrl.indexOf(',') + 1))
    }
    // Without its type, in which a comma could stand.
    reader.readAsDataURL(file.slice())
  })
}
