import type { TopicClass, TopicQuickStyleClass } from '../../../toolkit/vocabulary/topicClass'

interface TopicColors {
  readonly lineColor?: string | null
  readonly fillColor?: string | null
  readonly textColor?: string | null
}

/** Colors that the host names for a sheet, as hexadecimal texts. What it leaves out keeps its own color. */
export type SheetColorMap = { readonly [Class in TopicClass | TopicQuickStyleClass]?: TopicColors } & {
  readonly map?: { readonly fillColor?: string | null; readonly multiLineColors?: string | null }
  readonly relationship?: Omit<TopicColors, 'fillColor'>
  readonly boundary?: TopicColors
  readonly summary?: Pick<TopicColors, 'lineColor'>
}
