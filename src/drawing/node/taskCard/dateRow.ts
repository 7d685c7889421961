/*
 * Builds the row that tells when a task takes place and how long it takes. Making the row comes
 * first and yields its parts with the least width they need; laying it out comes second, once the
 * final width is known. The dates then stand at the left end and the duration pill at the right
 * end.
 */
import type { ViewRecord } from '../../../toolkit/view/viewRecord'
import { type StackView, stackViewsHorizontally } from '../stacking'
import { pathForStadium } from '../subContent/cell'
import { makeSubContentTextView } from '../subContent/textLine'
import { taskDateRangeText } from './dateRangeText'
import type { TaskAttributes, TaskCardOptions } from './taskCard'

const GAP = 8
const PILL_PADDINGS = { x: 8, y: 4 }

export interface TaskDateRow {
  /** Null when one of the days is not set. */
  readonly dates: StackView | null
  readonly duration: StackView
  /** The least width that holds both. */
  readonly width: number
}

/** When a task takes place, and for how long; null for a task without a duration. */
export function makeTaskDateRow(
  topicId: string,
  { taskStartDate, taskDueDate, taskDurationDays }: TaskAttributes,
  options: Pick<TaskCardOptions, 'viewAttributes' | 'layoutInstruments' | 'language'>,
): TaskDateRow | null {
  // A duration of 0 counts as none, and then the dates are not shown either.
  if (!taskDurationDays) return null
  const duration = makeDurationPill(topicId, taskDurationDays, options)
  if (duration === null) return null
  // With a day missing the range is null, and so are the text and the stack around it.
  const text = makeSubContentTextView(topicId, taskDateRangeText(taskStartDate, taskDueDate, options.language), {
    viewIdKey: 'task-date',
    viewAttributes: options.viewAttributes,
    layoutInstruments: options.layoutInstruments,
  })
  const dates = stackViewsHorizontally([{ view: text }])
  // Dates 125 wide and a pill 46 wide need 46 + 125 + 8 = 179.
  return { dates, duration, width: duration.width + (dates ? dates.width + GAP : 0) }
}

/**
 * The width should be no less than the one in the row, or the two parts come closer than the gap
 * or overlap. Without dates the pill keeps its own width.
 */
export function layoutTaskDateRow(
  topicId: string,
  { dates, duration, width: leastWidth }: TaskDateRow,
  width: number,
): StackView {
  if (dates === null) return duration
  return layoutViewsSpaceBetween([dates, duration], width, leastWidth, `topic-task-date-cell-content:${topicId}`)
}

/**
 * The duration is rounded to two decimals before the singular is chosen: a third of a day reads
 * "0.33 days", and 0.999 reads "1 day".
 */
function makeDurationPill(
  topicId: string,
  taskDurationDays: number,
  { viewAttributes, layoutInstruments }: Pick<TaskCardOptions, 'viewAttributes' | 'layoutInstruments'>,
): StackView | null {
  // Hours are parts of a day.
  const duration = Math.round(taskDurationDays * 100) / 100
  // biome-ignore lint/suspicious/noTemplateCurlyInString: the translator fills the placeholder.
  const template = duration === 1 ? '${duration} day' : '${duration} days'
  const text = makeSubContentTextView(topicId, layoutInstruments.$T(template, { duration }), {
    viewIdKey: 'task-duration',
    viewAttributes,
    layoutInstruments,
  })
  if (text === null) return null
  // A text of 30 by 12 gets a pill of 46 by 20.
  const size = { width: text.width + 2 * PILL_PADDINGS.x, height: text.height + 2 * PILL_PADDINGS.y }
  return {
    id: `topic-task-duration-group:${topicId}`,
    type: 'group',
    ...size,
    minimumWidth: size.width,
    subviews: [
      {
        id: `topic-task-duration-bg:${topicId}`,
        type: 'shape',
        ...size,
        path: pathForStadium(size),
        fillColor: viewAttributes.subContentCellBackgroundColor,
      },
      { ...text, ...PILL_PADDINGS },
    ],
  }
}

/** The first group at the left end of the width, the last one at its right end, all in one group. */
export function layoutViewsSpaceBetween(
  groups: readonly [StackView, ...StackView[]],
  width: number,
  minimumWidth: number,
  id: string,
): StackView {
  // A single group has no gap to share the room, and the division below would be by zero.
  if (groups.length === 1) return groups[0]
  // Negative when the groups are wider than the width; they then overlap.
  const room = width - groups.reduce((sum, group) => sum + group.width, 0)
  // At a width of 200, groups of 125 and 46 leave one gap of 29, so the second starts at 154 and
  // ends at 200.
  const gap = room / (groups.length - 1)
  const height = Math.max(...groups.map(group => group.height))
  let left = 0
  // Only the subviews are taken over, so the ids of the groups themselves are gone from the
  // result. Lower groups are centred on the height of the tallest.
  const subviews = groups.flatMap(group => {
    const placed = group.subviews.map(view => movedView(view, left, (height - group.height) / 2))
    left += group.width + gap
    return placed
  })
  return { id: `space-between-layout:${id}`, type: 'group', width, height, minimumWidth, subviews }
}

/**
 * Turns a position within the old group into one within the new group; a missing coordinate counts
 * as 0.
 */
function movedView(view: ViewRecord, x: number, y: number): ViewRecord {
  return { ...view, x: (view.x ?? 0) + x, y: (view.y ?? 0) + y }
}
