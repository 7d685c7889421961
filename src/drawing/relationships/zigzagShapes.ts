/*
 * Draws zigzag lines, whose legs meet at right angles, in a form with three legs and in a flexible
 * one. Both start from the same three-leg zigzag, which fixes the ends. The flexible form then
 * runs through the stored points if there are some; otherwise it takes the three legs, or a longer
 * way around the ends where these are not clear. Next to the ends it works with stubs, short first
 * pieces that lead out of the figure before the line may turn. Stored points that lie too close
 * are pushed ahead to the end of the stub.
 */
import { inset, insetsOf } from '../../basics/geometry/insets'
import { controlBoundsOfPath, lengthOfPath, midpointOfPath } from '../../basics/geometry/pathWalk'
import { type Point, translate, zeroPoint } from '../../basics/geometry/point'
import { cornersOf } from '../../basics/geometry/rect'
import { isPointBetween } from '../../basics/geometry/segment'
import {
  addVector,
  dotProduct,
  horizontalVectorOf,
  lengthOfVector,
  vectorFor,
  vectorWithLength,
} from '../../basics/geometry/vector'
import { isNearlyEqual } from '../../basics/numbers'
import { type LayoutExtensions, mergeLayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { RelationshipEndFigure } from '../../layout/figures/relationshipFigure'
import type { RelationshipRoute } from '../../layout/figures/relationshipRoute'
import { dominantAxisOffsetOnFigure } from '../../layout/relationship/endSides'
import { RelationshipShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { normalizeFlexibleZigzagRoute } from './flexibleZigzagRoute'
import { handlesOfSlidingLegs } from './lineHandles'
import { type RelationshipEnds, type RelationshipRouteInput, resolveFlexibleControlPoints } from './relationshipEnds'
import { defineRelationshipConnectionShape, polylineThrough, withRoomForArrows } from './relationshipShape'
import { withoutRepeats } from './smoothCurve'
import { areLegsClear, doesLegLeaveOutline, legsOf, zigzagBetweenEnds } from './zigzagElbows'
import { reroutingOfZigzagCorner } from './zigzagRerouting'

/** Three legs at right angles. The two control points are its corners. */
export function makeRelationshipConnectionShapeForZigzag(): LayoutExtensions {
  const isZigzag = (shapeClass: string) => shapeClass === RelationshipShapeClass.Zigzag
  return mergeLayoutExtensions([
    defineRelationshipConnectionShape(RelationshipShapeClass.Zigzag, input => {
      const zigzag = zigzagBetweenEnds(input)
      return { ...zigzag, path: polylineThrough(pointsOfZigzag(zigzag, input)) }
    }),
    {
      relationshipExtensions: {
        viewAttributes: {
          prefersHiddenHandleLines: ({ viewAttributes }, next) =>
            isZigzag(viewAttributes.connectionShapeClass) || next(),
        },
        // For other shapes and for handles that are not corners the result is null, which passes
        // the request on to the next extension.
        rerouting(context, next) {
          const { connectionShapeClass } = context.relationshipFigure.viewAttributes
          return (isZigzag(connectionShapeClass) ? reroutingOfZigzagCorner(context) : null) ?? next()
        },
      },
    },
  ])
}

function pointsOfZigzag(zigzag: RelationshipEnds, input: RelationshipRouteInput): readonly Point[] {
  const { sourcePoint, targetPoint, controlPoint1, controlPoint2 } = zigzag
  return withRoomForArrows(sourcePoint, [controlPoint1, controlPoint2], targetPoint, input)
}

/** Any number of legs at right angles, each of which can be moved sideways. */
export function makeRelationshipConnectionShapeForFlexibleZigzag(): LayoutExtensions {
  return defineRelationshipConnectionShape(
    RelationshipShapeClass.FlexibleZigzag,
    input => {
      // The ends stay where they are when the first leg is moved.
      const zigzag = zigzagBetweenEnds(input)
      const { sourcePoint, targetPoint } = zigzag
      const storedPoints = resolveFlexibleControlPoints(input, zigzag)
      const course =
        storedPoints.length > 0 ? courseThrough(storedPoints, zigzag, input) : courseWithoutPoints(zigzag, input)
      return { sourcePoint, targetPoint, ...course, preferredAnchorPoint: midpointOfPath(course.path) }
    },
    { usesFlexibleControlPoints: true, controlPointBehavior: 'line' },
  )
}

type FlexibleCourse = Pick<RelationshipRoute, 'path' | 'flexibleControlPoints' | 'virtualControlPoints'>

function courseWithoutPoints(zigzag: RelationshipEnds, input: RelationshipRouteInput): FlexibleCourse {
  // Where an arrow takes all the room before a corner, the line begins at the corner itself.
  const points = withoutRepeats(legsAroundEnds(zigzag, input) ?? pointsOfZigzag(zigzag, input), 0.01)
  // The control points are the corners without the two ends, whereas the handles are made from the
  // whole line, its outer legs included.
  return {
    path: polylineThrough(points),
    flexibleControlPoints: points.slice(1, -1),
    virtualControlPoints: handlesOfSlidingLegs(points),
  }
}

/** More than three legs, where three would cross an end that the line was attached to; null where three will do. */
function legsAroundEnds(zigzag: RelationshipEnds, input: RelationshipRouteInput): readonly Point[] | null {
  if (areLegsClear(legsOf(zigzag), input)) return null
  const { sourcePoint, targetPoint } = zigzag
  const { sourceEndFigure, targetEndFigure, sourceArrowSpacing, targetArrowSpacing } = input
  // Without a next point the stub goes straight out of the side, 30 long or as long as the arrow
  // needs if that is more.
  const sourceStub = stubEnd(sourceEndFigure, sourcePoint, [], sourceArrowSpacing)
  const targetStub = stubEnd(targetEndFigure, targetPoint, [], targetArrowSpacing)
  const legsBy = (...turningPoints: readonly Point[]): readonly Point[] => {
    const route = normalizeFlexibleZigzagRoute([sourcePoint, sourceStub, ...turningPoints, targetStub, targetPoint])
    // Drops points at which the line doesn't bend. The slice shifts the indexes by one, so
    // route[index] is the point before and route[index + 2] the one after.
    const corners = route
      .slice(1, -1)
      .filter((point, index) => !isPointBetween(point, route[index]!, route[index + 2]!))
    return [sourcePoint, ...corners, targetPoint]
  }
  const isClear = (legs: readonly Point[]) => areLegsClear(legs, input)
  const direct = legsBy()
  // The way by the stubs alone is preferred. Otherwise up to eight lines are tried, each turning
  // at one corner around one of the ends, and the shortest clear one wins.
  const legs = isClear(direct)
    ? direct
    : [...turningPointsAround(sourceEndFigure), ...turningPointsAround(targetEndFigure)]
        .map(point => legsBy(point))
        .filter(isClear)
        .sort(
          (a, b) => lengthOfPath(polylineThrough(a), sourcePoint) - lengthOfPath(polylineThrough(b), sourcePoint),
        )[0]
  // Room for arrows is taken off only after the test for clearness, which needs the full legs.
  // Null is also the answer when no candidate is clear; the caller then draws the three legs.
  return legs ? withRoomForArrows(sourcePoint, legs.slice(1, -1), targetPoint, input) : null
}

function courseThrough(
  storedPoints: readonly Point[],
  { sourcePoint, targetPoint }: RelationshipEnds,
  input: RelationshipRouteInput,
): FlexibleCourse {
  const { sourceEndFigure, targetEndFigure, sourceArrowSpacing, targetArrowSpacing } = input
  const sourceStub = stubEnd(sourceEndFigure, sourcePoint, storedPoints, sourceArrowSpacing)
  // Seen from the target, the last stored point comes next. The list is copied because reverse
  // works in place and the original order is needed below.
  const targetStub = stubEnd(targetEndFigure, targetPoint, [...storedPoints].reverse(), targetArrowSpacing)
  // A single stored point is both first and last, so it is pushed beyond the source stub and then
  // beyond the target stub.
  const flexiblePoints = storedPoints.map((point, index) => {
    const besideSource = index === 0 ? pushBeyondStub(point, sourcePoint, sourceStub) : point
    return index === storedPoints.length - 1 ? pushBeyondStub(besideSource, targetPoint, targetStub) : besideSource
  })
  const points = normalizeFlexibleZigzagRoute(
    withRoomForArrows(sourcePoint, [sourceStub, ...flexiblePoints, targetStub], targetPoint, input),
  )
  // The outer two points on each side are the end of the line and its stub. They are worked out
  // anew on each call, so they aren't given out as control points, and the leg between them gets
  // no handle. The slices rely on the normalized route keeping these points in place.
  return {
    path: polylineThrough(points),
    flexibleControlPoints: points.slice(2, -2),
    virtualControlPoints: handlesOfSlidingLegs(points.slice(1, -1)),
  }
}

const LONGEST_STUB = 30

/**
 * The line leaves its end at a right angle; this is how far it goes before it may turn, towards the next point. It goes
 * no farther than the line does after that turn, which would have to fold back.
 */
function stubEnd(
  end: RelationshipEndFigure,
  connectionPoint: Point,
  [nextPoint, pointAfter]: readonly Point[],
  arrowSpacing: number,
): Point {
  const side = dominantAxisOffsetOnFigure(end, connectionPoint) ?? horizontalVectorOf()
  const way = nextPoint ? vectorFor(nextPoint, connectionPoint) : vectorWithLength(side, LONGEST_STUB)
  // Round ends and corners can be left in two directions.
  const isStraight = isNearlyEqual(way.x, 0) || isNearlyEqual(way.y, 0)
  const leadsOut = dotProduct(way, vectorFor(connectionPoint, end.anchorPoint)) > 0
  // The direction to the next point counts only if it is level or upright, leads away from the
  // anchor point and leaves the outline steeply enough, with room for the arrow. Otherwise the
  // dominant side decides.
  const axis =
    nextPoint && isStraight && leadsOut && doesLegLeaveOutline(end, connectionPoint, nextPoint, arrowSpacing)
      ? way
      : side
  // Only the side can be turned round here: with a side of (1, 0) and a next point at (-40, 10),
  // the stub leads to the left.
  const direction = vectorWithLength(axis, dotProduct(axis, way) < 0 ? -1 : 1)
  const nextLeg = nextPoint && pointAfter ? vectorFor(pointAfter, nextPoint) : zeroPoint
  const progress = dotProduct(direction, way)
  const nextProgress = dotProduct(direction, nextLeg)
  // Holds only if the next leg runs on in the same direction. One that runs back has negative
  // progress, and one that turns off has none, so neither lengthens the reach.
  const isNextLegParallel = isNearlyEqual(nextProgress, lengthOfVector(nextLeg))
  const reach = isNextLegParallel ? progress + nextProgress : progress
  // The room for the arrow outweighs the other limits. If the next point lies 12 straight ahead
  // and the line turns there, the stub is 12 long with an arrow spacing of 6, but 14 with a
  // spacing of 10.
  const length = Math.max(arrowSpacing + 4, Math.min(LONGEST_STUB, lengthOfVector(way), reach))
  return addVector(connectionPoint, vectorWithLength(direction, length))
}

/** A line that turns there passes the end at a distance. */
function turningPointsAround({ anchorPoint, boundingPath }: RelationshipEndFigure): readonly Point[] {
  // The negative inset enlarges the bounds. A figure from (-50, -20) to (50, 20) around an anchor
  // point at (200, 100) gives the corners of the area from (120, 50) to (280, 150). Without bounds
  // there are no points to try.
  const bounds = controlBoundsOfPath(boundingPath)
  return bounds ? Object.values(cornersOf(inset(translate(bounds, anchorPoint), insetsOf(-LONGEST_STUB)))) : []
}

/** The point, moved in the direction of the stub until it is at least as far ahead as that is long. */
function pushBeyondStub(point: Point, connectionPoint: Point, stub: Point): Point {
  const direction = vectorFor(stub, connectionPoint)
  const length = lengthOfVector(direction)
  const progress = dotProduct(vectorWithLength(direction, 1), vectorFor(point, connectionPoint))
  // Moves the point only along the stub: with a stub of 14 and a point 12 ahead, by 2. Its
  // position sideways is kept.
  return progress < length ? addVector(point, vectorWithLength(direction, length - progress)) : point
}
