import { intersectionsOfPathWithLine } from '../../basics/geometry/pathIntersections'
import { nearestPointTo, type Point, zeroPoint } from '../../basics/geometry/point'
import { addVector, scaleVector, type Vector, vectorFor } from '../../basics/geometry/vector'
import type { RelationshipReroutingContext } from '../../layout/figures/elementContexts'
import type { RelationshipEndFigure } from '../../layout/figures/relationshipFigure'
import type { ControlPointSpec, RelationshipRerouting } from '../../layout/figures/relationshipRoute'
import { defaultRelationshipRerouting } from '../../layout/relationship/relationshipRoute'

/** Dragging a corner takes the middle leg along, and the end of the line beside it. Null for all other handles. */
export function reroutingOfZigzagCorner(context: RelationshipReroutingContext): RelationshipRerouting | null {
  const { parameters, previousResult, relationshipFigure } = context
  const { updatingPointType, controlPoint1, controlPoint2 } = parameters
  const { sourcePoint, targetPoint } = relationshipFigure.route
  const source = context.sourceEndFigure()
  const target = context.targetEndFigure()
  const others = { ...defaultRelationshipRerouting(context), flexibleControlPoints: null, virtualControlPoints: null }

  if (updatingPointType === 'control-point-1' && controlPoint1) {
    const drag = dragCorner(controlPoint1, source, previousResult?.sourceRefPoint, targetPoint, target)
    return {
      ...others,
      sourceRefPoint: drag.refPoint,
      controlPoint1: drag.controlPoint,
      controlPoint2: drag.otherControlPoint,
    }
  }
  if (updatingPointType === 'control-point-2' && controlPoint2) {
    const drag = dragCorner(controlPoint2, target, previousResult?.targetRefPoint, sourcePoint, source)
    return {
      ...others,
      targetRefPoint: drag.refPoint,
      controlPoint1: drag.otherControlPoint,
      controlPoint2: drag.controlPoint,
    }
  }
  return null
}

interface CornerDrag {
  readonly refPoint: Vector
  readonly controlPoint: ControlPointSpec
  readonly otherControlPoint: ControlPointSpec
}

/** The points to store, each from the anchor point of its own end. The other end of the line stays where it is. */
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
  const alongLeg = ({ x, y }: Vector): Vector => (isLevel ? { x, y: 0 } : { x: 0, y })
  const nearestOnLegThrough = (point: Point) => {
    const further = addVector(point, alongLeg({ x: 1, y: 1 }))
    return nearestPointTo(point, intersectionsOfPathWithLine(boundingPath, point, further, 0.01))
  }
  const refPoint =
    nearestOnLegThrough(dragged) ?? previousRefPoint ?? nearestOnLegThrough(alongLeg(dragged)) ?? zeroPoint
  const leg = alongLeg(vectorFor(dragged, refPoint))
  const otherOffset = vectorFor(otherPoint, otherEnd.anchorPoint)
  const otherLeg = alongLeg(vectorFor(corner, otherPoint))
  // On the ray through where the line meets its other end, which thereby stays there.
  const growth = isLevel ? otherLeg.x / otherOffset.x : otherLeg.y / otherOffset.y
  const otherWay = growth > 0 && Number.isFinite(growth) ? scaleVector(otherOffset, growth) : otherLeg
  return {
    refPoint,
    controlPoint: addVector(refPoint, leg),
    otherControlPoint: addVector(otherOffset, otherWay),
  }
}
