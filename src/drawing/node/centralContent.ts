/*
 * Joins a topic's title with at most one medium, which is an embedded page, a link preview card or
 * an image, in that order of preference. The medium is composed first, because its width helps to
 * decide how wide the title may run. The title is then measured, hidden or given more height, and
 * last both are stacked into one group. Widths are worked out from the outside in, starting from
 * the preferred width of the whole row. The single parts are returned beside the group, with the
 * offset of the title from the group's middle.
 */
import { centerOf } from '../../basics/geometry/rect'
import { RectSide } from '../../basics/geometry/rectSide'
import type { Size } from '../../basics/geometry/size'
import type { NodeContentContext, TopicContext } from '../../layout/figures/topicContext'
import type { NodeCentralContent, SizedView } from '../../layout/figures/topicNode'
import { TextAlignment } from '../../toolkit/text/textEnums'
import type { TextView } from '../../toolkit/view/viewRecord'
import { relativeRectOfSubview } from '../../toolkit/view/viewTree'
import {
  DEFAULT_EMBED_SIZE,
  hasPendingLinkPreview,
  isEmbedLinkPreviewInfo,
} from '../../toolkit/vocabulary/topicContent/linkPreview'
import { HORIZONTAL_GAP, VERTICAL_GAP } from './gaps'
import { makeWebVideoPlayButtonView } from './image/playButton'
import { composeTopicImage } from './image/topicImage'
import { makeTopicEmbedPlaceholderView, makeTopicEmbedView } from './linkPreview/embed'
import { makeMapLinkPreviewOpenButtonView, makeTopicLinkPreviewCardView } from './linkPreview/previewCard'
import { type StackView, stackViewsHorizontally, stackViewsVertically } from './stacking'
import { makeTopicTitleTextView, maximumTitleWidth, measureFoldableTopicTitleView, measurerAfter } from './title'

export interface CentralContentOptions {
  /** Of the whole row; null leaves the title its usual width. */
  readonly nodeContentPreferredWidth: number | null
  /** What stands before and after the central group in its row. */
  readonly prefixGroupView: SizedView | null
  /**
   * Only its size is used here: the central group makes room for it but never contains it.
   */
  readonly suffixGroupView: SizedView | null
  /** Keeps the room of an empty title. */
  readonly forceToRevealTitleTextArea: boolean
  /** The title that is being edited, in place of the topic's own. */
  readonly titleTextEditingView?: TextView
  /**
   * Taken as it is: the title is then not measured here and counts as neither foldable nor folded.
   * An editing view without this one is measured like the topic's own title.
   */
  readonly measuredTitleTextEditingView?: TextView & Size
}

/** Whether a topic's image or link preview stands left or right of the title, instead of above or below it. */
export function isMediumBesideTitle(imageViewPlacement: string): boolean {
  // Any other value, even an unknown one, counts as above or below.
  return imageViewPlacement === RectSide.Left || imageViewPlacement === RectSide.Right
}

