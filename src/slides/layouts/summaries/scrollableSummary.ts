/*
 * Lays out a summary slide as one tall column, with the subtopics on top, a line with a stem below
 * them and the title at the bottom, and animates its entrance. The template step measures list and
 * strokes first, because the title gets the height they leave, and then wraps the three in a
 * single group that scrolls when the stack is too tall. That group's id and `scrollOffset` carry
 * over to the presentational step, which finds the group again, registers it for step-by-step
 * scrolling and times the entrance by the offset.
 */
import { placeBackgroundShapes } from '../../boxes/backgroundShapes'
import { makeGroupBox, moveTo, scrollFaderOf } from '../../boxes/boxMakers'
import { finishLayout } from '../../boxes/finishLayout'
import { beginLayout, type LayoutContext, type TemplateOptions } from '../../boxes/layoutContext'
import { columnHeight, groupBoxesOf, makeListGroup, type SubtopicList, stackTitles } from '../../boxes/listColumn'
import { featuresOfTitles, type LaidOutTitle } from '../../boxes/titles/topicTitle'
import type { SlideContent } from '../../content/slideContent'
import type { GroupBox } from '../../records/box'
import { summaryContentBoxId } from '../../records/boxIds'
import { findBoxById, requireBox } from '../../records/boxTree'
import { addMultistepBox, type SlideDraft } from '../../records/slideDraft'
import { bestCandidate } from '../../text/probing'
import { pathData } from '../../text/svgMarkup'
import type { SlideLayoutVariant } from '../layoutEntry'
import {
  addEntrance,
  BRACES_READY,
  BRACES_VISIBLE,
  draw,
  fadeInLate,
  hasOwnAlias,
  ONCE_SHOWN,
  showStrokes,
} from '../presenting/entrances'
import { scrollsDown } from '../presenting/scrolling'
import {
  layoutSummarisedTitles,
  makeSummaryBraceGroup,
  summaryBoxesOf,
  summaryTitle,
  summaryTitleSizes,
} from './summaryParts'

// A summary on a portrait slide.
//
//    first
//    last
//    ─────┬─────
//    SUMMARY

export const scrollableSummaryVariant: SlideLayoutVariant<'scrollable-summary'> = {
  id: 'scrollable-summary',
  layoutTemplateSlide: layoutScrollableSummaryTemplateSlide,
  generatePresentationalSlide: generateScrollableSummaryPresentationalSlide,
}

/** So many subtopics stay in view when the slide has scrolled to its title. */
const LAST_SUBTOPICS_SHOWN = 2

function layoutScrollableSummaryTemplateSlide(
  slide: SlideDraft,
  content: SlideContent,
  options: TemplateOptions,
): void {
  const context = beginLayout(slide, 'scrollable-summary', options)
  const { hSlidePadding: x, vSlidePadding, vPaddingSmall: gap, summaryScrollFaderHeight } = context.metrics
  // The group runs down to the slide's bottom edge, so the padding is taken off once, for the top.
  const visibleHeight = slide.height - vSlidePadding
  const lines = layoutScrollableSummaryBraces(context)
  const { groupBox: list, titles } = layoutScrollableSummarySubtopicList(context, content)
  const titleY = list.bounds.height + lines.bounds.height
  // A long list can leave little or even negative height here; the title then falls back to its
  // smallest size.
  const title = layoutScrollableSummaryTitle(context, content, visibleHeight - titleY)

  const stackHeight = titleY + title.groupBox.bounds.height
  const fits = stackHeight <= context.contentHeight
  // Scrolled content gets extra room at its end, so the title doesn't stop flush with the slide's
  // edge. A stack of 1400 with a padding of 50 becomes 1450.
  const contentHeight = fits ? stackHeight : stackHeight + vSlidePadding
  // Of six subtopics this is the fifth. With two or fewer, or when everything fits, it stays
  // undefined and so does the scroll offset.
  const firstShown = titles.length > LAST_SUBTOPICS_SHOWN && !fits ? titles.at(-LAST_SUBTOPICS_SHOWN) : undefined
  // The list sits at y 0 in the group, so a subtopic's y in the list serves as an offset in the
  // group too. The offset is capped at the end of the content: with a content height of 1450 and a
  // visible height of 950, a subtopic at 900 with a gap of 20 asks for 880 but gets 500.
  const group = makeGroupBox(context, {
    id: summaryContentBoxId(slide.topicId),
    bounds: {
      x: 0,
      y: fits ? (slide.height - stackHeight) / 2 : vSlidePadding,
      width: slide.width,
      height: visibleHeight,
    },
    children: [moveTo(title.groupBox, x, titleY), moveTo(list, x, 0), moveTo(lines, x, list.bounds.height)],
    contentHeight,
    overflow: 'scroll',
    // The gap above them is for the fader.
    scrollOffset: firstShown && Math.min(firstShown.groupBox.bounds.y - gap, contentHeight - visibleHeight),
    ...scrollFaderOf(context, summaryScrollFaderHeight),
  })
  finishLayout(context, {
    boxes: [group],
    features: featuresOfTitles([title, ...titles]),
    headerTopic: content.headerTopic,
  })
}

