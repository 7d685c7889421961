import { md5 } from '@noble/hashes/legacy.js'
import { asyncLoop, concatBytes } from '@noble/hashes/utils.js'
import type { RawObject } from '../../basics/rawJson'
import { cryptography } from '../../document/archive/cryptography'
import { keyLengthOf } from '../../document/archive/encryption'
import type { FileEntry } from '../../document/archive/manifest'
import {
  M_ALGORITHM_NAME,
  M_ITERATION_COUNT,
  M_IV,
  M_KEY_DERIVATION_NAME,
  M_KEY_SIZE,
  M_SALT,
} from './vocabulary/entryNames'

/** What a manifest's encryption data say of an entry. Without such data it is not encrypted. */
export function generateFileEntry(record: RawObject | undefined, path: string, encrypted: boolean): FileEntry {
  const textFor = (key: string) => (typeof record?.[key] === 'string' ? record[key] : undefined)
  return {
    path,
    encrypted: record !== undefined && encrypted,
    cipherAlgorithm: textFor(M_ALGORITHM_NAME),
    keyDerivationAlgorithm: textFor(M_KEY_DERIVATION_NAME),
    keyDerivationIterationCount: Number(record?.[M_ITERATION_COUNT]),
    keyDerivationSize: Number(record?.[M_KEY_SIZE]),
    keyDerivationSalt: textFor(M_SALT),
    keyDerivationIV: textFor(M_IV),
  }
}

export type Decrypt = (
  bytes: Uint8Array,
  entry: FileEntry,
  options?: { readonly password?: string },
) => Uint8Array | Promise<Uint8Array>

const AES_BLOCK_LENGTH = 16
/** In milliseconds. */
const LONGEST_STEP = 10

/**
 * The entry's plain bytes; the same bytes where there is nothing to decrypt, or no password to do it with. A wrong
 * password mostly fails at the padding, and now and then gives rubbish.
 */
export const decrypt: Decrypt = async (bytes, entry, { password } = {}) => {
  const { keyDerivationSalt, keyDerivationIV, keyDerivationIterationCount } = entry
  if (!entry.encrypted || !password || !keyDerivationSalt || keyDerivationIterationCount === undefined) return bytes
  const salt = cryptography.fromBase64(keyDerivationSalt)
  const iv = keyDerivationIV ? cryptography.fromBase64(keyDerivationIV) : new Uint8Array(AES_BLOCK_LENGTH)
  const iterations = keyDerivationIterationCount || 1
  const keyLength = keyLengthOf(entry)
  const key = await inBackground(() =>
    entry.keyDerivationAlgorithm === 'PKCS12'
      ? generateOldKey(password, salt, iterations, keyLength / 4)
      : cryptography.deriveKey(password, salt, iterations, keyLength),
  )
  return cryptography.decrypt(bytes, key, iv)
}

/** What pauses now and then lets the page's timers run in between. Without a scheduler they take turns anyway. */
const inBackground = <Result>(work: () => Promise<Result>): Promise<Result> =>
  typeof scheduler === 'undefined' ? work() : scheduler.postTask(work, { priority: 'background' })

/**
 * The key derivation of PKCS #12 (RFC 7292, B.2) with MD5. The length is in words of four bytes. The page goes on
 * meanwhile.
 */
export async function generateOldKey(
  password: string,
  salt: Uint8Array,
  iterations: number,
  keyWords: number,
): Promise<Uint8Array> {
  const keyMaterialId = new Uint8Array(md5.blockLen).fill(1)
  const input = concatBytes(repeatedToBlocks(salt), repeatedToBlocks(terminatedUTF16Of(password)))
  const key = new Uint8Array(keyWords * 4)
  for (let offset = 0; offset < key.length; offset += md5.outputLen) {
    let digest = md5(concatBytes(keyMaterialId, input))
    await asyncLoop(Math.max(0, Math.ceil(iterations - 1)), LONGEST_STEP, () => {
      digest = md5(digest)
    })
    key.set(digest.subarray(0, key.length - offset), offset)
    const addend = repeatedToBlocks(digest)
    for (let start = 0; start < input.length; start += md5.blockLen) {
      addPlusOne(input.subarray(start, start + md5.blockLen), addend)
    }
  }
  return key
}

function repeatedToBlocks(bytes: Uint8Array): Uint8Array {
  const length = Math.ceil(bytes.length / md5.blockLen) * md5.blockLen
  return Uint8Array.from({ length }, (_, index) => bytes[index % bytes.length] ?? 0)
}

/** High bytes first, and a zero at the end. */
function terminatedUTF16Of(text: string): Uint8Array {
  const view = new DataView(new ArrayBuffer(2 * text.length + 2))
  for (let index = 0; index < text.length; index++) view.setUint16(2 * index, text.charCodeAt(index))
  return new Uint8Array(view.buffer)
}

/** Both are big-endian numbers of one length; the sum replaces the first, without its last carry. */
function addPlusOne(block: Uint8Array, addend: Uint8Array): void {
  let carry = 1
  for (let index = block.length - 1; index >= 0; index--) {
    const sum = (block[index] ?? 0) + (addend[index] ?? 0) + carry
    block[index] = sum
    carry = sum >> 8
  }
}
