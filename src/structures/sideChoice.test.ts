/*
 * Checks which rule wins when several could decide the side.
 */
import { expect, it } from 'vitest'
import type { GrowthDirection } from '../toolkit/vocabulary/growthDirection'
import { type Side, sideForSnappingOffsets } from './sideChoice'

// The expected side comes first. The rows follow the order of precedence: what is allowed, the
// user's choice, a one-sided preference, the skeleton, and at last the right side.
it.each<[Side | null, GrowthDirection[], GrowthDirection[], Side | null, Side | null]>([
  ['left', ['left', 'up', 'down'], ['right'], 'right', 'right'],
  [null, ['up', 'down'], ['right'], 'right', 'right'],
  ['right', ['left', 'right'], ['left'], 'right', 'left'],
  ['left', ['left', 'right'], ['left', 'up'], null, 'right'],
  ['left', ['left', 'right'], ['left', 'right'], null, 'left'],
  ['right', ['left', 'right'], [], null, null],
])(
  'goes to %s when %j are allowed and %j preferred, the user chose %s and the skeleton %s',
  (side, allowed, preferred, userSide, skeletonSide) => {
    expect(sideForSnappingOffsets(allowed, preferred, userSide, skeletonSide)).toBe(side)
  },
)