/** Never cut: what doesn't fit in the smallest size scrolls. */
function layoutScrollableSummaryTitle(
  context: LayoutContext,
  { topic }: SlideContent,
  maxHeight: number,
): LaidOutTitle {
  const maxWidth = context.contentWidth
  const title = summaryTitle(context, topic, { maxWidth, overflowWrap: 'break-word', textAlignment: 'leading' })
  const [max, min] = summaryTitleSizes(context)
  // The larger size is taken if its content fits in `maxHeight`, otherwise the smaller. When
  // neither fits, the smaller is used all the same and the surrounding group takes up the excess
  // by scrolling.
  return bestCandidate([max, min], title.at, trial => trial.groupBox.contentHeight <= maxHeight) ?? title.at(min)
}

function layoutScrollableSummarySubtopicList(context: LayoutContext, { summarySubtopics }: SlideContent): SubtopicList {
  const { slide, metrics, contentWidth: width } = context
  const titles = stackTitles(
    layoutSummarisedTitles(context, summarySubtopics, { maxWidth: width }),
    0,
    0,
    metrics.vPaddingSmall,
  )
  // The list gets the full height of its titles, however tall; the group around it holds the
  // scroll offset.
  const bounds = { width, height: columnHeight(titles, metrics.vPaddingSmall) }
  const groupBox = makeListGroup(context, slide.topicId, { bounds, children: groupBoxesOf(titles), overflow: 'scroll' })
  return { groupBox, titles }
}

/** A line across the slide, and a stem down from its middle. */
function layoutScrollableSummaryBraces(context: LayoutContext): GroupBox {
  const { metrics, contentWidth: width } = context
  const { vPaddingSmall: top, summarySlideLineHeight: stem, summarySlideLineStrokeWidth: stroke } = metrics
  // Three parts from top to bottom: the gap above the line, the stem, and a small gap before the
  // title.
  const height = top + stem + metrics.vPaddingXSmall
  // Each path is drawn in the coordinates of its own box. The line's box ends half a stroke below
  // the line's centre, so with `top` 10 and a stroke of 4 it is 12 high and holds the line from 8
  // to 12. The stem's box begins at `top`, so its path starts at 0.
  return makeSummaryBraceGroup(
    context,
    { width, height },
    {
      bounds: { x: 0, y: 0, width, height: top + stroke / 2 },
      shapePath: pathData`M${stroke} ${top}L${width - stroke} ${top}`,
    },
    {
      bounds: { x: 0, y: top, width, height: height - top },
      shapePath: pathData`M${width / 2} 0L${width / 2} ${stem}`,
    },
  )
}

function generateScrollableSummaryPresentationalSlide(
  slide: SlideDraft,
  content: SlideContent,
  disablesAnimations: boolean,
): void {
  // The template step must have run before, since it creates the group looked up here.
  const group = requireBox(findBoxById(slide.boxes, summaryContentBoxId(slide.topicId), 'group'))
  if (scrollsDown(group)) addMultistepBox(slide, group.id)
  addScrollableSummaryEnteringAnimations(slide, group)
  placeBackgroundShapes(slide, content, disablesAnimations)
}

const LIST_VISIBLE = 'subtopicListVisible'

/** A long list first scrolls to its end; then the line, the stem and the title follow one by one. */
function addScrollableSummaryEnteringAnimations(slide: SlideDraft, { id, scrollOffset }: GroupBox): void {
  if (!hasOwnAlias(slide, 'startOfSummary')) return
  const { title, top: line, bottom: stem } = summaryBoxesOf(slide)
  // Without an offset there is nothing to scroll. The strokes and the title test the same value,
  // so that they don't wait for a scroll that isn't there.
  const scroll = scrollOffset ? [{ id, from: { scrollOffset: 0 }, to: { scrollOffset } }] : []
  // Line and stem share one start and one group. The stem's delay of 0.75 equals the line's
  // duration, so it begins where the line ends and both are done after 1.
  const drawing = { start: { after: BRACES_VISIBLE }, group: BRACES_READY }
  addEntrance(slide, [
    { moves: scroll, group: LIST_VISIBLE, duration: 1, delay: 0.5 },
    showStrokes([line, stem], BRACES_VISIBLE, scrollOffset ? { after: LIST_VISIBLE } : ONCE_SHOWN),
    { moves: draw(line), ...drawing, duration: 0.75 },
    { moves: draw(stem), ...drawing, duration: 0.25, delay: 0.75 },
    { ...fadeInLate(title), start: scrollOffset ? { after: BRACES_READY } : ONCE_SHOWN },
  ])
}
