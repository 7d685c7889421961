import { lengthOfCubic, pointOnCubicAt } from './curves'
import type { Path } from './path'
import { isPointNear, type Point, zeroPoint } from './point'
import type { Rect } from './rect'

/** What to make of each kind of segment; `isFirst` marks the first segment after a move. */
export interface SegmentCallbacks<R> {
  readonly line?: (start: Point, end: Point, isFirst: boolean) => R
  /** Without it, quadratic curves go to `cubic` as the same curves in cubic form. */
  readonly quad?: (start: Point, end: Point, cp: Point, isFirst: boolean) => R
  readonly cubic?: (start: Point, end: Point, cp1: Point, cp2: Point, isFirst: boolean) => R
}

/** One result for each segment whose kind has a callback, in path order. */
export function walkPath<R>(path: Path, callbacks: SegmentCallbacks<R>): R[] {
  const results: R[] = []
  visitSegments(path, callbacks, result => {
    results.push(result)
    return false
  })
  return results
}

/** Whether a callback answers true for some segment; the first one ends the walk. */
export function isAnySegment(path: Path, callbacks: SegmentCallbacks<boolean>): boolean {
  let found = false
  visitSegments(path, callbacks, result => {
    found = result
    return found
  })
  return found
}

/** Walks until `take` answers true for a segment's result. */
function visitSegments<R>(path: Path, { line, quad, cubic }: SegmentCallbacks<R>, take: (result: R) => boolean): void {
  let subpathStart = zeroPoint
  let current = zeroPoint
  let isFirst = true
  for (const command of path) {
    if (command === 'close') {
      const isOpen = current.x !== subpathStart.x || current.y !== subpathStart.y
      if (line && isOpen && take(line(current, subpathStart, isFirst))) return
      current = subpathStart
      isFirst = false
    } else if ('moveTo' in command) {
      subpathStart = command.moveTo
      current = subpathStart
      isFirst = true
    } else if ('lineTo' in command) {
      if (line && take(line(current, command.lineTo, isFirst))) return
      current = command.lineTo
      isFirst = false
    } else if ('cubicTo' in command) {
      if (cubic && take(cubic(current, command.cubicTo, command.cp1, command.cp2, isFirst))) return
      current = command.cubicTo
      isFirst = false
    } else if ('quadTo' in command) {
      const { quadTo: end, cp } = command
      if (quad) {
        if (take(quad(current, end, cp, isFirst))) return
      } else if (
        cubic &&
        take(cubic(current, end, twoThirdsTowards(current, cp), twoThirdsTowards(end, cp), isFirst))
      ) {
        return
      }
      current = end
      isFirst = false
    }
  }
}

function twoThirdsTowards(from: Point, to: Point): Point {
  return { x: from.x + ((to.x - from.x) * 2) / 3, y: from.y + ((to.y - from.y) * 2) / 3 }
}

/**
 * The path's length as one open run from the start point: moves are passed over, and the first "close" ends the run
 * without its closing line.
 */
export function lengthOfPath(path: Path, start: Point): number {
  let length = 0
  visitRun(path, start, (_fromX, _fromY, _toX, _toY, step) => {
    length += step
    return false
  })
  return length
}

/** The point at a distance along the same run; null when the run is shorter. */
export function pointAtLengthOfPath(path: Path, length: number, start: Point): Point | null {
  if (length === 0) return start
  let passed = 0
  let found: Point | null = null
  visitRun(path, start, (fromX, fromY, toX, toY, step) => {
    if (passed + step < length) {
      passed += step
      return false
    }
    const fraction = step === 0 ? 0 : (length - passed) / step
    found = { x: fromX + (toX - fromX) * fraction, y: fromY + (toY - fromY) * fraction }
    return true
  })
  return found
}

/** The point half-way along the path, from its first move or the given start. */
export function midpointOfPath(path: Path, start: Point = startOfPath(path)): Point {
  return pointAtLengthOfPath(path, lengthOfPath(path, start) / 2, start) ?? start
}

