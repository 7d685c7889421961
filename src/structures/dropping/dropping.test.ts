/*
 * Checks drop targets and indicators together on small sketched topics, for stacked children and
 * for children on two sides of an axis. The children are placed by the real stacking functions or
 * at fixed offsets, then targets are computed and an indicator is made for every target. The
 * general cases demand that the indicator's middle lies on no topic and that the indicator touches
 * its region. The special cases pin exact numbers for the ends of a stack and for a childless
 * topic.
 */
import { describe, expect, it } from 'vitest'
import { inset, insetsOf } from '../../basics/geometry/insets'
import { controlBoundsOfPath } from '../../basics/geometry/pathWalk'
import { type Point, translate } from '../../basics/geometry/point'
import { centerOf, doRectsIntersect, isPointInside, type Rect } from '../../basics/geometry/rect'
import type { DropTarget } from '../../layout/figures/branch'
import type { BranchContext, DropIndicatorContext } from '../../layout/figures/topicContext'
import { oppositeGrowthDirection } from '../../layout/queries/growthDirections'
import type { GroupView } from '../../toolkit/view/viewRecord'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import { stackChildBranches } from '../placement/childPlacement'
import { stackSidedChildren } from '../placement/sidedBranch'
import { type SketchedTopic, sketchedContext } from '../placement/sketchedBranch.fixture'
import { dropIndicatorForBranch } from './dropIndicators'
import { computeDropTargetsForBranch } from './dropTargets'
import { computeSidedDropTargets, dropIndicatorForSidedBranch } from './sidedDropping'

/**
 * The context without a drop target: targets are computed from it first, and each is added when
 * its indicator is made.
 */
type Context = BranchContext & Omit<DropIndicatorContext, 'dropTarget'>
type Offsets = ReadonlyMap<string, Point>

/** The context of a finished topic of 100 by 40 whose children have been placed. */
function placedContext(
  direction: LinearGrowthDirection,
  children: readonly SketchedTopic[],
  place: (context: Context) => Offsets,
) {
  // The sketch is built twice. Placing needs a context to measure the children in, and the offsets
  // it returns then go into a second context, which stands for the finished topic.
  const sketch = { size: [100, 40], direction, children } as const
  return sketchedContext({ ...sketch, branch: { offsetForChildTopicById: place(sketchedContext(sketch)) } })
}

/**
 * Relies on the node being the last subview, behind the lines. The failure names the problem if
 * that order or the type of the view changes.
 */
function indicatorRect(indicator: GroupView): Rect {
  const node = indicator.subviews.at(-1)
  const bounds = node?.type === 'shape' ? controlBoundsOfPath(node.path) : null
  if (bounds === null) throw new Error('The indicator has no node')
  return bounds
}

/** Every indicator must have its middle in a gap between the topics, and touch the region of its target. */
function expectIndicatorsInGaps(
  context: Context,
  targets: readonly DropTarget[],
  indicatorFor: (context: DropIndicatorContext) => GroupView,
): void {
  const { topicFigure, sheetFigure, node } = context
  // Child views have coordinates of their own, so each is moved by its offset into those of the
  // parent, where indicators and regions lie.
  const nodes = Array.from(topicFigure.branch.offsetForChildTopicById, ([id, offset]) => {
    const { x, y, width, height } = sheetFigure.topicFigureByTopicId.get(id)!.node.nodeView
    return translate({ x, y, width, height }, offset)
  })
  for (const dropTarget of targets) {
    const indicator = indicatorRect(indicatorFor({ ...context, dropTarget }))
    // Just the middle is tested, so an indicator may overlap a topic at its edge. Comparing the
    // list with an empty one shows the covering rectangles when a case fails.
    const coveredTopics = [node.nodeView, ...nodes].filter(rect => isPointInside(centerOf(indicator), rect))
    expect(coveredTopics, dropTarget.drop.id).toEqual([])
    // The region grows by one unit on each side, so an indicator that merely touches its edge
    // still counts.
    const region = inset(dropTarget.region, insetsOf(-1))
    expect(doRectsIntersect(indicator, region), dropTarget.drop.id).toBe(true)
  }
}

/**
 * Both groups of tests place these three children, which makes four slots.
 */
const ids = ['a', 'b', 'c']

