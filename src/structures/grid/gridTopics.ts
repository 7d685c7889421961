import { translate } from '../../basics/geometry/point'
import { type Rect, zeroRect } from '../../basics/geometry/rect'
import { invertVector } from '../../basics/geometry/vector'
import type { SheetFigureView } from '../../layout/figures/sheetFigure'
import type { TopicExtendedAttributes, TopicFigure } from '../../layout/figures/topicFigure'
import { GridStructureClass, StructureFamily } from '../../toolkit/vocabulary/structureClasses'

// A brainstorming board is a grid with fixed roles: its children are its columns, small grids themselves ("leaf
// grids"), and their children are the sticky notes.

const { Grid, LeafGrid } = StructureFamily

type FamilyOfTopic = Pick<TopicFigure, 'extendedAttributes'>

/** Whether the topic lays its children out in cells. */
export function isGridStructureTopic(topicFigure: FamilyOfTopic): boolean {
  return isNonLeafGridTopic(topicFigure) || isLeafGridTopic(topicFigure)
}

/** Whether the user may choose the number of columns. */
export function isNonLeafGridTopic({ extendedAttributes }: FamilyOfTopic): boolean {
  return extendedAttributes.structureFamily === Grid
}

/** Whether the topic has a cell in the grid of its parent. */
export function isInGridStructure({ extendedAttributes }: FamilyOfTopic): boolean {
  return isChildOfGrid(extendedAttributes)
}

/** The same while the topic's own family is still to be found. */
export function isChildOfGrid({
  parentStructureFamily,
}: Pick<TopicExtendedAttributes, 'parentStructureFamily'>): boolean {
  return parentStructureFamily === Grid || parentStructureFamily === LeafGrid
}

/** Whether the topic is a brainstorming board. Its class alone isn't enough: a parent may force another structure. */
export function isBrainstormingGridRoot(topicFigure: FamilyOfTopic): boolean {
  const { desiredStructureClass } = topicFigure.extendedAttributes
  return isNonLeafGridTopic(topicFigure) && desiredStructureClass === GridStructureClass.TopTitleBrainstorming
}

/** Whether the topic is a column of a brainstorming board. */
export function isLeafGridTopic({ extendedAttributes }: FamilyOfTopic): boolean {
  return extendedAttributes.structureFamily === LeafGrid
}

/** Whether the topic is a sticky note of a brainstorming board. */
export function isLeafGridChild({ extendedAttributes }: FamilyOfTopic): boolean {
  return extendedAttributes.parentStructureFamily === LeafGrid
}

export function isBrainstormingOrLeafGrid(topicFigure: FamilyOfTopic): boolean {
  return isBrainstormingGridRoot(topicFigure) || isLeafGridTopic(topicFigure)
}

export function isBrainstormingColumnOrNote(topicFigure: FamilyOfTopic): boolean {
  return isLeafGridTopic(topicFigure) || isLeafGridChild(topicFigure)
}

/** The cell of a topic, in sheet coordinates; empty for a topic without one. Sticky notes have no cell of their own. */
export function absoluteGridCellBoundsOfTopic(
  topicFigure: TopicFigure,
  { topicFigureByTopicId }: Pick<SheetFigureView, 'topicFigureByTopicId'>,
): Rect {
  const parent = topicFigureByTopicId.get(topicFigure.modelAttributes.parentTopicId ?? '')
  const hasCell = isInGridStructure(topicFigure) && !isLeafGridChild(topicFigure)
  const cell = hasCell ? parent?.branch.boundsOfCellForTopicById?.get(topicFigure.topicId) : undefined
  return parent && cell ? translate(cell, parent.anchorPoint) : zeroRect
}

/** The cell of a topic relative to the topic itself; null for a topic without one. */
export function gridCellAroundTopic(
  topicId: string,
  parentTopicFigure: Pick<TopicFigure, 'branch'> | null,
): Rect | null {
  const { boundsOfCellForTopicById, offsetForChildTopicById } = parentTopicFigure?.branch ?? {}
  const cell = boundsOfCellForTopicById?.get(topicId)
  const offset = offsetForChildTopicById?.get(topicId)
  return cell && offset ? translate(cell, invertVector(offset)) : null
}
