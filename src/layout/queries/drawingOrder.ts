import { doRectsIntersect, type Rect, rectOf } from '../../basics/geometry/rect'
import type { Vector } from '../../basics/geometry/vector'
import type { ViewRecord } from '../../toolkit/view/viewRecord'
import type { LegendFigure } from '../figures/legendFigure'
import type { RelationshipFigure } from '../figures/relationshipFigure'
import type { SheetFigureView } from '../figures/sheetFigure'
import type { TopicFigure } from '../figures/topicFigure'
import { absoluteBoundsOfFigure, absoluteBoundsOfZone } from './figureBounds'
import { placeView } from './placedView'

// Views are in sheet coordinates unless said otherwise, and come in the order in which they are drawn.

/** The line with its arrows, then the title unless it is hidden. */
export function* relationshipViewsOf({
  anchorPoint,
  connection,
  title,
  viewAttributes,
}: Pick<RelationshipFigure, 'anchorPoint' | 'connection' | 'title' | 'viewAttributes'>): Generator<ViewRecord> {
  yield placeView(connection.connectionView, anchorPoint)
  if (!viewAttributes.prefersHiddenTitle) yield placeView(title.titleView, anchorPoint)
}

/** The relationships whose both ends are among the given ids, those outside of the visible area left out. */
export function* relationshipViewsAmong(
  sheetFigure: Pick<SheetFigureView, 'visibleRelationships' | 'relationshipFigureByRelationshipId'>,
  endIds: Iterable<string>,
  offset?: Vector | null,
  visibleArea?: Rect | null,
): Generator<ViewRecord> {
  const ends = new Set(endIds)
  for (const relationshipId of sheetFigure.visibleRelationships) {
    const figure = sheetFigure.relationshipFigureByRelationshipId.get(relationshipId)
    if (figure === undefined || figure.viewAttributes.isOutOfScope) continue
    const { sourceId, targetId } = figure.modelAttributes
    if (!ends.has(sourceId) || !ends.has(targetId)) continue
    if (visibleArea && !doRectsIntersect(absoluteBoundsOfFigure(figure), visibleArea)) continue
    for (const view of relationshipViewsOf(figure)) yield offset ? placeView(view, offset) : view
  }
}

export interface ZoneViewOptions {
  readonly visibleArea?: Rect | null
  readonly prefersHiddenTitle?: boolean
}

export function* zoneViewsOf(
  zoneId: string,
  sheetFigure: Pick<SheetFigureView, 'zoneFigureByZoneId'>,
  { visibleArea, prefersHiddenTitle = false }: ZoneViewOptions = {},
): Generator<ViewRecord> {
  const figure = sheetFigure.zoneFigureByZoneId.get(zoneId)
  if (figure === undefined || figure.viewAttributes.isOutOfScope) return
  if (visibleArea && !doRectsIntersect(absoluteBoundsOfZone(figure), visibleArea)) return
  const { nodeView, bodyView } = figure.nodeContent
  yield placeView(prefersHiddenTitle ? bodyView : nodeView, figure.anchorPoint)
}

export function* legendViewsWithin(
  { legendView }: Pick<LegendFigure, 'legendView'>,
  visibleArea?: Rect | null,
): Generator<ViewRecord> {
  if (!visibleArea || doRectsIntersect(rectOf(legendView), visibleArea)) yield legendView
}

/**
 * Zones and topic branches from the bottom to the top of the drawing. How a branch is drawn is the caller's: editing
 * and export leave out different parts of it.
 */
export function* arrangeableViewsInRenderOrder(
  sheetFigure: Pick<SheetFigureView, 'viewAttributes' | 'zoneFigureByZoneId'>,
  branchViewsOf: (topicId: string) => Iterable<ViewRecord>,
  visibleArea?: Rect | null,
): Generator<ViewRecord> {
  for (const { type, id } of sheetFigure.viewAttributes.arrangeableRenderOrder) {
    yield* type === 'zone' ? zoneViewsOf(id, sheetFigure, { visibleArea }) : branchViewsOf(id)
  }
}

/** The views of one topic, relative to its anchor point; `supplementaryViews` are the node and what is around it. */
export function* topicViewsInRenderOrder(
  { supplementaries, node }: Pick<TopicFigure, 'supplementaries' | 'node'>,
  supplementaryViews: Iterable<ViewRecord>,
): Generator<ViewRecord> {
  yield* supplementaries.backgroundViews
  if (node.nodeBackgroundView) yield node.nodeBackgroundView
  yield* supplementaryViews
  yield* supplementaries.foregroundViews
}
