import { compactMap } from '../../basics/existence'
import { translate } from '../../basics/geometry/point'
import { boundsOfRects, type Rect, unionOfOptionalRects, zeroRect } from '../../basics/geometry/rect'
import { invertVector } from '../../basics/geometry/vector'
import type { RelationshipFigure } from '../figures/relationshipFigure'
import type { SheetFigure } from '../figures/sheetFigure'
import { absoluteBodyBoundsOfFigure, absoluteBoundsOfZone, absoluteBranchBoundsOf } from '../queries/figureBounds'
import { absoluteBoundsOfRelationship } from '../queries/relationshipBounds'
import { topicFiguresIn } from '../queries/topicFigures'

export interface ContentBoundsOptions {
  readonly scopeTopicId?: string | null
  /** Follows the drawn lines of relationships, not their control points. */
  readonly usesAccurateBounds?: boolean
}

/** Around all that is shown. Where a topic is the scope, relative to its anchor point. */
export function contentBoundsOf(sheetFigure: SheetFigure, options: ContentBoundsOptions = {}): Rect {
  const { modelAttributes, visibleRelationships, visibleZones, zoneFigureByZoneId, legendFigure } = sheetFigure
  const { centralTopicId } = modelAttributes
  const scopeTopicId = options.scopeTopicId ?? modelAttributes.scopeTopicId
  const needsAccuracy = !!options.usesAccurateBounds && visibleRelationships.length > 0
  const topicId = scopeTopicId ?? (needsAccuracy ? centralTopicId : null)
  if (topicId === null) return sheetFigure.bounds

  const topicBounds = topicContentBoundsOf(sheetFigure, topicId, {
    ...options,
    includesLegend: legendFigure !== null,
  })
  if (topicId !== centralTopicId) return topicBounds
  const zones = compactMap(visibleZones, id => {
    const figure = zoneFigureByZoneId.get(id)
    return figure && !figure.viewAttributes.isOutOfScope ? absoluteBoundsOfZone(figure) : null
  })
  return boundsOfRects(topicBounds, zones) ?? topicBounds
}

/**
 * Around the topic's branch and the relationships within it, relative to its anchor point. For the central topic, around
 * the floating topics and all relationships, too.
 */
export function topicContentBoundsOf(
  sheetFigure: SheetFigure,
  topicId: string,
  {
    includesLegend = false,
    usesAccurateBounds = false,
  }: ContentBoundsOptions & { readonly includesLegend?: boolean } = {},
): Rect {
  const figure = sheetFigure.topicFigureByTopicId.get(topicId)
  if (!figure) return zeroRect
  const { centralTopicId, floatingTopics } = sheetFigure.modelAttributes
  const isCentral = topicId === centralTopicId
  const branchBoundsOf = (id: string): Rect | null => {
    const topic = sheetFigure.topicFigureByTopicId.get(id)
    return topic && !topic.viewAttributes.isOutOfScope ? absoluteBranchBoundsOf(topic) : null
  }

  const relationships = relationshipFiguresAmong(
    sheetFigure,
    isCentral ? null : relationshipEndIdsOf(sheetFigure, topicId),
  )
  const bounds = boundsOfRects(
    branchBoundsOf(topicId),
    relationships.flatMap(relationship => [
      absoluteBoundsOfRelationship(relationship, usesAccurateBounds),
      branchBoundsOf(relationship.modelAttributes.sourceId),
      branchBoundsOf(relationship.modelAttributes.targetId),
    ]),
    isCentral ? floatingTopics.map(branchBoundsOf) : null,
    isCentral && includesLegend ? sheetFigure.legendFigure?.legendView : null,
  )
  return bounds ? translate(bounds, invertVector(figure.anchorPoint)) : zeroRect
}

/** Around the body of the zone and its topics, in sheet coordinates. */
export function zoneContentBoundsOf(
  sheetFigure: SheetFigure,
  zoneId: string,
  { prefersHiddenTitle = false, usesAccurateBounds = false } = {},
): Rect {
  const figure = sheetFigure.zoneFigureByZoneId.get(zoneId)
  if (!figure) return zeroRect
  const { associatedTopics } = figure.modelAttributes
  const own = prefersHiddenTitle ? absoluteBodyBoundsOfFigure(figure) : absoluteBoundsOfZone(figure)
  const content = boundsOfRects(
    compactMap(associatedTopics, id => {
      const topic = sheetFigure.topicFigureByTopicId.get(id)
      return topic && absoluteBranchBoundsOf(topic)
    }),
    relationshipFiguresAmong(sheetFigure, new Set(associatedTopics)).map(relationship =>
      absoluteBoundsOfRelationship(relationship, usesAccurateBounds),
    ),
  )
  return unionOfOptionalRects(own, content) ?? own
}

/** What a relationship within a topic's branch can join: the topics of the branch, and the visible boundaries on it. */
export function relationshipEndIdsOf(sheetFigure: SheetFigure, topicId: string): ReadonlySet<string> {
  const endIds = new Set<string>()
  for (const figure of topicFiguresIn(sheetFigure, { scopeTopics: [topicId] })) {
    endIds.add(figure.topicId)
    for (const id of figure.viewAttributes.visibleBoundaries) endIds.add(id)
  }
  return endIds
}

/** The visible relationships between two of the given ends; null stands for all ends. */
function relationshipFiguresAmong(
  { visibleRelationships, relationshipFigureByRelationshipId }: SheetFigure,
  endIds: ReadonlySet<string> | null,
): readonly RelationshipFigure[] {
  return compactMap(visibleRelationships, id => {
    const figure = relationshipFigureByRelationshipId.get(id)
    if (!figure || figure.viewAttributes.isOutOfScope) return null
    const { sourceId, targetId } = figure.modelAttributes
    return endIds === null || (endIds.has(sourceId) && endIds.has(targetId)) ? figure : null
  })
}
