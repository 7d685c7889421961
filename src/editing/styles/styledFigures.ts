/*
 * Finds the figure of a styled element of any kind, through the map of the sheet figure that
 * belongs to the kind. For commands that work on a single element it goes from the selection to
 * kind, id and figure, and gives null as soon as one of these steps fails.
 */
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import type { StyleKey, StyleLevels } from '../../layout/style/styleCascade'
import type { EditContext } from '../context/editContext'
import { type StyledKind, type StyledSelection, styledSelectionOf } from './styledElements'

/** What the figures of all elements tell about their style. */
export interface StyledFigure {
  readonly modelAttributes: { readonly classes: readonly string[]; readonly primaryClass: string }
  readonly styleCascade: { readonly [Key in StyleKey]?: StyleLevels }
  readonly computedStyle: { readonly [Key in StyleKey]?: string | null }
}

/**
 * Summaries go by topic id here as well, so an id that finds a record in the sheet fits its figure
 * without translation.
 */
const figureMaps = {
  topic: 'topicFigureByTopicId',
  relationship: 'relationshipFigureByRelationshipId',
  boundary: 'boundaryFigureByBoundaryId',
  summary: 'summaryFigureBySummaryTopicId',
  zone: 'zoneFigureByZoneId',
} as const

export function styledFigureOf(sheetFigure: SheetFigure, kind: StyledKind, id: string): StyledFigure | null {
  return sheetFigure[figureMaps[kind]].get(id) ?? null
}

/** The one thing that is selected; null for several, and for one without a style or a figure. */
export function singleStyledOf(
  { selection }: EditContext,
  sheetFigure: SheetFigure,
): { readonly kind: StyledSelection['kind']; readonly id: string; readonly figure: StyledFigure } | null {
  const styled = styledSelectionOf(selection)
  // Without a styled selection the length is undefined, which isn't 1 either.
  if (styled?.ids.length !== 1) return null
  const id = styled.ids[0]!
  const figure = styledFigureOf(sheetFigure, styled.kind, id)
  return figure && { kind: styled.kind, id, figure }
}
