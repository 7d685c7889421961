/*
 * Lays out a slide for a topic with a single subtopic: the parent's title, a separator line and
 * the child's title, as one block centred in the height. The heights are settled from top to
 * bottom, because the child gets what the parent and the separator leave. The separator is made
 * last, as its length depends on the wider of the two titles. Presenting adds the entrance, which
 * finds the child and the line by their ids, and then places the background shapes.
 */
import { placeBackgroundShapes } from '../../boxes/backgroundShapes'
import { makeShapeBox, moveTo } from '../../boxes/boxMakers'
import { finishLayout } from '../../boxes/finishLayout'
import { beginLayout, fixedFontSize, type LayoutContext, type TemplateOptions } from '../../boxes/layoutContext'
import { widestOf } from '../../boxes/listColumn'
import { cutTitle } from '../../boxes/titles/titleFitting'
import { featuresOfTitles, type LaidOutTitle, parentTitle, subtopicTitle } from '../../boxes/titles/topicTitle'
import type { SlideContent } from '../../content/slideContent'
import type { TopicAttributes } from '../../content/topicContentProvider'
import type { ShapeBox } from '../../records/box'
import { separatorLineBoxId, titleBoxId } from '../../records/boxIds'
import type { SlideDraft } from '../../records/slideDraft'
import { isLandscape } from '../../records/slideGeometry'
import { bestCandidate } from '../../text/probing'
import { pathData } from '../../text/svgMarkup'
import { withoutShortTrailingLine } from '../../text/textFitting'
import type { SlideLayoutVariant } from '../layoutEntry'
import { addSeparatedChildEntrance } from '../presenting/entrances'

//    PARENT
//    ─────────────
//    its only child

export const onlyChildVariant: SlideLayoutVariant<'only-child'> = {
  id: 'only-child',
  layoutTemplateSlide: layoutOnlyChildTemplateSlide,
  generatePresentationalSlide: generateOnlyChildPresentationalSlide,
}

/**
 * Any subtopic after the first is ignored, and an empty list throws, so callers can rely on a
 * topic.
 */
export function onlyChildOf({ subtopics: [child] }: SlideContent): TopicAttributes {
  if (!child) throw new Error('No subtopics found for Only Child layout')
  return child
}

function layoutOnlyChildTemplateSlide(slide: SlideDraft, content: SlideContent, options: TemplateOptions): void {
  // Taken before the layout begins, so a slide without a subtopic fails at once.
  const childTopic = onlyChildOf(content)
  const context = beginLayout(slide, 'only-child', options)
  const { metrics, contentWidth, contentHeight } = context
  const gap = isLandscape(slide) ? metrics.vPaddingSmall : metrics.vPaddingXSmall
  // The gaps are part of the separator's own box, so the three boxes can be stacked without any
  // space between them.
  const separatorHeight = metrics.onlyChildSlideSeparatorLineWidth + 2 * gap
  const parent = layoutOnlyChildParentTitle(context, content.topic)
  const aboveChild = parent.groupBox.bounds.height + separatorHeight
  const child = layoutOnlyChildSubtopicTitle(context, childTopic, contentHeight - aboveChild)
  // As long as the wider title, but no longer than the content's width.
  const separator = makeOnlyChildSeparatorLine(context, Math.min(contentWidth, widestOf([parent, child])), gap)

  // Centres the whole block. On a slide 900 high, a parent of 100, a separator of 44 and a child
  // of 156 leave 600, so the block starts at 300, the separator at 400 and the child at 444.
  const top = (slide.height - aboveChild - child.groupBox.bounds.height) / 2
  const x = metrics.hSlidePadding
  finishLayout(context, {
    boxes: [
      moveTo(parent.groupBox, x, top),
      moveTo(child.groupBox, x, top + aboveChild),
      moveTo(separator, x, top + parent.groupBox.bounds.height),
    ],
    features: featuresOfTitles([parent, child]),
    headerTopic: content.headerTopic,
  })
}

function layoutOnlyChildParentTitle(context: LayoutContext, topic: TopicAttributes): LaidOutTitle {
  // A word too long for the line may break here, where the child's title is instead asked to avoid
  // a short last line.
  const title = parentTitle(context, topic, { maxWidth: context.contentWidth, overflowWrap: 'break-word' })
  return cutTitle(title, fixedFontSize(context, 14), { whole: 2 })
}

function layoutOnlyChildSubtopicTitle(context: LayoutContext, topic: TopicAttributes, maxHeight: number): LaidOutTitle {
  const title = subtopicTitle(context, topic, { maxWidth: context.contentWidth, disallowShortTrailingLine: true })
  const [max, min] = [fixedFontSize(context, 10), fixedFontSize(context, 4)]
  // Looks for a size, starting from the largest, at which the title is no higher than the room
  // left. If none will do, the title goes back to the largest size and is cut, rather than staying
  // whole at the smallest.
  const fitted = bestCandidate([max, min], title.at, trial => trial.groupBox.bounds.height <= maxHeight)
  return fitted
    ? withoutShortTrailingLine(fitted, title.at, trial => trial.textMeasurement)
    : cutTitle(title, max, { whole: 3, cut: 2 })
}

/** With the gaps above and below it. The line is inset, so that its caps stay inside the box. */
function makeOnlyChildSeparatorLine(context: LayoutContext, length: number, gap: number): ShapeBox {
  // With a line of 4, a gap of 20 and a length of 400, the path starts at x 2 and y 22 and runs
  // for 396. Caps of 2 at both ends then reach exactly from 0 to 400.
  const lineWidth = context.metrics.onlyChildSlideSeparatorLineWidth
  return makeShapeBox(context, {
    id: separatorLineBoxId(context.slide.topicId),
    roles: ['separatorLine'],
    bounds: { width: length, height: lineWidth + 2 * gap },
    shapePath: pathData`M${lineWidth / 2} ${gap + lineWidth / 2}l${length - lineWidth} 0`,
    lineWidth,
  })
}

function generateOnlyChildPresentationalSlide(
  slide: SlideDraft,
  content: SlideContent,
  disablesAnimations: boolean,
): void {
  addOnlyChildEnteringAnimations(slide, content)
  placeBackgroundShapes(slide, content, disablesAnimations)
}

/**
 * The line is known by the slide's topic and the title by the child's, so both boxes must have
 * been laid out under these ids.
 */
export function addOnlyChildEnteringAnimations(slide: SlideDraft, content: SlideContent): void {
  addSeparatedChildEntrance(slide, titleBoxId(onlyChildOf(content).id), separatorLineBoxId(slide.topicId))
}
