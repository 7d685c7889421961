import type { Size } from '../../../basics/geometry/size'
import type { LayoutContext } from '../../boxes/layoutContext'
import { imageSizeClass, makePictureBox, type PicturedTopic, ratioOf, sizeInside } from '../../boxes/pictures'
import { requestToEnter } from '../../boxes/titles/topicTitle'
import type { TopicAttributes, TopicImage } from '../../content/topicContentProvider'
import type { Box, ImageBox } from '../../records/box'
import { isLandscape } from '../../records/slideGeometry'

// What the list slides share on which a picture stands in for a title: beside the text, or stacked with it.

export function requirePicture(topic: TopicAttributes | undefined, whose: 'parent' | 'child'): PicturedTopic {
  if (!topic?.image) throw new Error(`Missing ${whose} image for List Slide With Image`)
  return { ...topic, image: topic.image }
}

/** Only a large panorama is stacked on a landscape slide. */
export function standsBeside({ slide }: LayoutContext, image: TopicImage): boolean {
  return isLandscape(slide) && (imageSizeClass(image) === 'small' || ratioOf(image) < 4)
}

/** The most that text beside the picture may take. */
export function textWidthBeside({ metrics }: LayoutContext, image: TopicImage): number {
  return (imageSizeClass(image) === 'small' ? 8 : 4) * metrics.hSlidePadding
}

/** The picture takes what the text leaves, one padding away from it. */
export function pictureSizeBeside(context: LayoutContext, image: TopicImage, text: Box): Size {
  const padding = context.metrics.hSlidePadding
  const minWidth = (imageSizeClass(image) === 'small' ? 2 : 6) * padding
  const width = Math.max(context.contentWidth - text.bounds.width - padding, minWidth)
  return sizeInside(image, { width, height: context.contentHeight })
}

export function stackedPictureSize(
  { slide, contentWidth }: LayoutContext,
  image: TopicImage,
  shareOfHeight: number,
): Size {
  return sizeInside(image, { width: contentWidth, height: shareOfHeight * slide.height })
}

export function makeParentPicture(context: LayoutContext, topic: PicturedTopic, size: Size): ImageBox {
  return makePictureBox(context, topic, size, { roles: ['title'], requestForHit: { kind: 'fastBackward' } })
}

export function makeSubtopicPicture(context: LayoutContext, topic: PicturedTopic, size: Size): ImageBox {
  return makePictureBox(context, topic, size, { roles: ['subtopic'], requestForHit: requestToEnter(topic) })
}
