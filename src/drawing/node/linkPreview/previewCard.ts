/*
 * Builds the card that previews a topic's link. A status on the info leads to an empty card of
 * fixed proportions; otherwise the picture and a group of site name, title and description are
 * stacked and wrapped in a cell. Width is handed down from the card to its content and on to the
 * texts, less the paddings at each step, while the height follows from the picture and the
 * measured texts. The open button is made separately, comes in through the options, and is kept
 * only if the title fits beside it.
 */
import { insetsOf } from '../../../basics/geometry/insets'
import type { Size } from '../../../basics/geometry/size'
import type { LayoutInstruments } from '../../../layout/engine/instruments'
import type { TopicViewAttributes } from '../../../layout/figures/topicViewAttributes'
import { parseFontFamilyList } from '../../../layout/style/styleValues'
import { lineStartOf } from '../../../toolkit/text/direction'
import { TextAlignment } from '../../../toolkit/text/textEnums'
import type { ImageView, TextView } from '../../../toolkit/view/viewRecord'
import { relativeRectOfSubview } from '../../../toolkit/view/viewTree'
import { InfoItemType } from '../../../toolkit/vocabulary/topicContent/infoItems'
import { isMapLinkPreviewInfo, type LinkPreviewInfo } from '../../../toolkit/vocabulary/topicContent/linkPreview'
import { type StackView, stackViewsVertically } from '../stacking'
import { type CellOptions, makeSubContentCellView, pathForCard } from '../subContent/cell'
import { type MeasuredTextView, makeSubContentTextView, type TextLineOptions } from '../subContent/textLine'
import { PREVIEW_DETAIL_STYLE, PREVIEW_TITLE_STYLE, TITLE_LINE_HEIGHT, titleOfLinkPreview } from './previewTexts'

/**
 * The width applies where no maximum is given. The height matters only as a proportion, for the
 * card that shows a status.
 */
const DEFAULT_SIZE: Size = { width: 324, height: 277 }
const PADDING = 8
const TEXT_PADDING = 12
const TEXT_GAP = 6
const IMAGE_ASPECT_RATIO = 16 / 9
const IMAGE_CORNER_RADIUS = 8
const CORNER_RADIUS = 5
/** Room for a character of each text. */
const LEAST_WIDTH = 2 * (PADDING + TEXT_PADDING) + PREVIEW_TITLE_STYLE.fontSize
const OPEN_BUTTON_SIDE = 16
const OPEN_BUTTON_GAP = 8

export type PreviewStyle = TextLineOptions['viewAttributes'] &
  Pick<
    TopicViewAttributes,
    | 'subContentCellBackgroundColor'
    | 'linkPreviewTextFontFamily'
    | 'linkPreviewSurfaceColor'
    | 'linkPreviewNameTextColor'
    | 'linkPreviewMetadataTextColor'
    | 'linkPreviewBorderColor'
    | 'linkPreviewShadowColor'
    | 'linkPreviewImageSource'
    | 'isLinkPreviewImageLoading'
    | 'hasLinkPreviewImageFailed'
  >

export interface PreviewCardOptions {
  /** Null leaves the card its usual width. A card that could show nothing is wider than this. */
  readonly maximumWidth: number | null
  /** At the end of the title, as long as there is room for both. */
  readonly openButtonView: OpenButtonView | null
  readonly viewAttributes: PreviewStyle
  readonly layoutInstruments: Pick<LayoutInstruments, 'measureText'>
}

/** What a topic's link leads to: a picture of the page above its texts. */
export function makeTopicLinkPreviewCardView(
  topicId: string,
  info: LinkPreviewInfo,
  options: PreviewCardOptions,
): StackView | null {
  const { viewAttributes } = options
  // The least width is 2 * (8 + 12) + 13 = 53. It leaves 37 for the content and 13 for the texts,
  // which is one font size of the title.
  const maximumWidth = options.maximumWidth === null ? null : Math.max(LEAST_WIDTH, options.maximumWidth)
  // Cards with a status are done here: neither picture nor texts are made for them, whatever else
  // the info holds.
  if (info.status) return makeLinkPreviewStateView(topicId, info.status, maximumWidth, viewAttributes)
  // The usual card of 324 leaves 308 for its content.
  const contentWidth = Math.max(0, (maximumWidth ?? DEFAULT_SIZE.width) - 2 * PADDING)
  const content = stackViewsVertically(
    [
      { view: makePreviewImageView(topicId, contentWidth, viewAttributes) },
      { view: makePreviewTextGroup(topicId, info, contentWidth, options) },
    ],
    { id: `link-preview-group:${topicId}` },
  )
  // A given maximum is also the card's actual width, even if the content is narrower. Without one
  // the card closes around its content.
  const card =
    content &&
    makeSubContentCellView(content, maximumWidth ?? content.width + 2 * PADDING, {
      ...cardLookOf(viewAttributes),
      cellPaddings: insetsOf(PADDING),
      cornerRadius: CORNER_RADIUS,
      viewAttributes,
    })
  // Overrides the minimum that the cell brings along, so the card itself doesn't keep the topic
  // from getting narrower.
  return card && { ...card, minimumWidth: 0 }
}

