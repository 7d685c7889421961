import { controlBoundsOfPath } from '../../basics/geometry/pathWalk'
import { doRectsIntersect, isRect, type Rect } from '../../basics/geometry/rect'
import type { Rgba } from '../color/rgba'
import type { GroupView, LineDrawing, ShapeView, ViewPatch, ViewRecord } from './viewRecord'

export function isGroupView(view: ViewRecord): view is GroupView {
  return view.type === 'group'
}

export function isShapeView(view: ViewRecord): view is ShapeView {
  return view.type === 'shape'
}

/**
 * Calls `before` on a view ahead of its subviews and `after` behind them. A callback that answers "break" ends the
 * whole walk, which then answers "break" itself.
 */
export function walkViewTree(
  view: ViewRecord,
  before: (view: ViewRecord) => unknown,
  after?: (view: ViewRecord) => unknown,
): 'break' | undefined {
  if (before(view) === 'break') return 'break'
  if (isGroupView(view)) {
    for (const subview of view.subviews) {
      if (walkViewTree(subview, before, after) === 'break') return 'break'
    }
  }
  return after?.(view) === 'break' ? 'break' : undefined
}

/** Rewrites a tree from the leaves up. Subtrees that `rewrite` leaves alone stay the very same records. */
export function mapViewTree(view: ViewRecord, rewrite: (view: ViewRecord) => ViewRecord): ViewRecord {
  if (!isGroupView(view)) return rewrite(view)
  let changed = false
  const subviews = view.subviews.map(subview => {
    const mapped = mapViewTree(subview, rewrite)
    if (mapped !== subview) changed = true
    return mapped
  })
  return rewrite(changed ? { ...view, subviews } : view)
}

/** Where the view with an id lies in the coordinates of `root`; the zero rect when the tree doesn't hold it. */
export function relativeRectOfSubview(id: string, root: ViewRecord): Rect {
  return (root.id === id ? rectFrom(root, 0, 0) : findBelow(id, root, 0, 0)) ?? { x: 0, y: 0, width: 0, height: 0 }
}

function findBelow(id: string, parent: ViewRecord, x: number, y: number): Rect | null {
  if (!isGroupView(parent)) return null
  for (const view of parent.subviews) {
    const viewX = x + (view.x ?? 0)
    const viewY = y + (view.y ?? 0)
    const found = view.id === id ? rectFrom(view, viewX, viewY) : findBelow(id, view, viewX, viewY)
    if (found) return found
  }
  return null
}

function rectFrom(view: ViewRecord, x: number, y: number): Rect {
  return { x, y, width: view.width ?? 0, height: view.height ?? 0 }
}

/** Whether something of the view may be seen in the area. A view without a frame may be anywhere. */
export function mayShowIn(area: Rect, view: ViewRecord): boolean {
  return !isRect(view) || view.width === 0 || view.height === 0 || doRectsIntersect(area, view)
}

/** Whether a patch is meant for the view (or for the same view as another patch). */
function isPatchFor(patch: ViewPatch, view: ViewPatch): boolean {
  return patch.id === view.id && patch.type === view.type
}

/**
 * The fields of `patch` laid over those of `view`, which may be a patch itself. Of two records that don't belong
 * together the first one stays; of one that is missing, the other.
 */
export function mergeViewPatch<View extends ViewPatch>(view: View, patch: ViewPatch | null | undefined): View
export function mergeViewPatch<View extends ViewPatch>(
  view: View | null | undefined,
  patch: ViewPatch | null | undefined,
): View | ViewPatch | null
export function mergeViewPatch(
  view: ViewPatch | null | undefined,
  patch: ViewPatch | null | undefined,
): ViewPatch | null {
  if (!view || !patch) return view ?? patch ?? null
  return isPatchFor(patch, view) ? { ...view, ...patch } : view
}

/** The view with the patch laid over it when the patch is meant for it, else the view itself. */
export function applyViewPatch<View extends ViewRecord>(view: View, patch: ViewPatch | null | undefined): View {
  return mergeViewPatch(view, patch)
}

/** A line drawing in one color: filled where the line is an outline of its own, else stroked. */
export function shapeViewForLine(
  id: string,
  drawing: LineDrawing,
  color: Rgba | null,
  defaultLineWidth: number,
): ShapeView {
  const isFilled = drawing.kind === 'fill'
  return {
    id,
    type: 'shape',
    path: drawing.path,
    fillColor: isFilled ? color : null,
    strokeColor: isFilled ? null : color,
    lineWidth: drawing.lineWidth ?? defaultLineWidth,
    ...(drawing.lineCap !== undefined && { lineCap: drawing.lineCap }),
    ...(drawing.dashArray !== undefined && { dashArray: drawing.dashArray }),
  }
}

/** The bounds of all points of the path, grown by the line width where the shape has a stroke; null for no path. */
export function boundsOfShapeView(view: ShapeView): Rect | null {
  const bounds = controlBoundsOfPath(view.path)
  if (!bounds || !view.strokeColor || !view.lineWidth) return bounds
  return {
    x: bounds.x - view.lineWidth,
    y: bounds.y - view.lineWidth,
    width: bounds.width + 2 * view.lineWidth,
    height: bounds.height + 2 * view.lineWidth,
  }
}
