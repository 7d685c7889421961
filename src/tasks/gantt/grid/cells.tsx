/*
 * Renders the grid's header and task cells, and takes an edit of a start or a duration from the
 * click to `onCellEdit`. Which cell is selected and whether it is being edited is kept in the
 * store, so a cell derives its state from there on each render. The two editable cells share one
 * hook for this. The start cell then only asks for a picker, while the duration cell swaps its
 * text for an input and reports a value once the typed text has been parsed.
 */
import { useLayoutEffect, useRef } from 'preact/hooks'
import { isKeyOfInputMethod } from '../../../toolkit/text/inputMethodKeys'
import { useClickOutside } from '../pointer/clickSelection'
import { hasCommandKey, hasSelectionKey, isSecondClick } from '../pointer/domEvents'
import type { GanttInputs } from '../state/inputs'
import { useGanttStore } from '../state/lookups'
import { type GanttTaskRow, hasEditableTimes } from '../state/rows'
import type { GanttSelectedCell } from '../state/store'
import { classNames, px } from '../styles/classNames'
import {
  type CellEdit,
  durationColumn,
  formatColumnDuration,
  formatColumnStartDate,
  type GanttColumn,
  nameColumn,
  parseDuration,
  startColumn,
} from './columns'

export interface CellProps {
  readonly task: GanttTaskRow
  readonly inputs: GanttInputs
  readonly onCellEdit: (edit: CellEdit) => void
}

export function HeaderCell({ column, title }: { readonly column: GanttColumn; readonly title: string }) {
  return (
    <div {...cellAttributes('gantt-grid-header-cell', column)} data-id="header">
      <span class="truncate">{title}</span>
    </div>
  )
}

/** Indented by its level; a summary's begins with the toggle that folds it. */
export function TaskNameCell({ task }: Pick<CellProps, 'task'>) {
  const store = useGanttStore()
  const { id, name, level, foldable } = task
  // A summary counts as nested even at level 0.
  const attributes = cellAttributes('gantt-grid-task-name-cell', nameColumn, {
    ...statesOf(task),
    'is-nested': foldable || level > 0,
    'is-summary': foldable,
  })

  function handleToggle(event: MouseEvent): void {
    // Else it would also flip or extend the selection, as on the name.
    if (hasSelectionKey(event)) event.stopPropagation()
    // Folding also makes this task the whole selection, whatever was selected before.
    store.setSelect({ taskIds: [id], selectBy: 'grid' })
    store.toggleFoldedTaskId(id)
  }

  // The level is also passed on as a custom property, from which a style sheet can work out the
  // indent.
  return (
    <div
      {...attributes}
      data-row-id={id}
      data-level={level}
      style={{ ...attributes.style, '--gantt-grid-task-name-cell-level': level }}
    >
      {foldable ? (
        <button
          type="button"
          class="gantt-icon"
          aria-label={name}
          aria-expanded={!store.foldedTaskIds.includes(id)}
          onClick={handleToggle}
          // Two quick clicks fold and unfold; a double click on the name edits the task.
          onDblClick={event => event.stopPropagation()}
        >
          <ArrowFillBottom />
        </button>
      ) : (
        <span class="gantt-grid-indent" />
      )}
      <span class="truncate" title={name}>
        {name}
      </span>
    </div>
  )
}

/** Editing it asks for the date picker. */
export function StartDateCell({ task, inputs, onCellEdit }: CellProps) {
  const anchor = useRef<HTMLDivElement>(null)
  const { attributes, isEditing } = useEditableCell(startColumn, task, inputs)
  // A layout effect, because the anchor exists only once the cell is in the page. It depends on
  // `isEditing` alone, so a render during the edit doesn't ask for the picker again.
  useLayoutEffect(() => {
    if (isEditing) onCellEdit({ columnId: 'start', rowId: task.id, currValue: task.start, anchor: anchor.current! })
  }, [isEditing])

  return (
    <div ref={anchor} {...attributes}>
      <span class="truncate">{formatColumnStartDate(task.start, inputs.locale)}</span>
    </div>
  )
}

/** Typed in place: Enter or a press elsewhere commits, Escape or any other loss of the focus doesn't. */
export function DurationCell({ task, inputs, onCellEdit }: CellProps) {
  const store = useGanttStore()
  const { attributes, isEditing } = useEditableCell(durationColumn, task, inputs)
  const text = formatColumnDuration(task.duration)
  const endEditing = () => store.setIsCellEditing(false)

  // Receives the raw text. "2.1" becomes three days; an empty text counts as 0 and is dropped, as
  // is a duration equal to the present one. In both cases the cell just returns to its old text.
  function changeDuration(typed: string): void {
    // First, so that editing ends also when the graph refuses.
    endEditing()
    const newValue = parseDuration(typed)
    if (newValue !== null && newValue !== task.duration) onCellEdit({ columnId: 'duration', rowId: task.id, newValue })
  }

  return (
    <div {...attributes}>
      {isEditing ? (
        <CellInput
          label={inputs.l10n(durationColumn.text)}
          text={text}
          onCommit={changeDuration}
          onCancel={endEditing}
        />
      ) : (
        <span class="truncate">{text}</span>
      )}
    </div>
  )
}

