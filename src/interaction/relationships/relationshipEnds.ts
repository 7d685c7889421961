/*
 * Finds the object that a relationship can be tied to, either under a point or near it. The exact
 * search walks the topics and stops at the first hit, trying zones last. The search around a point
 * first gathers candidates whose bounds meet a square, then measures the real distance to their
 * outlines. Both share the helpers that filter boundaries and zones, and differ only in the test
 * passed to them.
 */
import { distanceBetween, type Point } from '../../basics/geometry/point'
import { doRectsIntersect, isPointInside, type Rect, rectCenteredAt } from '../../basics/geometry/rect'
import type { PointerTarget } from '../../editing/context/editContext'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import {
  absoluteBodyBoundsOfBoundary,
  absoluteBodyBoundsOfFigure,
  absoluteBranchBoundsOf,
  connectionPointOnBoundingPath,
} from '../../layout/queries/figureBounds'
import { topicFiguresIn } from '../../layout/queries/topicFigures'
import {
  absoluteHitRegionOfTopicNode,
  isBranchOutsideRect,
  topicNodesIntersectingWithRect,
} from '../../layout/queries/topicsInRect'

// Relationships end at topics, boundaries and unfolded zones.

/** What lies at the point itself. */
export function relationshipEndAtPoint(sheetFigure: SheetFigure, point: Point): PointerTarget | null {
  const holdsPoint = (bounds: Rect) => isPointInside(point, bounds)
  for (const figure of topicFiguresIn(sheetFigure, {
    backward: true,
    // Skips whole branches whose bounds don't hold the point, which spares testing their topics
    // one by one.
    prune: each => !holdsPoint(absoluteBranchBoundsOf(each)),
  })) {
    // The topic is tested before its own boundaries, since these surround it and would otherwise
    // hide it.
    if (holdsPoint(absoluteHitRegionOfTopicNode(figure))) return { kind: 'topic', id: figure.topicId }
    const [boundaryId] = boundariesOf(figure, sheetFigure, holdsPoint)
    if (boundaryId !== undefined) return { kind: 'boundary', id: boundaryId }
  }
  const [zoneId] = unfoldedZonesOf(sheetFigure, holdsPoint)
  return zoneId === undefined ? null : { kind: 'zone-body', id: zoneId }
}

export interface NearestEnd {
  readonly endId: string
  readonly anchorPoint: Point
  /** Where the way from the anchor point to the pointer crosses the outline. */
  readonly intersectionPoint: Point
}

/** The end whose outline is nearest to a point outside of it, within the distance. Of equals, the last. */
export function nearestRelationshipEndAround(point: Point, sheetFigure: SheetFigure, distance = 1): NearestEnd | null {
  // The square is only a coarse filter. For a distance of 20 it is 40 wide, and its corners lie
  // about 28 away, so the exact check below is still needed.
  const square = rectCenteredAt(point, { width: 2 * distance, height: 2 * distance })
  const meetsSquare = (bounds: Rect) => doRectsIntersect(square, bounds)
  const nearTopics = [...topicFiguresIn(sheetFigure, { prune: each => isBranchOutsideRect(square, each) })]
  // The order matters for ties, as a later candidate replaces an equally near one: zones win over
  // boundaries, and boundaries over topics.
  const endIds = [
    ...topicNodesIntersectingWithRect(square, sheetFigure),
    ...nearTopics.flatMap(figure => boundariesOf(figure, sheetFigure, meetsSquare)),
    ...unfoldedZonesOf(sheetFigure, meetsSquare),
  ]

  let nearest: NearestEnd | null = null
  // Starts at the limit and shrinks with each find. An outline exactly at the limit still counts,
  // because only greater distances are skipped.
  let shortest = distance
  for (const endId of endIds) {
    const end = sheetFigure.relationshipEndFigureByRelationshipEndId.get(endId)
    const intersectionPoint = end && connectionPointOnBoundingPath(end, point)
    if (!intersectionPoint || distanceBetween(intersectionPoint, point) > shortest) continue
    shortest = distanceBetween(intersectionPoint, point)
    nearest = { endId, anchorPoint: end.anchorPoint, intersectionPoint }
  }
  return nearest
}

/**
 * Tells whether the bounds of a body are wanted, be it for holding a point or for meeting a
 * square.
 */
type BodyTest = (bounds: Rect) => boolean

function boundariesOf(topicFigure: TopicFigure, sheetFigure: SheetFigure, isWanted: BodyTest): readonly string[] {
  return topicFigure.viewAttributes.visibleBoundaries.filter(id => {
    const figure = sheetFigure.boundaryFigureByBoundaryId.get(id)
    return figure && isWanted(absoluteBodyBoundsOfBoundary(figure))
  })
}

/**
 * Folded zones are left out, as are ids without a figure. The result keeps the order of
 * `visibleZones`, so the exact search takes the first match in it.
 */
function unfoldedZonesOf({ visibleZones, zoneFigureByZoneId }: SheetFigure, isWanted: BodyTest): readonly string[] {
  return visibleZones.filter(id => {
    const figure = zoneFigureByZoneId.get(id)
    return figure && !figure.modelAttributes.folded && isWanted(absoluteBodyBoundsOfFigure(figure))
  })
}
