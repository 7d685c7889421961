import { type Base64Encoder, makeBase64Encoder } from '../svg/dataUri'

/** The Base64 text of bytes, or of a text's UTF-8 bytes. */
export const encodeBase64: Base64Encoder = makeBase64Encoder(byteText => btoa(byteText), new TextEncoder())

/** Fails for a text that is no Base64. */
export function decodeBase64(text: string): Uint8Array<ArrayBuffer> {
  const byteText = atob(text)
  const bytes = new Uint8Array(byteText.length)
  for (let index = 0; index < bytes.length; index++) bytes[index] = byteText.charCodeAt(index)
  return bytes
}

/** Of a data URL in Base64, as canvases make them. */
export const bytesOfDataURL = (url: string): Uint8Array => decodeBase64(url.slice(url.indexOf(',') + 1))

/** The last segment of a path; empty for a path that ends with "/". */
export function getResName(path: string): string {
  return path.slice(path.lastIndexOf('/') + 1)
}

/** The address of a picture or font that the host serves with the pages. */
export function prefixFernwing(path: string): string {
  return `/fernwing/${path}`
}
