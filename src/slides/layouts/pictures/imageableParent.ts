/*
 * Shows a topic that is only a picture together with the list of its subtopics. The picture's
 * shape decides between two arrangements, which return the same kind of result, so the template
 * step finishes both alike. Beside the picture, the list is laid out first and the picture is
 * sized to it; below the picture, the picture comes first and the list gets the height that is
 * left. Both build the list with the same function, which cuts titles at a fixed font size and
 * leaves it to scrolling to show what does not fit.
 */
import { bottomOf } from '../../../basics/geometry/rect'
import { moveTo } from '../../boxes/boxMakers'
import { finishLayout } from '../../boxes/finishLayout'
import { centeredRow } from '../../boxes/flow'
import { beginLayout, fixedFontSize, type LayoutContext, type TemplateOptions } from '../../boxes/layoutContext'
import {
  columnHeight,
  groupBoxesOf,
  makeColumnGroup,
  type SubtopicList,
  spreadSpacing,
  stackTitles,
  widestOf,
} from '../../boxes/listColumn'
import { imageFeatureOf, type PicturedTopic } from '../../boxes/pictures'
import { cutTitle } from '../../boxes/titles/titleFitting'
import { featuresOfTitles, type LaidOutTitle, subtopicTitle } from '../../boxes/titles/topicTitle'
import type { SlideContent } from '../../content/slideContent'
import type { TopicAttributes } from '../../content/topicContentProvider'
import { titleBoxId } from '../../records/boxIds'
import type { SlideDraft } from '../../records/slideDraft'
import { isLandscape } from '../../records/slideGeometry'
import type { SlideLayoutVariant } from '../layoutEntry'
import { addSubtopicListFadeIn } from '../presenting/entrances'
import { listPresenter, updateSubtopicBackgroundShapes } from '../presenting/listPresentation'
import { centerTarget } from '../presenting/scrolling'
import {
  makeParentPicture,
  pictureSizeBeside,
  requirePicture,
  stackedPictureSize,
  standsBeside,
  textWidthBeside,
} from './pictureFrame'

// The list of a topic that is only a picture: beside the picture, or below it.

const generateImageableParentPresentationalSlide = listPresenter({
  subtopicBoxIds: [titleBoxId],
  scrolling: { offsetRule: centerTarget },
  updateBackgroundShapes: updateSubtopicBackgroundShapes,
  addAnimations: addSubtopicListFadeIn,
})

export const imageableParentVariant: SlideLayoutVariant<'imageable-parent-slide'> = {
  id: 'imageable-parent-slide',
  layoutTemplateSlide: layoutImageableParentTemplateSlide,
  generatePresentationalSlide: generateImageableParentPresentationalSlide,
}

function layoutImageableParentTemplateSlide(slide: SlideDraft, content: SlideContent, options: TemplateOptions): void {
  const topic = requirePicture(content.topic, 'parent')
  const context = beginLayout(slide, 'imageable-parent-slide', options)
  const arrange = standsBeside(context, topic.image) ? arrangeSideBySide : arrangeStacked
  const { boxes, titles } = arrange(context, topic, content.subtopics)
  finishLayout(context, { boxes, features: [imageFeatureOf(topic), ...featuresOfTitles(titles)] })
}

function arrangeSideBySide(context: LayoutContext, topic: PicturedTopic, subtopics: readonly TopicAttributes[]) {
  const { slide, metrics } = context
  // The list may take the full height of the slide, because its paddings are part of its content.
  // Its width depends on the picture alone, so it can be built before the picture has a size.
  const { groupBox: list, titles } = layoutImageableParentSpacedList(context, subtopics, {
    paddings: { top: metrics.vSlidePadding, bottom: metrics.vSlidePadding },
    maxWidth: textWidthBeside(context, topic.image),
    maxHeight: slide.height,
    maxLineCount: 3,
    minSpacing: metrics.vPaddingNormal,
  })
  // Needs the finished list, so it cannot move above it.
  const picture = makeParentPicture(context, topic, pictureSizeBeside(context, topic.image, list))
  return { boxes: centeredRow(picture, metrics.hSlidePadding, list, slide), titles }
}

