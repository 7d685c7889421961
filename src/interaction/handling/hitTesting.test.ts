/*
 * Tests how aiming finds what is under the pointer, and when a committed session ends. One
 * sketched sheet with two floating topics in the same place serves the tests of aiming: `targetAt`
 * combines the given testers, sends one aim request and reads the `pointerTarget` of the answer.
 * The last test sends single requests through a chain that holds just the handler for committed
 * sessions.
 */
import { expect, test } from 'vitest'
import type { Point } from '../../basics/geometry/point'
import { isPointInside } from '../../basics/geometry/rect'
import type { EditContext } from '../../editing/context/editContext'
import type { EditRequest } from '../../editing/context/editRequest'
import { contextOf, figureOf } from '../../editing/context/sketch.fixture'
import { absoluteBoundsOfTopicNode } from '../../layout/queries/figureBounds'
import { emptyModifierKeys } from '../../toolkit/vocabulary/modifierKeys'
import { type HitTester, makeExtendedHitTester, makeRequestHandlerForHitTestingByAiming } from './hitTesting'
import { chainRequestHandlers, makeRequestHandlerForFinishingCommittedEditSession } from './requestHandler'

const samePlace = { position: { x: 0, y: 300 } }
const context = contextOf('root(a(x) ~under ~over)', { under: samePlace, over: samePlace })
const sheetFigure = figureOf({ sheet: context.sheet.asMutable().attrs({ topicOverlapping: 'overlap' }).commit() })
const placeOf = (id: string) => sheetFigure.topicFigureByTopicId.get(id)!.anchorPoint
const aimAt = ({ x, y }: Point): EditRequest => ({ kind: 'aim', x, y, pointerType: 'mouse', ...emptyModifierKeys() })

const nodes: HitTester = {
  testTopic: ({ point, topicFigure }) =>
    isPointInside(point, absoluteBoundsOfTopicNode(topicFigure)) ? { kind: 'topic', id: topicFigure.topicId } : null,
}

function targetAt(point: Point, ...testers: HitTester[]) {
  const aim = makeRequestHandlerForHitTestingByAiming(makeExtendedHitTester(testers))
  // The context starts with the legend as its target, so a null answer proves that aiming at
  // nothing clears the old target.
  return aim(aimAt(point), { ...context, pointerTarget: { kind: 'legend' } }, { sheetFigure }).pointerTarget
}

test('what is drawn on top is hit', () => {
  expect(targetAt(placeOf('x'), nodes)).toEqual({ kind: 'topic', id: 'x' })
  // Both topics lie at this point; the one that comes later in the sketch wins.
  expect(targetAt(placeOf('under'), nodes)).toEqual({ kind: 'topic', id: 'over' })
  // What `testOthers` finds goes before a topic at the same point, even from a later tester.
  expect(targetAt(placeOf('x'), nodes, { testOthers: () => ({ kind: 'legend' }) })).toEqual({ kind: 'legend' })
  expect(targetAt({ x: -999, y: 0 }, nodes)).toBeNull()
})

test('branches that are far from the pointer are skipped, unless a tester says otherwise', () => {
  const far = { x: -999, y: 0 }
  const anywhere: HitTester = {
    testTopic: ({ topicFigure: { topicId } }) => (topicId === 'x' ? { kind: 'topic', id: topicId } : null),
  }
  expect(targetAt(far, anywhere, { prunesTopic: (_, next) => next() })).toBeNull()
  // Passing on to `next` leaves the usual skipping in force, but a false from one tester keeps the
  // branch, and x is reached through its parent a.
  expect(targetAt(far, anywhere, { prunesTopic: (_, next) => next() }, { prunesTopic: () => false })).not.toBeNull()
})

test.each<[committed: boolean, request: EditRequest, ends: boolean]>([
  [true, { kind: 'layout' }, true],
  [true, { kind: 'finish' }, false],
  [false, { kind: 'layout' }, false],
])('a session that is committed (%s) ends at %o: %s', (committed, request, ends) => {
  const before: EditContext = {
    ...context,
    editSession: { kind: 'relationship-creation', sourceId: null, currentPoint: null, committed },
  }
  const handle = chainRequestHandlers([makeRequestHandlerForFinishingCommittedEditSession()])
  expect(handle(request, before, {}).editSession).toBe(ends ? null : before.editSession)
})
