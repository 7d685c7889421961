/*
 * Arranges a list slide as a parent title on the left, a curly brace, and a scrollable column of
 * subtopics on the right. The template stage fits the parent and the subtopics first, sizes the
 * brace by the finished column, and then places the whole row. The presenting stage doesn't
 * measure again: it finds the boxes by their ids, recolours the strokes and adds the entrances.
 * Both stages therefore depend on the same id functions, and on the indicator boxes lying where
 * the template put them.
 */
import { bottomOf, centerOf } from '../../../basics/geometry/rect'
import { clamp, DEFAULT_TOLERANCE } from '../../../basics/numbers'
import { centerVertically, moveTo } from '../../boxes/boxMakers'
import { finishLayout } from '../../boxes/finishLayout'
import { beginLayout, type LayoutContext, type TemplateOptions } from '../../boxes/layoutContext'
import {
  columnHeight,
  groupBoxesOf,
  makeColumnGroup,
  type SubtopicList,
  spreadSpacing,
  stackTitles,
  widestOf,
} from '../../boxes/listColumn'
import { fitListTitles, fitParentTitle } from '../../boxes/titles/titleFitting'
import { featuresOfTitles, type LaidOutTitle, parentTitle, subtopicTitle } from '../../boxes/titles/topicTitle'
import type { SlideContent } from '../../content/slideContent'
import type { ShapeBox } from '../../records/box'
import {
  bottomCurlyBraceBoxId,
  indicatorBoxId,
  primaryIndicatorBoxId,
  titleBoxId,
  topCurlyBraceBoxId,
} from '../../records/boxIds'
import { findBoxById } from '../../records/boxTree'
import type { SlideDraft } from '../../records/slideDraft'
import { isPortrait, resolveViewportLength, vmin } from '../../records/slideGeometry'
import { lineHeightFactorFor } from '../../text/textFitting'
import type { SlideLayoutEntry, SlideLayoutVariant } from '../layoutEntry'
import {
  addEntrance,
  addSubtopicListFadeIn,
  BRACES_READY,
  drawAndFadeIn,
  drillInCondition,
  fadeIn,
  forwardWithinTopic,
  isListSlideNumber,
  ONCE_SHOWN,
  showAndDrawBraces,
} from '../presenting/entrances'
import {
  type ListProgress,
  listPresenter,
  revealedSubtopicOf,
  updateListBackgroundShapes,
} from '../presenting/listPresentation'
import { centerTarget } from '../presenting/scrolling'
import { makeBraceParentUnderline, makeBraceShapeGroup, makeSubtopicIndicator } from './braceShapes'
import { specialListVariant } from './listVariantRule'

//              ╭  first
//    PARENT   ─┤  second
//              ╰  third

export const braceListLayout: SlideLayoutEntry<'brace-list'> = {
  id: 'brace-list',
  isEligibleFor: type => type === 'list',
  // The special variants come first, whatever the slide's shape. After them a portrait slide gets
  // the tree chart, so choosing this layout doesn't guarantee a brace.
  computeLayoutVariant: (slide, content) =>
    specialListVariant(content) ?? (isPortrait(slide) ? 'tree-chart' : 'brace-list'),
}

/**
 * Runs while the module loads. The two callbacks further down can be named here because function
 * declarations are hoisted; as constants they would throw at this point.
 */
const generateBraceListPresentationalSlide = listPresenter({
  subtopicBoxIds: [titleBoxId, indicatorBoxId],
  scrolling: { offsetRule: centerTarget },
  updateBackgroundShapes: updateBraceListBackgroundShapes,
  addAnimations: addBraceListDrillInAnimations,
})

export const braceListVariant: SlideLayoutVariant<'brace-list'> = {
  id: 'brace-list',
  layoutTemplateSlide: layoutBraceListTemplateSlide,
  generatePresentationalSlide: generateBraceListPresentationalSlide,
}

