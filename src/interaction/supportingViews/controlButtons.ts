import type { Point } from '../../basics/geometry/point'
import { type Rect, rectOf } from '../../basics/geometry/rect'
import type { GroupView, ShapeView, ViewTransitions } from '../../toolkit/view/viewRecord'
import { scaleFactorForReversedZooming } from '../../toolkit/viewport/viewportMetrics'
import { buttonOutlineViewConfiguration, makeOutlineViewFactory } from './outlines'

/** At this zoom scale and below, buttons would cover the map: they are neither shown nor hit. */
export const MINIMUM_ZOOM_SCALE_FOR_BUTTONS = 0.5

const BUTTON_TRANSITIONS: ViewTransitions = { opacity: { enter: { from: 0, duration: 120, easing: 'easeOut' } } }

/** A picture that fades in and can be pressed. */
export function roundButtonView(id: string, imageId: string, src: string, bounds: Rect): GroupView {
  const { width, height } = bounds
  return {
    id,
    type: 'group',
    subviews: [{ id: imageId, type: 'image', src, width, height }],
    transitions: BUTTON_TRANSITIONS,
    ...rectOf(bounds),
  }
}

/** Around a button of the map itself that is under the pointer. */
export function buttonOutlineView(id: string, bounds: Rect, zoomScale = 1): ShapeView {
  const makeOutline = makeOutlineViewFactory(buttonOutlineViewConfiguration(), scaleFactorForReversedZooming(zoomScale))
  return { ...makeOutline(id, bounds), opacity: 0.8 }
}

/** The rect grown or shrunk so that one point stays where it is. */
export function scaleRectAbout({ x, y, width, height }: Rect, scale: number, fixedPoint: Point): Rect {
  return {
    x: fixedPoint.x + (x - fixedPoint.x) * scale,
    y: fixedPoint.y + (y - fixedPoint.y) * scale,
    width: width * scale,
    height: height * scale,
  }
}
