/*
 * Checks the orthogonal route search on small cases written as text: a row's points are parsed,
 * searched, and the route is written back in the same form to be compared. As y grows downwards,
 * 0,80 lies below 0,0.
 */
import { expect, it } from 'vitest'
import type { Point } from '../../basics/geometry/point'
import { searchOrthogonalRoute } from './orthogonalRoute'

const pointsOf = (text: string): readonly Point[] =>
  text.split(' ').map(pair => {
    const [x, y] = pair.split(',').map(Number)
    return { x: x!, y: y! }
  })

const textOf = (points: readonly Point[] | null) => points?.map(({ x, y }) => `${x},${y}`).join(' ') ?? null

// Both one-corner routes to 100,50 cost 151, so the earlier arrival direction decides. The last
// row has no point to go on to, hence no sidestep, and gives null.
it.each<[string, string, string | null]>([
  ['stays straight', '0,0 0,80', '0,0 0,80'],
  ['arrives to the right rather than downwards', '0,0 100,50', '0,0 0,50 100,50'],
  ['arrives upwards rather than to the right', '0,0 100,-50', '0,0 100,0 100,-50'],
  [
    'steps aside to run back, away from where it goes on to',
    '0,0 0,100 0,50 100,50',
    '0,0 0,100 -50,100 -50,50 0,50 100,50',
  ],
  [
    'steps aside before a leg that runs back, away from where it came from',
    '-100,0 0,0 0,100 0,40',
    '-100,0 0,0 50,0 50,100 0,100 0,40',
  ],
  ['makes a loop to turn back at one point', '0,0 0,100 0,100 0,0', '0,0 0,100 -50,100 -50,150 0,150 0,100 0,0'],
  ['cannot end behind the point before', '0,0 0,100 0,50', null],
])('a line %s', (_name, points, route) => {
  const [first, ...others] = pointsOf(points)
  expect(textOf(searchOrthogonalRoute([first!, ...others]))).toBe(route)
})
