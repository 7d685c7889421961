import type { Size } from '../../basics/geometry/size'
import type { SlideAppearanceId } from '../../toolkit/vocabulary/topicContent/slideSettings'
import type { Slideshow } from '../deck/slideshow'

/** Named like the members of the slideshow that they are to become. */
export interface WantedSettings {
  readonly slideSize?: Size
  readonly slideAppearanceId?: SlideAppearanceId
  readonly disablesWatermark?: boolean
}

/**
 * Answers the function by which settings are changed. A slideshow drops a request when it is busy or shows a picture
 * zoomed; so what was asked for last is kept, and sent again whenever there may be room, until it holds.
 */
export function keepWantedSettings(slideshow: Slideshow): (change: WantedSettings) => Promise<unknown> {
  let wanted: WantedSettings = {}

  async function sendOneThatDiffers(): Promise<unknown> {
    const { slideSize = slideshow.slideSize, slideAppearanceId = slideshow.slideAppearanceId } = wanted
    const { disablesWatermark = slideshow.disablesWatermark } = wanted
    if (slideSize !== slideshow.slideSize) return slideshow.changeSlideSize(slideSize)
    if (slideAppearanceId !== slideshow.slideAppearanceId) return slideshow.changeSlideTheme(slideAppearanceId)
    if (disablesWatermark !== slideshow.disablesWatermark) return slideshow.changeWatermarkDisabled(disablesWatermark)
    // From here on, a host may also change the slideshow by its own members.
    wanted = {}
  }
  const sendAgain = () => void sendOneThatDiffers().catch(console.error)
  slideshow.on('transitionEnd', sendAgain)
  slideshow.on('modalClosed', sendAgain)

  return change => {
    wanted = { ...wanted, ...change }
    return sendOneThatDiffers()
  }
}
