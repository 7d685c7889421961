import { unzipSync, zipSync } from 'fflate'
import { unarchiveKorvaDocument } from '../../document/archive/archive'
import { parseStoredJson } from '../../document/archive/textLimits'
import type { Document } from '../../document/views/document'
import type { EntryContent } from './nodes/node'

/** The files of an archive by their names, without its folders. */
export type Zip = ReadonlyMap<string, Uint8Array>

/** A map may be larger if its file is large, too: photos hardly pack. */
const LARGEST_UNPACKED_SIZE = 1024 ** 3

/** Fails for bytes that are no zip, and for one that says it would fill the memory. */
export function openZip(bytes: Uint8Array): Zip {
  let unpackedSize = 0
  unpack(bytes, {
    filter({ size, originalSize }) {
      unpackedSize += Math.max(size, originalSize)
      return false
    },
  })
  if (unpackedSize > Math.max(LARGEST_UNPACKED_SIZE, 2 * bytes.length)) throw new Error('The map is too large.')
  return new Map(Object.entries(unpack(bytes, { filter: ({ name }) => !name.endsWith('/') })))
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
