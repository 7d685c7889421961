/*
 * Lays out a topic's subtopics as bones on a horizontal spine, alternately above and below it, and
 * presents them one after another. The template layout builds titles, bones and spine into one
 * scrolling group. The presenter later finds these boxes again by their ids and by their order in
 * the group, so both sides must agree on them. The parent title, the scrolling frame and the
 * entrance condition come from the shared axis frame.
 */
import { rightOf } from '../../../basics/geometry/rect'
import type { Size } from '../../../basics/geometry/size'
import { moveTo } from '../../boxes/boxMakers'
import { beginLayout, type LayoutContext, type TemplateOptions } from '../../boxes/layoutContext'
import type { SubtopicList } from '../../boxes/listColumn'
import type { LaidOutTitle } from '../../boxes/titles/topicTitle'
import type { SlideContent } from '../../content/slideContent'
import { fishboneBoxId, fishboneHeadBoxId, titleBoxId } from '../../records/boxIds'
import { requireBox } from '../../records/boxTree'
import type { SlideDraft } from '../../records/slideDraft'
import type { SlideLayoutEntry, SlideLayoutVariant } from '../layoutEntry'
import { drawAndFadeIn, fadeIn } from '../presenting/entrances'
import { type ListProgress, listPresenter, updateListBackgroundShapes } from '../presenting/listPresentation'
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
import { boneSizeOf, firstOfPair, makeFishboneHead, makeFishboneSpine, placeOnAxis } from './axisShapes'

//                first     third
//               ╱         ╱
//    PARENT  ──┴──┬──────┴──────
//                  ╲
//                   second

export const fishboneLayout: SlideLayoutEntry<'fishbone'> = {
  id: 'fishbone',
  isEligibleFor: type => type === 'list',
  computeLayoutVariant: (slide, content) => axisVariantFor(slide, content, 'fishbone'),
}

/**
 * Both titles of a pair have the first one as their anchor, so going from the upper to the lower
 * keeps the anchor. The offset is taken from the x of the list's first child, which therefore has
 * to be the first title.
 */
const generateFishbonePresentationalSlide = listPresenter({
  subtopicBoxIds: [titleBoxId, fishboneHeadBoxId],
  scrolling: { anchorOf: firstOfPair, offsetRule: list => -requireBox(list.children[0]).bounds.x },
  updateBackgroundShapes: updateFishboneBackgroundShapes,
  addAnimations: addFishboneDrillInAnimations,
})

export const fishboneVariant: SlideLayoutVariant<'fishbone'> = {
  id: 'fishbone',
  layoutTemplateSlide: layoutFishboneTemplateSlide,
  generatePresentationalSlide: generateFishbonePresentationalSlide,
}

function layoutFishboneTemplateSlide(slide: SlideDraft, content: SlideContent, options: TemplateOptions): void {
  const context = beginLayout(slide, 'fishbone', options)
  layoutAxisSlide(context, content, fitFishboneParentTitle(context, content), layoutFishboneSubtopicList)
}

function fitFishboneParentTitle(context: LayoutContext, content: SlideContent): LaidOutTitle {
  // The range is passed with the largest size first, the order in which `fitAxisTitles` takes its
  // range apart as well.
  const { fishboneSlideParentTopicMaxFontSize: max, fishboneSlideParentTopicMinFontSize: min } = context.metrics
  return fitAxisParentTitle(context, content, [max, min])
}

function layoutFishboneSubtopicList(context: LayoutContext, content: SlideContent, viewport: Size): SubtopicList {
  const { metrics } = context
  const interval = metrics.fishboneSlideFishboneHeadInterval
  const titles = fitAxisTitles(context, content, Math.round(metrics.fishboneSlideSubtopicTitleMaxWidth), [
    metrics.fishboneSlideSubtopicMaxFontSize,
    metrics.fishboneSlideSubtopicMinFontSize,
  ])
  // A bone of length 100 that leans 30 degrees gets a box 50 wide and about 86.6 high. The height
  // also sets the distance of the titles from the spine, so the tallest title begins level with
  // the bone's tip.
  const bone = boneSizeOf(metrics.fishboneSlideFishboneHeadLength, metrics.fishboneSlideFishboneHeadAngle)
  const levelOf = titleLevels(titles, viewport, bone.height)
  const entries = titles.map(({ topic, groupBox }, index) => {
    const { pair, side } = placeOnAxis(index)
    // With a padding of 40, an interval of 200 and a spacing of 60, the first four feet stand at
    // 40, 100, 240 and 300.
    const x =
      metrics.hSlidePadding + pair * interval + (side === 'below' ? metrics.fishboneSlideFishboneHeadSpacing : 0)
    // The foot is at half the viewport's height, where the spine runs too; if one is moved alone,
    // the bones come off the spine.
    const head = makeFishboneHead(context, topic.id, { x, y: viewport.height / 2 }, bone, side)
    return { head, title: moveTo(groupBox, rightOf(head.bounds), levelOf(groupBox, side)) }
  })
  const titleBoxes = entries.map(entry => entry.title)
  // The titles can stand in for the feet when the length is measured: each title starts one bone's
  // width after its foot, and that cancels out between the first titles of two pairs.
  const spine = makeFishboneSpine(context, content.topic.id, { ...viewport, width: axisLengthOf(titleBoxes, viewport) })
  // Titles go before bones because the scrolling rule reads `children[0]` as the first title.
  const children = [...titleBoxes, ...entries.map(entry => entry.head)]
  return { groupBox: makeAxisGroup(context, viewport, children, spine, interval), titles }
}

function updateFishboneBackgroundShapes(slide: SlideDraft, content: SlideContent, { visible }: ListProgress): void {
  // The spine goes with the title of the slide, whereas each bone belongs to its own subtopic.
  const strokesOfTitle = [fishboneBoxId(slide.topicId)]
  updateListBackgroundShapes(slide, content, visible, { strokesOfTitle, strokeOfSubtopic: fishboneHeadBoxId })
}

function addFishboneDrillInAnimations(slide: SlideDraft, content: SlideContent, progress: ListProgress): void {
  // The bone is drawn for 1.5, and the title and shape have a delay of the same 1.5. Whoever
  // changes the bone's duration should change these delays too, including the one in
  // `fadeInShape`.
  addAxisDrillIn(slide, content, progress, revealed => [
    { moves: drawAndFadeIn(requireBox(revealed.find(fishboneHeadBoxId))), duration: 1.5 },
    { moves: fadeIn(revealed.title), duration: 1, delay: 1.5 },
    fadeInShape(slide, revealed),
  ])
}
