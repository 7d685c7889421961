// biome-ignore-all lint/suspicious/noTemplateCurlyInString: the translator fills these placeholders.

import { type Point, pointOf } from '../../basics/geometry/point'
import { vectorFor } from '../../basics/geometry/vector'
import type { NewTopics, TopicBuilder } from '../../document/commands/builders/topicBuilder'
import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import { TopicType } from '../../document/vocabulary/topicType'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import {
  adjustUnbalancedRightCount,
  type NewTopicsPlacement,
  writeUnbalancedRightCount,
} from '../../structures/map/mapRightSideCount'
import { identityStringTranslator } from '../../toolkit/async/translator'
import { updateTopics } from '../context/sheetChanges'
import { inheritMatrixCellLabels } from '../matrix/matrixColumns'

// What goes with topics joining or leaving a parent, for every command and gesture that makes them do so.

type MaybeFigure = SheetFigure | null | undefined

/** Adds the topics as the parent's last children, or where they were dropped among them, and unfolds it. */
export function addChildTopics(
  parent: TopicView,
  topics: NewTopics,
  figure: MaybeFigure,
  drop?: { readonly at: number; readonly insertPoint: Point },
): SheetView {
  const formerIds = new Set(parent.internalElement.children)
  const { ownerSheet, children } = parent.asMutable().addChildren(topics, drop).attrs({ branchState: null }).commit()
  const ids = children.map(({ id }) => id).filter(id => !formerIds.has(id))
  return adjustInsertedChildTopics(ownerSheet, parent.id, ids, figure, drop)
}

/** Adds the topic right beside an attached one. */
export function addSiblingTopic(
  sibling: TopicView,
  side: 'before' | 'after',
  topic: TopicBuilder,
  figure: MaybeFigure,
): SheetView {
  const parent = sibling.parentTopic!
  const position = side === 'before' ? { before: { id: sibling.id } } : { after: { id: sibling.id } }
  const { ownerSheet } = parent.asMutable().addChildren([topic], position).commit()
  return adjustInsertedChildTopics(ownerSheet, parent.id, [topic.id], figure, { [side]: sibling.id })
}

/**
 * To be called after topics have joined a parent, with the figure from before: they stay on the side of a map, or in the
 * cell of a matrix, where they were put.
 */
export function adjustInsertedChildTopics(
  sheet: SheetView,
  parentTopicId: string,
  newTopicIds: readonly string[],
  sheetFigure: MaybeFigure,
  position?: NewTopicsPlacement,
): SheetView {
  if (!sheetFigure) return sheet
  const counted = writeUnbalancedRightCount(sheet, newTopicIds, sheetFigure, parentTopicId, position)
  return inheritMatrixCellLabels(counted, parentTopicId, newTopicIds, sheetFigure, position)
}

/** To be called before topics leave their parents, so that no other topic changes sides. */
export function adjustRemovedChildTopics(
  sheet: SheetView,
  ids: readonly string[],
  sheetFigure: MaybeFigure,
): SheetView {
  return adjustUnbalancedRightCount(sheet, ids, sheetFigure ?? null)
}

/** The title of the parent's next child. */
export function defaultChildTopicTitle(parent: TopicView, $T = identityStringTranslator): string {
  const index = (parent.internalElement.children?.length ?? 0) + 1
  return $T(parent.topicType === TopicType.Root ? 'Main Topic ${index}' : 'Subtopic ${index}', { index })
}

export function canHaveFloatingTopics({ modelAttributes, topicFigureByTopicId }: SheetFigure): boolean {
  return !!topicFigureByTopicId.get(modelAttributes.centralTopicId ?? '')?.viewAttributes.canHaveFloatingTopics
}

/** The position that a topic stores for a point of the figure, which is moved while a scope is set. */
export function sheetPositionOf(point: Point, sheetFigure: SheetFigure): Point {
  return pointOf(vectorFor(point, sheetFigure.scopeOffset))
}

export function addFloatingTopicAt(
  sheet: SheetView,
  position: Point,
  $T = identityStringTranslator,
): { readonly sheet: SheetView; readonly newTopicId: string } {
  const topic = sheet.Topic().attrs({ title: $T('Floating Topic'), titleUnedited: true, position })
  return { sheet: sheet.rootTopic.asMutable().addDetachedChildren([topic]).commit().ownerSheet, newTopicId: topic.id }
}

/** The topics keep the structure that they show. */
export function addTopicsToZone(
  sheet: SheetView,
  zoneId: string,
  topicIds: readonly string[],
  sheetFigure: MaybeFigure,
): SheetView {
  const zone = sheet.query({ id: zoneId })?.asZone()
  if (!zone || topicIds.length === 0) return sheet
  const { ownerSheet } = zone
    .asMutable()
    .addItems(topicIds.map(id => ({ id })))
    .commit()
  return updateTopics(ownerSheet, topicIds, ({ id }) => {
    const structureClass = sheetFigure?.topicFigureByTopicId.get(id)?.supplementaries.effectiveStructureClass
    return structureClass ? { structureClass } : {}
  })
}