/** The empty card of a preview that is being fetched, or that can't be. The editor shows over it which of them it is. */
export function makeLinkPreviewStateView(
  topicId: string,
  state: 'loading' | 'failed',
  maximumWidth: number | null,
  viewAttributes: PreviewStyle,
): StackView {
  const width = maximumWidth ?? DEFAULT_SIZE.width
  // Keeps the proportions of the default size at any width: a card 162 wide is 138.5 high.
  const size = { width, height: (width * DEFAULT_SIZE.height) / DEFAULT_SIZE.width }
  const { backgroundColor, borderColor, borderLineWidth, shadow } = cardLookOf(viewAttributes)
  return {
    id: `link-preview-state-${state}:${topicId}`,
    type: 'group',
    ...size,
    minimumWidth: 0,
    subviews: [
      {
        id: `link-preview-state-bg-${state}:${topicId}`,
        type: 'shape',
        ...size,
        path: pathForCard(size, CORNER_RADIUS),
        fillColor: backgroundColor,
        strokeColor: borderColor,
        lineWidth: borderLineWidth,
        shadow,
      },
    ],
  }
}

/**
 * Shared by the full card and the one with a status, so that the look doesn't change when the
 * preview arrives.
 */
function cardLookOf({
  linkPreviewSurfaceColor,
  linkPreviewBorderColor,
  linkPreviewShadowColor,
}: PreviewStyle): Pick<CellOptions, 'backgroundColor' | 'borderColor' | 'borderLineWidth' | 'shadow'> {
  return {
    backgroundColor: linkPreviewSurfaceColor,
    borderColor: linkPreviewBorderColor,
    borderLineWidth: 1,
    shadow: { color: linkPreviewShadowColor, blur: 8, offsetY: 4 },
  }
}

function makePreviewImageView(
  topicId: string,
  width: number,
  { linkPreviewImageSource, isLinkPreviewImageLoading, hasLinkPreviewImageFailed }: PreviewStyle,
): (ImageView & Size) | null {
  // Returns null instead of a blank area, so a card whose picture is missing, loading or failed
  // consists of its texts.
  if (linkPreviewImageSource === null || isLinkPreviewImageLoading || hasLinkPreviewImageFailed) return null
  // The height follows from the width alone: 308 gives 173.25. Pictures of other proportions are
  // cropped to that by the cover fit.
  const size = { width, height: width / IMAGE_ASPECT_RATIO }
  return {
    id: `link-preview-image:${topicId}`,
    type: 'image',
    src: linkPreviewImageSource,
    ...size,
    minimumWidth: 0,
    aspectFit: 'cover',
    clipPath: pathForCard(size, IMAGE_CORNER_RADIUS),
  }
}

