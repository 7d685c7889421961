/*
 * Checks that long dashed lines are cut to pieces near the window without shifting their dashes,
 * and that views are not copied needlessly. Both tests use one line inside a moved group, so the
 * conversion of the area into the line's own coordinates is covered as well.
 */
import { expect, it } from 'vitest'
import type { GroupView, ShapeView, ViewRecord } from '../../toolkit/view/viewRecord'
import { withNearbyDashes } from './nearbyDashes'

/**
 * Dash and gap add up to 12, and 60,000 is far beyond the length from which lines are cut.
 */
const line: ShapeView = {
  id: 'line',
  type: 'shape',
  path: [{ moveTo: { x: 0, y: 0 } }, { lineTo: { x: 60_000, y: 0 } }],
  strokeColor: { r: 0, g: 0, b: 0, a: 1 },
  lineWidth: 2,
  dashArray: [9, 3],
}
const relationship: GroupView = { id: 'relationship', type: 'group', subviews: [line], x: 500, y: 700 }

/** Where the drawn pieces begin and end. */
function endsOf(view: ViewRecord): readonly number[] {
  const [shape] = view.type === 'group' ? view.subviews : []
  if (shape?.type !== 'shape') return []
  return shape.path.flatMap(command => {
    if (command === 'close') return []
    return 'moveTo' in command ? command.moveTo.x : 'lineTo' in command ? command.lineTo.x : []
  })
}

it('a long dashed line is drawn near the window alone, with its dashes where the whole line has them', () => {
  for (const x of [10_000, 10_250, 12_000]) {
    // The group lies at x 500, so adding 500 puts the window at x in the line's coordinates.
    const ends = endsOf(withNearbyDashes(relationship, { x: 500 + x, y: 0, width: 1000, height: 1000 }))
    expect(Math.min(...ends)).toBeLessThanOrEqual(x)
    expect(Math.max(...ends)).toBeGreaterThanOrEqual(x + 1000)
    expect(Math.max(...ends) - Math.min(...ends)).toBeLessThan(6000)
    // Dashes begin anew with each piece.
    for (const end of ends) expect(end % 12).toBeCloseTo(0)
  }
})

it('views without such lines stay the same records, and so do all while the area does', () => {
  const area = { x: 0, y: 0, width: 1000, height: 1000 }
  const solid = { ...relationship, subviews: [{ ...line, dashArray: null }] }
  expect(withNearbyDashes(solid, area)).toBe(solid)
  // The area must be the same object in both calls, as it is compared by identity.
  expect(withNearbyDashes(relationship, area)).toBe(withNearbyDashes(relationship, area))
})
