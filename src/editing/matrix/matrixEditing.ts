// biome-ignore-all lint/suspicious/noTemplateCurlyInString: the translator fills these placeholders.

import { compactMap } from '../../basics/existence'
import type { SheetView } from '../../document/views/sheetView'
import {
  identifierOfMatrixSecondaryHead,
  isMatrixContentCell,
  isMatrixPrimaryHead,
} from '../../structures/matrix/matrixMetadata'
import { type MatrixSupplementaries, matrixSupplementariesFrom } from '../../structures/matrix/matrixSupplementaries'
import { identityStringTranslator } from '../../toolkit/async/translator'
import type { EditContext, Selection } from '../context/editContext'
import type { ExecutorFactory, ExecutorOptions } from '../context/executor'
import { topicOf } from '../context/sheetChanges'
import { interrupted, makeExecutorForStartingTitleEditingAfterInsertingTopic } from '../titles/inPlaceEditing'
import { addChildTopics, addSiblingTopic, defaultChildTopicTitle } from '../topics/insertedTopics'
import { insertForEach } from '../topics/insertion'
import { updateMatrixColumns } from './matrixColumns'
import { type MatrixContext, matrixContextOfTopic, matrixContextsOfSelection } from './matrixContexts'
import { labelsOfHead } from './shownMatrix'

export type MatrixLine = 'row' | 'column'

/** Beside each of the selected heads, or once behind all. */
export type MatrixPlacement = 'before' | 'after' | 'last'

interface NewHeads {
  readonly sheet: SheetView
  readonly selection: Selection
}

/**
 * Adds topics or labels as heads, whichever the matrix shows that way round, and selects them. Without a matrix topic
 * it works on those that the selection touches.
 */
export function makeExecutorForInsertingMatrixRowsOrColumns(
  line: MatrixLine,
  placement: MatrixPlacement,
  matrixTopicId?: string,
): ExecutorFactory {
  // Primary heads are topics, secondary ones sets of labels. In a column-based matrix a new column
  // is therefore a topic and a new row a set of labels; otherwise it is the other way round.
  const addsPrimaryHeads = ({ matrix }: MatrixContext) => matrix.isColumnBased === (line === 'column')
  // Before and after need a selected head of the kind that is added: a selected label column gives
  // no place for a new topic row. The end needs no selected head.
  const hasPlace = (each: MatrixContext) =>
    placement === 'last' || (addsPrimaryHeads(each) ? each.sourcePrimaryHeads : each.sourceSecondaryHeads).length > 0

  return (context, options) => {
    const { sheetFigure } = options
    if (!sheetFigure) return null
    const touched =
      matrixTopicId === undefined
        ? matrixContextsOfSelection(context.selection, sheetFigure)
        : matrixContextOfTopic(matrixTopicId, sheetFigure)
    const matrixContexts = touched.filter(hasPlace)
    if (matrixContexts.length === 0) return null
    return () => {
      // The selection starts out empty so that the loop collects the new heads alone, without what
      // was selected before.
      let changed: EditContext = { ...interrupted(context, options), selection: null, pointerTarget: null }
      for (const each of matrixContexts) {
        const insert = addsPrimaryHeads(each) ? insertMatrixRowHeads : insertMatrixLabelColumns
        // Each matrix is changed on the sheet that the previous one left behind; passing
        // context.sheet would drop the earlier insertions.
        const { sheet, selection } = insert(changed.sheet, each, placement, options)
        changed = { ...changed, sheet, selection: joinSelections(changed.selection, selection) }
      }
      return makeExecutorForStartingTitleEditingAfterInsertingTopic(changed, options)?.() ?? changed
    }
  }
}

/** The heads of several matrixes can't be selected together. */
function joinSelections(former: Selection | null, selection: Selection): Selection {
  if (former?.kind !== 'topics' || selection.kind !== 'topics') return selection
  return { kind: 'topics', topics: [...former.topics, ...selection.topics] }
}

function insertMatrixRowHeads(
  sheet: SheetView,
  { topicFigure, matrix, sourcePrimaryHeads }: MatrixContext,
  placement: MatrixPlacement,
  { sheetFigure, $T = identityStringTranslator }: ExecutorOptions,
): NewHeads {
  // Filtering the matrix's own list puts the neighbours in the order of the layout, not that of
  // the selection.
  const neighbours = matrix.primaryHeads.filter(id => sourcePrimaryHeads.includes(id))
  const neighbourIds = compactMap(neighbours, id => topicIdOfHead(matrix, id))
  // At the end there is one pass with the matrix topic itself, which is then looked up as both
  // parent and neighbour. Beside heads there is one pass for each neighbour.
  const inserted = insertForEach(sheet, placement === 'last' ? [topicFigure.topicId] : neighbourIds, (latest, id) => {
    // Looked up anew in each pass, because a view from before wouldn't contain the heads that
    // earlier passes added.
    const [parent, neighbour] = [topicOf(latest, topicFigure.topicId), topicOf(latest, id)]
    if (!parent || !neighbour) return null
    const head = latest.Topic().attrs({ title: defaultChildTopicTitle(parent, $T), titleUnedited: true })
    const changed =
      placement === 'last'
        ? addChildTopics(parent, [head], sheetFigure)
        : addSiblingTopic(neighbour, placement, head, sheetFigure)
    return { sheet: changed, newTopicId: head.id }
  })
  return { sheet: inserted.sheet, selection: { kind: 'topics', topics: inserted.topicIds } }
}

