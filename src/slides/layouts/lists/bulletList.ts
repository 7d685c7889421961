/*
 * Arranges a list slide as a heading at the top with a scrollable column of bulleted subtopics
 * below it. The heading is fitted first, because its height decides how much is left for the list.
 * The subtopics are then fitted together with the width of their dots, stacked, and given a dot
 * each. When the slide is presented, the boxes are found by id, the dots are recoloured and the
 * list fades in as a whole.
 */
import type { Point } from '../../../basics/geometry/point'
import type { Rect } from '../../../basics/geometry/rect'
import { makeShapeBox, moveTo } from '../../boxes/boxMakers'
import { circlePath, scribblePath, sparklePath } from '../../boxes/dots'
import { finishLayout } from '../../boxes/finishLayout'
import { beginLayout, type LayoutContext, type TemplateOptions } from '../../boxes/layoutContext'
import { columnHeight, groupBoxesOf, makeColumnGroup, type SubtopicList, stackTitles } from '../../boxes/listColumn'
import { fitListTitles, fitSingleLineHeading } from '../../boxes/titles/titleFitting'
import {
  featuresOfTitles,
  type LaidOutTitle,
  parentTitle,
  pendingRolesAt,
  subtopicTitle,
} from '../../boxes/titles/topicTitle'
import type { SlideContent } from '../../content/slideContent'
import type { ShapeBox } from '../../records/box'
import { bulletDotBoxId, titleBoxId } from '../../records/boxIds'
import type { SlideDraft } from '../../records/slideDraft'
import type { SlideLayoutEntry, SlideLayoutVariant } from '../layoutEntry'
import { addSubtopicListFadeIn } from '../presenting/entrances'
import { type ListProgress, listPresenter, updateListBackgroundShapes } from '../presenting/listPresentation'
import { centerTarget } from '../presenting/scrolling'
import { specialListVariant } from './listVariantRule'

//    PARENT
//    •  first
//    •  second

export const bulletListLayout: SlideLayoutEntry<'bullet-list'> = {
  id: 'bullet-list',
  isEligibleFor: type => type === 'list',
  // The slide's format plays no part here: unless the content calls for a special variant,
  // portrait slides get bullets as well.
  computeLayoutVariant: (_slide, content) => specialListVariant(content) ?? 'bullet-list',
}

/**
 * Evaluated while the module loads, so the callback declared further down has to remain a hoisted
 * function.
 */
const generateBulletListPresentationalSlide = listPresenter({
  subtopicBoxIds: [titleBoxId, bulletDotBoxId],
  scrolling: { offsetRule: centerTarget },
  updateBackgroundShapes: updateBulletListBackgroundShapes,
  addAnimations: addSubtopicListFadeIn,
})

export const bulletListVariant: SlideLayoutVariant<'bullet-list'> = {
  id: 'bullet-list',
  layoutTemplateSlide: layoutBulletListTemplateSlide,
  generatePresentationalSlide: generateBulletListPresentationalSlide,
}

function layoutBulletListTemplateSlide(slide: SlideDraft, content: SlideContent, options: TemplateOptions): void {
  const context = beginLayout(slide, 'bullet-list', options)
  const { metrics } = context
  const { hSlidePadding, vSlidePadding, bulletListSlideContentLeftPadding: left } = metrics
  const parent = fitBulletListParentTitle(context, content)
  const gap =
    slide.topicLevel === 'centralTopic'
      ? metrics.bulletListSlideCentralTopicParentTopicBottomMargin
      : metrics.bulletListSlideParentTopicBottomMargin
  // On a slide 1080 high with a padding of 60, a heading of 90 and a gap of 30, the list starts at
  // 180 and may be 900 high. It reaches the lower edge of the slide; the space below the last
  // subtopic belongs to its scrolled content.
  const listTop = vSlidePadding + parent.groupBox.bounds.height + gap
  const list = layoutBulletListSubtopicList(context, content, slide.height - listTop)
  // The list is moved by the left padding alone, as its dots already stand at the slide padding
  // within it. They end up in line with the heading's left edge.
  finishLayout(context, {
    boxes: [moveTo(parent.groupBox, hSlidePadding + left, vSlidePadding), moveTo(list.groupBox, left, listTop)],
    features: featuresOfTitles([parent, ...list.titles]),
    headerTopic: content.headerTopic,
  })
}

function fitBulletListParentTitle(context: LayoutContext, { topic }: SlideContent): LaidOutTitle {
  const { metrics, contentWidth } = context
  // The heading may use the whole content width, and a word too long for it may be broken
  // anywhere.
  return fitSingleLineHeading(parentTitle(context, topic, { maxWidth: contentWidth, overflowWrap: 'break-word' }), [
    metrics.bulletListSlideParentTopicMaxFontSize,
    metrics.bulletListSlideParentTopicMinFontSize,
  ])
}

