/*
 * Works out how dragged topics can line up with the corners, centres and other snap points of what
 * is visible. The rects of the dragged topics are moved along with the pointer, the target points
 * come from the visible topics and zones, and pairing the two gives a list of candidates sorted by
 * the length of their offset. One vector for the whole drag is then picked from that list, and
 * this step relies on the sorting. Target points are remembered between the moves of one drag, so
 * the walk over the sheet is repeated only when the figure or the visible area changes.
 */
import { isStructurallyEqual } from '../../../basics/equality'
import { compactMap } from '../../../basics/existence'
import { type Point, translate } from '../../../basics/geometry/point'
import { boundsOfRects, centerOf, cornersOf, doRectsIntersect, type Rect } from '../../../basics/geometry/rect'
import { lengthOfVector, type Vector, vectorFor } from '../../../basics/geometry/vector'
import type { SnapCandidate } from '../../../editing/context/dragDropSession'
import type { SheetFigure } from '../../../layout/figures/sheetFigure'
import type { TopicFigure } from '../../../layout/figures/topicFigure'
import type { ZoneFigure } from '../../../layout/figures/zoneFigure'
import {
  absoluteBodyBoundsOfFigure,
  absoluteBoundsOfTopicNode,
  absoluteTitleBoundsOfZone,
} from '../../../layout/queries/figureBounds'
import { topicFiguresIn } from '../../../layout/queries/topicFigures'
import { isBranchOutsideRect, isNodeIntersectingRect } from '../../../layout/queries/topicsInRect'

/** Dragged topics line up with what is nearer than this, in content units. */
export const SnapDistance = 10

export interface GuidelineOptions {
  readonly thresholdDistanceForTopicSnapping?: number
  /** By how much a guideline is longer than the objects that it joins. */
  readonly extraLengthForEndOfGuideline?: number
}

/**
 * The target fields have the same names as in a candidate, so they can be spread into it
 * unchanged.
 */
type SnapPoint = Point & Pick<SnapCandidate, 'targetId' | 'targetType' | 'targetTopicId' | 'targetBounds'>

/** All the ways in which the dragged topics could line up with what is visible, the shortest first. */
export function snapCandidatesForDraggedTopics(
  startPoint: Point,
  currentPoint: Point,
  sheetFigure: SheetFigure,
  topicIds: readonly string[],
  visibleArea: Rect,
  threshold: number,
): readonly SnapCandidate[] {
  // The figures keep the places that the layout gave them, so their rects are shifted here by how
  // far the pointer has moved. Ids without a figure drop out; if none is left, there are no
  // candidates.
  const offset = vectorFor(currentPoint, startPoint)
  const figures = compactMap(topicIds, id => sheetFigure.topicFigureByTopicId.get(id))
  const sourceRects = figures.map(figure => translate(absoluteBoundsOfTopicNode(figure), offset))
  return computeSnapCandidates(sourceRects, snapPointsDuringDragOf(topicIds, sheetFigure, visibleArea), threshold)
}

/**
 * What the points were computed from, besides the ids. Both values have to match before the points
 * are used again.
 */
interface KnownPoints {
  readonly sheetFigure: SheetFigure
  readonly visibleArea: Rect
  readonly points: readonly SnapPoint[]
}

/** By the list of dragged topics, which lives as long as its drag. */
const knownPoints = new WeakMap<readonly string[], KnownPoints>()

function snapPointsDuringDragOf(
  topicIds: readonly string[],
  sheetFigure: SheetFigure,
  visibleArea: Rect,
): readonly SnapPoint[] {
  const known = knownPoints.get(topicIds)
  // The figure is compared by identity, but the area by its numbers, as an equal rect may be a new
  // object. The ids are the key by identity too: a copy of the same list finds nothing and
  // collects again.
  if (known?.sheetFigure === sheetFigure && isStructurallyEqual(known.visibleArea, visibleArea)) return known.points
  const points = collectTopicSnapTargets(sheetFigure, visibleArea, { ignoredTopicIds: topicIds })
  knownPoints.set(topicIds, { sheetFigure, visibleArea, points })
  return points
}

