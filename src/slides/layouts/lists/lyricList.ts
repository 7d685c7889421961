/*
 * Lays out and presents a list that moves past a fixed arrow. The template holds the parent's
 * title, a scrollable column of subtopics and the arrow, with an underline in one style. Each
 * subtopic gets two texts that take the same room, an emphasised one that is hidden and a plain
 * shadow that is shown. A presented slide then swaps the two for the current subtopic and scrolls
 * its first line to the arrow. The presenting functions find their boxes by id and change just
 * what differs from the template, so they depend on the state in which the layout leaves it.
 */
import { bottomOf } from '../../../basics/geometry/rect'
import { isLyricListAvailable } from '../../../toolkit/vocabulary/topicContent/slideSettings'
import { moveTo, withMeasurement } from '../../boxes/boxMakers'
import { finishLayout } from '../../boxes/finishLayout'
import { beginLayout, type LayoutContext, type TemplateOptions } from '../../boxes/layoutContext'
import { columnHeight, groupBoxesOf, makeColumnGroup, type SubtopicList, stackTitles } from '../../boxes/listColumn'
import { cutTitle, fitSingleLineHeading } from '../../boxes/titles/titleFitting'
import { halfFirstLineHeight } from '../../boxes/titles/titleGroup'
import { featuresOfTitles, type LaidOutTitle, parentTitle, subtopicTitle } from '../../boxes/titles/topicTitle'
import type { SlideContent } from '../../content/slideContent'
import type { BoxId, TextBox } from '../../records/box'
import { arrowBoxId, shadowTitleTextBoxId, titleBoxId, titleTextBoxId } from '../../records/boxIds'
import { filterBoxes, findBoxById, requireBox } from '../../records/boxTree'
import { type BoxChange, changeBoxes, type SlideDraft } from '../../records/slideDraft'
import { bestCandidate } from '../../text/probing'
import { measureTextBox, type TextMeasurement } from '../../text/textMeasurer'
import type { SlideLayoutEntry, SlideLayoutVariant } from '../layoutEntry'
import { addEntrance, drawAndFadeIn, isListSlideNumber, ONCE_SHOWN, rise } from '../presenting/entrances'
import { type ListProgress, listPresenter, updateListBackgroundShapes } from '../presenting/listPresentation'
import type { OffsetRule } from '../presenting/scrolling'
import { specialListVariant } from './listVariantRule'
import { makeLyricArrowShape, makeLyricListUnderline } from './lyricShapes'

// The arrow stays where it is, and the list scrolls past it like the lines of a song.
//
//        PARENT
//        first
//    ▶   SECOND
//        third

export const lyricListLayout: SlideLayoutEntry<'lyric-list'> = {
  id: 'lyric-list',
  isEligibleFor: (type, content) => type === 'list' && isLyricListAvailable(content.computedListSlideDelivery),
  // Pictures in place of titles, or a single subtopic, take precedence: a list with one titled
  // subtopic becomes 'only-child' even though this layout was chosen.
  computeLayoutVariant: (_slide, content) => specialListVariant(content) ?? 'lyric-list',
}

/** Unscrolled, the middle of the list's first line lies at the arrow. */
const firstLineToArrow: OffsetRule = (list, target) => {
  // The list needs at least one child here. Added to the target's y, the result is the distance to
  // scroll: with equal line heights, a first title at y 200 and a target at y 320 give 320 - 200 =
  // 120, and the first title itself gives 0.
  const first = requireBox(list.children[0])
  return halfFirstLineHeight(target) - first.bounds.y - halfFirstLineHeight(first)
}

/**
 * The title's group is the one box named for a subtopic, since it contains both of its texts and
 * they appear and disappear with it.
 */
const generateLyricListPresentationalSlide = listPresenter({
  subtopicBoxIds: [titleBoxId],
  emphasize: emphasizeCurrentSubtopic,
  scrolling: { offsetRule: firstLineToArrow, isSingleStep: true },
  updateBackgroundShapes: updateLyricBackgroundShapes,
  addAnimations: addLyricEnteringAnimations,
})

export const lyricListVariant: SlideLayoutVariant<'lyric-list'> = {
  id: 'lyric-list',
  layoutTemplateSlide: layoutLyricListTemplateSlide,
  generatePresentationalSlide: generateLyricListPresentationalSlide,
}

