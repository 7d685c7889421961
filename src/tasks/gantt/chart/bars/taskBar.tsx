/*
 * Renders a single bar with its link markers, assignees, progress and name. The width decides
 * which parts appear, and the progress edge comes from the calendar unless the pointer holds it.
 * The listeners on the surrounding layer recognise the parts by their class names, so the markup
 * and those listeners have to change together.
 */
import { useComputed } from '@preact/signals'
import { useState } from 'preact/hooks'
import type { TaskAssignee } from '../../../graph/records/task'
import { useGanttConfig, useGanttStore } from '../../state/lookups'
import type { GanttTaskRow } from '../../state/rows'
import { cellWidthOf } from '../../state/sizes'
import { classNames, px } from '../../styles/classNames'
import type { Chart } from '../chartState'
import { canLink } from './barEdits'
import { type Bar, type ProgressEdge, progressEdgeOf } from './barGeometry'

interface TaskBarProps {
  readonly chart: Chart
  readonly row: GanttTaskRow
  readonly bar: Bar
  /**
   * True for all bars of the layer at once, not just for the one under the pointer.
   */
  readonly isResizing: boolean
}

/** The narrower a bar is, the fewer of its parts it shows. */
export function TaskBar({ chart, row, bar, isResizing }: TaskBarProps) {
  const { config } = useGanttConfig()
  const store = useGanttStore()
  const { readonly, taskGraph } = chart.inputs
  const { id, name, assignees = [] } = row
  const { width, progress } = bar
  const isWiderThan = (breakpoint: keyof typeof config.breakpoints) => width > config.breakpoints[breakpoint]
  const isSummary = row.taskType === 'SUMMARY'

  // A bar is keyed by its id, which therefore never changes.
  const heldShare = useComputed(() => {
    // Undefined too while the bar itself is moved or resized, since those previews carry no
    // progressShare. Being computed, it does not render the other bars again at each step of a
    // drag.
    const moving = chart.movingDiffData.value
    return moving?.id === id ? moving.progressShare : undefined
  }).value
  // While held, the edge follows the pointer even across days off. With a weekend in a seven-day
  // bar, the middle may read 40 percent, yet the edge stands at 50 percent of the width.
  const edge = getDisplayProgressStyleValue(
    heldShare === undefined
      ? progressEdgeOf(bar, taskGraph, store.minUnit, cellWidthOf(config, store))
      : { share: heldShare },
  )
  const hasProgressMarker = !readonly && isWiderThan('show-progress-marker')
  // At 0 and 100 the edge would coincide with an end of the bar.
  const hasEdgeLine = hasProgressMarker && progress > 0 && progress < 100

  const source = chart.linkFrom.value
  // Before a link is begun, a conflict alone rules a bar out; afterwards the graph is asked about
  // this very pair. This only sets a class: the click handler checks both again.
  const isLinkable = !row.hasConflictDependency && (!source || canLink(taskGraph, source.id, id))
  // The is-left class is more than styling: listenForLinks reads from it whether the link joins
  // the task's start or its finish. Summaries and readonly charts get no markers.
  const linkMarker = (isStart: boolean) =>
    !isSummary &&
    !readonly && (
      <div
        class={classNames(`gantt-task-link-marker ${isStart ? 'is-left' : 'is-right'}`, {
          'is-active': source?.id === id && source.fromStart === isStart,
          'is-visible': source !== null,
          'can-link': isLinkable,
        })}
      >
        <div class="gantt-task-link-marker-inner" />
      </div>
    )

  return (
    <div
      class={classNames('gantt-task', {
        'is-summary': isSummary,
        'is-disabled': row.hasConflictDependency,
        'is-progress-moving': heldShare !== undefined,
        'is-active': store.selectedTaskIds.includes(id),
        'is-resizing': isResizing,
        'is-complete': progress === 100,
        'show-mul-assignees': assignees.length > 1,
      })}
      data-id={id}
      style={{ left: px(bar.left), top: px(bar.top), width: px(width), height: px(bar.height) }}
    >
      <div class="gantt-task-inner">
        {linkMarker(true)}
        {assignees.length > 0 && isWiderThan('show-assignee') && (
          <Assignees taskId={id} assignees={assignees} hasRoom={isWiderThan('show-mul-assignees')} />
        )}
        <div class="gantt-task-progress-track">
          <div class={classNames('gantt-task-progress', { 'has-edge': hasEdgeLine })} style={{ width: edge }} />
        </div>
        {hasProgressMarker && (
          <div class={classNames('gantt-task-progress-marker', { 'is-disabled': isSummary })} style={{ left: edge }}>
            {progress}
          </div>
        )}
        {isWiderThan(assignees.length > 1 ? 'show-name-with-mul-assignees' : 'show-name') && (
          <div class="gantt-task-text" title={name}>
            {name}
          </div>
        )}
        {linkMarker(false)}
      </div>
    </div>
  )
}

/** As a length inside the bar, which stands back from its cells' edges. */
function getDisplayProgressStyleValue(edge: ProgressEdge): string {
  // A share becomes a percentage, 0.5 giving 50%. A cell line is measured from the cell's edge, so
  // the spacing by which the drawn bar stands back is taken off.
  if ('share' in edge) return `${100 * edge.share}%`
  return `calc(${px(edge.cellLine)} - var(--gantt-task-horizontal-spacing))`
}

/**
 * The number shown stops here: 150 others read as 99+.
 */
const LARGEST_COUNT = 99

interface AssigneesProps {
  readonly taskId: string
  readonly assignees: readonly TaskAssignee[]
  /** For an avatar beside the count. */
  readonly hasRoom: boolean
}

/** The first one's avatar, and how many more there are. */
function Assignees({ taskId, assignees, hasRoom }: AssigneesProps) {
  // A sole assignee gets the avatar even without room. Of three, the avatar stands beside a count
  // of 2 if there is room; otherwise the count alone covers all 3.
  const shown = assignees.length === 1 || hasRoom ? assignees[0] : undefined
  const others = assignees.length - (shown ? 1 : 0)
  return (
    <div class="gantt-assignees">
      {shown && <Avatar address={shown.avatarUrl} label={`task-assignee-${taskId}`} />}
      {others > 0 && <div class="gantt-assignees-num-tip">{Math.min(others, LARGEST_COUNT)}+</div>}
    </div>
  )
}

/** A plain disc for an address that is empty or cannot be loaded. */
function Avatar({ address, label }: { readonly address: string; readonly label: string }) {
  // Keeps the address that failed rather than a flag, so that a new address is tried afresh.
  const [failed, setFailed] = useState<string>()
  return !address || address === failed ? (
    <div class="gantt-assignee-avatar" role="img" aria-label={label} />
  ) : (
    <img class="gantt-assignee-avatar" src={address} alt={label} draggable={false} onError={() => setFailed(address)} />
  )
}
