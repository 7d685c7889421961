import { jsonTextOf } from '../../basics/jsonText'
import { deserializeDocumentContent } from '../content/reading/contentReader'
import type { DeserializationWarning } from '../content/reading/warnings'
import { serializeDocumentContent } from '../content/writing/contentWriter'
import type { Document } from '../views/document'
import type { ArchiveEntryDescriptor } from './encryption'
import { isSafeEntryPath, KnownFileEntryPath, textEntryPaths } from './entryPaths'
import { legacyContent } from './legacyContent'
import {
  type ArchiveManifest,
  type FileEntry,
  lookUpFileEntry,
  makeArchiveManifestJSON,
  parseArchiveManifest,
} from './manifest'
import { parseStoredJson } from './textLimits'
import { isUnsupportedDataStructureVersion, readDataStructureVersion, UnsupportedDataStructureError } from './versions'

/** Answers the text of an entry, decrypted where it is encrypted. */
export type ReadEntry = (entry: FileEntry) => Promise<string>
export type OnOtherEntry = (entry: FileEntry) => Promise<void>
export type WriteEntry = (entry: ArchiveEntryDescriptor, text: string) => Promise<void>
export type WriteResource = (entry: ArchiveEntryDescriptor) => Promise<void>

export class WrongPasswordError extends Error {
  readonly passwordHint: string
  constructor(passwordHint: string) {
    super('Wrong password or corrupted file')
    this.name = 'WrongPasswordError'
    this.passwordHint = passwordHint
  }
}

/** Reads a document from its archive; the entries that are no texts of its own go to `onOtherEntry`, in their order. */
export async function unarchiveKorvaDocument(
  readEntry: ReadEntry,
  onOtherEntry: OnOtherEntry,
  options: {
    readonly skipsDataStructureCheck?: boolean
    readonly onWarning?: (warning: DeserializationWarning) => void
  } = {},
): Promise<Document> {
  const manifest = await readManifest(readEntry)
  return blamingPassword(manifest, async () => {
    const metadata = parseStoredJson(await readEntry(lookUpFileEntry(manifest, KnownFileEntryPath.MetadataJSON)))
    const cache = await readCache(manifest, readEntry)
    const version = readDataStructureVersion(metadata)
    if (!options.skipsDataStructureCheck && isUnsupportedDataStructureVersion(version)) {
      throw new UnsupportedDataStructureError(version)
    }
    const content = parseStoredJson(await readEntry(lookUpFileEntry(manifest, KnownFileEntryPath.ContentJSON)))
    const { onWarning } = options
    const document = deserializeDocumentContent(content, metadata, cache, onWarning ? { onWarning } : {})
    for (const entry of furtherEntriesOf(manifest, textEntryPaths)) await onOtherEntry(entry)
    return document
  })
}

export async function readManifest(readEntry: ReadEntry): Promise<ArchiveManifest> {
  return parseArchiveManifest(
    parseStoredJson(await readEntry({ path: KnownFileEntryPath.ManifestJSON, encrypted: false })),
  )
}

/** Entries beside the archive's own texts. Paths that lead out of the archive stay with the manifest. */
export function furtherEntriesOf(manifest: ArchiveManifest, ownEntries: ReadonlySet<string>): readonly FileEntry[] {
  return [...manifest.fileEntries.values()].filter(({ path }) => !ownEntries.has(path) && isSafeEntryPath(path))
}

/** With an encrypted content entry every failure looks like a wrong password: the texts come out as rubbish. */
export async function blamingPassword<Result>(manifest: ArchiveManifest, read: () => Promise<Result>): Promise<Result> {
  try {
    return await read()
  } catch (error) {
    if (!lookUpFileEntry(manifest, KnownFileEntryPath.ContentJSON).encrypted) throw error
    throw new WrongPasswordError(manifest.passwordHint ?? '')
  }
}

async function readCache(manifest: ArchiveManifest, readEntry: ReadEntry): Promise<unknown> {
  try {
    return parseStoredJson(await readEntry(lookUpFileEntry(manifest, KnownFileEntryPath.CacheJSON)))
  } catch {
    return undefined
  }
}

/**
 * Writes a document as archive entries, one after another. The callbacks decide whether to encrypt an entry: what they
 * add to its descriptor goes into the manifest.
 */
export async function archiveKorvaDocument(
  document: Document,
  writeEntry: WriteEntry,
  writeResource: WriteResource,
  options: {
    readonly additionalResources?: readonly string[]
    readonly passwordHint?: string
    /** In place of the document's own cache; null writes none. */
    readonly cache?: object | null
  } = {},
): Promise<void> {
  const { content, metadata, resources } = serializeDocumentContent(document)
  const cache = options.cache === undefined ? document.externalCache : options.cache
  const fileEntries = new Map<string, FileEntry>()

  const write = async (path: string, handOver: (entry: ArchiveEntryDescriptor) => Promise<void>) => {
    const descriptor: ArchiveEntryDescriptor = { path, encryptable: true }
    await handOver(descriptor)
    const { encryptable: _, ...recorded } = descriptor
    fileEntries.set(path, { ...recorded, encrypted: Boolean(descriptor.cipherAlgorithm) })
  }
  const writeJson = (path: string, value: unknown) => write(path, entry => writeEntry(entry, jsonTextOf(value)))

  await writeJson(KnownFileEntryPath.ContentJSON, content)
  await writeJson(KnownFileEntryPath.MetadataJSON, metadata)
  if (cache) await writeJson(KnownFileEntryPath.CacheJSON, cache)
  for (const path of [...resources, ...(options.additionalResources ?? [])]) await write(path, writeResource)

  const manifest = makeArchiveManifestJSON({ fileEntries, passwordHint: options.passwordHint ?? '' })
  await writeEntry({ path: KnownFileEntryPath.ManifestJSON, encryptable: false }, JSON.stringify(manifest))
  await writeEntry({ path: KnownFileEntryPath.ContentXML, encryptable: false }, legacyContent)
}
