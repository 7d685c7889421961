/*
 * Puts the task card and the notes block of a topic into one group and finds either of them again
 * on the sheet. The group holds placed copies, so the views returned beside it have no position:
 * they only tell whether the card or the notes exist. The bounds functions therefore look up the
 * position by id, which has to be the id that the view was built with.
 */
import { type Rect, zeroRect } from '../../../basics/geometry/rect'
import type { TopicContext } from '../../../layout/figures/topicContext'
import type { TopicFigure } from '../../../layout/figures/topicFigure'
import type { NodeSubContent } from '../../../layout/figures/topicNode'
import { absoluteBoundsOfNodeSubview } from '../../../layout/queries/figureBounds'
import { stackViewsVertically } from '../stacking'
import { idOfTopicTaskCard, makeTopicTaskCardView } from '../taskCard/taskCard'
import { SUB_CONTENT_GAP } from './cell'
import { idOfTopicNotes, makeTopicNotesBlockView } from './notesBlock'

/** What stands below a topic's main row: the card of its task, then its notes. */
export function makeTopicSubContentGroup(
  { topicId, topicFigure, sheetFigure, instruments, input }: TopicContext,
  { topicMainContentWidth }: { readonly topicMainContentWidth: number },
): NodeSubContent {
  const { modelAttributes, viewAttributes } = topicFigure
  const options = { viewAttributes, layoutInstruments: instruments, siblingContentWidth: topicMainContentWidth }
  // With another presentation the card is null, and its gap goes with it, so the notes begin at
  // the top of the group.
  const taskView =
    modelAttributes.taskPresentation === 'planned-task'
      ? makeTopicTaskCardView(topicId, modelAttributes, {
          ...options,
          language: input.language,
          taskMembers: input.taskMembers,
          sheetViewAttributes: sheetFigure.viewAttributes,
        })
      : null
  const notesView = makeTopicNotesBlockView(topicId, modelAttributes, options)
  // The group is null when there is neither a card nor notes.
  return {
    subGroupView: stackViewsVertically([{ view: taskView, gap: SUB_CONTENT_GAP }, { view: notesView }], {
      id: `topic-sub-content-group-view:${topicId}`,
    }),
    notesView,
    taskView,
  }
}

type PlacedTopic = Pick<TopicFigure, 'topicId' | 'anchorPoint' | 'node' | 'nodeContent'>

/** In sheet coordinates; the zero rect for a topic without the card. */
export function absoluteBoundsOfTopicTaskCard(figure: PlacedTopic): Rect {
  const { taskView } = figure.nodeContent
  // The check comes first, since a topic without the card has no subview with this id.
  return taskView ? absoluteBoundsOfNodeSubview(figure, idOfTopicTaskCard(figure.topicId)) : zeroRect
}

/** In sheet coordinates; the zero rect for a topic that shows no notes. */
export function absoluteBoundsOfTopicNotes(figure: PlacedTopic): Rect {
  const { notesView } = figure.nodeContent
  // Notes that are blank or not shown as a block have a null view, and so end at the zero rect.
  return notesView ? absoluteBoundsOfNodeSubview(figure, idOfTopicNotes(figure.topicId)) : zeroRect
}
