import type { Box } from '../../slides/records/box'
import type { Slide } from '../../slides/records/slide'
import { parseCleanNote } from '../../toolkit/notes/cleaner'
import { drawablePicture } from '../../toolkit/svg/drawablePictures'
import { answerWithin } from '../deck/waiting'
import { FONT_PATIENCE } from './themeFonts'

/** The slide of another person's page without the pictures that would freeze this one. */
export async function drawableSlideOf(slide: Slide): Promise<Slide> {
  return { ...slide, boxes: await Promise.all(slide.boxes.map(drawableBoxOf)) }
}

async function drawableBoxOf(box: Box): Promise<Box> {
  if (box.contentType === 'group') return { ...box, children: await Promise.all(box.children.map(drawableBoxOf)) }
  if (box.contentType === 'image') return (await isDrawable(box.imageSource)) ? box : { ...box, imageSource: '' }
  if (box.contentType !== 'text' || !box.html) return box
  const note = parseCleanNote(box.html)
  const pictures = Array.from(note.querySelectorAll('img'))
  await Promise.all(
    pictures.map(async picture => (await isDrawable(picture.getAttribute('src') ?? '')) || picture.remove()),
  )
  return { ...box, html: note.innerHTML }
}

/** A slide waits for a picture that must be looked into as long as for its fonts, and then comes without it. */
const isDrawable = async (address: string) =>
  (await answerWithin(FONT_PATIENCE, new Promise(drawablePicture(address)))) !== null
