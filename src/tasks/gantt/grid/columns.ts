import { MS_PER_DAY } from '../../../document/schedule/localClock'
import { MOST_DAYS } from '../../graph/scheduling/timeEdits'
import { formatDate } from '../time/dateTexts'

export interface GanttColumn {
  readonly id: 'name' | 'start' | 'duration'
  /** The title, in English. */
  readonly text: string
  /** In pixels; the name takes what a wider grid has left over. */
  readonly width: number
  readonly align?: 'left' | 'right'
}

export const nameColumn: GanttColumn = { id: 'name', text: 'Task Name', width: 200, align: 'left' }
export const startColumn = { id: 'start', text: 'Start Date', width: 140 } as const satisfies GanttColumn
export const durationColumn = { id: 'duration', text: 'Duration', width: 140 } as const satisfies GanttColumn

export const columns: readonly GanttColumn[] = [nameColumn, startColumn, durationColumn]

export const COLUMNS_WIDTH = columns.reduce((sum, { width }) => sum + width, 0)

export const formatColumnStartDate = (start: number | undefined, locale: string): string =>
  start === undefined ? '' : formatDate(start, 'medium', locale)

export const formatColumnDuration = (duration: number): string => String(Math.ceil(duration / MS_PER_DAY))

/** A typed number of days, rounded up, in milliseconds; null for a text that is no duration. */
export function parseDuration(text: string): number | null {
  const days = Math.ceil(Number(text))
  return days > 0 && days <= MOST_DAYS ? days * MS_PER_DAY : null
}

/** What a cell asks for: a typed duration, or the picker for a start. */
export type CellEdit =
  | { readonly columnId: 'duration'; readonly rowId: string; readonly newValue: number }
  | {
      readonly columnId: 'start'
      readonly rowId: string
      readonly currValue: number | undefined
      readonly anchor: HTMLElement
    }
