import { type Base64Encoder, makeBase64Encoder } from '../svg/dataUri'

/** The Base64 text of bytes, or of a text's UTF-8 bytes. */
export const encodeBase64: Base64Encoder = makeBase64Encoder(byteText => btoa(byteText), new TextEncoder())

/** The last segment of a path; empty for a path that ends with "/". */
export function getResName(path: string): string {
  return path.slice(path.lastIndexOf('/') + 1)
}

/** The address of a picture or font that the host serves with the pages. */
export function prefixFernwing(path: string): string {
  return `/fernwing/${path}`
}
