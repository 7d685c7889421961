import { bottomOf, rightOf } from '../../../basics/geometry/rect'
import type { Size } from '../../../basics/geometry/size'
import { makeGroupBox, moveTo } from '../../boxes/boxMakers'
import { finishLayout } from '../../boxes/finishLayout'
import type { LayoutContext } from '../../boxes/layoutContext'
import { columnHeight, makeColumnGroup, makeListGroup, type SubtopicList, stackTitles } from '../../boxes/listColumn'
import { cutTitle, fitListTitles, lineCountOf } from '../../boxes/titles/titleFitting'
import {
  featuresOfTitles,
  type LaidOutTitle,
  pendingRolesAt,
  subtopicTitle,
  titleContentFeatures,
} from '../../boxes/titles/topicTitle'
import type { SlideContent } from '../../content/slideContent'
import type { TopicAttributes } from '../../content/topicContentProvider'
import type { Box, GroupBox } from '../../records/box'
import { contentGroupBoxId } from '../../records/boxIds'
import { requireBox } from '../../records/boxTree'
import type { SlideLayoutId } from '../../records/layoutIds'
import type { SlideDraft } from '../../records/slideDraft'
import { isPortrait } from '../../records/slideGeometry'
import type { SlideLayoutEntry } from '../layoutEntry'
import { drawAndFadeIn, fadeIn } from '../presenting/entrances'
import type { BoxIdOf, ListProgress } from '../presenting/listPresentation'
import { addAxisDrillIn } from './axisFrame'
import { firstOfPair, placeOnAxis, type Side } from './axisShapes'

// What the two head slides share. They zoom into one entry of the parent's fishbone or timeline: a strip of that axis
// is laid out large, under the same box ids, and moved so that the entry and its own list are in view.

export function headLayout<Id extends SlideLayoutId>(id: Id): SlideLayoutEntry<Id> {
  return {
    id,
    isEligibleFor: (type, content) => type === 'list' && content.parentTopic !== null,
    computeLayoutVariant: slide => (isPortrait(slide) ? 'tree-chart' : id),
  }
}

export function requireParentId({ topic, parentTopic }: SlideContent, layout: SlideLayoutId): string {
  if (!parentTopic) throw new Error(`No parent topic in ${layout} layout of ${topic.id}.`)
  return parentTopic.id
}

/** The topic's pair and the next one. */
export function siblingWindowOf(topicId: string, siblings: readonly TopicAttributes[]): readonly TopicAttributes[] {
  const start = firstOfPair(
    Math.max(
      0,
      siblings.findIndex(sibling => sibling.id === topicId),
    ),
  )
  return siblings.slice(start, start + 4)
}

/** The most that a sibling's title, and the topic's list, may take. */
export function headWidthOf({ slide, metrics }: LayoutContext): number {
  return slide.width - metrics.hSlidePadding - metrics.fishboneHeadSlideFishboneHeadLeftOffset
}

export function layoutSiblingTitles(context: LayoutContext, { topic, siblingTopics }: SlideContent): LaidOutTitle[] {
  return siblingWindowOf(topic.id, siblingTopics).map(sibling => {
    const title = subtopicTitle(context, sibling, { maxWidth: headWidthOf(context), textRoles: ['title'] })
    return cutTitle(title, context.metrics.fishboneHeadSlideParentTopicDefaultFontSize, { whole: 1 })
  })
}

/** The siblings along the parent's axis, and the topic among them. */
export interface Strip {
  readonly groupBox: GroupBox
  /** Placed in the group. */
  readonly own: LaidOutTitle
  readonly side: Side
}

export interface StripParts {
  readonly parentId: string
  readonly height: number
  readonly entries: readonly { readonly title: LaidOutTitle; readonly mark: Box }[]
  readonly makeAxis: (context: LayoutContext, topicId: string, strip: Size) => Box
}

export function makeStrip(context: LayoutContext, { parentId, height, entries, makeAxis }: StripParts): Strip {
  const { slide, metrics } = context
  const ownIndex = entries.findIndex(({ title }) => title.topic.id === slide.topicId)
  const own = entries[ownIndex]?.title
  if (!own) throw new Error(`Topic ${slide.topicId} is not among its siblings.`)
  const titleBoxes = entries.map(entry => entry.title.groupBox)
  const x = metrics.hSlidePadding + metrics.fishboneSlideParentTopicAreaWidth
  const width = rightOf(requireBox(titleBoxes.at(-1)).bounds)
  const groupBox = makeListGroup(context, parentId, {
    bounds: { x, y: 0, width, height },
    children: [...titleBoxes, ...entries.map(entry => entry.mark), makeAxis(context, parentId, { width, height })],
    overflow: width > slide.width - x ? 'scroll' : 'hidden',
    scrollFaderSize: metrics.hSlidePadding,
    scrollPageLength: metrics.fishboneHeadSlideFishboneHeadInterval,
  })
  return { groupBox, own, side: placeOnAxis(ownIndex).side }
}