describe('among stacked children', () => {
  // The first four rows stack across the growth direction, the next two along it, and the last one
  // against it, back towards the node. These are the cases which the region code tells apart.
  it.each<[LinearGrowthDirection, LinearGrowthDirection, LinearGrowthDirection]>([
    ['right', 'down', 'right'],
    ['left', 'up', 'left'],
    ['down', 'right', 'down'],
    ['up', 'right', 'up'],
    ['down', 'down', 'right'],
    ['up', 'up', 'left'],
    ['down', 'up', 'right'],
  ])(
    'growing %s, following one another %s, there is a place before each and behind the last',
    (primary, secondary, passive) => {
      // The same directions go to the placement, the targets and the indicator; if they differed,
      // the frames would no longer match.
      const stacking = {
        primaryGrowthDirection: primary,
        secondaryGrowthDirection: secondary,
        passiveGrowthDirectionForEachChildTopic: passive,
      }
      const children: SketchedTopic[] = ids.map(id => ({ id, size: [60, 20] }))
      const context = placedContext(primary, children, sketched =>
        stackChildBranches(sketched, ids, sketched.node.nodeView, {
          ...stacking,
          majorSpacing: 26,
          // So wide that the indicator has room between two children.
          minorSpacing: 52,
          baseIndent: 10,
        }),
      )
      const targets = computeDropTargetsForBranch(context, stacking)
      // Pins the order as well: the targets come slot by slot, and slot 3 is the one behind the
      // last of three children.
      expect(targets.map(({ drop }) => drop)).toEqual(
        [0, 1, 2, 3].map(index => ({ id: `parent:${index}`, parentTopicId: 'parent', insertionIndex: index })),
      )
      expectIndicatorsInGaps(context, targets, indicatorContext =>
        dropIndicatorForBranch(indicatorContext, ids, primary, secondary, passive),
      )
    },
  )

  it('the first place reaches beyond the first child, the last beyond the last', () => {
    // Sideways the region runs from the node's edge at 50 to the child's far side at 96 + 20 =
    // 116, so it is 66 wide.
    const offsets = new Map([['a', { x: 96, y: 0 }]])
    const context = placedContext('right', [{ id: 'a', size: [40, 20], outerPaddings: { bottom: 7 } }], () => offsets)
    // The child reaches from -10 to 10, with 7 more of padding below. Before it, the region starts
    // at -10 - 30 = -40; behind it, it ends at 10 + 7 + 30 = 47. Both meet in the middle of the
    // child.
    expect(computeDropTargetsForBranch(context).map(({ region }) => region)).toEqual([
      { x: 50, y: -40, width: 66, height: 40 },
      { x: 50, y: 0, width: 66, height: 47 },
    ])
    // Where the structure wants more distance, the second child will stand that much further away.
    const [, last] = computeDropTargetsForBranch(context, { minimumBaselineLength: 130 })
    // A single child has no distance between first and last, so all of the 130 is missing: 47 +
    // 130 = 177.
    expect(last?.region.height).toBe(177)
    // That far apart they may already be where the user has put them, in whatever order.
    const freely = new Map([
      ['a', { x: 96, y: 60 }],
      ['b', { x: 96, y: -70 }],
    ])
    const children = ['a', 'b'].map((id): SketchedTopic => ({ id, size: [40, 20] }))
    const apart = placedContext('right', children, () => freely)
    // The anchors at 60 and -70 are 130 apart, so nothing is missing although the last child
    // stands above the first. Its region runs from its middle at -70 to -60 + 30 = -30, a height
    // of 40.
    expect(computeDropTargetsForBranch(apart, { minimumBaselineLength: 130 }).at(-1)?.region.height).toBe(40)
  })

  it('a topic without children takes the first one in front of it', () => {
    const context = placedContext('left', [], () => new Map())
    // The prefix and the first index are what a structure passes for one of its sides; both must
    // show up in the drop, even without children.
    const [target, ...others] = computeDropTargetsForBranch(context, { idPrefix: 'side:', firstChildIndex: 2 })
    expect(others).toEqual([])
    expect(target).toEqual({
      drop: { id: 'side:parent-childless', parentTopicId: 'parent', insertionIndex: 2 },
      region: { x: -96, y: -50, width: 46, height: 100 },
    })
    const indicator = dropIndicatorForBranch({ ...context, dropTarget: target! }, [], 'left', 'down', 'left')
    // The near edge lies at -(50 + 26) = -76, and the indicator extends 50 further to the left,
    // centered on the axis.
    expect(indicatorRect(indicator)).toEqual({ x: -126, y: -9, width: 50, height: 18 })
    // The names carry the prefixed id of the target, so indicators on different sides do not
    // clash. No arrow views are expected for this sketch.
    expect(indicator.subviews.map(({ id }) => id)).toEqual([
      'topic-drop-indicator-connection-line:side:parent-childless',
      'topic-drop-indicator-node:side:parent-childless',
    ])
  })
})

describe('among children on two sides of an axis', () => {
  // Stacking across the axis is missing from the rows because the two-sided targets reject it. The
  // last row covers a stack that runs towards the node.
  it.each<[LinearGrowthDirection, LinearGrowthDirection]>([
    ['down', 'down'],
    ['right', 'right'],
    ['down', 'up'],
  ])('growing %s, following one another %s, there is a place before each and behind the last', (primary, secondary) => {
    // The side has to be perpendicular to the axis. The second child gets the opposite one, so the
    // three alternate.
    const side = primary === 'right' ? 'up' : 'right'
    const children: SketchedTopic[] = [
      { id: 'a', size: [60, 20], side },
      { id: 'b', size: [60, 20], side: oppositeGrowthDirection(side) },
      { id: 'c', size: [60, 20], side },
    ]
    const context = placedContext(primary, children, sketched =>
      stackSidedChildren(sketched, ids, sketched.node.nodeView, {
        primaryGrowthDirection: primary,
        secondaryGrowthDirection: secondary,
        majorSpacing: 60,
        minorSpacing: 60,
        baseIndent: 26,
      }),
    )
    // The indent is the same as in the placement. It counts for the second row, where half the
    // node's height is 20 and the regions therefore reach out to 26.
    const targets = computeSidedDropTargets(context, { secondaryGrowthDirection: secondary, baseIndent: 26 })
    expect(targets.map(({ drop }) => drop.insertionIndex)).toEqual([0, 1, 2, 3])
    expectIndicatorsInGaps(context, targets, indicatorContext =>
      dropIndicatorForSidedBranch(indicatorContext, ids, primary, secondary, side, { baseIndent: 26 }),
    )
  })
})
