import { clockwiseQuarterOvalTo, counterClockwiseQuarterOvalTo, type Path } from '../../../basics/geometry/path'
import type { Point } from '../../../basics/geometry/point'
import type { Size } from '../../../basics/geometry/size'
import { vectorFor, vectorWithLength } from '../../../basics/geometry/vector'

// Paths as shapes write them: point after point.

type Corner = readonly [x: number, y: number]

/** An open line. */
export function polyline([x, y]: Corner, ...corners: readonly Corner[]): Path {
  return [{ moveTo: { x, y } }, ...corners.map(([x, y]) => ({ lineTo: { x, y } }))]
}

export function polygon(first: Corner, ...corners: readonly Corner[]): Path {
  return [...polyline(first, ...corners), 'close']
}

/** One piece of an outline, which starts where the piece before it ends. */
export interface OutlinePiece {
  readonly end: Point
  readonly commandsFrom: (start: Point) => Path
}

/** An open line of pieces. */
export function outlineFrom([x, y]: Corner, ...pieces: readonly OutlinePiece[]): Path {
  let start: Point = { x, y }
  const commands: Path[number][] = [{ moveTo: start }]
  for (const { end, commandsFrom } of pieces) {
    commands.push(...commandsFrom(start))
    start = end
  }
  return commands
}

export function closedOutlineFrom(start: Corner, ...pieces: readonly OutlinePiece[]): Path {
  return [...outlineFrom(start, ...pieces), 'close']
}

export function lineTo(x: number, y: number): OutlinePiece {
  return { end: { x, y }, commandsFrom: () => [{ lineTo: { x, y } }] }
}

/** A quarter of an ellipse that turns clockwise. */
export function arcTo(x: number, y: number): OutlinePiece {
  const end = { x, y }
  return { end, commandsFrom: start => clockwiseQuarterOvalTo(end, x - start.x, y - start.y) }
}

export function counterArcTo(x: number, y: number): OutlinePiece {
  const end = { x, y }
  return { end, commandsFrom: start => counterClockwiseQuarterOvalTo(end, x - start.x, y - start.y) }
}

export function curveTo(cp: Point, end: Point): OutlinePiece {
  return { end, commandsFrom: () => [{ quadTo: end, cp }] }
}

export function bendTo([x1, y1]: Corner, [x2, y2]: Corner, [x, y]: Corner): OutlinePiece {
  const end = { x, y }
  return { end, commandsFrom: () => [{ cubicTo: end, cp1: { x: x1, y: y1 }, cp2: { x: x2, y: y2 } }] }
}

/** The points at a distance from a corner, on its way to `a` and to `b`: between them, the corner is rounded off. */
export function cornerCutPoints(a: Point, corner: Point, b: Point, distance: number): readonly [Point, Point] {
  const towards = (point: Point): Point => {
    const { x, y } = vectorWithLength(vectorFor(point, corner), distance)
    return { x: corner.x + x, y: corner.y + y }
  }
  return [towards(a), towards(b)]
}

/** A polygon with rounded corners; it starts at the first one, on the side of the last. */
export function softPolygon(corners: readonly Corner[], distance: number): Path {
  const points = corners.map(([x, y]) => ({ x, y }))
  const commands = points.flatMap((corner, index): Path => {
    const next = points[(index + 1) % points.length]!
    const [start, end] = cornerCutPoints(points.at(index - 1)!, corner, next, distance)
    return [index === 0 ? { moveTo: start } : { lineTo: start }, { quadTo: end, cp: corner }]
  })
  return [...commands, 'close']
}

/** How far the corners of a box of a given size are cut for its `softPolygon`. */
export function softeningOf({ width, height }: Size): number {
  return Math.min(width / 16, height / 16, 8)
}
