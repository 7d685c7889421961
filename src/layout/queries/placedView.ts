import type { Vector } from '../../basics/geometry/vector'
import type { ViewRecord } from '../../toolkit/view/viewRecord'

const lastPlacements = new WeakMap<ViewRecord, ViewRecord>()

/**
 * The view moved by a vector. A view that has stayed where it was last time is the very same record, by which the SVG
 * layer knows that there is nothing to draw.
 */
export function placeView(view: ViewRecord, by: Vector): ViewRecord {
  const x = (view.x ?? 0) + by.x
  const y = (view.y ?? 0) + by.y
  if (view.x === x && view.y === y) return view
  const last = lastPlacements.get(view)
  if (last?.x === x && last.y === y) return last
  const placed = { ...view, x, y }
  lastPlacements.set(view, placed)
  return placed
}