function makePreviewTextGroup(
  topicId: string,
  info: LinkPreviewInfo,
  width: number,
  { openButtonView, viewAttributes, layoutInstruments }: PreviewCardOptions,
): StackView | null {
  const textWidth = Math.max(1, width - 2 * TEXT_PADDING)
  const { linkPreviewTextFontFamily: fontFamily, linkPreviewMetadataTextColor } = viewAttributes
  const titleText = titleOfLinkPreview(info)
  // The direction of the title decides for all three texts, so a description in another script
  // still lines up with it.
  const textAlignment = lineStartOf(titleText)
  const makeDetail = (key: string, text: string | null, maxLines: number) =>
    makeSubContentTextView(topicId, text, {
      ...PREVIEW_DETAIL_STYLE,
      viewIdKey: key,
      maxWidth: textWidth,
      maxLines,
      textAlignment,
      fontFamily,
      textColor: linkPreviewMetadataTextColor,
      viewAttributes,
      layoutInstruments,
    })
  // Takes the width as a parameter because the title may be measured twice, first beside the
  // button and then without it.
  const makeTitle = (maxWidth: number) =>
    makeSubContentTextView(topicId, titleText, {
      ...PREVIEW_TITLE_STYLE,
      viewIdKey: 'link-preview-title',
      maxWidth,
      maxLines: 2,
      textAlignment,
      fontFamily,
      textColor: viewAttributes.linkPreviewNameTextColor,
      viewAttributes,
      layoutInstruments,
    })

  // This has to come before the stacking, since the title's width decides how many lines it takes
  // and so where the description starts.
  const { title, openButton } = makeTitleBesideButton(textWidth, makeTitle, openButtonView)
  const texts = stackViewsVertically(
    [
      { view: squeezable(makeDetail('link-preview-site-name', info.siteName, 1)), gap: TEXT_GAP },
      { view: squeezable(title), gap: TEXT_GAP },
      { view: squeezable(makeDetail('link-preview-description', info.description, 3)) },
    ],
    { id: `link-preview-text-group:${topicId}:content`, align: textAlignment, preferredWidth: textWidth },
  )
  // Without texts the whole group goes, along with a button that would have stood in it.
  if (texts === null) return null
  // Known only after the stacking, because a site name above the title moves it down.
  const titleTop = title ? relativeRectOfSubview(title.id, texts).y : 0
  const placedTexts = { ...texts, x: TEXT_PADDING, y: TEXT_PADDING }
  // The button stands at the end of the title: on the right, or on the left for right-aligned
  // texts. It is centred on the title's first line and not on the whole title; with a line of 17
  // and a button of 16 it sits 0.5 below the top of that line.
  return {
    id: `link-preview-text-group:${topicId}`,
    type: 'group',
    width,
    height: texts.height + 2 * TEXT_PADDING,
    minimumWidth: 0,
    subviews: openButton
      ? [
          placedTexts,
          {
            ...openButton,
            x: TEXT_PADDING + (textAlignment === TextAlignment.Right ? 0 : textWidth - openButton.width),
            y: TEXT_PADDING + titleTop + (TITLE_LINE_HEIGHT - openButton.height) / 2,
          },
        ]
      : [placedTexts],
  }
}

/** The title takes the whole width where it would not fit beside the button, which then goes. */
function makeTitleBesideButton(
  textWidth: number,
  makeTitle: (maxWidth: number) => MeasuredTextView | null,
  openButton: OpenButtonView | null,
): { readonly title: MeasuredTextView | null; readonly openButton: OpenButtonView | null } {
  // In the usual card the texts have 308 - 24 = 284, so the button's 16 and the gap of 8 leave 260
  // for the title.
  const room = openButton ? textWidth - openButton.width - OPEN_BUTTON_GAP : textWidth
  if (openButton && room >= PREVIEW_TITLE_STYLE.fontSize) {
    const title = makeTitle(room)
    // The measured width can exceed the one asked for. Such a title is made again below over the
    // full width, and the button is left out.
    if (title === null || title.width <= room) return { title, openButton }
  }
  return { title: makeTitle(textWidth), openButton: null }
}

/** Texts of a card wrap in any width. */
function squeezable(text: MeasuredTextView | null): MeasuredTextView | null {
  // Copies the text with a minimum of 0, since its own minimum could otherwise widen the stack and
  // with it the card.
  return text && { ...text, minimumWidth: 0 }
}

/**
 * The size is required here because the title's room and the button's place are worked out from
 * it.
 */
export type OpenButtonView = TextView & Size

/** The sign that opens a linked map; null for other links, and without a font that has the sign. */
export function makeMapLinkPreviewOpenButtonView(
  topicId: string,
  info: LinkPreviewInfo,
  { linkPreviewNameTextColor }: Pick<TopicViewAttributes, 'linkPreviewNameTextColor'>,
  { assetForInfoButton }: Pick<LayoutInstruments, 'assetForInfoButton'>,
): OpenButtonView | null {
  // A preview with a status shows an empty card, which has no title for the button to stand
  // beside.
  if (!isMapLinkPreviewInfo(info) || info.status || !titleOfLinkPreview(info)) return null
  const asset = assetForInfoButton(InfoItemType.MapLink)
  if (asset === null) return null
  // The sign is a character of a font and not an image, so it is drawn as text in the title's
  // colour, in a fixed square.
  return {
    id: `map-link-preview-open-button:${topicId}`,
    type: 'text',
    content: [{ text: asset.text }],
    fontFamily: parseFontFamilyList(asset.fontFamily),
    fontSize: OPEN_BUTTON_SIDE,
    fontWeight: 400,
    textAlignment: TextAlignment.Center,
    textColor: linkPreviewNameTextColor,
    width: OPEN_BUTTON_SIDE,
    height: OPEN_BUTTON_SIDE,
    minimumWidth: OPEN_BUTTON_SIDE,
  }
}