export function collectTopicSnapTargets(
  sheetFigure: SheetFigure,
  visibleArea: Rect,
  {
    ignoredTopicIds = [],
    ignoredZoneIds = [],
  }: { ignoredTopicIds?: readonly string[]; ignoredZoneIds?: readonly string[] },
): readonly SnapPoint[] {
  const ignoredTopics = new Set(ignoredTopicIds)
  const points: SnapPoint[] = []
  // Leaves out what is out of scope, what declares its children unfit for snapping, and branches
  // wholly outside the area.
  const prune = (figure: TopicFigure) =>
    figure.viewAttributes.isOutOfScope ||
    figure.supplementaries.ignoresChildrenTopicsForTopicSnapping ||
    isBranchOutsideRect(visibleArea, figure)
  for (const figure of topicFiguresIn(sheetFigure, { backward: true, prune })) {
    // A branch can reach into the visible area while its own topic lies outside, so the topic is
    // tested by itself as well.
    if (ignoredTopics.has(figure.topicId) || !isNodeIntersectingRect(visibleArea, figure)) continue
    for (const point of figure.supplementaries.computeAvailableTopicSnapPoints(figure)) {
      points.push({ ...point, targetId: point.targetTopicId, targetType: 'topic' })
    }
  }
  for (const id of sheetFigure.visibleZones) {
    const figure = sheetFigure.zoneFigureByZoneId.get(id)
    // An id without a figure is skipped, like a zone that is out of scope or ignored by the
    // caller.
    if (!figure || figure.viewAttributes.isOutOfScope || ignoredZoneIds.includes(id)) continue
    const bounds = zoneBoundsForSnapping(figure)
    if (doRectsIntersect(bounds, visibleArea)) points.push(...snapPointsOfBounds(id, 'zone', bounds))
  }
  return points
}

/**
 * A folded zone is lined up by its title, an open one by its body.
 */
function zoneBoundsForSnapping(figure: ZoneFigure): Rect {
  return figure.modelAttributes.folded ? absoluteTitleBoundsOfZone(figure) : absoluteBodyBoundsOfFigure(figure)
}

function snapPointsOfBounds(
  targetId: string,
  targetType: SnapPoint['targetType'],
  targetBounds: Rect,
): readonly SnapPoint[] {
  const points = [...Object.values(cornersOf(targetBounds)), centerOf(targetBounds)]
  // For a zone, `targetTopicId` holds the id of the zone too.
  return points.map(point => ({ ...point, targetId, targetType, targetTopicId: targetId, targetBounds }))
}

/** Several rects snap by the corners of their common bounds; a single one by its centre too. */
export function computeSnapCandidates(
  sourceRects: readonly Rect[],
  snapPoints: readonly SnapPoint[],
  threshold: number,
): readonly SnapCandidate[] {
  const sourceBounds = boundsOfRects(sourceRects)
  if (!sourceBounds) return []
  const sourcePoints: Point[] = Object.values(cornersOf(sourceBounds))
  if (sourceRects.length === 1) sourcePoints.push(centerOf(sourceBounds))

  const candidates: SnapCandidate[] = []
  // Takes the coordinates out of the target, so that they end up in `targetPoint` and not beside
  // the other fields.
  const add = (sourcePoint: Point, { x, y, ...target }: SnapPoint, snapOffset: Vector) =>
    candidates.push({ ...target, sourceBounds, sourcePoint, targetPoint: { x, y }, snapOffset })
  for (const sourcePoint of sourcePoints) {
    for (const point of snapPoints) {
      const x = point.x - sourcePoint.x
      const y = point.y - sourcePoint.y
      // Each axis is judged alone, so one pair of points gives none, one or two candidates. With a
      // threshold of 10, a source at (100, 50) and a target at (106, 200) give only the offset (6,
      // 0), as 150 is too far. A distance of exactly 10 doesn't count, while one of 0 does and
      // sorts first.
      if (Math.abs(x) < threshold) add(sourcePoint, point, { x, y: 0 })
      if (Math.abs(y) < threshold) add(sourcePoint, point, { x: 0, y })
    }
  }
  return candidates.sort((a, b) => lengthOfVector(a.snapOffset) - lengthOfVector(b.snapOffset))
}

/** The shortest way on each axis. What is lined up exactly already doesn't count. */
export function combinedSnapOffset(candidates: readonly SnapCandidate[]): Vector | null {
  // Taking the first match is taking the shortest, but only in a sorted list. The offsets (0, 0),
  // (0, -3), (6, 0), (8, 0) combine to (6, -3), from two different candidates.
  const x = candidates.find(({ snapOffset }) => snapOffset.x !== 0)?.snapOffset.x ?? 0
  const y = candidates.find(({ snapOffset }) => snapOffset.y !== 0)?.snapOffset.y ?? 0
  return x === 0 && y === 0 ? null : { x, y }
}
