import { pbkdf2 } from 'node:crypto'
import { renameSync, writeFileSync } from 'node:fs'
import { mkdir, readdir, readFile } from 'node:fs/promises'
import { basename, join, relative, sep } from 'node:path'
import { promisify } from 'node:util'
import { crc32 } from 'node:zlib'
import { strFromU8, strToU8, zipSync } from 'fflate'
import { generateContent } from '../../samples/generated'
import { archiveKorvaDocument, readManifest } from '../../src/document/archive/archive'
import { cryptography } from '../../src/document/archive/cryptography'
import { type Cryptography, decryptFileEntry, encryptFileEntry } from '../../src/document/archive/encryption'
import { KnownFileEntryPath } from '../../src/document/archive/entryPaths'
import { requireReadableJson } from '../../src/document/archive/textLimits'
import { DefaultMetadata, deserializeKorva } from '../../src/document/content/documentTexts'
import { openZip } from '../../src/io/archive/zip'

/** The host reads maps from these two folders and writes to `maps` alone. */
export interface MapFolders {
  readonly samples: string
  readonly maps: string
}

export interface MapTexts {
  readonly content: string
  readonly metadata: string
}

/** An archive that is open: its texts, and every entry as plain bytes for the page to load. */
export interface OpenMap {
  readonly texts: MapTexts
  readonly entries: ReadonlyMap<string, Uint8Array>
  readonly password: string
  readonly passwordHint: string
  /** Whether any of its files isn't what was once packed. It may open all the same, with topics missing. */
  readonly isDamaged?: boolean
  /** The co-edited file that it shows. */
  readonly fileId?: string
}

const extension = '.korva'
const generatedSamples = new Map([300, 1000, 5000].map(topicCount => [`${topicCount} topics`, topicCount]))

export async function listMaps(folders: MapFolders): Promise<{ samples: string[]; maps: string[] }> {
  const samples = await readdir(folders.samples, { withFileTypes: true })
  const maps = await readdir(folders.maps).catch(() => [])
  return {
    samples: [...samples.filter(entry => entry.isDirectory()).map(entry => entry.name), ...generatedSamples.keys()],
    maps: maps.filter(name => name.endsWith(extension)).map(name => basename(name, extension)),
  }
}

export async function openMap(
  folders: MapFolders,
  folder: unknown,
  name: unknown,
  password: unknown,
): Promise<OpenMap> {
  if (folder === 'samples') {
    const topicCount = generatedSamples.get(safeName(name))
    return topicCount ? openGenerated(topicCount) : openSample(join(folders.samples, safeName(name)))
  }
  const bytes = await readFile(join(folders.maps, safeName(name) + extension)).catch(() => {
    throw new Error(`There is no saved map "${name}".`)
  })
  return openUploadedMap(bytes, typeof password === 'string' ? password : '')
}

function openGenerated(topicCount: number): OpenMap {
  const texts = { content: JSON.stringify(generateContent(topicCount)), metadata: DefaultMetadata }
  return { texts, entries: new Map(), password: '', passwordHint: '' }
}

/** Any other sample is a folder that holds an archive's entries unpacked. */
async function openSample(folder: string): Promise<OpenMap> {
  const entries = new Map<string, Uint8Array>()
  for (const file of await readdir(folder, { recursive: true, withFileTypes: true })) {
    if (!file.isFile()) continue
    const path = join(file.parentPath, file.name)
    entries.set(relative(folder, path).split(sep).join('/'), await readFile(path))
  }
  return { texts: textsOf(entries), entries, password: '', passwordHint: '' }
}

const derive = promisify(pbkdf2)
/** Other programs ask for so many rounds that a map full of pictures would take a minute with the system's own. */
const fastCryptography: Cryptography = { ...cryptography, deriveKey: (...args) => derive(...args, 'sha512') }

