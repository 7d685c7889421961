import { cbc } from '@noble/ciphers/aes.js'
import { pbkdf2Async } from '@noble/hashes/pbkdf2.js'
import { sha512 } from '@noble/hashes/sha2.js'
import type { Cryptography } from './encryption'

/** The browser's own cryptography works in secure contexts only, which a web view's page may not be. */
export const cryptography: Cryptography = {
  deriveKey: (password, salt, iterationCount, length) =>
    pbkdf2Async(sha512, new TextEncoder().encode(password), salt, { c: iterationCount, dkLen: length }),
  encrypt: (bytes, key, iv) => cbc(key, iv).encrypt(bytes),
  decrypt: (bytes, key, iv) => cbc(key, iv).decrypt(bytes),
  toBase64: bytes => btoa(Array.from(bytes, byte => String.fromCharCode(byte)).join('')),
  fromBase64: text => Uint8Array.from(atob(text), character => character.charCodeAt(0)),
  randomBytes: count => crypto.getRandomValues(new Uint8Array(count)),
}
