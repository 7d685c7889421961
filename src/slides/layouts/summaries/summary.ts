/*
 * Picks the summary variant for a slide's orientation and lays out the landscape one as a row of
 * subtopics, brace and title. The widths of title and brace are fixed first and the list gets what
 * remains; the measured list then decides where the brace's arms end and where the row stands. A
 * single subtopic gets a flat line instead of a brace. The presentational step finds the finished
 * boxes by id and lets the strokes and then the title enter.
 */
import type { Insets } from '../../../basics/geometry/insets'
import type { Size } from '../../../basics/geometry/size'
import { placeBackgroundShapes } from '../../boxes/backgroundShapes'
import { centerVertically, makeTextBox, measuredTextBox } from '../../boxes/boxMakers'
import { finishLayout } from '../../boxes/finishLayout'
import { flowBoxes } from '../../boxes/flow'
import { beginLayout, type LayoutContext, type TemplateOptions } from '../../boxes/layoutContext'
import { groupBoxesOf, makeListGroup, type SubtopicList, sumOfHeights } from '../../boxes/listColumn'
import { fitParentTitle } from '../../boxes/titles/titleFitting'
import { featuresOfTitles, type LaidOutTitle } from '../../boxes/titles/topicTitle'
import type { SlideContent } from '../../content/slideContent'
import type { Box, GroupBox, TextBox } from '../../records/box'
import { summarySubtopicEllipsisBoxId } from '../../records/boxIds'
import type { SlideDraft } from '../../records/slideDraft'
import { isPortrait } from '../../records/slideGeometry'
import { pathData } from '../../text/svgMarkup'
import type { SlideLayoutEntry, SlideLayoutVariant } from '../layoutEntry'
import { addEntrance, fadeInLate, hasOwnAlias, showAndDrawBraces } from '../presenting/entrances'
import {
  layoutSummarisedTitles,
  makeSummaryBraceGroup,
  summaryBoxesOf,
  summaryTitle,
  summaryTitleSizes,
} from './summaryParts'

//    first ─┐
//      ...  ├─  SUMMARY
//     last ─┘

export const summaryLayout: SlideLayoutEntry<'summary'> = {
  id: 'summary',
  isEligibleFor: type => type === 'summary',
  computeLayoutVariant: slide => (isPortrait(slide) ? 'scrollable-summary' : 'summary'),
}

export const summaryVariant: SlideLayoutVariant<'summary'> = {
  id: 'summary',
  layoutTemplateSlide: layoutSummaryTemplateSlide,
  generatePresentationalSlide: generateSummaryPresentationalSlide,
}

function layoutSummaryTemplateSlide(slide: SlideDraft, content: SlideContent, options: TemplateOptions): void {
  const context = beginLayout(slide, 'summary', options)
  const { metrics, contentWidth, contentHeight } = context
  // An empty list also gets the flat line.
  const form = content.summarySubtopics.length > 1 ? 'brace' : 'flatLine'
  const titleWidth = 0.3 * contentWidth
  const drawingWidth = ((form === 'brace' ? 1 : 2) * slide.width) / 15
  const [left, right] = [metrics.hPaddingNormal, form === 'brace' ? metrics.hPaddingXSmall : metrics.hPaddingNormal]
  const braceWidth = left + drawingWidth + right

  const title = layoutSummaryTitle(context, content, titleWidth)
  const { groupBox: list, titles } = layoutSummarySubtopicList(context, content, contentWidth - titleWidth - braceWidth)
  // The ends of the brace are level with the middles of the first and the last subtopic.
  const insetAt = (end: LaidOutTitle | undefined) =>
    (contentHeight - list.bounds.height + (end?.groupBox.bounds.height ?? 0)) / 2
  // The list is centred in the content height, so its top lies at half the difference, and half a
  // title further down is that title's middle. With a content height of 800, a list of 500 and a
  // first title of 60, the inset is (800 - 500 + 60) / 2 = 180. Without subtopics the title's
  // height counts as 0.
  const insets = { left, right, top: insetAt(titles[0]), bottom: insetAt(titles.at(-1)) }
  const braces = layoutSummaryBraces(context, form, { width: braceWidth, height: contentHeight }, insets)

  // The brace stands in the middle of the slide, unless a wide list pushes it to the right.
  const braceX = Math.max(
    (slide.width + list.bounds.width - braceWidth - titleWidth) / 2,
    (slide.width - drawingWidth) / 2 - left,
  )
  // `braceX` is the left edge of the brace's group, where the list ends. On a slide of 1500, take
  // a list of 600, a brace group of 160 with 40 to the left of its drawing of 100, and a title
  // column of 420. Centring the whole row gives 760, centring the drawing gives 660, and the
  // larger wins, which leaves 160 free on both sides. A list of 200 would give 560 against 660, so
  // there the drawing stays in the middle.
  finishLayout(context, {
    boxes: [
      centerVertically(title.groupBox, braceX + braceWidth + (titleWidth - title.groupBox.bounds.width) / 2, slide),
      centerVertically(list, braceX - list.bounds.width, slide),
      centerVertically(braces, braceX, slide),
    ],
    features: featuresOfTitles([title, ...titles]),
    headerTopic: content.headerTopic,
  })
}