function arrangeStacked(context: LayoutContext, topic: PicturedTopic, subtopics: readonly TopicAttributes[]) {
  const { slide, metrics, contentWidth } = context
  const { hSlidePadding, vSlidePadding } = metrics
  const size = stackedPictureSize(context, topic.image, 0.25)
  const picture = moveTo(makeParentPicture(context, topic, size), hSlidePadding, vSlidePadding)
  // The list begins below the picture and reaches to the slide's lower edge. On a slide 1080 high
  // with listTop at 400, its maxHeight is 680, and vSlidePadding is kept free inside the content.
  const listTop = bottomOf(picture.bounds) + metrics.vPaddingXSmall
  const { groupBox: list, titles } = layoutImageableParentSubtopicList(context, subtopics, {
    paddings: { top: isLandscape(slide) ? metrics.vPaddingMedium : metrics.vPaddingXLarge, bottom: vSlidePadding },
    maxWidth: contentWidth,
    maxHeight: slide.height - listTop,
    maxLineCount: 2,
    minSpacing: metrics.vPaddingSmall,
  })
  return { boxes: [picture, moveTo(list, hSlidePadding, listTop)], titles }
}

/**
 * The paddings lie within maxHeight. Titles are cut after maxLineCount lines, and minSpacing is
 * the distance between them unless they are spread.
 */
interface ListOptions {
  readonly paddings: { readonly top: number; readonly bottom: number }
  readonly maxWidth: number
  readonly maxHeight: number
  readonly maxLineCount: number
  readonly minSpacing: number
}

/** More than four subtopics are spread over the height. */
function layoutImageableParentSpacedList(
  context: LayoutContext,
  subtopics: readonly TopicAttributes[],
  options: ListOptions,
) {
  const { minSpacing, maxHeight, paddings } = options
  // Five titles have four gaps to share the free height. When there is little of it, minSpacing
  // wins: if spreading would give 20 and the minimum is 30, the titles stand 30 apart and the list
  // may become higher than maxHeight. Up to four titles keep the minimum and stay close together.
  return layoutImageableParentSubtopicList(context, subtopics, options, titles =>
    titles.length > 4
      ? Math.max(minSpacing, spreadSpacing(titles, titles.length - 1, maxHeight, paddings))
      : minSpacing,
  )
}

/**
 * The default of spacingOf reads minSpacing, which works because the options before it are
 * destructured first. The order of these parameters matters.
 */
function layoutImageableParentSubtopicList(
  context: LayoutContext,
  subtopics: readonly TopicAttributes[],
  { paddings, maxWidth, maxHeight, maxLineCount, minSpacing }: ListOptions,
  spacingOf: (titles: readonly LaidOutTitle[]) => number = () => minSpacing,
): SubtopicList {
  // Cutting comes before spacing, since the spacing may depend on how high the cut titles are.
  const cut = subtopics.map(subtopic =>
    cutTitle(subtopicTitle(context, subtopic, { maxWidth }), fixedFontSize(context, 6), { whole: maxLineCount }),
  )
  const spacing = spacingOf(cut)
  const titles = stackTitles(cut, 0, paddings.top, spacing)
  // The group is as narrow as its widest title, so that a row centers what is seen and not an
  // empty text area. The content height has to use the same spacing and paddings as the stacking
  // above, or the end of the scrolling would not match the last title.
  const groupBox = makeColumnGroup(context, groupBoxesOf(titles), {
    width: Math.min(widestOf(titles), maxWidth),
    contentHeight: columnHeight(titles, spacing, paddings),
    maxHeight,
    scrollFaderSize: context.metrics.braceListSlideScrollFaderHeight,
  })
  return { groupBox, titles }
}