function layoutBulletListSubtopicList(
  context: LayoutContext,
  { subtopics }: SlideContent,
  maxHeight: number,
): SubtopicList {
  const { slide, metrics, contentWidth } = context
  const { hSlidePadding, bulletListSlideBulletDotRightMargin: dotMargin } = metrics
  // Both paddings are part of the content height, so they scroll along with the subtopics.
  const paddings = { top: metrics.vPaddingNormal, bottom: metrics.vSlidePadding }
  const spacing =
    slide.topicLevel === 'centralTopic'
      ? metrics.bulletListSlideCentralTopicSubtopicSpacing
      : metrics.bulletListSlideSubtopicSpacing
  // The dot grows with the text, so each size that is tried leaves the titles a different width.
  // With a ratio of 0.5, a margin of 20 and a content width of 1000, size 40 leaves 960 and size
  // 20 leaves 970.
  const dotWidthAt = (fontSize: number) => fontSize * metrics.bulletListSlideBulletDotSizeRatio
  // Used for fitting and again for the finished column, so that both reckon with the same spacing
  // and paddings.
  const contentHeightOf = (titles: readonly LaidOutTitle[]) => columnHeight(titles, spacing, paddings)
  const fitted = fitListTitles(
    subtopics,
    (subtopic, fontSize, index) =>
      subtopicTitle(context, subtopic, {
        maxWidth: contentWidth - dotWidthAt(fontSize) - dotMargin,
        groupRoles: pendingRolesAt(context, index),
      }),
    {
      sizes: [metrics.bulletListSlideSubtopicMaxFontSize, metrics.bulletListSlideSubtopicMinFontSize],
      lines: { whole: 3, cut: 2 },
      preferredLineCount: 2,
      maxHeight,
      contentHeightOf,
    },
  )

  // The first title's size stands for the whole list, which keeps dots and texts in straight
  // columns. An empty list gives 0, and no dot is made.
  const dotWidth = dotWidthAt(fitted[0]?.textMeasurement.fontSize ?? 0)
  const titles = stackTitles(fitted, hSlidePadding + dotWidth + dotMargin, paddings.top, spacing)
  const dots = titles.map(({ topic, groupBox, textMeasurement }, index) => {
    // As high as one line and level with the title's top, so the dot of a title with several lines
    // stands beside the first of them.
    const bounds = { x: hSlidePadding, y: groupBox.bounds.y, width: dotWidth, height: textMeasurement.lineHeight }
    return makeBulletDot(context, topic.id, bounds, index)
  })
  // As wide as the slide, because the positions of dots and titles already include the slide
  // padding.
  const list = makeColumnGroup(context, [...groupBoxesOf(titles), ...dots], {
    width: slide.width,
    contentHeight: contentHeightOf(titles),
    maxHeight,
    scrollFaderSize: metrics.scrollFaderHeight,
  })
  // A page is a little less than the visible height, so some of the old page stays in view: a list
  // 900 high moves by 765 and keeps 135.
  return { groupBox: { ...list, scrollPageLength: 0.85 * list.bounds.height }, titles }
}

/**
 * The check with `satisfies` keeps the exact keys, so the lookup by style below is still typed by
 * the styles listed here.
 */
const BULLET_DOT_SHAPES = {
  default: circlePath,
  'midnight-rose': sparklePath,
  'hand-drawn': scribblePath,
} satisfies Record<string, (center: Point, radius: number, index: number) => string>

/** In the middle of its bounds, which are as high as a line of text. */
function makeBulletDot(context: LayoutContext, subtopicId: string, bounds: Rect, index: number): ShapeBox {
  const { width, height } = bounds
  // The smaller side sets the limit, and the line width is taken off so that the stroke stays
  // inside. With bounds of 30 by 48 and a line of 2 the radius is 14, and half the line brings it
  // to 15, the edge.
  const radius = (Math.min(width, height) - context.metrics.bulletListSlideBulletDotStrokeLineWidth) / 2
  const pathOf = BULLET_DOT_SHAPES[context.slide.bulletDotShapeStyle ?? 'default']
  // The dot gets the same pending roles as the title at its index, so that the two can be treated
  // alike while the subtopic is still to come.
  return makeShapeBox(context, {
    id: bulletDotBoxId(subtopicId),
    roles: ['bulletDot', ...pendingRolesAt(context, index)],
    bounds,
    shapePath: pathOf({ x: width / 2, y: height / 2 }, radius, index),
  })
}

function updateBulletListBackgroundShapes(slide: SlideDraft, content: SlideContent, { current }: ListProgress): void {
  // Goes by the current subtopics, where the brace list goes by the visible ones, and colours the
  // dots by their fill instead of a stroke.
  updateListBackgroundShapes(slide, content, current, { fillOfSubtopic: bulletDotBoxId })
}
