import type { Size } from '../../../basics/geometry/size'
import { type LayoutInstruments, LOADING_INDICATOR_IMAGE } from '../../../layout/engine/instruments'
import type { TopicContext } from '../../../layout/figures/topicContext'
import type { SizedView } from '../../../layout/figures/topicNode'
import { makeEquationFallbackPlaceholderView } from '../../../toolkit/equation/placeholder'
import { BuiltinImageSource } from '../../../toolkit/vocabulary/imageSources'

/** The side of a placeholder when nothing tells how large the image will be. */
const DEFAULT_SIDE = 24

/** Where the picture for loading images is itself still to come, an empty box keeps the room of the last layout. */
export function makeLoadingImagePlaceholderView({
  topicId,
  topicFigure: { modelAttributes },
  instruments,
  outdatedSheetFigureRef,
}: TopicContext): SizedView {
  const picture = makeBuiltinPictureView(
    `topic-image-loading-placeholder:${topicId}`,
    BuiltinImageSource.ImageLoadingPlaceholder,
    instruments,
  )
  if (picture) return picture
  const former = outdatedSheetFigureRef.current?.topicFigureByTopicId.get(topicId)?.nodeContent
  const formerView = former?.imageFallbackPlaceholderView ?? former?.measuredImageView
  return emptyBox(`topic-image-loading-fallback-placeholder:${topicId}`, {
    width: storedSide(modelAttributes.imageWidth) || formerView?.width || DEFAULT_SIDE,
    height: storedSide(modelAttributes.imageHeight) || formerView?.height || DEFAULT_SIDE,
  })
}

export function makeFailedImagePlaceholderView({
  topicId,
  topicFigure: { modelAttributes, viewAttributes },
  instruments,
}: TopicContext): SizedView {
  if (modelAttributes.equation) {
    const view = makeEquationFallbackPlaceholderView(
      `topic-equation-error-placeholder:${topicId}`,
      viewAttributes.titleTextFontSize,
      instruments.$T,
      instruments.measureText,
    )
    return { ...view, minimumWidth: view.width }
  }
  const picture = makeBuiltinPictureView(
    `topic-image-error-placeholder:${topicId}`,
    BuiltinImageSource.ImageErrorPlaceholder,
    instruments,
  )
  return (
    picture ??
    emptyBox(`topic-image-error-fallback-placeholder:${topicId}`, {
      width: storedSide(modelAttributes.imageWidth) || DEFAULT_SIDE,
      height: storedSide(modelAttributes.imageHeight) || DEFAULT_SIDE,
    })
  )
}

/** Files may hold negative sizes. With such a box, a callout would look for a free place for ever. */
const storedSide = (side: number | null): number => Math.max(0, side ?? 0)

/** Null as long as the picture is not there. */
function makeBuiltinPictureView(
  id: string,
  builtinSource: BuiltinImageSource,
  { sourceForImage, measureImage }: Pick<LayoutInstruments, 'sourceForImage' | 'measureImage'>,
): SizedView | null {
  const src = sourceForImage(builtinSource)
  if (src === null || src === LOADING_INDICATOR_IMAGE) return null
  const { width, height } = measureImage({ id, type: 'image', src })
  return width > 0 && height > 0 ? { id, type: 'image', src, width, height, minimumWidth: width } : null
}

function emptyBox(id: string, { width, height }: Size): SizedView {
  return { id, type: 'group', width, height, minimumWidth: width, subviews: [] }
}
