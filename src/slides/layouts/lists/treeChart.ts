/*
 * Lays out a topic and its subtopics as a tree: the parent's title on top, and under it a
 * scrollable column in which a trunk on the left sends a branch to each subtopic. The template
 * step fits and stacks the titles first, because branches and indicator lines take their positions
 * from the stacked titles. Titles, branches and indicators then become children of one list group,
 * so they share its coordinates and scroll together. The presentational step looks the same boxes
 * up again by their ids to scroll, color and animate them.
 */
import { compactMap } from '../../../basics/existence'
import { bottomOf, rightOf } from '../../../basics/geometry/rect'
import { moveTo } from '../../boxes/boxMakers'
import { finishLayout } from '../../boxes/finishLayout'
import { beginLayout, type LayoutContext, type TemplateOptions } from '../../boxes/layoutContext'
import { columnHeight, groupBoxesOf, makeColumnGroup, type SubtopicList, stackTitles } from '../../boxes/listColumn'
import { fitListTitles, fitParentTitle } from '../../boxes/titles/titleFitting'
import { halfFirstLineHeight } from '../../boxes/titles/titleGroup'
import { featuresOfTitles, type LaidOutTitle, parentTitle, subtopicTitle } from '../../boxes/titles/topicTitle'
import type { SlideContent } from '../../content/slideContent'
import type { ShapeBox } from '../../records/box'
import { indicatorBoxId, titleBoxId, treeBranchBoxId } from '../../records/boxIds'
import { requireBox } from '../../records/boxTree'
import type { SlideDraft } from '../../records/slideDraft'
import type { SlideLayoutVariant } from '../layoutEntry'
import {
  addEntrance,
  drawAndFadeIn,
  drillInCondition,
  fadeIn,
  forwardWithinTopic,
  moveInFrom,
} from '../presenting/entrances'
import {
  type ListProgress,
  listPresenter,
  revealedSubtopicOf,
  updateListBackgroundShapes,
} from '../presenting/listPresentation'
import type { OffsetRule } from '../presenting/scrolling'
import { makeTreeBranchShape, makeTreeChartIndicator } from './treeBranches'

// What the layouts that need width become on a portrait slide.
//
//    PARENT
//     ├─ first
//     ╰─ second

/** The current subtopic stands where the last one does at the end of the list. */
const toLastPlace: OffsetRule = (list, target) => {
  // Branches and indicators are children of the list too and come after the titles, so the plain
  // last child could be a line. The filter keeps the title groups, of which the last one is the
  // last subtopic.
  const last = requireBox(list.children.filter(child => child.contentType === 'group').at(-1))
  // Added to the target's y, this gives the scroll position. With a list 500 high, a target 60
  // high and 40 of space below the last title, it is 60 - 500 + 40 = -400: the target's top stands
  // 400 down the list and its bottom 40 above the lower edge. For the last title this is exactly
  // the end of the content.
  return target.bounds.height - list.bounds.height + (list.contentHeight - bottomOf(last.bounds))
}

/**
 * toLastPlace is a const and has to stand above this call, which reads it at once. The two
 * functions passed here are hoisted and may follow below.
 */
const generateTreeChartPresentationalSlide = listPresenter({
  subtopicBoxIds: [titleBoxId, treeBranchBoxId, indicatorBoxId],
  scrolling: { offsetRule: toLastPlace },
  updateBackgroundShapes: updateTreeChartBackgroundShapes,
  addAnimations: addTreeChartDrillInAnimations,
})

export const treeChartVariant: SlideLayoutVariant<'tree-chart'> = {
  id: 'tree-chart',
  layoutTemplateSlide: layoutTreeChartTemplateSlide,
  generatePresentationalSlide: generateTreeChartPresentationalSlide,
}

