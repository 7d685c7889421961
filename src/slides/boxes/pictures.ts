import { type Size, scaleSize } from '../../basics/geometry/size'
import { encodeBase64 } from '../../toolkit/bridge/resources'
import { uriForData } from '../../toolkit/svg/dataUri'
import type { TopicAttributes, TopicImage } from '../content/topicContentProvider'
import type { ImageBox } from '../records/box'
import { imageBoxId } from '../records/boxIds'
import type { ContentFeature } from '../records/slide'
import { parseSvgMarkup } from '../text/svgMarkup'
import { makeImageBox } from './boxMakers'
import type { LayoutContext } from './layoutContext'

export type PicturedTopic = TopicAttributes & { readonly image: TopicImage }

/** Whether the topic has an image with a size. */
export function hasPicture(topic: TopicAttributes): topic is PicturedTopic {
  return !!topic.image?.size.width && !!topic.image.size.height
}

/** A small image gets less room, on slides of every size. */
export function imageSizeClass(image: TopicImage): 'small' | 'normal' {
  return image.size.width < 400 ? 'small' : 'normal'
}

/** Width by height; 1 for an image without a size. */
export function ratioOf({ size: { width, height } }: TopicImage): number {
  return width && height ? width / height : 1
}

/** Enlarges as well as reduces. */
export function sizeInside(image: TopicImage, zone: Size): Size {
  return scaledBy(Math.min, image.size, zone)
}

export function sizeCovering(image: TopicImage, zone: Size): Size {
  return scaledBy(Math.max, image.size, zone)
}

function scaledBy(choose: (a: number, b: number) => number, { width, height }: Size, zone: Size): Size {
  return scaleSize({ width, height }, width && height ? choose(zone.width / width, zone.height / height) : 1)
}

/** A topic's image has one id on all slides, so that it glides from one to the next. */
export function makePictureBox(
  context: LayoutContext,
  topic: PicturedTopic,
  size: Size,
  fields: Pick<ImageBox, 'roles' | 'requestForHit' | 'outlineWidth'>,
): ImageBox {
  return makeImageBox(context, {
    id: imageBoxId(topic.id),
    bounds: size,
    imageSource: imageSourceWithFill(topic.image, context.slide.foregroundColor),
    videoSource: topic.video?.videoSource,
    zoomable: true,
    ...fields,
  })
}

/** A URL as it is; SVG markup, which is what equations are, as a data URL in the colour. */
export function imageSourceWithFill({ source }: TopicImage, color: string | undefined): string {
  const svg = parseSvgMarkup(source)
  if (!svg) return source
  if (color) {
    svg.setAttribute('fill', color)
    // The rules of tables, boxes and cancellations are strokes.
    svg.setAttribute('stroke', color)
  }
  return uriForData(encodeBase64(new XMLSerializer().serializeToString(svg)), 'image/svg+xml')
}

export function imageFeatureOf({ id }: TopicAttributes): ContentFeature {
  return { kind: 'image', topicId: id, integrity: 'full' }
}
