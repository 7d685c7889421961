/*
 * Lets the content cells of a matrix be hit, tinted and filled with topics. The hit tester turns a
 * point into a target that holds the ids of the matrix and the cell. The composer and the request
 * handler share no state; both look for that kind of target in pointerTarget, the one to tint the
 * cell, the other to insert a topic into it on a double tap.
 */
import { pathForRect } from '../../basics/geometry/path'
import { isPointInside } from '../../basics/geometry/rect'
import { vectorFor } from '../../basics/geometry/vector'
import type { PointerTarget } from '../../editing/context/editContext'
import { makeExecutorForInsertingMatrixContentTopic } from '../../editing/matrix/matrixEditing'
import {
  type MatrixSupplementaries,
  matrixCellBoundsOf,
  matrixSupplementariesFrom,
} from '../../structures/matrix/matrixSupplementaries'
import { rgba } from '../../toolkit/color/rgba'
import { type HitTester, makeHitTesterForUnlockedTopics } from '../handling/hitTesting'
import type { RequestHandler } from '../handling/requestHandler'
import type { SupportingViewComposer } from '../handling/supportingViews'

/** Finds the first of some cells of a matrix that holds the point. */
export function makeHitTesterForCellsOfMatrix(
  cellIdsOf: (matrix: MatrixSupplementaries) => readonly string[],
  targetOf: (matrixTopicId: string, cellId: string) => PointerTarget,
): HitTester {
  return makeHitTesterForUnlockedTopics(({ point, topicFigure }) => {
    const matrix = matrixSupplementariesFrom(topicFigure)
    if (!matrix) return null
    // The cell bounds are kept relative to the anchor of the topic, so the point has to be brought
    // into the same system first.
    const relativePoint = vectorFor(point, topicFigure.anchorPoint)
    const cellId = cellIdsOf(matrix).find(id => {
      // An id without bounds is passed over and the search goes on.
      const bounds = matrix.boundsOfCellById.get(id)
      return bounds && isPointInside(relativePoint, bounds)
    })
    return cellId === undefined ? null : targetOf(topicFigure.topicId, cellId)
  })
}

export function makeHitTesterForMatrixCell(): HitTester {
  // The candidates are gathered head by head, and a head without an entry adds none.
  return makeHitTesterForCellsOfMatrix(
    ({ secondaryHeads, contentCellsForHeadById }) =>
      secondaryHeads.flatMap(id => contentCellsForHeadById.get(id) ?? []),
    (matrixTopicId, cellId) => ({ kind: 'matrix-cell', matrixTopicId, cellId }),
  )
}

export function makeSupportingViewComposerForMatrixCellPreselection(): SupportingViewComposer {
  return ({ sheetFigure, pointerTarget }) => {
    if (!sheetFigure || pointerTarget?.kind !== 'matrix-cell') return {}
    const cells = matrixCellBoundsOf(sheetFigure, pointerTarget.matrixTopicId, [pointerTarget.cellId])
    return {
      views: cells.map(({ cellId, cellBounds }) => ({
        id: `matrix-cell-preselection:${cellId}`,
        type: 'shape',
        path: pathForRect(cellBounds),
        fillColor: rgba(118, 185, 248),
        opacity: 0.2,
      })),
    }
  }
}

export function makeRequestHandlerForCreatingMatrixContentTopicsByDoubleTapping(): RequestHandler {
  return (request, context, options) => {
    const { editSession, pointerTarget } = context
    // While an edit session is open a double tap on a cell changes nothing here, and the context
    // goes back as it came.
    if (request.kind !== 'doubleTap' || editSession || pointerTarget?.kind !== 'matrix-cell') return context
    const { matrixTopicId, cellId } = pointerTarget
    // Without an executor, or without a result from it, the given context is returned unchanged.
    return makeExecutorForInsertingMatrixContentTopic(matrixTopicId, cellId)(context, options)?.() ?? context
  }
}
