/*
 * Turns picture settings of topics into editable properties: each one pairs a reader of the
 * topic's figure with a writer that gives the topic attributes to store. They are all built by
 * `imageProperty`, which supplies the test for whether the picture can be changed. Width and
 * height come from one function called with the sides swapped, so that they follow the same rules.
 */
import type { TopicFigure } from '../../../layout/figures/topicFigure'
import { hexColorOf } from '../../../layout/style/styleValues'
import { isImageShown } from '../../content/images'
import type { TopicAttributes } from '../../context/sheetChanges'
import { type ElementPropertyDescription, elementProperty, images } from '../kit/elementKinds'
import { isLineWidth, isSize, isStorable } from '../kit/storedValues'

// The selected pictures of topics.

/** Of either side, in view units. */
const MAXIMUM_IMAGE_LENGTH = 1920

export const computeTopicImageWidth = sideProperty('width', 'height')
export const computeTopicImageHeight = sideProperty('height', 'width')

export const computeTopicImageLockRatio = imageProperty({
  value: figure => figure.viewAttributes.isImageRatioLocked,
  write: imageLockRatio => ({ imageLockRatio }),
})

export const computeTopicImageBorderLinerColor = imageProperty({
  value: figure => figure.viewAttributes.imageViewBorderLineColor,
  write: color => ({ imageBorderLineColor: hexColorOf(color) }),
})

export const computeTopicImageBorderLineWidth = imageProperty({
  value: figure => figure.viewAttributes.imageViewBorderLineWidth,
  write: imageBorderLineWidth => (isLineWidth(imageBorderLineWidth) ? { imageBorderLineWidth } : null),
})

export const computeTopicImageShadowVisible = imageProperty({
  value: figure => figure.viewAttributes.imageViewShadow !== null,
  write: imageShadowVisible => ({ imageShadowVisible }),
})

export const computeTopicImageOpacity = imageProperty({
  value: figure => figure.viewAttributes.imageViewOpacity,
  write: imageOpacity => (isStorable(imageOpacity) ? { imageOpacity } : null),
})

/** With a locked ratio the other side follows; only the side that was set is capped. */
function sideProperty(side: 'width' | 'height', otherSide: 'width' | 'height') {
  return imageProperty({
    // Without a measured picture the placeholder's side is read, and without either the side is 0.
    value: ({ nodeContent }) =>
      (nodeContent.measuredImageView ?? nodeContent.imageFallbackPlaceholderView)?.[side] ?? 0,
    write(wanted, { nodeContent: { measuredImageView: drawn }, viewAttributes }) {
      // Reading makes do with the placeholder, but writing needs the measured picture, because the
      // other side is worked out from it.
      if (!drawn || !isSize(wanted)) return null
      const length = Math.min(wanted, MAXIMUM_IMAGE_LENGTH)
      const follows = viewAttributes.isImageRatioLocked && drawn[side] > 0
      // A 400 by 200 picture set to width 3000 is capped at 1920 and gets height 1920 * (200 /
      // 400) = 960. A 100 by 300 one set to width 1000 gets height 3000, above the cap. `follows`
      // requires a side above 0, which keeps the division from a zero.
      const otherLength = follows ? length * (drawn[otherSide] / drawn[side]) : drawn[otherSide]
      if (!isStorable(otherLength)) return null
      return side === 'width'
        ? { imageWidth: length, imageHeight: otherLength }
        : { imageWidth: otherLength, imageHeight: length }
    },
  })
}

/** Read-only while a picture isn't there. */
function imageProperty<Value>(description: ElementPropertyDescription<TopicFigure, TopicAttributes, Value>) {
  // `allowed` comes after the spread, so a test given in the description would be replaced.
  return elementProperty(images, { ...description, allowed: isImageShown })
}
