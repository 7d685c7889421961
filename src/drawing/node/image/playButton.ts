/*
 * Makes a square play button sized after the image it lies on, or null as long as its picture
 * isn't there.
 */
import type { Size } from '../../../basics/geometry/size'
import { type LayoutInstruments, LOADING_INDICATOR_IMAGE } from '../../../layout/engine/instruments'
import type { ImageView } from '../../../toolkit/view/viewRecord'
import { BuiltinImageSource } from '../../../toolkit/vocabulary/imageSources'

const SHARE_OF_IMAGE = 1 / 4
const SMALLEST_SIDE = 16
const LARGEST_SIDE = 64

/** What starts the video whose thumbnail is the topic's image. */
export function makeWebVideoPlayButtonView(
  topicId: string,
  image: Size,
  { sourceForImage }: Pick<LayoutInstruments, 'sourceForImage'>,
): (ImageView & Size) | null {
  const src = sourceForImage(BuiltinImageSource.WebVideoPlayButton)
  if (src === null || src === LOADING_INDICATOR_IMAGE) return null
  // A quarter of the shorter side, held between 16 and 64: an image of 160x90 gives 22.5, one of
  // 40x40 gives 16 instead of 10, and one of 400x300 gives 64 instead of 75.
  const share = Math.min(image.width, image.height) * SHARE_OF_IMAGE
  const side = Math.min(LARGEST_SIDE, Math.max(SMALLEST_SIDE, share))
  return {
    id: `topic-web-video-play-button:${topicId}`,
    type: 'image',
    src,
    width: side,
    height: side,
    minimumWidth: side,
  }
}
