/*
 * Shows a topic with its one subtopic when one of them is a picture and the other a title, with a
 * separator line between or below them. There is a variant for each case, and both choose by the
 * picture's shape whether the two stand side by side or one above the other. Each arrangement lays
 * out the title first where the picture's size depends on it, and returns the boxes together with
 * the title, whose features are reported apart from the picture's. The presentational steps share
 * one wrapper and find the boxes again by their ids.
 */
import type { Size } from '../../../basics/geometry/size'
import { placeBackgroundShapes } from '../../boxes/backgroundShapes'
import { makeShapeBox, moveTo } from '../../boxes/boxMakers'
import { finishLayout } from '../../boxes/finishLayout'
import { centeredRow } from '../../boxes/flow'
import { beginLayout, fixedFontSize, type LayoutContext, type TemplateOptions } from '../../boxes/layoutContext'
import { imageFeatureOf, imageSizeClass, type PicturedTopic } from '../../boxes/pictures'
import { cutTitle } from '../../boxes/titles/titleFitting'
import { featuresOfTitles, type LaidOutTitle, parentTitle, subtopicTitle } from '../../boxes/titles/topicTitle'
import type { SlideContent } from '../../content/slideContent'
import type { TopicAttributes } from '../../content/topicContentProvider'
import type { Box, ShapeBox } from '../../records/box'
import { imageBoxId, separatorLineBoxId, titleBoxId } from '../../records/boxIds'
import { findBoxById, requireBox } from '../../records/boxTree'
import { addMultistepBox, type SlideDraft } from '../../records/slideDraft'
import { isLandscape } from '../../records/slideGeometry'
import { bestCandidate } from '../../text/probing'
import { pathData } from '../../text/svgMarkup'
import type { PresentationalStep, SlideLayoutVariant } from '../layoutEntry'
import { addOnlyChildEnteringAnimations, onlyChildOf } from '../lists/onlyChild'
import { addSeparatedChildEntrance } from '../presenting/entrances'
import { listProgressOf, updateSubtopicBackgroundShapes } from '../presenting/listPresentation'
import { scrollsDown } from '../presenting/scrolling'
import {
  makeParentPicture,
  makeSubtopicPicture,
  pictureSizeBeside,
  requirePicture,
  stackedPictureSize,
  standsBeside,
  textWidthBeside,
} from './pictureFrame'

// A topic and its one subtopic, of which one is a picture and the other a title, with a line between them.

const generateOnlyChildImageableParentPresentationalSlide = presenterWith((slide, content) => {
  const title = requireBox(findBoxById(slide.boxes, titleBoxId(onlyChildOf(content).id), 'group'))
  // A title that is too tall for its zone scrolls, and is registered as a box of several steps
  // before the entrances are added.
  if (scrollsDown(title)) addMultistepBox(slide, title.id)
  addOnlyChildEnteringAnimations(slide, content)
})
const generateOnlyImageableChildPresentationalSlide = presenterWith(addOnlyImageableChildEnteringAnimations)

export const onlyChildImageableParentVariant: SlideLayoutVariant<'only-child-imageable-parent'> = {
  id: 'only-child-imageable-parent',
  layoutTemplateSlide: layoutOnlyChildImageableParentTemplateSlide,
  generatePresentationalSlide: generateOnlyChildImageableParentPresentationalSlide,
}

export const onlyImageableChildVariant: SlideLayoutVariant<'only-imageable-child'> = {
  id: 'only-imageable-child',
  layoutTemplateSlide: layoutOnlyImageableChildTemplateSlide,
  generatePresentationalSlide: generateOnlyImageableChildPresentationalSlide,
}

/**
 * Both the stroke's width and the thickness of the line's box. Positions subtract half of it to
 * center the line.
 */
const SEPARATOR_WIDTH = 3

interface Arrangement {
  /** The parent, the child and the separator. */
  readonly boxes: readonly Box[]
  /**
   * The one of the two topics that is text: the child under or beside a parent's picture, the
   * parent in the other variant.
   */
  readonly title: LaidOutTitle
}

function layoutOnlyChildImageableParentTemplateSlide(
  slide: SlideDraft,
  content: SlideContent,
  options: TemplateOptions,
): void {
  const parent = requirePicture(content.topic, 'parent')
  const context = beginLayout(slide, 'only-child-imageable-parent', options)
  const arrange = standsBeside(context, parent.image) ? pictureBesideChild : pictureAboveChild
  const { boxes, title } = arrange(context, parent, onlyChildOf(content))
  finishLayout(context, { boxes, features: [imageFeatureOf(parent), ...featuresOfTitles([title])] })
}

