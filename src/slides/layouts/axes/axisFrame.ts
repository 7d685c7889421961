/*
 * Holds the layout steps that do not depend on how the axis and its branches are drawn.
 * `layoutAxisSlide` sets the parent title in a column of fixed width and has a callback lay out
 * the list in the space to its right. That callback can use the title fitting, the levels, the
 * axis length and the scrolling group found here. The entrance helpers serve the presentational
 * slides afterwards.
 */
import type { Size } from '../../../basics/geometry/size'
import { centerVertically, moveTo } from '../../boxes/boxMakers'
import { finishLayout } from '../../boxes/finishLayout'
import type { LayoutContext } from '../../boxes/layoutContext'
import { makeListGroup, type SubtopicList, tallestOf } from '../../boxes/listColumn'
import { cutTitle, fitParentTitle, lineCountOf } from '../../boxes/titles/titleFitting'
import {
  featuresOfTitles,
  type LaidOutTitle,
  parentTitle,
  pendingRolesAt,
  subtopicTitle,
} from '../../boxes/titles/topicTitle'
import type { SlideContent } from '../../content/slideContent'
import type { Box, GroupBox } from '../../records/box'
import type { SlideLayoutVariantId } from '../../records/layoutIds'
import type { Slide } from '../../records/slide'
import type { SlideDraft } from '../../records/slideDraft'
import { isPortrait } from '../../records/slideGeometry'
import { type FontSizeRange, findLargestPassing, makeBinaryProber } from '../../text/probing'
import { addEntrance, drillInCondition, fadeIn, forwardWithinTopic, type Step } from '../presenting/entrances'
import { type ListProgress, type RevealedSubtopic, revealedSubtopicOf } from '../presenting/listPresentation'
import { firstOfPair, type Side } from './axisShapes'

// What fishbone and timeline share: the parent on the left, and an axis that scrolls sideways, pair by pair.

export function axisVariantFor(slide: Slide, content: SlideContent, own: SlideLayoutVariantId): SlideLayoutVariantId {
  // Tested before the orientation, so a single subtopic gets this variant on a portrait slide too.
  if (content.subtopics.length === 1) return 'only-child'
  return isPortrait(slide) ? 'tree-chart' : own
}

export function layoutAxisSlide(
  context: LayoutContext,
  content: SlideContent,
  parent: LaidOutTitle,
  layoutList: (context: LayoutContext, content: SlideContent, viewport: Size) => SubtopicList,
): void {
  const { slide, metrics, contentHeight } = context
  const areaWidth = parentAreaWidthOf(context)
  // The list starts after the whole parent area, not after the title's own width, so a short
  // parent title does not move it. Its viewport runs on to the right edge of the slide, without
  // padding there.
  const listX = metrics.hSlidePadding + areaWidth + metrics.hPaddingMedium
  const list = layoutList(context, content, { width: slide.width - listX, height: contentHeight })
  finishLayout(context, {
    boxes: [
      centerVertically(parent.groupBox, metrics.hSlidePadding + (areaWidth - parent.groupBox.bounds.width) / 2, slide),
      moveTo(list.groupBox, listX, metrics.vSlidePadding),
    ],
    features: featuresOfTitles([parent, ...list.titles]),
    headerTopic: content.headerTopic,
  })
}

/**
 * Shared by the fitting and the placing of the parent title; both must use the same width, or the
 * title would be centred in an area it was not fitted to.
 */
function parentAreaWidthOf({ metrics }: LayoutContext): number {
  return Math.round(metrics.fishboneSlideParentTopicTitleMaxWidth)
}

export function fitAxisParentTitle(
  context: LayoutContext,
  { topic }: SlideContent,
  sizes: FontSizeRange,
): LaidOutTitle {
  const title = parentTitle(context, topic, { maxWidth: parentAreaWidthOf(context), disallowShortTrailingLine: true })
  return fitParentTitle(title, { sizes, preferredLineCount: 1, maxLineCount: 3, slideName: context.variantId })
}

