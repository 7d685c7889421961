/*
 * Checks the stacking of children on two sides of an axis, from the single offsets up to a whole
 * branch, and the choice of a side for each child. Most cases sketch children with a fixed side,
 * stack them below a 100 by 40 parent and compare the anchor points in the order of the children.
 * The sides depend on each other, since a node on one side must start behind the last anchor point
 * on the other. The final test needs no sketch, as sides are shared out from ids and ranges alone.
 */
import { describe, expect, it } from 'vitest'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import {
  computeSidedChildOffsets,
  type SidedStackingOptions,
  sidesForChildrenByAllocation,
  stackSidedChildren,
} from './sidedBranch'
import { type SketchedTopic, sketchedContext } from './sketchedBranch.fixture'

/**
 * Children start at 20 + 30 = 50 below the parent's anchor point and 20 away from the axis, so a
 * first node of 60 by 20 on the right lands at (50, 60).
 */
const OPTIONS: SidedStackingOptions = {
  primaryGrowthDirection: 'down',
  secondaryGrowthDirection: 'down',
  majorSpacing: 30,
  minorSpacing: 10,
  baseIndent: 20,
}

/** The children's anchor points below a parent of 100 by 40. */
function placesOf(children: readonly Omit<SketchedTopic, 'id'>[], options: Partial<SidedStackingOptions> = {}) {
  const topics = children.map((child, index) => ({ id: String(index), ...child }))
  const context = sketchedContext({ size: [100, 40], direction: 'down', children: topics })
  const ids = topics.map(({ id }) => id)
  const offsets = stackSidedChildren(context, ids, context.node.nodeView, { ...OPTIONS, ...options })
  return Array.from(offsets.values(), ({ x, y }) => [x + 0, y + 0])
}

const onTheRight = { size: [60, 20], side: 'right' } as const
const onTheLeft = { size: [40, 20], side: 'left' } as const

describe('children on two sides of an axis', () => {
  it('start behind the branch before them on their side and the node before them on the other', () => {
    const high = { ...onTheRight, branchBounds: { x: -30, y: -10, width: 200, height: 70 } }
    expect(placesOf([high, onTheLeft, onTheRight])).toEqual([
      [50, 60],
      // The node begins 10 below the anchor of the first.
      [-40, 80],
      // 60 to the end of the first branch, 10 between, 10 to the anchor.
      [50, 140],
    ])
  })

  it('take the room that summaries need from the second on', () => {
    // The top margin of 5 is left out for the first child on a side. The second stands at 60 + 10
    // + 10 + 7 for the end of the first, plus 5 + 10 for its own margin and half height: 102.
    const summed = { ...onTheRight, margins: { top: 5, bottom: 7 } }
    expect(placesOf([summed, summed]).map(([, y]) => y)).toEqual([60, 102])
  })

  it('end at the topic when they run back towards it', () => {
    // The order turns around: the last child comes nearest to the topic, and its node begins at
    // 50, where a stack running down would start.
    expect(placesOf([onTheRight, onTheLeft], { secondaryGrowthDirection: 'up' })).toEqual([
      [50, 80],
      [-40, 60],
    ])
  })

  it('need a direction along the axis, and sides across it', () => {
    // The direction is checked before the sides, but only once there is a child: an empty list
    // returns early without an error.
    expect(() => placesOf([onTheRight], { primaryGrowthDirection: 'right' })).toThrow(
      'Illegal Arguments: secondaryGrowthDirection(down) is NOT allowed when computing topic offsets in a "Sided Topic Branch" with primaryGrowthDirection(right).',
    )
    expect(() => placesOf([{ size: [40, 20], side: 'down' }])).toThrow(
      'Illegal Arguments: passiveGrowthDirectionForChildTopicById contains direction other than "right" or "left".',
    )
  })

  it('keep the major spacing from the axis in the branch of a topic', () => {
    const context = sketchedContext({
      size: [100, 40],
      direction: 'right',
      children: [{ ...onTheRight, id: 'a', side: 'up' }],
    })
    const spacings = { majorSpacing: 26, minorSpacing: 8, arrowSpacing: 0 }
    // The secondary direction has to be passed in, because the default of down would be
    // perpendicular to a topic growing right and throw. The major spacing counts twice here: 50 +
    // 26 + 30 = 106 along the axis, and 26 + 10 = 36 away from it.
    const { offsetForChildTopicById, bounds } = computeSidedChildOffsets(context, {
      spacings,
      secondaryGrowthDirection: 'right',
    })
    expect(offsetForChildTopicById.get('a')).toEqual({ x: 106, y: -36 })
    expect(bounds).toBe(context.node.nodeView)
  })
})

it('sides alternate, but one boundary or summary stays on one side', () => {
  const range = (starts: boolean, ends: boolean) => [{ id: 'range', starts, ends }]
  const sidesOf = (boundaries: ReadonlyMap<string, ReturnType<typeof range>>, summaries: typeof boundaries) => {
    const sides = sidesForChildrenByAllocation(['a', 'b', 'c', 'd'], boundaries, summaries, 'up')
    return [...sides.values()] satisfies LinearGrowthDirection[]
  }
  const overBandC = new Map([
    ['b', range(true, false)],
    ['c', range(false, true)],
  ])
  // This range shares only c with the other one, yet together they tie b, c and d into one group,
  // which takes a single turn in the alternation.
  const overCandD = new Map([
    ['c', range(true, false)],
    ['d', range(false, true)],
  ])
  expect(sidesOf(new Map(), new Map())).toEqual(['up', 'down', 'up', 'down'])
  expect(sidesOf(overBandC, new Map())).toEqual(['up', 'down', 'down', 'up'])
  expect(sidesOf(overBandC, overCandD)).toEqual(['up', 'down', 'down', 'down'])
})
