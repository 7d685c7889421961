/*
 * Checks the commands for boundaries, summaries and relationships, mostly by comparing sketches of
 * the sheet before and after. In a sketch a star marks what is selected, a tilde a floating topic,
 * [1-2] a boundary over children 1 to 2, {0-1} a summary over children 0 to 1, and a>b a
 * relationship. Null as the expected sketch means that the command is refused.
 */
import { describe, expect, test } from 'vitest'
import { RelationshipShapeClass } from '../../toolkit/vocabulary/shapeIds'
import type { EditContext } from '../context/editContext'
import { contextOf, figureOf, run, sketchAfter, sketchOf } from '../context/sketch.fixture'
import { makeExecutorForMovingTopic } from '../topics/movingByCommand'
import { makeExecutorForInsertingBoundaries as addBoundary } from './boundaries'
import {
  makeExecutorForInsertingRelationship as addRelationship,
  makeExecutorForResettingRelationshipPointPositions,
  type PickedEnd,
} from './relationships'
import { makeExecutorForInsertingSummaries as addSummary } from './summaries'

// In the second case x adds no range of its own because its parent a is selected. The last one
// yields null since the root has no siblings to form a run.
test.each([
  ['root(a b* c* d e*)', 'root(a b* c* d e* [1-2] [4-4])'],
  ['root(a*(x*) b)', 'root(a*(x*) b [0-0])'],
  ['root(~f*)', 'root(~f*([]))'],
  ['root(a*(x {0-0}sum*))', 'root(a*(x {0-0}sum*) [0-0])'],
  ['root*(a*)', null],
])('boundaries for %s', (before, after) => {
  expect(sketchAfter(addBoundary, before)).toBe(after)
})

// In the second case the run 0 to 1 already has a summary and is skipped, so just d at index 3
// gets one; in the third that leaves nothing to do.
test.each([
  ['root(a(x*) b(y* z*))', 'root(a(x {0-0}Summary*) b(y z {0-1}Summary*))'],
  ['root(a* b* c d* {0-1}sum)', 'root(a b c d {0-1}sum {3-3}Summary*)'],
  ['root(a* b* {0-1}sum)', null],
  ['root(a* ~f*)', null],
])('summaries for %s', (before, after) => {
  expect(sketchAfter(addSummary, before)).toBe(after)
})

test('a range goes around the topic where it is now, not where the last layout shows it', () => {
  const before = contextOf('root(a* b(x))')
  const moved = run(makeExecutorForMovingTopic, before, { dest: 'b' })!
  // This figure still shows a as child 0 of the root, while in the moved sheet it is child 1 of b.
  const sheetFigure = figureOf(before)
  expect(sketchAfter(addBoundary, moved, { sheetFigure })).toBe('root(b(x a* [1-1]))')
  expect(sketchAfter(addSummary, moved, { sheetFigure })).toBe('root(b(x a {1-1}Summary*))')
})

describe('a relationship', () => {
  const endPosition = { x: 500, y: 500 }

  test.each<[before: string, picks: PickedEnd[], after: string | null, session: object | null]>([
    ['root(a* b*)', [], 'root(a b) a>b*', null],
    ['root(a* b)', [{ endId: 'b', endPosition }], 'root(a b) a>b*', { committed: true }],
    ['root(a b [1-1])', [{ endId: 'root[1-1]' }, { endId: 'a' }], 'root(a b [1-1]) root[1-1]>a*', { committed: true }],
    ['root(a*)', [{ endPosition }], 'root(a ~Floating_Topic*) a>Floating_Topic', null],
    ['root', [{ endPosition }], 'root(~Floating_Topic*)', { sourceId: expect.any(String) }],
    ['root(a* held)', [{ endId: 'held' }], 'root(a* held)', null],
    ['root(a*)', [{ endId: 'gone' }], 'root(a*)', null],
    ['root(a*)', [{ endId: 'a' }], null, null],
    ['root(a* b* c*)', [], null, null],
  ])('from %s, picking %j', (before, picks, after, session) => {
    const lockedObjects = [{ kind: 'topic', id: 'held' }] as const
    // The first, empty pick starts from the selection, and each later one continues from the
    // context before it. A refusal makes the context null and stops the chain.
    const result = [{}, ...picks].reduce<EditContext | null>(
      (context, pick) => context && run(addRelationship, context, { ...pick, lockedObjects }),
      contextOf(before),
    )
    expect(result && sketchOf(result)).toBe(after)
    expect(result?.editSession ?? null).toEqual(session && expect.objectContaining(session))
  })

  test('is straight when the session prefers that', () => {
    const editSession = {
      kind: 'relationship-creation',
      sourceId: 'a',
      currentPoint: null,
      prefersStraight: true,
    } as const
    const after = run(addRelationship, { ...contextOf('root(a b)'), editSession }, { endId: 'b' })
    expect(after?.sheet.relationships[0]?.shapeClass).toBe(RelationshipShapeClass.Straight)
  })

  test('forgets its points, but only if an end was placed by hand', () => {
    const context = contextOf('root(a b) a>b*')
    const point = { x: 1, y: 2 }
    const resetWith = (attributes: object) => {
      const sheet = context.sheet.relationships[0]!.asMutable().attrs(attributes).commit().ownerSheet
      return run(makeExecutorForResettingRelationshipPointPositions, { ...context, sheet })?.sheet.relationships[0]
    }
    // A control point alone does not count as an end placed by hand, so the command is refused and
    // there is no sheet to read.
    expect(resetWith({ controlPoint1: point })).toBeUndefined()
    const reset = resetWith({ controlPoint1: point, targetRefPoint: point, flexibleControlPoints: [point] })
    expect([reset?.controlPoint1, reset?.targetRefPoint, reset?.flexibleControlPoints]).toEqual([null, null, [point]])
  })
})
