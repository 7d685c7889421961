import type { GanttTimeUnit } from '../time/timeUnits'
import { assignPresent, observable } from './observable'

/** The measures of a chart; widths and heights are in pixels. A nested record is always given whole. */
export interface GanttConfig {
  /** Of one cell of the finest unit, until the chart is zoomed. */
  readonly cellWidth: Readonly<Record<GanttTimeUnit, number>>
  /** How many empty cells the axis keeps before the first task and after the last. */
  readonly spacingScale: number
  /** Of a task, and of each row of the header. */
  readonly rowHeight: number
  readonly zoom: ZoomConfig
  /** A bar shows a part when it is wider than this. */
  readonly breakpoints: Readonly<Record<Breakpoint, number>>
}

/** All of them are cell widths. */
export interface ZoomConfig {
  /** For a notch of the wheel, and for a zoom beyond the last stop. */
  readonly step: number
  /** The stops of zooming in and out, ascending. */
  readonly widthByAction: readonly number[]
  readonly min: number
  readonly max: number
}

type Breakpoint =
  'show-assignee' | 'show-mul-assignees' | 'show-progress-marker' | 'show-name' | 'show-name-with-mul-assignees'

export const DEFAULT_CONFIG: GanttConfig = {
  cellWidth: { month: 126, day: 126, hour: 126 },
  spacingScale: 30,
  rowHeight: 44,
  zoom: { step: 10, widthByAction: [20, 54, 84, 108, 126, 137, 150, 164, 180, 200], min: 20, max: 200 },
  breakpoints: {
    'show-assignee': 44,
    'show-mul-assignees': 73,
    'show-progress-marker': 85,
    'show-name': 76,
    'show-name-with-mul-assignees': 116,
  },
}

export interface LiveConfig {
  /** Observable. */
  readonly config: GanttConfig
  readonly updateConfig: (partial: Partial<GanttConfig>) => void
}

export function createGanttConfig(initialConfig: Partial<GanttConfig> = {}): LiveConfig {
  const config = observable(DEFAULT_CONFIG)
  assignPresent(config, initialConfig)
  return { config, updateConfig: partial => assignPresent(config, partial) }
}
