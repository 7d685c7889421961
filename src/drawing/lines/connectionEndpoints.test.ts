/*
 * Checks where branch lines start, part and end, with numbers worked out from a node of 180 by 60
 * around the origin. The first group calls the functions for start points in the middle of a map
 * directly. The second sends a cut-down context through branchConnectionEndpoints, so it also
 * covers the choice between the radial way and the way from one side, and what takes the place of
 * the defaults.
 */
import { describe, expect, it } from 'vitest'
import { insetsOf } from '../../basics/geometry/insets'
import { pathForRect } from '../../basics/geometry/path'
import type { Point } from '../../basics/geometry/point'
import { rectCenteredAt } from '../../basics/geometry/rect'
import type { TopicSupplementaries } from '../../layout/figures/topicFigure'
import type { TopicNode } from '../../layout/figures/topicNode'
import {
  branchConnectionEndpoints,
  type EndpointsContext,
  radialConnectionStartPoint,
  spreadRadialStartPoint,
} from './connectionEndpoints'

const nodeRect = { x: -90, y: -30, width: 180, height: 60 }

describe('from the middle of a map', () => {
  // The reach is two thirds of 90, so 60, and holds for heights below 100. At 600 the hyperbola
  // gives 59.9 * 3045 / 29950 + 0.1 = 6.19.
  it.each<[string, Point, boolean, Point]>([
    ['near children from two thirds of the way to the side', { x: 300, y: -99 }, false, { x: 60, y: 0 }],
    ['far ones from near the middle', { x: 300, y: 600 }, false, { x: 6.19, y: 0 }],
    ['and the same on the left', { x: -300, y: 600 }, true, { x: -6.19, y: 0 }],
  ])('lines leave for %s', (_name, end, isLeft, start) => {
    const point = radialConnectionStartPoint(nodeRect, end, isLeft)
    expect([point.x, point.y]).toEqual([expect.closeTo(start.x, 6), start.y])
  })

  it('several lines leave the side one below the other, in the order of the children', () => {
    const offsets = new Map<string, Point>([
      ['lowest', { x: 200, y: 80 }],
      ['highest', { x: 200, y: -80 }],
      ['middle', { x: 200, y: 0 }],
      ['elsewhere', { x: -200, y: 10 }],
    ])
    // Level but for rounding.
    const startFor = (y: number, x = 190) => spreadRadialStartPoint(nodeRect, { x, y: y + 1e-9 }, offsets)
    // With three children on the right the gap is min(55 / 4, 3) = 3, centred on the middle: -3, 0
    // and 3. The added 1e-9 is within the tolerance; an exact comparison would find no child, and
    // the index -1 would put all three lines at -6.
    expect([startFor(-80), startFor(0), startFor(80)]).toEqual([
      { x: 90, y: -3 },
      { x: 90, y: 0 },
      { x: 90, y: 3 },
    ])
    // A lone child on its side has index 0 of 1, so its line leaves at the middle whatever its
    // height.
    expect(startFor(10, -190)).toEqual({ x: -90, y: 0 })
  })
})

describe('the parting of the lines', () => {
  const parent = {
    nodeView: nodeRect,
    nodeOuterBounds: { ...nodeRect, width: 200 },
    nodeConnectiveAnchorPoint: { x: 0, y: 5 },
    nodeConnectiveBoundingPath: pathForRect(nodeRect),
    nodeConnectiveBoundingPathExpansion: insetsOf(1),
  }
  // Reaches from -20 to 20, so at an offset of 300 its near edge lies at 280, which is the end
  // point without arrows.
  const childBounds = rectCenteredAt({ x: 0, y: 0 }, { width: 40, height: 20 })

  function endpointsOf(changes: {
    readonly node?: Partial<TopicNode>
    readonly primaryGrowthDirection?: string
    readonly supplementaries?: Partial<TopicSupplementaries>
    readonly arrowSpacing?: number
  }) {
    const { node, primaryGrowthDirection = 'right', arrowSpacing = 0, supplementaries } = changes
    const context = {
      topicFigure: {
        node: { ...parent, ...node },
        layoutFactors: { primaryGrowthDirection },
        viewAttributes: { foldingPointDistance: 12 },
      },
      childNode: {
        nodeConnectiveAnchorPoint: { x: 0, y: 0 },
        nodeConnectiveBoundingPath: pathForRect(childBounds),
        nodeConnectiveBoundingPathExpansion: insetsOf(1),
      },
      childOffset: { x: 300, y: 50 },
      childPassiveGrowthDirection: 'right',
      arrowSpacing,
      offsetForChildTopicById: new Map(),
      supplementaries,
    } as unknown as EndpointsContext
    const { startPoint, divergencePoint, endPoint } = branchConnectionEndpoints(context)
    // A missing divergence point stays null, so that the table can tell it from a point.
    return [startPoint, divergencePoint, endPoint].map(point => point && [point.x, point.y])
  }

  // The usual start is the node's edge at 90 plus 1 of expansion, and the lines part at the outer
  // edge of 110 plus the folding distance of 12. Arrows move the end from 280 to 271, by one more
  // than their spacing of 8. A preferred point is relative to the anchor, so its height of 20
  // becomes 25.
  it.each<[string, Parameters<typeof endpointsOf>[0], readonly unknown[]]>([
    [
      'lies beyond the labels of the node',
      {},
      [
        [91, 5],
        [122, 5],
        [280, 50],
      ],
    ],
    [
      'leaves room for arrows',
      { arrowSpacing: 8 },
      [
        [91, 5],
        [122, 5],
        [271, 50],
      ],
    ],
    [
      'is the middle of the fold button',
      {
        supplementaries: {
          foldButtonGroup: {
            foldButtonConnectionStartPoint: { x: 92, y: 6 },
            foldButtonConnectionEndPoint: { x: 130, y: 6 },
          } as TopicSupplementaries['foldButtonGroup'],
        },
      },
      [
        [92, 6],
        [130, 6],
        [280, 50],
      ],
    ],
    ['is missing in a map', { primaryGrowthDirection: 'radial' }, [[60, 0], null, [280, 50]]],
    [
      'is there in a map whose topic asks for lines from one point',
      { primaryGrowthDirection: 'radial', node: { nodePreferredConnectionPoints: { right: { x: 90, y: 20 } } } },
      [
        [91, 25],
        [122, 25],
        [280, 50],
      ],
    ],
  ])('%s', (_name, changes, points) => {
    expect(endpointsOf(changes)).toEqual(points)
  })
})
