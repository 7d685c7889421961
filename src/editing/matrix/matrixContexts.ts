/*
 * Works out which matrices a selection touches and which of their heads it means, so that edits
 * can be made matrix by matrix. Selected heads come with the id of their matrix; selected topics
 * are traced upwards through the layout to the nearest one, and the path taken tells which cell
 * they belong to. Topics of the same matrix are gathered into one context. Positions are read from
 * the figures, not from the sheet.
 */
import { unique } from '../../basics/lists'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { topicFigureAndAncestorsWithinTree } from '../../layout/queries/topicFigures'
import { isMatrixContentCell, isMatrixPrimaryHead } from '../../structures/matrix/matrixMetadata'
import { type MatrixSupplementaries, matrixSupplementariesFrom } from '../../structures/matrix/matrixSupplementaries'
import type { Selection } from '../context/editContext'
import { hasTopicsLocked, isMatrixHeadLocked, type LockedObject } from '../context/lockedObjects'

/** A matrix, and those of its heads that a selection touches. */
export interface MatrixContext {
  readonly topicFigure: TopicFigure
  readonly matrix: MatrixSupplementaries
  readonly sourcePrimaryHeads: readonly string[]
  readonly sourceSecondaryHeads: readonly string[]
}

/** One for each matrix; none at all when something selected is locked. */
export function matrixContextsOfSelection(
  selection: Selection | null,
  sheetFigure: SheetFigure,
  lockedObjects?: readonly LockedObject[],
): readonly MatrixContext[] {
  if (selection?.kind === 'matrix-heads') {
    const { matrixTopicId, secondaryHeads: sourceSecondaryHeads } = selection
    const topicFigure = sheetFigure.topicFigureByTopicId.get(matrixTopicId)
    const matrix = matrixSupplementariesFrom(topicFigure)
    const isLocked = sourceSecondaryHeads.some(id => isMatrixHeadLocked(matrixTopicId, id, lockedObjects))
    return topicFigure && matrix && !isLocked
      ? [{ topicFigure, matrix, sourcePrimaryHeads: [], sourceSecondaryHeads }]
      : []
  }
  // One locked topic empties the whole result, even for matrices that it doesn't stand in.
  if (selection?.kind !== 'topics' || hasTopicsLocked(selection.topics, lockedObjects)) return []
  const contexts = new Map<TopicFigure, MatrixContext>()
  for (const context of selection.topics.flatMap(id => matrixContextOfTopic(id, sheetFigure))) {
    // In a row-based matrix, two topics in the same row but different columns give that row once
    // and both columns.
    const { sourcePrimaryHeads = [], sourceSecondaryHeads = [] } = contexts.get(context.topicFigure) ?? {}
    contexts.set(context.topicFigure, {
      ...context,
      sourcePrimaryHeads: unique([...sourcePrimaryHeads, ...context.sourcePrimaryHeads]),
      sourceSecondaryHeads: unique([...sourceSecondaryHeads, ...context.sourceSecondaryHeads]),
    })
  }
  return [...contexts.values()]
}

/** The nearest matrix that the topic is or stands in, with the heads of its cell; an empty list when there is none. */
export function matrixContextOfTopic(topicId: string, { topicFigureByTopicId }: SheetFigure): readonly MatrixContext[] {
  /** From the matrix downwards: a primary head, a content topic, and what hangs on that. */
  const path: string[] = []
  for (const topicFigure of topicFigureAndAncestorsWithinTree(topicId, topicFigureByTopicId)) {
    const matrix = matrixSupplementariesFrom(topicFigure)
    // For a child of a content topic the path is [head, content, child], and path[1] is the
    // content topic, whose cell counts. For a head it is [head], so path[0] serves; for the matrix
    // itself it is empty and no heads are found.
    if (matrix) return [{ topicFigure, matrix, ...headsOfTopic(path[1] ?? path[0], matrix) }]
    path.unshift(topicFigure.topicId)
  }
  return []
}

function headsOfTopic(
  topicId: string | undefined,
  { cellById, ownerCellIdForTopicById }: MatrixSupplementaries,
): Pick<MatrixContext, 'sourcePrimaryHeads' | 'sourceSecondaryHeads'> {
  const cell = cellById.get(ownerCellIdForTopicById.get(topicId ?? '') ?? '')
  if (cell && isMatrixContentCell(cell))
    return { sourcePrimaryHeads: [cell.primaryHeadId], sourceSecondaryHeads: [cell.secondaryHeadId] }
  // A topic without a known cell gives no heads, yet its matrix still counts, which is enough for
  // adding a head at the end.
  return { sourcePrimaryHeads: cell && isMatrixPrimaryHead(cell) ? [cell.id] : [], sourceSecondaryHeads: [] }
}
