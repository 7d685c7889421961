/*
 * Answers requests for the extended style of grids and their cells: first with stored settings
 * completed by defaults, then with the choices for panels. Both entry points work as links of a
 * chain, where next() yields the style gathered so far and the keys from here are spread over it.
 * A topic can be a grid and a cell at once, as a grid nested in another grid is, and then gets
 * both sets of keys. Readers of the finished style fetch single texts from it through
 * gridStyleValueOf.
 */
import { clamp } from '../../basics/numbers'
import type { JsonValue } from '../../document/repository/elements'
import type { TopicContext } from '../../layout/figures/topicContext'
import type { TopicExtendedStyle, TopicFigure } from '../../layout/figures/topicFigure'
import { LARGEST_DRAWN_SIZE } from '../../layout/style/elementStyle'
import { colorOf, hexColorOf, hexColorValueOf, numberOf } from '../../layout/style/styleValues'
import type { ExtendedStyleKey } from '../../toolkit/vocabulary/extendedStyleKeys'
import { FillPattern, LinePattern } from '../../toolkit/vocabulary/patterns'
import { StructureFamily } from '../../toolkit/vocabulary/structureClasses'
import { isBoxedMatrixTopic } from '../matrix/matrixTopics'
import { isForeignCellTopic } from '../treeTable/treeTableTopics'
import { isGridStructureTopic, isInGridStructure } from './gridTopics'

// The look of a grid is kept as texts: what concerns all its cells with the grid's topic, the rest with each child.

/** Where a branch stands in its cell, in the order in which panels offer it. */
export const GridCellContentAlign = {
  Top: 'top',
  Left: 'left',
  Right: 'right',
  Center: 'center',
  Bottom: 'bottom',
  TopLeft: 'top-left',
  TopRight: 'top-right',
  BottomLeft: 'bottom-left',
  BottomRight: 'bottom-right',
} as const
export type GridCellContentAlign = (typeof GridCellContentAlign)[keyof typeof GridCellContentAlign]

const DEFAULT_NUMBER_OF_COLUMNS = 2
const MAXIMUM_NUMBER_OF_COLUMNS = 999
const DEFAULT_BORDER_LINE_WIDTH = 2
const ALPHA_OF_DEFAULT_FILL = 0.2

/** Settings of grids and their cells, without any other extended style. */
export type GridStyle = { readonly [Key in ExtendedStyleKey]?: string }

/** Puts a readable value in the place of everything that a grid or a cell lacks. */
export function completeGridStyle(context: TopicContext, next: () => TopicExtendedStyle): TopicExtendedStyle {
  const { topicFigure } = context
  const isGrid = isGridStructureTopic(topicFigure)
  const isCell = isInGridStructure(topicFigure)
  if (!isGrid && !isCell) return next()
  // Stored values are spread first, so that completed ones replace them and the keys of other
  // features pass through unchanged.
  const stored = next()
  return {
    ...stored,
    ...(isGrid && completedStyleOfGrid(stored, context)),
    ...(isCell && completedStyleOfCell(stored, topicFigure)),
  }
}

/**
 * Settings out of range are repaired as well as missing ones: 0 columns become 1 and 5000 become
 * 999, while a line width of -3 becomes 0 and one above LARGEST_DRAWN_SIZE falls back to 2.
 */
