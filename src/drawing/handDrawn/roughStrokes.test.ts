/*
 * Pins down two layers of hand-drawn lines: the raw operations of the generator, and the strokes
 * after roughStrokePath has joined them. Both are tried on a closed outline of eight segments and
 * an open line of three. The joint checks read a sketched path back into starts, ends and last
 * control points, which works only while each stroke is one move followed by one cubic curve.
 */
import { describe, expect, it } from 'vitest'
import { type Path, pathForOval, pathForRoundedRect } from '../../basics/geometry/path'
import { isPointNear, type Point } from '../../basics/geometry/point'
import { roughPathOps } from './generator'
import { type HandDrawnOptions, handDrawnBaseOptions } from './handDrawnOptions'
import { roughStrokePath } from './roughStrokes'

const roundedRect = pathForRoundedRect({ x: 0, y: 0, width: 120, height: 60 }, 10)
const openLine: Path = [
  { moveTo: { x: 0, y: 0 } },
  { lineTo: { x: 50, y: 0 } },
  { quadTo: { x: 60, y: 10 }, cp: { x: 60, y: 0 } },
  { lineTo: { x: 60, y: 90 } },
]

interface Stroke {
  readonly start: Point
  readonly end: Point
  readonly cp2: Point
}

/**
 * Walks the path two commands at a time and throws on any other pair, so that a changed command
 * pattern fails here instead of giving wrong joints.
 */
function strokesOf(path: Path): readonly Stroke[] {
  const strokes: Stroke[] = []
  for (let i = 0; i < path.length; i += 2) {
    const [move, curve] = [path[i]!, path[i + 1]!]
    if (move === 'close' || !('moveTo' in move) || curve === 'close' || !('cubicTo' in curve))
      throw new Error('No stroke')
    strokes.push({ start: move.moveTo, end: curve.cubicTo, cp2: curve.cp2 })
  }
  return strokes
}

/**
 * The changes win over the base options. The joint tests need a base that draws each segment once,
 * as their lists have one entry per segment.
 */
const options = (changes: HandDrawnOptions): HandDrawnOptions => ({ ...handDrawnBaseOptions(), ...changes })

describe('the generator', () => {
  // The joints of node borders are counted in its strokes.
  it.each<[string, Path, number]>([
    ['a rounded rect', roundedRect, 8],
    ['an oval, which ends where it began', pathForOval({ x: 0, y: 0 }, 40, 20), 5],
    ['an open line', openLine, 3],
  ])('draws one stroke for each segment of %s, or two in turn', (_name, path, segments) => {
    const kinds = (disableMultiStroke: boolean) =>
      roughPathOps(path, options({ disableMultiStroke })).map(({ op }) => op)
    expect(kinds(true)).toEqual(Array.from({ length: segments }, () => ['move', 'bcurveTo']).flat())
    expect(kinds(false)).toEqual(Array.from({ length: 2 * segments }, () => ['move', 'bcurveTo']).flat())
  })

  it('draws the same again, also for an element without options of its own', () => {
    // Asks the generator directly: roughStrokePath would hand back its remembered answer, and
    // equality would prove nothing.
    expect(roughPathOps(roundedRect, {})).toEqual(roughPathOps(roundedRect, {}))
  })

  it('takes a roughness of 0 as not given', () => {
    expect(roughPathOps(roundedRect, options({ roughness: 0 }))).toEqual(
      roughPathOps(roundedRect, options({ roughness: 1 })),
    )
  })
})

describe('strokes', () => {
  // For the first stroke, at(-1) gives the last one, so the first entry tells whether the ring is
  // closed.
  const jointsOf = (strokes: readonly Stroke[]) =>
    strokes.map(({ start }, index) => isPointNear(strokes.at(index - 1)!.end, start))

  it.each<[string, Path, readonly number[], readonly boolean[]]>([
    ['of an outline meet all around', roundedRect, [], [true, true, true, true, true, true, true, true]],
    ['stay open where they should', roundedRect, [0, 6], [false, true, true, true, true, true, false, true]],
    ['of a line leave its ends alone', openLine, [], [false, true, true]],
  ])('%s', (_name, path, skipedSealPoints, joints) => {
    const once = strokesOf(roughStrokePath(path, options({ skipedSealPoints })))
    expect(jointsOf(once)).toEqual(joints)
    const twice = strokesOf(roughStrokePath(path, options({ skipedSealPoints, disableMultiStroke: false })))
    // Strokes 0, 2, 4 and so on form one round and 1, 3, 5 the other; each round must be joined in
    // itself like a single drawing.
    expect(jointsOf(twice.filter((_, index) => index % 2 === 0))).toEqual(joints)
    expect(jointsOf(twice.filter((_, index) => index % 2 === 1))).toEqual(joints)
  })

  it('run smoothly into their joints when asked to', () => {
    const smooth = strokesOf(roughStrokePath(roundedRect, options({ smoothLinkPoint: true, skipedSealPoints: [6] })))
    // A smooth joint puts the very same point object into cp2 and end, so identity can be
    // compared. Joint 6 is skipped, which leaves the end of stroke 5 as drawn: hence the false at
    // index 5.
    expect(smooth.map(({ cp2, end }) => cp2 === end)).toEqual([true, true, true, true, true, false, true, true])
  })

  it('of an absent or empty path are none', () => {
    expect([roughStrokePath(null, {}), roughStrokePath([], {})]).toEqual([[], []])
  })
})
