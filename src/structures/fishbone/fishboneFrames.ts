import {
  halfTurnTransposer,
  identityTransposer,
  mirroringXTransposer,
  mirroringYTransposer,
  type Transposer,
} from '../../basics/geometry/transposer'
import type { Vector } from '../../basics/geometry/vector'
import { transposerForSide } from '../../layout/queries/growthDirections'
import type { GrowthDirection } from '../../toolkit/vocabulary/growthDirection'

// A fishbone is computed as if its head lay on the left and all bones above the backbone:
//
//              ┌──────┐
//              │ bone │
//              └──────┘
//                  ╱── sub-bone
//                 ╱── sub-bone
//     ┌──────┐   ╱
//     │ head ├──┴──────────
//     └──────┘  joint

/** Bones make an angle of 60 degrees with the backbone. */
export const SLANT = 1 / Math.sqrt(3)

/** The way along the line of a bone for a depth towards the backbone: it leads back towards the head. */
export function fishboneSlantPoint(depth: number): Vector {
  return { x: -depth * SLANT, y: depth }
}

/** The frame in which the backbone grows to the right. */
export function headFrameFor(backbone: GrowthDirection): Transposer {
  return transposerForSide(backbone === 'left' ? 'left' : 'right')
}

/** The frame in which the backbone grows to the right, and a bone on the given side of it stands above. */
export function boneFrameFor(backbone: GrowthDirection, lane: GrowthDirection | undefined): Transposer {
  if (lane === 'down') return backbone === 'left' ? halfTurnTransposer : mirroringYTransposer
  return backbone === 'left' ? mirroringXTransposer : identityTransposer
}
