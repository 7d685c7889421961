/*
 * Works out what to store while a corner of a zigzag line is dragged. The line has two corners,
 * and the same calculation serves both: the end beside the dragged corner is passed as the moving
 * one, the other as the fixed one, and the answer is then sorted back into source and target. The
 * corner arrives in the coordinates of the anchor points, while the results are offsets from them.
 */
import { intersectionsOfPathWithLine } from '../../basics/geometry/pathIntersections'
import { nearestPointTo, type Point, zeroPoint } from '../../basics/geometry/point'
import { addVector, type Vector, vectorFor } from '../../basics/geometry/vector'
import type { RelationshipReroutingContext } from '../../layout/figures/elementContexts'
import type { RelationshipEndFigure } from '../../layout/figures/relationshipFigure'
import type { RelationshipRerouting } from '../../layout/figures/relationshipRoute'

/**
 * Dragging a corner takes the middle leg along, and the end of the line beside it. The other end stays where it is. Null
 * for all other handles.
 */
export function reroutingOfZigzagCorner(context: RelationshipReroutingContext): RelationshipRerouting | null {
  const { parameters, previousResult, relationshipFigure } = context
  const { updatingPointType, controlPoint1, controlPoint2 } = parameters
  const { sourcePoint, targetPoint } = relationshipFigure.route
  const source = context.sourceEndFigure()
  const target = context.targetEndFigure()
  const noFurtherPoints = { flexibleControlPoints: null, virtualControlPoints: null }

  if (updatingPointType === 'control-point-1' && controlPoint1) {
    const drag = dragCorner(controlPoint1, source, previousResult?.sourceRefPoint, targetPoint, target)
    return {
      ...noFurtherPoints,
      sourceRefPoint: drag.refPoint,
      targetRefPoint: drag.otherRefPoint,
      controlPoint1: drag.controlPoint,
      controlPoint2: drag.otherControlPoint,
    }
  }
  // The roles are swapped here: the moving end is the target, so the other points of the result
  // belong to the source.
  if (updatingPointType === 'control-point-2' && controlPoint2) {
    const drag = dragCorner(controlPoint2, target, previousResult?.targetRefPoint, sourcePoint, source)
    return {
      ...noFurtherPoints,
      sourceRefPoint: drag.otherRefPoint,
      targetRefPoint: drag.refPoint,
      controlPoint1: drag.otherControlPoint,
      controlPoint2: drag.controlPoint,
    }
  }
  return null
}

interface CornerDrag {
  readonly refPoint: Vector
  readonly controlPoint: Vector
  readonly otherRefPoint: Vector
  readonly otherControlPoint: Vector
}

/** The points to store, each from the anchor point of its own end. */
function dragCorner(
  corner: Point,
  { anchorPoint, boundingPath }: RelationshipEndFigure,
  previousRefPoint: Vector | null | undefined,
  otherPoint: Point,
  otherEnd: RelationshipEndFigure,
): CornerDrag {
  const dragged = vectorFor(corner, anchorPoint)
  // The first leg leaves the end towards the side on which the corner lies.
  const isLevel = Math.abs(dragged.x) > Math.abs(dragged.y)
  // Keeps only the part of a vector that runs along the first leg, which makes both outer legs
  // exactly level or upright.
  const alongLeg = ({ x, y }: Vector): Vector => (isLevel ? { x, y: 0 } : { x: 0, y })
  const nearestOnLegThrough = (point: Point) => {
    const further = addVector(point, alongLeg({ x: 1, y: 1 }))
    return nearestPointTo(point, intersectionsOfPathWithLine(boundingPath, point, further, 0.01))
  }
  // The leg attaches where its line meets the outline nearest to the corner. If the outline
  // reaches from -50 to 50 across and from -30 to 30 down, a corner at (80, 20) attaches at (50,
  // 20). At (80, 40) the line misses it, so the previous point is kept, then the crossing level
  // with the anchor point is tried, and last the anchor point itself.
  const refPoint =
    nearestOnLegThrough(dragged) ?? previousRefPoint ?? nearestOnLegThrough(alongLeg(dragged)) ?? zeroPoint
  const leg = alongLeg(vectorFor(dragged, refPoint))
  const otherRefPoint = vectorFor(otherPoint, otherEnd.anchorPoint)
  // Both corners get the same position along the leg, so the middle leg stays at a right angle.
  // With the dragged corner at x = 80 and the other end at x = 150, the other corner lies -70 from
  // that end, at x = 80 too.
  return {
    refPoint,
    controlPoint: addVector(refPoint, leg),
    otherRefPoint,
    otherControlPoint: addVector(otherRefPoint, alongLeg(vectorFor(corner, otherPoint))),
  }
}
