import { unzipSync, zipSync } from 'fflate'
import { unarchiveKorvaDocument } from '../../document/archive/archive'
import { parseStoredJson } from '../../document/archive/textLimits'
import type { Document } from '../../document/views/document'
import type { EntryContent } from './nodes/node'

/** The files of an archive by their names, without its folders. */
export type Zip = ReadonlyMap<string, Uint8Array>

const LARGEST_UNPACKED_SIZE = 1024 ** 3
const SMALL_SIZE = 100 * 1024 ** 2
/** No picture or recording that people keep packs so well, but for small ones. */
const LARGEST_RATIO = 100
/** One blank form in the note of each topic packs 160 to one. */
const LARGEST_RATIO_OF_TEXTS = 300

/** Fails for bytes that are no zip, and for one that would fill the memory. */
export function openZip(bytes: Uint8Array): Zip {
  if (isTooLarge(bytes)) throw new Error('The map is too large.')
  const files = unpack(bytes, { filter: ({ name }) => !name.endsWith('/') })
  return new Map(Object.entries(files))
}

/** Whether a zip says that it would fill the memory, and so isn't opened. */
export function isTooLarge(bytes: Uint8Array): boolean {
  let unpackedSize = 0
  let leastPackedSize = 0
  unpack(bytes, {
    filter({ name, size, originalSize }) {
      const largestSize = Math.max(size, originalSize)
      unpackedSize += largestSize
      leastPackedSize += largestSize / (name.endsWith('.json') ? LARGEST_RATIO_OF_TEXTS : LARGEST_RATIO)
      return false
    },
  })
  const isOutOfProportion = unpackedSize > SMALL_SIZE && leastPackedSize > bytes.length
  return isOutOfProportion || unpackedSize > LARGEST_UNPACKED_SIZE
}

/** People read the message, and the library's own is for programmers. */
function unpack(...request: Parameters<typeof unzipSync>): Record<string, Uint8Array> {
  try {
    return unzipSync(...request)
  } catch {
    throw new Error('The file is damaged.')
  }
}

/** Uncompressed: these archives are read again at once. Of entries with one name the last content counts. */
export function packZip(entries: readonly (readonly [path: string, content: EntryContent])[]): Uint8Array {
  return zipSync(Object.fromEntries(entries.map(([path, content]) => [path, bytesOf(content)])), { level: 0 })
}

/** The entry of that name. Some programs begin names with "/" and others don't, so the other spelling is tried too. */
export function file(zip: Zip, path: string, alternate = otherSpellingOf(path)): Uint8Array | undefined {
  return zip.get(path) ?? zip.get(alternate)
}

export function hasFile(zip: Zip, path: string, alternate?: string): boolean {
  return file(zip, path, alternate) !== undefined
}

const otherSpellingOf = (path: string) => (path.startsWith('/') ? path.slice(1) : `/${path}`)

/** Reads the document of an unencrypted archive from its entries; its files stay where they are. */
export function unarchiveKorvaFileWithoutResources(entries: ReadonlyMap<string, EntryContent>): Promise<Document> {
  return unarchiveKorvaDocument(
    async ({ path }) => textOf(entries.get(path) ?? ''),
    async () => {},
  )
}

/** Bytes count as UTF-8; a byte-order mark is dropped. */
export const textOf = (content: EntryContent): string =>
  typeof content === 'string' ? content : new TextDecoder().decode(content)

export const bytesOf = (content: EntryContent): Uint8Array =>
  typeof content === 'string' ? new TextEncoder().encode(content) : content

export const arraybufferToJSON = (bytes: Uint8Array): unknown => parseStoredJson(textOf(bytes))
