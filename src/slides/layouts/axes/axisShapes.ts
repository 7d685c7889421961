import type { Point } from '../../../basics/geometry/point'
import type { Size } from '../../../basics/geometry/size'
import { makeShapeBox } from '../../boxes/boxMakers'
import { circlePath, scribblePath } from '../../boxes/dots'
import type { LayoutContext } from '../../boxes/layoutContext'
import type { BoxId, BoxRole, ShapeBox } from '../../records/box'
import {
  fishboneBoxId,
  fishboneHeadBoxId,
  timelineMainLineBoxId,
  timelineTimePointBoxId,
  timelineVerticalLineBoxId,
} from '../../records/boxIds'
import { pathData } from '../../text/svgMarkup'

// The lines of fishbones and timelines. Each stroke starts at the axis, so that it is drawn away from it.

export type Side = 'above' | 'below'

/** Entries come in pairs: one above the axis, one below. */
export function placeOnAxis(index: number): { readonly pair: number; readonly side: Side } {
  return { pair: Math.floor(index / 2), side: index % 2 === 0 ? 'above' : 'below' }
}

export function firstOfPair(index: number): number {
  return index - (index % 2)
}

/** Through the middle of a strip of the size. */
export function makeFishboneSpine(context: LayoutContext, topicId: string, strip: Size): ShapeBox {
  return makeAxis(context, fishboneBoxId(topicId), 'fishbone', strip)
}

/** Through the middle of a strip of the size. */
export function makeTimelineMainLine(context: LayoutContext, topicId: string, strip: Size): ShapeBox {
  return makeAxis(context, timelineMainLineBoxId(topicId), 'timelineMain', strip)
}

function makeAxis(context: LayoutContext, id: BoxId, role: BoxRole, { width, height }: Size): ShapeBox {
  const line = context.metrics.fishboneSlideFishboneLineWidth
  return makeShapeBox(context, {
    id,
    roles: [role],
    bounds: { x: 0, y: (height - line) / 2, width, height: line },
    shapePath: pathData`M${line} ${line / 2}L${width - line} ${line / 2}`,
  })
}

/** The box of a bone that leans so many degrees from the vertical. */
export function boneSizeOf(length: number, degrees: number): Size {
  const angle = (degrees * Math.PI) / 180
  return { width: length * Math.sin(angle), height: length * Math.cos(angle) }
}

/** A bone that leaves the spine at `foot`, and leans to the right. */
export function makeFishboneHead(
  context: LayoutContext,
  topicId: string,
  foot: Point,
  size: Size,
  side: Side,
): ShapeBox {
  const line = context.metrics.fishboneSlideFishboneHeadLineWidth
  const [startY, endY] = side === 'above' ? [size.height, line] : [0, size.height - line]
  return makeShapeBox(context, {
    id: fishboneHeadBoxId(topicId),
    roles: ['fishboneHead'],
    bounds: { x: foot.x, y: foot.y - startY, ...size },
    shapePath: pathData`M${line / 2} ${startY}L${size.width - line / 2} ${endY}`,
  })
}

/** It starts a time point's radius inside its box. */
export function makeTimelineVerticalLine(
  context: LayoutContext,
  topicId: string,
  origin: Point,
  length: number,
  side: Side,
): ShapeBox {
  const { fishboneSlideFishboneHeadLineWidth: line, timelineHeadSlideTimePointRadius: radius } = context.metrics
  const [startY, endY] = side === 'above' ? [length - radius, line] : [radius, length - line]
  return makeShapeBox(context, {
    id: timelineVerticalLineBoxId(topicId),
    roles: ['timelineVertical'],
    bounds: { ...origin, width: line, height: length },
    shapePath: pathData`M${line / 2} ${startY}L${line / 2} ${endY}`,
  })
}

const TIME_POINT_SHAPES = { default: makeDefaultTimePoint, 'hand-drawn': makeHandDrawnTimePoint }

/** Where the vertical line whose box starts at x meets the main line at y. */
export function makeTimePoint(context: LayoutContext, topicId: string, { x, y }: Point, index: number): ShapeBox {
  const { fishboneSlideFishboneHeadLineWidth: line, timelineHeadSlideTimePointRadius: radius } = context.metrics
  return makeShapeBox(context, {
    id: timelineTimePointBoxId(topicId),
    roles: ['timelineTimePoint'],
    bounds: { x: x + line / 2 - radius, y: y - radius, width: 2 * radius, height: 2 * radius },
    shapePath: TIME_POINT_SHAPES[context.slide.timelineTimePointShapeStyle ?? 'default'](radius, index),
  })
}

function makeDefaultTimePoint(radius: number): string {
  return circlePath({ x: radius, y: radius }, radius)
}

/** It is stroked, and leaves room for the pen inside its box. */
function makeHandDrawnTimePoint(radius: number, index: number): string {
  return scribblePath({ x: radius, y: radius }, 0.85 * radius, index)
}
