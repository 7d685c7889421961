/*
 * Lays out a topic's slide in two passes. The first builds the template: it decides whether note
 * or title matters more, begins a layout context with that answer, lets one of two placements
 * build the boxes, and hands these to `finishLayout`. The second pass finds the content column
 * again by its id, so both passes must agree on `contentGroupBoxId`, and adds scrolling, entrances
 * and background shapes to the draft. Shape templates that the first pass appends to the draft
 * must be there before the second places shapes.
 */
import { placeBackgroundShapes } from '../../boxes/backgroundShapes'
import { centerIn, centerVertically, makeGroupBox, moveTo } from '../../boxes/boxMakers'
import { finishLayout, type LayoutResult } from '../../boxes/finishLayout'
import { beginLayout, type LayoutContext, type TemplateOptions } from '../../boxes/layoutContext'
import { cutTitle, fitsWidth } from '../../boxes/titles/titleFitting'
import { titleWithPlaceholder } from '../../boxes/titles/topicTitle'
import type { SlideContent } from '../../content/slideContent'
import type { TopicAttributes } from '../../content/topicContentProvider'
import type { GroupBox } from '../../records/box'
import { contentGroupBoxId, decorGroupBoxId, titleBoxId } from '../../records/boxIds'
import { findBoxById, requireBox } from '../../records/boxTree'
import type { Slide } from '../../records/slide'
import type { SlideDraft } from '../../records/slideDraft'
import { isLandscape } from '../../records/slideGeometry'
import { withoutShortTrailingLine } from '../../text/textFitting'
import type { SlideLayoutEntry, SlideLayoutVariant } from '../layoutEntry'
import { addEntrance, fadeInLate, riseInTurn } from '../presenting/entrances'
import {
  addColumnScrolling,
  fitTopicColumn,
  hasTitleContent,
  layoutSecondaryBoxes,
  layoutTitledColumn,
  layoutTopicColumn,
  opensDeckSection,
  ownTitle,
  type SecondaryBoxes,
  scrollingBelowHeader,
  topicContentFeatures,
} from './topicColumn'

// A topic by itself, and the closing slide. The theme places the title:
//
//        callout                          │ callout
//         TITLE       "top"       TITLE   │ (label) (label)      "left"
//    (label) (label)                      │ note
//         note

export const topicSlideLayout: SlideLayoutEntry<'topic-slide'> = {
  id: 'topic-slide',
  isEligibleFor: type => type === 'topic',
  computeLayoutVariant: () => 'topic-slide',
}

export const topicSlideVariant: SlideLayoutVariant<'topic-slide'> = {
  id: 'topic-slide',
  layoutTemplateSlide: layoutTopicTemplateSlide,
  generatePresentationalSlide: generatePresentationalTopicSlide,
}

function layoutTopicTemplateSlide(slide: SlideDraft, content: SlideContent, options: TemplateOptions): void {
  const { topic, headerTopic } = content
  const contentPrincipal = contentPrincipalOf(slide, content)
  const context = beginLayout(slide, 'topic-slide', options, contentPrincipal)
  // A note with markup alone is shown too, though `contentPrincipalOf` looks at plain text and so
  // answers "title" for it.
  const note = { isShown: !!(topic.note?.plainText || topic.note?.html), contentPrincipal }
  // Left open in its width, because the placements differ: the top one offers the whole content
  // width, the left one what remains beside the title, less padding.
  const secondaryIn = (maxWidth: number) => layoutSecondaryBoxes(context, content, maxWidth, note)
  const place = slide.titlePlacement === 'left' ? layoutTopicSlideLeftPlacement : layoutTopicSlideTopPlacement
  const { boxes, features } = place(context, topic, secondaryIn)
  finishLayout(context, { boxes: scrollingBelowHeader(context, content, boxes), features, headerTopic })
}

/**
 * Counted in UTF-16 units and inclusive: a title of 24 can leave the slide to its note, one of 25
 * can't.
 */
const LONGEST_TITLE_OF_A_NOTE = 24

/** A note under a short title is what its slide is about. */
function contentPrincipalOf(slide: Slide, { topic, topicLevel }: SlideContent): 'note' | 'title' {
  const hasShortTitle = hasTitleContent(topic) && topic.title.length <= LONGEST_TITLE_OF_A_NOTE
  return isLandscape(slide) && topicLevel !== 'centralTopic' && hasShortTitle && topic.note?.plainText
    ? 'note'
    : 'title'
}

