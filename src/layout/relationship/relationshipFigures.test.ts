/*
 * Checks relationships at two levels. The first tests lay out a whole small sheet and read the
 * finished figures: which relationships show, where their lines, titles and clips lie, and what
 * their bounds are. The rest call the geometry helpers directly with plain rects and points, so
 * that each expected number can be worked out by hand.
 */
import { expect, test } from 'vitest'
import { pathForRect } from '../../basics/geometry/path'
import { zeroPoint } from '../../basics/geometry/point'
import { type Rect, rectCenteredAt } from '../../basics/geometry/rect'
import type { SheetPatch } from '../../document/repository/patches'
import { createRepositoryFromPatch } from '../../document/repository/transaction'
import type { LayoutExtensions } from '../extensions/layoutExtensions'
import type { RelationshipFigure } from '../figures/relationshipFigure'
import type { SheetFigure } from '../figures/sheetFigure'
import { makeTestLayout, sheetOf } from '../sheet/layoutOnce.fixture'
import { dominantAxisOffsetOnFigure, sideOfPointOnFigure, snapVectorToAxis } from './endSides'
import { fallbackRelationshipControlPoints } from './fallbackControlPoints'
import { defaultRelationshipRerouting } from './relationshipRoute'

/**
 * The given members replace those of SHEET whole, so a test that passes only relationships keeps
 * its topics and its zone.
 */
function layOut(sheet: Partial<SheetPatch>, extensions: readonly LayoutExtensions[] = []): SheetFigure {
  const repository = createRepositoryFromPatch({ sheets: [{ ...SHEET, ...sheet }] })
  return makeTestLayout(extensions).layOut({ sheet: sheetOf(repository) })
}

const relationship = (id: string, source: string, target: string, title?: string) => ({
  id,
  source: { id: source },
  target: { id: target },
  title,
})

// Boxes of 26 by 32 around their anchor points.
const SHEET = {
  id: 'sheet',
  topicOverlapping: 'overlap',
  rootTopic: {
    id: 'root',
    title: 'a',
    children: [{ id: 'parent', branchState: 'folded', children: [{ id: 'hidden' }] }],
    detachedChildren: [
      { id: 'right', title: 'b', position: { x: 500, y: 0 } },
      { id: 'zoned', title: 'c', position: { x: 1000, y: 0 } },
    ],
  },
  zones: [{ id: 'zone', position: { x: 950, y: -50 }, size: { width: 100, height: 100 }, items: [{ id: 'zoned' }] }],
}

/**
 * Throws for a missing figure, so that a relationship that isn't shown fails with its id rather
 * than on a later property access.
 */
function relationshipIn(figure: SheetFigure, id = 'r'): RelationshipFigure {
  const found = figure.relationshipFigureByRelationshipId.get(id)
  if (!found) throw new Error(`No relationship ${id}`)
  return found
}

test('relationships are shown between visible ends, zones included', () => {
  const figure = layOut({
    relationships: [
      relationship('to zone', 'root', 'zone'),
      relationship('to topic', 'root', 'right'),
      relationship('to hidden', 'root', 'hidden'),
    ],
  })
  // The root has a figure, but its child 'parent' is folded, so 'hidden' doesn't show and the
  // third relationship drops out. The others keep their order.
  expect(figure.visibleRelationships).toEqual(['to zone', 'to topic'])
  expect([...figure.relationshipFigureByRelationshipId.keys()]).toEqual(['to zone', 'to topic'])
  // The zone spans x 950 to 1050 and the line comes in at y 0, so it ends in the middle of the
  // left edge.
  expect(relationshipIn(figure, 'to zone').route.targetPoint).toEqual({ x: 950, y: 0 })
})

