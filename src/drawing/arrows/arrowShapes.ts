import { type Path, pathForOval } from '../../basics/geometry/path'
import { zeroPoint } from '../../basics/geometry/point'
import type { LineDrawing } from '../../toolkit/view/viewRecord'
import { ArrowShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { ArrowPaddingLevel } from '../../toolkit/vocabulary/spacingLevels'
import { polygon, polyline } from '../shapes/frame/outlines'
import { defineConnectionArrows } from './arrowExtensions'

/**
 * All lengths are in line widths. The arrow points along +x, and the line that it decorates ends at its origin, `length`
 * before whatever the line leads to.
 */
export interface ArrowShape {
  readonly drawing: Pick<LineDrawing, 'kind' | 'path'> | null
  readonly length: number
  /** The room that branch lines leave between the arrow and the child. */
  readonly paddingLevel: ArrowPaddingLevel
}

/** To add an arrow, copy the entry of a similar one. `ArrowShapeClass` gives its place in the panel. */
const ARROW_SHAPES: Readonly<Record<ArrowShapeClass, ArrowShape>> = {
  [ArrowShapeClass.None]: { drawing: null, length: 0, paddingLevel: ArrowPaddingLevel.None },
  [ArrowShapeClass.Spearhead]: filled(3, polygon([0, 0], [-1, 2], [3, 0], [-1, -2])),
  [ArrowShapeClass.Dot]: filled(2, pathForOval(zeroPoint, 2)),
  [ArrowShapeClass.Triangle]: filled(4, polygon([0, 2], [4, 0], [0, -2])),
  [ArrowShapeClass.Square]: filled(4, polygon([0, 2], [4, 2], [4, -2], [0, -2])),
  [ArrowShapeClass.Diamond]: filled(4, polygon([-1, 0], [1.5, 2], [4, 0], [1.5, -2])),
  [ArrowShapeClass.Herringbone]: {
    drawing: {
      kind: 'stroke',
      path: [
        ...polyline([0, 0], [4, 0]),
        ...polyline([1, -2], [0, 0], [1, 2]),
        ...polyline([3, -2], [2, 0], [3, 2]),
        ...polyline([5, -2], [4, 0], [5, 2]),
      ],
    },
    length: 6,
    paddingLevel: ArrowPaddingLevel.Medium,
  },
  [ArrowShapeClass.DoubleArrow]: filled(4.5, [
    ...polygon([0, 1.5], [2.5, 0], [0, -1.5]),
    ...polygon([1.5, 2], [4.5, 0], [1.5, -2]),
  ]),
  [ArrowShapeClass.AntiTriangle]: filled(4, polygon([-1, 0], [3, 2], [3, -2])),
  [ArrowShapeClass.Attached]: filled(2, polygon([0, -2], [1, -2], [1, 2], [0, 2])),
  [ArrowShapeClass.Hook]: {
    ...filled(6, polygon([0, -2.5], [6, 0.5], [0.5, 0.5])),
    paddingLevel: ArrowPaddingLevel.Thin,
  },
}

function filled(length: number, path: Path): ArrowShape {
  return { drawing: { kind: 'fill', path }, length, paddingLevel: ArrowPaddingLevel.Medium }
}

/** The arrows at the ends of branch lines and relationships. */
export const connectionArrowExtensions = defineConnectionArrows(ARROW_SHAPES)