function layoutTopicSlideTopPlacement(
  context: LayoutContext,
  topic: TopicAttributes,
  secondaryIn: (maxWidth: number) => SecondaryBoxes,
): LayoutResult {
  const { slide, metrics, contentWidth } = context
  const secondary = secondaryIn(contentWidth)
  const title = hasTitleContent(topic)
    ? ownTitle(context, topic, { maxWidth: contentWidth, disallowShortTrailingLine: true })
    : null
  const frame = { secondary, maxWidth: slide.width, padding: metrics.hSlidePadding, labelListWidth: contentWidth }
  // No note, or one without a line count, counts as 0 lines; a note is long from its second line
  // on.
  const hasLongNote = (secondary.note?.lineCount ?? 0) > 1
  // Rebuilds the column for any title size. The secondary boxes are measured once, above, and
  // shared by all trials.
  const columnAt = (fontSize: number) => layoutTitledColumn(context, frame, title, fontSize, hasLongNote)
  const sizes = {
    large: metrics.topicSlideTitleFontSizeLarge,
    medium: metrics.topicSlideTitleFontSizeMedium,
    small: metrics.topicSlideTitleFontSizeSmall,
    scrollable: metrics.topicSlideTitleFontSizeScrollable,
  }
  const fitted = fitTopicColumn(context, columnAt, sizes, secondary)
  // Starts from the size already fitted, so it has to come second. Without a title there is no
  // measurement to look at, hence the `?.`.
  const column = withoutShortTrailingLine(fitted, columnAt, trial => trial.title?.textMeasurement)

  // A column exactly at the limit gets no added shapes. The templates go into a new array, so the
  // one the slide held before keeps its contents.
  if (column.groupBox.contentHeight < metrics.topicSlideFitInPageContentHeight) {
    const { backgroundShapeTemplates = [], fitInPageTopicAddedBackgroundShapeTemplates: added = [] } = slide
    slide.backgroundShapeTemplates = [...backgroundShapeTemplates, ...added]
  }
  return { boxes: [centerIn(column.groupBox, slide)], features: topicContentFeatures(topic, column.title, secondary) }
}

function layoutTopicSlideLeftPlacement(
  context: LayoutContext,
  topic: TopicAttributes,
  secondaryIn: (maxWidth: number) => SecondaryBoxes,
): LayoutResult {
  const { slide, metrics, contentWidth } = context
  const { hSlidePadding, topicSlideLeftTitleGroupWidth: zoneWidth, topicSlideLeftTitleFontSize: fontSize } = metrics
  const title = ownTitle(context, topic, {
    text: titleWithPlaceholder(topic),
    maxWidth: zoneWidth,
    textAlignment: 'leading',
  })
  // Tries the title with its words kept whole. If that is too wide, say 340 for a zone of 300,
  // words may break.
  const overflowWrap = fitsWidth(title.at(fontSize, { overflowWrap: 'normal' }), title) ? 'normal' : 'break-word'
  const fitted = cutTitle(title, fontSize, { whole: 3 }, overflowWrap)
  // Centres the title block in its zone: with a padding of 100, a zone of 400 and a title 300
  // wide, it starts at 100 + 50 = 150.
  const titleX = hSlidePadding + (zoneWidth - fitted.groupBox.bounds.width) / 2

  const padding = metrics.topicSlideRightContentHorizontalPadding
  const width = contentWidth - zoneWidth - metrics.topicSlideLeftTitleGroupRightPadding
  // The padding goes off on both sides: a width of 800 with a padding of 40 leaves 720 for the
  // boxes.
  const secondary = secondaryIn(width - 2 * padding)
  const frame = { secondary, maxWidth: width, padding, labelListWidth: width }
  const column = layoutTopicColumn(context, frame, null, 'leading').groupBox
  // As tall as the slide, with the column centred inside, so that shapes tied to this role have a
  // box to refer to whatever the column's height. Its right edge ends up `hSlidePadding` from the
  // slide's.
  const decorGroup = makeGroupBox(context, {
    id: decorGroupBoxId(topic.id),
    roles: ['topicSecondaryContentDecorGroup'],
    bounds: { width, height: slide.height },
    children: [centerIn(column, { width, height: slide.height })],
    contentWidth: column.bounds.width,
  })
  return {
    boxes: [
      centerVertically(fitted.groupBox, titleX, slide),
      moveTo(decorGroup, slide.width - width - hSlidePadding, 0),
    ],
    features: topicContentFeatures(topic, fitted, secondary),
  }
}

function generatePresentationalTopicSlide(slide: SlideDraft, content: SlideContent, disablesAnimations: boolean): void {
  // The search goes into groups, which the left placement needs: there the column is a child of
  // the decor group. A slide without the column throws here.
  const column = requireBox(findBoxById(slide.boxes, contentGroupBoxId(slide.topicId), 'group'))
  addColumnScrolling(slide, column)
  addTopicSlideEnteringAnimations(slide, column)
  placeBackgroundShapes(slide, content, disablesAnimations)
}

function addTopicSlideEnteringAnimations(slide: SlideDraft, column: GroupBox): void {
  if (opensDeckSection(slide)) addRisingEntranceAnimations(slide, column)
  else addFadeInEntranceAnimations(slide, column)
}

function addRisingEntranceAnimations(slide: SlideDraft, column: GroupBox): void {
  // Turns follow the order of the children, so reordering the column also reorders its entrance.
  addEntrance(slide, riseInTurn(column.children, { on: 'transition' }))
}

/** The title is there already: it glides in from the list slide. */
function addFadeInEntranceAnimations(slide: SlideDraft, column: GroupBox): void {
  // All remaining boxes go into a single fade. In the left placement the title lies outside the
  // column, and the filter drops nothing.
  addEntrance(slide, [fadeInLate(...column.children.filter(box => box.id !== titleBoxId(slide.topicId)))])
}