interface CellInputProps {
  readonly label: string
  /** What it begins with. */
  readonly text: string
  readonly onCommit: (text: string) => void
  readonly onCancel: () => void
}

/**
 * The field isn't controlled: its text is set once, on mounting, so a later render doesn't
 * overwrite what has been typed.
 */
function CellInput({ label, text, onCommit, onCancel }: CellInputProps) {
  const field = useRef<HTMLInputElement>(null)
  useLayoutEffect(() => {
    field.current!.value = text
    // Focusing would otherwise scroll the field into view and could move the grid.
    field.current!.focus({ preventScroll: true })
  }, [])
  // A press elsewhere has to commit before the field loses the focus, since the blur cancels and
  // the typed text goes with the input. The text is read at the time of the press, and a changed
  // `onCommit` runs the effect again.
  useLayoutEffect(() => useClickOutside(field.current!, () => onCommit(field.current!.value)), [onCommit])

  function handleKey(event: KeyboardEvent): void {
    const input = field.current!
    // An Enter or Escape meant for the input method must neither commit nor cancel.
    if (isKeyOfInputMethod(event)) return
    if (event.key === 'Enter') onCommit(input.value)
    else if (event.key === 'Escape') onCancel()
    else if (event.key === 'a' && hasCommandKey(event)) input.select()
    else return
    // Reached only by the keys handled above, which then trigger nothing in the browser or in the
    // elements around. Other keys keep their usual effect.
    event.preventDefault()
    event.stopPropagation()
  }

  // Cancelling only clears the editing flag, so a blur that follows a commit does no harm to the
  // new value.
  return <input ref={field} class="gantt-grid-cell-input" aria-label={label} onKeyDown={handleKey} onBlur={onCancel} />
}

/** A first click selects the cell; a second one, or a double click, edits it if its task allows that. */
function useEditableCell(
  column: GanttColumn & { readonly id: GanttSelectedCell['columnId'] },
  task: GanttTaskRow,
  inputs: GanttInputs,
) {
  const store = useGanttStore()
  const isSelected = store.selectedCell?.columnId === column.id && store.selectedCell.rowId === task.id
  // The store has one editing flag for the whole grid; it concerns a cell only while that cell is
  // selected.
  const isAskedToEdit = isSelected && store.isCellEditing
  const canEdit = !inputs.readonly && hasEditableTimes(task)
  // Without a dependency list, it runs after every render. A double click sets the flag on a cell
  // that can't be edited too, and here it is taken back, so that it doesn't stay set with no
  // editor open.
  useLayoutEffect(() => {
    if (isAskedToEdit && !canEdit) store.setIsCellEditing(false)
  })

  const select = () => store.setSelectedCell({ columnId: column.id, rowId: task.id })
  const attributes = {
    ...cellAttributes('gantt-grid-cell', column, { ...statesOf(task), 'is-selected': isSelected }),
    'data-row-id': task.id,
    onClick(event: MouseEvent) {
      // Left to `onDblClick`, which selects and edits by itself.
      if (isSecondClick(event)) return
      // The selection is that of the last render: the click that selects a cell doesn't edit it as
      // well.
      if (isSelected) store.setIsCellEditing(true)
      else select()
    },
    onDblClick() {
      select()
      store.setIsCellEditing(true)
    },
  }
  // Includes `canEdit`, so that no editor appears even in the render before the effect clears the
  // flag.
  return { attributes, isEditing: isAskedToEdit && canEdit }
}

/**
 * Depends on the task alone: a read-only chart doesn't make its cells look disabled.
 */
const statesOf = (task: GanttTaskRow) => ({
  'is-disabled': !hasEditableTimes(task),
  'has-conflict-dependency': task.hasConflictDependency,
})

/**
 * Header and task cells take their widths from here, which keeps the columns in line. The minimum
 * stops a flexible layout from shrinking a cell below its column. A column without `align` gets
 * neither of the two classes.
 */
function cellAttributes(base: string, { id, width, align }: GanttColumn, states: Record<string, boolean> = {}) {
  return {
    class: classNames(base, { ...states, 'justify-start': align === 'left', 'justify-end': align === 'right' }),
    'data-column-id': id,
    style: { width: px(width), minWidth: px(width) },
  }
}

/**
 * Hidden from screen readers, because the button around it carries the task's name and its folded
 * state.
 */
function ArrowFillBottom({ size = 20 }: { readonly size?: number }) {
  return (
    <svg width={size} height={size} viewBox="0 0 20 20" aria-hidden="true">
      <path
        d="M6.5 8h7L10 12.5z"
        fill="currentColor"
        stroke="currentColor"
        stroke-width="1.5"
        stroke-linejoin="round"
      />
    </svg>
  )
}
