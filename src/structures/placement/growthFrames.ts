import type { Point } from '../../basics/geometry/point'
import { bottomOf, type Rect, rectOf } from '../../basics/geometry/rect'
import {
  composeTransposers,
  mirroringXTransposer,
  mirroringYTransposer,
  swappingXYTransposer,
  type Transposer,
} from '../../basics/geometry/transposer'
import {
  clockwiseGrowthDirection,
  DEFAULT_PREFERRED_GROWTH_DIRECTIONS,
  DOWNWARD_GROWTH_DIRECTIONS,
  LEFTWARD_GROWTH_DIRECTIONS,
  transposerForGrowthDirection,
  UPWARD_GROWTH_DIRECTIONS,
} from '../../layout/queries/growthDirections'
import type { GrowthDirection, LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'

/** "end" for the side that lies clockwise from a direction, "start" for every other. */
export function structureSideOfDirection(
  direction: LinearGrowthDirection,
  side: LinearGrowthDirection,
): 'start' | 'end' {
  return side === clockwiseGrowthDirection(direction) ? 'end' : 'start'
}

// The frame of each direction, mirrored. Branches on the left side of a map spend their time in the first.
const MIRRORED_FRAMES: Readonly<Record<LinearGrowthDirection, Transposer>> = {
  down: mirroringXTransposer,
  up: mirroringYTransposer,
  right: swappingXYTransposer,
  left: composeTransposers(transposerForGrowthDirection('left'), mirroringXTransposer),
}

/**
 * The frame in which children that follow one another in a direction do so downwards, each growing to the right:
 *
 *     parent's axis ┬──▸ x
 *                   ├─ first child
 *                   ├─ second child
 *                   ▾ y
 */
export function stackFrameFor(secondary: LinearGrowthDirection, passive: LinearGrowthDirection): Transposer {
  return structureSideOfDirection(secondary, passive) === 'end'
    ? MIRRORED_FRAMES[secondary]
    : transposerForGrowthDirection(secondary)
}

/** The point on the axis of growth that lies at a distance past the far edge of a rect. */
export function foldPointBeyond(rect: Rect, direction: LinearGrowthDirection, distance: number): Point {
  const frame = transposerForGrowthDirection(direction)
  return frame.rPoint({ x: 0, y: bottomOf(frame.tRect(rectOf(rect))) + distance })
}

/** The directions that a child may take under a parent that grows in the direction: never back towards it. */
export function childGrowthDirectionsFor(direction: GrowthDirection): readonly LinearGrowthDirection[] {
  switch (direction) {
    case 'up':
      return UPWARD_GROWTH_DIRECTIONS
    case 'down':
      return DOWNWARD_GROWTH_DIRECTIONS
    case 'left':
      return LEFTWARD_GROWTH_DIRECTIONS
    default:
      return DEFAULT_PREFERRED_GROWTH_DIRECTIONS
  }
}
