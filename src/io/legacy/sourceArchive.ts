import { type Decrypt, decrypt as decryptEntry, generateFileEntry } from '../archive/decryption'
import { file, type Zip } from '../archive/zip'
import { detectArchiveEncryption, readSourceManifest } from './manifest'

export interface ImportOptions {
  readonly password?: string
  /** In place of the system's own. */
  readonly decrypt?: Decrypt
}

/** An archive that is being imported. Reading fails for an entry that cannot be decrypted. */
export interface SourceArchive {
  readonly encrypted: boolean
  readonly listedPaths: readonly string[]
  /** The entry's plain bytes; null when the archive doesn't hold it. */
  read(path: string, alternate?: string): Promise<Uint8Array | null>
  /** Null also for an entry that the manifest doesn't list. */
  readListed(path: string, alternate?: string): Promise<Uint8Array | null>
}

export function openSourceArchive(zip: Zip, { password, decrypt }: ImportOptions = {}): SourceArchive {
  const manifest = readSourceManifest(zip)
  const { encrypted } = detectArchiveEncryption(manifest)

  async function read(path: string, alternate?: string): Promise<Uint8Array | null> {
    const bytes = file(zip, path, alternate)
    if (!bytes) return null
    const entry = generateFileEntry(manifest.fileEntries.get(path), path, encrypted)
    // The caller's own may know the password by itself.
    if (decrypt) return decrypt(bytes, entry, { password })
    // The cipher text would come back as it is, and pass for a picture.
    if (entry.encrypted && entry.keyDerivationSalt && !password) throw new Error(`${path} needs a password`)
    return decryptEntry(bytes, entry, { password })
  }

  return {
    encrypted,
    listedPaths: [...manifest.fileEntries.keys()],
    read,
    readListed: async (path, alternate) => (manifest.fileEntries.has(path) ? read(path, alternate) : null),
  }
}
