/*
 * Drives relationship lines through taps, presses and drags, then compares the outcome with a
 * sketch string, the stored relationship or the route that was laid out. The hand carries the
 * context from one gesture to the next, so the steps of a test build on each other. Handles are
 * found by the view id of their control point and used at their centre. Positions and routes have
 * to be read again after a gesture, because they belong to the figure of that moment.
 */
import { describe, expect, test } from 'vitest'
import { requireValue } from '../../../basics/existence'
import { midpointOfPath } from '../../../basics/geometry/pathWalk'
import { type Point, translate, zeroPoint } from '../../../basics/geometry/point'
import { bottomMiddleOf, leftMiddleOf, topMiddleOf } from '../../../basics/geometry/rect'
import { vectorFor } from '../../../basics/geometry/vector'
import type { EditContext } from '../../../editing/context/editContext'
import { contextOf } from '../../../editing/context/sketch.fixture'
import { relationshipControlPointViewId } from '../../../interaction/relationships/controlPointHandles'
import type { RelationshipControlPointKind } from '../../../layout/figures/relationshipRoute'
import { RelationshipShapeClass } from '../../../toolkit/vocabulary/shapeIds'
import { centerOfView, FAR, type Hand, handOn, type Place, viewIdsOf } from './hand.fixture'

/**
 * The shape class is written on a mutable copy of the stored relationship, and committing it
 * yields a new owner sheet. That sheet must replace the one in the context, or the hand would work
 * on the unchanged line. With null the relationship names no shape class of its own. The topic g
 * stands apart at 500, 300, as somewhere to reconnect to.
 */
function withRelationship(shapeClass: string | null = null): Hand {
  const context = contextOf('r(a ~f ~g) a>f*', { g: { position: { x: 500, y: 300 } } })
  const { ownerSheet } = storedOf(context).asMutable().attrs({ shapeClass }).commit()
  return handOn({ ...context, sheet: ownerSheet })
}

/**
 * Takes the first relationship of the sheet, which is enough because the sketches it is used with
 * hold one.
 */
const storedOf = ({ sheet }: EditContext) => requireValue(sheet.relationships[0])
/**
 * Looks the line up under the fixed id a>f, so it throws for a sketch whose relationship joins
 * other topics.
 */
const routeOf = (hand: Hand) => requireValue(hand.figure().relationshipFigureByRelationshipId.get('a>f')).route
const handleOf = (hand: Hand, kind: RelationshipControlPointKind, index = 0) =>
  centerOfView(hand, relationshipControlPointViewId(kind, 'a>f', index))
/**
 * Compares to two decimals, as closeTo does by default, so rounding in the layout does not fail a
 * test.
 */
const near = ({ x, y }: Point) => ({ x: expect.closeTo(x), y: expect.closeTo(y) })

// Without a source the first tap on a picks it. The second tap on a neither joins a to itself nor
// ends the session, and the tap on b completes a>b. In the other case the source is given, and a
// single tap far from the map makes the topic to join.
test.each<[string, string | null, readonly Place[], string]>([
  ['between two tapped topics', null, ['a', 'a', 'b'], 'r(a b) a>b*'],
  ['to a new topic on the empty map', 'a', [FAR], 'r(a b ~Floating_Topic*) a>Floating_Topic'],
])('a relationship is made %s', (_, sourceId, taps, after) => {
  const editSession = { kind: 'relationship-creation', sourceId, currentPoint: null } as const
  const hand = handOn({ ...contextOf('r(a b)'), editSession })
  for (const place of taps) hand.click(place)
  expect([hand.sketch(), hand.context().editSession]).toEqual([after, null])
})

test('a click on the line selects it', () => {
  const hand = handOn('r(a ~f) a>f')
  hand.click(midpointOfPath(routeOf(hand).path))
  expect(hand.sketch()).toBe('r(a ~f) a>f*')
})

describe('an end', () => {
  // A point straight out from the middle of the left edge: a distance of 10 lies 10 to the left of
  // the topic, outside its bounds.
  const beside = (hand: Hand, id: string, distance: number) => translate(leftMiddleOf(hand.boundsOf(id)), -distance, 0)
  // Ten away from g is near enough to join and forty is not. A point within g does not count as
  // near, and neither does one beside a, which already holds the source. In those three cases the
  // target stays f.
  test.each<[string, (hand: Hand) => Place, string]>([
    ['holds on to a topic that it comes near', hand => beside(hand, 'g', 10), 'g'],
    ['finds none further away', hand => beside(hand, 'g', 40), 'f'],
    ['finds none from inside', () => 'g', 'f'],
    ['does not join the other end', hand => beside(hand, 'a', 10), 'f'],
  ])('%s', (_, placeOf, targetId) => {
    const hand = withRelationship()
    hand.hold(handleOf(hand, 'target-point'), placeOf(hand))
    // The highlight has to be looked at while the pointer is still down, before the drop decides
    // the target.
    expect(viewIdsOf(hand).includes('relationship-reconnect-target-highlight')).toBe(targetId === 'g')
    hand.act(['drop'], placeOf(hand))
    expect(storedOf(hand.context()).target.id).toBe(targetId)
  })

  // Moving the end to f itself also counts: the topic stays the same but the line meets it at the
  // top, and the control point must shift by as much.
  test.each(['f', 'g'])('takes a control point along that was placed by hand, to %s', id => {
    const hand = withRelationship()
    hand.drag(handleOf(hand, 'control-point-2'), { x: -200, y: 300 })
    // The arm runs from the second control point to the target point. It is a function because
    // both points change with the drag, while the vector between them must not.
    const armOf = () => vectorFor(requireValue(routeOf(hand).controlPoint2), routeOf(hand).targetPoint)
    const arm = armOf()
    const top = topMiddleOf(hand.boundsOf(id))
    hand.drag(handleOf(hand, 'target-point'), translate(top, 0, -5))
    expect(routeOf(hand).targetPoint.x).toBeCloseTo(top.x)
    expect(armOf()).toEqual(near(arm))
  })
})

