/*
 * Shows the subtopics of one topic as a slanted list along its bone, together with the spine and
 * bones of its siblings. The sibling strip is laid out first, because the side and the height of
 * the topic's own title decide how much room the list gets. The list is then built as a skewed
 * column whose contents are skewed back, and the head frame joins the two. For presenting, the
 * spine is found under the parent's id and the bones under the siblings' ids.
 */
import { bottomOf, rightOf } from '../../../basics/geometry/rect'
import { makeShapeBox, moveTo } from '../../boxes/boxMakers'
import { headerBottomOf } from '../../boxes/header'
import { beginLayout, type LayoutContext, type TemplateOptions } from '../../boxes/layoutContext'
import { type SubtopicList, tallestOf } from '../../boxes/listColumn'
import type { LaidOutTitle } from '../../boxes/titles/topicTitle'
import type { SlideContent } from '../../content/slideContent'
import type { ShapeBox } from '../../records/box'
import {
  fishboneBoxId,
  fishboneHeadBoxId,
  fishboneHeadSubtopicLeadingLineBoxId as leadingLineId,
  titleBoxId,
} from '../../records/boxIds'
import type { SlideDraft } from '../../records/slideDraft'
import { invertTransformList } from '../../records/transformList'
import { pathData } from '../../text/svgMarkup'
import type { SlideLayoutVariant } from '../layoutEntry'
import { type ListProgress, listPresenter, updateListBackgroundShapes } from '../presenting/listPresentation'
import { centerTarget } from '../presenting/scrolling'
import { boneSizeOf, makeFishboneHead, makeFishboneSpine, placeOnAxis, type Side } from './axisShapes'
import {
  addHeadDrillIn,
  finishHeadSlide,
  headLayout,
  layoutHangingTitles,
  layoutSiblingTitles,
  makeHangingGroup,
  makeStrip,
  requireParentId,
  type Strip,
} from './headFrame'

// The list of one bone of a fishbone.
//
//         TOPIC
//        ╱─ first
//       ╱─ second

export const fishboneHeadLayout = headLayout('fishbone-head')

const generateFishboneHeadPresentationalSlide = listPresenter({
  subtopicBoxIds: [titleBoxId, leadingLineId],
  scrolling: { offsetRule: centerTarget },
  updateBackgroundShapes: updateFishboneHeadBackgroundShapes,
  addAnimations: addFishboneHeadDrillInAnimations,
})

export const fishboneHeadVariant: SlideLayoutVariant<'fishbone-head'> = {
  id: 'fishbone-head',
  layoutTemplateSlide: layoutFishboneHeadTemplateSlide,
  generatePresentationalSlide: generateFishboneHeadPresentationalSlide,
}

/**
 * In degrees. The bones take their lean from the metrics instead, so the column runs parallel to
 * them only while both angles are equal.
 */
const SKEW_ANGLE = 20
/**
 * The part of a title's indent that its leading line takes up; the rest is the gap before the
 * text.
 */
const LEADING_LINE_SHARE = 0.8

function layoutFishboneHeadTemplateSlide(slide: SlideDraft, content: SlideContent, options: TemplateOptions): void {
  const parentId = requireParentId(content, 'fishbone-head')
  const context = beginLayout(slide, 'fishbone-head', options)
  const { vSlidePadding, vPaddingXSmall: gap, fishboneHeadSlideFishboneHeadAngle: angle } = context.metrics
  const strip = layoutFishboneHeadSiblingList(context, content, parentId)
  // On a slide 720 high, with a padding of 40, an own title of 60 and a gap of 10, this is 610.
  // With a header that ends at 80, a list below the spine keeps 530.
  const maxHeight = slide.height - vSlidePadding - strip.own.groupBox.bounds.height - gap
  // A list below the spine runs up to the header, and fades out before it.
  const listHeight = strip.side === 'below' && content.headerTopic ? maxHeight - headerBottomOf(context) : maxHeight
  const list = layoutFishboneHeadSubtopicList(context, content, strip.side, listHeight)
  // The title's x is worked out from `maxHeight`, not from the height reduced for the header. For
  // 610, a padding of 40 and 20 degrees it is 570 * 0.364, about 207.
  finishHeadSlide(context, content, strip, list, {
    listIndent: 0,
    gap,
    // Far enough to the right for the slanted list to stay on the slide.
    titleX: (maxHeight - vSlidePadding) * Math.tan((angle * Math.PI) / 180),
    spareHeight: listHeight - list.groupBox.bounds.height,
  })
}

