import { compactMap, filterNonNullable } from '../../basics/existence'
import type { ClipboardItem } from '../../editing/context/clipboardItem'

/** Reads one kind of what is dragged onto the map. */
export interface ItemParser {
  /** The kind and type alone: no more can be known while the drag moves. */
  verify(item: DataTransferItem): ClipboardItem | null
  /** Must take what it needs of the item before it waits: the browser empties it when the event is over. */
  load(item: DataTransferItem): Promise<ClipboardItem | null>
}

export function parsePendingItemsFrom(items: DataTransferItemList, parsers: readonly ItemParser[]): ClipboardItem[] {
  return Array.from(items).flatMap(item => compactMap(parsers, parser => parser.verify(item)))
}

/** Loads all items at the same time, and answers them in their order. */
export async function parseItemsFrom(
  items: DataTransferItemList,
  parsers: readonly ItemParser[],
): Promise<readonly ClipboardItem[]> {
  const loads = Array.from(items).flatMap(item => parsers.map(parser => parser.load(item)))
  return filterNonNullable(await Promise.all(loads))
}

/** Stores a file with the document, or links to it, and answers its path. */
type KeepFile = (file: File) => Promise<string>

export function makeDefaultDataParsers(
  options: KeepFile | { readonly importFile?: KeepFile; readonly linkFile?: KeepFile } = {},
): ItemParser[] {
  const { importFile, linkFile } =
    typeof options === 'function' ? { importFile: options, linkFile: undefined } : options
  return filterNonNullable([
    importFile && makeFileParser(importFile),
    linkFile && makeFolderParser(linkFile),
    makeTextParser(),
  ])
}

/** Such addresses mean something to the host alone. */
const NATIVE_OWNED_EXTERNAL_URI_SCHEMES = ['content://', 'file://']

export function makeTextParser(): ItemParser {
  return {
    verify: ({ kind, type }) => (kind === 'string' ? { kind, mimeType: type } : null),
    async load(item) {
      const { kind, type: mimeType } = item
      if (kind !== 'string') return null
      const content = await stringOf(item)
      return startsWithAny(content, NATIVE_OWNED_EXTERNAL_URI_SCHEMES) ? null : { kind, content, mimeType }
    },
  }
}

export function makeFileParser(saveFile: KeepFile): ItemParser {
  return {
    verify: verifyFile,
    async load(item) {
      const file = isFolder(item) ? null : item.getAsFile()
      return file && { kind: 'file', resourcePath: await saveFile(file), name: file.name, mimeType: file.type }
    },
  }
}

export function makeFolderParser(linkFile: KeepFile): ItemParser {
  return {
    verify: verifyFile,
    async load(item) {
      const folder = isFolder(item) ? item.getAsFile() : null
      if (!folder) return null
      const path = await linkFile(folder)
      return { kind: 'file-link', url: path, path, name: folder.name, mimeType: folder.type }
    },
  }
}

/** Folders can't be told from files until they are dropped. */
function verifyFile({ kind, type }: DataTransferItem): ClipboardItem | null {
  return kind === 'file' ? { kind, mimeType: type } : null
}

export function isFolder(item: DataTransferItem): boolean {
  return item.webkitGetAsEntry()?.isDirectory === true
}

export function stringOf(item: DataTransferItem): Promise<string> {
  return new Promise(resolve => item.getAsString(resolve))
}

export function startsWithAny(text: string, prefixes: readonly string[]): boolean {
  return prefixes.some(prefix => text.startsWith(prefix))
}