function pictureBesideChild(context: LayoutContext, parent: PicturedTopic, child: TopicAttributes): Arrangement {
  const gap = context.metrics.hSlidePadding
  // The width depends on the picture's proportions and not on its final size, so the title can be
  // fitted before the picture is sized to it.
  const zone = { width: textWidthBeside(context, parent.image), height: context.contentHeight }
  const title = layoutOnlyChildImageableParentSubtopicTitle(context, child, zone, [6, 5])
  const size = pictureSizeBeside(context, parent.image, title.groupBox)
  // The order of the arguments is the order on the slide: the picture on the left, the text on the
  // right. The result comes back in the same order, already placed.
  const [picture, text] = centeredRow(makeParentPicture(context, parent, size), gap, title.groupBox, context.slide)
  const separator = makeDirectedSeparatorLine(context, 'top-to-bottom', text.bounds.height)
  // The separator's middle falls in the middle of the gap. With a gap of 60 and text at 900, it
  // starts at 900 - 31.5 = 868.5, and its middle is at 870. It is as tall as the text and starts
  // at the same y.
  return {
    boxes: [picture, text, moveTo(separator, text.bounds.x - (gap + SEPARATOR_WIDTH) / 2, text.bounds.y)],
    title,
  }
}

function pictureAboveChild(context: LayoutContext, parent: PicturedTopic, child: TopicAttributes): Arrangement {
  const { slide, metrics, contentWidth } = context
  const isWide = isLandscape(slide)
  const size = stackedPictureSize(context, parent.image, imageSizeClass(parent.image) === 'small' ? 0.25 : 0.375)
  // What remains for the title below the picture and the gap. A title that uses all of it leaves
  // just vSlidePadding over, which stack divides: with 80, there are 40 above the picture and 40
  // below the title.
  const zone = { width: contentWidth, height: slide.height - metrics.vSlidePadding - size.height - stackGapOf(context) }
  const title = layoutOnlyChildImageableParentSubtopicTitle(context, child, zone, isWide ? [6, 5] : [7.3, 6.4])
  const separator = makeDirectedSeparatorLine(
    context,
    'left-to-right',
    isWide ? title.groupBox.bounds.width : contentWidth,
  )
  const picture = makeParentPicture(context, parent, size)
  // The title starts at the left slide padding, in line with the picture and the separator.
  return { boxes: stack(context, picture, title.groupBox, metrics.hSlidePadding, separator), title }
}

/** The sizes are percentages of the slide's smaller side. A title that is too tall even in the smallest scrolls. */
function layoutOnlyChildImageableParentSubtopicTitle(
  context: LayoutContext,
  topic: TopicAttributes,
  zone: Size,
  [maxPercent, minPercent]: readonly [number, number],
): LaidOutTitle {
  // The height limit is what makes a trial scroll when its text is taller, and that is what the
  // choice of size below tests.
  const title = subtopicTitle(context, topic, {
    text: topic.title,
    maxWidth: zone.width,
    maxHeight: zone.height,
    overflowWrap: 'break-word',
    scrollFaderSize: context.metrics.braceListSlideScrollFaderHeight,
  })
  const [max, min] = [fixedFontSize(context, maxPercent), fixedFontSize(context, minPercent)]
  // Two sizes are tried, not the range between them: the larger is preferred, and the smaller
  // serves as the fallback even if it scrolls.
  return bestCandidate([max, min], title.at, trial => !scrollsDown(trial.groupBox)) ?? title.at(min)
}

function layoutOnlyImageableChildTemplateSlide(
  slide: SlideDraft,
  content: SlideContent,
  options: TemplateOptions,
): void {
  const child = requirePicture(content.subtopics[0], 'child')
  const context = beginLayout(slide, 'only-imageable-child', options)
  const arrange = standsBeside(context, child.image) ? titleBesidePicture : titleAbovePicture
  const { boxes, title } = arrange(context, content.topic, child)
  finishLayout(context, { boxes, features: [...featuresOfTitles([title]), imageFeatureOf(child)] })
}

function titleBesidePicture(context: LayoutContext, parent: TopicAttributes, child: PicturedTopic): Arrangement {
  const { slide, metrics } = context
  // The title is cut to four lines at its fixed size, so it never becomes smaller for a long text.
  const title = layoutOnlyImageableChildTitle(context, parent, textWidthBeside(context, child.image), 10, 4)
  const size = pictureSizeBeside(context, child.image, title.groupBox)
  const [text, picture] = centeredRow(
    title.groupBox,
    metrics.hSlidePadding,
    makeSubtopicPicture(context, child, size),
    slide,
  )
  const aboveSeparator = text.bounds.height + metrics.vPaddingSmall
  // Centers the text together with the separator below it, measured to the line's middle. On a
  // slide 1080 high, with text of 300 and a padding of 20, top is (1080 - 320 - 1.5) / 2 = 379.25.
  // The line's middle is then at 700.75, which leaves 379.25 below it.
  const top = (slide.height - aboveSeparator - SEPARATOR_WIDTH / 2) / 2
  const separator = moveTo(makeOnlyImageableChildSeparatorLine(context, 120), text.bounds.x, top + aboveSeparator)
  // Keeps the x that the row gave the text and replaces its y, because the row had centered the
  // text without its separator. The picture stays where the row put it.
  return { boxes: [moveTo(text, text.bounds.x, top), picture, separator], title }
}