/** Fails where any file of it can't be decrypted: as it is, it would be encrypted once more when the map is saved. */
export async function openUploadedMap(bytes: Uint8Array, password: string): Promise<OpenMap> {
  const archive = openZip(bytes)
  const { fileEntries, passwordHint = '' } = await readManifest(async entry => textOf(archive, entry.path))
  const hint = passwordHint && ` (${passwordHint})`
  const isLocked = [...fileEntries.values()].some(({ encrypted }) => encrypted)
  if (isLocked && !password) throw new Error(`This map needs its password${hint}`)
  const entries = new Map(archive)
  try {
    for (const [path, file] of archive) {
      const entry = fileEntries.get(path)
      if (!entry?.encrypted) continue
      const plain = await decryptFileEntry(fastCryptography, entry, file, { password })
      if (plain === file) throw new Error(`Nothing tells the key of ${path}`)
      entries.set(path, plain)
    }
    // With a wrong password now and then rubbish comes out.
    if (isLocked) JSON.parse(textOf(entries, KnownFileEntryPath.ContentJSON))
  } catch {
    throw new Error(`Wrong password or corrupted file${hint}`)
  }
  // Unpacking doesn't compare them.
  const checksums = checksumsIn(bytes)
  const isDamaged = [...archive.values()].some(file => !checksums.has(crc32(file)))
  return { texts: textsOf(entries), entries, password, passwordHint, isDamaged }
}

/** Of the files, as the archive's directory has them. */
function checksumsIn(archive: Uint8Array): ReadonlySet<number> {
  const bytes = Buffer.from(archive.buffer, archive.byteOffset, archive.length)
  const checksums = new Set<number>()
  const [signature, shortestEntry] = ['PK\x01\x02', 46]
  for (let entry = bytes.indexOf(signature); entry >= 0; entry = bytes.indexOf(signature, entry + shortestEntry)) {
    if (entry + shortestEntry <= bytes.length) checksums.add(bytes.readUInt32LE(entry + 16))
  }
  return checksums
}

/** Writes the map into the folder of maps and answers the name that it got. */
export async function saveMap(
  folders: MapFolders,
  name: unknown,
  texts: MapTexts,
  opened: OpenMap | null,
): Promise<string> {
  const fileName = safeName(name)
  const entries = await archiveEntriesOf(texts, opened?.entries ?? new Map(), opened ?? {})
  await mkdir(folders.maps, { recursive: true })
  const archive = zipSync(Object.fromEntries(entries))
  // The map that is there stays whole if the writing fails, and no other save can come in between.
  const path = join(folders.maps, fileName + extension)
  writeFileSync(`${path}.new`, archive)
  renameSync(`${path}.new`, path)
  return fileName
}

/** The entries of an archive with these texts and those of the `files` that it uses; encrypted if there is a password. */
export async function archiveEntriesOf(
  { content, metadata }: MapTexts,
  files: ReadonlyMap<string, Uint8Array>,
  { password = '', passwordHint = '' }: { readonly password?: string; readonly passwordHint?: string } = {},
): Promise<Map<string, Uint8Array>> {
  const document = await deserializeKorva(content, metadata, error => {
    throw error
  })
  if (!document) throw new Error('The map cannot be written.')
  const entries = new Map<string, Uint8Array>()
  await archiveKorvaDocument(
    document,
    async (entry, text) => {
      entries.set(entry.path, await encryptFileEntry(cryptography, entry, strToU8(text), { password }))
    },
    async entry => {
      const bytes = files.get(entry.path)
      if (bytes) entries.set(entry.path, await encryptFileEntry(cryptography, entry, bytes, { password }))
    },
    { passwordHint },
  )
  return entries
}

/** A name of one file or folder, so that no path leads out of the folders above. */
function safeName(name: unknown): string {
  if (typeof name !== 'string' || !/^(?!\.)[^\p{Cc}\\/:*?"<>|]{1,100}$/u.test(name)) {
    throw new Error('Names of maps have up to 100 characters, begin with no dot, and have none of / \\ : * ? " < > |')
  }
  return name
}

function textsOf(entries: ReadonlyMap<string, Uint8Array>): MapTexts {
  return {
    content: textOf(entries, KnownFileEntryPath.ContentJSON),
    metadata: textOf(entries, KnownFileEntryPath.MetadataJSON),
  }
}

function textOf(entries: ReadonlyMap<string, Uint8Array>, path: string): string {
  const bytes = entries.get(path)
  if (!bytes) throw new Error(`This is no map: it has no ${path}.`)
  const text = strFromU8(bytes)
  requireReadableJson(text)
  return text
}
