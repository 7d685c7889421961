/*
 * Builds the pieces that both summary variants put together: the title, the one-line subtopic
 * titles and the group of brace strokes. The variants decide on positions and paths, while ids,
 * roles, margins and font sizes are set here. The stroke ids given during layout are the ones
 * looked up later for the entrance, so the two have to stay in step.
 */
import type { Size } from '../../../basics/geometry/size'
import { makeGroupBox, makeShapeBox } from '../../boxes/boxMakers'
import type { LayoutContext } from '../../boxes/layoutContext'
import { cutTitle } from '../../boxes/titles/titleFitting'
import {
  type LaidOutTitle,
  parentTitle,
  subtopicTitle,
  type TopicTitle,
  type TopicTitleOptions,
} from '../../boxes/titles/topicTitle'
import type { TopicAttributes } from '../../content/topicContentProvider'
import type { GroupBox, ShapeBox } from '../../records/box'
import { summaryBottomBraceBoxId, summaryBraceShapeBoxId, summaryTopBraceBoxId, titleBoxId } from '../../records/boxIds'
import { findBoxById, requireBox } from '../../records/boxTree'
import type { Slide } from '../../records/slide'
import type { FontSizeRange } from '../../text/probing'

// What a summary slide is made of, in landscape and in portrait.

/** A tap on it leads to the summary topic's own slide. */
export function summaryTitle(context: LayoutContext, topic: TopicAttributes, options: TopicTitleOptions): TopicTitle {
  // `options` comes last, so a caller can replace the margin and the tap request as well as add
  // limits.
  return parentTitle(context, topic, {
    markerRightMargin: context.metrics.summarySlideTopicMarkerRightMargin,
    requestForHit: { kind: 'present', topicId: topic.id },
    ...options,
  })
}

export function summaryTitleSizes({ metrics }: LayoutContext): FontSizeRange {
  // Largest first; callers take the pair apart in this order.
  return [metrics.summarySlideTopicMaxFontSize, metrics.summarySlideTopicMinFontSize]
}

/** Each in one line. */
export function layoutSummarisedTitles(
  context: LayoutContext,
  topics: readonly TopicAttributes[],
  options: TopicTitleOptions,
): LaidOutTitle[] {
  const { summarySlideSubtopicMarkerRightMargin: markerRightMargin, summarySlideSubtopicFontSize } = context.metrics
  // The result keeps the order of `topics`, which callers rely on when they take the first or the
  // last title. The font size is fixed, so a long title is cut and not set smaller.
  return topics.map(topic =>
    cutTitle(subtopicTitle(context, topic, { markerRightMargin, ...options }), summarySlideSubtopicFontSize, {
      whole: 1,
    }),
  )
}

type Stroke = Pick<ShapeBox, 'bounds' | 'shapePath'>

/**
 * The bounds of a stroke are relative to the group, and its path is relative to the stroke's own
 * bounds. Leave out `bottom` for a drawing with a single stroke.
 */
export function makeSummaryBraceGroup(context: LayoutContext, bounds: Size, top: Stroke, bottom?: Stroke): GroupBox {
  const { topicId } = context.slide
  const lineWidth = context.metrics.summarySlideLineStrokeWidth
  const make = (id: string, stroke: Stroke) =>
    makeShapeBox(context, { id, roles: ['curlyBrace'], lineWidth, ...stroke })
  return makeGroupBox(context, {
    id: summaryBraceShapeBoxId(topicId),
    roles: ['curlyBraceGroup'],
    bounds,
    children: [
      make(summaryTopBraceBoxId(topicId), top),
      ...(bottom ? [make(summaryBottomBraceBoxId(topicId), bottom)] : []),
    ],
    overflow: 'visible',
  })
}

/** The boxes that enter one after another. */
export function summaryBoxesOf({ boxes, topicId }: Slide) {
  // A slide without a title or a top stroke breaks the layout's promise, hence `requireBox`. The
  // bottom stroke is optional and may come back empty.
  return {
    title: requireBox(findBoxById(boxes, titleBoxId(topicId))),
    top: requireBox(findBoxById(boxes, summaryTopBraceBoxId(topicId))),
    bottom: findBoxById(boxes, summaryBottomBraceBoxId(topicId)),
  }
}