function layoutLyricListTemplateSlide(slide: SlideDraft, content: SlideContent, options: TemplateOptions): void {
  const context = beginLayout(slide, 'lyric-list', options)
  const { metrics } = context
  const left = metrics.lyricListSlideContentLeftPadding
  const titleWidth = context.contentWidth - left
  const parent = layoutLyricListTitle(context, content, titleWidth)
  // The parent's title starts one slide padding further right than the list's group. The list
  // keeps its own left padding inside its group, where the arrow has its place.
  const parentBox = moveTo(parent.groupBox, metrics.hSlidePadding + left, metrics.vSlidePadding)
  const gap =
    slide.topicLevel === 'centralTopic'
      ? metrics.lyricListSlideCentralTopicParentTopicBottomMargin
      : metrics.lyricListSlideParentTopicBottomMargin
  const listTop = bottomOf(parentBox.bounds) + gap
  // A level on the slide, independent of the parent's title. The list counts from its own top, so
  // it is given the difference: an arrow at 360 and a list from 200 make 160.
  const arrowLine = slide.height * metrics.lyricListSlideCurrentSubtopicOffsetRatio
  const maxHeight = slide.height - listTop - metrics.lyricListSlideContentBottomPadding
  const list = layoutLyricSubtopicList(context, content, maxHeight, arrowLine - listTop)
  const arrow = makeLyricArrowShape(context)
  const underlineY = bottomOf(parentBox.bounds) + metrics.lyricListSlideParentTopicIndicatorTopMargin
  finishLayout(context, {
    boxes: [
      parentBox,
      moveTo(list.groupBox, left, listTop),
      moveTo(arrow, left, arrowLine - arrow.bounds.height / 2),
      slide.lyricParentIndicatorShapeStyle === 'underline'
        ? moveTo(makeLyricListUnderline(context, titleWidth), parentBox.bounds.x, underlineY)
        : null,
    ],
    features: featuresOfTitles([parent, ...list.titles]),
    headerTopic: content.headerTopic,
  })
}

function layoutLyricListTitle(context: LayoutContext, { topic }: SlideContent, maxWidth: number): LaidOutTitle {
  const { metrics } = context
  return fitSingleLineHeading(parentTitle(context, topic, { maxWidth, overflowWrap: 'break-word' }), [
    metrics.lyricListSlideParentTopicMaxFontSize,
    metrics.lyricListSlideParentTopicMinFontSize,
  ])
}

/** No size is searched for: with the room that lets its last entry reach the arrow, the list scrolls at every size. */
function layoutLyricSubtopicList(
  context: LayoutContext,
  { subtopics }: SlideContent,
  maxHeight: number,
  arrowOffset: number,
): SubtopicList {
  const { slide, metrics } = context
  // The group reaches the right edge of the slide, and the titles inside it stop one slide padding
  // short of that edge.
  const width = slide.width - metrics.lyricListSlideContentLeftPadding
  const left = metrics.lyricListSlideSubtopicListLeftPadding
  const spacing =
    slide.topicLevel === 'centralTopic'
      ? metrics.lyricListSlideCentralTopicSubtopicSpacing
      : metrics.lyricListSlideSubtopicSpacing
  const laidOut = subtopics.map(subtopic => {
    const title = subtopicTitle(context, subtopic, { maxWidth: width - left - metrics.hSlidePadding })
    // Up to three lines are kept whole, and a longer title is cut to two. As all subtopics share
    // this font size, one half line can serve for both ends of the list.
    const cut = cutTitle(title, metrics.lyricListSlideSubtopicScrollableFontSize, { whole: 3, cut: 2 })
    return layoutLyricTitleGroup(context, cut)
  })
  // From the middle of the first line to its top. An empty list counts as 0 here and below.
  const halfLine = (laidOut[0]?.textMeasurement.lineHeight ?? 0) / 2
  const top = arrowOffset - halfLine
  // The room needed under the last entry for its first line to rise to the arrow. With a height of
  // 600, the arrow at 200, lines of 40 and a last entry of 80, top is 180 and bottom 600 - 200 -
  // 60 = 340. Scrolled to its end, the list has that entry at 600 - 340 - 80 = 180, and its first
  // line's middle at 200.
  const bottom = maxHeight - arrowOffset - ((laidOut.at(-1)?.groupBox.bounds.height ?? 0) - halfLine)
  const titles = stackTitles(laidOut, left, top, spacing)
  const list = makeColumnGroup(context, groupBoxesOf(titles), {
    width,
    contentHeight: columnHeight(titles, spacing, { top, bottom }),
    maxHeight,
    scrollFaderSize: metrics.scrollFaderHeight,
  })
  // The template stands scrolled past the empty room at its top, so its first entry begins at the
  // upper edge of the list. At an offset of 0 that entry would be at the arrow.
  return { groupBox: { ...list, scrollOffset: top }, titles }
}

/**
 * Measured in em, so that the spacing grows with the font: 20 steps make 0.1em.
 */
const LETTER_SPACING_STEP_IN_EM = 0.005

/**
 * Gives a title a shadow: the same text in normal weight, spaced out until it takes the same room. Showing one in place
 * of the other changes the emphasis and moves nothing.
 */
