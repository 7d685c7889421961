/*
 * Lets the secondary heads of a matrix be pointed at, outlined, and dragged to another place. The
 * hit tester yields a 'matrix-head' target, which the outline composer and the lifting of a drag
 * both read. During a drag the session carries the selected heads and, as possibleDrop, the
 * insertion index under the pointer. The composer for moving heads looks that index up again to
 * show its indicator, and the drop hands it to moveMatrixHeads.
 */
import { filterNonNullable } from '../../basics/existence'
import { isPointInside } from '../../basics/geometry/rect'
import { vectorFor } from '../../basics/geometry/vector'
import { isMatrixHeadLocked, isPointerTargetLocked } from '../../editing/context/lockedObjects'
import { moveMatrixHeads } from '../../editing/matrix/matrixEditing'
import { placeView } from '../../layout/queries/placedView'
import { matrixCellBoundsOf, matrixSupplementariesFrom } from '../../structures/matrix/matrixSupplementaries'
import { dragSessionOf, dragStartedAt, makeDragRequestHandler } from '../handling/dragGesture'
import type { HitTester } from '../handling/hitTesting'
import type { RequestHandler } from '../handling/requestHandler'
import type { SupportingViewComposer } from '../handling/supportingViews'
import { applyPreselectionEffect, makeDefaultOutlineFactory } from '../supportingViews/outlines'
import { opacityPatchOf } from '../supportingViews/previews'
import { makeHitTesterForCellsOfMatrix } from './matrixCells'

// The secondary heads of a matrix, which stand for labels: they are selected, and dragged into another order.

export function makeHitTesterForMatrixHead(): HitTester {
  return makeHitTesterForCellsOfMatrix(
    ({ secondaryHeads }) => secondaryHeads,
    (matrixTopicId, secondaryHeadId) => ({ kind: 'matrix-head', matrixTopicId, secondaryHeadId }),
  )
}

/**
 * Keyed by cell. A selected head is never preselected too, so one composition doesn't give two
 * outlines the same id for it.
 */
export function matrixHeadSelectionViewId(headId: string): string {
  return `matrix-head-selection:${headId}`
}

export function makeSupportingViewComposerForSelectedMatrixHeads(): SupportingViewComposer {
  return ({ sheetFigure, selection, pointerTarget, editSession, zoomScale, lockedObjects }) => {
    if (!sheetFigure) return {}
    const heads = selection?.kind === 'matrix-heads' ? selection : null
    // While text is being edited the selected heads get no outline, and since the list is then
    // empty, nothing is revealed either. A head under the pointer can still be outlined.
    const selectedCells =
      heads && editSession?.kind !== 'text-edit'
        ? matrixCellBoundsOf(sheetFigure, heads.matrixTopicId, heads.secondaryHeads)
        : []
    const pointed = pointerTarget?.kind === 'matrix-head' ? pointerTarget : null
    // The ids of heads hold that of their matrix.
    const isPreselected =
      pointed &&
      !heads?.secondaryHeads.includes(pointed.secondaryHeadId) &&
      !isPointerTargetLocked(pointed, lockedObjects)
    const pointedCells = isPreselected
      ? matrixCellBoundsOf(sheetFigure, pointed.matrixTopicId, [pointed.secondaryHeadId])
      : []

    // Selected cells come first, so the index alone tells the two groups apart: with two selected
    // cells, indexes 0 and 1 are selected and index 2 is the preselected one.
    const views = [...selectedCells, ...pointedCells].map(({ cellId, cellBounds }, index) => {
      const outline = makeDefaultOutlineFactory(zoomScale)(matrixHeadSelectionViewId(cellId), cellBounds)
      return applyPreselectionEffect(outline, index >= selectedCells.length)
    })
    // Only the first selected cell is brought into view, and none if the selection asks for no
    // reveal.
    const first = heads?.noReveal ? undefined : selectedCells[0]
    return { views, rectToReveal: first && { ...first.cellBounds, id: `matrix-head:${first.cellId}` } }
  }
}

