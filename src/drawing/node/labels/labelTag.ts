/*
 * Makes the tag of a single label, or of the count that stands for hidden ones. The factory works
 * out once what all tags of a topic share, then measures each text and returns its size together
 * with a function that builds the views at an origin. The size is settled before the place is
 * known, which lets the caller choose a row first and lay out the same tag again elsewhere.
 */
import { concatInsets, insetsOf } from '../../../basics/geometry/insets'
import { pathForRoundedRect } from '../../../basics/geometry/path'
import type { Point } from '../../../basics/geometry/point'
import { expandSize, type Size } from '../../../basics/geometry/size'
import type { LayoutInstruments } from '../../../layout/engine/instruments'
import type { PlacedGroupView, TopicLabelGroup } from '../../../layout/figures/topicNode'
import type { TopicViewAttributes } from '../../../layout/figures/topicViewAttributes'
import { TextLineWrapRule } from '../../../toolkit/text/textEnums'
import type { TextView } from '../../../toolkit/view/viewRecord'
import { isGroupView } from '../../../toolkit/view/viewTree'

export type LabelStyle = Pick<
  TopicViewAttributes,
  | 'labelTextFontFamily'
  | 'labelTextFontSize'
  | 'labelTextLineHeight'
  | 'labelTextAlignment'
  | 'labelTextColor'
  | 'labelBackgroundColor'
  | 'labelBorderLineWidth'
  | 'labelBorderColor'
  | 'labelCornerRadius'
  | 'labelPaddings'
  | 'labelTextMinWidth'
>

/** A label that still has no place. */
export interface LabelTag {
  readonly size: Size
  readonly layout: (origin: Point) => PlacedGroupView
}

/** The text is a label, or the count of those that have no room. */
export type LabelTagFactory = (text: string, isEllipsis: boolean) => LabelTag

/** Makes tags no wider than a row. Texts whose fonts are still loading take the room that they had before. */
export function makeTopicLabelViewFactory(
  topicId: string,
  style: LabelStyle,
  measureText: LayoutInstruments['measureText'],
  rowWidth: number,
  previousLabelGroup: TopicLabelGroup | null,
): LabelTagFactory {
  const { labelBorderLineWidth: lineWidth, labelTextFontSize: fontSize, labelTextLineHeight: lineHeight } = style
  // The border takes room of its own besides the paddings, so the text stays clear of it.
  const insets = concatInsets(style.labelPaddings, insetsOf(lineWidth))
  const widestText = rowWidth - insets.left - insets.right
  // The height comes from the style and not from the measured text, so all tags of a topic are
  // equally high.
  const textHeight = Math.ceil(fontSize * lineHeight)

  return (text, isEllipsis) => {
    // A label's ids contain its text, but those of the count don't: it keeps its ids while its
    // number changes.
    const idOf = (part: string) =>
      isEllipsis ? `topic-label-ellipsis${part}:${topicId}` : `topic-label${part}:${topicId}:${text}`
    const textView: TextView = {
      id: idOf('-text'),
      type: 'text',
      content: [{ text }],
      fontFamily: style.labelTextFontFamily,
      fontSize,
      lineHeight,
      textAlignment: style.labelTextAlignment,
      textColor: style.labelTextColor,
      lineWrap: TextLineWrapRule.NowrapEllipsis,
    }
    // Labels are found again by their text. The count has just one earlier view, whatever number
    // it showed.
    const previousTag = isEllipsis ? previousLabelGroup?.ellipsisView : previousLabelGroup?.labelViews.get(text)
    const measured = measureText(textView, sizeOfPart(previousTag, textView.id))
    // The minimum is applied last and wins over the row's width, so a tag in a very narrow row can
    // be wider than the row. The count is neither cut nor widened.
    const textSize = {
      width: isEllipsis ? measured.width : Math.max(style.labelTextMinWidth, Math.min(measured.width, widestText)),
      height: textHeight,
    }
    const size = expandSize(textSize, insets)
    return {
      size,
      layout: ({ x, y }) => {
        const { width, height } = size
        // A stroke lies half on each side of its path. Drawing the path half a line further in
        // keeps the border within the tag: with a line of 2 and a width of 60 it runs from 1 to
        // 59.
        const path = pathForRoundedRect(
          { x: lineWidth / 2, y: lineWidth / 2, width: width - lineWidth, height: height - lineWidth },
          style.labelCornerRadius,
        )
        // Only the group carries the origin; its parts are placed relative to it. The text comes
        // last and is drawn over the background and border.
        return {
          id: idOf(''),
          type: 'group',
          x,
          y,
          width,
          height,
          minimumWidth: width,
          subviews: [
            { id: idOf('-background'), type: 'shape', width, height, path, fillColor: style.labelBackgroundColor },
            {
              id: idOf('-border'),
              type: 'shape',
              width,
              height,
              path,
              strokeColor: style.labelBorderColor,
              lineWidth,
            },
            { ...textView, ...textSize, x: insets.left, y: insets.top },
          ],
        }
      },
    }
  }
}

/**
 * Returns the size of the text within the tag, not of the tag, because that is what gets measured.
 * A missing part or an incomplete size gives undefined.
 */
function sizeOfPart(tag: TopicLabelGroup['ellipsisView'] | undefined, id: string): Size | undefined {
  const part = tag && isGroupView(tag) ? tag.subviews.find(view => view.id === id) : undefined
  return part?.width !== undefined && part.height !== undefined ? { width: part.width, height: part.height } : undefined
}