function layoutTreeChartTemplateSlide(slide: SlideDraft, content: SlideContent, options: TemplateOptions): void {
  const context = beginLayout(slide, 'tree-chart', options)
  const { hSlidePadding, vSlidePadding, treeChartSlideParentTopicBottomMargin } = context.metrics
  const parent = layoutTreeChartTitle(context, content)
  // The list gets all the height from here to the slide's lower edge, without subtracting a
  // padding. The bottom padding is part of the list's content instead, so scrolled titles run to
  // the edge.
  const listTop = vSlidePadding + parent.groupBox.bounds.height + treeChartSlideParentTopicBottomMargin
  const list = layoutTreeChartSubtopicList(context, content, slide.height - listTop)
  finishLayout(context, {
    boxes: [moveTo(parent.groupBox, hSlidePadding, vSlidePadding), moveTo(list.groupBox, hSlidePadding, listTop)],
    features: featuresOfTitles([parent, ...list.titles]),
    headerTopic: content.headerTopic,
  })
}

function layoutTreeChartTitle(context: LayoutContext, { topic }: SlideContent): LaidOutTitle {
  const { metrics, contentWidth } = context
  return fitParentTitle(parentTitle(context, topic, { maxWidth: contentWidth }), {
    sizes: [metrics.treeChartSlideParentTopicMaxFontSize, metrics.treeChartSlideParentTopicMinFontSize],
    preferredLineCount: 1,
    maxLineCount: metrics.treeChartSlideParentTopicMaxLineCount,
    slideName: 'tree chart',
  })
}

function layoutTreeChartSubtopicList(
  context: LayoutContext,
  { subtopics }: SlideContent,
  maxHeight: number,
): SubtopicList {
  const { metrics, contentWidth: width } = context
  const { vPaddingLarge: top, vPaddingSmall: spacing } = metrics
  // The trunk's center line, measured from the list's left edge. Branch shapes start half a stroke
  // to the left of it, and the text starts after the branch and a margin: with a trunk at 20,
  // branches 60 wide and a margin of 10, textX is 90.
  const trunkX = width * metrics.treeChartSlideTreeBranchLeftMarginRatio
  const branchWidth = width * metrics.treeChartSlideTreeBranchWidthRatio
  const textX = trunkX + branchWidth + metrics.treeChartSlideTreeBranchRightMargin
  // Under a top padding the first subtopic counts a spacing too, which ends up below the last one.
  const paddings = { top, bottom: metrics.vSlidePadding + (top === 0 ? 0 : spacing) }
  // Shared by the fitting and the final group, so that the height a font size is judged by is the
  // height the group gets.
  const contentHeightOf = (titles: readonly LaidOutTitle[]) => columnHeight(titles, spacing, paddings)
  // Titles may take the width that remains to the right of textX. The fitting works between the
  // two font sizes and checks the whole column, paddings included, against maxHeight.
  const fitted = fitListTitles(subtopics, subtopic => subtopicTitle(context, subtopic, { maxWidth: width - textX }), {
    sizes: [metrics.treeChartSlideSubtopicMaxFontSize, metrics.treeChartSlideSubtopicMinFontSize],
    lines: { whole: 2 },
    preferredLineCount: 2,
    maxHeight,
    contentHeightOf,
  })
  const titles = stackTitles(fitted, textX, top, spacing)
  // The titles have to be stacked by now, since both helpers read their y. The titles come first
  // among the children.
  const children = [
    ...groupBoxesOf(titles),
    ...branchesOf(context, titles, trunkX, branchWidth),
    ...indicatorsOf(context, titles, trunkX),
  ]
  const scrollFaderSize = metrics.scrollFaderHeight
  const contentHeight = contentHeightOf(titles)
  return { groupBox: makeColumnGroup(context, children, { width, contentHeight, maxHeight, scrollFaderSize }), titles }
}

/** The middle of a title's first line, which its branch points at. */
function levelOf({ groupBox }: LaidOutTitle): number {
  // Holds a position in the list only after stackTitles has placed the title.
  return groupBox.bounds.y + halfFirstLineHeight(groupBox)
}

