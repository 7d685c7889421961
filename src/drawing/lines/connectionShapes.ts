/*
 * Describes the course of the line from a parent topic to a child, one maker for each connection
 * class. connectionShapeAlong hands each callback a line in the common frame: a stem that leads to
 * `from`, which is the parting point or else the start, and the end at the child. The callback
 * appends its own pieces to the stem and returns them with a function for the tapered outline.
 * That function gets the same corners or control points as the path, so a bend changed in one
 * place has to reach both. Shapes that need other start or parting points pass their own callbacks
 * as the last argument.
 */
import { distanceBetween, type Point } from '../../basics/geometry/point'
import { vectorFor, vectorWithLength } from '../../basics/geometry/vector'
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import { transposerForGrowthDirection } from '../../layout/queries/growthDirections'
import { BranchConnectionClass } from '../../toolkit/vocabulary/shapeIds'
import { ConnectionSpacingLevel } from '../../toolkit/vocabulary/spacingLevels'
import { spreadRadialStartPoint } from './connectionEndpoints'
import { connectionShapeAlong, defineTopicConnectionShape } from './connectionShape'
import {
  taperedBightOutline,
  taperedCurveOutline,
  taperedElbowOutline,
  taperedRoundedElbowOutline,
  taperedRoundedFoldOutline,
  taperedStraightOutline,
} from './taperedOutlines'

// Every line is described as if the child lay below its parent: x is across, y along the way.

/** Bends at first, then runs straight into the child. */
export function makeTopicConnectionShapeForCurve(): LayoutExtensions {
  return defineTopicConnectionShape(BranchConnectionClass.Curve, {
    spacingLevel: ConnectionSpacingLevel.Medium,
    describeShape: context =>
      connectionShapeAlong(context, line => {
        const { stem, from, end } = line
        // Level with the child across the way, so the curve arrives running straight along. From
        // 60 to 191 the control point lies at 60 + 131 / 5 = 86.2.
        const cp = { x: end.x, y: from.y + (end.y - from.y) / 5 }
        return { path: [...stem, { quadTo: end, cp }], taperedOutline: () => taperedCurveOutline(line, cp) }
      }),
  })
}

export function makeTopicConnectionShapeForStraight(): LayoutExtensions {
  return defineTopicConnectionShape(BranchConnectionClass.Straight, {
    spacingLevel: ConnectionSpacingLevel.Medium,
    describeShape: context =>
      connectionShapeAlong(context, line => ({
        path: [...line.stem, { lineTo: line.end }],
        taperedOutline: () => taperedStraightOutline(line),
      })),
  })
}

/** Across first, then along. */
export function makeTopicConnectionShapeForElbow(): LayoutExtensions {
  return defineTopicConnectionShape(BranchConnectionClass.Elbow, {
    spacingLevel: ConnectionSpacingLevel.Thin,
    enableOutwardOffset: false,
    describeShape: context =>
      connectionShapeAlong(
        context,
        line => {
          // Without a distance across, the corner equals `from` and the first leg has no length;
          // the outline drops points that coincide. In a cross connection `nowhere` leaves out the
          // parting point, so `from` is the start itself.
          const corner = { x: line.end.x, y: line.from.y }
          return {
            path: [...line.stem, { lineTo: corner }, { lineTo: line.end }],
            taperedOutline: () => taperedElbowOutline(line, corner),
          }
        },
        { computeDivergencePointForCrossConnection: nowhere },
      ),
  })
}

export function makeTopicConnectionShapeForRoundedElbow(): LayoutExtensions {
  return defineTopicConnectionShape(BranchConnectionClass.RoundedElbow, {
    spacingLevel: ConnectionSpacingLevel.Thin,
    enableOutwardOffset: false,
    describeShape: context =>
      connectionShapeAlong(
        context,
        line => {
          const { stem, from, end } = line
          const corner = { x: end.x, y: from.y }
          // Both ends are measured from the corner, each along its own leg, and a leg shorter than
          // 10 is used up whole. With the corner as control point, the curve joins both legs
          // without a kink.
          const rounded = { start: pointOnTheWay(corner, from, 10), end: pointOnTheWay(corner, end, 10) }
          return {
            path: [...stem, { lineTo: rounded.start }, { quadTo: rounded.end, cp: corner }, { lineTo: end }],
            taperedOutline: () => taperedRoundedElbowOutline(line, rounded),
          }
        },
        { computeDivergencePointForCrossConnection: nowhere },
      ),
  })
}

/** Slanted, then along for the last third of the way. */
export function makeTopicConnectionShapeForFold(): LayoutExtensions {
  return defineTopicConnectionShape(BranchConnectionClass.Fold, {
    spacingLevel: ConnectionSpacingLevel.Medium,
    describeShape: context =>
      connectionShapeAlong(context, line => {
        const { stem, from, end } = line
        // From 60 to 191 the fold lies at 60 + 131 × 2 / 3 = 147.33. It is a single sharp corner,
        // so the outline for elbows serves here too.
        const fold = { x: end.x, y: from.y + ((end.y - from.y) * 2) / 3 }
        return {
          path: [...stem, { lineTo: fold }, { lineTo: end }],
          taperedOutline: () => taperedElbowOutline(line, fold),
        }
      }),
  })
}