function completedStyleOfGrid(stored: TopicExtendedStyle, context: TopicContext): GridStyle {
  const columns = numberIn(stored, 'grid-number-of-columns') ?? DEFAULT_NUMBER_OF_COLUMNS
  const lineWidth = numberIn(stored, 'grid-cell-border-line-width') ?? DEFAULT_BORDER_LINE_WIDTH
  const color = textIn(stored, 'grid-cell-border-line-color')
  // Without a readable color of their own, the lines take the fill color of the topic. Where there
  // is no fill, or where it lies behind the cells and would swallow lines of the same color, they
  // take the text color.
  const { fillPattern, fillColor, textColor } = context.topicFigure.computedStyle
  // In the cell of another table the fill lies behind the whole grid.
  const isOnItsFill = isForeignCellTopic(context.topicFigure) || isBoxedMatrixTopic(context)
  return {
    'grid-number-of-columns': String(clamp(columns, 1, MAXIMUM_NUMBER_OF_COLUMNS)),
    'grid-cell-border-line-pattern': textIn(stored, 'grid-cell-border-line-pattern') ?? LinePattern.Solid,
    'grid-cell-border-line-width': String(
      lineWidth <= LARGEST_DRAWN_SIZE ? Math.max(lineWidth, 0) : DEFAULT_BORDER_LINE_WIDTH,
    ),
    'grid-cell-border-line-color':
      color !== null && colorOf(color)
        ? color
        : fillPattern === FillPattern.None || isOnItsFill
          ? textColor
          : fillColor,
  }
}

/**
 * The settings of a cell are read from the child that stands in it, not from the grid. Its fill
 * color is completed even while the pattern is none, so a color is there as soon as a pattern is
 * chosen.
 */
function completedStyleOfCell(
  stored: TopicExtendedStyle,
  { extendedAttributes, computedStyle }: TopicFigure,
): GridStyle {
  const isJustifiedTree = extendedAttributes.structureFamily === StructureFamily.JustifiedTreeChartOfGrid
  const { Center, TopLeft } = GridCellContentAlign
  return {
    'grid-cell-content-align': textIn(stored, 'grid-cell-content-align') ?? (isJustifiedTree ? Center : TopLeft),
    'grid-cell-fill-pattern': textIn(stored, 'grid-cell-fill-pattern') ?? FillPattern.None,
    'grid-cell-fill-color': hexColorValueOf(textIn(stored, 'grid-cell-fill-color')) ?? tintOf(computedStyle.fillColor),
  }
}

/**
 * The fixed alpha replaces the one the color had, so an opaque and a half transparent fill give
 * the same tint. A text that can't be read as a color is handed back unchanged.
 */
function tintOf(fillColor: string): string {
  const color = colorOf(fillColor)
  return color ? hexColorOf({ ...color, a: ALPHA_OF_DEFAULT_FILL }) : fillColor
}

/** What panels offer for grids and their cells. */
export function gridStyleChoices(
  { topicFigure, extensions }: TopicContext,
  next: () => TopicExtendedStyle,
): TopicExtendedStyle {
  const isGrid = isGridStructureTopic(topicFigure)
  const isCell = isInGridStructure(topicFigure)
  if (!isGrid && !isCell) return next()
  // Without registered patterns the list is empty rather than undefined.
  const choicesForGrid = { 'grid-cell-border-line-pattern': extensions.registeredLinePatterns ?? [] }
  const choicesForCell = {
    'grid-cell-content-align': Object.values(GridCellContentAlign),
    'grid-cell-fill-pattern': extensions.registeredFillPatterns ?? [],
  }
  return { ...next(), ...(isGrid && choicesForGrid), ...(isCell && choicesForCell) }
}

/** One of the settings that grids and cells always have. */
export function gridStyleValueOf({ extendedStyle }: Pick<TopicFigure, 'extendedStyle'>, key: ExtendedStyleKey): string {
  // The empty text stands in only where the style has no text under the key, which
  // completeGridStyle prevents for the keys it fills.
  return textIn(extendedStyle, key) ?? ''
}

/**
 * Values of any other type, numbers included, count as missing, so that the defaults apply to
 * them.
 */
function textIn(style: TopicExtendedStyle, key: ExtendedStyleKey): string | null {
  const value = style[key]
  return typeof value === 'string' ? value : null
}

/**
 * Takes numbers as well as texts, since either may be stored; other JSON values count as missing.
 */
function numberIn(style: TopicExtendedStyle, key: ExtendedStyleKey): number | null {
  const value: JsonValue | undefined = style[key]
  return typeof value === 'string' || typeof value === 'number' ? numberOf(value) : null
}