describe('the preview of a drag is what the drop lays out', () => {
  // The last number is how many bends the drag must add at least. Pulling virtual point 0 makes a
  // new one, while for virtual point 1 of the zigzag the count merely must not shrink.
  test.each<[string, RelationshipControlPointKind, number, number]>([
    [RelationshipShapeClass.Curved, 'control-point-1', 0, 0],
    [RelationshipShapeClass.Zigzag, 'control-point-2', 0, 0],
    [RelationshipShapeClass.FlexibleCurved, 'virtual-control-point', 0, 1],
    [RelationshipShapeClass.FlexibleZigzag, 'virtual-control-point', 0, 1],
    [RelationshipShapeClass.FlexibleZigzag, 'virtual-control-point', 1, 0],
  ])('%s, %s %s', (shapeClass, kind, index, newBends) => {
    const hand = withRelationship(shapeClass)
    const bends = routeOf(hand).flexibleControlPoints?.length ?? 0
    const pathBefore = routeOf(hand).path
    const from = handleOf(hand, kind, index)
    hand.hold(from, translate(from, 40, 30))
    // Kept before the drop, since the patch for the line belongs to the drag that is still going
    // on.
    const preview = hand.supportingViews().patches.find(({ id }) => id === 'relationship-connection-line:a>f')
    hand.act(['drop'], translate(from, 40, 30))
    hand.settle()
    const line = hand.figure().relationshipFigureByRelationshipId.get('a>f')?.connection.connectionLineView
    expect(preview).toMatchObject({ path: line?.path })
    // Without this check a drag that moved nothing would pass, as preview and result would then
    // agree on the old path.
    expect(routeOf(hand).path).not.toEqual(pathBefore)
    expect(routeOf(hand).flexibleControlPoints?.length ?? 0).toBeGreaterThanOrEqual(bends + newBends)
  })
})

test.each<[RelationshipControlPointKind, string]>([
  ['control-point-1', RelationshipShapeClass.Curved],
  ['control-point-1', RelationshipShapeClass.Angled],
  ['source-point', RelationshipShapeClass.Curved],
  ['source-point', RelationshipShapeClass.Straight],
])('the first drag of the %s keeps the other end of a line around near topics (%s)', (kind, shapeClass) => {
  const context = contextOf('r(~f ~g) f>g*', {
    f: { position: { x: 0, y: 200 } },
    g: { position: { x: 220, y: 240 } },
  })
  const { ownerSheet } = storedOf(context).asMutable().attrs({ shapeClass }).commit()
  const hand = handOn({ ...context, sheet: ownerSheet })
  const routeBetween = () => requireValue(hand.figure().relationshipFigureByRelationshipId.get('f>g')).route
  // A route without a second control point, such as a straight one, gives the zero point both
  // before and after, so the same comparison serves all four cases.
  const otherEnd = () => [routeBetween().targetPoint, routeBetween().controlPoint2 ?? zeroPoint]
  const before = otherEnd()
  const handle = centerOfView(hand, relationshipControlPointViewId(kind, 'f>g'))
  hand.drag(handle, translate(handle, 10, -5))
  expect(otherEnd()).toEqual(before.map(near))
})

test('a zigzag line loses its bends when it leaves by another side', () => {
  const hand = withRelationship(RelationshipShapeClass.FlexibleZigzag)
  const middle = handleOf(hand, 'virtual-control-point', 1)
  hand.drag(middle, translate(middle, 20, 20))
  // Makes sure that there are bends to lose, or the last check would hold without the second drag.
  expect(storedOf(hand.context()).flexibleControlPoints).not.toEqual([])
  // Eight below the bottom of f is near enough to hold on to it, so the target stays and the side
  // changes.
  hand.drag(handleOf(hand, 'target-point'), translate(bottomMiddleOf(hand.boundsOf('f')), 0, 8))
  expect(storedOf(hand.context()).flexibleControlPoints ?? []).toEqual([])
})

test('a control point lands under the pointer', () => {
  const hand = withRelationship()
  hand.drag(handleOf(hand, 'control-point-1'), FAR)
  expect(routeOf(hand).controlPoint1).toEqual(near(FAR))
})