test('without a shape, a relationship is a straight line that its title interrupts', () => {
  const { route, anchorPoint, title, connection } = relationshipIn(
    layOut({ relationships: [relationship('r', 'root', 'right', 'four')] }),
  )
  // Half a box is 13 wide: the line leaves the root at 0 + 13 and reaches the other topic at 500 -
  // 13. The arrow spacings are 0 and shorten nothing.
  expect(route.path).toEqual([{ moveTo: { x: 13, y: 0 } }, { lineTo: { x: 487, y: 0 } }])
  // Halfway between 13 and 487.
  expect(anchorPoint).toEqual({ x: 250, y: 0 })
  expect(title.titleView).toMatchObject({ x: -14, y: -11, width: 28, height: 22 })
  // Views are measured from the anchor point: -238 is x 12 on the sheet, one unit before the line
  // starts, and 476 is its length of 474 with a unit at either end.
  expect(connection.connectionView).toMatchObject({ x: -238, y: -1, width: 476, height: 2 })
  // The clip, unlike the views, is in sheet coordinates: 250 - 238 = 12 for the line and 250 - 14
  // = 236 for the title.
  expect(connection.connectionContentView.clipPath).toEqual([
    ...pathForRect({ x: 12, y: -1, width: 476, height: 2 }),
    ...pathForRect({ x: 236, y: -11, width: 28, height: 22 }),
  ])
  const untitled = relationshipIn(layOut({ relationships: [relationship('r', 'root', 'right')] }))
  expect(untitled.connection.connectionContentView.clipPath).toBeNull()
  // The title text view still gets the fallback text, though the model has no title.
  expect(untitled.title.titleTextView.content).toEqual([{ text: 'Relationship' }])
})

test.each<[string, LayoutExtensions['relationshipExtensions']]>([
  ['no line', { connectionLine: () => null }],
  [
    'an arrow without points',
    { connectionLine: () => null, connectionTargetArrow: () => ({ kind: 'fill', path: [] }) },
  ],
])('the bounds of a relationship with %s are those of its title', (_name, relationshipExtensions) => {
  // These ends stand far to the right of the root, so bounds that start at -14 show that they are
  // measured from the anchor point and not from the sheet's origin.
  const figure = relationshipIn(
    layOut({ relationships: [relationship('r', 'right', 'zoned', 'four')] }, [{ relationshipExtensions }]),
  )
  expect(figure.connection.connectionView).toMatchObject({ x: 0, y: 0, width: 0, height: 0 })
  expect(figure.bounds).toEqual({ x: -14, y: -11, width: 28, height: 22 })
})

/**
 * The center is at (50, 20). Being right of x 0, it sends a curve to an end straight below around
 * the right side.
 */
const SOURCE: Rect = { x: 0, y: 0, width: 100, height: 40 }

// In one column, the bulge is the larger of 66 + 50 and 0.75 × 100, so 116, and half the width of
// 100 makes it 166. Beside each other, the rise is 0.618 × 200 = 123.6, and half the height of 40
// makes it 143.6. Ends on one line move apart by a quarter of their height, 10 each way.
test.each<[string, Rect, ReturnType<typeof fallbackRelationshipControlPoints>]>([
  [
    'around the side of ends in one column',
    { ...SOURCE, y: 100 },
    {
      controlPoint1: { x: 166, y: 0 },
      controlPoint2: { x: 166, y: 0 },
      sourceRefPoint: { x: 50, y: 0 },
      targetRefPoint: { x: 50, y: 0 },
    },
  ],
  [
    'over the top of ends beside each other',
    { ...SOURCE, x: 200 },
    {
      controlPoint1: { x: 0, y: -143.6 },
      controlPoint2: { x: 0, y: -143.6 },
      sourceRefPoint: { x: 0, y: -20 },
      targetRefPoint: { x: 0, y: -20 },
    },
  ],
  [
    'apart from each other where they would meet in one line',
    { ...SOURCE, x: 40 },
    {
      controlPoint1: { x: 166, y: -10 },
      controlPoint2: { x: 166, y: 10 },
      sourceRefPoint: { x: 50, y: -10 },
      targetRefPoint: { x: 50, y: 10 },
    },
  ],
  [
    'around the side to which the target lies',
    { x: 0, y: 100, width: 60, height: 40 },
    {
      controlPoint1: { x: -166, y: 0 },
      controlPoint2: { x: -126, y: 0 },
      sourceRefPoint: { x: -50, y: 0 },
      targetRefPoint: { x: -30, y: 0 },
    },
  ],
  ['as it will where it would cross the upper end', { x: 110, y: 150, width: 100, height: 40 }, null],
  ['as it will between a wide end and a narrow one below it', { x: -150, y: 150, width: 400, height: 40 }, null],
  ['as it will between ends far from each other', { ...SOURCE, x: 400 }, null],
])('a curve without points of its own runs %s', (_name, target, expected) => {
  // The three nulls have different causes. Left edges 110 apart and right edges 150 apart both
  // exceed the column tolerance of 80, which leaves only the way over the top, and that runs
  // through the source. Edges 400 apart are beyond the limit of 300, so no course is tried.
  expect(fallbackRelationshipControlPoints(SOURCE, target)).toEqual(expected)
})

