/*
 * Checks where the children of a 100 by 40 parent come to stand when they are stacked, and how two
 * helpers of the stacking behave by themselves. Sketched children go through the real stacking,
 * and their anchor points are compared as pairs of numbers in the order of the children. The
 * shared options describe a stack that runs down on the right of the parent, and a case passes in
 * only what differs from them. The two tables at the end call the snapping and the crowding helper
 * directly, without a sketched branch.
 */
import { describe, expect, it } from 'vitest'
import type { StackingOptions } from '../../layout/figures/branch'
import { snapOffset } from './baselineSnapping'
import { extraSpacingForCrowdedBranches } from './branchSpacing'
import { stackChildBranches } from './childPlacement'
import { type SketchedTopic, sketchedContext } from './sketchedBranch.fixture'

/**
 * The parent's right edge lies at 50, so the major spacing puts the near edge of the children at
 * 76, and a child 40 wide gets its anchor point at 96.
 */
const OPTIONS: StackingOptions = {
  primaryGrowthDirection: 'right',
  secondaryGrowthDirection: 'down',
  passiveGrowthDirectionForEachChildTopic: 'right',
  majorSpacing: 26,
  minorSpacing: 8,
}

/** The children's anchor points below a parent of 100 by 40. */
function placesOf(children: readonly Omit<SketchedTopic, 'id'>[], options: Partial<StackingOptions> = {}) {
  const topics = children.map((child, index) => ({ id: String(index), ...child }))
  const context = sketchedContext({ size: [100, 40], direction: 'right', children: topics })
  const ids = topics.map(({ id }) => id)
  const offsets = stackChildBranches(context, ids, context.node.nodeOuterBounds, { ...OPTIONS, ...options })
  // Adding 0 turns -0 into 0.
  return Array.from(offsets.values(), ({ x, y }) => [x + 0, y + 0])
}

const small = { size: [40, 20] } as const
const wide = { size: [60, 20] } as const
/** With children of its own on the right. */
const branching = { size: [40, 20], branchBounds: { x: -20, y: -50, width: 200, height: 80 } } as const

