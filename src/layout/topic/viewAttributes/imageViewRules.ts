/*
 * Decides what picture a topic shows, be it an image, an equation, the image of a link card or an
 * embedded page, and with what size limits and decoration. Sources are requested from the
 * instruments, and the rules for loading and failure are read off their answer: the loading
 * indicator, or null. The link rules start from one `linkPreviewInfo`, made from the live preview
 * in the input, the stored one and the link itself. Attributes that the model leaves unset get
 * fixed defaults.
 */
import { RectSide } from '../../../basics/geometry/rectSide'
import type { Size } from '../../../basics/geometry/size'
import { blackColor, rgba } from '../../../toolkit/color/rgba'
import { BuiltinImageSource } from '../../../toolkit/vocabulary/imageSources'
import {
  clampEmbedSize,
  DEFAULT_EMBED_SIZE,
  effectiveLinkPreviewInfoFrom,
  isEmbedLinkPreviewInfo,
} from '../../../toolkit/vocabulary/topicContent/linkPreview'
import { LOADING_INDICATOR_IMAGE } from '../../engine/instruments'
import type { ImageSizeConstraints } from '../../figures/topicViewAttributes'
import { colorOf } from '../../style/styleValues'
import type { ViewContext, ViewRules } from './viewRules'

export const EQUATION_LIMITS: ImageSizeConstraints = { maximumWidth: 0, maximumHeight: 0 }
export const IMAGE_LIMITS: ImageSizeConstraints = { maximumWidth: 200, maximumHeight: 200 }
const LINK_PREVIEW_LIMITS: ImageSizeConstraints = { maximumWidth: 280, maximumHeight: 160 }

const IMAGE_SHADOW = { color: rgba(0, 0, 0, 0.4), blur: 7 }

/** An equation is drawn larger than the title around it. */
const EQUATION_SCALE = 1.25

/** A topic's image or equation, and the card or embedded page of its link. */
export const imageViewRules = {
  imageViewSource: ({ topicFigure, viewAttributes, instruments }) => {
    const { equation, imageSource } = topicFigure.modelAttributes
    // An equation takes precedence, so an image stored beside it isn't requested.
    if (equation) {
      // The equation follows the style of the title: a title of size 16 gives a base size of 16 *
      // 1.25 = 20, and a new title color leads to a new source.
      return instruments.sourceForMathJaxImage(equation.text, {
        baseFontSize: viewAttributes.titleTextFontSize * EQUATION_SCALE,
        textColor: viewAttributes.titleTextColor,
      })
    }
    if (!imageSource) return null
    return instruments.sourceForImage(
      viewAttributes.isImageTrusted ? imageSource : BuiltinImageSource.ImageUntrustedPlaceholder,
    )
  },
  // Holds only if the instruments hand out this very constant, as the two are compared by
  // identity.
  isImageLoadingInProgress: ({ viewAttributes }) => viewAttributes.imageViewSource === LOADING_INDICATOR_IMAGE,
  isImageTrusted: ({ topicFigure, input }) => {
    const { imageSource } = topicFigure.modelAttributes
    if (!imageSource) return true
    // An image counts as trusted unless a resource state with the same source says otherwise;
    // missing states or a missing entry mean true.
    return input.resourceStates?.find(({ type, src }) => type === 'image' && src === imageSource)?.trusted ?? true
  },
  // Null alone isn't a failure, since a topic without an image has a null source too.
  hasImageLoadingFailed: ({ topicFigure, viewAttributes }) =>
    !!topicFigure.modelAttributes.imageSource && viewAttributes.imageViewSource === null,
  // Tests the equation just as `imageViewSource` does, so the limits belong to the picture that is
  // really shown.
  imageSizeConstraints: ({ topicFigure }) => (topicFigure.modelAttributes.equation ? EQUATION_LIMITS : IMAGE_LIMITS),
  imageViewBorderLineColor: ({ topicFigure }) =>
    colorOf(topicFigure.modelAttributes.imageBorderLineColor) ?? blackColor(),
  imageViewBorderLineWidth: ({ topicFigure }) => topicFigure.modelAttributes.imageBorderLineWidth ?? 0,
  // Only an unset value falls back to 1; a stored opacity of 0 is kept.
  imageViewOpacity: ({ topicFigure }) => topicFigure.modelAttributes.imageOpacity ?? 1,
  imageViewShadow: ({ topicFigure }) => (topicFigure.modelAttributes.imageShadowVisible ? IMAGE_SHADOW : null),
  imageViewPlacement: ({ topicFigure }) => topicFigure.modelAttributes.imagePlacement ?? RectSide.Top,
  isImageRatioLocked: ({ topicFigure }) => topicFigure.modelAttributes.imageLockRatio ?? true,

  linkPreviewInfo: ({ topicId, topicFigure, input }) => {
    const { linkPreviewInfo, href } = topicFigure.modelAttributes
    // The live preview is looked up by topic id, not by link, which is why the current link is
    // passed along.
    return effectiveLinkPreviewInfoFrom(input.linkPreviews?.get(topicId), linkPreviewInfo, href)
  },
  linkPreviewImageSource: ({ viewAttributes, instruments }) => {
    const imageUrl = viewAttributes.linkPreviewInfo?.imageUrl
    return imageUrl ? instruments.sourceForImage(imageUrl) : null
  },
  isLinkPreviewImageLoading: ({ viewAttributes }) => viewAttributes.linkPreviewImageSource === LOADING_INDICATOR_IMAGE,
  // The url is checked as well, because without one the source is null although nothing was
  // requested.
  hasLinkPreviewImageFailed: ({ viewAttributes }) =>
    !!viewAttributes.linkPreviewInfo?.imageUrl && viewAttributes.linkPreviewImageSource === null,
  linkPreviewImageSizeConstraints: () => LINK_PREVIEW_LIMITS,
  embedViewSize: computeEmbedViewSize,
  embedViewSource: ({ topicFigure, viewAttributes }) => {
    const info = viewAttributes.linkPreviewInfo
    // There is no page to show until the preview has finished loading, nor after it has failed.
    if (!info || !isEmbedLinkPreviewInfo(info) || info.status === 'loading' || info.status === 'failed') return null
    const { href } = topicFigure.modelAttributes
    // If the topic has a link, the preview must be for that same link; after the link is changed,
    // info for the former one gives null. Without a link the info is taken as it is.
    return !href || info.url === href ? (info.embedUrl ?? null) : null
  },
} satisfies Partial<ViewRules>

/** The live placeholder's size, else the stored one; null for a link that isn't embedded. */
export function computeEmbedViewSize({
  topicId,
  input,
  viewAttributes: { linkPreviewInfo },
}: Pick<ViewContext, 'topicId' | 'input' | 'viewAttributes'>): Size | null {
  if (!linkPreviewInfo || !isEmbedLinkPreviewInfo(linkPreviewInfo)) return null
  const live = input.linkPreviews?.get(topicId)
  // Width and height fall back separately. If only a live width is known, the height comes from
  // the stored info, or from the default if none is stored. Only the live values are clamped here.
  return {
    width: clampEmbedSize(live?.placeholderWidth) ?? linkPreviewInfo.embedWidth ?? DEFAULT_EMBED_SIZE.width,
    height: clampEmbedSize(live?.placeholderHeight) ?? linkPreviewInfo.embedHeight ?? DEFAULT_EMBED_SIZE.height,
  }
}
