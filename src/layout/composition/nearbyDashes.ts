import type { Path } from '../../basics/geometry/path'
import { stretchesOfPath } from '../../basics/geometry/pathStretches'
import { controlBoundsOfPath } from '../../basics/geometry/pathWalk'
import { translate } from '../../basics/geometry/point'
import { doRectsIntersect, type Rect } from '../../basics/geometry/rect'
import type { ShapeView, ViewRecord } from '../../toolkit/view/viewRecord'
import { boundsOfShapeView } from '../../toolkit/view/viewTree'

// The browser cuts a whole line into its dashes for every tile that it paints. A line across a map of thousands of
// topics has thousands of them, most of them far outside of the window.

/** About how long the pieces are of which a long line is drawn where it comes near the window. */
const STRETCH_LENGTH = 2400

interface NearbyPart {
  readonly area: Rect
  readonly view: ViewRecord
}

const lastNearbyParts = new WeakMap<ViewRecord, NearbyPart>()

/**
 * The view without the dashes of long lines that lie far outside of the area, which is in the coordinates around the
 * view. A view without long dashed lines, and one that is asked for the same area again, stays the very same record.
 */
export function withNearbyDashes(view: ViewRecord, area: Rect): ViewRecord {
  if (!hasLongDashes(view)) return view
  const last = lastNearbyParts.get(view)
  if (last?.area === area) return last.view
  const nearby = cutDashes(view, area)
  lastNearbyParts.set(view, { area, view: nearby })
  return nearby
}

function cutDashes(view: ViewRecord, area: Rect): ViewRecord {
  if (!hasLongDashes(view)) return view
  const ownArea = translate(area, { x: -(view.x ?? 0), y: -(view.y ?? 0) })
  if (view.type === 'group') return { ...view, subviews: view.subviews.map(subview => cutDashes(subview, ownArea)) }
  return view.type === 'shape' ? { ...view, path: nearbyPathOf(view, ownArea) } : view
}

/** By the list of subviews, which stays when the view is moved. */
const groupsWithLongDashes = new WeakMap<readonly ViewRecord[], boolean>()

function hasLongDashes(view: ViewRecord): boolean {
  if (view.transform) return false
  if (view.type === 'shape') return isLongDashedLine(view)
  if (view.type !== 'group') return false
  const known = groupsWithLongDashes.get(view.subviews)
  if (known !== undefined) return known
  const found = view.subviews.some(hasLongDashes)
  groupsWithLongDashes.set(view.subviews, found)
  return found
}

function isLongDashedLine(view: ShapeView): boolean {
  if (!view.dashArray?.length || !view.strokeColor || view.fillColor || view.fillTile) return false
  const bounds = controlBoundsOfPath(view.path)
  return bounds !== null && bounds.width + bounds.height > 2 * STRETCH_LENGTH
}

interface Stretch {
  readonly path: Path
  readonly bounds: Rect
}

const stretchesByPath = new WeakMap<Path, readonly Stretch[]>()

/**
 * The stretches are the same wherever the window is, and each begins where the dashes begin anew: so none of them moves
 * while the map is scrolled.
 */
function nearbyPathOf(line: ShapeView, area: Rect): Path {
  let stretches = stretchesByPath.get(line.path)
  if (!stretches) {
    stretches = stretchesOf(line)
    stretchesByPath.set(line.path, stretches)
  }
  return stretches.flatMap(({ path, bounds }) => (doRectsIntersect(bounds, area) ? path : []))
}

function stretchesOf(line: ShapeView): readonly Stretch[] {
  const { path, dashArray } = line
  // An odd list is repeated once before dashes and gaps begin anew.
  const period = (dashArray ?? []).reduce((sum, length) => sum + length, 0) * ((dashArray ?? []).length % 2 ? 2 : 1)
  return stretchesOfPath(path, period * Math.ceil(STRETCH_LENGTH / period)).flatMap(stretch => {
    const bounds = boundsOfShapeView({ ...line, path: stretch })
    return bounds ? [{ path: stretch, bounds }] : []
  })
}
