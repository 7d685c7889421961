import { batch } from '@preact/signals'
import type { GanttTimeUnit } from '../time/timeUnits'
import { assignPresent, observable } from './observable'

/** The view state of one chart, observable, beside the actions that change it. */
export type GanttStore = Readonly<StoreFields> & ReturnType<typeof createActions>

/** Sizes are in pixels, and 0 until they are known. */
interface StoreFields {
  ganttWidth: number
  ganttHeight: number
  gridWidth: number
  /** 0 until the chart is zoomed. */
  zoomCellWidth: number
  scrollTop: number
  scrollLeft: number
  /** Which of the two scrollers moved last: the chart's own, or the one around grid and chart. */
  scrollBy: Scroller
  virtualTaskRange: VirtualTaskRange
  minUnit: GanttTimeUnit
  startScale: number
  endScale: number
  scaleRows: readonly GanttScaleRow[]
  timeScalesHeight: number
  /** In the order of selecting. */
  selectedTaskIds: readonly string[]
  selectBy: SelectionSource | null
  /** Empty for none. */
  hoveredTaskId: string
  foldedTaskIds: readonly string[]
  chartFullWidth: number
  chartFullHeight: number
  selectedCell: GanttSelectedCell | null
  isCellEditing: boolean
  isDraggingSelection: boolean
}

export type Scroller = 'chart' | 'gantt'
export type SelectionSource = 'chart' | 'grid'

/** The rows that are drawn: from `start` up to, not including, `end`. */
export interface VirtualTaskRange {
  readonly start: number
  readonly end: number
  /** The top of the first, in pixels. */
  readonly from: number
}

/** A row of the header. On the screen it holds only the cells near the view. */
export interface GanttScaleRow {
  readonly unit: GanttTimeUnit
  readonly items: readonly GanttScaleCell[]
}

export interface GanttScaleCell {
  /** The label. */
  readonly value: string
  readonly left: number
  readonly width: number
  /** When it begins. */
  readonly date: number
  /** Whether another cell follows it that begins today. */
  readonly precedesToday: boolean
}

export interface GanttSelectedCell {
  readonly columnId: 'start' | 'duration'
  readonly rowId: string
}

export function createGanttStore(): GanttStore {
  const now = Date.now()
  const state = observable<StoreFields>({
    ganttWidth: 0,
    ganttHeight: 0,
    gridWidth: 0,
    zoomCellWidth: 0,
    scrollTop: 0,
    scrollLeft: 0,
    scrollBy: 'chart',
    virtualTaskRange: { start: 0, end: 0, from: 0 },
    minUnit: 'day',
    startScale: now,
    endScale: now,
    scaleRows: [],
    timeScalesHeight: 0,
    selectedTaskIds: [],
    selectBy: null,
    hoveredTaskId: '',
    foldedTaskIds: [],
    chartFullWidth: 0,
    chartFullHeight: 0,
    selectedCell: null,
    isCellEditing: false,
    isDraggingSelection: false,
  })
  return Object.assign(state, createActions(state))
}

function createActions(state: StoreFields) {
  const setter =
    <Field extends keyof StoreFields>(field: Field) =>
    (value: StoreFields[Field]): void => {
      state[field] = value
    }
  const setSome = <Field extends keyof StoreFields>(changes: Partial<Pick<StoreFields, Field>>): void =>
    assignPresent<Pick<StoreFields, Field>>(state, changes)

  return {
    setGanttWidth: setter('ganttWidth'),
    setGanttHeight: setter('ganttHeight'),
    setGridWidth: setter('gridWidth'),
    setZoomCellWidth: setter('zoomCellWidth'),
    setScroll: setSome<'scrollTop' | 'scrollLeft' | 'scrollBy'>,
    setVirtualTaskRange: setter('virtualTaskRange'),
    setScalePayload: setSome<'minUnit' | 'startScale' | 'endScale' | 'scaleRows'>,
    setTimeScalesHeight: setter('timeScalesHeight'),
    setHoveredTaskId: setter('hoveredTaskId'),
    setChartFullWidth: setter('chartFullWidth'),
    setChartFullHeight: setter('chartFullHeight'),
    setSelectedCell: setter('selectedCell'),
    setIsCellEditing: setter('isCellEditing'),
    setIsDraggingSelection: setter('isDraggingSelection'),

    /** Counts as a change also with the same ids. */
    setSelect({ taskIds, selectBy }: { readonly taskIds: readonly string[]; readonly selectBy?: SelectionSource }) {
      batch(() => {
        state.selectedTaskIds = [...taskIds]
        state.selectBy = selectBy ?? null
      })
    },
    toggleFoldedTaskId(taskId: string) {
      state.foldedTaskIds = toggled(state.foldedTaskIds, taskId)
    },
  }
}

/** Without the id if it is there, else with it at the end. */
export const toggled = (ids: readonly string[], id: string): string[] =>
  ids.includes(id) ? ids.filter(other => other !== id) : [...ids, id]
