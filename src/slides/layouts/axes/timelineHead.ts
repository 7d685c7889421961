/*
 * Shows the subtopics of one timeline point by enlarging a part of the parent's timeline around
 * it. The strip of siblings is laid out first, because the side on which the topic falls decides
 * which way its list runs and where it hangs. The list is then built to fill the stretch between
 * title and axis, and `finishHeadSlide` puts it into the strip and moves the whole into view. The
 * axis carries the parent's id and the points carry the siblings' ids, so recolouring has to look
 * them up under those, not under the subtopics'.
 */
import { makeShapeBox, moveTo } from '../../boxes/boxMakers'
import { beginLayout, type LayoutContext, type TemplateOptions } from '../../boxes/layoutContext'
import { groupBoxesOf } from '../../boxes/listColumn'
import type { LaidOutTitle } from '../../boxes/titles/topicTitle'
import type { SlideContent } from '../../content/slideContent'
import type { ShapeBox } from '../../records/box'
import {
  timelineSubtopicLeadingLineBoxId as leadingLineId,
  timelineMainLineBoxId,
  timelineTimePointBoxId,
  timelineVerticalLineBoxId,
  titleBoxId,
} from '../../records/boxIds'
import type { SlideDraft } from '../../records/slideDraft'
import { pathData } from '../../text/svgMarkup'
import type { SlideLayoutVariant } from '../layoutEntry'
import { type ListProgress, listPresenter, updateListBackgroundShapes } from '../presenting/listPresentation'
import { centerTarget } from '../presenting/scrolling'
import { makeTimelineMainLine, makeTimelineVerticalLine, makeTimePoint, placeOnAxis, type Side } from './axisShapes'
import {
  addHeadDrillIn,
  finishHeadSlide,
  headLayout,
  headWidthOf,
  layoutHangingTitles,
  layoutSiblingTitles,
  makeHangingGroup,
  makeStrip,
  requireParentId,
  type Strip,
} from './headFrame'

// The list of one point of a timeline.
//
//    TOPIC
//      │ ─ first
//      │ ─ second
//    ──●──────────

export const timelineHeadLayout = headLayout('timeline-head')

const generateTimelineHeadPresentationalSlide = listPresenter({
  subtopicBoxIds: [titleBoxId, leadingLineId],
  scrolling: { offsetRule: centerTarget },
  updateBackgroundShapes: updateTimelineHeadBackgroundShapes,
  addAnimations: addTimelineHeadDrillInAnimations,
})

export const timelineHeadVariant: SlideLayoutVariant<'timeline-head'> = {
  id: 'timeline-head',
  layoutTemplateSlide: layoutTimelineHeadTemplateSlide,
  generatePresentationalSlide: generateTimelineHeadPresentationalSlide,
}

/** From the start of a sibling's title to its vertical line. */
const timelineVerticalLinePaddingLeft = 94
/**
 * The part of the indent that a leading line's box takes up; the rest is split evenly before and
 * after it.
 */
const LEADING_LINE_SHARE = 0.46

function layoutTimelineHeadTemplateSlide(slide: SlideDraft, content: SlideContent, options: TemplateOptions): void {
  // Throws for a topic without a parent, before the layout is begun.
  const parentId = requireParentId(content, 'timeline-head')
  const context = beginLayout(slide, 'timeline-head', options)
  const strip = layoutTimelineHeadSiblingList(context, content, parentId)
  const list = layoutTimelineHeadSubtopicList(context, content, strip.side)
  // The indent equals the distance from a title to its time point, so the list's left edge, where
  // the vertical line stands, meets the point. A list box 300 high with 180 of actual content
  // leaves 120 spare, and the slide's content shifts by 60; a negative remainder counts as zero.
  finishHeadSlide(context, content, strip, list, {
    listIndent: timelineVerticalLinePaddingLeft,
    gap: context.metrics.vPaddingNormal,
    titleX: context.metrics.hSlidePadding,
    spareHeight: list.groupBox.bounds.height - list.actualContentHeight,
    hasCompactHeader: strip.side === 'below',
  })
}

