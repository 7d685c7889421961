/*
 * Defines the five kinds of lines that join a summary to the topics it covers. Each maker hands
 * `defineBracket` a class and a function that draws from three points: the start, the tip and the
 * end. Those points come from `summaryBodyGeometry`, and `defineSummaryBodyShape` turns the result
 * to the side where the summary stands, so the drawing functions deal with one direction only.
 */
import type { Path } from '../../basics/geometry/path'
import type { Point } from '../../basics/geometry/point'
import { interpolateAt } from '../../basics/numbers'
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import { SummaryShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { defineSummaryBodyShape, summaryBodyGeometry } from './summaryBodyShape'

// The brackets open to the left, towards the covered topics.

export function makeSummaryBodyShapeForAngle(): LayoutExtensions {
  return defineBracket(SummaryShapeClass.Angle, (start, tip, end) => [
    { moveTo: start },
    { lineTo: tip },
    { lineTo: end },
  ])
}

export function makeSummaryBodyShapeForSquare(): LayoutExtensions {
  return defineBracket(SummaryShapeClass.Square, (start, tip, end) => {
    const bar = interpolateAt(1 / 2)(start.x, tip.x)
    return [
      { moveTo: start },
      { lineTo: { x: bar, y: start.y } },
      { lineTo: { x: bar, y: end.y } },
      { lineTo: end },
      { moveTo: { x: bar, y: tip.y } },
      { lineTo: tip },
    ]
  })
}

export function makeSummaryBodyShapeForRound(): LayoutExtensions {
  return defineBracket(SummaryShapeClass.Round, (start, tip, end) => {
    // With open ends at 259.5 and the tip at 283.5 this is 275.5. Both control points lie straight
    // above and below it, so the two curves meet there upright, without a kink.
    const bulge = { x: interpolateAt(2 / 3)(start.x, tip.x), y: tip.y }
    return [
      { moveTo: start },
      { quadTo: bulge, cp: { x: bulge.x, y: start.y } },
      { quadTo: end, cp: { x: bulge.x, y: end.y } },
      { moveTo: bulge },
      { lineTo: tip },
    ]
  })
}

export function makeSummaryBodyShapeForCurly(): LayoutExtensions {
  // The control points reach 10 beyond the tip and 10 behind the open ends, which gives the double
  // swing. At the tip both curves arrive level from the left, and so form a point.
  return defineBracket(SummaryShapeClass.Curly, (start, tip, end) => [
    { moveTo: start },
    { cubicTo: tip, cp1: { x: tip.x + 10, y: start.y }, cp2: { x: start.x - 10, y: tip.y } },
    { cubicTo: end, cp1: { x: end.x - 10, y: tip.y }, cp2: { x: tip.x + 10, y: end.y } },
  ])
}

export function makeSummaryBodyShapeForStraight(): LayoutExtensions {
  // The open ends have no lines here; their `x` just helps to place the bar halfway to the tip.
  return defineBracket(SummaryShapeClass.Straight, (start, tip, end) => {
    const bar = interpolateAt(1 / 2)(start.x, tip.x)
    return [
      { moveTo: { x: bar, y: start.y } },
      { lineTo: { x: bar, y: end.y } },
      { moveTo: { x: bar, y: tip.y } },
      { lineTo: tip },
    ]
  })
}

function defineBracket(
  shapeClass: SummaryShapeClass,
  draw: (start: Point, tip: Point, end: Point) => Path,
): LayoutExtensions {
  // All five use the usual measures, so changing the shape class alters neither the bounds nor the
  // place of the summary topic.
  return defineSummaryBodyShape(shapeClass, ({ contentBounds, lineWidth }) => {
    const geometry = summaryBodyGeometry(contentBounds, lineWidth)
    const { bounds, topicRefPoint, pathStartPoint, pathMiddlePoint, pathEndPoint } = geometry
    return { bounds, topicRefPoint, path: draw(pathStartPoint, pathMiddlePoint, pathEndPoint) }
  })
}
