/*
 * Checks hand-drawn fills by geometry instead of comparing drawings. Hatched fills are sampled
 * with points to see that the strokes cover the area, keep to it and leave gaps open; a solid fill
 * is measured against its oval. The limits on the number of hatch lines are tested on hatchLinesOf
 * directly, without sketching the lines.
 */
import { describe, expect, it } from 'vitest'
import { type Path, pathForOval, pathForRect } from '../../basics/geometry/path'
import { isAnySegment, walkPath } from '../../basics/geometry/pathWalk'
import { isPointInside } from '../../basics/geometry/rect'
import { type HandDrawnOptions, handDrawnBaseOptions } from './handDrawnOptions'
import { hatchLinesOf } from './hatching'
import { roughFillPath } from './roughFill'

const rect = { x: 10, y: 20, width: 200, height: 80 }
const hachure = (options: HandDrawnOptions): HandDrawnOptions => ({
  ...handDrawnBaseOptions(),
  fillStyle: 'hachure',
  ...options,
})

/** Whether the stroked path covers the point, taking its lines as straight. */
function covers(path: Path, x: number, y: number, strokeWidth: number): boolean {
  // The point is projected onto the chord of each curve: for a chord from (0, 0) to (10, 0), the
  // point (4, 3) is 4 along and 3 across, so a width of 8 covers it. A chord of no length gives
  // NaN and covers nothing.
  return isAnySegment(path, {
    cubic: (start, end) => {
      const length = Math.hypot(end.x - start.x, end.y - start.y)
      const along = ((x - start.x) * (end.x - start.x) + (y - start.y) * (end.y - start.y)) / length
      const across = ((x - start.x) * (end.y - start.y) - (y - start.y) * (end.x - start.x)) / length
      return along >= 0 && along <= length && Math.abs(across) <= strokeWidth / 2
    },
  })
}

describe('hatching', () => {
  // The last column must equal the fill width in use, which is 8 from the base options unless the
  // row sets fillWidth.
  it.each<[string, HandDrawnOptions, number]>([
    ['wide', { roughness: 1.4 }, 8],
    ['wide, the other way', { roughness: 1.4, hachureAngle: 45 }, 8],
    ['thin', { roughness: 1.2, fillWidth: 2, hachureGap: 1.1 }, 2],
    ['level', { roughness: 0.9, hachureAngle: 90, hachureGap: 6 }, 8],
  ])('that is %s fills the area and stays in it', (_name, options, strokeWidth) => {
    const path = roughFillPath(pathForRect(rect), hachure(options))
    const ends = walkPath(path, { cubic: (start, end) => [start, end] }).flat()
    expect(ends.filter(end => !isPointInside(end, rect, 3))).toEqual([])

    let covered = 0
    let total = 0
    // Sampling begins 6 inside the edge, where the lines may end early. That makes 63 by 23
    // points, 1449 in all, of which at least 1232 must be covered.
    for (let x = rect.x + 6; x < rect.x + rect.width - 6; x += 3) {
      for (let y = rect.y + 6; y < rect.y + rect.height - 6; y += 3) {
        total++
        if (covers(path, x, y, strokeWidth)) covered++
      }
    }
    expect(covered / total).toBeGreaterThan(0.85)
  })

  it('leaves out what lies between the arms of a shape', () => {
    // Pairs of x and y. The opening between the arms spans x from 30 to 60, below y = 30.
    const corners = [0, 0, 90, 0, 90, 90, 60, 90, 60, 30, 30, 30, 30, 90, 0, 90]
    const arch: Path = [
      { moveTo: { x: 0, y: 0 } },
      ...[1, 2, 3, 4, 5, 6, 7].map(i => ({ lineTo: { x: corners[2 * i]!, y: corners[2 * i + 1]! } })),
      'close',
    ]
    // Level lines cross both arms, so at y = 60 each must be split into 0 to 30 and 60 to 90.
    const path = roughFillPath(arch, hachure({ hachureAngle: 90 }))
    expect(covers(path, 15, 60, 8)).toBe(true)
    expect(covers(path, 75, 60, 8)).toBe(true)
    expect(covers(path, 45, 60, 8)).toBe(false)
  })
})

it.each([
  ['a limited number of lines', 1, 1, 20_000],
  ['any number of corners', 200_000, 1_000_000, 10],
])('hatches enormous areas with %s', (_name, countOfCorners, gap, countOfLines) => {
  // The extra corners all lie on the left side of one rectangle, so its shape stays the same and
  // each line gives one span. With four corners and a gap of 1, nearly ten million lines are cut
  // to 20,000. With 200,003 corners the crossings would allow 50 lines, but a gap of 1,000,000
  // needs just 10.
  const edge = Array.from({ length: countOfCorners }, (_, index) => ({ x: 0, y: 50 * index }))
  const area = [...edge, { x: 0, y: 10_000_000 }, { x: 1000, y: 10_000_000 }, { x: 1000, y: 0 }]
  expect(hatchLinesOf(area, { angle: -90, gap, strokeWidth: 2 })).toHaveLength(countOfLines)
})

it('an even fill follows the outline', () => {
  const oval = pathForOval({ x: 100, y: 50 }, 80, 40)
  const path = roughFillPath(oval, { ...handDrawnBaseOptions(), fillStyle: 'solid' })
  const radii = path.map(command => {
    if (command === 'close') return 1
    // A curve counts as the point (0, 0), whose radius is about 1.77, so the test fails if the
    // fill is anything but moves and lines.
    const { x, y } = 'moveTo' in command ? command.moveTo : 'lineTo' in command ? command.lineTo : { x: 0, y: 0 }
    return Math.hypot((x - 100) / 80, (y - 50) / 40)
  })
  // Without this, an empty path would pass the check of the radii.
  expect(radii.length).toBeGreaterThan(10)
  expect(radii.filter(radius => radius < 0.9 || radius > 1.1)).toEqual([])
})

it('moves alone enclose nothing', () => {
  expect(roughFillPath([{ moveTo: { x: 0, y: 0 } }, { moveTo: { x: 9, y: 9 } }], hachure({}))).toEqual([])
})