function insertMatrixLabelColumns(
  sheet: SheetView,
  { topicFigure: { topicId: matrixTopicId }, matrix, sourceSecondaryHeads }: MatrixContext,
  placement: MatrixPlacement,
  { $T = identityStringTranslator }: ExecutorOptions,
): NewHeads {
  const takenHeads = new Set(matrix.secondaryHeads)
  const secondaryHeads: string[] = []
  // Finds the first number whose label isn't taken: with Label 1 and Label 3 there, the first call
  // gives Label 2 and the next one Label 4. Each result is marked as taken at once, so that
  // several new columns stay distinct. With n heads taken, one of n + 1 different labels must be
  // free, hence the limit of the loop.
  function newColumn(): readonly string[] {
    let labels: readonly string[] = []
    let id = ''
    // Bounded, for a translator that leaves the number out.
    for (let index = 1; index <= takenHeads.size + 1 && (id === '' || takenHeads.has(id)); index++) {
      labels = [$T('Label ${index}', { index })]
      id = identifierOfMatrixSecondaryHead(matrixTopicId, labels)
    }
    takenHeads.add(id)
    secondaryHeads.push(id)
    return labels
  }

  // Rebuilds the full list, since storing replaces it as a whole. With heads A and B, B selected
  // and the placement before, the result is A, Label 1, B.
  const columns = matrix.secondaryHeads.flatMap(id => {
    const labels = labelsOfHead(matrix, id)
    if (placement === 'last' || !sourceSecondaryHeads.includes(id)) return [labels]
    return placement === 'before' ? [newColumn(), labels] : [labels, newColumn()]
  })
  // A selected head that the matrix doesn't show has no place in the list above, so its new column
  // goes to the end.
  const atEnd = placement === 'last' ? 1 : sourceSecondaryHeads.filter(id => !matrix.secondaryHeads.includes(id)).length
  columns.push(...Array.from({ length: atEnd }, newColumn))
  return {
    sheet: storeColumns(sheet, matrixTopicId, columns),
    selection: { kind: 'matrix-heads', matrixTopicId, secondaryHeads },
  }
}

/** Puts secondary heads, in the given order, before the head that has the index now. */
export function moveMatrixHeads(
  sheet: SheetView,
  matrixTopicId: string,
  matrix: MatrixSupplementaries,
  movedHeads: readonly string[],
  index: number,
): SheetView {
  // The index counts the heads as they stand now, moved ones included. Moving A to index 3 in A,
  // B, C, D keeps B and C from the first part and D from the second: B, C, A, D.
  const { secondaryHeads } = matrix
  const stays = (id: string) => !movedHeads.includes(id)
  const heads = [
    ...secondaryHeads.slice(0, index).filter(stays),
    ...movedHeads,
    ...secondaryHeads.slice(index).filter(stays),
  ]
  // Putting a head where it already is, as with B at index 1 or 2 in A, B, C, gives back the same
  // sheet and stores nothing.
  if (heads.every((id, at) => id === secondaryHeads[at])) return sheet
  return storeColumns(
    sheet,
    matrixTopicId,
    heads.map(id => labelsOfHead(matrix, id)),
  )
}

function storeColumns(sheet: SheetView, matrixTopicId: string, columns: readonly (readonly string[])[]): SheetView {
  return updateMatrixColumns(sheet, matrixTopicId, { secondaryColumns: columns.map(labels => ({ labels })) })
}

/** Adds a topic to a cell: a child of its primary head with the labels of its secondary one. */
export function makeExecutorForInsertingMatrixContentTopic(matrixTopicId: string, cellId: string): ExecutorFactory {
  return (context, options) => {
    const { sheetFigure, $T = identityStringTranslator } = options
    const matrix = matrixSupplementariesFrom(sheetFigure?.topicFigureByTopicId.get(matrixTopicId))
    const cell = matrix?.cellById.get(cellId)
    // The id of a head finds a cell too, but a content cell is needed here, as it names both of
    // its heads.
    if (!matrix || !cell || !isMatrixContentCell(cell)) return null
    const head = topicOf(context.sheet, topicIdOfHead(matrix, cell.primaryHeadId) ?? '')
    if (!head) return null
    return () => {
      // The number counts the children of the head across all its cells: with two in one cell and
      // one in another, the title gets 4. The labels put the topic in this cell, as the parent
      // alone settles just the row or the column.
      const topic = context.sheet.Topic().attrs({
        title: $T('Subtopic ${index}', { index: head.children.length + 1 }),
        titleUnedited: true,
        labels: labelsOfHead(matrix, cell.secondaryHeadId),
      })
      const sheet = addChildTopics(head, [topic], sheetFigure)
      const changed: EditContext = { ...context, sheet, selection: { kind: 'topics', topics: [topic.id] } }
      return makeExecutorForStartingTitleEditingAfterInsertingTopic(changed, options)?.() ?? changed
    }
  }
}

/**
 * Null for secondary heads too, as no topic stands for them.
 */
function topicIdOfHead({ cellById }: MatrixSupplementaries, headId: string): string | null {
  const cell = cellById.get(headId)
  return cell && isMatrixPrimaryHead(cell) ? cell.topicId : null
}
