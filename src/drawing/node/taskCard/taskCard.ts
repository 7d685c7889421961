/*
 * Builds the view of a planned task as one vertical stack of up to four parts: progress, a dashed
 * divider, dates and members. The date and member rows are planned first, so that their needs
 * settle a common width; only then are they laid out, and the row width taken from the results
 * goes to every part of the stack. The result is null for a task that isn't planned, has no
 * schedule or people, or is switched off for the sheet.
 */
import type { LayoutInstruments } from '../../../layout/engine/instruments'
import type { LayoutInput } from '../../../layout/engine/layoutInput'
import type { SheetViewAttributes } from '../../../layout/figures/sheetFigure'
import type { TopicModelAttributes } from '../../../layout/figures/topicFigure'
import type { TopicViewAttributes } from '../../../layout/figures/topicViewAttributes'
import type { ShapeView } from '../../../toolkit/view/viewRecord'
import { type StackView, stackViewsVertically } from '../stacking'
import { CELL_PADDINGS, LEAST_CELL_WIDTH, makeSubContentCellView, SUB_CONTENT_GAP } from '../subContent/cell'
import type { SubContentOptions } from '../subContent/notesBlock'
import { layoutTaskDateRow, makeTaskDateRow } from './dateRow'
import { layoutTaskMembersRow, planTaskMembersRow } from './membersRow'
import { makeTaskProgressRow } from './progressRow'
import type { TaskIconOptions } from './taskIcon'

export interface TaskCardOptions extends Pick<SubContentOptions, 'siblingContentWidth'>, Pick<LayoutInput, 'language'> {
  readonly viewAttributes: SubContentOptions['viewAttributes'] &
    TaskIconOptions['viewAttributes'] &
    Pick<TopicViewAttributes, 'taskMemberMoreIconContentFontSize'>
  readonly layoutInstruments: Pick<LayoutInstruments, 'measureText' | 'sourceForTaskImage' | '$T'>
  readonly taskMembers?: LayoutInput['taskMembers']
  /**
   * The first flag decides here whether there is a card. The second isn't read here, only handed
   * on with the options to the makers of the rows.
   */
  readonly sheetViewAttributes: Pick<
    SheetViewAttributes,
    'topicTasksDisplayInTopicEnabled' | 'topicTasksCreatorDisplayInTopicEnabled'
  >
}

export type TaskAttributes = Pick<
  TopicModelAttributes,
  | 'taskPresentation'
  | 'taskProgress'
  | 'taskStartDate'
  | 'taskDueDate'
  | 'taskDurationDays'
  | 'taskCreator'
  | 'taskAssignees'
>

/**
 * The members row is measured without the paddings of its cell, so they are added to its width and
 * taken off the room it gets. The widths of the date row are used as they are.
 */
const PADDINGS_AT_SIDES = CELL_PADDINGS.left + CELL_PADDINGS.right

/**
 * How far a planned task is, when it takes place and who does it:
 *
 *     ▓▓▓▓▓▓▓▓▓▓░░░░░░░░░░░░░░  40%
 *     - - - - - - - - - - - - - - -
 *     May 4, 2026 - May 8, 2026  (5 days)
 *     ( Ann → Ben  Cleo  2+ )
 */
export function makeTopicTaskCardView(
  topicId: string,
  task: TaskAttributes,
  options: TaskCardOptions,
): StackView | null {
  const { siblingContentWidth, sheetViewAttributes, viewAttributes } = options
  if (task.taskPresentation !== 'planned-task' || !sheetViewAttributes.topicTasksDisplayInTopicEnabled) return null
  // Progress alone makes no card: a task with only taskProgress set ends here.
  if (!hasScheduleOrMembers(task)) return null

  const dates = makeTaskDateRow(topicId, task, options)
  const members = planTaskMembersRow(topicId, task, options)
  const requiredWidth = Math.max(
    members ? members.leastWidth + PADDINGS_AT_SIDES : 0,
    dates?.width ?? 0,
    LEAST_CELL_WIDTH,
  )
  const width = Math.max(siblingContentWidth, requiredWidth)
  const dateRow = dates && layoutTaskDateRow(topicId, dates, width)
  const membersRow = members && layoutTaskMembersRow(members, width - PADDINGS_AT_SIDES)
  // A row that comes out wider than planned widens the divider and the other parts with it, so
  // that all of them end at the same edge.
  const rowWidth = Math.max(width, dateRow?.width ?? 0, membersRow ? membersRow.width + PADDINGS_AT_SIDES : 0)

  // The divider depends on the date row: without dates it is null, even when there are members.
  const card = stackViewsVertically([
    { view: makeTaskProgressRow(topicId, task, rowWidth, options), gap: SUB_CONTENT_GAP },
    { view: dateRow && makeDashedDivider(topicId, rowWidth, viewAttributes), gap: SUB_CONTENT_GAP },
    {
      view: makeSubContentCellView(dateRow, rowWidth, { excludesBackground: true, viewAttributes }),
      gap: SUB_CONTENT_GAP,
    },
    {
      view: makeSubContentCellView(membersRow, rowWidth, { usesSemicircleSidesForBackground: true, viewAttributes }),
    },
  ])
  // minimumWidth leaves out the siblings: a card that needs 180 and is widened to 240 by its
  // siblings still reports 180 as its least width.
  return card && { ...card, id: idOfTopicTaskCard(topicId), width, minimumWidth: requiredWidth }
}

export const idOfTopicTaskCard = (topicId: string): string => `topic-task-card:${topicId}`

/**
 * Dates and duration are compared with null, so a duration of 0 counts as a schedule. An empty
 * creator and empty assignee ids don't count.
 */
function hasScheduleOrMembers(task: TaskAttributes): boolean {
  return (
    task.taskStartDate !== null ||
    task.taskDueDate !== null ||
    task.taskDurationDays !== null ||
    !!task.taskCreator ||
    task.taskAssignees.some(id => id !== '')
  )
}

function makeDashedDivider(
  topicId: string,
  width: number,
  { subContentCellBackgroundColor }: Pick<TopicViewAttributes, 'subContentCellBackgroundColor'>,
): ShapeView & { readonly width: number; readonly height: number } {
  return {
    id: `topic-task-dashed-divider:${topicId}`,
    type: 'shape',
    width,
    height: 1,
    path: [{ moveTo: { x: 0, y: 0 } }, { lineTo: { x: width, y: 0 } }],
    strokeColor: subContentCellBackgroundColor,
    lineWidth: 1,
    dashArray: [2, 2],
  }
}