function layoutBraceListTemplateSlide(slide: SlideDraft, content: SlideContent, options: TemplateOptions): void {
  const context = beginLayout(slide, 'brace-list', options)
  const { metrics, contentWidth } = context
  const { hSlidePadding, braceListSlideBraceShapeGroupMaxWidth: braceWidth } = metrics
  const parentZone = contentWidth * metrics.braceListSlideParentTopicZoneWidthRatio
  // What the row needs ahead of the column. The column may use the rest of the content width, and
  // the offset below counts from the same sum.
  const beforeList = parentZone + metrics.braceListSlideParentTopicRightPadding + braceWidth

  const parent = fitBraceListParentTitle(context, content, parentZone)
  const { groupBox: list, titles } = layoutBraceListSubtopicList(context, content, contentWidth - beforeList)
  const [first] = titles
  // Comes after the list, whose height it follows. Without the list's paddings the brace begins
  // level with the first title, and half a line of padding brings its upper end to the middle of
  // that title's first line.
  const brace = makeBraceShapeGroup(context, {
    width: braceWidth,
    height: list.bounds.height - 2 * metrics.vSlidePadding,
    leftPadding: metrics.hPaddingSmall,
    verticalPadding: (first?.textMeasurement.lineHeight ?? 0) / 2,
    lineWidth: metrics.braceListSlideBraceShapeLineWidth,
  })

  // A narrow list starts at the middle of the slide; a wide one is centred together with what stands before it.
  const rowOffset = Math.min((contentWidth - beforeList - list.bounds.width) / 2, contentWidth / 2 - beforeList)
  // With a content width of 1000 and 400 before the list, a list 300 wide gives min(150, 100) =
  // 100 and starts at 500, the middle. One 500 wide gives min(50, 100) = 50, which centres the
  // row. The two rules meet when the list is as wide as what stands before it. Without a brace the
  // row stays at the slide padding.
  const left = hSlidePadding + (brace ? rowOffset : 0)
  // Placed before the underline is made, which takes its width and position from this box. A title
  // narrower than its zone is centred in it.
  const parentBox = centerVertically(parent.groupBox, left + (parentZone - parent.groupBox.bounds.width) / 2, slide)
  const underlineSize = { width: parentBox.bounds.width, height: resolveViewportLength(vmin(2), slide) }
  // A page is the brace's height less the first title's, so about one title stays in view from
  // page to page: 800 and 80 give steps of 720. Without a brace nothing is spread into the list,
  // and it keeps the page length it has.
  const paging = brace && { scrollPageLength: brace.bounds.height - (first?.groupBox.bounds.height ?? 0) }
  finishLayout(context, {
    boxes: [
      parentBox,
      centerVertically({ ...list, ...paging }, left + beforeList, slide),
      brace && centerVertically(brace, left + beforeList - braceWidth, slide),
      slide.braceParentTopicIndicatorShapeStyle === 'underline'
        ? moveTo(
            makeBraceParentUnderline(context, underlineSize),
            parentBox.bounds.x,
            bottomOf(parentBox.bounds) + metrics.vPaddingXXSmall,
          )
        : null,
    ],
    features: featuresOfTitles([parent, ...titles]),
    headerTopic: content.headerTopic,
  })
}

function fitBraceListParentTitle(context: LayoutContext, { topic }: SlideContent, maxWidth: number): LaidOutTitle {
  const { metrics } = context
  return fitParentTitle(parentTitle(context, topic, { maxWidth, disallowShortTrailingLine: true }), {
    sizes: [metrics.braceListSlideParentTopicMaxFontSize, metrics.braceListSlideParentTopicMinFontSize],
    preferredLineCount: metrics.braceListSlideParentTopicPreferredLineCount,
    maxLineCount: metrics.braceListSlideParentTopicMaxLineCount,
    slideName: 'brace list',
  })
}

function layoutBraceListSubtopicList(
  context: LayoutContext,
  { subtopics }: SlideContent,
  maxWidth: number,
): SubtopicList {
  const { slide, metrics } = context
  const left = metrics.braceListSlideSubtopicListLeftPadding
  const sidePaddings = left + metrics.braceListSlideSubtopicListRightPadding
  const paddings = { top: metrics.vSlidePadding, bottom: metrics.vSlidePadding }
  // Serves as the spacing while the titles are fitted, since the final one depends on their
  // heights, and later as the height of the underline indicators.
  const minSpacing = minSpacingOf(context)
  const fitted = fitListTitles(
    subtopics,
    subtopic => subtopicTitle(context, subtopic, { maxWidth: maxWidth - sidePaddings }),
    {
      sizes: [metrics.braceListSlideSubtopicMaxFontSize, metrics.braceListSlideSubtopicMinFontSize],
      lines: { whole: 3, cut: 2 },
      preferredLineCount: 2,
      maxHeight: slide.height,
      contentHeightOf: titles => columnHeight(titles, minSpacing, paddings),
    },
  )

  // Two subtopics share the free room with what is above and below them; more fill the height.
  const gapCount = fitted.length > 2 ? fitted.length - 1 : 3
  // With two titles and 600 of free room, a third, 200, goes between them. The column ends up 400
  // shorter than the slide, and centring it leaves 200 more above and below. Five titles have four
  // gaps and share the room among those. The minimum wins when the titles leave too little room,
  // and the column then scrolls.
  const spacing = Math.max(minSpacing, spreadSpacing(fitted, gapCount, slide.height, paddings))
  const titles = stackTitles(fitted, left, paddings.top, spacing)
  const isUnderlined = slide.braceSubtopicIndicatorShapeStyle === 'underline'
  // Underlines run across the full width, so the lower limit is raised to the upper one and the
  // clamp below can give nothing else. Otherwise the column is as wide as its widest title with
  // paddings, within the two limits.
  const minWidth = isUnderlined ? maxWidth : metrics.braceListSlideSubtopicMinWidth
  const groupBox = makeColumnGroup(
    context,
    [...groupBoxesOf(titles), ...indicatorsOf(context, titles, maxWidth, minSpacing)],
    {
      width: clamp(widestOf(titles) + sidePaddings, minWidth, maxWidth),
      contentHeight: columnHeight(titles, spacing, paddings),
      maxHeight: slide.height,
      scrollFaderSize: metrics.braceListSlideScrollFaderHeight,
    },
  )
  return { groupBox, titles }
}

