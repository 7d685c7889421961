const HEX = Array.from({ length: 256 }, (_, byte) => byte.toString(16).padStart(2, '0'))

// Random bytes are drawn in bulk: asking for sixteen at a time costs more than the rest of the work.
const POOL_SIZE = 4096
let pool: Uint8Array<ArrayBuffer> | null = null
let next = POOL_SIZE

/** A random UUID of version 4. Works in insecure contexts too, where the platform's own maker is missing. */
export function randomId(): string {
  if (pool === null || next >= POOL_SIZE) {
    pool ??= new Uint8Array(POOL_SIZE)
    crypto.getRandomValues(pool)
    next = 0
  }
  let text = ''
  for (let index = 0; index < 16; index++) {
    let byte = pool[next + index] ?? 0
    if (index === 6) byte = (byte & 0x0f) | 0x40
    if (index === 8) byte = (byte & 0x3f) | 0x80
    if (index === 4 || index === 6 || index === 8 || index === 10) text += '-'
    text += HEX[byte]
  }
  next += 16
  return text
}

/** A fresh id for an element or a revision. */
export const newElementId: () => string = randomId