/** All in the largest size that keeps them to one line, else to two; else cut to two in the smallest. */
export function fitAxisTitles(
  context: LayoutContext,
  { subtopics }: SlideContent,
  maxWidth: number,
  [max, min]: FontSizeRange,
): LaidOutTitle[] {
  const titles = subtopics.map((subtopic, index) =>
    subtopicTitle(context, subtopic, { maxWidth, groupRoles: pendingRolesAt(context, index) }),
  )
  // One size serves all titles, so a single long title makes the others smaller as well. Two lines
  // are tried only when no size keeps every title to one.
  const largestFor = (lineCount: number) =>
    findLargestPassing(makeBinaryProber(max, min), size =>
      titles.every(title => lineCountOf(title.at(size)) <= lineCount),
    )
  const fontSize = largestFor(1) ?? largestFor(2) ?? min
  return titles.map(title => cutTitle(title, fontSize, { whole: 2 }))
}

/** Gives the y of a title at a distance from the axis. The titles of one side share a centre line. */
export function titleLevels(titles: readonly LaidOutTitle[], viewport: Size, distance: number) {
  // The near edge of the tallest title lies exactly at `distance` from the axis, and shorter ones
  // are centred on the same line. In a viewport 400 high, with distance 100 and a tallest title of
  // 60, a title 40 high above the axis gets y = 180 - 130 = 50. Its centre is at 70, as is that of
  // the tallest, which starts at 40.
  const tallest = tallestOf(titles)
  return ({ bounds }: GroupBox, side: Side) =>
    (viewport.height - bounds.height) / 2 + (side === 'above' ? -1 : 1) * (distance + tallest / 2)
}

/** Long enough for the last pair to scroll to where the first one stands. */
export function axisLengthOf(entries: readonly Box[], viewport: Size): number {
  // With five entries, pairs 200 apart and a viewport of 800, the last pair starts at index 4, 400
  // after the first, which gives 1200. A single pair, or no entry at all, gives just the
  // viewport's width.
  return viewport.width + ((entries[firstOfPair(entries.length - 1)]?.bounds.x ?? 0) - (entries[0]?.bounds.x ?? 0))
}

/**
 * The axis is put last among the children, and its width is the width of the content. With one
 * pair the axis is no longer than the viewport, so the group does not scroll. The order of
 * `entries` is kept, which callers rely on to find the first title.
 */
export function makeAxisGroup(
  context: LayoutContext,
  viewport: Size,
  entries: readonly Box[],
  axis: Box,
  pageLength: number,
): GroupBox {
  return makeListGroup(context, context.slide.topicId, {
    bounds: viewport,
    children: [...entries, axis],
    contentWidth: axis.bounds.width,
    overflow: axis.bounds.width > viewport.width ? 'scroll' : 'hidden',
    scrollFaderSize: context.metrics.hSlidePadding,
    scrollPageLength: pageLength,
  })
}

/** On a topic's first list slide it plays for every step forward, from wherever. */
export function addAxisDrillIn(
  slide: SlideDraft,
  content: SlideContent,
  progress: ListProgress,
  stepsOf: (revealed: RevealedSubtopic) => readonly Step[],
): void {
  // Nothing is added unless a subtopic is revealed and a condition for the drill-in exists; the
  // steps are not even built otherwise.
  const revealed = revealedSubtopicOf(slide, progress)
  const when = drillInCondition(slide, content, { request: 'forward' })
  if (revealed && when) addEntrance(slide, stepsOf(revealed), when)
}

/**
 * This step has a condition of its own, apart from the one for the whole entrance.
 */
export function fadeInShape(slide: Slide, { shape }: RevealedSubtopic): Step {
  return { moves: fadeIn(shape), duration: 1, delay: 1.5, when: forwardWithinTopic(slide) }
}