/** The middle of a topic's main row: the title with an embedded page, a link preview or an image, if there is one. */
export function composeTopicCentralContent(
  context: NodeContentContext,
  options: CentralContentOptions,
): NodeCentralContent {
  const { topicId, topicFigure, instruments } = context
  const { modelAttributes, viewAttributes, extendedStyle } = topicFigure
  const { transformedTitleText, transformedAttributedTitleText, imageViewPlacement } = viewAttributes
  const { nodeContentPreferredWidth, prefixGroupView, suffixGroupView } = options
  const isBeside = isMediumBesideTitle(imageViewPlacement)
  // In a row of 300 with a prefix 20 wide and a suffix 30 wide, 270 is left after the prefix and
  // 230 after both, since each group also costs a gap of 10.
  const widthAfterPrefix =
    nodeContentPreferredWidth === null ? null : nodeContentPreferredWidth - widthWithGap(prefixGroupView)
  const preferredWidth = widthAfterPrefix === null ? null : widthAfterPrefix - widthWithGap(suffixGroupView)

  const image = composeTopicImage(context)
  // A card above or below the title may run under the suffix, so its limit is the width before the
  // suffix is taken off. Beside the title it gets no limit from the row.
  const { linkPreviewView, mapLinkPreviewOpenButtonView, embedView, embedExportView } = composeLink(
    context,
    isBeside ? null : widthAfterPrefix,
  )
  const linkView = embedView ?? linkPreviewView
  // A link view displaces only the group of the image, and with it the play button. The other
  // image views are still returned below.
  const imageGroupView = linkView ? null : image.imageGroupView
  const medium = linkView ?? imageGroupView
  const webVideoPlayButtonView =
    imageGroupView && modelAttributes.webVideo ? makeWebVideoPlayButtonView(topicId, imageGroupView, instruments) : null

  // A card leaves no room beside it: what follows the title then stands in the title's line, over the group's end.
  const overlaidSuffix = isBeside || linkPreviewView === null ? null : suffixGroupView
  // A card 200 wide with a suffix 30 wide leaves the title 160. The lower limit of 1 keeps the
  // width positive when the suffix is wider than the card.
  const widthBeforeSuffix =
    overlaidSuffix && linkPreviewView ? Math.max(1, linkPreviewView.width - widthWithGap(overlaidSuffix)) : null
  const titleTextViewMaxWidth = widthBeforeSuffix ?? maximumTitleWidth(preferredWidth, medium?.width ?? 0, !isBeside)
  const titleTextView =
    options.titleTextEditingView ??
    makeTopicTitleTextView(
      topicId,
      transformedTitleText,
      transformedAttributedTitleText,
      viewAttributes,
      titleTextViewMaxWidth,
    )
  const { measuredTitleTextView, isTitleTextFoldable, isTitleTextFolded } = options.measuredTitleTextEditingView
    ? {
        measuredTitleTextView: options.measuredTitleTextEditingView,
        isTitleTextFoldable: false,
        isTitleTextFolded: false,
      }
    : measureFoldableTopicTitleView(
        titleTextView,
        viewAttributes,
        extendedStyle,
        measurerAfter(context.computedNodeContent?.().measuredTitleTextView, instruments.measureText),
      )

  // Without a title, what else the topic shows stands alone; a topic that shows nothing keeps the room of a line.
  const isTitleTextViewExcluded = transformedTitleText === '' && (medium ?? prefixGroupView ?? suffixGroupView) !== null
  // An excluded title still takes part in the layout when its area must be revealed, or when the
  // suffix stands in its line and needs that line. The two flags can therefore differ, and both
  // are returned.
  const shouldHideTextView = isTitleTextViewExcluded && !options.forceToRevealTitleTextArea && overlaidSuffix === null
  // A hidden title keeps its id but has no size. An empty one that shares its line with a taller
  // suffix takes the suffix's height, so 20 becomes 26 beside a suffix 26 high. Only the
  // arrangement sees this changed copy; the returned measured view keeps its own size.
  const title = shouldHideTextView
    ? { ...measuredTitleTextView, width: 0, height: 0 }
    : transformedTitleText === '' && overlaidSuffix && overlaidSuffix.height > measuredTitleTextView.height
      ? { ...measuredTitleTextView, height: overlaidSuffix.height }
      : measuredTitleTextView

  const arrange = isBeside ? arrangeSideBySide : arrangeOneBelowTheOther
  // The play button can be added only after this step, as its place depends on where the image
  // ends up in the group.
  const group = arrange(context, { title, medium, preferredWidth, isSuffixInTitleLine: overlaidSuffix !== null })
  return {
    centralGroupView: group && webVideoPlayButtonView ? withPlayButton(topicId, group, webVideoPlayButtonView) : group,
    imageView: image.imageView,
    measuredImageView: image.measuredImageView,
    imageNaturalSize: image.imageNaturalSize,
    imageFallbackPlaceholderView: image.imageFallbackPlaceholderView,
    imageBorderView: image.imageBorderView,
    imageGroupView,
    webVideoPlayButtonView,
    linkPreviewView,
    mapLinkPreviewOpenButtonView,
    embedView,
    embedExportView,
    titleTextView,
    measuredTitleTextView,
    titleTextViewMaxWidth,
    isTitleTextFolded,
    isTitleTextFoldable,
    isTitleTextViewExcluded,
    shouldHideTextView,
    sidesGroupLayoutTopInsert: medium && group && !shouldHideTextView ? titleOffsetIn(group, title.id) : 0,
  }
}

/**
 * At most one of the card and the embedded page is set.
 */
type LinkContent = Pick<
  NodeCentralContent,
  'linkPreviewView' | 'mapLinkPreviewOpenButtonView' | 'embedView' | 'embedExportView'
>

const NO_LINK: LinkContent = {
  linkPreviewView: null,
  mapLinkPreviewOpenButtonView: null,
  embedView: null,
  embedExportView: null,
}

