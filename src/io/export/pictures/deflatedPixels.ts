import { Zlib } from 'fflate'
import type { Size } from '../../../basics/geometry/size'
import { rasteriseSVG, type SVGPieces } from '../../../toolkit/bridge/rasterising'
import { EMPTY_PICTURE } from './sheetPicture'

/** The picture that pieces of SVG markup make at a scale, as a zlib stream of what `bytesOf` makes of its rows, the top ones first. */
export async function deflatePixels(
  pieces: SVGPieces,
  scale: number,
  bytesOf: (rows: ImageData) => Uint8Array<ArrayBuffer>,
): Promise<Size & { readonly data: Uint8Array<ArrayBuffer> }> {
  const { push, finish } = startDeflating()
  const size = await rasteriseSVG(pieces, scale, rows => push(bytesOf(rows)))
  if (size.width === 0 || size.height === 0) throw new Error(EMPTY_PICTURE)
  return { ...size, data: await finish() }
}

interface Deflating {
  push(bytes: Uint8Array<ArrayBuffer>): Promise<void>
  finish(): Promise<Uint8Array<ArrayBuffer>>
}

/** The browser's own compression is several times as fast; the oldest browsers don't have it. */
function startDeflating(): Deflating {
  return typeof CompressionStream === 'undefined' ? deflateByLibrary() : deflateByBrowser()
}

function deflateByBrowser(): Deflating {
  const { readable, writable } = new CompressionStream('deflate')
  const writer = writable.getWriter()
  const result = new Response(readable).arrayBuffer()
  return {
    push: bytes => writer.write(bytes),
    async finish() {
      await writer.close()
      return new Uint8Array(await result)
    },
  }
}

function deflateByLibrary(): Deflating {
  const chunks: Uint8Array<ArrayBuffer>[] = []
  const stream = new Zlib(chunk => chunks.push(chunk.slice()))
  return {
    push: async bytes => stream.push(bytes),
    async finish() {
      stream.push(new Uint8Array(0), true)
      return new Uint8Array(await new Blob(chunks).arrayBuffer())
    },
  }
}
