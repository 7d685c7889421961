/* How a chart is spread over pages. Sizes are in CSS pixels. */
import type { Size } from '../../../basics/geometry/size'

/**
 * "fullPage": one page as large as the chart. "fit": one sheet of the paper. "custom": so many sheets across or down.
 * "actual": as many sheets as the chart needs at its own size, which it is then enlarged to fill.
 */
export type ScaleMode = 'fullPage' | 'fit' | 'custom' | 'actual'

export interface PageSplit {
  readonly rows: number
  readonly columns: number
  /** From the chart to the page. */
  readonly scale: number
}

export function calculateSplit(
  content: Size,
  page: Size,
  mode?: ScaleMode,
  customColumns?: number,
  customRows?: number,
): PageSplit {
  if (mode === 'fit') return calculateFitToPageSplit(content, page)
  if (mode === 'custom') return calculateCustomSplit(content, page, customColumns, customRows)
  return calculateActualSizeSplit(content, page)
}

export const calculateFitToPageSplit = (content: Size, page: Size): PageSplit => filling(content, page, 1, 1)

export const calculateActualSizeSplit = (content: Size, page: Size): PageSplit =>
  filling(content, page, content.width / page.width, content.height / page.height)

/** The columns win over the rows; the other count follows. */
export function calculateCustomSplit(content: Size, page: Size, columns?: number, rows?: number): PageSplit {
  const rowsPerColumn = (content.height * page.width) / (content.width * page.height)
  if (isCount(columns)) return filling(content, page, columns, wholePages(columns) * rowsPerColumn)
  if (isCount(rows)) return filling(content, page, wholePages(rows) / rowsPerColumn, rows)
  return calculateActualSizeSplit(content, page)
}

/** As large as those pages allow. */
function filling(content: Size, page: Size, across: number, down: number): PageSplit {
  const [columns, rows] = [wholePages(across), wholePages(down)]
  return {
    rows,
    columns,
    scale: Math.min((columns * page.width) / content.width, (rows * page.height) / content.height),
  }
}

const isCount = (count: number | undefined): count is number =>
  count !== undefined && Number.isFinite(count) && count > 0

/** What is left over from a division costs no page. */
const wholePages = (count: number) => Math.max(1, Math.ceil(count - 1e-9))
