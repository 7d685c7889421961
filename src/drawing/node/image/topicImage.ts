/*
 * Turns the loading state of a topic's image into views: the image at its display size, with a
 * border if it has one, or a placeholder. The order of steps matters, since the border is drawn
 * around the measured size and a placeholder is chosen only where measuring gave nothing. Whatever
 * comes out is wrapped in one group, which is what the layout of the title places. A topic that
 * has an image therefore ends up with either a measured image or a placeholder, not both.
 */
import { fitImageSize } from '../../../basics/geometry/imageSize'
import { pathForRect } from '../../../basics/geometry/path'
import { expandSize, type Size } from '../../../basics/geometry/size'
import { type LayoutInstruments, SIZE_OF_UNMEASURED_IMAGE } from '../../../layout/engine/instruments'
import type { TopicContext } from '../../../layout/figures/topicContext'
import type { TopicFigure } from '../../../layout/figures/topicFigure'
import type { NodeCentralContent, SizedView } from '../../../layout/figures/topicNode'
import type { ImageSizeConstraints, TopicViewAttributes } from '../../../layout/figures/topicViewAttributes'
import type { ImageView, ShapeView } from '../../../toolkit/view/viewRecord'
import type { StackView } from '../stacking'
import { makeFailedImagePlaceholderView, makeLoadingImagePlaceholderView } from './imagePlaceholder'

export type TopicImageContent = Pick<
  NodeCentralContent,
  | 'imageView'
  | 'measuredImageView'
  | 'imageNaturalSize'
  | 'imageFallbackPlaceholderView'
  | 'imageBorderView'
  | 'imageGroupView'
>

const NO_IMAGE: TopicImageContent = {
  imageView: null,
  measuredImageView: null,
  imageNaturalSize: null,
  imageFallbackPlaceholderView: null,
  imageBorderView: null,
  imageGroupView: null,
}

type MeasuredImage = Pick<NodeCentralContent, 'measuredImageView' | 'imageNaturalSize'>

const NOT_MEASURED: MeasuredImage = { measuredImageView: null, imageNaturalSize: null }

/** A topic's picture or equation, or what stands in for it while it loads or when it can't be had. */
export function composeTopicImage(context: TopicContext): TopicImageContent {
  const { topicId, topicFigure, instruments } = context
  const { modelAttributes, viewAttributes } = topicFigure
  const { imageViewSource, isImageLoadingInProgress, hasImageLoadingFailed } = viewAttributes
  // A failed image can be without a source and still needs its placeholder, so a missing source
  // alone doesn't mean that there is no image.
  if (imageViewSource === null && !hasImageLoadingFailed) return NO_IMAGE

  // There is a view only for a source that has neither failed nor is still loading; otherwise
  // nothing is measured.
  const imageView: ImageView | null =
    imageViewSource === null || isImageLoadingInProgress || hasImageLoadingFailed
      ? null
      : { id: `topic-image:${topicId}`, type: 'image', src: imageViewSource }
  const measured = imageView
    ? measureTopicImageView(
        imageView,
        modelAttributes.imageWidth,
        modelAttributes.imageHeight,
        viewAttributes.imageSizeConstraints,
        instruments.measureImage,
      )
    : NOT_MEASURED
  const { measuredImageView } = measured
  const imageBorderView = measuredImageView && makeImageBorderView(topicId, measuredImageView, viewAttributes)
  // Compared by identity: a measurer must return this very constant for an image it doesn't know
  // yet, as an equal copy would count as failed. The outcome matters only where nothing was
  // measured, so an image known to be 0 wide gets the placeholder for failure. Without a view the
  // flags decide, and loading wins over an earlier failure.
  const hasFailed = imageView
    ? instruments.measureImage(imageView) !== SIZE_OF_UNMEASURED_IMAGE
    : hasImageLoadingFailed && !isImageLoadingInProgress
  const imageFallbackPlaceholderView = measuredImageView
    ? null
    : hasFailed
      ? makeFailedImagePlaceholderView(context)
      : makeLoadingImagePlaceholderView(context)
  return {
    imageView,
    ...measured,
    imageFallbackPlaceholderView,
    imageBorderView,
    imageGroupView: makeTopicImageGroupView(
      topicId,
      { measuredImageView, imageBorderView, imageFallbackPlaceholderView },
      viewAttributes,
    ),
  }
}

/**
 * Gives an image the size that the user has chosen, or its natural size within the limits. An image that is not known
 * yet, which has no natural size, is not measured.
 */
