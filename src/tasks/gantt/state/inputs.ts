import type { TaskOperation } from '../../graph/operations/taskOperation'
import { TaskGraph } from '../../graph/taskGraph'
import { defaultL10n, type L10n } from '../time/l10n'
import { DEFAULT_LOCALE } from '../time/locales'
import type { GanttConfig } from './config'

/** What a page gives to its chart. Each has a default, and all but `initialConfig` may change later. */
export interface GanttInputs extends GanttEvents {
  readonly taskGraph: TaskGraph
  /** The table of names, starts and durations beside the bars. */
  readonly showGrid: boolean
  /** Cells are hours, and a start is picked with its time of day. */
  readonly supportHour: boolean
  readonly readonly: boolean
  /** False shows no tasks, and says that the chart is not available in this window. */
  readonly available: boolean
  readonly dark: boolean
  /** A language tag, for dates. */
  readonly locale: string
  /** The date picker's first weekday: Monday 1 to Sunday 7. */
  readonly weekStart: number
  readonly l10n: L10n
  readonly scrollbarsAutoHide: 'never' | 'scroll' | 'leave' | 'move'
  /** Draws all rows and the whole axis, as large as they are. */
  readonly isExportMode: boolean
  /** Whether the lines behind the bars are repeated pictures or vectors. */
  readonly gridRenderMode: 'canvas' | 'svg'
  /** For the page's own styles: it becomes the attribute "data-platform". */
  readonly platform: string
  readonly initialConfig: Partial<GanttConfig>
}

export interface GanttEvents {
  /** Every operation that the graph delivers, whoever made the edit. */
  readonly onTaskChange: (operation: TaskOperation) => void
  /** A double click on a bar or a name. */
  readonly onTaskEdit: (taskId: string) => void
  readonly onSelectedTaskChange: (taskIds: readonly string[]) => void
  /** The page is to show this menu. */
  readonly onTaskContextmenu: (menu: GanttMenu) => void
  /** First while the chart is created, and then whenever the answers may have changed. */
  readonly onContextsChange: (contexts: GanttContexts) => void
  /** From 1 to 100; first while the chart is created. */
  readonly onZoomChange: (level: number) => void
}

/** Its place is in client pixels. */
export interface GanttMenu {
  readonly items: readonly { readonly label: string; readonly click: () => void }[]
  readonly x: number
  readonly y: number
}

/** Which operations apply now. */
export interface GanttContexts {
  readonly canSelectAll: boolean
  readonly canNavigateCellSelection: boolean
  readonly canEditCell: boolean
  readonly canLinkTasks: boolean
  readonly canExportChart: boolean
}

const ignore = () => {}

/** An input that is given as `undefined` has its default too. */
export function withDefaults(given: Partial<GanttInputs>): GanttInputs {
  const defaults: GanttInputs = {
    taskGraph: new TaskGraph(),
    showGrid: true,
    supportHour: false,
    readonly: false,
    available: true,
    dark: false,
    locale: DEFAULT_LOCALE,
    weekStart: 7,
    l10n: defaultL10n,
    scrollbarsAutoHide: 'leave',
    isExportMode: false,
    gridRenderMode: 'canvas',
    platform: 'web',
    initialConfig: {},
    onTaskChange: ignore,
    onTaskEdit: ignore,
    onSelectedTaskChange: ignore,
    onTaskContextmenu: ignore,
    onContextsChange: ignore,
    onZoomChange: ignore,
  }
  return { ...defaults, ...Object.fromEntries(Object.entries(given).filter(([, value]) => value !== undefined)) }
}
