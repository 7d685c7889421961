import { leadsOutOfArchive } from '../../../document/archive/entryPaths'
import { loadImage, readBlobAsDataURL } from '../../../toolkit/bridge/rasterising'
import { bytesOfDataURL, decodeBase64, encodeBase64 } from '../../../toolkit/bridge/resources'
import { makeEquationSVG } from '../../../toolkit/equation/typesetter'
import { loadTypesetter } from '../../../toolkit/equation/typesetterLoading'
import type { Size } from '../../../toolkit/geometry/size'
import { uriForData } from '../../../toolkit/svg/dataUri'
import { isAttachmentLink } from '../../../toolkit/vocabulary/topicContent/links'
import type { ExportHost } from '../exportHost'

/** How the files begin that a Word document can hold as they are. */
const signatures = [
  ['.png', '\x89PNG'],
  ['.jpg', '\xff\xd8\xff'],
  ['.gif', 'GIF8'],
  ['.bmp', 'BM'],
] as const

export type ImageInfo = {
  readonly data: Uint8Array
  readonly extension: (typeof signatures)[number][0]
  /** In pixels, where the picture itself says how large it is shown. */
  readonly size?: Size
}

/**
 * Answers a picture that is shown at that size in pixels, or null to leave it out. By its kind the source is a marker's
 * id, a topic's image source, an equation's data URL, or TeX.
 */
export type GetImageInfo = (
  kind: 'marker' | 'zuq' | 'base64' | 'tex',
  source: string,
  width: number | null,
  height: number | null,
) => Promise<ImageInfo | null>

type Providers = Pick<ExportHost, 'provideMarker' | 'provideResource'>

/** For one export. It fails only for a picture that cannot be fetched. */
export function makeWordImageResolver(host: Providers): GetImageInfo {
  const markers = new Map<string, Promise<ImageInfo>>()
  return async (kind, source, width, height) => {
    if (kind === 'marker') {
      const key = `${width} ${source}`
      const marker = markers.get(key) ?? markerImageOf(source, width, height, host)
      markers.set(key, marker)
      return marker
    }
    if (kind === 'tex') return formulaImageOf(source).catch(leavingOut('tex'))
    if (leadsOutOfArchive(source)) return null
    if (kind === 'zuq' || isAttachmentLink(source)) return storedImageOf(source, width, height, host)
    return doubleSizePNGOf(source, width, height).catch(leavingOut('base64'))
  }
}

const leavingOut = (what: string) => (error: unknown) => {
  console.error(`${what} image error: `, error)
  return null
}

/** One blue pixel at half opacity. */
const FALLBACK_MARKER =
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR4nGNgYPhfDwACggF/FjslngAAAABJRU5ErkJggg=='

async function markerImageOf(id: string, width: number | null, height: number | null, { provideMarker }: Providers) {
  try {
    const marker = await new Promise<{ readonly imageSource: string } | null>(provideMarker(id))
    if (marker) return await doubleSizePNGOf(marker.imageSource, width, height)
  } catch (error) {
    console.error('marker src error: ', error)
  }
  return { data: decodeBase64(FALLBACK_MARKER), extension: '.png' } as const
}

async function formulaImageOf(tex: string): Promise<ImageInfo> {
  await loadTypesetter()
  const markup = makeEquationSVG(tex)
  if (!markup) throw new Error(`Cannot typeset ${tex}`)
  const address = uriForData(encodeBase64(markup), 'image/svg+xml')
  const { width, height } = await loadImage(address)
  return { ...(await doubleSizePNGOf(address, width, height)), size: { width, height } }
}

/** Its type is what its bytes say. One that is no picture at all is left out. */
async function storedImageOf(source: string, width: number | null, height: number | null, host: Providers) {
  // This waits for a file that is still being uploaded. After a failed upload the host may have it all the same.
  const address = await new Promise<string | null>(host.provideResource(source))
  const file = await (source.endsWith('.svg')
    ? fetchPicture(address ?? source).catch(leavingOut('svg'))
    : fetchPicture(source.replace(/^zuq:/, 'zuq/')))
  if (!file) return null
  const data = new Uint8Array(await file.arrayBuffer())
  const start = String.fromCharCode(...data.subarray(0, 64))
  const [extension] = signatures.find(([, signature]) => start.startsWith(signature)) ?? []
  // Browsers tell all pictures by their bytes but SVG.
  if (/^(\xef\xbb\xbf)?\s*</.test(start)) {
    const svg = await readBlobAsDataURL(file.slice(0, file.size, 'image/svg+xml'))
    return doubleSizePNGOf(svg, width, height).catch(leavingOut('svg'))
  }
  const raster = await readBlobAsDataURL(file.slice(0, file.size, 'image/png'))
  const image = extension ? loadImage(raster).then(() => ({ data, extension })) : doubleSizePNGOf(raster, width, height)
  return image.catch(() => null)
}

async function fetchPicture(address: string): Promise<Blob> {
  const response = await fetch(address)
  if (!response.ok) throw new Error(`Failed to load image: ${response.status}`)
  return response.blob()
}

/** A side that isn't given is the picture's own. */
async function doubleSizePNGOf(address: string, width: number | null, height: number | null): Promise<ImageInfo> {
  const image = await loadImage(address)
  const canvas = document.createElement('canvas')
  canvas.width = 2 * (width || image.width)
  canvas.height = 2 * (height || image.height)
  const context = canvas.getContext('2d')
  if (!context) throw new Error('Failed to get 2D context from canvas.')
  context.drawImage(image, 0, 0, canvas.width, canvas.height)
  const data = bytesOfDataURL(canvas.toDataURL('image/png'))
  if (data.length === 0) throw new Error('The picture is empty, or too large')
  return { data, extension: '.png' }
}
