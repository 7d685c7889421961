import { filterBoxes } from '../../slides/records/boxTree'
import type { Slide } from '../../slides/records/slide'
import { drawablePicture } from '../../toolkit/svg/drawablePictures'
import { answerWithin } from '../deck/waiting'
import { urlsOfNotePictures } from './content/pictureSources'
import { FONT_PATIENCE } from './themeFonts'

/** Refuses a slide with a picture that would freeze the page. No presenting page sends one, unless it means harm. */
export async function requireDrawable({ boxes }: Slide): Promise<void> {
  const images = filterBoxes(boxes, box => box.contentType === 'image').map(({ imageSource }) => imageSource)
  const inNotes = filterBoxes(boxes, box => box.contentType === 'text').flatMap(({ html }) => urlsOfNotePictures(html))
  const pictures = [...images, ...inNotes].map(url => new Promise(drawablePicture(url)))
  const drawable = await answerWithin(FONT_PATIENCE, Promise.all(pictures))
  if (drawable?.includes(null)) throw new Error('The slide has a picture that would freeze the page')
}
