/*
 * Checks the direction frames, the choice of structure classes and the joining of keyed lists on
 * small literal inputs.
 */
import { describe, expect, it } from 'vitest'
import {
  assertLinearGrowthDirection,
  mergeListMaps,
  structureClassesForDirections,
  structureClassVariantsForDirections,
  transposerForGrowthDirection,
} from './growthDirections'

describe('growth directions', () => {
  it.each([
    ['down', { x: 0, y: 10 }],
    ['up', { x: 0, y: -10 }],
    ['right', { x: 10, y: 0 }],
    ['left', { x: -10, y: 0 }],
  ] as const)('have a frame in which what grows %s grows downwards', (direction, point) => {
    const { tPoint, rPoint } = transposerForGrowthDirection(direction)
    // A turn may answer -0 or a rounding remainder, which toBeCloseTo accepts and toBe would not.
    expect(tPoint(point).x).toBeCloseTo(0)
    expect(tPoint(point).y).toBeCloseTo(10)
    expect(rPoint(tPoint({ x: 3, y: 5 }))).toEqual({ x: 3, y: 5 })
  })

  it('refuse "radial" where only one axis will do', () => {
    expect(() => assertLinearGrowthDirection('radial')).toThrow('Unexpected growth direction "radial"')
    expect(assertLinearGrowthDirection('up')).toBe('up')
  })

  it('choose among the variants of a structure', () => {
    const tree = { down: 'D', up: 'U', right: 'R' }
    const logic = { left: 'L1', right: 'R1' }
    // No map holds "X", so each falls back to its first allowed variant in the order down, up,
    // right, left; logic has no up and gives "R1".
    expect(structureClassesForDirections([tree, logic], 'X', ['up', 'right'])).toEqual(['U', 'R1'])
    // "D" stays although only left is allowed: a class found among the variants isn't checked
    // against the directions.
    expect(structureClassesForDirections([tree, logic], 'D', ['left'])).toEqual(['D', 'L1'])
    expect(structureClassesForDirections([tree], null, ['left'])).toEqual([])
    // "R" isn't "R1", so the second map matches, and the answer follows the fixed order rather
    // than that of the allowed list.
    expect(structureClassVariantsForDirections([logic, tree], 'R', ['right', 'up'])).toEqual(['U', 'R'])
    expect(structureClassVariantsForDirections([logic], 'R', ['right'])).toEqual([])
  })

  it('join lists by key without repeats', () => {
    expect(mergeListMaps({ up: ['a', 'b'] }, { down: ['c'], up: ['b', 'd'] })).toEqual({
      up: ['a', 'b', 'd'],
      down: ['c'],
    })
  })
})
