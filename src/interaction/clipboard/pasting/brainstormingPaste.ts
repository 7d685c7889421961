import type { SheetView } from '../../../document/views/sheetView'
import type { TopicView } from '../../../document/views/topicView'
import { TopicType } from '../../../document/vocabulary/topicType'
import { topicOf } from '../../../editing/context/sheetChanges'
import { addChildTopics } from '../../../editing/topics/insertedTopics'
import type { SheetFigure } from '../../../layout/figures/sheetFigure'
import type { TopicFigure } from '../../../layout/figures/topicFigure'
import { isLeafGridChild, isLeafGridTopic } from '../../../structures/grid/gridTopics'
import { GridStructureClass } from '../../../toolkit/vocabulary/structureClasses'
import type { PlaceForTopics } from './pasteAppliers'
import type { PastedTopics } from './pasteStrategy'

// A brainstorming board has columns of notes and nothing deeper. Whatever is pasted onto it becomes notes.

export function isBrainstormingMap({ modelAttributes, topicFigureByTopicId }: SheetFigure): boolean {
  return isBoard(topicFigureByTopicId.get(modelAttributes.centralTopicId ?? ''))
}

function isBoard(figure: TopicFigure | undefined): boolean {
  return figure?.extendedAttributes.desiredStructureClass === GridStructureClass.TopTitleBrainstorming
}

/** A column takes the notes itself, a note hands them to its column, and the board to its last one. */
export function placeInGrid(sheetFigure: SheetFigure): PlaceForTopics {
  return (id, sheet) => {
    const target = topicOf(sheet, id)
    const figure = sheetFigure.topicFigureByTopicId.get(id)
    const receiver = target && figure && receiverFor(target, figure)
    if (!receiver) return null
    const add = isBoard(figure) ? addPastedTopicsToBrainstormingRoot : addChildTopics
    return pasted => add(receiver, pasted, sheetFigure)
  }
}

function receiverFor(target: TopicView, figure: TopicFigure): TopicView | null {
  if (isBoard(figure) || isLeafGridTopic(figure)) return target
  return target.topicType === TopicType.Attached && isLeafGridChild(figure) ? target.parentTopic : null
}

/** On an empty board the first topic becomes the column for the others. */
function addPastedTopicsToBrainstormingRoot(
  root: TopicView,
  pasted: PastedTopics,
  sheetFigure: SheetFigure,
): SheetView {
  const lastColumn = root.children.at(-1)
  if (lastColumn) return addChildTopics(lastColumn, pasted, sheetFigure)
  const [column, ...notes] = pasted.topics
  if (!column) return root.ownerSheet
  const sheet = addChildTopics(root, [column], sheetFigure)
  const added = topicOf(sheet, column.id)
  return added && notes.length > 0 ? addChildTopics(added, notes, sheetFigure) : sheet
}
