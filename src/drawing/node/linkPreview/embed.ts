/*
 * Builds the views of a page embedded in a topic, in two forms. The first is a white frame, with a
 * video's poster if its image is ready and an empty group whose id tells the preview's status. The
 * second starts from that finished view: it is returned unchanged if it holds a poster, else its
 * content is swapped for a card with the page's icon and title. The id of the poster ties the two
 * together, so the embed view has to be made first.
 */
import { type Insets, insetsOf } from '../../../basics/geometry/insets'
import { pathForRoundedRect } from '../../../basics/geometry/path'
import { type Size, sizeOf, stackedLengthOf } from '../../../basics/geometry/size'
import { type LayoutInstruments, LOADING_INDICATOR_IMAGE } from '../../../layout/engine/instruments'
import type { SizedView } from '../../../layout/figures/topicNode'
import { rgba, white } from '../../../toolkit/color/rgba'
import type { ImageView, ViewRecord } from '../../../toolkit/view/viewRecord'
import { isVideoEmbedPosterInfo, type LinkPreviewInfo } from '../../../toolkit/vocabulary/topicContent/linkPreview'
import type { StackView } from '../stacking'
import { pathForCard } from '../subContent/cell'
import { makeSubContentTextView } from '../subContent/textLine'
import type { PreviewCardOptions, PreviewStyle } from './previewCard'
import { PREVIEW_TITLE_STYLE, titleOfLinkPreview } from './previewTexts'

/** The editor lays the live page over the embed's rect inset by these, with the same corners. */
export const topicEmbedViewContentPaddings: Insets = insetsOf(8)
export const topicEmbedViewCornerRadius = 5

/**
 * Shows beside the poster wherever a picture of other proportions leaves part of its rect free.
 */
const POSTER_GROUND_COLOR = rgba(29, 41, 57)

/** The frame of an embedded page, with the poster of a video that isn't played yet. */
export function makeTopicEmbedView(
  topicId: string,
  info: LinkPreviewInfo,
  { width, height }: Size,
  viewAttributes: PreviewStyle,
): StackView {
  const poster = isVideoEmbedPosterInfo(info) ? makePosterViews(topicId, { width, height }, viewAttributes) : []
  // This group has no subviews and draws nothing. It only makes the status readable from the view
  // tree.
  const state: readonly ViewRecord[] = info.status
    ? [{ id: `topic-embed-state-${info.status}:${topicId}`, type: 'group', width, height, subviews: [] }]
    : []
  return {
    id: `topic-embed:${topicId}`,
    type: 'group',
    width,
    height,
    minimumWidth: width,
    subviews: [
      {
        id: `topic-embed-layout:${topicId}`,
        type: 'shape',
        width,
        height,
        minimumWidth: width,
        path: pathForRoundedRect({ x: 0, y: 0, width, height }, topicEmbedViewCornerRadius),
        fillColor: white(),
      },
      ...poster,
      ...state,
    ],
  }
}

function makePosterViews(
  topicId: string,
  embedSize: Size,
  { linkPreviewImageSource, isLinkPreviewImageLoading, hasLinkPreviewImageFailed }: PreviewStyle,
): readonly ViewRecord[] {
  // Without a finished image there is no poster at all, not even its ground, and the placeholder
  // then shows the page's name.
  if (linkPreviewImageSource === null || isLinkPreviewImageLoading || hasLinkPreviewImageFailed) return []
  const { left, top, right, bottom } = topicEmbedViewContentPaddings
  // Embeds smaller than the paddings end at 0 instead of a negative size. One of 320 by 180 leaves
  // 304 by 164, placed at 8, 8.
  const size = {
    width: Math.max(0, embedSize.width - left - right),
    height: Math.max(0, embedSize.height - top - bottom),
  }
  // The path is relative to the view that uses it, so the same one serves as outline of the ground
  // and as clip of the image.
  const path = pathForCard(size, topicEmbedViewCornerRadius)
  const place = { x: left, y: top, ...size }
  return [
    { id: `topic-embed-poster-ground:${topicId}`, type: 'shape', ...place, path, fillColor: POSTER_GROUND_COLOR },
    {
      id: posterIdOf(topicId),
      type: 'image',
      src: linkPreviewImageSource,
      ...place,
      aspectFit: 'contain',
      clipPath: path,
    },
  ]
}

/**
 * Used both to make the poster and to recognise it in a finished embed, so the two can't drift
 * apart.
 */
const posterIdOf = (topicId: string): string => `topic-embed-poster:${topicId}`

const SIDE_PADDING = 12
const FAVICON_SIDE = 20
const FAVICON_GAP = 8
const LABEL_COLOR = rgba(89, 99, 110)

