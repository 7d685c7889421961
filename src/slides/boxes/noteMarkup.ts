import { type Size, scaleSize } from '../../basics/geometry/size'
import {
  blendColors,
  type ColorInput,
  contrastRatioBetween,
  MIN_READABLE_CONTRAST,
} from '../../toolkit/color/colorMath'
import { hexColorOfCss } from '../../toolkit/color/cssColors'
import { parseCleanNote } from '../../toolkit/notes/cleaner'

/** What the markup of a note must fit. */
export interface NoteSurroundings {
  readonly pictureLimits: Size
  readonly background: ColorInput
  readonly textColor: ColorInput
  /** Nobody knows the colours of a picture that fills the slide. */
  readonly isOverPicture: boolean
}

/**
 * The note as a slide shows it, whose markup comes from a file: even measuring puts it into the page, so only its cleaned
 * form may enter a box. Every picture has a size, as it is measured before it has loaded.
 */
export function presentableNote(html: string, surroundings: NoteSurroundings): string {
  const note = parseCleanNote(html)
  for (const picture of note.querySelectorAll('img')) {
    const { width, height } = sizeWithin(surroundings.pictureLimits, picture)
    picture.setAttribute('width', String(Math.floor(width)))
    picture.setAttribute('height', String(Math.floor(height)))
  }
  leaveOutFaintColors(note, surroundings)
  return note.innerHTML
}

/** In pixels; null when the picture doesn't say. */
export function pictureLengthOf(picture: Element, name: keyof Size): number | null {
  const length = picture.getAttribute(name) ?? ''
  return length.endsWith('%') ? null : Number.parseFloat(length) || null
}

/** A picture of unknown size gets as much room as there may be. */
function sizeWithin(limits: Size, picture: Element): Size {
  const width = pictureLengthOf(picture, 'width') ?? limits.width
  const height = pictureLengthOf(picture, 'height') ?? limits.height
  return scaleSize({ width, height }, Math.min(1, limits.width / width, limits.height / height))
}

/** A note is written on paper of another colour than the slide's. */
function leaveOutFaintColors(element: Element, surroundings: Omit<NoteSurroundings, 'pictureLimits'>): void {
  const { background, textColor, isOverPicture } = surroundings
  for (const child of element.children) {
    const { style } = child as HTMLElement
    const ground = blendColors(hexColorOfCss(style.backgroundColor), background)
    const ink = hexColorOfCss(style.color) ?? textColor
    const isReadable = !isOverPicture && contrastRatioBetween(ink, ground) >= MIN_READABLE_CONTRAST
    if (!isReadable) {
      style.color = ''
      style.backgroundColor = ''
    }
    leaveOutFaintColors(child, isReadable ? { ...surroundings, background: ground, textColor: ink } : surroundings)
  }
}
