/*
 * Shows subtopics that are only pictures as a grid of justified rows. One variant puts the
 * parent's title above the grid, the other puts the grid over the parent's picture, which covers
 * the slide. Both first demand a picture of each subtopic and then call layoutImageGrid, which
 * lets the packer choose the rows and turns them into boxes of one list group. The callers then
 * center the finished grid, whose real size is known only after packing.
 */
import { compactMap } from '../../../basics/existence'
import { isNearlyEqual } from '../../../basics/numbers'
import { centerIn, moveTo } from '../../boxes/boxMakers'
import { finishLayout } from '../../boxes/finishLayout'
import { flowBoxes } from '../../boxes/flow'
import { beginLayout, fixedFontSize, type LayoutContext, type TemplateOptions } from '../../boxes/layoutContext'
import { makeListGroup } from '../../boxes/listColumn'
import { imageFeatureOf, makePictureBox, type PicturedTopic, ratioOf, sizeCovering } from '../../boxes/pictures'
import { cutTitle } from '../../boxes/titles/titleFitting'
import { featuresOfTitles, type LaidOutTitle, parentTitle } from '../../boxes/titles/topicTitle'
import type { SlideContent } from '../../content/slideContent'
import type { GroupBox, ImageBox } from '../../records/box'
import { imageBoxId } from '../../records/boxIds'
import type { SlideDraft } from '../../records/slideDraft'
import { isLandscape } from '../../records/slideGeometry'
import { isSvgMarkup } from '../../text/svgMarkup'
import type { SlideLayoutVariant } from '../layoutEntry'
import { isImageable } from '../lists/listVariantRule'
import { addSubtopicListFadeIn } from '../presenting/entrances'
import { listPresenter, updateSubtopicBackgroundShapes } from '../presenting/listPresentation'
import { packImagesIntoRows } from './imageRowPacker'
import { makeSubtopicPicture, requirePicture } from './pictureFrame'

// Subtopics that are only pictures, in justified rows: under their parent's title, or over its blurred picture.

const GRID_PRESENTATION = { subtopicBoxIds: [imageBoxId], addAnimations: addSubtopicListFadeIn }

const generateImageableChildrenPresentationalSlide = listPresenter({
  ...GRID_PRESENTATION,
  updateBackgroundShapes: updateSubtopicBackgroundShapes,
})
const generateImageableListPresentationalSlide = listPresenter(GRID_PRESENTATION)

export const imageableChildrenVariant: SlideLayoutVariant<'imageable-children-slide'> = {
  id: 'imageable-children-slide',
  layoutTemplateSlide: layoutImageableChildrenTemplateSlide,
  generatePresentationalSlide: generateImageableChildrenPresentationalSlide,
}

export const imageableListVariant: SlideLayoutVariant<'imageable-list-slide'> = {
  id: 'imageable-list-slide',
  layoutTemplateSlide: layoutImageableListTemplateSlide,
  generatePresentationalSlide: generateImageableListPresentationalSlide,
}

function layoutImageableChildrenTemplateSlide(
  slide: SlideDraft,
  content: SlideContent,
  options: TemplateOptions,
): void {
  const pictures = requireSubtopicPictures(content)
  const context = beginLayout(slide, 'imageable-children-slide', options)
  const { metrics, contentWidth, contentHeight } = context
  const title = layoutImageableChildrenTitle(context, content)
  // The title's height and the gap below it. It is taken off the height offered to the grid and
  // added again when the grid is placed.
  const aboveGrid = title.groupBox.bounds.height + (isLandscape(slide) ? metrics.vPaddingMedium : metrics.vPaddingSmall)
  const grid = layoutImageGrid(context, pictures, contentHeight - aboveGrid)

  // Title and grid are centered as one block. On a slide 1080 high, with 180 above the grid and a
  // grid of 700, the title starts at 100 and the grid at 280.
  const top = (slide.height - aboveGrid - grid.bounds.height) / 2
  const isFullWidth = isNearlyEqual(grid.bounds.width, contentWidth)
  // A full-width grid has the title at its left edge. A grid that was shrunk is narrower and
  // stands centered, so the title is centered over it. The widths are sums of scaled fractions,
  // hence the comparison with a tolerance.
  const titleX = isFullWidth ? metrics.hSlidePadding : (slide.width - title.groupBox.bounds.width) / 2
  finishLayout(context, {
    boxes: [moveTo(title.groupBox, titleX, top), moveTo(grid, (slide.width - grid.bounds.width) / 2, top + aboveGrid)],
    features: [...featuresOfTitles([title]), ...pictures.map(imageFeatureOf)],
  })
}