function layoutSummaryTitle(context: LayoutContext, { topic }: SlideContent, maxWidth: number): LaidOutTitle {
  const limits = { sizes: summaryTitleSizes(context), preferredLineCount: 2, maxLineCount: 5, slideName: 'summary' }
  return fitParentTitle(summaryTitle(context, topic, { maxWidth }), limits)
}

/** Of more than two subtopics only the first and the last show. */
function layoutSummarySubtopicList(
  context: LayoutContext,
  { summarySubtopics }: SlideContent,
  maxWidth: number,
): SubtopicList {
  const { slide, metrics, contentHeight } = context
  // A single subtopic is both first and last, and passes the filter once.
  const shown = summarySubtopics.filter((_, index) => index === 0 || index === summarySubtopics.length - 1)
  const titles = layoutSummarisedTitles(context, shown, { maxWidth, textAlignment: 'trailing' })
  const isAbridged = shown.length < summarySubtopics.length
  const entries: Box[] = groupBoxesOf(titles)
  // An abridged list holds exactly two titles, so index 1 is between them. The dots go into
  // `entries` but not into `titles`, which keeps them out of the slide's features and out of the
  // brace's insets.
  if (isAbridged) entries.splice(1, 0, makeSummaryEllipsisBox(context, maxWidth))
  // Two subtopics are spread so that the space above, between and below them is equal: with a
  // height of 800 and two titles of 70, each space is (800 - 140) / 3 = 220. An abridged list is
  // packed with a fixed gap instead.
  const spacing = isAbridged ? metrics.vPaddingMedium : (contentHeight - sumOfHeights(titles)) / 3
  const flow = flowBoxes(entries, { direction: 'column', spacings: [spacing, spacing], alignItems: 'end' })
  // The bounds are capped at the content area while `contentHeight` keeps the real height.
  // Centring and the brace's insets go by the capped height.
  const groupBox = makeListGroup(context, slide.topicId, {
    bounds: { width: Math.min(maxWidth, flow.width), height: Math.min(contentHeight, flow.height) },
    children: flow.boxes,
    contentHeight: flow.height,
    overflow: 'visible',
  })
  return { groupBox, titles }
}

function makeSummaryEllipsisBox(context: LayoutContext, maxWidth: number): TextBox {
  const id = summarySubtopicEllipsisBoxId(context.slide.topicId)
  const fontSize = context.metrics.summarySlideSubtopicFontSize
  return measuredTextBox(context, makeTextBox(context, { id, roles: ['subtopic'], text: '...', fontSize }), maxWidth)
}

/** Both strokes run from the subtopics towards the title. */
function layoutSummaryBraces(context: LayoutContext, form: 'brace' | 'flatLine', size: Size, insets: Insets): GroupBox {
  const { width, height } = size
  const [start, end, middle] = [insets.left, width - insets.right, height / 2]
  if (form === 'flatLine') {
    // The lowercase `l` is relative, so it takes the length of the line and not its end point. The
    // line is passed as the top stroke, and the group then has no bottom one.
    const line = { bounds: { x: 0, y: 0, ...size }, shapePath: pathData`M${start} ${middle}l${end - start} 0` }
    return makeSummaryBraceGroup(context, size, line)
  }
  const spine = (start + end) / 2
  // The lower box starts at the middle, so its levels count from there. With a height of 800 and a
  // bottom inset of 180 this is 400 - 180 = 220, which is 620 on the whole drawing, or 180 above
  // its end.
  const lastLevel = middle - insets.bottom
  // The upper stroke goes on from the spine to the title, while the lower one ends at the spine,
  // where they meet. The upper box is half a stroke taller than the middle, to hold the full
  // thickness of the part that leads to the title.
  return makeSummaryBraceGroup(
    context,
    size,
    {
      bounds: { x: 0, y: 0, width, height: middle + context.metrics.summarySlideLineStrokeWidth / 2 },
      shapePath: pathData`M${start} ${insets.top}L${spine} ${insets.top}L${spine} ${middle}L${end} ${middle}`,
    },
    {
      bounds: { x: 0, y: middle, width, height: middle },
      shapePath: pathData`M${start} ${lastLevel}L${spine} ${lastLevel}L${spine} 0`,
    },
  )
}

function generateSummaryPresentationalSlide(
  slide: SlideDraft,
  content: SlideContent,
  disablesAnimations: boolean,
): void {
  addSummaryEnteringAnimations(slide)
  placeBackgroundShapes(slide, content, disablesAnimations)
}

/** Only on the way in; the same slide on the way out shows everything at once. */
function addSummaryEnteringAnimations(slide: SlideDraft): void {
  if (!hasOwnAlias(slide, 'startOfSummary')) return
  // `bottom` is missing when the slide has a flat line.
  const { title, top, bottom } = summaryBoxesOf(slide)
  addEntrance(slide, [...showAndDrawBraces(top, bottom), fadeInLate(title)])
}
