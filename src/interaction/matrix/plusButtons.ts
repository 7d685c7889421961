/*
 * Offers round buttons at the edges of a matrix and inserts a row or a column when one is tapped.
 * The composer and the hit tester both get their buttons from plusButtonsOf, so what is drawn and
 * what reacts follow the same selection, zoom and locks, provided both are made with the same
 * configuration and minimum zoom. A hit becomes a 'matrix-plus-button' target that names the
 * matrix and the kind of line, and the request handler needs nothing else to insert it.
 */
import { pointOf, translate } from '../../basics/geometry/point'
import { bottomOf, centerOf, isPointInside, type Rect, rectCenteredAt, rightOf } from '../../basics/geometry/rect'
import { sizeOf } from '../../basics/geometry/size'
import type { Selection } from '../../editing/context/editContext'
import { type MatrixContext, matrixContextsOfSelection } from '../../editing/matrix/matrixContexts'
import { type MatrixLine, makeExecutorForInsertingMatrixRowsOrColumns } from '../../editing/matrix/matrixEditing'
import { LOADING_INDICATOR_IMAGE } from '../../layout/engine/instruments'
import { scaleFactorForReversedZooming } from '../../toolkit/viewport/viewportMetrics'
import type { SupportingRoundButtonConfiguration } from '../../toolkit/vocabulary/supportingButtons'
import type { HitTester } from '../handling/hitTesting'
import type { RequestHandler } from '../handling/requestHandler'
import type { ComposerInput, SupportingViewComposer } from '../handling/supportingViews'
import { MINIMUM_ZOOM_SCALE_FOR_BUTTONS, roundButtonView, scaleRectAbout } from '../supportingViews/controlButtons'

// The buttons below and beside a matrix that add a row or a column.

interface PlusButton {
  readonly matrixTopicId: string
  readonly target: MatrixLine
  /**
   * Where the image is drawn, in sheet coordinates and already scaled for the zoom; hitRegion is
   * in the same frame.
   */
  readonly bounds: Rect
  readonly hitRegion: Rect
}

/** A matrix that is selected alone has both buttons; selected heads have the one that adds another such head. */
function plusButtonsOf(
  {
    sheetFigure,
    selection,
    zoomScale = 1,
    lockedObjects,
  }: Pick<ComposerInput, 'sheetFigure' | 'selection' | 'zoomScale' | 'lockedObjects'>,
  button: SupportingRoundButtonConfiguration,
  minZoomScale = MINIMUM_ZOOM_SCALE_FOR_BUTTONS,
): readonly PlusButton[] {
  const isOfOneTopic = selection?.kind === 'topics' && selection.topics.length === 1
  // The minimum itself is excluded: at exactly minZoomScale there are no buttons. A configuration
  // without an image gives none either, which also takes away their hit regions.
  if (!sheetFigure || !button.src || zoomScale <= minZoomScale || (!isOfOneTopic && selection?.kind !== 'matrix-heads'))
    return []
  const scale = scaleFactorForReversedZooming(zoomScale)
  return matrixContextsOfSelection(selection, sheetFigure, lockedObjects).flatMap(matrixContext => {
    const { topicFigure, matrix } = matrixContext
    return matrixPlusButtonTargetsFor(selection, matrixContext).map(target => {
      const table = translate(matrix.tableBounds, topicFigure.anchorPoint)
      const corner = target === 'row' ? matrix.addRowButton : matrix.addColumnButton
      // The layout gives only the position of the button, relative to the anchor point of the
      // matrix; its size comes from the configuration.
      const bounds = translate({ ...pointOf(corner), ...sizeOf(button) }, topicFigure.anchorPoint)
      const center = centerOf(bounds)
      // The point on the table's edge that lies level with the centre of the button. Scaling about
      // it keeps the button aligned and lets its gap grow in step: at a scale of 2, a centre 10
      // below the edge moves to 20 below it.
      const pointOnTable = target === 'row' ? { x: center.x, y: bottomOf(table) } : { x: rightOf(table), y: center.y }
      // The hit region may have a size of its own, but shares the centre of the image and is
      // scaled about the same point, so the two stay concentric at any zoom.
      return {
        matrixTopicId: topicFigure.topicId,
        target,
        bounds: scaleRectAbout(bounds, scale, pointOnTable),
        hitRegion: scaleRectAbout(rectCenteredAt(center, button.hitTestSize ?? button), scale, pointOnTable),
      }
    })
  })
}

function matrixPlusButtonTargetsFor(
  selection: Selection,
  { topicFigure, matrix, sourceSecondaryHeads }: MatrixContext,
): readonly MatrixLine[] {
  // plusButtonsOf lets only a single topic through, so the first one is the whole selection. A
  // context that belongs to another topic gets no button.
  if (selection.kind === 'topics') return selection.topics[0] === topicFigure.topicId ? ['column', 'row'] : []
  // Selected heads count only if this matrix still has at least one of them.
  if (!sourceSecondaryHeads.some(id => matrix.secondaryHeads.includes(id))) return []
  // In a column-based matrix one more secondary head means one more row, otherwise one more
  // column.
  return [matrix.isColumnBased ? 'row' : 'column']
}

export function makeHitTesterForMatrixPlusButtons(
  button: SupportingRoundButtonConfiguration,
  minZoomScale?: number,
): HitTester {
  return {
    testOthers({ input: { selection }, point, sheetFigure, zoomScale, options: { lockedObjects } }) {
      const buttons = plusButtonsOf({ sheetFigure, selection, zoomScale, lockedObjects }, button, minZoomScale)
      // Where hit regions overlap the first wins, which for a selected matrix is the column
      // button.
      const hit = buttons.find(({ hitRegion }) => isPointInside(point, hitRegion))
      return hit ? { kind: 'matrix-plus-button', matrixTopicId: hit.matrixTopicId, target: hit.target } : null
    },
  }
}

export function makeSupportingViewComposerForMatrixPlusButtons(
  button: SupportingRoundButtonConfiguration,
  minZoomScale?: number,
): SupportingViewComposer {
  const { src } = button
  return input => {
    // Nothing is drawn while the image of the button is only the loading indicator.
    if (!src || src === LOADING_INDICATOR_IMAGE) return {}
    const views = plusButtonsOf(input, button, minZoomScale).map(({ matrixTopicId, target, bounds }) => {
      const key = `${target}:${matrixTopicId}`
      return roundButtonView(`matrix-plus-button:${key}`, `matrix-plus-button-image:${key}`, src, bounds)
    })
    // The pointer target alone isn't enough: the cursor changes only while buttons are shown and
    // no edit session runs.
    const isPointed = views.length > 0 && !input.editSession && input.pointerTarget?.kind === 'matrix-plus-button'
    return { views, cursor: isPointed ? 'pointer' : null }
  }
}

export function makeRequestHandlerForCreatingMatrixRowsOrColumnsByPressingMatrixPlusButtons(): RequestHandler {
  return (request, context, options) => {
    const { editSession, pointerTarget } = context
    if (request.kind !== 'tap' || editSession || pointerTarget?.kind !== 'matrix-plus-button') return context
    const { target, matrixTopicId } = pointerTarget
    // The new line goes last in the matrix. If there is nothing to execute, the context is
    // returned as it came, so the request has no effect.
    return makeExecutorForInsertingMatrixRowsOrColumns(target, 'last', matrixTopicId)(context, options)?.() ?? context
  }
}
