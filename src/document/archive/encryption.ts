import type { EntryEncryption, FileEntry } from './manifest'

/** What encrypting needs of the platform; `cryptography` is the system's own. */
export interface Cryptography {
  /** PBKDF2 with HMAC-SHA-512; the password counts as UTF-8, the length is in bytes. */
  readonly deriveKey: (
    password: string,
    salt: Uint8Array,
    iterationCount: number,
    length: number,
  ) => Promise<Uint8Array>
  /** AES in CBC mode with PKCS#7 padding. */
  readonly encrypt: (bytes: Uint8Array, key: Uint8Array, iv: Uint8Array) => Uint8Array
  readonly decrypt: (bytes: Uint8Array, key: Uint8Array, iv: Uint8Array) => Uint8Array
  readonly toBase64: (bytes: Uint8Array) => string
  readonly fromBase64: (text: string) => Uint8Array
  readonly randomBytes: (count: number) => Uint8Array
}

/** What a write callback receives for an entry. One that encrypts adds the encryption fields, which the manifest keeps. */
export type ArchiveEntryDescriptor = {
  readonly path: string
  readonly encryptable: boolean
} & { -readonly [Field in keyof EntryEncryption]: EntryEncryption[Field] }

const keySize = 128
const iterationCount = 1024

/** Half a minute's work. A damaged manifest may ask for more, which would never end. */
const MOST_ITERATIONS = 10_000_000
/** In bytes. */
const LONGEST_KEY = 32

/** The entry's plain bytes; bytes that are not encrypted, or cannot be without these arguments, come back unchanged. */
export async function decryptFileEntry(
  crypto: Cryptography,
  entry: FileEntry,
  bytes: Uint8Array,
  { password }: { readonly password?: string | undefined },
): Promise<Uint8Array> {
  const { keyDerivationSalt: salt, keyDerivationIV: iv, keyDerivationIterationCount, keyDerivationSize } = entry
  if (!entry.encrypted || !password || !salt || !iv) return bytes
  if (keyDerivationIterationCount === undefined || keyDerivationSize === undefined) return bytes
  const keyLength = keyLengthOf(entry)
  const key = await crypto.deriveKey(password, crypto.fromBase64(salt), keyDerivationIterationCount, keyLength)
  return crypto.decrypt(bytes, key, crypto.fromBase64(iv))
}

/** In bytes. Fails for an entry whose key is longer, or takes more work, than any that is really used. */
export function keyLengthOf({ keyDerivationSize, keyDerivationIterationCount = 0 }: EntryEncryption): number {
  const keyLength = (keyDerivationSize || keySize) / 8
  if (keyDerivationIterationCount > MOST_ITERATIONS || keyLength > LONGEST_KEY) {
    throw new Error(`No key has ${keyLength} bytes and ${keyDerivationIterationCount} iterations`)
  }
  return keyLength
}

/** The bare cipher text; what reading it again needs is recorded on the descriptor. */
export async function encryptFileEntry(
  crypto: Cryptography,
  entry: ArchiveEntryDescriptor,
  bytes: Uint8Array,
  { password }: { readonly password?: string | undefined },
): Promise<Uint8Array> {
  if (!entry.encryptable || !password) return bytes
  const salt = crypto.randomBytes(8)
  const iv = crypto.randomBytes(16)
  const key = await crypto.deriveKey(password, salt, iterationCount, keySize / 8)
  const encrypted = crypto.encrypt(bytes, key, iv)
  entry.keyDerivationSize = keySize
  entry.keyDerivationIterationCount = iterationCount
  entry.keyDerivationSalt = crypto.toBase64(salt)
  entry.keyDerivationIV = crypto.toBase64(iv)
  entry.cipherAlgorithm = 'AES/CBC/PKCS5Padding'
  entry.keyDerivationAlgorithm = 'PBKDF2WithHmacSHA512'
  return encrypted
}