function layoutFishboneHeadSiblingList(context: LayoutContext, content: SlideContent, parentId: string): Strip {
  const { metrics } = context
  const gap = metrics.vPaddingXSmall
  const bone = boneSizeOf(metrics.fishboneHeadSlideFishboneHeadLength, metrics.fishboneHeadSlideFishboneHeadAngle)
  const titles = layoutSiblingTitles(context, content)
  // Leaves room above the spine for a bone, a gap, a title and the padding. With 100, 10, 30 and
  // 40 the axis is at 180; a bone above starts at 80 and its title at 40, exactly the padding. The
  // first title's height counts for the whole strip, or 0 without siblings.
  const axisY = bone.height + (titles[0]?.groupBox.bounds.height ?? 0) + metrics.vSlidePadding + gap
  const entries = titles.map((title, index) => {
    const { pair, side } = placeOnAxis(index)
    // A lower bone is moved right by a further bone's height, which keeps it clear of the upper
    // bone of its pair.
    const inPair = bone.width + (side === 'below' ? bone.height : 0)
    const x = metrics.hSlidePadding + pair * metrics.fishboneHeadSlideFishboneHeadInterval + inPair
    const mark = makeFishboneHead(context, title.topic.id, { x, y: axisY }, bone, side)
    const y = side === 'above' ? mark.bounds.y - title.groupBox.bounds.height - gap : bottomOf(mark.bounds) + gap
    return { mark, title: { ...title, groupBox: moveTo(title.groupBox, rightOf(mark.bounds), y) } }
  })
  // The spine runs through the middle of its strip, so the height must be twice `axisY` for the
  // feet of the bones to meet it.
  return makeStrip(context, { parentId, height: 2 * axisY, entries, makeAxis: makeFishboneSpine })
}

/** The column is skewed along the bone, and all in it is skewed back, so that text stays upright as it scrolls. */
function layoutFishboneHeadSubtopicList(
  context: LayoutContext,
  content: SlideContent,
  side: Side,
  maxHeight: number,
): SubtopicList {
  const { metrics } = context
  const indent = metrics.fishboneHeadSlideSubtopicTitleLeftMargin
  // The same options go to the titles and to the group around them, so that both work with one
  // side, indent and height.
  const options = { side, indent, leadingOffset: metrics.vPaddingMedium - metrics.vPaddingXSmall, maxHeight }
  const { titles, contentHeight } = layoutHangingTitles(context, content, options)
  // With -20 degrees a row 100 further down moves about 36 to the left, with 20 degrees as far to
  // the right. The origin keeps the top edge in place for a list above the spine, and the bottom
  // edge for one below.
  const transform = [{ skew: { ax: side === 'above' ? -SKEW_ANGLE : SKEW_ANGLE, ay: 0 } }]
  const transformOrigin = side === 'above' ? 'left top' : 'right bottom'
  // Undoes the skew of the column for each child. A leading line is turned back about its vertical
  // middle, where its stroke runs, so the stroke is not shifted sideways by that.
  const upright = invertTransformList(transform)
  const children = [
    ...titles.map(title => ({
      ...makeFishboneHeadLeadingLine(context, title),
      transform: upright,
      transformOrigin: 'left center',
    })),
    ...titles.map(title => ({ ...title.groupBox, transform: upright, transformOrigin })),
  ]
  const group = makeHangingGroup(context, children, contentHeight, options)
  // The edge that clips the column leans too, and would cut a corner off a title of full width.
  const width = group.bounds.width + tallestOf(titles) * Math.tan((SKEW_ANGLE * Math.PI) / 180)
  // `bounds` and `contentWidth` get the same widened value, so that the extra room does not count
  // as hidden content. For a tallest title of 60 the extra is about 22.
  return {
    groupBox: { ...group, bounds: { ...group.bounds, width }, contentWidth: width, transform, transformOrigin },
    titles,
  }
}

/**
 * The box takes its y and height from the title, so the stroke at half the height meets the
 * title's middle. A title at x = 50 gets a box 40 wide, and with a line width of 2 the stroke runs
 * from 0 to 38.
 */
function makeFishboneHeadLeadingLine(context: LayoutContext, { topic, groupBox: { bounds } }: LaidOutTitle): ShapeBox {
  const width = LEADING_LINE_SHARE * bounds.x
  const [end, y] = [width - context.metrics.fishboneHeadSlideSubtopicLeadingLineWidth, bounds.height / 2]
  return makeShapeBox(context, {
    id: leadingLineId(topic.id),
    roles: ['fishboneHeadSubtopicLeadingLine'],
    bounds: { ...bounds, x: 0, width },
    shapePath: pathData`M0 ${y}L${end} ${y}`,
  })
}

function updateFishboneHeadBackgroundShapes(slide: SlideDraft, content: SlideContent, { visible }: ListProgress): void {
  const spineId = fishboneBoxId(requireParentId(content, 'fishbone-head'))
  // Unlike on the fishbone slide, the bones belong to the siblings and come with the title; what
  // each subtopic brings along is its leading line. Spine and bones have the ids that the parent's
  // own fishbone slide gives them.
  updateListBackgroundShapes(slide, content, visible, {
    strokesOfTitle: [spineId, ...content.siblingTopics.map(({ id }) => fishboneHeadBoxId(id))],
    strokeOfSubtopic: leadingLineId,
  })
}

function addFishboneHeadDrillInAnimations(slide: SlideDraft, content: SlideContent, progress: ListProgress): void {
  // The leading line has the part here that the bone has in the drill-in of the fishbone slide.
  addHeadDrillIn(slide, content, progress, leadingLineId)
}