export function makeRequestHandlerForMovingMatrixHeads(): RequestHandler {
  return makeDragRequestHandler({
    source: 'matrix-heads',
    // The target only has to be some head; the heads that are lifted are those of the selection.
    lift(target, { context: { selection }, point, lockedObjects }) {
      if (target.kind !== 'matrix-head' || selection?.kind !== 'matrix-heads') return null
      const { matrixTopicId, secondaryHeads } = selection
      // One locked head among the selected ones keeps all of them from being lifted.
      if (secondaryHeads.some(id => isMatrixHeadLocked(matrixTopicId, id, lockedObjects))) return null
      return {
        ...dragStartedAt(point),
        source: 'matrix-heads',
        sourceMatrixTopicId: matrixTopicId,
        sourceSecondaryHeads: secondaryHeads,
        possibleDrop: null,
      }
    },
    drag(session, { point, sheetFigure }) {
      const figure = sheetFigure.topicFigureByTopicId.get(session.sourceMatrixTopicId)
      // The drop regions are laid out relative to the anchor point of the matrix, so the pointer
      // is turned into a vector from there before the comparison.
      const target = matrixSupplementariesFrom(figure)?.secondaryHeadDropTargets.find(({ region }) =>
        isPointInside(vectorFor(point, figure?.anchorPoint), region),
      )
      // An insertion index of 0 is a valid place and has to survive, hence ?? and not ||. Outside
      // every region the result is null.
      return { ...session, possibleDrop: target?.insertionIndex ?? null }
    },
    // Forgets the last insertion index, so that no indicator stays visible and a drop has nowhere
    // to go.
    dragOut: session => ({ ...session, possibleDrop: null }),
    drop({ sourceMatrixTopicId: matrixTopicId, sourceSecondaryHeads, possibleDrop }, { context, sheetFigure }) {
      const matrix = matrixSupplementariesFrom(sheetFigure.topicFigureByTopicId.get(matrixTopicId))
      // Compared with null and not tested for truth, because 0 is a valid insertion index.
      if (!matrix || possibleDrop === null) return null
      // The session keeps the ids from the moment of lifting. Those that the matrix no longer has
      // are left out, both of the move and of the selection that follows it.
      const secondaryHeads = sourceSecondaryHeads.filter(id => matrix.secondaryHeads.includes(id))
      return {
        sheet: moveMatrixHeads(context.sheet, matrixTopicId, matrix, secondaryHeads, possibleDrop),
        selection: { kind: 'matrix-heads', matrixTopicId, secondaryHeads },
        editSession: null,
      }
    },
  })
}

export function makeSupportingViewComposerForMovingMatrixHeads(): SupportingViewComposer {
  return ({ sheetFigure, editSession }) => {
    const session = dragSessionOf(editSession, 'matrix-heads')
    if (!session) return {}
    const figure = sheetFigure?.topicFigureByTopicId.get(session.sourceMatrixTopicId)
    const matrix = matrixSupplementariesFrom(figure)
    // While possibleDrop is null no target matches, and only the grabbing cursor is shown.
    const target = matrix?.secondaryHeadDropTargets.find(
      ({ insertionIndex }) => insertionIndex === session.possibleDrop,
    )
    if (!figure || !matrix || !target) return { cursor: 'grabbing' }
    // A head is drawn by a text view and a background view, and either may be missing. Those that
    // exist are dimmed to half their opacity while the head is dragged.
    const headViews = session.sourceSecondaryHeads.flatMap(id => [
      matrix.textViewForMatrixHeadById.get(id),
      matrix.backgroundViewForCellById.get(id)?.view,
    ])
    return {
      views: [placeView(target.indicatorView, figure.anchorPoint)],
      patches: filterNonNullable(headViews).map(view => opacityPatchOf(view, 0.5)),
      cursor: 'grabbing',
    }
  }
}
