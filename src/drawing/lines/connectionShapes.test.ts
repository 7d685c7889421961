/*
 * Compares connection lines with expected paths as text, and tests their tapered outlines by
 * geometry. lineOf builds a small context around a parent 100 wide at the origin and a child 20
 * wide at an offset, then hands it to the merged shape function, which answers with a path and,
 * for a tapered line, a fillPath. Some tests pin exact coordinates, one draws the same line in
 * four directions and compares the results, and others flatten the outline to see that the plain
 * line lies inside it. The expected numbers follow from the sizes set in lineOf.
 */
import { describe, expect, it } from 'vitest'
import { zeroInsets } from '../../basics/geometry/insets'
import { mapPathPoints, pathForRect } from '../../basics/geometry/path'
import { polylinesOfPath, walkPath } from '../../basics/geometry/pathWalk'
import { distanceBetween, type Point } from '../../basics/geometry/point'
import { rectCenteredAt } from '../../basics/geometry/rect'
import { type LayoutExtensions, mergeLayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { BranchConnectionShape } from '../../layout/figures/branch'
import type { ConnectionShapeContext } from '../../layout/figures/topicContext'
import type { TopicNode } from '../../layout/figures/topicNode'
import { transposerForGrowthDirection } from '../../layout/queries/growthDirections'
import type { GrowthDirection, LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import { BranchConnectionClass } from '../../toolkit/vocabulary/shapeIds'
import { pathText } from '../pathText.fixture'
import {
  makeTopicConnectionShapeForBight,
  makeTopicConnectionShapeForCurve,
  makeTopicConnectionShapeForElbow,
  makeTopicConnectionShapeForFold,
  makeTopicConnectionShapeForRoundedElbow,
  makeTopicConnectionShapeForRoundedFold,
  makeTopicConnectionShapeForStraight,
} from './connectionShapes'

/**
 * Merging leaves one function for all these classes; the connectionShapeClass in the context
 * decides which maker answers.
 */
const connectionShape = mergeLayoutExtensions([
  makeTopicConnectionShapeForCurve(),
  makeTopicConnectionShapeForStraight(),
  makeTopicConnectionShapeForElbow(),
  makeTopicConnectionShapeForRoundedElbow(),
  makeTopicConnectionShapeForFold(),
  makeTopicConnectionShapeForRoundedFold(),
  makeTopicConnectionShapeForBight(),
] satisfies LayoutExtensions[]).topicExtensions!.connectionShape!

function squareNode(size: number): TopicNode {
  const bounds = rectCenteredAt({ x: 0, y: 0 }, { width: size, height: size })
  return {
    nodeView: bounds,
    nodeOuterBounds: bounds,
    nodeConnectiveAnchorPoint: { x: 0, y: 0 },
    nodeConnectiveBoundingPath: pathForRect(bounds),
    nodeConnectiveBoundingPathExpansion: zeroInsets,
  } as unknown as TopicNode
}

interface Branch {
  readonly shape: keyof typeof BranchConnectionClass
  readonly childOffset: Point
  readonly primary?: GrowthDirection
  readonly passive?: LinearGrowthDirection
  readonly isTapered?: boolean
  /** How far below the child's anchor point the line ends. */
  readonly endsBelow?: number
}

const LINE_WIDTH = 4

/**
 * Works with a partial context, hence the cast: a shape that starts to read another field gets
 * undefined here until it is added. The parent's right edge lies at x = 50, the
 * foldingPointDistance of 10 puts the parting point at 60, and a child at x = 200 begins at 190.
 */
function lineOf(branch: Branch): BranchConnectionShape {
  const { shape, childOffset, primary = 'right', passive = 'right', isTapered, endsBelow = 0 } = branch
  const context = {
    topicFigure: {
      node: squareNode(100),
      layoutFactors: { primaryGrowthDirection: primary },
      viewAttributes: {
        connectionShapeClass: BranchConnectionClass[shape],
        connectionLineWidth: LINE_WIDTH,
        isConnectionLineTapered: isTapered,
        foldingPointDistance: 10,
      },
    },
    childNode: { ...squareNode(20), nodeConnectiveAnchorPoint: { x: 0, y: endsBelow } },
    childOffset,
    childPassiveGrowthDirection: passive,
    arrowSpacing: 0,
    offsetForChildTopicById: new Map([['child', childOffset]]),
  } as unknown as ConnectionShapeContext
  // The second argument is the fallback for a class that no maker handles. Throwing turns such a
  // gap into a failed test instead of an odd path.
  return connectionShape(context, () => {
    throw new Error('No shape has answered')
  })
}

/**
 * Read from the vocabulary, so a class added there joins the loops below and fails in lineOf until
 * its maker is merged in above.
 */
const shapes = Object.keys(BranchConnectionClass) as (keyof typeof BranchConnectionClass)[]

describe('a line to the right', () => {
  // It starts at (50, 0), parts from the others at (60, 0) and ends at (191, 60), within the outline of the child.
  it.each<[keyof typeof BranchConnectionClass, string]>([
    ['Straight', 'M 50 0 L 60 0 L 191 60'],
    ['Elbow', 'M 50 0 L 60 0 L 60 60 L 191 60'],
    ['RoundedElbow', 'M 50 0 L 60 0 L 60 50 Q 60 60, 70 60 L 191 60'],
    ['Fold', 'M 50 0 L 60 0 L 147.33 60 L 191 60'],
    ['RoundedFold', 'M 50 0 L 60 0 L 103.38 39.74 Q 125.5 60, 140.5 60 L 191 60'],
    ['Curve', 'M 50 0 L 60 0 Q 86.2 60, 191 60'],
    ['Bight', 'M 50 0 C 155.75 0, 120.5 60, 191 60'],
  ])('of the class %s', (shape, path) => {
    expect(pathText(lineOf({ shape, childOffset: { x: 200, y: 60 } }).path)).toBe(path)
  })

  it('has a corner no rounder than its legs are long', () => {
    // The corner lies at (60, 4), just 4 from the parting point, so the rounding of 10 is cut to 4
    // on that leg and keeps its full 10 on the other, up to x = 70.
    const nearlyLevel = lineOf({ shape: 'RoundedElbow', childOffset: { x: 200, y: 4 } })
    expect(pathText(nearlyLevel.path)).toBe('M 50 0 L 60 0 L 60 0 Q 60 4, 70 4 L 191 4')
    // With no distance across, the radius is 0 and both ends of the curve fall on the knee at x =
    // 125.5. The path keeps its commands, and none of its numbers may become NaN.
    const level = lineOf({ shape: 'RoundedFold', childOffset: { x: 200, y: 0 } })
    expect(pathText(level.path)).toBe('M 50 0 L 60 0 L 125.5 0 Q 125.5 0, 125.5 0 L 191 0')
  })
})

it.each(shapes)('%s looks the same in all directions', shape => {
  // Takes the offset in the frame where the child lies below, turns it to the real direction with
  // rPoint, and brings the finished paths back with tPoint. The offset of -70 across matters: with
  // 0, a mirrored side would go unnoticed.
  const alongFrame = (direction: LinearGrowthDirection) => {
    const { tPoint, rPoint } = transposerForGrowthDirection(direction)
    const childOffset = rPoint({ x: -70, y: 220 })
    const line = lineOf({ shape, childOffset, primary: direction, passive: direction, isTapered: true })
    return [line.path, line.fillPath!].map(path => pathText(mapPathPoints(tPoint)(path)))
  }
  const downwards = alongFrame('down')
  expect([alongFrame('right'), alongFrame('up'), alongFrame('left')]).toEqual([downwards, downwards, downwards])
})

it('a line from the middle of a map keeps its place beside the others when its child is underlined', () => {
  // The end moves to 60 + 10 = 70 while the start stays at (50, 0), since the shape spreads the
  // starts by childOffset.y, the value that the map of offsets holds too.
  const line = lineOf({ shape: 'Bight', childOffset: { x: 200, y: 60 }, primary: 'radial', endsBelow: 10 })
  expect(pathText(line.path)).toBe('M 50 0 C 155.75 0, 120.5 70, 191 70')
})

describe('to a child beside the direction of growth', () => {
  it.each<[keyof typeof BranchConnectionClass, string]>([
    // The last stretch rises by 30 degrees.
    ['Straight', 'M 0 50 L 0 147.46 L 91 200'],
    ['Elbow', 'M 0 50 L 0 200 L 91 200'],
    ['Bight', 'M 0 50 L 0 200 C 30.33 218.2, 60.67 184.83, 91 200'],
  ])('%s', (shape, path) => {
    // Growing down with a child that faces right makes this a cross connection: the line leaves
    // the bottom edge at (0, 50) and enters the child from its left at (91, 200). For Straight, 91
    // × tan 30° = 52.54, so it turns at 200 − 52.54 = 147.46.
    const line = lineOf({ shape, childOffset: { x: 100, y: 200 }, primary: 'down', passive: 'right' })
    expect(pathText(line.path)).toBe(path)
  })
})

describe('a tapered line', () => {
  const placements: readonly (Omit<Branch, 'shape'> & { readonly name: string })[] = [
    { name: 'from the side', childOffset: { x: 260, y: -140 } },
    { name: 'level', childOffset: { x: 260, y: 0 } },
    { name: 'from the middle of a map', childOffset: { x: -260, y: 140 }, primary: 'radial', passive: 'left' },
    { name: 'beside the direction of growth', childOffset: { x: 100, y: 260 }, primary: 'down' },
  ]

  it.each(shapes.flatMap(shape => placements.map(placement => ({ shape, ...placement }))))(
    '$shape, $name, encloses the plain line and gets as narrow as it',
    ({ name: _name, ...branch }) => {
      const { path, fillPath } = lineOf({ ...branch, isTapered: true })
      const outline = polylinesOfPath(fillPath!, 0, 1)
      expect(outline).toHaveLength(1)
      const [centre] = polylinesOfPath(path, 0, 5)
      // The first and last points lie on the border of the outline, where isInside may say either,
      // so they are left out. Comparing the filtered list with an empty one shows the stray points
      // when it fails.
      expect(centre!.slice(1, -1).filter(point => !isInside(point, outline[0]!))).toEqual([])

      const end = centre!.at(-1)!
      const ends = walkPath(fillPath!, {
        line: (start, end) => [start, end],
        cubic: (start, end) => [start, end],
      }).flat()
      // The outline should be exactly as wide as the line at its end: two corners, each half the
      // width, here 2, away. Neighbouring pieces share their end points, so the Set counts each
      // corner once.
      const cap = ends.filter(point => Math.abs(distanceBetween(point, end) - LINE_WIDTH / 2) < 1e-6)
      expect(new Set(cap.map(({ x, y }) => `${x},${y}`)).size).toBe(2)
    },
  )

  it.each<[keyof typeof BranchConnectionClass, string]>([
    ['Straight', 'M 50 6 L 60 6 L 181 2 L 181 -2 L 60 -6 L 50 -6 Z'],
    ['Elbow', 'M 50 4.8 L 60 4.8 L 181 2 L 181 -2 L 60 -4.8 L 50 -4.8 Z'],
  ])('of the class %s that runs straight on is a band without corners', (shape, text) => {
    const { fillPath } = lineOf({ shape, childOffset: { x: 190, y: 0 }, isTapered: true })
    expect(pathText(fillPath!)).toBe(text)
  })

  it('has an outline only while it is tapered', () => {
    expect(lineOf({ shape: 'Curve', childOffset: { x: 200, y: 60 } }).fillPath).toBeNull()
  })
})

/**
 * Counts how often a ray towards larger x crosses the polygon; an odd count means inside. Starting
 * with the last point as `a` includes the closing edge, so the polygon need not repeat its first
 * point.
 */
function isInside({ x, y }: Point, polygon: readonly Point[]): boolean {
  let inside = false
  let a = polygon.at(-1)!
  for (const b of polygon) {
    // An edge counts when its ends lie on different sides of y, which also rules out level edges
    // and so a division by zero. A corner at exactly y belongs to one side, so two edges that pass
    // through it count once.
    if (a.y > y !== b.y > y && x < a.x + ((b.x - a.x) * (y - a.y)) / (b.y - a.y)) inside = !inside
    a = b
  }
  return inside
}