/** The page that the topic's link leads to, as a card or, when the user asks for it, embedded. */
function composeLink({ topicId, topicFigure, instruments }: TopicContext, maximumWidth: number | null): LinkContent {
  const { viewAttributes } = topicFigure
  const info = viewAttributes.linkPreviewInfo
  // A pending preview counts as no link, which leaves the medium's place to the image.
  if (info === null || hasPendingLinkPreview(info)) return NO_LINK
  const options = { viewAttributes, layoutInstruments: instruments }
  if (isEmbedLinkPreviewInfo(info)) {
    // The embedded page keeps its own or the default size; the maximum width applies to cards
    // only.
    const size = viewAttributes.embedViewSize ?? DEFAULT_EMBED_SIZE
    const embedView = makeTopicEmbedView(topicId, info, size, viewAttributes)
    return { ...NO_LINK, embedView, embedExportView: makeTopicEmbedPlaceholderView(topicId, info, embedView, options) }
  }
  const openButtonView = makeMapLinkPreviewOpenButtonView(topicId, info, viewAttributes, instruments)
  const linkPreviewView = makeTopicLinkPreviewCardView(topicId, info, { ...options, maximumWidth, openButtonView })
  // The card is handed the button but need not show it. A width of zero is read as absent, and the
  // button is then not returned.
  const isButtonInCard =
    openButtonView && linkPreviewView && relativeRectOfSubview(openButtonView.id, linkPreviewView).width > 0
  return { ...NO_LINK, linkPreviewView, mapLinkPreviewOpenButtonView: isButtonInCard ? openButtonView : null }
}

interface CentralParts {
  readonly title: SizedView
  readonly medium: SizedView | null
  readonly preferredWidth: number | null
  /** At the end of the line; the title then begins at its start. */
  readonly isSuffixInTitleLine: boolean
}

/**
 * Both arrangements use this id, so the group keeps it when the medium changes sides.
 */
const idOfCentralGroup = (topicId: string): string => `topic-main-node-central-group-view:${topicId}`

function arrangeOneBelowTheOther(
  { topicId, topicFigure }: TopicContext,
  { title, medium, preferredWidth, isSuffixInTitleLine }: CentralParts,
): StackView | null {
  const { titleTextAlign, imageViewPlacement } = topicFigure.viewAttributes
  const id = idOfCentralGroup(topicId)
  // With the suffix in the title's line, the outer group aligns to the left. The title's own
  // alignment then lives on in this inner column, which gets the preferred width.
  const column = isSuffixInTitleLine
    ? stackViewsVertically([{ view: title }], { id: `${id}:safe-text`, align: titleTextAlign, preferredWidth })
    : title
  // The gap is given to whichever item comes first. It falls away between a title line that holds
  // the suffix and a card below it.
  const items =
    imageViewPlacement === RectSide.Bottom
      ? [{ view: column, gap: isSuffixInTitleLine ? 0 : VERTICAL_GAP }, { view: medium }]
      : [{ view: medium, gap: VERTICAL_GAP }, { view: column }]
  return stackViewsVertically(items, {
    id,
    align: isSuffixInTitleLine ? TextAlignment.Left : titleTextAlign,
    preferredWidth,
  })
}

function arrangeSideBySide(
  { topicId, topicFigure }: TopicContext,
  { title, medium, preferredWidth }: CentralParts,
): StackView | null {
  const { titleTextAlign, imageViewPlacement } = topicFigure.viewAttributes
  // With 230 preferred and a medium 100 wide, the column gets 120. Without a medium it gets the
  // full width.
  const column = stackViewsVertically([{ view: title }], {
    align: titleTextAlign,
    preferredWidth: preferredWidth && medium ? preferredWidth - medium.width - HORIZONTAL_GAP : preferredWidth,
  })
  // Both items carry the gap because either can come first once the order is reversed.
  const items = [
    { view: medium, gap: HORIZONTAL_GAP },
    { view: column, gap: HORIZONTAL_GAP },
  ]
  return stackViewsHorizontally(imageViewPlacement === RectSide.Left ? items : items.reverse(), {
    id: idOfCentralGroup(topicId),
  })
}

/** The button in the middle of the image, once that is there. */
function withPlayButton(topicId: string, group: StackView, button: SizedView): StackView {
  // This id must match the one that composeTopicImage gives the image. While a placeholder stands
  // in the group, the image isn't found and the group stays as it is.
  const imageRect = relativeRectOfSubview(`topic-image:${topicId}`, group)
  if (imageRect.width === 0) return group
  const { x, y } = centerOf(imageRect)
  // Half the button's size is taken off the centre: in an image of 160x90 at the group's origin, a
  // button of 22.5 goes to 68.75, 33.75.
  return { ...group, subviews: [...group.subviews, { ...button, x: x - button.width / 2, y: y - button.height / 2 }] }
}

/** How far the middle of the title lies below that of the group. */
function titleOffsetIn(group: StackView, titleId: string): number {
  // Positive when the title lies below the group's middle, negative when above: a title at y 92,
  // 20 high, in a group 112 high gives 92 + 10 - 56 = 46.
  const { y, height } = relativeRectOfSubview(titleId, group)
  return y + height / 2 - group.height / 2
}

function widthWithGap(view: SizedView | null): number {
  // A missing group costs no gap either.
  return view === null ? 0 : view.width + HORIZONTAL_GAP
}
