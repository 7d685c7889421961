import { controlsOfCubicPart, lengthOfCubic, pointOnCubicAt } from './curves'
import type { Path, PathCommand } from './path'
import { walkPath } from './pathWalk'
import { distanceBetween, type Point } from './point'

/** Curves are measured by straight steps of about this length, and by no fewer than so many. */
const STEP = 50
const FEWEST_STEPS = 100

/** The path in pieces of one length, each a path of its own. The last piece of a subpath is as long as what is left. */
export function stretchesOfPath(path: Path, length: number): readonly Path[] {
  const stretches: PathCommand[][] = []
  let room = 0

  /** Lays one segment into stretches; `partOf` draws it between two of its parameters. */
  function lay(
    isFirst: boolean,
    steps: number,
    pointAt: (u: number) => Point,
    partOf: (from: number, to: number) => PathCommand,
  ): void {
    let cut = 0
    const layUpTo = (u: number) => {
      if (u > cut) stretches.at(-1)?.push(partOf(cut, u))
      cut = u
    }
    const begin = (u: number) => {
      stretches.push([{ moveTo: pointAt(u) }])
      room = length
    }
    if (isFirst) begin(0)
    let last = pointAt(0)
    for (let step = 1; step <= steps; step++) {
      const next = pointAt(step / steps)
      const stepLength = distanceBetween(last, next)
      let passed = 0
      while (stepLength - passed > room) {
        passed += room
        const u = (step - 1 + passed / stepLength) / steps
        layUpTo(u)
        begin(u)
      }
      room -= stepLength - passed
      last = next
    }
    layUpTo(1)
  }

  walkPath(path, {
    line(start, end, isFirst) {
      const pointAt = (u: number) => ({ x: start.x + u * (end.x - start.x), y: start.y + u * (end.y - start.y) })
      lay(isFirst, 1, pointAt, (_, to) => ({ lineTo: pointAt(to) }))
    },
    cubic(start, end, cp1, cp2, isFirst) {
      const steps = Math.max(FEWEST_STEPS, Math.ceil(lengthOfCubic(start, end, cp1, cp2) / STEP))
      const pointAt = (u: number) => pointOnCubicAt(start, end, cp1, cp2, u)
      lay(isFirst, steps, pointAt, (from, to) => {
        const [partCp1, partCp2] = controlsOfCubicPart(start, end, cp1, cp2, from, to)
        return { cubicTo: pointAt(to), cp1: partCp1, cp2: partCp2 }
      })
    },
  })
  return stretches
}
