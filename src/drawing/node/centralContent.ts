import type { TopicContext } from '../../layout/figures/topicContext'
import type { NodeCentralContent, SizedView } from '../../layout/figures/topicNode'
import type { Size } from '../../toolkit/geometry/size'
import type { TextView } from '../../toolkit/view/viewRecord'
import { HORIZONTAL_GAP } from './gaps'
import { stackViewsVertically } from './stacking'
import { makeTopicTitleTextView, maximumTitleWidth, measureFoldableTopicTitleView } from './title'

export interface CentralContentOptions {
  /** Of the whole row; null leaves the title its usual width. */
  readonly nodeContentPreferredWidth: number | null
  /** What stands before and after the central group in its row. */
  readonly prefixGroupView: SizedView | null
  readonly suffixGroupView: SizedView | null
  /** Keeps the room of an empty title. */
  readonly forceToRevealTitleTextArea: boolean
  /** The title that is being edited, in place of the topic's own. */
  readonly titleTextEditingView?: TextView
  readonly measuredTitleTextEditingView?: TextView & Size
}

type CentralPicture = Omit<
  NodeCentralContent,
  'centralGroupView' | 'sidesGroupLayoutTopInsert' | 'isTitleTextViewExcluded' | 'shouldHideTextView' | TitlePart
>
type TitlePart =
  'titleTextView' | 'measuredTitleTextView' | 'titleTextViewMaxWidth' | 'isTitleTextFolded' | 'isTitleTextFoldable'

/** Pictures, link previews and embedded pages: their views belong here, and beside the title in the central group. */
const NO_PICTURE: CentralPicture = {
  imageView: null,
  measuredImageView: null,
  imageNaturalSize: null,
  imageFallbackPlaceholderView: null,
  imageBorderView: null,
  imageGroupView: null,
  webVideoPlayButtonView: null,
  linkPreviewView: null,
  mapLinkPreviewOpenButtonView: null,
  embedView: null,
  embedExportView: null,
}

/** The middle of a topic's main row. */
export function composeTopicCentralContent(
  { topicId, topicFigure, instruments }: TopicContext,
  options: CentralContentOptions,
): NodeCentralContent {
  const { viewAttributes, extendedStyle } = topicFigure
  const { transformedTitleText, transformedAttributedTitleText, titleTextAlign } = viewAttributes
  const { nodeContentPreferredWidth, prefixGroupView, suffixGroupView } = options
  const preferredWidth =
    nodeContentPreferredWidth === null
      ? null
      : nodeContentPreferredWidth - widthWithGap(prefixGroupView) - widthWithGap(suffixGroupView)

  const titleTextViewMaxWidth = maximumTitleWidth(preferredWidth, 0, true)
  const titleTextView =
    options.titleTextEditingView ??
    makeTopicTitleTextView(
      topicId,
      transformedTitleText,
      transformedAttributedTitleText,
      viewAttributes,
      titleTextViewMaxWidth,
    )
  const title = options.measuredTitleTextEditingView
    ? {
        measuredTitleTextView: options.measuredTitleTextEditingView,
        isTitleTextFoldable: false,
        isTitleTextFolded: false,
      }
    : measureFoldableTopicTitleView(titleTextView, viewAttributes, extendedStyle, instruments.measureText)

  // Without a title, what else the topic shows stands alone; a topic that shows nothing keeps the room of a line.
  const isTitleTextViewExcluded = transformedTitleText === '' && (prefixGroupView ?? suffixGroupView) !== null
  const shouldHideTextView = isTitleTextViewExcluded && !options.forceToRevealTitleTextArea
  const shownTitle = shouldHideTextView
    ? { ...title.measuredTitleTextView, width: 0, height: 0 }
    : title.measuredTitleTextView

  return {
    ...NO_PICTURE,
    ...title,
    centralGroupView: stackViewsVertically([{ view: shownTitle }], {
      id: `topic-main-node-central-group-view:${topicId}`,
      align: titleTextAlign,
      preferredWidth,
    }),
    titleTextView,
    titleTextViewMaxWidth,
    isTitleTextViewExcluded,
    shouldHideTextView,
    // A title that stands alone is in the middle of the group.
    sidesGroupLayoutTopInsert: 0,
  }
}

function widthWithGap(view: SizedView | null): number {
  return view === null ? 0 : view.width + HORIZONTAL_GAP
}
