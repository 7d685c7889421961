import type { Point } from '../../basics/geometry/point'
import type { Rect } from '../../basics/geometry/rect'
import {
  composeTransposers,
  halfTurnTransposer,
  identityTransposer,
  mirroringXTransposer,
  mirroringYTransposer,
  swappingXYTransposer,
  type Transposer,
} from '../../basics/geometry/transposer'

/** The corner or side of a rect at which a handle sits. */
export type ResizeDirection = keyof typeof handles

// x and y are shares of the rect's width and height.
const handles = {
  'up-left': { x: 0, y: 0, cursor: 'nwse-resize' },
  up: { x: 0.5, y: 0, cursor: 'ns-resize' },
  'up-right': { x: 1, y: 0, cursor: 'nesw-resize' },
  left: { x: 0, y: 0.5, cursor: 'ew-resize' },
  right: { x: 1, y: 0.5, cursor: 'ew-resize' },
  'down-left': { x: 0, y: 1, cursor: 'nesw-resize' },
  down: { x: 0.5, y: 1, cursor: 'ns-resize' },
  'down-right': { x: 1, y: 1, cursor: 'nwse-resize' },
}

export function cornerPointOfRectFor(direction: ResizeDirection, { x, y, width, height }: Rect): Point {
  return { x: x + handles[direction].x * width, y: y + handles[direction].y * height }
}

export function resizeCursorForDirection(direction: ResizeDirection): string {
  return handles[direction].cursor
}

/** The frame in which the corner is the lower right one, so that resizing is written once; null for a side. */
export function resizeAnchorForCornerDirection(direction: ResizeDirection): Transposer | null {
  return cornerFrames[direction] ?? null
}

/** The frame in which the side is the lower one; null for a corner. */
export function resizeAnchorForSideDirection(direction: ResizeDirection): Transposer | null {
  return sideFrames[direction] ?? null
}

type Frames = Readonly<Partial<Record<ResizeDirection, Transposer>>>

const cornerFrames: Frames = {
  'up-left': halfTurnTransposer,
  'up-right': mirroringYTransposer,
  'down-left': mirroringXTransposer,
  'down-right': identityTransposer,
}

const sideFrames: Frames = {
  down: identityTransposer,
  up: mirroringYTransposer,
  right: swappingXYTransposer,
  left: composeTransposers(swappingXYTransposer, mirroringYTransposer),
}
