/*
 * Describes the skeletons whose topics sit in cells: tree tables, matrices and grids. Each
 * exported function returns plain descriptions put together with the helpers of skeletonForm, and
 * makeSkeletonTheme later turns one into a theme. Matrices and grids add cell styles through two
 * small helpers, which put each trait on the topic class that carries it. The order within a list
 * is the order in which the skeletons are offered, and the ids have to stay as they are because
 * themes are looked up by them.
 */
import { FillPattern, LinePattern } from '../../toolkit/vocabulary/patterns'
import { BranchConnectionClass as Line, TopicShapeClass as Shape } from '../../toolkit/vocabulary/shapeIds'
import {
  GridStructureClass,
  MatrixStructureClass,
  TreeChartStructureClass,
  TreeTableStructureClass,
} from '../../toolkit/vocabulary/structureClasses'
import type { ThemeExtendedStyles } from '../themeRecords'
import {
  bare,
  bold,
  centered,
  filled,
  handDrawn,
  heavy,
  medium,
  outlined,
  regular,
  type SkeletonForm,
  semibold,
  sharp,
  soft,
  uppercase,
} from './skeletonForm'

/**
 * A test pins the order and expects the hand-drawn form last. In the first form borderLineWidth
 * follows the spread, so '1pt' wins over any width that filled may give.
 */
export const treeTableSkeletons = (): readonly SkeletonForm[] => [
  {
    id: 'cbba3b400fba766fda29a989b6',
    structure: TreeTableStructureClass.TopTitle,
    manner: soft,
    font: 'Lumenhand',
    branches: { line: Line.RoundedElbow, widths: [1, 1] },
    central: { ...filled(Shape.Rect, bold(24)), borderLineWidth: '1pt' },
    main: filled(Shape.Rect, semibold(16)),
    sub: bare(regular(14)),
  },
  // A printed timetable.
  {
    id: '6c59046c172871b866ad4892e2',
    structure: TreeTableStructureClass.LeftTitle,
    manner: sharp,
    font: 'Lumenhand Condense',
    branches: { line: Line.Elbow, widths: [2, 2] },
    central: outlined(Shape.Rect, uppercase(heavy(28)), 3),
    main: bare(uppercase(bold(17))),
    sub: bare(regular(14)),
  },
  {
    id: '9602a1c5-c387-43f2-b2d5-49b08f774207',
    structure: TreeTableStructureClass.TopTitle,
    manner: handDrawn,
    font: 'Lumenhand Hand',
    branches: { line: Line.RoundedElbow, widths: [2, 2] },
    central: outlined(Shape.Rect, bold(28), 2),
    main: filled(Shape.Rect, bold(19)),
    sub: bare(regular(16)),
  },
]

/**
 * The choice holds for the whole matrix and so sits on the central topic. A sheet keeps former
 * values that its new skeleton doesn't replace, so each matrix names its choice, 'unmerged'
 * included.
 */
const cellsOfMatrix = (merging: 'merged' | 'unmerged'): ThemeExtendedStyles => ({
  centralTopic: { 'matrix-cell-merging': merging },
})

export const matrixSkeletons = (): readonly SkeletonForm[] => [
  {
    id: '69a9222aa3cb5e4fb218190de7',
    structure: MatrixStructureClass.RowBased,
    manner: soft,
    font: 'Lumenhand',
    branches: { line: Line.RoundedElbow, widths: [1, 1] },
    central: { ...filled(Shape.Rect, bold(24)), borderLineWidth: '1pt' },
    main: filled(Shape.Rect, semibold(16)),
    sub: bare(regular(14)),
    cells: cellsOfMatrix('merged'),
  },
  // Columns of a board, with a card for each entry.
  {
    id: 'e3eabc5d4cbbbc26c2a8f811e1',
    structure: MatrixStructureClass.ColumnBased,
    manner: soft,
    font: 'Lumenhand Rounded',
    branches: { line: Line.RoundedElbow, widths: [2, 2] },
    central: centered(bare(heavy(28))),
    main: filled(Shape.Rect, bold(17)),
    sub: filled(Shape.RoundedRect, medium(14)),
    cells: cellsOfMatrix('unmerged'),
  },
  // A ledger.
  {
    id: '83fa362c-1a8d-479b-8485-25df133d6317',
    structure: MatrixStructureClass.RowBased,
    manner: sharp,
    font: 'Lumenhand Mono, monospace',
    branches: { line: Line.Elbow, widths: [1, 1], pattern: LinePattern.Dash },
    central: outlined(Shape.Rect, uppercase(bold(20)), 1),
    main: bare(semibold(14)),
    sub: bare(regular(13)),
    cells: cellsOfMatrix('merged'),
  },
]

/**
 * What differs from grid to grid; the optional fields get their defaults in cellsOfGrid.
 */
