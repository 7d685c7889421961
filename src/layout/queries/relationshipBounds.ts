import { pointOnCubicAt } from '../../basics/geometry/curves'
import { inset, insetsOf } from '../../basics/geometry/insets'
import type { Path } from '../../basics/geometry/path'
import { controlBoundsOfPath, walkPath } from '../../basics/geometry/pathWalk'
import { type Point, translate } from '../../basics/geometry/point'
import { boundsOfPoints, boundsOfRects, type Rect, rectOf, zeroRect } from '../../basics/geometry/rect'
import type { ShapeView } from '../../toolkit/view/viewRecord'
import type { RelationshipFigure } from '../figures/relationshipFigure'
import { absoluteBoundsOfFigure } from './figureBounds'

type DrawnRelationship = Pick<RelationshipFigure, 'anchorPoint' | 'bounds' | 'connection' | 'title'>

/** In sheet coordinates. The accurate bounds follow the drawn line, not its control points. */
export function absoluteBoundsOfRelationship(figure: DrawnRelationship, accurate = false): Rect {
  return accurate ? boundsOfRelationshipViews(figure) : absoluteBoundsOfFigure(figure)
}

/** What the line, the arrows and the title of a relationship cover, in sheet coordinates. */
export function boundsOfRelationshipViews(figure: Omit<DrawnRelationship, 'bounds'>): Rect {
  const { connectionLineView, connectionSourceArrowView, connectionTargetArrowView } = figure.connection
  return (
    boundsOfRects(
      connectionLineView && boundsOfStrokedPath(connectionLineView.path, connectionLineView.lineWidth ?? 1),
      boundsOfArrow(connectionSourceArrowView),
      boundsOfArrow(connectionTargetArrowView),
      translate(rectOf(figure.title.titleView), figure.anchorPoint),
    ) ?? zeroRect
  )
}

function boundsOfArrow(view: ShapeView | null): Rect | null {
  const bounds = view && controlBoundsOfPath(view.path)
  return bounds && view.strokeColor && view.lineWidth ? inset(bounds, insetsOf(-view.lineWidth)) : bounds
}

const CUBIC_STEPS = 100

/** What a stroked line covers; null for a path that draws nothing. */
export function boundsOfStrokedPath(path: Path, lineWidth: number): Rect | null {
  const grow = (bounds: Rect, distance: number): Rect => inset(bounds, insetsOf(-distance))
  return boundsOfRects(
    ...walkPath<Rect>(path, {
      line: (start, end) => grow(boundsOfPoints(start, end), lineWidth / 2),
      quad: (start, end, cp) => grow(boundsOfPoints(start, end, cp), lineWidth / 2),
      cubic: (start, end, cp1, cp2) => {
        const points: Point[] = []
        for (let step = 1; step < CUBIC_STEPS; step++) {
          points.push(pointOnCubicAt(start, end, cp1, cp2, step / CUBIC_STEPS))
        }
        // The samples may miss the very tip of a bend.
        return grow(boundsOfPoints(start, end, ...points), 2 * lineWidth)
      },
    }),
  )
}
