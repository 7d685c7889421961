/*
 * Works out the offsets of the central and the floating topics. One map collects them: the central
 * topic is set at the zero point, then the floating topics are placed zone by zone. Only when all
 * of them are in the map can the place of the scope topic be found, and the whole map is then
 * shifted by it. The branches must have their bounds beforehand, as placing works with those.
 */
import { requireValue } from '../../basics/existence'
import { type Point, translate, zeroPoint } from '../../basics/geometry/point'
import { addVector, invertVector, type Vector } from '../../basics/geometry/vector'
import { TopicType } from '../../document/vocabulary/topicType'
import type { RunContext } from '../figures/runContext'
import type { RootTopicOffsets } from '../store/layoutRecords'
import { type ClearanceObstacle, placeClearOfFigures } from '../topic/clearPlacement'

/** How long the placing of all floating topics of one zone may take, in milliseconds. */
const PLACING_TIME_LIMIT = 1000

/**
 * Where the root topics stand. Floating topics make room for each other and for the central topic, each zone by itself,
 * unless the sheet lets topics overlap.
 */
export function computeRootTopicOffsets(context: RunContext): RootTopicOffsets {
  const offsets = new Map<string, Point>()
  const { centralTopicId } = context.sheetFigure.modelAttributes
  if (centralTopicId !== null) offsets.set(centralTopicId, zeroPoint)
  for (const [zoneId, topicIds] of floatingTopicsByZone(context)) {
    // The central topic is an obstacle only for floating topics outside the zones.
    const startsWithCentralTopic = zoneId === null && centralTopicId !== null
    placeFloatingTopics(context, topicIds, startsWithCentralTopic ? centralTopicId : null, offsets)
  }
  const scopeOffset = scopeOffsetOf(context, offsets)
  return {
    offsetForRootTopicById: new Map(Array.from(offsets, ([id, offset]) => [id, translate(offset, scopeOffset)])),
    scopeOffset,
  }
}

/**
 * Keeps the order of the floating topics within each group, which decides who makes room for whom.
 */
function floatingTopicsByZone({ sheetFigure }: RunContext): ReadonlyMap<string | null, readonly string[]> {
  const groups = new Map<string | null, string[]>()
  for (const topicId of sheetFigure.modelAttributes.floatingTopics) {
    const { parentZoneId } = requireValue(sheetFigure.topicFigureByTopicId.get(topicId)).modelAttributes
    const group = groups.get(parentZoneId)
    if (group) group.push(topicId)
    else groups.set(parentZoneId, [topicId])
  }
  return groups
}

/**
 * Places the topics one after the other. Those placed earlier stay where they are, and each later
 * one has to get clear of them.
 */
function placeFloatingTopics(
  { sheetFigure, instruments }: RunContext,
  topicIds: readonly string[],
  centralTopicId: string | null,
  offsets: Map<string, Point>,
): void {
  const figures = sheetFigure.topicFigureByTopicId
  const allowsOverlapping = sheetFigure.viewAttributes.allowsTopicOverlapping
  const obstacles: ClearanceObstacle[] = []
  if (centralTopicId !== null) {
    obstacles.push({ kind: 'topic', topicFigure: requireValue(figures.get(centralTopicId)), anchorPoint: zeroPoint })
  }
  for (const topicId of topicIds) {
    const topicFigure = requireValue(figures.get(topicId))
    let offset = topicFigure.modelAttributes.position ?? zeroPoint
    if (!allowsOverlapping) {
      const { bounds } = topicFigure.branch
      // The bounds are relative to the topic's anchor and the result is a top left corner, so the
      // bounds are taken off again. With bounds from (-25, -16) and a position of (100, 50), the
      // rectangle starts at (75, 34); if it is moved to (75, 80), the offset becomes (100, 96).
      // The time limit is shared out evenly: four topics get 250 milliseconds each.
      const origin = placeClearOfFigures(translate(bounds, offset), obstacles, figures, {
        performanceNow: instruments.performanceNow,
        fastFailTimeout: PLACING_TIME_LIMIT / topicIds.length,
      })
      offset = { x: origin.x - bounds.x, y: origin.y - bounds.y }
    }
    offsets.set(topicId, { x: offset.x, y: offset.y })
    // A topic out of scope is placed too, but later topics do not have to avoid it.
    if (!allowsOverlapping && !topicFigure.viewAttributes.isOutOfScope) {
      obstacles.push({ kind: 'topic', topicFigure, anchorPoint: offset })
    }
  }
}

/** Moves the scope topic to the origin. */
function scopeOffsetOf({ sheetFigure }: RunContext, offsets: ReadonlyMap<string, Point>): Vector {
  const { scopeTopicId } = sheetFigure.modelAttributes
  let position: Vector = zeroPoint
  // Climbs from the scope topic to its root topic and adds up the offsets. A child at (70, 16) of
  // a root at (100, 50) stands at (170, 66), so the result is (-170, -66). A null scope skips the
  // loop and nothing moves.
  for (let topicId = scopeTopicId; topicId !== null; ) {
    const rootOffset = offsets.get(topicId)
    // Checked before the offset from the parent is asked for, because a root topic has its place
    // in the map instead.
    if (rootOffset) return invertVector(addVector(position, rootOffset))
    const figure = sheetFigure.topicFigureByTopicId.get(topicId)
    // A topic in a folded branch has no place of its own.
    if (!figure) return zeroPoint
    position = addVector(position, offsetFromParent(topicId))
    topicId = figure.modelAttributes.parentTopicId
  }
  return zeroPoint

  function offsetFromParent(topicId: string): Vector {
    const { topicType, parentTopicId } = requireValue(sheetFigure.topicFigureByTopicId.get(topicId)).modelAttributes
    // The offset of a summary topic is kept in its summary figure; callouts and other children
    // have theirs in the branch of the parent.
    if (topicType === TopicType.Summary) {
      return requireValue(sheetFigure.summaryFigureBySummaryTopicId.get(topicId)).summaryTopicOffset
    }
    const { branch } = requireValue(sheetFigure.topicFigureByTopicId.get(requireValue(parentTopicId)))
    return requireValue(
      topicType === TopicType.Callout ? branch.calloutOffset : branch.offsetForChildTopicById.get(topicId),
    )
  }
}