interface EmbedPlaceholderOptions extends Pick<PreviewCardOptions, 'viewAttributes'> {
  readonly layoutInstruments: Pick<LayoutInstruments, 'measureText' | 'sourceForImage'>
}

/** The embed as a picture of the map shows it: its poster, or else the name of the page. */
export function makeTopicEmbedPlaceholderView(
  topicId: string,
  info: LinkPreviewInfo,
  embedView: StackView,
  options: EmbedPlaceholderOptions,
): StackView {
  if (embedView.subviews.some(({ id }) => id === posterIdOf(topicId))) return embedView
  const size = sizeOf(embedView)
  const path = pathForCard(size, topicEmbedViewCornerRadius)
  const label = makeEmbedLabel(topicId, info, size, options)
  // Id and size of the embed stay, so it takes the same room in the topic. Its frame and status
  // group are replaced and not drawn below the card.
  return {
    ...embedView,
    subviews: [
      {
        id: `topic-embed-placeholder:${topicId}`,
        type: 'group',
        ...size,
        clipPath: path,
        subviews: [
          {
            id: `topic-embed-placeholder-background:${topicId}`,
            type: 'shape',
            ...size,
            path,
            fillColor: options.viewAttributes.linkPreviewSurfaceColor,
          },
          ...(label ? [label] : []),
        ],
      },
    ],
  }
}

/** The page's icon and title in the middle of the embed. */
function makeEmbedLabel(
  topicId: string,
  info: LinkPreviewInfo,
  embedSize: Size,
  { viewAttributes, layoutInstruments }: EmbedPlaceholderOptions,
): ViewRecord | null {
  // In an embed 200 wide the room is 176. An icon of 20 and the gap of 8 leave 148 for the title.
  const room = Math.max(0, embedSize.width - 2 * SIDE_PADDING)
  const favicon = makeFaviconView(topicId, info, Math.min(FAVICON_SIDE, embedSize.height, room), layoutInstruments)
  const titleRoom = favicon ? Math.max(0, room - favicon.width - FAVICON_GAP) : room
  // Below the width of about one character the title is dropped and the icon stands alone.
  const title =
    titleRoom >= PREVIEW_TITLE_STYLE.fontSize
      ? makeSubContentTextView(topicId, titleOfLinkPreview(info), {
          ...PREVIEW_TITLE_STYLE,
          viewIdKey: 'link-preview-title',
          maxWidth: titleRoom,
          maxLines: 1,
          fontFamily: viewAttributes.linkPreviewTextFontFamily,
          textColor: LABEL_COLOR,
          viewAttributes,
          layoutInstruments,
        })
      : null
  // The measured title is held to the room and the embed's height, so that centring it can't push
  // it past the edges.
  const titleWidth = title ? Math.min(titleRoom, title.width) : 0
  const titleHeight = title ? Math.min(title.height, embedSize.height) : 0
  const width = stackedLengthOf([{ length: favicon?.width ?? 0, margin: FAVICON_GAP }, { length: titleWidth }])
  const height = Math.max(favicon?.height ?? 0, titleHeight)
  // Neither an icon nor a title has any width to show, so the card stays a plain surface.
  if (width === 0) return null

  const subviews: ViewRecord[] = []
  // Icon and title are each centred on the taller of the two.
  if (favicon) subviews.push({ ...favicon, x: 0, y: (height - favicon.height) / 2 })
  if (title) {
    // Placing the title from the far end puts it behind the icon and gap, or at 0 if it is alone.
    subviews.push({
      ...title,
      width: titleWidth,
      height: titleHeight,
      x: width - titleWidth,
      y: (height - titleHeight) / 2,
    })
  }
  return {
    id: `topic-embed-placeholder-label:${topicId}`,
    type: 'group',
    x: (embedSize.width - width) / 2,
    y: (embedSize.height - height) / 2,
    width,
    height,
    subviews,
  }
}

function makeFaviconView(
  topicId: string,
  { faviconUrl }: LinkPreviewInfo,
  side: number,
  { sourceForImage }: Pick<LayoutInstruments, 'sourceForImage'>,
): (ImageView & SizedView) | null {
  // The image source isn't asked without a URL or without room for the icon.
  const src = faviconUrl && side > 0 ? sourceForImage(faviconUrl) : null
  // An icon that is still loading counts as none, so the title gets its room and no loading sign
  // ends up in the picture.
  if (!src || src === LOADING_INDICATOR_IMAGE) return null
  return {
    id: `topic-embed-placeholder-favicon:${topicId}`,
    type: 'image',
    src,
    width: side,
    height: side,
    aspectFit: 'contain',
  }
}