test('a curve takes the other side only where the central topic is in its way', () => {
  const sideWithCentralTopicAt = (x: number) =>
    fallbackRelationshipControlPoints(SOURCE, { ...SOURCE, y: 100 }, () => ({ x, y: 40, width: 200, height: 60 }))
      ?.sourceRefPoint.x
  // The curve on the right swings out to x 187 at half height, y 70. A central topic from x 300 on
  // leaves it clear; one from 150 to 350 covers that point, and the curve goes left.
  expect([sideWithCentralTopicAt(300), sideWithCentralTopicAt(150)]).toEqual([50, -50])
})

test('a curve between small ends beside each other runs over their top', () => {
  const smallEnd = { x: 0, y: 0, width: 30, height: 20 }
  // Edges 50 apart count as one column, so both sides are tried first. To the right the curve
  // would cross the target and to the left the source, which leaves the top.
  expect(fallbackRelationshipControlPoints(smallEnd, { ...smallEnd, x: 50 })).toMatchObject({
    sourceRefPoint: { x: 0, y: -10 },
    targetRefPoint: { x: 0, y: -10 },
  })
})

/**
 * The outline is centered on zero because a bounding path is given relative to its end's anchor
 * point.
 */
const endAt = (x: number, y: number) => ({
  endId: 'end',
  anchorPoint: { x, y },
  boundingPath: pathForRect(rectCenteredAt(zeroPoint, { width: 100, height: 20 })),
  isOutOfScope: false,
})

test('points are stored from the anchor point of their end', () => {
  const rerouting = defaultRelationshipRerouting({
    sourceEndFigure: () => endAt(10, 10),
    targetEndFigure: () => endAt(100, 100),
    parameters: {
      sourceRefPoint: { x: 15, y: 10 },
      targetRefPoint: null,
      controlPoint1: null,
      controlPoint2: { x: 90, y: 100 },
      flexibleControlPoints: [
        { x: 20, y: 20 },
        { x: 99, y: 99 },
      ],
      virtualControlPoints: null,
      updatingPointType: 'flexible-control-point',
    },
  })
  // Flexible points are counted from the source wherever they lie: (99, 99) is next to the
  // target's anchor point and still becomes (89, 89). Only the target's own two points count from
  // the target, and missing points stay null.
  expect(rerouting).toEqual({
    sourceRefPoint: { x: 5, y: 0 },
    targetRefPoint: null,
    controlPoint1: null,
    controlPoint2: { x: -10, y: 0 },
    flexibleControlPoints: [
      { x: 10, y: 10 },
      { x: 89, y: 89 },
    ],
    virtualControlPoints: null,
  })
})

test.each([
  [
    { x: 3, y: -1 },
    { x: 3, y: 0 },
  ],
  [
    { x: 1, y: -1 },
    { x: 1, y: 0 },
  ],
  [
    { x: -1, y: -1 },
    { x: 0, y: -1 },
  ],
  [
    { x: -1, y: 1 },
    { x: -1, y: 0 },
  ],
  [
    { x: 1, y: 1 },
    { x: 0, y: 1 },
  ],
])('the vector %o snaps to %o', (vector, expected) => {
  // Since y grows downwards, (1, -1) rises to the right and snaps to the horizontal, while (1, 1)
  // falls and snaps to the vertical.
  expect(snapVectorToAxis(vector)).toEqual(expected)
})

test('the side that a point faces depends on the proportions of the end', () => {
  const end = endAt(100, 100)
  // The offset is (40, -15), but 15 of a height of 20 outweighs 40 of a width of 100. The answer
  // is the real offset, not the scaled one.
  expect(dominantAxisOffsetOnFigure(end, { x: 140, y: 85 })).toEqual({ x: 0, y: -15 })
  expect(sideOfPointOnFigure(end, { x: 140, y: 85 })).toBe('top')
  // Here 50 of 100 across outweighs 5 of 20 down.
  expect(sideOfPointOnFigure(end, { x: 50, y: 105 })).toBe('left')
  expect(sideOfPointOnFigure(end, { x: 100, y: 100 })).toBeNull()
})
