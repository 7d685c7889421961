/*
 * Defines how each class of boundary outlines its content. Each maker hands
 * `defineBoundaryBodyShape` a function that turns a frame into a path; choosing the class, the
 * paddings and the border rect are settled there. Most shapes follow the border rect, while the
 * two polygons are built from the hull of the covered topics. Focus and Cross return a separate
 * `borderPath` beside the full rectangle.
 */
import { inset, insetsOf } from '../../basics/geometry/insets'
import { type Path, pathForRect, pathForRoundedRect } from '../../basics/geometry/path'
import { bottomOf, leftOf, type Rect, rightOf, topOf } from '../../basics/geometry/rect'
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import { BoundaryShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { defineBoundaryBodyShape } from './boundaryBodyShape'
import { pathWithEdgesOf, sag, scallop, wave } from './edgeRows'
import { hullOfCoveredTopics, roundedPolygonPath } from './hullShapes'

export function makeBoundaryBodyShapeForRect(): LayoutExtensions {
  return defineBoundaryBodyShape(BoundaryShapeClass.Rect, ({ borderRect }) => ({ path: pathForRect(borderRect) }))
}

export function makeBoundaryBodyShapeForRoundedRect(): LayoutExtensions {
  return defineBoundaryBodyShape(BoundaryShapeClass.RoundedRect, ({ borderRect, lineWidth }) => {
    // Half of each side is the limit, since the curves at both ends of a side would overlap beyond
    // it. On a rect of 28 by 28 with a line width of 10, the radius is 14 instead of 16.
    const radius = Math.min(6 + lineWidth, borderRect.width / 2, borderRect.height / 2)
    return { path: pathForRoundedRect(borderRect, radius) }
  })
}

export function makeBoundaryBodyShapeForPolygon(): LayoutExtensions {
  return defineBoundaryBodyShape(
    BoundaryShapeClass.Polygon,
    frame => {
      // The hull may have no corners; the path is then empty instead of starting at an undefined
      // point.
      const [first, ...others] = hullOfCoveredTopics(frame)
      return { path: first ? [{ moveTo: first }, ...others.map(corner => ({ lineTo: corner })), 'close'] : [] }
    },
    { hidesTitle: true, keepsTitleFromEditing: true },
  )
}

/**
 * With a border rect that starts at 1, the corners lie at 6 and the control points of the curves
 * reach back out to 1.
 */
export function makeBoundaryBodyShapeForScallops(): LayoutExtensions {
  return defineBoundaryBodyShape(BoundaryShapeClass.Scallops, ({ borderRect }) => ({
    // Further in than other borders: the scallops bulge outwards.
    path: pathWithEdgesOf(scallop, inset(borderRect, insetsOf(5))),
  }))
}

export function makeBoundaryBodyShapeForWaves(): LayoutExtensions {
  return defineBoundaryBodyShape(BoundaryShapeClass.Waves, ({ borderRect }) => ({
    path: pathWithEdgesOf(wave, borderRect),
  }))
}

/**
 * The edges bend inwards, so the border rect needs no inset here.
 */
export function makeBoundaryBodyShapeForTension(): LayoutExtensions {
  return defineBoundaryBodyShape(BoundaryShapeClass.Tension, ({ borderRect }) => ({
    path: pathWithEdgesOf(sag, borderRect),
  }))
}

/**
 * Hides the title as the sharp polygon does, but leaves its editing as the other extensions
 * decide.
 */
export function makeBoundaryBodyShapeForRoundedPolygon(): LayoutExtensions {
  return defineBoundaryBodyShape(
    BoundaryShapeClass.RoundedPolygon,
    frame => ({ path: roundedPolygonPath(hullOfCoveredTopics(frame)) }),
    { hidesTitle: true },
  )
}

/** Only the corners are stroked. */
export function makeBoundaryBodyShapeForFocus(): LayoutExtensions {
  return defineBoundaryBodyShape(BoundaryShapeClass.Focus, ({ borderRect }) => ({
    path: pathForRect(borderRect),
    borderPath: cornerBrackets(borderRect),
  }))
}

function cornerBrackets(rect: Rect): Path {
  const [left, top, right, bottom] = [leftOf(rect), topOf(rect), rightOf(rect), bottomOf(rect)]
  // With an eighth of the shorter side, the two brackets along a side cover at most a quarter of
  // it and can't meet. The limit of 60 takes effect once the shorter side exceeds 480.
  const length = Math.min(60, Math.min(rect.width, rect.height) / 8)
  // Four separate strokes, clockwise from the top-left corner. Each begins with its own `moveTo`,
  // without which a line would join one corner to the next.
  return [
    { moveTo: { x: left, y: top + length } },
    { lineTo: { x: left, y: top } },
    { lineTo: { x: left + length, y: top } },
    { moveTo: { x: right - length, y: top } },
    { lineTo: { x: right, y: top } },
    { lineTo: { x: right, y: top + length } },
    { moveTo: { x: right, y: bottom - length } },
    { lineTo: { x: right, y: bottom } },
    { lineTo: { x: right - length, y: bottom } },
    { moveTo: { x: left + length, y: bottom } },
    { lineTo: { x: left, y: bottom } },
    { lineTo: { x: left, y: bottom - length } },
  ]
}

/** The sides cross each other at the corners. */
export function makeBoundaryBodyShapeForCross(): LayoutExtensions {
  // The overhang is a fixed 10 at any line width, and the paddings don't grow with it: with a line
  // width of 2 the upper side starts at x = 1 - 10 = -9, outside the body's own frame.
  return defineBoundaryBodyShape(BoundaryShapeClass.Cross, ({ borderRect }) => ({
    path: pathForRect(borderRect),
    borderPath: crossingSides(borderRect, 10),
  }))
}

function crossingSides(rect: Rect, overhang: number): Path {
  const [left, top, right, bottom] = [leftOf(rect), topOf(rect), rightOf(rect), bottomOf(rect)]
  // Each side is a stroke of its own, lengthened at both ends, so two neighbours cross at the
  // corner of the rect instead of joining there.
  return [
    { moveTo: { x: left - overhang, y: top } },
    { lineTo: { x: right + overhang, y: top } },
    { moveTo: { x: right, y: top - overhang } },
    { lineTo: { x: right, y: bottom + overhang } },
    { moveTo: { x: right + overhang, y: bottom } },
    { lineTo: { x: left - overhang, y: bottom } },
    { moveTo: { x: left, y: bottom + overhang } },
    { lineTo: { x: left, y: top - overhang } },
  ]
}
