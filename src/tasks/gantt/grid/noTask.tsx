/*
 * Draws a picture, a title and a line of advice for a plan without rows. The available flag picks
 * the title and the advice by the same test, so the two must change together. Both go through l10n
 * with the English text as the key, so rewording one here also changes what is looked up.
 */
import type { GanttInputs } from '../state/inputs'

/** What the grid shows instead of rows. */
export function NoTask({ available, l10n }: Pick<GanttInputs, 'available' | 'l10n'>) {
  return (
    <div class="gantt-no-task">
      <div class="gantt-no-task-column">
        <GrowingPlan />
        <div class="gantt-no-task-title">{l10n(available ? 'No Task' : 'Gantt Chart Unavailable')}</div>
        <div class="gantt-no-task-advice">
          {l10n(available ? 'Please select a topic to add one.' : 'Please switch to a map window first.')}
        </div>
      </div>
    </div>
  )
}

/** A pointer draws three bars into a table; the style sheet moves them. */
function GrowingPlan() {
  // Hidden from screen readers, since the title and advice say it all. The table's lines lie on
  // half pixels, which keeps strokes of one pixel sharp at this size.
  return (
    <svg class="gantt-no-task-animation" width="160" height="160" viewBox="0 0 160 160" aria-hidden="true">
      <rect class="gantt-no-task-table" x="16.5" y="30.5" width="127" height="100" rx="8" />
      <path class="gantt-no-task-lines" d="M17 50.5h126M48.5 31v99M80.5 31v99M112.5 31v99" />
      <g class="gantt-no-task-bars">
        <rect x="26" y="60" width="62" height="12" rx="6" />
        <rect x="58" y="84" width="40" height="12" rx="6" />
        <rect x="92" y="108" width="40" height="12" rx="6" />
      </g>
      <path class="gantt-no-task-pointer" d="M0 0v15l4-3.5 2.8 6 2.6-1.2-2.8-5.8H12z" />
    </svg>
  )
}
