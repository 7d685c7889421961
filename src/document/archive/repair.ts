/*
 * Mends the content of an archive and writes the archive out again. The manifest is read first,
 * since the other entries are looked up in it, then metadata, content and the further entries.
 * Writing begins only when all of these have been read, and each write may leave encryption data
 * in its descriptor. The manifest goes last, because it must take up that data.
 */
import { jsonTextOf } from '../../basics/jsonText'
import { newElementId } from '../../basics/randomId'
import {
  blamingPassword,
  furtherEntriesOf,
  type OnOtherEntry,
  type ReadEntry,
  readManifest,
  type WriteEntry,
  type WriteResource,
} from './archive'
import { repairContent } from './contentRepair'
import type { ArchiveEntryDescriptor } from './encryption'
import { KnownFileEntryPath } from './entryPaths'
import { lookUpFileEntry, makeEntryJSON } from './manifest'
import { parseStoredJson } from './textLimits'

/**
 * fixKorvaFile writes content, metadata and manifest by calls of its own. If they also came up
 * among the further entries, they would be written twice.
 */
const carriedByRepair: ReadonlySet<string> = new Set([
  KnownFileEntryPath.ContentJSON,
  KnownFileEntryPath.MetadataJSON,
  KnownFileEntryPath.ManifestJSON,
  KnownFileEntryPath.ContentXML,
])

/** Rewrites an archive whose content is damaged: the content mended, everything else as it was. */
export async function fixKorvaFile(
  readEntry: ReadEntry,
  onOtherEntry: OnOtherEntry,
  writeEntry: WriteEntry,
  writeResource: WriteResource,
): Promise<void> {
  // Kept beside the parsed manifest, so that the very same text can be written back when nothing
  // was encrypted.
  let manifestText = ''
  const manifest = await readManifest(async entry => {
    manifestText = await readEntry(entry)
    return manifestText
  })
  const further = furtherEntriesOf(manifest, carriedByRepair)
  const { metadata, content } = await blamingPassword(manifest, async () => {
    const metadata = await readEntry(lookUpFileEntry(manifest, KnownFileEntryPath.MetadataJSON))
    const content = parseStoredJson(await readEntry(lookUpFileEntry(manifest, KnownFileEntryPath.ContentJSON)))
    for (const entry of further) await onOtherEntry(entry)
    return { metadata, content }
  })
  // An empty metadata text fails here, as does content that parses to null; an empty object
  // passes.
  if (!metadata || !content) throw new Error('Encounter an error while reading the file.')
  const repaired = repairContent(content, newElementId)

  const encrypted: ArchiveEntryDescriptor[] = []
  const write = async (path: string, handOver: (entry: ArchiveEntryDescriptor) => Promise<void>) => {
    const descriptor: ArchiveEntryDescriptor = { path, encryptable: true }
    await handOver(descriptor)
    // The callee may set the algorithm on the descriptor it is handed, so this can be checked only
    // after the wait.
    if (descriptor.cipherAlgorithm) encrypted.push(descriptor)
  }
  await write(KnownFileEntryPath.ContentJSON, entry => writeEntry(entry, jsonTextOf(repaired)))
  await write(KnownFileEntryPath.MetadataJSON, entry => writeEntry(entry, metadata))
  // Only the path is taken over: each write starts from a new descriptor, without the encryption
  // data of the entry that was read.
  for (const { path } of further) await write(path, writeResource)
  // Must come after all other writes, as `encrypted` is complete only then. It isn't encryptable,
  // because reading starts with it.
  await writeEntry(
    { path: KnownFileEntryPath.ManifestJSON, encryptable: false },
    withEncryptionData(manifestText, encrypted),
  )
}

/** Entries that were encrypted anew got a fresh salt and vector: without these in the manifest nobody could read them. */
function withEncryptionData(manifestText: string, encrypted: readonly ArchiveEntryDescriptor[]): string {
  if (encrypted.length === 0) return manifestText
  const manifest = JSON.parse(manifestText)
  const entries = new Map<string, unknown>(Object.entries(manifest['file-entries'] ?? {}))
  for (const entry of encrypted) {
    // The new encryption data replaces members of the same name, while other members of the entry
    // stay. A path that the manifest doesn't list yet is added.
    entries.set(entry.path, { ...(entries.get(entry.path) ?? {}), ...makeEntryJSON(entry) })
  }
  return JSON.stringify({ ...manifest, 'file-entries': Object.fromEntries(entries) })
}
