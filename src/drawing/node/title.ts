import { sizeOf } from '../../basics/geometry/size'
import type { LayoutInstruments } from '../../layout/engine/instruments'
import type { TitleTextSpan } from '../../layout/figures/titleText'
import type { TopicContext } from '../../layout/figures/topicContext'
import type { TopicExtendedStyle } from '../../layout/figures/topicFigure'
import type { NodeCentralContent, TopicNodeContent } from '../../layout/figures/topicNode'
import type { TopicViewAttributes } from '../../layout/figures/topicViewAttributes'
import { textAttributesFromTitleView } from '../../layout/style/text/textStyles'
import { ensureVisibleTextContent, plainTextOf } from '../../toolkit/text/textSpan'
import type { TextView } from '../../toolkit/view/viewRecord'
import { TITLE_FOLDING_DEFAULT_HEIGHT, TITLE_FOLDING_MIN_LINES, TitleFoldState } from '../../toolkit/vocabulary/folding'
import { HORIZONTAL_GAP } from './gaps'

/** Where a title wraps when nothing else limits it. */
export const DEFAULT_TITLE_WIDTH = 300

/** Spans that spell another text than the title are out of date: the title is then drawn in one style. */
export function makeTopicTitleTextView(
  topicId: string,
  titleText: string,
  attributedTitleText: readonly TitleTextSpan[],
  attributes: Pick<
    TopicViewAttributes,
    | 'titleTextFontFamily'
    | 'titleTextFontSize'
    | 'titleTextFontWeight'
    | 'titleTextFontItalic'
    | 'titleTextColor'
    | 'titleTextBackgroundColor'
    | 'titleTextDecoration'
    | 'titleTextAlign'
    | 'titleTextLineWrap'
    | 'titleTextLineHeight'
  >,
  maximumWidth: number,
): TextView {
  const spans = plainTextOf(attributedTitleText) === titleText ? attributedTitleText : [{ text: titleText }]
  return {
    id: `topic-title:${topicId}`,
    type: 'text',
    x: 0,
    y: 0,
    content: spans.map(textAttributesFromTitleView),
    fontFamily: attributes.titleTextFontFamily,
    fontSize: attributes.titleTextFontSize,
    fontWeight: attributes.titleTextFontWeight,
    fontItalic: attributes.titleTextFontItalic,
    textColor: attributes.titleTextColor,
    textBackgroundColor: attributes.titleTextBackgroundColor,
    textDecoration: attributes.titleTextDecoration,
    textAlignment: attributes.titleTextAlign,
    lineWrap: attributes.titleTextLineWrap,
    lineHeight: attributes.titleTextLineHeight,
    maxWidth: maximumWidth > 0 ? maximumWidth : DEFAULT_TITLE_WIDTH,
  }
}

/** The title as it is measured in every topic that has neither a width of its own nor a wide picture. */
export function expectedTitleTextView({
  topicId,
  topicFigure: { viewAttributes },
}: Pick<TopicContext, 'topicId' | 'topicFigure'>): TextView | null {
  if (viewAttributes.nodeCustomWidth) return null
  const { transformedTitleText, transformedAttributedTitleText } = viewAttributes
  return ensureVisibleTextContent(
    makeTopicTitleTextView(topicId, transformedTitleText, transformedAttributedTitleText, viewAttributes, 0),
  )
}

/**
 * Measures a title at another width than the pass before. Few have to be measured again: a line stays as it is wherever
 * it fits, and several lines do so as long as the text gets no more room.
 */
export function measurerAfter(
  former: TopicNodeContent['measuredTitleTextView'] | undefined,
  measureText: LayoutInstruments['measureText'],
): LayoutInstruments['measureText'] {
  if (!former) return measureText
  const size = sizeOf(former)
  // Two lines are never that low.
  const isOneLine = size.height < 2 * (former.fontSize ?? 0)
  return (view, estimate = size) => {
    const room = roomOf(view)
    const isBrokenAlike = size.width <= room + ROUNDING_ERROR && (isOneLine || room <= roomOf(former))
    return isBrokenAlike && view.clampedLines === former.clampedLines ? size : measureText(view, estimate)
  }
}

function roomOf({ maxWidth }: TextView): number {
  return maxWidth || Number.POSITIVE_INFINITY
}

const ROUNDING_ERROR = 1e-6

type MeasuredTitle = Pick<NodeCentralContent, 'isTitleTextFoldable' | 'isTitleTextFolded'> & {
  readonly measuredTitleTextView: NonNullable<NodeCentralContent['measuredTitleTextView']>
}

/** Measures a title, cut to a few lines where long titles are folded and the user hasn't unfolded this one. */
export function measureFoldableTopicTitleView(
  titleView: TextView,
  { titleTextFolding }: Pick<TopicViewAttributes, 'titleTextFolding'>,
  extendedStyle: TopicExtendedStyle,
  measureText: LayoutInstruments['measureText'],
): MeasuredTitle {
  const measured = (view: TextView): MeasuredTitle['measuredTitleTextView'] => {
    const { width, height } = measureText(ensureVisibleTextContent(view))
    return { ...view, width, height, minimumWidth: 0 }
  }
  const whole = measured(titleView)
  if (titleTextFolding === null) {
    return { measuredTitleTextView: whole, isTitleTextFoldable: false, isTitleTextFolded: false }
  }
  const { maxHeight, clampedLines } = titleTextFolding
  const isTitleTextFoldable = whole.height >= (maxHeight > 0 ? maxHeight : TITLE_FOLDING_DEFAULT_HEIGHT)
  const isTitleTextFolded = isTitleTextFoldable && extendedStyle['topic-title-folding'] !== TitleFoldState.Unfolded
  return {
    measuredTitleTextView: isTitleTextFolded
      ? measured({ ...titleView, clampedLines: Math.max(TITLE_FOLDING_MIN_LINES, clampedLines) })
      : whole,
    isTitleTextFoldable,
    isTitleTextFolded,
  }
}

/**
 * Where a title wraps in a group of a preferred width, beside or above a picture of a given width (0 for none). 0 leaves
 * the title its usual width.
 */
export function maximumTitleWidth(
  preferredWidth: number | null,
  pictureWidth: number,
  isPictureAboveOrBelow: boolean,
): number {
  if (preferredWidth === null) return isPictureAboveOrBelow && pictureWidth > DEFAULT_TITLE_WIDTH ? pictureWidth : 0
  if (isPictureAboveOrBelow) return Math.max(1, preferredWidth, pictureWidth)
  return Math.max(1, pictureWidth > 0 ? preferredWidth - pictureWidth - HORIZONTAL_GAP : preferredWidth)
}