function startOfPath(path: Path): Point {
  const first = path[0]
  return first !== undefined && first !== 'close' && 'moveTo' in first ? first.moveTo : zeroPoint
}

/** Curves are measured as so many straight steps of equal parameter. */
const STEPS_PER_CURVE = 100

type StepVisitor = (fromX: number, fromY: number, toX: number, toY: number, length: number) => boolean

/** Goes along the run step by step until the visitor answers true. */
function visitRun(path: Path, start: Point, visit: StepVisitor): void {
  let { x, y } = start
  const stepTo = (toX: number, toY: number): boolean => {
    const dx = toX - x
    const dy = toY - y
    const isDone = visit(x, y, toX, toY, Math.sqrt(dx * dx + dy * dy))
    x = toX
    y = toY
    return isDone
  }
  for (const command of path) {
    if (command === 'close') return
    if ('moveTo' in command) continue
    if ('lineTo' in command) {
      if (stepTo(command.lineTo.x, command.lineTo.y)) return
      continue
    }
    const startX = x
    const startY = y
    // Without a record for each of the points, of which there are many.
    for (let k = 1; k <= STEPS_PER_CURVE; k++) {
      const u = k / STEPS_PER_CURVE
      const v = 1 - u
      if ('cubicTo' in command) {
        const { cubicTo: end, cp1, cp2 } = command
        const ofStart = v * v * v
        const of1 = 3 * v * v * u
        const of2 = 3 * v * u * u
        const ofEnd = u * u * u
        const toX = ofStart * startX + of1 * cp1.x + of2 * cp2.x + ofEnd * end.x
        const toY = ofStart * startY + of1 * cp1.y + of2 * cp2.y + ofEnd * end.y
        if (stepTo(toX, toY)) return
      } else {
        const { quadTo: end, cp } = command
        const toX = v * v * startX + 2 * v * u * cp.x + u * u * end.x
        const toY = v * v * startY + 2 * v * u * cp.y + u * u * end.y
        if (stepTo(toX, toY)) return
      }
    }
  }
}

/**
 * The rect around all end and control points: it holds the path, and may be larger. Null for a path without segments.
 */
export function controlBoundsOfPath(path: Path): Rect | null {
  let left = Number.POSITIVE_INFINITY
  let top = Number.POSITIVE_INFINITY
  let right = Number.NEGATIVE_INFINITY
  let bottom = Number.NEGATIVE_INFINITY
  const include = ({ x, y }: Point): void => {
    if (x < left) left = x
    if (x > right) right = x
    if (y < top) top = y
    if (y > bottom) bottom = y
  }
  visitSegments(
    path,
    {
      line: (start, end) => {
        include(start)
        include(end)
      },
      cubic: (start, end, cp1, cp2) => {
        include(start)
        include(end)
        include(cp1)
        include(cp2)
      },
    },
    () => false,
  )
  return left <= right ? { x: left, y: top, width: right - left, height: bottom - top } : null
}

/**
 * The path flattened, one list of points for each subpath. Curves get a point every `step` units of their length;
 * points nearer to their predecessor than the tolerance drop out, and so do lists of a single point.
 */
export function polylinesOfPath(path: Path, tolerance: number, step: number): Point[][] {
  const polylines: Point[][] = []
  let points: Point[] = []
  const add = (point: Point): void => {
    const last = points[points.length - 1]
    if (last === undefined || !isPointNear(last, point, tolerance)) points.push(point)
  }
  const finish = (): void => {
    if (points.length > 1) polylines.push(points)
  }
  const begin = (start: Point, isFirst: boolean): void => {
    if (!isFirst) return
    finish()
    points = [start]
  }
  walkPath(path, {
    line: (start, end, isFirst) => {
      begin(start, isFirst)
      add(end)
    },
    cubic: (start, end, cp1, cp2, isFirst) => {
      begin(start, isFirst)
      const length = lengthOfCubic(start, end, cp1, cp2)
      for (let k = 0; k * step < length; k++) add(pointOnCubicAt(start, end, cp1, cp2, (k * step) / length))
      add(end)
    },
  })
  finish()
  return polylines
}