export interface HangingOptions {
  readonly side: Side
  /** Where the titles start. */
  readonly indent: number
  /** Between the topic's end of the list and the first subtopic. */
  readonly leadingOffset: number
  readonly maxHeight: number
  readonly minHeight?: number
}

export interface HangingTitles {
  readonly titles: readonly LaidOutTitle[]
  readonly contentHeight: number
  /** Before it is raised to the least height. */
  readonly actualContentHeight: number
}

/** The first subtopic is the one nearest to the topic's title: below the axis, the list runs upwards. */
export function layoutHangingTitles(
  context: LayoutContext,
  { subtopics }: SlideContent,
  options: HangingOptions,
): HangingTitles {
  const { metrics } = context
  const { side, indent, leadingOffset, maxHeight, minHeight = 0 } = options
  const paddings = { top: leadingOffset, bottom: metrics.fishboneHeadSlideSubtopicGroupTrailingOffset }
  const spacingOf = (titles: readonly LaidOutTitle[]) =>
    subtopics.length <= 3 && titles.every(title => lineCountOf(title) <= 1)
      ? metrics.vPaddingMedium
      : metrics.vPaddingNormal
  const contentHeightOf = (titles: readonly LaidOutTitle[]) => columnHeight(titles, spacingOf(titles), paddings)
  const maxWidth = headWidthOf(context) - indent
  const fitted = fitListTitles(
    subtopics,
    (subtopic, _size, index) =>
      subtopicTitle(context, subtopic, { maxWidth, groupRoles: pendingRolesAt(context, index) }),
    {
      sizes: [metrics.fishboneHeadSlideSubtopicMaxFontSize, metrics.fishboneHeadSlideSubtopicMinFontSize],
      lines: { whole: 2, cut: 1 },
      preferredLineCount: 1,
      maxHeight,
      contentHeightOf,
    },
  )
  const actualContentHeight = contentHeightOf(fitted)
  const contentHeight = Math.max(actualContentHeight, minHeight)
  const downwards = stackTitles(fitted, indent, leadingOffset, spacingOf(fitted))
  const mirrored = ({ groupBox, ...title }: LaidOutTitle) => ({
    ...title,
    groupBox: moveTo(groupBox, indent, contentHeight - bottomOf(groupBox.bounds)),
  })
  return { titles: side === 'above' ? downwards : downwards.map(mirrored), contentHeight, actualContentHeight }
}

/** Scrolled so that the first subtopic is in view. */
export function makeHangingGroup(
  context: LayoutContext,
  children: readonly Box[],
  contentHeight: number,
  { side, maxHeight }: HangingOptions,
): GroupBox {
  const scrollFaderSize = context.metrics.braceListSlideScrollFaderHeight
  const group = makeColumnGroup(context, children, {
    width: headWidthOf(context),
    contentHeight,
    maxHeight,
    scrollFaderSize,
  })
  return { ...group, scrollOffset: side === 'above' ? 0 : contentHeight - group.bounds.height }
}

export interface HeadPlacement {
  /** From the left edge of the topic's title to that of its list. */
  readonly listIndent: number
  /** Between the title and the list. */
  readonly gap: number
  /** Where on the slide the topic's title starts. */
  readonly titleX: number
  /** What the list leaves of its room; half of it is put before the title. */
  readonly spareHeight: number
  readonly hasCompactHeader?: boolean
}

export function finishHeadSlide(
  context: LayoutContext,
  { topic, headerTopic }: SlideContent,
  { groupBox: strip, own, side }: Strip,
  list: SubtopicList,
  { listIndent, gap, titleX, spareHeight, hasCompactHeader }: HeadPlacement,
): void {
  const title = own.groupBox.bounds
  const listY = side === 'above' ? bottomOf(title) + gap : title.y - gap - list.groupBox.bounds.height
  const listBox = moveTo(list.groupBox, title.x + listIndent, listY)
  const width = Math.max(strip.bounds.width, rightOf(listBox.bounds))
  const { height } = strip.bounds
  const shift = Math.max(0, spareHeight) / 2
  const group = makeGroupBox(context, {
    id: contentGroupBoxId(topic.id),
    bounds: {
      x: titleX - strip.bounds.x - title.x,
      y: side === 'above' ? shift : context.slide.height - height - shift,
      width: strip.bounds.x + width,
      height,
    },
    children: [
      { ...strip, bounds: { ...strip.bounds, width }, contentWidth: width, children: [...strip.children, listBox] },
    ],
  })
  // The title counts as shown in full even when it is cut.
  const features = titleContentFeatures(own, { ...topic, title: own.textBox.text ?? '' })
  finishLayout(context, {
    boxes: [group],
    features: [...features, ...featuresOfTitles(list.titles)],
    headerTopic,
    hasCompactHeader,
  })
}

export function addHeadDrillIn(
  slide: SlideDraft,
  content: SlideContent,
  progress: ListProgress,
  leadingLineId: BoxIdOf,
): void {
  addAxisDrillIn(slide, content, progress, revealed => [
    { moves: drawAndFadeIn(requireBox(revealed.find(leadingLineId))), duration: 1 },
    { moves: fadeIn(revealed.title), duration: 1, delay: 0.8 },
  ])
}
