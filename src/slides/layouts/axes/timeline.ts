/*
 * Lays out a topic's subtopics as points along a horizontal axis, alternately above and below it,
 * and supplies the steps that present that slide. The template step fits the parent title first,
 * then places titles, lines and points in one scrollable list; the presenting steps later find
 * those boxes again by the ids they were given. Box ids are therefore the only link between
 * layout, recolouring and animation. Horizontal positions follow from the pair an entry belongs
 * to, vertical ones from the middle of the viewport.
 */
import type { Size } from '../../../basics/geometry/size'
import { moveTo } from '../../boxes/boxMakers'
import { beginLayout, type LayoutContext, type TemplateOptions } from '../../boxes/layoutContext'
import type { SubtopicList } from '../../boxes/listColumn'
import type { LaidOutTitle } from '../../boxes/titles/topicTitle'
import type { SlideContent } from '../../content/slideContent'
import {
  timelineMainLineBoxId,
  timelineTimePointBoxId,
  timelineVerticalLineBoxId,
  titleBoxId,
} from '../../records/boxIds'
import { requireBox } from '../../records/boxTree'
import type { SlideDraft } from '../../records/slideDraft'
import type { SlideLayoutEntry, SlideLayoutVariant } from '../layoutEntry'
import { drawAndFadeIn, fadeIn } from '../presenting/entrances'
import { type ListProgress, listPresenter, updateListBackgroundShapes } from '../presenting/listPresentation'
import type { OffsetRule } from '../presenting/scrolling'
import {
  addAxisDrillIn,
  axisLengthOf,
  axisVariantFor,
  fadeInShape,
  fitAxisParentTitle,
  fitAxisTitles,
  layoutAxisSlide,
  makeAxisGroup,
  titleLevels,
} from './axisFrame'
import { firstOfPair, makeTimelineMainLine, makeTimelineVerticalLine, makeTimePoint, placeOnAxis } from './axisShapes'

//              first       third
//                │           │
//    PARENT  ────●─────●─────●────
//                      │
//                    second

export const timelineLayout: SlideLayoutEntry<'timeline'> = {
  id: 'timeline',
  isEligibleFor: type => type === 'list',
  computeLayoutVariant: (slide, content) => axisVariantFor(slide, content, 'timeline'),
}

/**
 * Added to the target's x, this offset gives the distance between the centre of the target and
 * that of the list's first child. With a first child at x 100 and 200 wide, a target at x 640 and
 * 120 wide gets (120 - 200) / 2 - 100 = -140, so 500, which is 700 minus 200.
 */
const centerOnFirstColumn: OffsetRule = (list, target) => {
  const first = requireBox(list.children[0]).bounds
  return (target.bounds.width - first.width) / 2 - first.x
}

/**
 * Runs while the module loads, so the offset rule, a const, has to stand above it; the two
 * functions further down are hoisted and may follow. Both entries of a pair share one scroll
 * anchor through `firstOfPair`.
 */
const generateTimelinePresentationalSlide = listPresenter({
  subtopicBoxIds: [timelineTimePointBoxId, timelineVerticalLineBoxId, titleBoxId],
  scrolling: { anchorOf: firstOfPair, offsetRule: centerOnFirstColumn },
  updateBackgroundShapes: updateTimelineBackgroundShapes,
  addAnimations: addTimelineDrillInAnimations,
})

export const timelineVariant: SlideLayoutVariant<'timeline'> = {
  id: 'timeline',
  layoutTemplateSlide: layoutTimelineTemplateSlide,
  generatePresentationalSlide: generateTimelinePresentationalSlide,
}

function layoutTimelineTemplateSlide(slide: SlideDraft, content: SlideContent, options: TemplateOptions): void {
  const context = beginLayout(slide, 'timeline', options)
  layoutAxisSlide(context, content, fitTimelineParentTitle(context, content), layoutTimelineSubtopicList)
}