function layoutTimelineHeadSiblingList(context: LayoutContext, content: SlideContent, parentId: string): Strip {
  const { metrics } = context
  const { fishboneHeadSlideFishboneHeadLength: lineLength, vPaddingNormal: gap } = metrics
  const columnWidth = headWidthOf(context)
  const clearance = metrics.timelineHeadSlideTimePointRadius - metrics.timelineSlideVerticalLineEdgeCompensationLength
  const titles = layoutSiblingTitles(context, content)
  // Leaves room above the axis for the slide padding, the first title, the gap and the line.
  // Without siblings the title height counts as 0, and `makeStrip` then throws because it can't
  // find the topic.
  const axisY = lineLength + gap + (titles[0]?.groupBox.bounds.height ?? 0) + metrics.vSlidePadding
  const entries = titles.map((title, index) => {
    // The sibling window starts at the first of a pair, so an index within it gives the same side
    // as the index in the whole timeline.
    const { pair, side } = placeOnAxis(index)
    const pitch = columnWidth + metrics.fishboneHeadSlideFishboneHeadInterval
    // With a column of 800, an interval of 60 and a padding of 40, four titles start at 40, 840,
    // 900 and 1700.
    const x = metrics.hSlidePadding + pair * pitch + (side === 'below' ? columnWidth : 0)
    // The rounding and the gap match `finishHeadSlide`, which puts the list one gap from the
    // title: a list of the line's length then ends at the clearance from the axis.
    const y =
      side === 'above'
        ? Math.ceil(axisY - lineLength - clearance) - gap - title.groupBox.bounds.height
        : Math.floor(axisY + clearance) + lineLength + gap
    const mark = makeTimePoint(context, title.topic.id, { x: x + timelineVerticalLinePaddingLeft, y: axisY }, index)
    return { mark, title: { ...title, groupBox: moveTo(title.groupBox, x, y) } }
  })
  // Twice `axisY` keeps the axis halfway down the strip, as it is in the viewport of the full
  // timeline.
  return makeStrip(context, { parentId, height: 2 * axisY, entries, makeAxis: makeTimelineMainLine })
}

/** It always reaches from the title to the main line, and holds the topic's vertical line. */
function layoutTimelineHeadSubtopicList(context: LayoutContext, content: SlideContent, side: Side) {
  const { metrics } = context
  const { fishboneHeadSlideFishboneHeadLength: height, timelineHeadSlideTimePointRadius: radius } = metrics
  const indent = metrics.timelineHeadSlideSubtopicTitleLeftMargin
  // Equal least and greatest heights fix the list's box: short content is raised to the height,
  // longer content scrolls within it.
  const options = { side, indent, leadingOffset: metrics.vPaddingMedium, maxHeight: height, minHeight: height }
  const { titles, contentHeight, actualContentHeight } = layoutHangingTitles(context, content, options)
  // The vertical line is moved by the radius towards the axis, since the list itself stops short
  // of the point's centre.
  const children = [
    makeTimelineVerticalLine(
      context,
      content.topic.id,
      { x: 0, y: side === 'above' ? radius : -radius },
      contentHeight,
      side,
    ),
    ...titles.map(title => makeTimelineHeadLeadingLine(context, title)),
    ...groupBoxesOf(titles),
  ]
  return { groupBox: makeHangingGroup(context, children, contentHeight, options), titles, actualContentHeight }
}

/** In the middle of the indent. */
function makeTimelineHeadLeadingLine(context: LayoutContext, { topic, groupBox: { bounds } }: LaidOutTitle): ShapeBox {
  // The title's x is the indent. At 50 the box is 23 wide and runs from 13.5 to 36.5; its height
  // is the title's, so the stroke lies at mid-height for titles of two lines as well.
  const width = LEADING_LINE_SHARE * bounds.x
  const [inset, y] = [context.metrics.fishboneHeadSlideSubtopicLeadingLineWidth, bounds.height / 2]
  return makeShapeBox(context, {
    id: leadingLineId(topic.id),
    roles: ['timelineSubtopicLeadingLine'],
    bounds: { ...bounds, x: (bounds.x - width) / 2, width },
    shapePath: pathData`M${inset} ${y}L${width - inset} ${y}`,
  })
}

/**
 * The strip holds at most four siblings, but the ids of all of them are passed, so some may have
 * no point on this slide.
 */
function updateTimelineHeadBackgroundShapes(slide: SlideDraft, content: SlideContent, { visible }: ListProgress): void {
  const mainLineId = timelineMainLineBoxId(requireParentId(content, 'timeline-head'))
  updateListBackgroundShapes(slide, content, visible, {
    strokesOfTitle: [mainLineId, timelineVerticalLineBoxId(slide.topicId)],
    fillsOfTitle: content.siblingTopics.map(({ id }) => timelineTimePointBoxId(id)),
    strokeOfSubtopic: leadingLineId,
  })
}

function addTimelineHeadDrillInAnimations(slide: SlideDraft, content: SlideContent, progress: ListProgress): void {
  // The title starts at 0.8, before the leading line is finished at 1, so the two overlap.
  addHeadDrillIn(slide, content, progress, leadingLineId)
}