export function measureTopicImageView(
  imageView: ImageView,
  userWidth: number | null,
  userHeight: number | null,
  sizeConstraints: ImageSizeConstraints,
  measureImage: LayoutInstruments['measureImage'],
): MeasuredImage {
  const { width, height } = measureImage(imageView)
  // Written as a negation so that NaN ends up here too. It also keeps zero out of the divisions in
  // displaySizeOf.
  if (!(width > 0 && height > 0)) return NOT_MEASURED
  const size = displaySizeOf({ width, height }, userWidth, userHeight, sizeConstraints)
  // The display size goes into the view, while the natural size is kept apart from it, unscaled.
  return {
    measuredImageView: { ...imageView, ...size, minimumWidth: size.width },
    imageNaturalSize: { width, height },
  }
}

/** A side that the user hasn't chosen follows the other one; the limits count where neither is chosen. */
export function displaySizeOf(
  natural: Size,
  chosenWidth: number | null,
  chosenHeight: number | null,
  sizeConstraints: ImageSizeConstraints,
): Size {
  // Zero and negative sides count as not chosen.
  const [userWidth, userHeight] = [positiveOrNull(chosenWidth), positiveOrNull(chosenHeight)]
  if (userWidth !== null) {
    // A natural size of 400x200 with a chosen width of 100 gives 100x50. When both sides are
    // chosen they are taken as they are, even if that distorts the image.
    return { width: userWidth, height: userHeight ?? (userWidth * natural.height) / natural.width }
  }
  if (userHeight !== null) return { width: (userHeight * natural.width) / natural.height, height: userHeight }
  // One scale for both sides keeps the proportions.
  const scale = fitImageSize(1, natural.width, natural.height, sizeConstraints)
  return { width: scale * natural.width, height: scale * natural.height }
}

function positiveOrNull(value: number | null): number | null {
  return value !== null && value > 0 ? value : null
}

type BorderStyle = Pick<TopicViewAttributes, 'imageViewBorderLineWidth' | 'imageViewBorderLineColor'>

/** Runs around the image; null without a border. */
function makeImageBorderView(
  topicId: string,
  image: Size,
  { imageViewBorderLineWidth: lineWidth, imageViewBorderLineColor }: BorderStyle,
): (ShapeView & Size) | null {
  if (!(lineWidth > 0)) return null
  const { width, height } = image
  // The stroke runs centred on its path, so the path lies half a line width inside the box. For an
  // image of 100x50 and a line of 4, the box is 108x58 and the path starts at 2, 2 and measures
  // 104x54. The stroke's inner edge then just touches the image.
  return {
    id: `topic-image-border:${topicId}`,
    type: 'shape',
    width: width + 2 * lineWidth,
    height: height + 2 * lineWidth,
    path: pathForRect({
      x: lineWidth / 2,
      y: lineWidth / 2,
      width: width + lineWidth,
      height: height + lineWidth,
    }),
    strokeColor: imageViewBorderLineColor,
    lineWidth,
  }
}

/** The image in its border, or its placeholder; null without either. */
export function makeTopicImageGroupView(
  topicId: string,
  {
    measuredImageView: image,
    imageBorderView: border,
    imageFallbackPlaceholderView: placeholder,
  }: Pick<TopicImageContent, 'measuredImageView' | 'imageBorderView' | 'imageFallbackPlaceholderView'>,
  {
    imageViewOpacity,
    imageViewShadow,
    imageViewBorderLineWidth: lineWidth,
  }: Pick<TopicFigure['viewAttributes'], 'imageViewOpacity' | 'imageViewShadow' | 'imageViewBorderLineWidth'>,
): StackView | null {
  const id = `topic-image-group:${topicId}`
  // With a border, the image moves in by the line width while the border stays at the group's
  // origin, so the two don't overlap. Opacity and shadow are set on the group and so cover image
  // and border together; a placeholder gets neither.
  if (image) {
    const { width, height } = border ? expandSize(image, 2 * lineWidth, 2 * lineWidth) : image
    return {
      id,
      type: 'group',
      width,
      height,
      minimumWidth: width,
      opacity: imageViewOpacity,
      shadow: imageViewShadow,
      subviews: border ? [{ ...image, x: lineWidth, y: lineWidth }, border] : [image],
    }
  }
  return placeholder && groupAround(id, placeholder)
}

/**
 * Takes over the size of its only subview, so that a placeholder takes as much room as it would
 * alone.
 */
function groupAround(id: string, view: SizedView): StackView {
  const { width, height } = view
  return { id, type: 'group', width, height, minimumWidth: width, subviews: [view] }
}