function fitTimelineParentTitle(context: LayoutContext, content: SlideContent): LaidOutTitle {
  const { timelineSlideParentTopicMaxFontSize: max, timelineSlideParentTopicMinFontSize: min } = context.metrics
  return fitAxisParentTitle(context, content, [max, min])
}

/**
 * Within a pair, x is the shared centre of title, line and point. With a column of 200, an
 * interval of 40, a spacing of 20 and a padding of 50, the pitch is 240 and the first three
 * entries stand at 150, 270 and 390.
 */
function layoutTimelineSubtopicList(context: LayoutContext, content: SlideContent, viewport: Size): SubtopicList {
  const { metrics } = context
  const columnWidth = Math.round(metrics.timelineSlideSubtopicTitleMaxWidth)
  const pitch = columnWidth + Math.round(metrics.timelineSlideVerticalLineInterval)
  const titles = fitAxisTitles(context, content, columnWidth, [
    metrics.timelineSlideSubtopicMaxFontSize,
    metrics.timelineSlideSubtopicMinFontSize,
  ])
  const { vPaddingLarge: lineLength, timelineSlideVerticalLineEdgeCompensationLength: overlap } = metrics
  const axisY = viewport.height / 2
  // The distance is the part of the line that sticks out from the axis plus a small padding, so
  // that a title keeps clear of its line's far end.
  const levelOf = titleLevels(titles, viewport, lineLength - overlap + metrics.vPaddingXSmall)
  const entries = titles.map(({ topic, groupBox }, index) => {
    const { pair, side } = placeOnAxis(index)
    const inPair = side === 'above' ? columnWidth / 2 : columnWidth + metrics.timelineSlideVerticalLineSpacing
    const x = metrics.hSlidePadding + pair * pitch + inPair
    // Either line runs past the axis by the overlap. With the axis at 300, a length of 30 and an
    // overlap of 2, the upper line covers 272 to 302 and the lower one 298 to 328.
    const lineY = side === 'above' ? axisY - lineLength + overlap : axisY - overlap
    return {
      title: moveTo(groupBox, x - Math.min(columnWidth, groupBox.bounds.width) / 2, levelOf(groupBox, side)),
      line: makeTimelineVerticalLine(context, topic.id, { x, y: lineY }, lineLength, side),
      point: makeTimePoint(context, topic.id, { x, y: axisY }, index),
    }
  })
  const points = entries.map(entry => entry.point)
  // The width has to come after the spread: it replaces the viewport's, while the viewport's
  // height is kept.
  const mainLine = makeTimelineMainLine(context, content.topic.id, {
    ...viewport,
    width: axisLengthOf(points, viewport),
  })
  const children = [...entries.map(entry => entry.title), ...entries.map(entry => entry.line), ...points]
  return { groupBox: makeAxisGroup(context, viewport, children, mainLine, pitch), titles }
}

function updateTimelineBackgroundShapes(slide: SlideDraft, content: SlideContent, { visible }: ListProgress): void {
  updateListBackgroundShapes(slide, content, visible, {
    strokesOfTitle: [timelineMainLineBoxId(slide.topicId)],
    fillsOfTitle: slide.subtopics.map(timelineTimePointBoxId),
    strokeOfSubtopic: timelineVerticalLineBoxId,
  })
}

/** The point appears, the line grows out of it, and the title follows. */
function addTimelineDrillInAnimations(slide: SlideDraft, content: SlideContent, progress: ListProgress): void {
  // Each delay is the sum of the durations before it: 1 for the line, 1 + 1.5 = 2.5 for the title.
  // Changing a duration means moving the delays that follow.
  addAxisDrillIn(slide, content, progress, revealed => [
    { moves: fadeIn(requireBox(revealed.find(timelineTimePointBoxId))), duration: 1 },
    { moves: drawAndFadeIn(requireBox(revealed.find(timelineVerticalLineBoxId))), duration: 1.5, delay: 1 },
    { moves: fadeIn(revealed.title), duration: 1, delay: 2.5 },
    fadeInShape(slide, revealed),
  ])
}