/** The spacing at which the theme's preferred number of one-line subtopics, in the largest size, fills the height. */
function minSpacingOf({ slide, metrics, contentHeight }: LayoutContext): number {
  const count =
    slide.topicLevel === 'centralTopic'
      ? metrics.braceListSlideCentralTopicPreferredSingleLineSubtopicsCount
      : metrics.braceListSlidePreferredSingleLineSubtopicsCount
  const fontSize = metrics.braceListSlideSubtopicMaxFontSize
  // With a height of 900, five subtopics, size 60 and a line factor of 1.2, the lines take 360 and
  // leave 540 for four gaps, so 135 each. The tolerance is taken off first, so that rounding
  // doesn't make exactly that many lines count as too high. The count has to be above one, as it
  // is divided by the number of gaps.
  return (contentHeight - count * fontSize * lineHeightFactorFor(fontSize) - DEFAULT_TOLERANCE) / (count - 1)
}

function indicatorsOf(context: LayoutContext, titles: readonly LaidOutTitle[], width: number, gap: number): ShapeBox[] {
  const room = context.metrics.braceListSlideSubtopicListLeftPadding
  switch (context.slide.braceSubtopicIndicatorShapeStyle) {
    // With a left padding of 80 the line runs from 10 to 40, which leaves 40 free before the
    // titles. It takes over the title's top and height, so its stroke crosses at the title's
    // middle.
    case 'leading-line':
      return titles.map(({ topic, groupBox }) =>
        makeSubtopicIndicator(context, topic.id, { ...groupBox.bounds, x: 0.125 * room, width: 0.375 * room }),
      )
    case 'underline':
      // The last title has no neighbour below to be parted from. The gap is the minimum spacing,
      // not the final one, so in a spread-out column the line stays close to the title above it.
      return titles
        .slice(0, -1)
        .map(({ topic, groupBox: { bounds } }) =>
          makeSubtopicIndicator(context, topic.id, { x: bounds.x, y: bottomOf(bounds), width, height: gap }),
        )
    default:
      return []
  }
}

function updateBraceListBackgroundShapes(slide: SlideDraft, content: SlideContent, { visible }: ListProgress): void {
  updateListBackgroundShapes(slide, content, visible, {
    strokesOfTitle: [topCurlyBraceBoxId(slide.topicId), bottomCurlyBraceBoxId(slide.topicId)],
    strokeOfSubtopic: indicatorBoxId,
  })
}

function addBraceListDrillInAnimations(slide: SlideDraft, content: SlideContent, progress: ListProgress): void {
  // The parent's underline and the brace are drawn on the first list slide alone; later ones find
  // them already there.
  const isFirst = isListSlideNumber(slide, 0)
  if (isFirst) {
    const find = (idOf: typeof titleBoxId) => findBoxById(slide.boxes, idOf(slide.topicId))
    addSubtopicListFadeIn(slide)
    addEntrance(slide, [
      ...showAndDrawBraces(find(primaryIndicatorBoxId)),
      ...showAndDrawBraces(find(topCurlyBraceBoxId), find(bottomCurlyBraceBoxId)),
    ])
  }
  const revealed = revealedSubtopicOf(slide, progress)
  const indicator = revealed?.find(indicatorBoxId)
  const when = drillInCondition(slide, content, forwardWithinTopic(slide))
  // Styles without indicators stop here, so their titles get no entrance of their own from this
  // function.
  if (!revealed || !indicator || !when) return

  // An underline follows its title; a leading line comes before it.
  const isUnderlined = centerOf(revealed.title.bounds).y < indicator.bounds.y
  // On the first slide the subtopic has to wait for the brace that leads to it.
  const start = isFirst ? { after: BRACES_READY } : ONCE_SHOWN
  // Delay and duration are both 1, so the second move begins as the first ends. The title and its
  // shape share this timing, but the shape has a further condition of its own.
  const withTitle = { start, duration: 1, delay: isUnderlined ? 0 : 1 }
  addEntrance(
    slide,
    [
      { moves: drawAndFadeIn(indicator), start, duration: 1, delay: isUnderlined ? 1 : 0 },
      { moves: fadeIn(revealed.title), ...withTitle },
      { moves: fadeIn(revealed.shape), ...withTitle, when: forwardWithinTopic(slide) },
    ],
    when,
  )
}
