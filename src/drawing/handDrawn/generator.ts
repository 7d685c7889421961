import type { Op } from 'roughjs/bin/core'
import { RoughGenerator } from 'roughjs/bin/generator'
import { type Path, type PathCommand, svgPathDataOf } from '../../basics/geometry/path'
import type { Point } from '../../basics/geometry/point'
import { HAND_DRAWN_SEED, type HandDrawnOptions } from './handDrawnOptions'
import { hatchLinesOf } from './hatching'

/** One drawing step of the generator: a move, a line or a cubic curve. */
export type SketchStep = Op

/** Strokes along the path. Each stroke of a segment begins with a move; a segment that is drawn twice has two in turn. */
export function roughPathOps(path: Path, options: HandDrawnOptions): readonly SketchStep[] {
  // The generator would fill the path as well, which takes much longer than the strokes.
  const strokesAlone = { ...generatorOptionsOf(options), fill: 'none' }
  const { sets } = new RoughGenerator().path(path.map(svgPathDataOf).join(''), strokesAlone)
  return sets.find(({ type }) => type === 'path')?.ops ?? []
}

/** A fill of the polygon without its outline: an area for the fill style "solid", else strokes. */
export function roughPolygonFillOps(polygon: readonly Point[], options: HandDrawnOptions): readonly SketchStep[] {
  if (options.fillStyle === 'hachure') return hatchedFillOps(polygon, options)
  const corners = polygon.map(({ x, y }): [number, number] => [x, y])
  const { sets } = new RoughGenerator().polygon(corners, { ...generatorOptionsOf(options), stroke: 'none' })
  return sets.flatMap(({ ops }) => ops)
}

/** The generator's own hatching misses the polygon by up to the gap between two lines. It only draws the lines here. */
function hatchedFillOps(polygon: readonly Point[], options: HandDrawnOptions): readonly SketchStep[] {
  const generator = new RoughGenerator()
  const { strokeWidth, hachureAngle } = generator.defaultOptions
  const { fillWidth = strokeWidth } = options
  const hatching = {
    angle: options.hachureAngle ?? hachureAngle,
    gap: options.hachureGap ?? fillWidth,
    strokeWidth: fillWidth,
  }
  const lineOptions = generatorOptionsOf({ ...options, disableMultiStroke: options.disableMultiStrokeFill })
  return hatchLinesOf(polygon, hatching).flatMap(({ start, end }, index) => {
    // With one seed for all, the lines would tremble in step.
    const { sets } = generator.line(start.x, start.y, end.x, end.y, { ...lineOptions, seed: HAND_DRAWN_SEED + index })
    return sets.flatMap(({ ops }) => ops)
  })
}

function generatorOptionsOf({ roughness, ...options }: HandDrawnOptions): HandDrawnOptions {
  // Without a seed, the generator would draw the path differently every time.
  return { seed: HAND_DRAWN_SEED, ...options, ...(roughness && { roughness }) }
}

export function pathCommandOf({ op, data }: SketchStep): PathCommand {
  switch (op) {
    case 'move':
      return { moveTo: pointAt(data, 0) }
    case 'lineTo':
      return { lineTo: pointAt(data, 0) }
    case 'bcurveTo':
      return { cubicTo: pointAt(data, 4), cp1: pointAt(data, 0), cp2: pointAt(data, 2) }
  }
}

function pointAt(data: readonly number[], index: number): Point {
  return { x: data[index]!, y: data[index + 1]! }
}
