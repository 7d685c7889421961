/*
 * Deletes selected label columns of a matrix together with the topics in their cells. Locks on the
 * columns and on the topics' branches are checked first; the change itself is handed back as a
 * function. The columns that stay are written back in their order, and the selection moves to the
 * nearest of them.
 */
import { compactMap } from '../../basics/existence'
import { unique } from '../../basics/lists'
import type { Selection } from '../context/editContext'
import type { ExecutorFactory } from '../context/executor'
import { hasBranchesLocked } from '../context/lockedBranches'
import { isMatrixHeadLocked } from '../context/lockedObjects'
import { interrupted } from '../titles/inPlaceEditing'
import { removeTopics } from '../topics/deletion'
import { updateMatrixColumns } from './matrixColumns'
import { labelsOfHead, shownMatrixOf, topicsUnderHead } from './shownMatrix'

/** Deletes the selected label columns with their topics, and selects the nearest ones that are left. */
export const makeExecutorForDeletingSelectedMatrixHeads: ExecutorFactory = (context, options) => {
  if (context.selection?.kind !== 'matrix-heads') return null
  const { matrixTopicId, secondaryHeads: deleted } = context.selection
  if (deleted.some(id => isMatrixHeadLocked(matrixTopicId, id, options.lockedObjects))) return null
  const matrix = shownMatrixOf(context.sheet, options.sheetFigure, matrixTopicId)
  const topics = matrix ? deleted.flatMap(id => topicsUnderHead(matrix, id)) : []
  if (hasBranchesLocked(topics, options)) return null
  return () => {
    const before = interrupted(context, options)
    if (deleted.length === 0) return { ...before, selection: null }
    if (!matrix) return before
    const heads = matrix.secondaryHeads
    const isKept = (id: string) => !deleted.includes(id)
    const kept = heads.filter(isKept)
    // Storing replaces the whole list, so the columns that stay are all written again.
    const secondaryColumns = kept.map(id => ({ labels: labelsOfHead(matrix, id) }))
    const sheet = updateMatrixColumns(removeTopics(before.sheet, topics), matrixTopicId, { secondaryColumns })
    // When B and C go from A, B, C, D, both find A, which unique then reduces to one. A deleted
    // first head finds nothing before it and takes the first kept one. An unknown id has the index
    // -1, which is raised to 0, as slice(0, -1) would search nearly the whole list.
    const neighbourOf = (id: string) =>
      heads
        .slice(0, Math.max(heads.indexOf(id), 0))
        .filter(isKept)
        .at(-1) ?? kept[0]
    const secondaryHeads = unique(compactMap(deleted, neighbourOf))
    const selection: Selection =
      secondaryHeads.length > 0
        ? { kind: 'matrix-heads', matrixTopicId, secondaryHeads }
        : { kind: 'topics', topics: [matrixTopicId] }
    return { ...before, sheet, selection, pointerTarget: null }
  }
}
