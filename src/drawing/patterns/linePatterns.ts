/*
 * Defines the concrete line patterns by giving `defineLinePattern` a function that turns a
 * `PlainLine` into a drawing. The solid patterns use the tapered outline when there is one; the
 * dashed and dotted ones stroke the path in any case, which is why the two dashes on offer for
 * topic connections name a solid fallback. The hand-drawn patterns roughen the path one subpath at
 * a time, or build a hatched band for a solid line that tapers.
 */
import type { Path, PathCommand } from '../../basics/geometry/path'
import { walkPath } from '../../basics/geometry/pathWalk'
import type { Point } from '../../basics/geometry/point'
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import { LineCapStyle } from '../../toolkit/text/textEnums'
import type { LineDrawing } from '../../toolkit/view/viewRecord'
import { LinePattern } from '../../toolkit/vocabulary/patterns'
import { type HandDrawnOptions, handDrawnBaseOptions } from '../handDrawn/handDrawnOptions'
import { roughFillPath } from '../handDrawn/roughFill'
import { roughStrokePath } from '../handDrawn/roughStrokes'
import { defineLinePattern, type LinePatternOptions, type PlainLine } from './linePattern'

const never = () => false

/** Dash lengths are in view units, whatever the width of the line. */
const DASHES = [9, 3]

/**
 * Null ends the chain with nothing drawn. Relationships are not offered this pattern, though one
 * that has it is still drawn as nothing.
 */
export function makeLinePatternForNone(): LayoutExtensions {
  return defineLinePattern(LinePattern.None, () => null, { isAvailableForRelationshipConnection: never })
}

export function makeLinePatternForSolid(): LayoutExtensions {
  return defineLinePattern(LinePattern.Solid, ({ path, taperedOutline }) =>
    taperedOutline ? { kind: 'fill', path: taperedOutline } : { kind: 'stroke', path, lineCap: LineCapStyle.Butt },
  )
}

export function makeLinePatternForDash(): LayoutExtensions {
  return defineLinePattern(LinePattern.Dash, dashed(DASHES), {
    taperedFallback: LinePattern.Solid,
    isAvailableForSummaryLine: never,
  })
}

/** Patterns that are too restless for the lines of topics. */
const forBoundariesAndRelationships: LinePatternOptions = {
  isAvailableForTopicNodeBorder: never,
  isAvailableForTopicConnection: never,
  isAvailableForSummaryLine: never,
}

export function makeLinePatternForDot(): LayoutExtensions {
  return defineLinePattern(LinePattern.Dot, dashed([3, 3]), forBoundariesAndRelationships)
}

export function makeLinePatternForDashDot(): LayoutExtensions {
  return defineLinePattern(LinePattern.DashDot, dashed([9, 3, 3, 3]), forBoundariesAndRelationships)
}

export function makeLinePatternForDashDotDot(): LayoutExtensions {
  return defineLinePattern(LinePattern.DashDotDot, dashed([9, 3, 3, 3, 3, 3]), forBoundariesAndRelationships)
}

export function makeLinePatternForHandDrawnSolid(): LayoutExtensions {
  return defineLinePattern(
    LinePattern.HandDrawnSolid,
    ({ path, taperedOutline, lineWidth, handDrawnConfig }) =>
      taperedOutline
        ? handDrawnBand(path, taperedOutline, lineWidth)
        : { kind: 'stroke', path: handDrawnStrokes(path, handDrawnConfig) },
    { isHandDrawn: true },
  )
}

/**
 * The path is roughened first and dashed afterwards, so the dashes run along the roughened
 * strokes.
 */
export function makeLinePatternForHandDrawnDash(): LayoutExtensions {
  return defineLinePattern(
    LinePattern.HandDrawnDash,
    line => dashed(DASHES)({ ...line, path: handDrawnStrokes(line.path, line.handDrawnConfig) }),
    { isHandDrawn: true, taperedFallback: LinePattern.HandDrawnSolid, isAvailableForSummaryLine: never },
  )
}

function dashed(dashArray: readonly number[]): (line: Pick<PlainLine, 'path'>) => LineDrawing {
  return ({ path }) => ({ kind: 'stroke', path, lineCap: LineCapStyle.Butt, dashArray })
}

/** Each subpath is a line of its own, whose ends must not be joined to those of the next one. */
function handDrawnStrokes(path: Path, options: HandDrawnOptions): Path {
  const subpaths = subpathsOf(path)
  return subpaths.length === 1
    ? roughStrokePath(subpaths[0], options)
    : subpaths.flatMap(subpath => roughStrokePath(subpath, options))
}

/**
 * Splits before each `moveTo`: two lines of `moveTo` and `lineTo` give two lists of two commands.
 * An empty path gives no list, and commands before a first `moveTo` form a list of their own.
 */
function subpathsOf(path: Path): readonly Path[] {
  const subpaths: PathCommand[][] = []
  for (const command of path) {
    // `'close'` is a plain string, on which `in` would throw, so it has to be ruled out first.
    const startsSubpath = command !== 'close' && 'moveTo' in command
    if (startsSubpath || subpaths.length === 0) subpaths.push([])
    subpaths.at(-1)!.push(command)
  }
  return subpaths
}

/** The outline of a tapered line, hatched across the line's direction. */
function handDrawnBand(path: Path, outline: Path, lineWidth: number): LineDrawing {
  // The sign of `direction.x * direction.y` picks the hatching angle: from (0, 0) to (90, 60) the
  // product is 5400, giving 135; to (90, -60) it is -5400, giving 45. A horizontal or vertical
  // line gives 0 and also gets 45.
  const direction = directionOf(path)
  const border = roughStrokePath(outline, handDrawnBaseOptions())
  // Border and hatching end up in one drawing with one width, so the hatching is computed for
  // `lineWidth` too. For a width of 3 the gap is about 3.3.
  const hatching = roughFillPath(outline, {
    ...handDrawnBaseOptions(),
    fillStyle: 'hachure',
    roughness: 1.4,
    hachureAngle: direction.x * direction.y > 0 ? 135 : 45,
    strokeWidth: lineWidth,
    fillWidth: lineWidth,
    hachureGap: 1.1 * lineWidth,
  })
  return { kind: 'stroke', path: [...border, ...hatching], lineWidth }
}

/** From the start of the path's first segment to the end of its last one. */
function directionOf(path: Path): Point {
  const segmentEnds = (start: Point, end: Point) => ({ start, end })
  const segments = walkPath(path, { line: segmentEnds, cubic: segmentEnds })
  const first = segments[0]
  const last = segments.at(-1)
  // A path without segments has no direction; the zeros then lead to an angle of 45.
  return first && last ? { x: last.end.x - first.start.x, y: last.end.y - first.start.y } : { x: 0, y: 0 }
}