describe('stacked children', () => {
  // The first three stacks run across the parent's growth and are centred on its axis: heights of
  // 20 with 8 between put the anchors 28 apart, at -14 and 14. The two columns start at 20 + 26 =
  // 46 instead. The one running up is moved back by its length of 48, so its last child ends
  // nearest to the parent.
  it.each<[string, Partial<StackingOptions>, number[][]]>([
    [
      'below each other on the right',
      {},
      [
        [96, -14],
        [106, 14],
      ],
    ],
    [
      'on the left, from the bottom up',
      {
        primaryGrowthDirection: 'left',
        secondaryGrowthDirection: 'up',
        passiveGrowthDirectionForEachChildTopic: 'left',
      },
      [
        [-96, 14],
        [-106, -14],
      ],
    ],
    [
      'side by side below the parent',
      {
        primaryGrowthDirection: 'down',
        secondaryGrowthDirection: 'right',
        passiveGrowthDirectionForEachChildTopic: 'down',
      },
      [
        [-29, 56],
        [29, 56],
      ],
    ],
    [
      'in a column below the parent, indented',
      { primaryGrowthDirection: 'down', baseIndent: 10 },
      [
        [30, 56],
        [40, 84],
      ],
    ],
    [
      'in a column that ends at the parent',
      { primaryGrowthDirection: 'down', secondaryGrowthDirection: 'up', baseIndent: 10 },
      [
        [30, 84],
        [40, 56],
      ],
    ],
  ])('stand %s', (_name, options, places) => {
    expect(placesOf([small, wide], options)).toEqual(places)
  })

  it('leave room for branches, boundaries and summaries', () => {
    // The bottom insets don't show in the result, because no child follows the second one. The
    // left inset moves both children, as they share the largest indent: 76 + 5 + 20 = 101.
    const framed = { ...small, outerPaddings: { left: 5, top: 7, bottom: 9 }, margins: { top: 1, bottom: 2 } }
    // 80 high, of which 30 below the first anchor; then 8 between the branches, and 7 and 1 before the second.
    expect(placesOf([branching, framed])).toEqual([
      [101, -28],
      [101, 28],
    ])
    // The branch reaches 15 further left than its node. With the nodes lined up, both children
    // have to give way from 96 to 111; with the branch edges lined up, only the reaching one does.
    const reaching = { size: [40, 20], branchBounds: { x: -35, y: -10, width: 55, height: 20 } } as const
    expect(placesOf([small, reaching])[0]).toEqual([111, -14])
    expect(placesOf([small, reaching], { contentAlign: 'branchEdge' })).toEqual([
      [96, -14],
      [111, 14],
    ])
  })

  it('keep a minimum distance between the outer ones', () => {
    // A lone child takes the place of the first one, half the minimum before the axis. Three
    // children span 56 by themselves; the missing 74 is split over two gaps, which makes each step
    // 28 + 37 = 65.
    const options = { minimumBaselineLength: 130 }
    expect(placesOf([small], options)).toEqual([[96, -65]])
    expect(placesOf([small, small, small], options)).toEqual([
      [96, -65],
      [96, 0],
      [96, 65],
    ])
  })

  it('move so that one near the axis lies on it', () => {
    // The middle branch reaches 34 below its anchor point and pushes the third child away, which
    // leaves the middle one 12 off the axis. The whole stack moves by that 12, so the distances
    // within it stay the same.
    const low = { size: [40, 20], branchBounds: { x: -20, y: -10, width: 40, height: 44 } } as const
    const places = placesOf([small, low, small], { thresholdDistanceForBaselineSnapping: 15 })
    // Unmoved, the anchors lie at -40, -12 and 40.
    expect(places.map(([, y]) => y)).toEqual([-28, 0, 52])
    expect(placesOf([small, low, small], { ignoresBaselineSnapping: true })[1]).toEqual([96, -12])
  })

  it('are centred on the points by which they are placed', () => {
    // With the same point on parent and children the effects cancel out: the axis moves down by 6,
    // and 6 is taken off each child's offset again.
    const options: Partial<StackingOptions> = { computeCustomAnchorPoint: () => ({ x: 0, y: 6 }) }
    expect(placesOf([small, small], options)).toEqual([
      [96, -14],
      [96, 14],
    ])
    const parentAlone: Partial<StackingOptions> = {
      computeCustomAnchorPoint: node => (node.nodeView.id === 'parent' ? { x: 0, y: 6 } : null),
    }
    expect(placesOf([small, small], parentAlone)).toEqual([
      [96, -8],
      [96, 20],
    ])
  })
})

// At 12 and 14 two children compete too closely for a required difference of 5, so neither is
// chosen, while 3 beats 9. A distance of exactly 15 is already out of reach.
it.each<[readonly number[], number]>([
  [[-12, 30], -12],
  [[-12, 14], 0],
  [[16, 40], 0],
  [[-15], 0],
  [[14, 3, -9], 3],
  [[], 0],
])('of children at %j, the one at %d goes to the axis', (distances, shift) => {
  expect(snapOffset(distances, 15, 5)).toBe(shift)
})

// The number of branches matters, not just their total length: 7 of 100 going down need nothing,
// although 8 of 75, which are shorter together, get 30.
it.each([
  ['down', 8, 75, 30],
  ['down', 7, 100, 0],
  ['up', 10, 100, 60],
  ['right', 7, 200, 36],
  ['right', 6, 300, 0],
] as const)('%s, %d branches of length %d stand %d further away', (direction, count, length, extra) => {
  const bounds = direction === 'right' ? { width: length, height: 1 } : { width: 1, height: length }
  const ids = Array.from({ length: count }, (_, index) => String(index))
  const figures = new Map(ids.map(id => [id, { branch: { bounds: { x: 0, y: 0, ...bounds } } }]))
  expect(extraSpacingForCrowdedBranches(ids, direction, figures)).toBeCloseTo(extra)
})