function branchesOf(
  context: LayoutContext,
  titles: readonly LaidOutTitle[],
  trunkX: number,
  width: number,
): ShapeBox[] {
  const stroke = context.metrics.treeChartSlideTreeBranchStrokeWidth
  return compactMap(titles, (title, index) => {
    const previous = titles[index - 1]
    // A branch reaches from the previous title's level down to its own, so the branches join into
    // one trunk. The first has no predecessor and starts near the top of the list. With levels 40
    // and 100 and a stroke of 4, the heights are 36 and 60.
    const height = levelOf(title) - (previous ? levelOf(previous) : stroke)
    const branch = makeTreeBranchShape(context, title.topic.id, { width, height, stroke, isFirst: !previous })
    // The branch is placed by its lower edge, half a stroke below the title's level, which centers
    // its horizontal end on that level: for level 100 and stroke 4 the edge is at 102. The height
    // is read from the finished shape rather than from the one asked for. A title without a branch
    // shape is left out.
    return branch && moveTo(branch, trunkX - stroke / 2, levelOf(title) + stroke / 2 - branch.bounds.height)
  })
}

function indicatorsOf(context: LayoutContext, titles: readonly LaidOutTitle[], trunkX: number): ShapeBox[] {
  const { slide, metrics, contentWidth } = context
  const stroke = metrics.treeChartSlideTreeBranchStrokeWidth
  const line = ({ topic }: LaidOutTitle, length: number) => makeTreeChartIndicator(context, topic.id, length, stroke)
  switch (slide.treeChartSubtopicIndicatorShapeStyle) {
    case 'leading-line': {
      // Counted from the trunk's left edge, where the branch shapes begin as well, so that the
      // margin is the distance between the two.
      const x = trunkX - stroke / 2 + metrics.treeChartSlideSubtopicIndicatorLeftMargin
      return titles.map(title => moveTo(line(title, metrics.treeChartSlideSubtopicIndicatorLength), x, levelOf(title)))
    }
    case 'underline':
      // Lines separate neighbors, so the last title gets none: three titles have two lines, and a
      // single title has none.
      return titles.slice(0, -1).map(title => {
        const { bounds } = title.groupBox
        // Half of vPaddingSmall is the middle of the gap, because the titles are stacked with that
        // same spacing. A different spacing there has to be repeated here.
        return moveTo(line(title, contentWidth), bounds.x, bottomOf(bounds) + metrics.vPaddingSmall / 2)
      })
    default:
      return []
  }
}

function updateTreeChartBackgroundShapes(slide: SlideDraft, content: SlideContent, { visible }: ListProgress): void {
  // The branch ids are listed in the order of the slide's subtopics, while an indicator's id is
  // derived from its own subtopic.
  const strokesOfTitle = slide.subtopics.map(treeBranchBoxId)
  updateListBackgroundShapes(slide, content, visible, { strokesOfTitle, strokeOfSubtopic: indicatorBoxId })
}

/** The branch grows, and then the title slides out of its end. */
function addTreeChartDrillInAnimations(slide: SlideDraft, content: SlideContent, progress: ListProgress): void {
  const revealed = revealedSubtopicOf(slide, progress)
  const when = drillInCondition(slide, content, forwardWithinTopic(slide))
  // Nothing is animated when no subtopic is revealed in this step or when there is no condition to
  // start on.
  if (!revealed || !when) return
  const { title, shape } = revealed
  // May be missing, as a title can go without a branch shape. The title then fades in without
  // sliding.
  const branch = revealed.find(treeBranchBoxId)
  const afterBranch = { duration: 1, delay: 1.5 }
  // The delay of the last two entries equals the duration of the first, so the title starts to
  // move when its branch is complete; change them together. The title's starting offset is
  // negative: with a branch ending at 90 and a title at 100 it is -10, so the title comes from the
  // branch's end.
  addEntrance(
    slide,
    [
      { moves: drawAndFadeIn(branch), duration: 1.5 },
      { moves: branch ? [moveInFrom(rightOf(branch.bounds) - title.bounds.x, 0, title)] : [], ...afterBranch },
      { moves: [...fadeIn(title, shape), ...drawAndFadeIn(revealed.find(indicatorBoxId))], ...afterBranch },
    ],
    when,
  )
}
