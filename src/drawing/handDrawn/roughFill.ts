import type { Path } from '../../basics/geometry/path'
import { polylinesOfPath } from '../../basics/geometry/pathWalk'
import type { Point } from '../../basics/geometry/point'
import { pathCommandOf, roughPolygonFillOps } from './generator'
import { type HandDrawnOptions, LONGEST_SKETCHED_PATH } from './handDrawnOptions'
import { rememberSketches } from './sketchMemory'

/** Distances in view units at which curves are cut into the sides of a polygon. */
const LEAST_SIDE = 1
const CURVE_STEP = 20

/**
 * A hand-drawn fill of the area inside a path: an outline to fill for the fill style "solid", else lines to stroke.
 * Nothing for an empty or absent path.
 */
export function roughFillPath(path: Path | null | undefined, options: HandDrawnOptions): Path {
  return path && path.length > 0 ? rememberedFill(path, options) : []
}

const rememberedFill = /* @__PURE__ */ rememberSketches((path, options) => {
  const polylines = polylinesOfPath(path, LEAST_SIDE, CURVE_STEP)
  // A closed one ends where it began.
  const polygons = path.includes('close') ? polylines.map(points => points.slice(0, -1).reverse()) : polylines
  return polygons.flatMap(polygon => roughPolygonFillOps(withFewerCorners(polygon), options).map(pathCommandOf))
})

function withFewerCorners(polygon: readonly Point[]): readonly Point[] {
  const step = Math.ceil(polygon.length / LONGEST_SKETCHED_PATH)
  return step > 1 ? polygon.filter((_, index) => index % step === 0) : polygon
}
