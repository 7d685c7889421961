import type { Size } from '../../../basics/geometry/size'
import { addressOfPath, resourcePathOf } from '../../../document/archive/entryPaths'
import { pictureLengthOf } from '../../../slides/boxes/noteMarkup'
import { parseInertHTML } from '../../../toolkit/notes/inertHTML'

/** Where the host serves the entries of the document's archive. */
export const DOCUMENT_FOLDER = '/document_cache/'

export function resolveImageSource(source: string): string {
  const path = resourcePathOf(source)
  if (path !== null) return DOCUMENT_FOLDER + addressOfPath(path)
  console.error(`unsupported image source format: ${source}`)
  return source
}

/** The URLs of a note's pictures that come with the document. */
export function noteImageSourcesOf(html: string | null | undefined): string[] {
  if (!html?.includes('<img')) return []
  const pictures = Array.from(parseInertHTML(html).querySelectorAll('img'))
  return pictures.flatMap(picture => ownSourceOf(picture.getAttribute('src') ?? ''))
}

/** The note with its pictures where the host serves them, and in their natural sizes where it gives them none. */
export function withOwnPictures(html: string, imageSizes: ReadonlyMap<string, Size | null>): string {
  if (!html.includes('<img')) return html
  const note = parseInertHTML(html)
  for (const picture of note.querySelectorAll('img')) {
    for (const source of ownSourceOf(picture.getAttribute('src') ?? '')) {
      const natural = imageSizes.get(source)
      if (natural === null) picture.removeAttribute('src')
      else picture.setAttribute('src', source)
      if (!natural?.width || !natural.height) continue
      const ratio = natural.width / natural.height
      const height = pictureLengthOf(picture, 'height')
      const width = pictureLengthOf(picture, 'width') ?? (height ? height * ratio : natural.width)
      picture.setAttribute('width', String(width))
      picture.setAttribute('height', String(height ?? width / ratio))
    }
  }
  return note.innerHTML
}

/** None for a picture of another site. */
export function ownSourceOf(source: string): string[] {
  if (source.startsWith('data:')) return [source]
  return resourcePathOf(source) === null ? [] : [resolveImageSource(source)]
}