export function makeTopicConnectionShapeForRoundedFold(): LayoutExtensions {
  return defineTopicConnectionShape(BranchConnectionClass.RoundedFold, {
    spacingLevel: ConnectionSpacingLevel.Medium,
    describeShape: context =>
      connectionShapeAlong(context, line => {
        const { stem, from, end } = line
        const knee = { x: end.x, y: (from.y + end.y) / 2 }
        // Half of the shorter extent, so neither end of the curve can pass the end of its leg.
        // With 60 across and 131 along, the radius is 30: the curve begins 30 before the knee and
        // ends 15 after it. A level line gets 0.
        const radius = Math.min(Math.abs(end.x - from.x), Math.abs(end.y - from.y)) / 2
        const rounded = { start: pointOnTheWay(knee, from, radius), end: pointOnTheWay(knee, end, radius / 2) }
        return {
          path: [...stem, { lineTo: rounded.start }, { quadTo: rounded.end, cp: knee }, { lineTo: end }],
          taperedOutline: () => taperedRoundedFoldOutline(line, rounded),
        }
      }),
  })
}

/** An S from the side of the parent; several lines begin side by side. */
export function makeTopicConnectionShapeForBight(): LayoutExtensions {
  return defineTopicConnectionShape(BranchConnectionClass.Bight, {
    spacingLevel: ConnectionSpacingLevel.Medium,
    describeShape: context =>
      connectionShapeAlong(
        context,
        line => {
          const { stem, start, divergence, end } = line
          // Normal connections have no parting point because of the callbacks below, so their S
          // spans the whole way from the parent. A cross connection has one and swerves after it.
          const { cp1, cp2 } = divergence ? bendAfter(divergence, end) : bendBetween(start, end)
          return {
            path: [...stem, { cubicTo: end, cp1, cp2 }],
            taperedOutline: () => taperedBightOutline(line, cp1, cp2),
          }
        },
        {
          computeStartPointForRadialConnection({ x }) {
            const { topicFigure, childOffset, offsetForChildTopicById } = context
            // Lines don't always end level with the child's anchor point: at an underlined title they end below it.
            return spreadRadialStartPoint(topicFigure.node.nodeView, { x, y: childOffset.y }, offsetForChildTopicById)
          },
          computeDivergencePointForRadialConnectionWhenStartPointIsPreferred: nowhere,
          computeDivergencePointForNormalConnection: nowhere,
          // Takes the place of the start across the direction and that of the end along it.
          // Growing down from (0, 50) to (91, 200), this gives (0, 200), so the line first runs
          // straight until it is level with its end.
          computeDivergencePointForCrossConnection: (startPoint, endPoint, direction) => {
            const { tPoint, rPoint } = transposerForGrowthDirection(direction)
            return rPoint({ x: tPoint(startPoint).x, y: tPoint(endPoint).y })
          },
        },
      ),
  })
}

interface Bend {
  readonly cp1: Point
  readonly cp2: Point
}

/**
 * Each control point keeps the x of its own end, so the S leaves and arrives running along the
 * way. From 50 to 191 they lie at 155.75 and 120.5; the first reaching beyond the second makes the
 * middle of the S steep.
 */
function bendBetween(start: Point, end: Point): Bend {
  const length = end.y - start.y
  return {
    cp1: { x: start.x, y: start.y + (length * 3) / 4 },
    cp2: { x: end.x, y: start.y + length / 2 },
  }
}

/**
 * The parting point is already level with the end, so a bend needs a swerve of its own: first out
 * to one side, then to the other. Over a length of 91 that is 18.2 out at 30.33 and 15.17 back at
 * 60.67.
 */
function bendAfter(divergence: Point, end: Point): Bend {
  const length = end.y - divergence.y
  return {
    cp1: { x: divergence.x - length / 5, y: divergence.y + length / 3 },
    cp2: { x: end.x + length / 6, y: divergence.y + (length * 2) / 3 },
  }
}

/**
 * Stands for "no parting point". It may be declared down here because it is read when a shape is
 * described, after the module has loaded.
 */
const nowhere = () => null

/** The point at a distance from one point towards another, or the other one when that is nearer. */
function pointOnTheWay(from: Point, to: Point, distance: number): Point {
  // vectorFor takes the target first, so this vector points from `from` to `to`. The minimum keeps
  // the result from passing `to`.
  const { x, y } = vectorWithLength(vectorFor(to, from), Math.min(distance, distanceBetween(from, to)))
  return { x: from.x + x, y: from.y + y }
}
