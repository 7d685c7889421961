/**
 * Writes into a JPEG how many of its pixels make an inch, in place of what it says. The JFIF header follows the two bytes that
 * every JPEG begins with.
 */
export function withJPEGDensity(jpeg: Uint8Array, dotsPerInch: number): Uint8Array<ArrayBuffer> {
  const unitIsInch = 1
  const density = [unitIsInch, ...bigEndian(dotsPerInch, 2), ...bigEndian(dotsPerInch, 2)]
  if (holds(jpeg, 6, 'JFIF\0')) return spliced(jpeg, 13, density.length, density)
  const [version, noThumbnail] = [bigEndian(0x0101, 2), bigEndian(0, 2)]
  return spliced(jpeg, 2, 0, [0xff, 0xe0, 0, 16, ...bytesOf('JFIF\0'), ...version, ...density, ...noThumbnail])
}

const bytesOf = (text: string) => new TextEncoder().encode(text)

const holds = (file: Uint8Array, start: number, text: string) =>
  bytesOf(text).every((byte, index) => file[start + index] === byte)

const bigEndian = (value: number, length: number) =>
  Array.from({ length }, (_, index) => (value >>> (8 * (length - 1 - index))) & 0xff)

function spliced(
  file: Uint8Array,
  start: number,
  removedCount: number,
  inserted: ArrayLike<number>,
): Uint8Array<ArrayBuffer> {
  const result = new Uint8Array(file.length - removedCount + inserted.length)
  result.set(file.subarray(0, start))
  result.set(inserted, start)
  result.set(file.subarray(start + removedCount), start + inserted.length)
  return result
}
