import type { Size } from '../../../basics/geometry/size'
import { addressOfPath, leadsOutOfArchive, resourcePathOf } from '../../../document/archive/entryPaths'
import { pictureLengthOf } from '../../../slides/boxes/noteMarkup'
import { parseCleanNote } from '../../../toolkit/notes/cleaner'

/** Where the host serves the entries of the document's archive. */
export const DOCUMENT_FOLDER = '/document_cache/'

export function resolveImageSource(source: string): string {
  const path = resourcePathOf(source)
  if (path !== null) return DOCUMENT_FOLDER + addressOfPath(path)
  console.error(`unsupported image source format: ${source}`)
  return source
}

/** The URL of a picture; none for a path that the archive can't have. */
export function urlsOfPicture(source: string | null | undefined): string[] {
  if (!source || leadsOutOfArchive(source)) return []
  return [resourcePathOf(source) === null ? source : resolveImageSource(source)]
}

export function urlsOfNotePictures(html: string | null | undefined): string[] {
  // To parse a thousand notes takes a tenth of a second, and few have pictures.
  if (!html || !/<ima?g/i.test(html)) return []
  const pictures = Array.from(parseCleanNote(html).querySelectorAll('img'))
  return pictures.flatMap(picture => urlsOfPicture(picture.getAttribute('src')))
}

/** The note without the pictures that have no natural size: those that didn't load or are not to be drawn. */
export function withLoadedPictures(html: string, imageSizes: ReadonlyMap<string, Size | null>): string {
  const note = parseCleanNote(html)
  for (const picture of note.querySelectorAll('img')) {
    const [url = ''] = urlsOfPicture(picture.getAttribute('src'))
    const natural = imageSizes.get(url)
    if (!natural) {
      picture.remove()
      continue
    }
    picture.setAttribute('src', url)
    if (!natural.width || !natural.height) continue
    const ratio = natural.width / natural.height
    const height = pictureLengthOf(picture, 'height')
    const width = pictureLengthOf(picture, 'width') ?? (height ? height * ratio : natural.width)
    picture.setAttribute('width', String(width))
    picture.setAttribute('height', String(height ?? width / ratio))
  }
  return note.innerHTML
}