interface GridCells {
  readonly columns: number
  /**
   * Zero means no lines, as in the tinted grid, which sets its cells apart by a solid fill
   * instead. The number is written without a unit: 3 becomes '3'.
   */
  readonly border: number
  readonly line?: LinePattern
  readonly fill?: FillPattern
  readonly align?: 'top-left' | 'top'
}

/**
 * Columns and lines go to the central topic, alignment and fill to the main topics. Defaults are
 * written out as well, so that they replace what a former skeleton left in the sheet. With columns
 * 2, border 1 and align 'top' the central topic gets '2', the solid pattern and '1', and the main
 * topics get 'top' and no fill.
 */
const cellsOfGrid = ({
  columns,
  border,
  line = LinePattern.Solid,
  fill = FillPattern.None,
  align = 'top-left',
}: GridCells): ThemeExtendedStyles => ({
  centralTopic: {
    'grid-number-of-columns': String(columns),
    'grid-cell-border-line-pattern': line,
    'grid-cell-border-line-width': String(border),
  },
  mainTopic: { 'grid-cell-content-align': align, 'grid-cell-fill-pattern': fill },
})

/**
 * Renamed so that the forms below can use the shorthand; the sticky notes alone take the
 * brainstorming structure.
 */
const { TopTitle: structure, TopTitleBrainstorming } = GridStructureClass
/**
 * Only the first form and the newspaper set this; the other grids leave it out.
 */
const { BranchAlignedLeft: mainStructure } = TreeChartStructureClass

/**
 * The test expects the hand-drawn form in fifth place. Five of the six share one structure and
 * five have two columns, so shapes, fonts and cell lines have to tell them apart.
 */
export const gridSkeletons = (): readonly SkeletonForm[] => [
  {
    id: '0a66851a-ad88-4320-84e7-5f79493b4c05',
    structure,
    mainStructure,
    manner: soft,
    font: 'Lumenhand',
    branches: { line: Line.RoundedElbow, widths: [1, 1] },
    central: filled(Shape.RoundedRect, bold(26)),
    main: filled(Shape.RoundedRect, semibold(17)),
    sub: filled(Shape.RoundedRect, regular(14)),
    cells: cellsOfGrid({ columns: 2, border: 1, align: 'top' }),
  },
  // Tinted fields without lines.
  {
    id: '00979099-53c6-4960-bc3e-3b72b35cd67b',
    structure,
    manner: soft,
    font: 'Lumenhand Rounded',
    branches: { line: Line.Curve, widths: [2, 2] },
    central: centered(bare(heavy(32))),
    main: filled(Shape.EllipseRect, bold(18)),
    sub: bare(medium(14)),
    cells: cellsOfGrid({ columns: 2, border: 0, fill: FillPattern.Solid }),
  },
  // The front page of a newspaper.
  {
    id: '431e8be3-68f1-4e2b-84a7-ec427cef39d0',
    structure,
    mainStructure,
    manner: sharp,
    font: 'Lumenhand Serif Title, serif',
    branches: { line: Line.Elbow, widths: [1, 1] },
    central: outlined(Shape.DoubleUnderline, heavy(40), 2),
    main: bare(bold(21)),
    sub: bare(regular(15)),
    cells: cellsOfGrid({ columns: 4, border: 1 }),
  },
  // A plan of lots.
  {
    id: '47fcb14b-5440-41bd-b56e-09115ae721ea',
    structure,
    manner: sharp,
    font: 'Lumenhand Condense',
    branches: { line: Line.Elbow, widths: [2, 1] },
    central: filled(Shape.Rect, uppercase(heavy(30))),
    main: outlined(Shape.Rect, uppercase(bold(18)), 3),
    sub: bare(regular(14)),
    cells: cellsOfGrid({ columns: 2, border: 3, line: LinePattern.Dash }),
  },
  {
    id: 'be8b2950-bc10-40a2-a8cc-dcfe65299540',
    structure,
    manner: handDrawn,
    font: 'Lumenhand Hand',
    branches: { line: Line.Curve, widths: [2, 2] },
    central: filled(Shape.RoundedRect, bold(30)),
    main: outlined(Shape.Underline, bold(20), 2),
    sub: bare(regular(16)),
    cells: cellsOfGrid({ columns: 2, border: 2, line: LinePattern.HandDrawnSolid }),
  },
  // A wall of sticky notes.
  {
    id: '76817cdf-9d77-43e3-bc21-61b436fde7d3',
    structure: TopTitleBrainstorming,
    manner: soft,
    font: 'Lumenhand Hand',
    branches: { line: Line.RoundedElbow, widths: [1, 1] },
    central: centered(bare(bold(32))),
    main: bare(semibold(20)),
    sub: filled(Shape.Stack, medium(14)),
    cells: cellsOfGrid({ columns: 2, border: 1 }),
  },
]
