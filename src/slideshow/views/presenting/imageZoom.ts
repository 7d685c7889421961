import { zeroPoint } from '../../../basics/geometry/point'
import { centerOf, type Rect } from '../../../basics/geometry/rect'
import type { Size } from '../../../basics/geometry/size'
import type { ImageBoxView } from '../boxes/pictureBoxViews'
import { cloneOf, placeAt } from '../elements'
import type { ContentTransform, ModalOptions } from './modalView'

/** A modal in which a copy of the image grows from its place to fill the slide. */
export function imageZoomOf({ imageEl, box }: ImageBoxView, containerSize: Size): ModalOptions {
  const contentEl = cloneOf(imageEl)
  contentEl.style.position = 'absolute'
  placeAt(contentEl, box.absBounds)
  return {
    contentEl,
    containerSize,
    contentTransformBeforePresent: { scale: 1, translate: zeroPoint },
    contentTransformAfterPresent: zoomTransformOf(box.absBounds, containerSize),
  }
}

const MARGIN = 72

/** The image reaches two edges of the slide, unless it would then come closer than the margin to the other two. */
function zoomTransformOf(image: Rect, container: Size): ContentTransform {
  const isWide = image.width / image.height >= container.width / container.height
  const fitWidth = container.width - (isWide ? 0 : 2 * MARGIN)
  const fitHeight = container.height - (isWide ? 2 * MARGIN : 0)
  const center = centerOf(image)
  return {
    // A trifle more, so that no hairline of the slide shows beside it.
    scale: Math.min(fitWidth / image.width, fitHeight / image.height) + 0.001,
    translate: { x: container.width / 2 - center.x, y: container.height / 2 - center.y },
  }
}
