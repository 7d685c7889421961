export function uriForData(base64: string, mimeType = 'application/octet-stream'): string {
  return `data:${mimeType};base64,${base64}`
}

/** A text counts as its UTF-8 bytes. */
export type Base64Encoder = (data: string | ArrayBuffer | Uint8Array) => string

// How many bytes become arguments of one call; engines limit the number of arguments.
const chunkLength = 0x2000

/** An encoder over the page's own base-64 function, which takes one character of code 0 to 255 per byte. */
export function makeBase64Encoder(
  encodeByteText: (byteText: string) => string,
  textEncoder: TextEncoder,
): Base64Encoder {
  return data => {
    const bytes = typeof data === 'string' ? textEncoder.encode(data) : new Uint8Array(data)
    let byteText = ''
    for (let start = 0; start < bytes.length; start += chunkLength) {
      byteText += String.fromCharCode(...bytes.subarray(start, start + chunkLength))
    }
    return encodeByteText(byteText)
  }
}
