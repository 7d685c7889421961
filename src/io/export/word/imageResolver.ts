import type { Size } from '../../../basics/geometry/size'
import { addressOfPicture, leadsOutOfArchive } from '../../../document/archive/entryPaths'
import { displaySizeOf } from '../../../drawing/node/image/topicImage'
import { EQUATION_LIMITS, IMAGE_LIMITS } from '../../../layout/topic/viewAttributes/imageViewRules'
import { loadImage, readBlobAsDataURL } from '../../../toolkit/bridge/rasterising'
import { bytesOfDataURL, decodeBase64 } from '../../../toolkit/bridge/resources'
import { makeEquationImageLoader } from '../../../toolkit/equation/imageLoader'
import { loadTypesetter } from '../../../toolkit/equation/typesetterLoading'
import { drawablePicture } from '../../../toolkit/svg/drawablePictures'
import { isAttachmentLink } from '../../../toolkit/vocabulary/topicContent/links'
import type { ExportHost } from '../exportHost'
import { isTurnedPhoto } from './photoOrientation'

/** How the files begin that a Word document can hold as they are. */
const signatures = [
  ['.png', '\x89PNG'],
  ['.jpg', '\xff\xd8\xff'],
  ['.gif', 'GIF8'],
  ['.bmp', 'BM'],
] as const

export interface ImageInfo {
  readonly data: Uint8Array
  readonly extension: (typeof signatures)[number][0]
  /** In pixels, as the map shows the picture. */
  readonly size?: Size
}

/**
 * Answers a picture, or null to leave it out. The size is the chosen one in pixels, of which either side may be open. By
 * its kind the source is a marker's id, a topic's image source, an equation's data URL, or TeX.
 */
export type WordImageResolver = (
  kind: 'marker' | 'zuq' | 'base64' | 'tex',
  source: string,
  width: number | null,
  height: number | null,
) => Promise<ImageInfo | null>

type Providers = Pick<ExportHost, 'provideMarker' | 'provideResource'>

/** For one export. It fails only for a picture that cannot be fetched. */
export function makeWordImageResolver(host: Providers): WordImageResolver {
  const markers = new Map<string, Promise<ImageInfo>>()
  return async (kind, source, width, height) => {
    if (kind === 'marker') {
      const key = `${width} ${source}`
      const marker = markers.get(key) ?? markerImageOf(source, width, height, host)
      markers.set(key, marker)
      return marker
    }
    if (kind === 'tex') return formulaImageOf(source, width, height).catch(leavingOut('tex'))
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

async function formulaImageOf(tex: string, width: number | null, height: number | null): Promise<ImageInfo> {
  await loadTypesetter()
  const address = await new Promise(makeEquationImageLoader(window)(tex))
  if (!address) throw new Error(`Cannot typeset ${tex}`)
  return doubleSizePNGOf(address, width, height, EQUATION_LIMITS)
}

async function storedImageOf(source: string, width: number | null, height: number | null, host: Providers) {
  // This waits for a file that is still being uploaded. After a failed upload the host may have it all the same.
  const address = await new Promise<string | null>(host.provideResource(source))
  const file = await (source.endsWith('.svg')
    ? fetchPicture(address ?? source).catch(leavingOut('svg'))
    : fetchPicture(source.replace(/^zuq:/, 'zuq/')))
  return file && imageOfFile(file, width, height)
}

/** Its type is what its bytes say. One that is no picture at all is left out. */
async function imageOfFile(file: Blob, width: number | null, height: number | null): Promise<ImageInfo | null> {
  const addressAs = (type: string) => readBlobAsDataURL(file.slice(0, file.size, type))
  const data = new Uint8Array(await file.arrayBuffer())
  const start = String.fromCharCode(...data.subarray(0, 64))
  // Browsers tell all pictures by their bytes but SVG.
  if (/^(\xef\xbb\xbf)?\s*</.test(start)) {
    return doubleSizePNGOf(await addressAs('image/svg+xml'), width, height).catch(leavingOut('svg'))
  }
  const [extension] = signatures.find(([, signature]) => start.startsWith(signature)) ?? []
  const address = await addressAs('image/png')
  try {
    if (!extension || (extension === '.jpg' && isTurnedPhoto(data))) {
      return await doubleSizePNGOf(address, width, height)
    }
    return { data, extension, size: displaySizeOf(await loadImage(address), width, height, IMAGE_LIMITS) }
  } catch {
    return null
  }
}

async function fetchPicture(address: string): Promise<Blob> {
  const response = await fetch(addressOfPicture(address))
  if (!response.ok) throw new Error(`Failed to load image: ${response.status}`)
  return response.blob()
}

async function doubleSizePNGOf(
  address: string,
  width: number | null,
  height: number | null,
  limits = IMAGE_LIMITS,
): Promise<ImageInfo> {
  const drawable = await new Promise(drawablePicture(address))
  if (drawable === null) throw new Error('The picture is too much to draw')
  const image = await loadImage(address)
  const size = displaySizeOf(image, width, height, limits)
  const canvas = document.createElement('canvas')
  canvas.width = Math.ceil(2 * size.width)
  canvas.height = Math.ceil(2 * size.height)
  const context = canvas.getContext('2d')
  if (!context) throw new Error('Failed to get 2D context from canvas.')
  context.drawImage(image, 0, 0, canvas.width, canvas.height)
  const data = bytesOfDataURL(canvas.toDataURL('image/png'))
  if (data.length === 0) throw new Error('The picture is empty, or too large')
  return { data, extension: '.png', size }
}
