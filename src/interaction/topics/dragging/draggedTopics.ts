/*
 * Draws the topics being dragged. Each one's node is copied as a translucent preview at the drag
 * offset, and the original branches, with the lines that lead to them, are faded in place by
 * patches.
 */
import { compactMap } from '../../../basics/existence'
import { translate } from '../../../basics/geometry/point'
import { addVector } from '../../../basics/geometry/vector'
import { rememberingLast } from '../../../basics/remembering'
import { isTopicsOrGridCellsSelection } from '../../../editing/context/selections'
import type { SheetFigure } from '../../../layout/figures/sheetFigure'
import { parentTopicFigureOf } from '../../../layout/queries/topicFigures'
import type { ViewPatch } from '../../../toolkit/view/viewRecord'
import { dragOffsetOf, dragSessionOf } from '../../handling/dragGesture'
import type { SupportingViewComposer } from '../../handling/supportingViews'
import { dragPreviewOf, opacityPatchOf } from '../../supportingViews/previews'
import { viewsOfBranches } from '../../supportingViews/viewOpacity'

export const DragPreviewOpacity = 0.7
const DraggedTopicSourceOpacity = 0.3

/** The nodes of the dragged topics follow the pointer, while their branches stay behind, faded. */
export function makeSupportingViewComposerForDraggedTopics(): SupportingViewComposer {
  // The patches don't depend on the drag offset, so pointer moves can reuse the last result while
  // the sheet figure and the dragged topics stay the same. Each composer keeps a memory of its
  // own.
  const patchesFor = rememberingLast(fadingPatches)
  return ({ sheetFigure, selection, editSession }) => {
    const session = dragSessionOf(editSession, 'topic')
    if (!sheetFigure || !session || !isTopicsOrGridCellsSelection(selection)) return {}
    const offset = dragOffsetOf(session)
    const views = compactMap(session.sourceTopics, id => {
      const figure = sheetFigure.topicFigureByTopicId.get(id)
      const preview = figure && translate(dragPreviewOf(figure.node.nodeView), addVector(figure.anchorPoint, offset))
      return preview && { ...preview, opacity: DragPreviewOpacity }
    })
    return { views, patches: patchesFor(sheetFigure, session.sourceTopics) }
  }
}

function fadingPatches(sheetFigure: SheetFigure, topicIds: readonly string[]): readonly ViewPatch[] {
  // The line to a dragged topic belongs to its parent's views and not to its own branch, so it has
  // to be collected separately. A topic without a parent adds none.
  const linesFromParents = topicIds.flatMap(id => {
    const lines = parentTopicFigureOf(id, sheetFigure.topicFigureByTopicId)?.supplementaries.connectionGroup
    return lines?.connectionViewsForChildTopicById.get(id) ?? []
  })
  // Views that are already invisible stay at 0. Raising them to the fading opacity would make
  // hidden parts appear during the drag.
  return [...viewsOfBranches(sheetFigure, topicIds), ...linesFromParents].map(view =>
    opacityPatchOf(view, view.opacity === 0 ? 0 : DraggedTopicSourceOpacity),
  )
}
