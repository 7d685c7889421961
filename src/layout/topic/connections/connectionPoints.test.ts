/*
 * Checks where connection lines start and end on a node and where the fold button goes, with
 * rectangular outlines centered on zero so that the expected numbers can be worked out by hand.
 */
import { describe, expect, it } from 'vitest'
import { zeroInsets } from '../../../basics/geometry/insets'
import { pathForRect } from '../../../basics/geometry/path'
import type { Point } from '../../../basics/geometry/point'
import { rectCenteredAt } from '../../../basics/geometry/rect'
import {
  type ConnectableNode,
  childConnectionEndPoint,
  connectionPointOnNode,
  foldButtonCenterBelow,
} from './connectionPoints'

/**
 * The defaults have no expansion and no preferred points; fields are spread last, so a test can
 * replace any of them.
 */
function nodeOfSize(width: number, height: number, fields: Partial<ConnectableNode> = {}): ConnectableNode {
  return {
    nodeConnectiveAnchorPoint: { x: 0, y: 0 },
    nodeConnectiveBoundingPath: pathForRect(rectCenteredAt({ x: 0, y: 0 }, { width, height })),
    nodeConnectiveBoundingPathExpansion: zeroInsets,
    ...fields,
  }
}

function expectNear(actual: Point, expected: Point): void {
  expect(actual.x).toBeCloseTo(expected.x, 5)
  expect(actual.y).toBeCloseTo(expected.y, 5)
}

describe('connection points', () => {
  // To the right, the crossing at 50 plus the anchor's 2 plus the expansion of 1 gives 53.
  // Upwards, -20 plus 5 minus the top expansion of 3 gives -18.
  it.each([
    ['right', { x: 53, y: 5 }],
    ['left', { x: -49, y: 5 }],
    ['up', { x: 2, y: -18 }],
    ['down', { x: 2, y: 31 }],
  ] as const)('lie on the %s side, pushed out by the expansion', (direction, expected) => {
    const node = nodeOfSize(100, 40, {
      nodeConnectiveAnchorPoint: { x: 2, y: 5 },
      nodeConnectiveBoundingPathExpansion: { left: 1, top: 3, right: 1, bottom: 6 },
    })
    expectNear(connectionPointOnNode(node, direction), expected)
  })

  it('are found on nodes of any width', () => {
    expectNear(connectionPointOnNode(nodeOfSize(6000, 40), 'right', 4), { x: 3004, y: 0 })
  })

  it('are where the shape prefers them', () => {
    const node = nodeOfSize(100, 40, {
      nodeConnectiveAnchorPoint: { x: 0, y: 10 },
      nodePreferredConnectionPoints: { left: { x: -20, y: 5 } },
    })
    // The preferred point is relative to the anchor: (-20, 5) plus (0, 10), then 1 further left.
    // The right side has no preferred point and uses the crossing at 50.
    expectNear(connectionPointOnNode(node, 'left', 1), { x: -21, y: 15 })
    expectNear(connectionPointOnNode(node, 'right', 1), { x: 51, y: 10 })
  })

  it('are missing on an outline that does not surround its anchor', () => {
    const node = nodeOfSize(0, 0, { nodeConnectiveBoundingPath: pathForRect({ x: 10, y: 10, width: 5, height: 5 }) })
    // The outline has bounds, but the search along y = 0 passes above it. The empty path in the
    // next case has no bounds at all, and both end in the same error.
    expect(() => connectionPointOnNode(node, 'right')).toThrow('Layout: Failed to find connection point for topic')
    expect(() => connectionPointOnNode({ ...node, nodeConnectiveBoundingPath: [] }, 'right')).toThrow('Failed to find')
  })

  it('of a child face its parent, and leave room for an arrow', () => {
    const child = nodeOfSize(100, 40)
    // The child grows to the right, so its left edge at 200 - 50 = 150 faces the parent. Without
    // an arrow the line runs on to 151; with a spacing of 8 it stops at 142.
    expectNear(childConnectionEndPoint({ x: 200, y: 30 }, child, 'right', 0), { x: 151, y: 30 })
    expectNear(childConnectionEndPoint({ x: 200, y: 30 }, child, 'right', 8), { x: 142, y: 30 })
  })

  it('put the fold button past the node, or past the line where that starts further out', () => {
    const node = { nodeOuterBounds: { x: -50, y: -20, width: 100, height: 60 } }
    // The node's right edge is at 50, so a start at 48 gives 50 + 12 and a start at 55 gives 55 +
    // 12. Downwards the edge is at 40.
    expectNear(foldButtonCenterBelow({ x: 48, y: 3 }, node, 'right', 12), { x: 62, y: 3 })
    expectNear(foldButtonCenterBelow({ x: 55, y: 3 }, node, 'right', 12), { x: 67, y: 3 })
    expectNear(foldButtonCenterBelow({ x: 1, y: 20 }, node, 'down', 12), { x: 1, y: 52 })
  })
})
