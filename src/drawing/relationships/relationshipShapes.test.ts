/*
 * Checks the routes of seven line shapes through their merged extensions, so the cases also pass
 * through the choice by shape class. `contextOf` builds a small layout context from the few values
 * a case names, and `routeOf` runs the merged `route` hook on it. Most expectations are either
 * exact path texts or properties that must hold for many inputs. The drag cases at the end go
 * round in a circle: they reroute a line, treat the result as the stored points and route it
 * again.
 */
import { describe, expect, it } from 'vitest'
import { seededRandom } from '../../../samples/generated'
import { pathForRect } from '../../basics/geometry/path'
import { walkPath } from '../../basics/geometry/pathWalk'
import { isPointNear, type Point, translate, zeroPoint } from '../../basics/geometry/point'
import { rectCenteredAt } from '../../basics/geometry/rect'
import { mergeLayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { RelationshipContext, RelationshipReroutingContext } from '../../layout/figures/elementContexts'
import type { RelationshipEndFigure } from '../../layout/figures/relationshipFigure'
import type { RelationshipReroutingParameters, RelationshipRoute } from '../../layout/figures/relationshipRoute'
import { RelationshipShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { pathText } from '../pathText.fixture'
import {
  makeRelationshipConnectionShapeForCurved,
  makeRelationshipConnectionShapeForFlexibleCurved,
} from './curvedShapes'
import type { RelationshipRouteInput } from './relationshipEnds'
import {
  makeRelationshipConnectionShapeForAngled,
  makeRelationshipConnectionShapeForFlexibleAngled,
  makeRelationshipConnectionShapeForStraight,
} from './straightShapes'
import {
  makeRelationshipConnectionShapeForFlexibleZigzag,
  makeRelationshipConnectionShapeForZigzag,
} from './zigzagShapes'

/**
 * The class left out has no maker among the extensions merged below, so a case for it is kept from
 * compiling.
 */
type ShapeName = Exclude<keyof typeof RelationshipShapeClass, 'ThreePointCurved'>

const SHAPE_NAMES: readonly ShapeName[] = [
  'Curved',
  'Straight',
  'Angled',
  'Zigzag',
  'FlexibleCurved',
  'FlexibleAngled',
  'FlexibleZigzag',
]

const { relationshipExtensions } = mergeLayoutExtensions([
  makeRelationshipConnectionShapeForCurved(),
  makeRelationshipConnectionShapeForStraight(),
  makeRelationshipConnectionShapeForAngled(),
  makeRelationshipConnectionShapeForZigzag(),
  makeRelationshipConnectionShapeForFlexibleCurved(),
  makeRelationshipConnectionShapeForFlexibleAngled(),
  makeRelationshipConnectionShapeForFlexibleZigzag(),
])

/**
 * The outline is centered on zero, relative to the anchor point: `boxAt(500, 100)` covers x 450 to
 * 550 and y 80 to 120 on the sheet. The id comes from the position alone, so two boxes at the same
 * place share it whatever their sizes.
 */
function boxAt(x: number, y: number, width = 100, height = 40): RelationshipEndFigure {
  const boundingPath = pathForRect(rectCenteredAt(zeroPoint, { width, height }))
  return { endId: `${x},${y}`, anchorPoint: { x, y }, boundingPath, isOutOfScope: false }
}

/**
 * `closeTo` compares to two decimals by default, which absorbs the rounding errors of moved
 * points.
 */
const near = ({ x, y }: Point) => ({ x: expect.closeTo(x), y: expect.closeTo(y) })

/**
 * Stands in for `next` at the end of the chain, so that a shape nobody recognizes fails loudly
 * instead of yielding an undefined route.
 */
const nobodyElse = () => {
  throw new Error('No shape has answered')
}

/**
 * Spreads a flat route input over the places where `routeInputOf` reads it: points in the model
 * attributes, spacings in the view attributes. Without spacings the line touches the outlines,
 * which lets cases state plain edge coordinates. The cast is needed because just a few fields of
 * the real context are filled in.
 */
function contextOf(name: ShapeName, input: Partial<RelationshipRouteInput>): RelationshipContext {
  const {
    sourceEndFigure = boxAt(0, 0),
    targetEndFigure = boxAt(500, 100),
    sourceArrowSpacing = 0,
    targetArrowSpacing = 0,
    ...points
  } = input
  // Null means that the user has stored no such point; what a case gives is spread last and wins.
  const modelAttributes = {
    sourceRefPoint: null,
    targetRefPoint: null,
    controlPoint1: null,
    controlPoint2: null,
    flexibleControlPoints: null,
    ...points,
  }
  const viewAttributes = { connectionShapeClass: RelationshipShapeClass[name], sourceArrowSpacing, targetArrowSpacing }
  // With an empty map, a lookup of the central topic finds nothing.
  return {
    relationshipFigure: { modelAttributes, viewAttributes },
    sheetFigure: { modelAttributes: { centralTopicId: null }, relationshipEndFigureByRelationshipEndId: new Map() },
    sourceEndFigure: () => sourceEndFigure,
    targetEndFigure: () => targetEndFigure,
  } as unknown as RelationshipContext
}

function routeOf(name: ShapeName, input: Partial<RelationshipRouteInput> = {}): RelationshipRoute {
  return relationshipExtensions!.route!(contextOf(name, input), nobodyElse)
}

/**
 * Offsets from the anchor point of their own end. With the target at (500, 100) the second one
 * lies at (350, 100), and the zigzags below put their middle leg halfway between 150 and 350, at x
 * 250.
 */
const bothControlPoints = { controlPoint1: { x: 150, y: 0 }, controlPoint2: { x: -150, y: 0 } }
const withArrows = { sourceArrowSpacing: 4, targetArrowSpacing: 12 }

// Coordinates are checked to two decimals. For `Straight`, the line between the anchor points (0,
// 0) and (500, 100) crosses the edges at (50, 10) and (450, 90); moving those by 4 and 12 along it
// gives (53.92, 10.78) and (438.23, 87.65), whatever the control points say. In `FlexibleAngled`,
// the second control point fixes the target end at (450, 100), and the arrow's 12 are then taken
// along the slope from (250, 0).
it.each<[ShapeName, Partial<RelationshipRouteInput>, string]>([
  ['Curved', bothControlPoints, 'M 54 0 C 150 0, 350 100, 438 100'],
  // Without any points: an S between the lines from anchor point to anchor point.
  ['Curved', {}, 'M 53 12.64 C 151.12 98.86, 348.88 1.14, 440.99 82.08'],
  // The usual S, though it leaves its ends aslant.
  ['Curved', { targetEndFigure: boxAt(200, -200) }, 'M 23.86 -21.04 C 92.13 -39.33, 107.87 -160.67, 168.41 -176.89'],
  // To where the usual S would run along the upper edge of its source.
  ['Curved', { targetEndFigure: boxAt(300, -220) }, 'M 28.88 -23.66 C 67.72 -111.94, 232.28 -108.06, 267.9 -189.02'],
  // Attached to the upper edge, away from the target.
  ['Curved', { sourceRefPoint: { x: 0, y: -20 } }, 'M 3.84 -21.12 C 146.75 -62.81, 339.55 -15.69, 441.33 81.7'],
  // Nearer to its end than the arrow is long.
  ['Curved', { ...bothControlPoints, controlPoint2: { x: -55, y: 0 } }, 'M 54 0 C 150 0, 445 100, 445 100'],
  ['Straight', bothControlPoints, 'M 53.92 10.78 L 438.23 87.65'],
  ['Angled', bothControlPoints, 'M 54 0 L 150 0 L 350 100 L 438 100'],
  ['Zigzag', bothControlPoints, 'M 54 0 L 250 0 L 250 100 L 438 100'],
  ['Zigzag', { targetEndFigure: boxAt(300, -220) }, 'M 54 0 L 150 0 L 150 -220 L 238 -220'],
  ['Zigzag', { sourceRefPoint: { x: 0, y: -20 } }, 'M 0 -24 L 0 -50 L 500 -50 L 500 68'],
  // Between the lines from anchor point to anchor point, as long as those leave the ends by the right sides.
  ['Zigzag', {}, 'M 54 10 L 250 10 L 250 90 L 438 90'],
  ['Zigzag', { targetEndFigure: boxAt(500, 14) }, 'M 54 1.4 L 250 1.4 L 250 12.6 L 438 12.6'],
  // Too close for legs between them, and the way over the top would cross the source.
  [
    'Zigzag',
    { targetEndFigure: boxAt(90, 50), sourceEndFigure: boxAt(0, 0, 260, 40) },
    'M 134 0 L 170 0 L 170 50 L 152 50',
  ],
  // Over the top.
  ['Zigzag', { targetEndFigure: boxAt(90, 50) }, 'M 0 -24 L 0 -50.62 L 90 -50.62 L 90 18'],
  ['FlexibleCurved', bothControlPoints, 'M 54 0 C 150 0, 350 100, 438 100'],
  [
    'FlexibleAngled',
    { ...bothControlPoints, flexibleControlPoints: [{ x: 250, y: 0 }] },
    'M 54 0 L 250 0 L 439.27 94.63',
  ],
  ['FlexibleZigzag', bothControlPoints, 'M 54 0 L 250 0 L 250 100 L 438 100'],
  // Attached where three legs would cross an end.
  [
    'FlexibleZigzag',
    { sourceRefPoint: { x: -50, y: 0 }, targetRefPoint: { x: 0, y: 20 } },
    'M -54 0 L -80 0 L -80 150 L 500 150 L 500 132',
  ],
  [
    'FlexibleZigzag',
    { targetEndFigure: boxAt(200, 0), sourceRefPoint: { x: 0, y: 20 }, targetRefPoint: { x: 0, y: -20 } },
    'M 0 24 L 0 50 L 100 50 L 100 -50 L 200 -50 L 200 -32',
  ],
  // Where it has to go around its own source.
  [
    'FlexibleZigzag',
    { targetEndFigure: boxAt(20, -200), sourceRefPoint: { x: 0, y: 20 } },
    'M 0 24 L 0 50 L 80 50 L 80 -50 L 20 -50 L 20 -168',
  ],
  // Its first leg was moved down and its last one up.
  [
    'FlexibleZigzag',
    {
      ...bothControlPoints,
      flexibleControlPoints: [
        { x: 50, y: 35 },
        { x: 250, y: 35 },
        { x: 250, y: 65 },
        { x: 450, y: 65 },
      ],
    },
    'M 54 0 L 80 0 L 80 35 L 250 35 L 250 65 L 420 65 L 420 100 L 438 100',
  ],
  // And then the leg beside its source towards that.
  [
    'FlexibleZigzag',
    {
      ...bothControlPoints,
      flexibleControlPoints: [
        { x: 65, y: 35 },
        { x: 65, y: 100 },
      ],
    },
    'M 54 0 L 65 0 L 65 100 L 420 100 L 438 100',
  ],
  [
    'FlexibleZigzag',
    {
      ...bothControlPoints,
      flexibleControlPoints: [
        { x: 200, y: 0 },
        { x: 200, y: 60 },
        { x: 300, y: 60 },
      ],
    },
    'M 54 0 L 80 0 L 200 0 L 200 60 L 300 60 L 300 100 L 420 100 L 438 100',
  ],
])('%s with %o', (name, input, path) => {
  // The spacings are spread last, so a row cannot bring its own.
  expect(pathText(routeOf(name, { ...input, ...withArrows }).path)).toBe(path)
})

describe('an end', () => {
  // A boundary around a whole branch; both anchor points lie in it.
  const around = boxAt(0, 0, 900, 600)

  // The boundary reaches from -450 to 450 across and from -300 to 300 down. A target inside it
  // gives only a direction, which is followed on to the edge at x 450. Equal centers give no
  // direction at all, and the line then leaves at the bottom. A stored point 150 above the center
  // lies inside and is pushed out to the edge at -300.
  it.each<[string, Partial<RelationshipRouteInput>, Point]>([
    ['may hold the other end', { targetEndFigure: boxAt(100, 0) }, { x: 450, y: 0 }],
    ['may have the same center as the other one', { targetEndFigure: boxAt(0, 0) }, { x: 0, y: 300 }],
    ['may be larger than its stored point is far', { sourceRefPoint: { x: 0, y: -150 } }, { x: 0, y: -300 }],
  ])('%s', (_name, input, sourcePoint) => {
    expect(routeOf('Straight', { sourceEndFigure: around, ...input }).sourcePoint).toEqual(sourcePoint)
  })

  // The small box covers x 150 to 250, so the closest way is from the right edge of the boundary
  // back to the right edge of the box.
  it('in a boundary is reached from the nearest part of that', () => {
    const input = { sourceEndFigure: around, targetEndFigure: boxAt(200, 0) }
    for (const name of SHAPE_NAMES) {
      const { sourcePoint, targetPoint } = routeOf(name, input)
      expect([sourcePoint.x, targetPoint.x]).toEqual([450, 250])
    }
  })

  // With an empty path there is no edge to cut, and the anchor point itself becomes the end.
  it('may have no outline', () => {
    const point: RelationshipEndFigure = { ...boxAt(500, 100), boundingPath: [] }
    for (const name of SHAPE_NAMES)
      expect(routeOf(name, { targetEndFigure: point }).targetPoint).toEqual({ x: 500, y: 100 })
  })

  // The lower edge is at y 100, below the stored point at 80. The point in use moves to 122, which
  // is beyond the 12 that the arrow takes, so the first stretch keeps its length and its
  // direction.
  it('that has grown over its control point still has the line leave towards it', () => {
    const input = { sourceEndFigure: boxAt(0, 0, 400, 200), controlPoint1: { x: 0, y: 80 }, sourceArrowSpacing: 12 }
    expect(routeOf('Angled', input)).toMatchObject({ sourcePoint: { x: 0, y: 100 }, controlPoint1: { x: 0, y: 122 } })
  })
})

describe('a flexible curve', () => {
  const points = [
    { x: 200, y: 0 },
    { x: 200, y: 80 },
    { x: 350, y: 100 },
  ]

  it.each<[string, readonly Point[], Partial<RelationshipRouteInput>]>([
    ['through one point', points.slice(0, 1), {}],
    [
      'with sharp corners',
      [
        { x: 200, y: -100 },
        { x: 210, y: 200 },
        { x: 220, y: -100 },
      ],
      {},
    ],
    // The line then begins at the very point that leads it out of its end.
    ['with arrows as long as its first and last stretch', points, { sourceArrowSpacing: 15, targetArrowSpacing: 20 }],
    ['through a point twice', [...points, ...points.slice(-1)], { sourceArrowSpacing: 15 }],
  ])('%s is drawn with a handle before, between and after its points', (_name, flexibleControlPoints, arrows) => {
    const route = routeOf('FlexibleCurved', { flexibleControlPoints, ...arrows })
    // Two equal neighbors would be zero apart, and the spline divides by that distance.
    // `withoutRepeats` has to drop them first.
    expect(pathText(route.path)).not.toMatch(/NaN|Infinity/)
    const ends = walkPath(route.path, { cubic: (_start, end) => end })
    for (const point of flexibleControlPoints) expect(ends.some(end => isPointNear(end, point))).toBe(true)
    // Counted by stored points, repeats included: the four of the last case need five handles.
    expect(route.virtualControlPoints).toHaveLength(flexibleControlPoints.length + 1)
  })

  // The negative width draws the same box in the opposite direction. An outward direction taken
  // from the drawing order alone would flip and lead the curve to x 35, inside the box, instead of
  // 15 beyond the edge at 50.
  it('leaves its end at a right angle, whichever way round the outline runs', () => {
    const box = boxAt(0, 0)
    const counterclockwise = pathForRect({ x: 50, y: -20, width: -100, height: 40 })
    const input = { flexibleControlPoints: points, sourceRefPoint: { x: 80, y: 0 } }
    for (const boundingPath of [box.boundingPath, counterclockwise]) {
      const { path } = routeOf('FlexibleCurved', { ...input, sourceEndFigure: { ...box, boundingPath } })
      expect(path[1]).toMatchObject({ cubicTo: { x: 65, y: 0 } })
    }
  })
})

// The seed makes the 2000 cases the same in every run; adding or reordering draws changes the
// later ones. Coordinates are multiples of 10 up to 400, so points often line up, coincide or fall
// inside a box, and `round % 5` covers zero to four stored points.
it('all legs of a zigzag are level or upright, wherever its points are', () => {
  const random = seededRandom(1)
  const point = () => ({ x: Math.round(random() * 40) * 10, y: Math.round(random() * 40) * 10 })
  for (let round = 0; round < 2000; round++) {
    const { path, virtualControlPoints = [] } = routeOf('FlexibleZigzag', {
      sourceEndFigure: boxAt(0, 0),
      targetEndFigure: boxAt(point().x, point().y),
      flexibleControlPoints: Array.from({ length: round % 5 }, point),
      ...withArrows,
    })
    // A leg counts as slanted only if both coordinates change by more than rounding error.
    // `filter` keeps just those legs, so the list must come out empty.
    const slanted = walkPath(path, {
      line: (a, b) => Math.abs(a.x - b.x) > 1e-7 && Math.abs(a.y - b.y) > 1e-7,
    }).filter(Boolean)
    expect(slanted).toEqual([])
    expect(virtualControlPoints.length).toBeGreaterThan(0)
  }
})

it.each([
  [500, 100],
  // Where a line from anchor point to anchor point would run along the upper edge.
  [300, -220],
])('a zigzag to %d,%d starts at its handle, also when its middle leg is moved', (x, y) => {
  const targetEndFigure = boxAt(x, y)
  // Nothing is stored yet, but the route still reports the points it was drawn with. Shifting
  // those sideways imitates a user who drags the upright middle leg; the ends must not follow.
  const fresh = routeOf('FlexibleZigzag', { targetEndFigure })
  const flexibleControlPoints = fresh.flexibleControlPoints!.map(point => translate(point, 20, 0))
  const moved = routeOf('FlexibleZigzag', { targetEndFigure, flexibleControlPoints })
  expect(moved).toMatchObject({ sourcePoint: fresh.sourcePoint, targetPoint: fresh.targetPoint })
  for (const { path, sourcePoint } of [fresh, moved]) expect(path[0]).toEqual({ moveTo: near(sourcePoint) })
  expect(moved.flexibleControlPoints).toEqual(flexibleControlPoints.map(near))
})

// The value is close to the largest double, so doubling it already overflows to infinity. What
// counts is that the call returns at all.
it('a zigzag through a point that is too far away for numbers comes to an end', () => {
  const flexibleControlPoints = [{ x: 1.7e308, y: 40 }]
  expect(routeOf('FlexibleZigzag', { flexibleControlPoints }).path.length).toBeGreaterThan(1)
})

// The target's edge is at x 450, so an arrow of 48 leaves the line ending at 402. A stretch of 4
// must remain before that, heading straight for the target, to give the arrow its direction.
it.each<ShapeName>(['FlexibleCurved', 'FlexibleZigzag'])('%s leaves room for large arrows', name => {
  const flexibleControlPoints = [
    { x: 200, y: 0 },
    { x: 300, y: 60 },
  ]
  const { path } = routeOf(name, { ...bothControlPoints, flexibleControlPoints, targetArrowSpacing: 48 })
  const segments = walkPath(path, { line: (start, end) => [start, end], cubic: (start, end) => [start, end] })
  expect(segments.at(-1)).toEqual([
    { x: 398, y: 100 },
    { x: 402, y: 100 },
  ])
})

// The edges are at y 20 and 30. Moving the end back by the full 12 would put it at 18, behind the
// start, and turn the arrow round; it stops 0.1 after the start instead.
it('between ends closer than the arrow is long, a straight line still points to the target', () => {
  const { path } = routeOf('Straight', { targetEndFigure: boxAt(0, 50), targetArrowSpacing: 12 })
  expect(pathText(path)).toBe('M 0 20 L 0 20.1')
})

describe('dragging a corner of a zigzag', () => {
  // Takes the line as drawn from `points`, applies one drag step with no earlier result, and
  // returns the points to store.
  const reroute = (
    parameters: Partial<RelationshipReroutingParameters>,
    points: Partial<RelationshipRouteInput> = bothControlPoints,
  ) => {
    const context = contextOf('Zigzag', points)
    const relationshipFigure = { ...context.relationshipFigure, route: routeOf('Zigzag', points) }
    const dragContext = { ...context, relationshipFigure, previousResult: null, parameters }
    return relationshipExtensions!.rerouting!(dragContext as RelationshipReroutingContext, nobodyElse)
  }

  // The paths are drawn without arrows, so they begin and end on the outlines. In the first case
  // the corner goes to (200, 10): the middle leg follows to x 200, the source end slides down to y
  // 10, and the target end stays at y 100. In the third the corner is below the source, so the
  // line leaves by the lower edge at y 20 and its middle leg becomes level.
  it.each<[Partial<RelationshipReroutingParameters>, string]>([
    [
      { updatingPointType: 'control-point-1', controlPoint1: { x: 200, y: 10 } },
      'M 50 10 L 200 10 L 200 100 L 450 100',
    ],
    [{ updatingPointType: 'control-point-2', controlPoint2: { x: 400, y: 90 } }, 'M 50 0 L 400 0 L 400 90 L 450 90'],
    [{ updatingPointType: 'control-point-1', controlPoint1: { x: 10, y: 60 } }, 'M 10 20 L 10 60 L 450 60 L 450 100'],
  ])('%o moves the middle leg and the end beside the corner', (parameters, path) => {
    const { virtualControlPoints, ...stored } = reroute(parameters)
    expect(virtualControlPoints).toBeNull()
    expect(pathText(routeOf('Zigzag', stored).path)).toBe(path)
  })

  // No control points are stored, so the drag must fix the corner that was not touched as well.
  // Otherwise the target end would be chosen anew on the next routing. Both corners at x 200 mean
  // that the middle leg is still upright.
  it.each([
    [500, 100],
    // Nearly above each other.
    [1e-9, 300],
  ])('leaves the other end of a line without stored points where it is, at %d,%d', (x, y) => {
    const ends = { targetEndFigure: boxAt(x, y) }
    const { targetPoint } = routeOf('Zigzag', ends)
    const stored = reroute({ updatingPointType: 'control-point-1', controlPoint1: { x: 200, y: 10 } }, ends)
    const route = routeOf('Zigzag', { ...ends, ...stored })
    expect(route).toMatchObject({ targetPoint, controlPoint1: { x: 200, y: 10 }, controlPoint2: { x: 200 } })
  })
})
