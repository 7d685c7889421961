import { type Point, translate } from '../../../basics/geometry/point'
import { isPointInside, type Rect, rectOf } from '../../../basics/geometry/rect'
import type { TopicView } from '../../../document/views/topicView'
import { isZoneContentLocked, type LockedObject } from '../../../editing/context/lockedObjects'
import type { TopicDrop } from '../../../layout/figures/branch'
import type { SheetFigure } from '../../../layout/figures/sheetFigure'
import type { TopicFigure } from '../../../layout/figures/topicFigure'
import { topicOverallDroppableRegion } from '../../../layout/queries/droppableRegion'
import { absoluteBodyBoundsOfFigure } from '../../../layout/queries/figureBounds'
import { topicFiguresIn } from '../../../layout/queries/topicFigures'

/**
 * The place in a structure at the point that all the dragged topics may go to. What is drawn on top comes first, but on
 * a topic that stays its own places and those beside it do: the next branch takes drops from some way off. Without
 * dragged topics every place qualifies. With `scopeTopics` only their branches are searched.
 */
export function dropTargetAtPoint(
  point: Point,
  sheetFigure: SheetFigure,
  draggedTopics: readonly TopicView[],
  scopeTopics: readonly string[] | null,
): TopicDrop | null {
  const isAt = (region: Rect, figure: TopicFigure) => isPointInside(point, translate(region, figure.anchorPoint))
  const accepts = (topic: TopicView, drop: TopicDrop) =>
    sheetFigure.topicFigureByTopicId.get(topic.id)?.supplementaries.isDropAvailableFor(drop) &&
    topic.asMovable({ parent: { id: drop.parentTopicId }, at: drop.insertionIndex })

  const figures = [
    ...topicFiguresIn(sheetFigure, {
      scopeTopics: scopeTopics ?? undefined,
      backward: true,
      prune: figure => !isAt(topicOverallDroppableRegion(figure, sheetFigure), figure),
    }),
  ]
  const pointed = figures.find(
    figure => isAt(rectOf(figure.node.nodeView), figure) && draggedTopics.every(({ id }) => id !== figure.topicId),
  )
  const isPointedOrItsParent = (figure: TopicFigure) =>
    pointed !== undefined && (figure === pointed || figure.branch.offsetForChildTopicById.has(pointed.topicId))
  for (const figure of [...figures.filter(isPointedOrItsParent), ...figures]) {
    if (figure.viewAttributes.isOutOfScope || !figure.viewAttributes.canHaveChildrenTopics) continue
    const target = figure.supplementaries.dropTargets.find(
      ({ region, drop }) => isAt(region, figure) && draggedTopics.every(topic => accepts(topic, drop)),
    )
    if (target) return target.drop
  }
  return null
}

/** The zone that floating topics would join there. */
export function zoneAtPoint(
  point: Point,
  { visibleZones, zoneFigureByZoneId }: SheetFigure,
  lockedObjects?: readonly LockedObject[],
): string | null {
  const takesTopics = (id: string) => {
    const figure = zoneFigureByZoneId.get(id)
    return figure && !isZoneContentLocked(id, lockedObjects) && isPointInside(point, absoluteBodyBoundsOfFigure(figure))
  }
  return visibleZones.find(takesTopics) ?? null
}
