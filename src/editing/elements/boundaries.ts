/*
 * Makes the commands that add boundaries around the selected topics and delete selected
 * boundaries. An insertion splits the selection into runs of siblings, whose boundary belongs to
 * the parent, and single topics, whose boundary belongs to the topic itself. Both factories decide
 * at once whether the command is possible and return null if not; the sheet changes when the
 * returned command runs.
 */
import type { BoundaryBuilder } from '../../document/commands/builders/boundaryBuilder'
import type { SheetView } from '../../document/views/sheetView'
import { TopicType } from '../../document/vocabulary/topicType'
import type { ExecutorFactory } from '../context/executor'
import { isBoundaryLocked } from '../context/lockedObjects'
import { selectedBoundariesOf, unlockedTopicsOf } from '../context/selections'
import { elementsOf, topicOf, topicsOf } from '../context/sheetChanges'
import { changingSheet } from '../titles/inPlaceEditing'
import { siblingRangesOfTopics } from './siblingRanges'

/** Draws a boundary around each run of selected siblings, and around each selected floating or summary topic. */
export const makeExecutorForInsertingBoundaries: ExecutorFactory = (context, options) => {
  const selected = unlockedTopicsOf(context.selection, options)
  if (!selected) return null
  const ranges = siblingRangesOfTopics(selected, context.sheet)
  const singles = singleTopicIdsAmong(selected, context.sheet)
  const owners = [...ranges.map(({ parentTopicId }) => parentTopicId), ...singles]
  const canHaveOne = (id: string) => options.sheetFigure?.topicFigureByTopicId.get(id)?.viewAttributes.canHaveBoundaries
  // One owner that may not have boundaries, or has no figure, refuses the whole command. A
  // selected root alone gives neither a run nor a single topic, so owners is empty.
  if (owners.length === 0 || !owners.every(canHaveOne)) return null
  return changingSheet(context, options, before => {
    // Each step builds on the sheet that the step before returned, so that no boundary is lost.
    const aroundRanges = ranges.reduce(
      (sheet, { parentTopicId, rangeStart, rangeEnd }) =>
        addBoundary(sheet, parentTopicId, sheet.Boundary().attrs({ rangeType: 'children', rangeStart, rangeEnd })),
      before,
    )
    return singles.reduce((sheet, id) => addBoundary(sheet, id, sheet.Boundary().rangeType('parent')), aroundRanges)
  })
}

export const makeExecutorForDeletingSelectedBoundaries: ExecutorFactory = (context, { lockedObjects }) => {
  const ids = selectedBoundariesOf(context.selection)
  if (context.editSession || ids.length === 0 || ids.some(id => isBoundaryLocked(id, lockedObjects))) return null
  return () => {
    // If nothing can be removed the sheet stays, but the selection is still cleared.
    const sheet = elementsOf(context.sheet, ids).asBoundaries()?.remove()?.primaryOwnerSheet ?? context.sheet
    return { ...context, sheet, selection: null, pointerTarget: null }
  }
}

/** Those that stand in no row of siblings. A summary whose parent is selected too is inside that one's boundary. */
function singleTopicIdsAmong(ids: readonly string[], sheet: SheetView): readonly string[] {
  const selected = new Set(ids)
  return topicsOf(sheet, ids)
    .filter(
      topic =>
        topic.topicType === TopicType.Detached ||
        (topic.topicType === TopicType.Summary && !selected.has(topic.parentTopic!.id)),
    )
    .map(({ id }) => id)
}

function addBoundary(sheet: SheetView, topicId: string, boundary: BoundaryBuilder): SheetView {
  return topicOf(sheet, topicId)?.asMutable().addBoundaries([boundary]).commit().ownerSheet ?? sheet
}