function layoutImageableChildrenTitle(context: LayoutContext, { topic }: SlideContent): LaidOutTitle {
  const title = parentTitle(context, topic, { maxWidth: context.contentWidth, overflowWrap: 'break-word' })
  // The size is fixed, so a long title is cut after one line rather than made smaller.
  return cutTitle(title, fixedFontSize(context, isLandscape(context.slide) ? 10 : 11), { whole: 1 })
}

function layoutImageableListTemplateSlide(slide: SlideDraft, content: SlideContent, options: TemplateOptions): void {
  const topic = requirePicture(content.topic, 'parent')
  const pictures = requireSubtopicPictures(content)
  const context = beginLayout(slide, 'imageable-list-slide', options)
  // Covers the slide in the picture's own proportions, so it may reach beyond two edges; centering
  // it divides that evenly.
  const backdrop = makePictureBox(context, topic, sizeCovering(topic.image, slide), { roles: ['title'] })
  finishLayout(context, {
    boxes: [centerIn(backdrop, slide), centerIn(layoutImageGrid(context, pictures, context.contentHeight), slide)],
    features: [topic, ...pictures].map(imageFeatureOf),
  })
}

function requireSubtopicPictures({ subtopics }: SlideContent): readonly PicturedTopic[] {
  // An empty list passes this check. The packer then returns no rows and a content height of 0.
  if (!subtopics.every(isImageable)) throw new Error('Missing children images for List Slide With Image')
  return subtopics
}

function layoutImageGrid(context: LayoutContext, pictures: readonly PicturedTopic[], maxHeight: number): GroupBox {
  const gap = context.metrics.hPaddingMedium
  // Equations that stand closer than their own signs do read as one. The unit of their sizes is the height of an "x".
  const spaces = pictures.map(({ image }) => (isSvgMarkup(image.source) ? 1 / image.size.height : 0))
  // All heights are 1, so the widths are proportions, and an equation is packed wider than it is
  // drawn. One of 5.5 by 1.6 counts 3.4375 + 1 / 1.6 = 4.0625.
  const { packing, commonHeight, contentHeight } = packImagesIntoRows(
    pictures.map(({ image }, index) => ({ width: ratioOf(image) + (spaces[index] ?? 0), height: 1 })),
    { maxWidth: context.contentWidth, maxHeight, subtopicsSpacing: gap },
  )
  const children: ImageBox[] = []
  let [width, top] = [0, 0]
  for (const { row, scale } of packing) {
    const height = commonHeight * scale
    const boxes = compactMap(row, index => {
      const picture = pictures[index]
      return picture && makeSubtopicPicture(context, picture, { width: ratioOf(picture.image) * height, height })
    })
    // The space of the last one goes between the others: the row ends with the slide's content.
    const space = row.reduce((sum, index) => sum + (spaces[index] ?? 0), 0) / Math.max(1, row.length - 1)
    // The space is a share of the row's height and grows with it. Two equations with 0.625 each in
    // a row 100 high have 1.25 * 100 = 125 between them on top of the gap, which is just what the
    // packer had reserved.
    const spacings = row.map(() => gap + space * height)
    const flow = flowBoxes(boxes, { spacings, paddings: { left: 0, top, right: 0, bottom: gap } })
    children.push(...flow.boxes)
    // The rows of a grid that was shrunk differ in width, and the group would cut off what is wider than itself.
    width = Math.max(width, flow.width)
    // The flow's height includes the top padding and the gap below the row, so it is where the
    // next row starts: a first row 300 high with a gap of 40 leads to 340.
    top = flow.height
  }
  // After the loop, top still includes a gap below the last row. The packer's contentHeight does
  // not, so the group takes its height from there.
  return makeListGroup(context, context.slide.topicId, { bounds: { width, height: contentHeight }, children })
}
