import { doesExist } from '../../basics/existence'
import { isRawObject, type RawObject } from '../../basics/rawJson'

/** What the manifest says of one entry. An entry that carries encryption parameters is encrypted. */
export type FileEntry = {
  readonly path: string
  readonly encrypted: boolean
} & EntryEncryption

export interface EntryEncryption {
  readonly cipherAlgorithm?: string
  readonly keyDerivationAlgorithm?: string
  /** Base64. */
  readonly keyDerivationSalt?: string
  /** Base64. */
  readonly keyDerivationIV?: string
  /** In bits. */
  readonly keyDerivationSize?: number
  readonly keyDerivationIterationCount?: number
}

export interface ArchiveManifest {
  readonly fileEntries: ReadonlyMap<string, FileEntry>
  readonly passwordHint?: string
}

/** The names of the encryption parameters in the manifest's JSON, in the order in which they are written. */
const encryptionKeys = [
  ['size', 'keyDerivationSize', 'number'],
  ['iteration-count', 'keyDerivationIterationCount', 'number'],
  ['algorithm-name', 'cipherAlgorithm', 'string'],
  ['key-derivation-name', 'keyDerivationAlgorithm', 'string'],
  ['salt', 'keyDerivationSalt', 'string'],
  ['iv', 'keyDerivationIV', 'string'],
] as const

/** Reads the manifest strictly: without it nobody can tell which entries are encrypted. */
export function parseArchiveManifest(value: unknown): ArchiveManifest {
  const manifest = expectObject(value)
  const listed = ownValue(manifest, 'file-entries')
  const fileEntries = new Map<string, FileEntry>()
  if (doesExist(listed)) {
    for (const [path, entry] of Object.entries(expectObject(listed))) fileEntries.set(path, parseEntry(path, entry))
  }
  const hint = ownValue(manifest, 'password-hint')
  return doesExist(hint) ? { fileEntries, passwordHint: expectText(hint) } : { fileEntries }
}

function parseEntry(path: string, value: unknown): FileEntry {
  const data = ownValue(expectObject(value), 'encryption-data')
  if (!doesExist(data)) return { path, encrypted: false }
  const object = expectObject(data)
  const encryption: Record<string, string | number> = {}
  for (const [key, field, type] of encryptionKeys) {
    const parameter = ownValue(object, key)
    if (!doesExist(parameter)) continue
    encryption[field] = type === 'number' ? expectNumber(parameter) : expectText(parameter)
  }
  return { path, encrypted: Object.keys(encryption).length > 0, ...encryption }
}

/** An entry that the manifest does not list may be encrypted; nobody knows how. */
export function lookUpFileEntry(manifest: ArchiveManifest, path: string): FileEntry {
  return manifest.fileEntries.get(path) ?? { path, encrypted: true }
}

export function makeArchiveManifestJSON(manifest: ArchiveManifest): object {
  const entries = [...manifest.fileEntries.values()].map(entry => [entry.path, makeEntryJSON(entry)] as const)
  return {
    // Object.fromEntries makes own properties, whatever the names are.
    'file-entries': Object.fromEntries(entries),
    ...(manifest.passwordHint ? { 'password-hint': manifest.passwordHint } : {}),
  }
}

export function makeEntryJSON(entry: EntryEncryption): object {
  const set = encryptionKeys.flatMap(([key, field]) => (entry[field] ? [[key, entry[field]] as const] : []))
  return set.length > 0 ? { 'encryption-data': Object.fromEntries(set) } : {}
}

const ownValue = (object: RawObject, key: string): unknown => (Object.hasOwn(object, key) ? object[key] : undefined)

function expectObject(value: unknown): RawObject {
  if (!isRawObject(value)) throw new Error(`Not a JSON object: ${JSON.stringify(value)}`)
  return value
}

function expectText(value: unknown): string {
  if (typeof value !== 'string') throw new Error(`Not a JSON string: ${JSON.stringify(value)}`)
  return value
}

function expectNumber(value: unknown): number {
  if (typeof value !== 'number') throw new Error(`Not a number: ${JSON.stringify(value)}`)
  return value
}
