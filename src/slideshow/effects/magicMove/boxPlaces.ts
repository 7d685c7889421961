import { type Point, translate, zeroPoint } from '../../../basics/geometry/point'
import { bottomOf, type Rect, rightOf } from '../../../basics/geometry/rect'
import { decomposeTransformList } from '../../../slides/records/transformList'
import { scrollExtentOf } from '../../deck/groupScrolling'
import { BoxView } from '../../views/boxes/boxView'
import { GroupBoxView } from '../../views/boxes/groupBoxView'

// A box that travels leaves its groups: what they do to it must be worked out for its stand-in.

/** The box's own opacity times those of its groups. */
export function effectiveOpacity(view: BoxView): number {
  return (view.box.opacity ?? 1) * (view.superview instanceof BoxView ? effectiveOpacity(view.superview) : 1)
}

/** The nearest group around the view that may hide a part of it. */
export function clippingGroupOf({ superview }: BoxView): GroupBoxView | null {
  if (!(superview instanceof GroupBoxView)) return null
  return superview.box.overflow === undefined || scrollExtentOf(superview.box) ? superview : clippingGroupOf(superview)
}

/** How far the view's clipping group has moved it up or to the left. */
function scrollOffsetsOf(view: BoxView): Point {
  const group = clippingGroupOf(view)
  const axis = group && scrollExtentOf(group.box)?.axis
  return axis ? { ...zeroPoint, [axis]: group.scrollOffset } : zeroPoint
}

export interface ShapePlace {
  /** On the slide, as scrolled. */
  readonly position: Point
  /** A CSS clip that leaves of the shape what its group shows. */
  readonly clipPath: string
}

export function computeShapeClipAndScroll(view: BoxView): ShapePlace {
  const scroll = scrollOffsetsOf(view)
  const rect = translate(view.box.absBounds, -scroll.x, -scroll.y)
  const group = clippingGroupOf(view)?.box
  const axis = group && scrollExtentOf(group)?.axis
  const frame = group?.absBounds ?? rect
  const [top, bottom] = axis === 'y' ? [frame.y - rect.y, bottomOf(rect) - bottomOf(frame)] : [0, 0]
  const [left, right] = axis === 'x' ? [frame.x - rect.x, rightOf(rect) - rightOf(frame)] : [0, 0]
  const cuts = [top, right, bottom, left].map(cut => `${Math.max(cut, 0).toFixed(2)}px`)
  return { position: { x: rect.x, y: rect.y }, clipPath: `inset(${cuts.join(' ')})` }
}

/** The translation that puts a background shape where it shows on the slide. */
export function backgroundShapePositionOf(view: BoxView): Point {
  const { absBounds, transform } = view.box
  const own = decomposeTransformList(transform).translate
  const scroll = scrollOffsetsOf(view)
  return { x: absBounds.x + own.x - scroll.x, y: absBounds.y + own.y - scroll.y }
}

/** The element's rectangle in an ancestor, cut down to what the elements between them leave visible. */
export function visibleOffsetRectWithin(element: HTMLElement, ancestor: Element): Rect {
  const horizontal = { start: element.offsetLeft, end: element.offsetLeft + element.offsetWidth }
  const vertical = { start: element.offsetTop, end: element.offsetTop + element.offsetHeight }
  const leave = (span: typeof horizontal, scroll: number, overflow: string, extent: number, offset: number) => {
    const [least, most] = overflow === 'visible' ? [-Infinity, Infinity] : [0, extent]
    span.start = Math.max(span.start - scroll, least) + offset
    span.end = Math.min(span.end - scroll, most) + offset
  }
  let parent = element.offsetParent
  for (; parent instanceof HTMLElement && parent !== ancestor; parent = parent.offsetParent) {
    const { overflowX, overflowY } = getComputedStyle(parent)
    leave(horizontal, parent.scrollLeft, overflowX, parent.offsetWidth, parent.offsetLeft)
    leave(vertical, parent.scrollTop, overflowY, parent.offsetHeight, parent.offsetTop)
  }
  const [x, y] = [horizontal.start, vertical.start]
  return { x, y, width: horizontal.end - x, height: vertical.end - y }
}
