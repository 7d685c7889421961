/*
 * Puts a topic's prefix, central group and suffix into one row view. Usually all three are stacked
 * side by side. With a link preview above or below the title, the suffix is left out of the
 * stacking and laid over the finished row, so it adds nothing to the width.
 */
import type { NodeCentralContent, SizedView } from '../../layout/figures/topicNode'
import type { TopicViewAttributes } from '../../layout/figures/topicViewAttributes'
import { isMediumBesideTitle } from './centralContent'
import { HORIZONTAL_GAP } from './gaps'
import { type StackView, stackViewsHorizontally } from './stacking'

export interface MainRowSides {
  readonly prefixGroupView: SizedView | null
  readonly suffixGroupView: SizedView | null
}

/** The central group between its two sides, which are level with the title. */
export function layoutTopicMainRow(
  topicId: string,
  { imageViewPlacement }: Pick<TopicViewAttributes, 'imageViewPlacement'>,
  { prefixGroupView, suffixGroupView }: MainRowSides,
  {
    centralGroupView,
    linkPreviewView,
    sidesGroupLayoutTopInsert,
  }: Pick<NodeCentralContent, 'centralGroupView' | 'linkPreviewView' | 'sidesGroupLayoutTopInsert'>,
): StackView | null {
  const id = `topic-main-group-view:${topicId}`
  const prefix = { view: prefixGroupView, gap: HORIZONTAL_GAP, topOffset: sidesGroupLayoutTopInsert }
  // A preview beside the title keeps the plain row, and so does a topic without a suffix.
  const isCardAboveOrBelow = linkPreviewView !== null && !isMediumBesideTitle(imageViewPlacement)
  if (suffixGroupView === null || !isCardAboveOrBelow) {
    return stackViewsHorizontally(
      [
        prefix,
        { view: centralGroupView, gap: HORIZONTAL_GAP },
        { view: suffixGroupView, topOffset: sidesGroupLayoutTopInsert },
      ],
      { id },
    )
  }
  // Beside a link preview the suffix would widen the whole node: it stands in the title's line instead.
  const row = stackViewsHorizontally([prefix, { view: centralGroupView }], { id })
  if (row === null) return null
  // Ends flush with the row: in a row of 200 a suffix of 30 starts at 170. One wider than the row
  // starts at 0.
  const suffix = {
    ...suffixGroupView,
    x: Math.max(0, row.width - suffixGroupView.width),
    y: sidesGroupLayoutTopInsert + (row.height - suffixGroupView.height) / 2,
  }
  // Width and height are still those measured without the suffix, which is drawn last and so on
  // top.
  return { ...row, subviews: [...row.subviews, suffix] }
}
