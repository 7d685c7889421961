import type { TopicExtendedAttributes, TopicFigure } from '../../layout/figures/topicFigure'
import type { GrowthDirection, LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import { StructureFamily, TreeTableStructureClass } from '../../toolkit/vocabulary/structureClasses'

type FamilyOfTopic = Pick<TopicFigure, 'extendedAttributes'>

export function isTreeTableRoot({ extendedAttributes }: FamilyOfTopic): boolean {
  return extendedAttributes.structureFamily === StructureFamily.TreeTable
}

export function isSubtreeTable({ extendedAttributes }: FamilyOfTopic): boolean {
  return extendedAttributes.structureFamily === StructureFamily.SubtreeTable
}

/** Whether the topic's title is a cell, and its children have cells beside it. */
export function isTreeTableTopic(topicFigure: FamilyOfTopic): boolean {
  return isTreeTableRoot(topicFigure) || isSubtreeTable(topicFigure)
}

/** Whether the topic has a cell in the table of its parent. */
export function isInTreeTable({ extendedAttributes }: FamilyOfTopic): boolean {
  return isChildOfTreeTable(extendedAttributes)
}

/** The same while the topic's own family is still to be found. */
export function isChildOfTreeTable({
  parentStructureFamily,
}: Pick<TopicExtendedAttributes, 'parentStructureFamily'>): boolean {
  return parentStructureFamily === StructureFamily.TreeTable || parentStructureFamily === StructureFamily.SubtreeTable
}

/** Whether the topic has one cell for its whole branch, which is laid out in another structure. */
export function isForeignCellTopic(topicFigure: FamilyOfTopic): boolean {
  return isInTreeTable(topicFigure) && !isTreeTableTopic(topicFigure)
}

/** Where the rest of the table lies from the title of its root. */
const SIDE_OF_CHILDREN_BY_CLASS: ReadonlyMap<string, LinearGrowthDirection> = new Map([
  [TreeTableStructureClass.LeftTitle, 'right'],
  [TreeTableStructureClass.TopTitle, 'down'],
  [TreeTableStructureClass.RightTitle, 'left'],
  [TreeTableStructureClass.BottomTitle, 'up'],
])

export function sideOfChildrenForClass(structureClass: string): LinearGrowthDirection {
  return SIDE_OF_CHILDREN_BY_CLASS.get(structureClass) ?? 'down'
}

/** Takes the class of a table's root; one that is unknown, as a newer version may store it, looks like the usual one. */
export function treeTableClassOfRoot({ extendedAttributes }: FamilyOfTopic): string {
  const { desiredStructureClass } = extendedAttributes
  return desiredStructureClass !== null && SIDE_OF_CHILDREN_BY_CLASS.has(desiredStructureClass)
    ? desiredStructureClass
    : TreeTableStructureClass.TopTitle
}

/** What a child of a table prefers when it has a structure of its own. */
export const PREFERRED_DIRECTIONS_IN_CELLS: readonly GrowthDirection[] = ['right', 'down']