function layoutLyricTitleGroup({ measurer }: LayoutContext, title: LaidOutTitle): LaidOutTitle {
  // `textBox` has to be the very object among the group's children, because it is found there by
  // identity further down.
  const { topic, groupBox, textBox, textMeasurement: emphasized, measuringOptions } = title
  const plain: TextBox = { ...textBox, id: shadowTitleTextBoxId(topic.id), fontWeight: 'normal' }
  const spacedBy = (steps: number) =>
    measureTextBox(measurer, { ...plain, letterSpacing: `${steps * LETTER_SPACING_STEP_IN_EM}em` }, measuringOptions)
  // A single line has to become at least as wide as the emphasised one. A wrap also ends the
  // search, since wrapped text may measure narrower again. With several lines the same number of
  // lines is enough.
  const takesEnoughRoom = ({ width, lineCount }: TextMeasurement) =>
    emphasized.lineCount === 1 ? width >= emphasized.width || lineCount > 1 : lineCount === emphasized.lineCount
  const spaced = bestCandidate([1, 20], spacedBy, takesEnoughRoom)
  // A shadow that wraps differently would move the titles below it, so its spacing is dropped if
  // the line counts differ or no step was accepted. The plain text is then measured again without
  // it.
  const shadow =
    spaced?.lineCount === emphasized.lineCount
      ? { ...withMeasurement(plain, spaced), letterSpacing: spaced.letterSpacing }
      : withMeasurement(plain, measureTextBox(measurer, plain, measuringOptions))

  // The group takes the larger of both sizes, as the two texts may still differ a little and
  // either can be the one shown.
  const width = Math.max(groupBox.bounds.width, shadow.bounds.width)
  const height = Math.max(groupBox.bounds.height, shadow.bounds.height)
  // The shadow goes first, and the emphasised text starts out hidden. `textMeasurement` stays that
  // of the emphasised text, which the caller uses for its half line.
  const children = [shadow, ...groupBox.children.map(child => (child === textBox ? { ...child, opacity: 0 } : child))]
  const bounds = { ...groupBox.bounds, width, height }
  return {
    ...title,
    textBox: shadow,
    groupBox: { ...groupBox, bounds, contentWidth: width, contentHeight: height, children },
  }
}

type Change = readonly [BoxId, BoxChange]

/** While the list is being revealed, what has been passed is dimmed. */
function emphasizeCurrentSubtopic(slide: SlideDraft, { subtopics }: SlideContent, progress: ListProgress): void {
  // `visible` counts the subtopics before the one being revealed: on the slide of s1 it is 1, so
  // s0 is dimmed and s1 is not. With no subtopic being revealed, none counts as passed.
  const passed = progress.revealedId === null ? [] : subtopics.slice(0, progress.visible)
  changeBoxes(slide, [
    ...passed.map(({ id }) => dimSubtopicTitle(id)),
    ...subtopics.flatMap(({ id }, index) => setLyricEmphasis(id, index !== progress.current)),
  ])
}

function dimSubtopicTitle(subtopicId: string): Change {
  // The opacity is set on the group, so it applies to whichever text is showing and does not
  // interfere with the swap of the two.
  return [titleBoxId(subtopicId), { opacity: 0.4 }]
}

/** As laid out, every subtopic shows its shadow. */
function setLyricEmphasis(subtopicId: string, isInShadow: boolean): Change[] {
  // Nothing to change, provided that the slide starts from the template's state. One text must be
  // shown whenever the other is hidden, or the title would appear twice or not at all.
  if (isInShadow) return []
  return [
    [titleTextBoxId(subtopicId), { opacity: 1 }],
    [shadowTitleTextBoxId(subtopicId), { opacity: 0 }],
  ]
}

function updateLyricBackgroundShapes(slide: SlideDraft, content: SlideContent, { current }: ListProgress): void {
  updateListBackgroundShapes(slide, content, current, { fillsOfTitle: [arrowBoxId(slide.topicId)] })
}

function addLyricEnteringAnimations(slide: SlideDraft): void {
  // The entrance belongs to the first slide of the list; on later ones the titles and the arrow
  // are already there.
  if (!isListSlideNumber(slide, 0)) return
  addRiseAndFadeAnimations(
    slide,
    slide.subtopics.flatMap(id => [titleBoxId(id), shadowTitleTextBoxId(id)]),
  )
  const arrow = requireBox(findBoxById(slide.boxes, arrowBoxId(slide.topicId)))
  // The arrow starts after 0.75 and takes 2.5, so it is complete at 3.25.
  addEntrance(slide, [{ moves: drawAndFadeIn(arrow), duration: 2.5, delay: 0.75, easing: 'easeInOutCubic' }])
}

/** A pending box rises too, to its own opacity of 0. */
function addRiseAndFadeAnimations(slide: SlideDraft, boxIds: readonly BoxId[]): void {
  // Used for lookup alone: the boxes come in the order of the slide's tree, whatever the order of
  // the ids.
  const ids = new Set(boxIds)
  addEntrance(
    slide,
    rise(
      filterBoxes(slide.boxes, box => ids.has(box.id)),
      1,
      ONCE_SHOWN,
      0.75,
    ),
  )
}
