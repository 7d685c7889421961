/*
 * Checks tree charts by laying out small sheets and reading the resulting figures. The cases cover
 * which class and direction a nested topic ends up with, which classes it is offered, how a sided
 * chart distributes its children, and where the line of a branch-aligned chart starts.
 */
import { describe, expect, it } from 'vitest'
import { boundary, topic } from '../../document/commands/testDocument.fixture'
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import { connectionPointOnNode } from '../../layout/topic/connections/connectionPoints'
import { TreeChartStructureClass } from '../../toolkit/vocabulary/structureClasses'
import { layOutTopics, sheetWith } from '../layOutTopics.fixture'

const { Right, Left, Sided, BranchAlignedLeft, BranchAlignedRight } = TreeChartStructureClass
const { RightBTT, LeftBTT, BranchAlignedLeftBTT, BranchAlignedRightBTT } = TreeChartStructureClass
const DOWNWARD_ORG_CHART = 'org.korva.ui.org-chart.down'

/**
 * Lays out topic a under a root with its own class and returns the figure of a, so that a case can
 * set what the parent permits against what the child asks for. A null class leaves the choice to
 * the parent.
 */
function childWith(
  structureClass: string | null,
  structureClassOfRoot: string,
  ...children: ReturnType<typeof topic>[]
) {
  const a = topic('a', ...children).attrs({ structureClass })
  const root = topic('root', a).attrs({ structureClass: structureClassOfRoot })
  return layOutTopics(sheetWith(root)).get('a')!
}

describe('a topic in a tree chart', () => {
  // The columns are the name, the class of the topic, the class of the root, the class shown and
  // the direction. The last row shows that class and direction can differ: RightBTT stays the
  // shown class although the topic grows down.
  it.each([
    ['follows its parent to the left', null, Left, Left, 'down'],
    ['grows down below one that grows up', null, RightBTT, Right, 'down'],
    ['can grow up by itself', LeftBTT, Right, LeftBTT, 'up'],
    ['stays a tree where its own structure is impossible', 'org.korva.ui.map', Left, Left, 'down'],
    ['grows down where it may not grow up', RightBTT, DOWNWARD_ORG_CHART, RightBTT, 'down'],
  ])('%s', (_name, ownClass, rootClass, shown, direction) => {
    const { extendedAttributes, layoutFactors, supplementaries } = childWith(ownClass, rootClass)
    expect(extendedAttributes.structureFamily).toBe('tree-chart')
    expect(supplementaries.effectiveStructureClass).toBe(shown)
    expect(layoutFactors.primaryGrowthDirection).toBe(direction)
  })

  it('is offered every form, and both orientations where both are possible', () => {
    const free = childWith(LeftBTT, Right).supplementaries
    // The first entry is the topic's current class, LeftBTT, in the place of the plain Left.
    expect(free.availableMinorStructureClasses).toEqual([LeftBTT, Right, Sided, BranchAlignedLeft, BranchAlignedRight])
    expect(free.availableSubMinorStructureClasses).toEqual([Left, LeftBTT])
    // Below the downward chart the upward form drops out, which leaves a single orientation.
    expect(childWith(RightBTT, DOWNWARD_ORG_CHART).supplementaries.availableSubMinorStructureClasses).toEqual([Right])
  })
})

it('a sided chart alternates, but keeps together what a boundary holds', () => {
  const sidesOf = (...boundaries: ReturnType<typeof boundary>[]) => {
    const root = topic('root', ...Array.from('abcd', id => topic(id))).attrs({ structureClass: Sided })
    const { branch, computedStyle } = layOutTopics(sheetWith(root.boundaries(boundaries))).get('root')!
    expect(computedStyle.lineClass).toBe('org.korva.branchConnection.elbow')
    // Offsets are relative to the root, so the sign of x tells the side.
    return Array.from(branch.offsetForChildTopicById.values(), ({ x }) => (x > 0 ? 'right' : 'left'))
  }
  expect(sidesOf()).toEqual(['right', 'left', 'right', 'left'])
  // The boundary holds a, b and c, as both indexes count. They share the side of a, and d takes
  // the opposite one.
  expect(sidesOf(boundary('around', 0, 2))).toEqual(['right', 'right', 'right', 'left'])
})

// dx and dy give the corner as signs, with y growing downwards: -1 and 1 mean the lower left.
it.each([
  [BranchAlignedLeft, 'down', -1, 1],
  [BranchAlignedRight, 'down', 1, 1],
  [BranchAlignedLeftBTT, 'up', -1, -1],
  [BranchAlignedRightBTT, 'up', 1, -1],
] as const)('the line of %s starts at a corner, and the children stand beside it', (structureClass, way, dx, dy) => {
  // The shape of the lines moves nothing.
  const tapered: LayoutExtensions = { topicExtensions: { viewAttributes: { isConnectionLineTapered: () => true } } }
  const root = topic('a long root', topic('first'), topic('next')).attrs({ structureClass })
  const { node, branch, viewAttributes } = layOutTopics(sheetWith(root), tapered).get('a long root')!
  const { width, height } = node.nodeView
  const start = connectionPointOnNode(node, way)
  const { connectionLineWidth, nodeBorderLineWidth } = viewAttributes
  // Moves the start so that the outer edge of the line lies half a border width beyond the side of
  // the node, however thick the line is. With a line of 4 and a border of 2 the start moves in by
  // 1.
  const inwards = (connectionLineWidth - nodeBorderLineWidth) / 2
  expect(start.x).toBeCloseTo(dx * (width / 2 - inwards))
  expect(start.y).toBeCloseTo((dy * height) / 2)

  const [first] = [...branch.offsetForChildTopicById.values()]
  const nearEdgeOfFirst = first!.x + dx * 25
  // The children stand on the inner side of the line: for a start at x = -50 with dx = -1 and
  // spacings of 20 together, the near edge is expected at -30.
  expect(nearEdgeOfFirst).toBeCloseTo(start.x - dx * (branch.majorSpacing + branch.arrowSpacing))
})