function titleAbovePicture(context: LayoutContext, parent: TopicAttributes, child: PicturedTopic): Arrangement {
  const { slide, contentWidth } = context
  const isWide = isLandscape(slide)
  // A landscape slide allows two lines, a portrait slide one line in a larger size.
  const title = layoutOnlyImageableChildTitle(context, parent, contentWidth, isWide ? 10 : 14, isWide ? 2 : 1)
  const picture = makeSubtopicPicture(context, child, stackedPictureSize(context, child.image, isWide ? 0.375 : 0.625))
  const separator = makeOnlyImageableChildSeparatorLine(context, isWide ? title.groupBox.bounds.width : 780)
  // The picture is centered across the slide, whereas the title and the separator start at the
  // left padding.
  return { boxes: stack(context, title.groupBox, picture, (slide.width - picture.bounds.width) / 2, separator), title }
}

function layoutOnlyImageableChildTitle(
  context: LayoutContext,
  topic: TopicAttributes,
  maxWidth: number,
  sizeInPercent: number,
  maxLineCount: number,
): LaidOutTitle {
  const title = parentTitle(context, topic, { maxWidth, overflowWrap: 'break-word' })
  return cutTitle(title, fixedFontSize(context, sizeInPercent), { whole: maxLineCount })
}

function stackGapOf({ slide, metrics }: LayoutContext): number {
  // Twice the padding, because the separator stands in the middle and needs it on both sides. The
  // zone of a title below a picture is computed with this same gap, so both uses have to stay in
  // step.
  return 2 * (isLandscape(slide) ? metrics.vPaddingNormal : metrics.vPaddingXSmall)
}

/** The parent over the child, together halfway down the slide, with the separator in the middle of their gap. */
function stack(context: LayoutContext, parent: Box, child: Box, childX: number, separator: Box): Box[] {
  const { slide, metrics } = context
  const gap = stackGapOf(context)
  // On a slide 1080 high, with a parent of 300, a gap of 40 and a child of 500, top is 120 and
  // childY is 460. The separator goes to 460 - 21.5 = 438.5, which puts its middle at 440, halfway
  // between 420 and 460.
  const top = (slide.height - parent.bounds.height - gap - child.bounds.height) / 2
  const childY = top + parent.bounds.height + gap
  return [
    moveTo(parent, metrics.hSlidePadding, top),
    moveTo(child, childX, childY),
    moveTo(separator, metrics.hSlidePadding, childY - (gap + SEPARATOR_WIDTH) / 2),
  ]
}

function makeOnlyImageableChildSeparatorLine(context: LayoutContext, length: number): ShapeBox {
  return makeDirectedSeparatorLine(context, 'left-to-right', length)
}

/**
 * Serves both directions with one id derived from the slide's topic, so a slide can hold one such
 * line. The presentational step relies on that id to find it.
 */
function makeDirectedSeparatorLine(
  context: LayoutContext,
  drawingDirection: 'left-to-right' | 'top-to-bottom',
  length: number,
): ShapeBox {
  // The path runs along the middle of its box, so that a stroke of 3 fills the box from edge to
  // edge. For a length of 120 the horizontal path is M0 1.5h120, beginning at the left; the
  // vertical one begins at the top.
  const middle = SEPARATOR_WIDTH / 2
  return makeShapeBox(context, {
    id: separatorLineBoxId(context.slide.topicId),
    roles: ['separatorLine'],
    lineWidth: SEPARATOR_WIDTH,
    ...(drawingDirection === 'left-to-right'
      ? { bounds: { width: length, height: SEPARATOR_WIDTH }, shapePath: pathData`M0 ${middle}h${length}` }
      : { bounds: { width: SEPARATOR_WIDTH, height: length }, shapePath: pathData`M${middle} 0v${length}` }),
  })
}

/**
 * Wraps what differs between the two variants, their entrances, in the steps they share. The
 * background shapes are placed before they are updated to the progress of the list, and that order
 * has to stay.
 */
function presenterWith(addEntrance: (slide: SlideDraft, content: SlideContent) => void): PresentationalStep {
  return (slide, content, disablesAnimations, options) => {
    addEntrance(slide, content)
    placeBackgroundShapes(slide, content, disablesAnimations)
    updateSubtopicBackgroundShapes(slide, content, listProgressOf(content, options))
  }
}

function addOnlyImageableChildEnteringAnimations(slide: SlideDraft, content: SlideContent): void {
  // Both ids have to be built as in the layout: the picture's from the child, the separator's from
  // the slide's own topic.
  addSeparatedChildEntrance(slide, imageBoxId(onlyChildOf(content).id), separatorLineBoxId(slide.topicId))
}
