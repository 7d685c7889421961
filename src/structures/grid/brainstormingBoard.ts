/*
 * Defines how a brainstorming board, its columns and its notes look and behave, as layout
 * extensions that answer according to the role of a topic. The structure family is passed down
 * from the board to the columns and on to the notes. Fixed sizes and styles for the three roles go
 * through roleExtensions, while placement and colors are taken from the neighboring brainstorming
 * modules. A mark on the board's drop targets travels with the drop until a column decides whether
 * to accept it.
 */
import { insetsOf } from '../../basics/geometry/insets'
import { type LayoutExtensions, mergeLayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { TopicDrop } from '../../layout/figures/branch'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import type { NodeShapeDescription } from '../../layout/figures/topicNode'
import type { ExtendedStyleKey } from '../../toolkit/vocabulary/extendedStyleKeys'
import { FillPattern, LinePattern } from '../../toolkit/vocabulary/patterns'
import { TopicShapeClass } from '../../toolkit/vocabulary/shapeIds'
import {
  GridStructureClass,
  LogicChartStructureClass,
  StructureFamily,
} from '../../toolkit/vocabulary/structureClasses'
import type { TopicStyleKey } from '../../toolkit/vocabulary/styleKeys'
import { answeringWhere } from '../structureFamily'
import { blendedColumnFill, blendedNoteFill, noteFill, noteTextColor } from './brainstormingColors'
import {
  coordinateBrainstormingLayoutFactors,
  layoutOfColumn,
  layoutOfNote,
  validateBrainstormingLayoutFactors,
} from './brainstormingPlacement'
import { GridCellContentAlign, type GridStyle } from './gridStyle'
import { isBrainstormingColumnOrNote, isBrainstormingGridRoot, isLeafGridChild, isLeafGridTopic } from './gridTopics'

/**
 * Merges the flag into the layout's own type, so that a drop can carry it from the targets of the
 * board to isDropOnBoard.
 */
declare module '../../layout/figures/branch' {
  interface TopicDrop {
    /** Whether the dropped topics become columns of a brainstorming board. */
    readonly makesBoardColumns?: boolean
  }
}

/**
 * A wall of sticky notes, two side by side in each column:
 *
 *     ┌─────────────────┐
 *     │      board      │
 *     ├────────┬────────┤
 *     │ column │ column │
 *     │ ▒▒ ▒▒  │ ▒▒ ▒▒  │
 *     │ ▒▒     │ ▒▒     │
 *     └────────┴────────┘
 */
export function makeBrainstormingGridExtensions(): LayoutExtensions {
  return mergeLayoutExtensions([familyExtensions, boardExtensions, columnExtensions, noteExtensions])
}

const { TopTitle, TopTitleBrainstorming } = GridStructureClass
const { Grid, LeafGrid, LogicChart } = StructureFamily
/**
 * Called while the constants below are being built, so it has to stand above them.
 */
const forColumnOrNote = answeringWhere(isBrainstormingColumnOrNote)

/**
 * For columns and notes the lists of available structures hold just the class in effect, which
 * leaves nothing to switch to.
 */
const familyExtensions: LayoutExtensions = {
  topicExtensions: {
    structureFamily: ({ structureClass }, next) => (structureClass === TopTitleBrainstorming ? Grid : next()),
    extendedAttributes: {
      // Each level follows from the one above: the board is a Grid, its children become a
      // LeafGrid, and their children a LogicChart. The class of the parent is checked too, because
      // other structures of the Grid family must not turn their children into columns.
      parentForcedStructureFamily: ({ extendedAttributes }, next) => {
        const { parentStructureFamily, parentDesiredStructureClass } = extendedAttributes
        if (parentStructureFamily === LeafGrid) return LogicChart
        const isOnBoard = parentStructureFamily === Grid && parentDesiredStructureClass === TopTitleBrainstorming
        return isOnBoard ? LeafGrid : next()
      },
    },
    supplementaries: {
      availableMajorStructureClasses: forColumnOrNote(({ supplementaries }) => [
        supplementaries.effectiveStructureClass,
      ]),
      availableMinorStructureClasses: forColumnOrNote(({ supplementaries }) => [
        supplementaries.effectiveStructureClass,
      ]),
    },
  },
}

/** How the topics of one role look, whatever the user chooses. */
interface RoleLook {
  readonly nodeWidth: number
  readonly nodePadding: number
  /**
   * These values are answered at the stage before the user's own, so they win over them.
   */
  readonly styles: { readonly [Key in TopicStyleKey]?: string }
  /**
   * A function, because the style can depend on the figure, such as its computed color or its
   * index among its siblings.
   */
  readonly gridStyle: (topicFigure: TopicFigure) => GridStyle
  /** The choices that panels don't offer. */
  readonly fixedChoices: readonly ExtendedStyleKey[]
}

/**
 * Builds the extensions that the three roles have in common. The grid style is spread over the
 * result of next(), so its keys replace those from elsewhere and the rest stay as they were.
 */
function roleExtensions(
  hasRole: (topicFigure: TopicFigure) => boolean,
  { nodeWidth, nodePadding, styles, gridStyle, fixedChoices }: RoleLook,
): LayoutExtensions {
  const inRole = answeringWhere(hasRole)
  const paddings = insetsOf(nodePadding)
  // An empty list per key means that there is nothing to choose from: one fixed key gives an
  // object with that key and [].
  const noChoices = Object.fromEntries(fixedChoices.map(key => [key, []]))
  return {
    topicExtensions: {
      viewAttributes: {
        nodeCustomWidth: inRole(() => nodeWidth),
        isNodeWidthCustomizable: inRole(() => false),
        nodeBasePaddings: inRole(() => paddings),
        titleTextLineHeight: inRole(() => 1.4),
      },
      styleCascade: Object.fromEntries(
        Object.entries(styles).map(([key, value]) => [key, { preUserValue: inRole(() => value) }]),
      ),
      extendedStyle: inRole(({ topicFigure }, next) => ({ ...next(), ...gridStyle(topicFigure) })),
      availableExtendedStyle: inRole((_context, next) => ({ ...next(), ...noChoices })),
    },
  }
}

/**
 * Boards and columns show no shape of their own, only a title within their cell. It is spread
 * while the module loads, so it must stay above the extensions that use it.
 */
const WITHOUT_NODE_DRAWING = {
  fillPattern: FillPattern.None,
  borderLinePattern: LinePattern.None,
  borderLineWidth: '0',
}

const forBoard = answeringWhere(isBrainstormingGridRoot)

/**
 * The board marks its own drop targets with makesBoardColumns. Columns accept no others, so this
 * mark is what allows a column to be moved to a board.
 */
const boardExtensions = mergeLayoutExtensions([
  roleExtensions(isBrainstormingGridRoot, {
    nodeWidth: 400,
    nodePadding: 8,
    styles: { ...WITHOUT_NODE_DRAWING, fontSize: '32', fontWeight: '700' },
    gridStyle: () => ({
      'grid-cell-border-line-pattern': LinePattern.Solid,
      'grid-cell-border-line-width': '1',
      'grid-cell-border-line-color': '#E2E2E2',
    }),
    fixedChoices: ['grid-cell-border-line-pattern'],
  }),
  {
    topicExtensions: {
      viewAttributes: { canHaveFloatingTopics: forBoard(() => false) },
      coordinatedLayoutFactors: forBoard(coordinateBrainstormingLayoutFactors),
      validatedLayoutFactors: forBoard(validateBrainstormingLayoutFactors),
      supplementaries: {
        dropTargets: forBoard((_context, next) =>
          next().map(target => ({ ...target, drop: { ...target.drop, makesBoardColumns: true } })),
        ),
      },
    },
  },
])

const forColumn = answeringWhere(isLeafGridTopic)

/**
 * The width holds two notes of 170 with a gap of 24: 170 + 24 + 170 = 364. Changing one of these
 * numbers means changing the others, or the notes no longer line up with the sides of the column.
 */
const columnExtensions = mergeLayoutExtensions([
  roleExtensions(isLeafGridTopic, {
    nodeWidth: 364,
    nodePadding: 8,
    styles: { ...WITHOUT_NODE_DRAWING, fontSize: '20', fontWeight: '600' },
    // The cell is filled with the blended color that blendedColumnFill computes below. As the node
    // itself draws no fill, the color of a column is that of its cell.
    gridStyle: ({ computedStyle }) => ({
      'grid-number-of-columns': '2',
      'grid-cell-border-line-pattern': LinePattern.None,
      'grid-cell-border-line-width': '0',
      'grid-cell-content-align': GridCellContentAlign.Top,
      'grid-cell-fill-pattern': FillPattern.Solid,
      'grid-cell-fill-color': computedStyle.blendedFillColor,
    }),
    fixedChoices: ['grid-cell-border-line-pattern', 'grid-cell-content-align', 'grid-cell-fill-pattern'],
  }),
  {
    topicExtensions: {
      computedStyle: { blendedFillColor: forColumn(blendedColumnFill) },
      coordinatedLayout: forColumn(layoutOfColumn),
      validatedLayout: forColumn(layoutOfColumn),
      supplementaries: {
        effectiveStructureClass: forColumn(() => TopTitle),
        isDropAvailableFor: forColumn(() => isDropOnBoard),
      },
    },
  },
])

// A part of the figure, which must stay the same object: so it can't look for the parent's figure itself.
function isDropOnBoard({ makesBoardColumns = false }: TopicDrop): boolean {
  // A target without the mark counts as not on a board, so drops on other grids or on columns are
  // refused.
  return makesBoardColumns
}

const forNote = answeringWhere(isLeafGridChild)

/**
 * Notes take no new children. Their fill, blended fill and text color are computed rather than
 * chosen, and the same layout function serves both the coordinated and the validated layout.
 */
const noteExtensions = mergeLayoutExtensions([
  roleExtensions(isLeafGridChild, {
    nodeWidth: 170,
    nodePadding: 12,
    styles: {
      fontSize: '14',
      fontWeight: '500',
      shapeClass: TopicShapeClass.Stack,
      borderLineWidth: '1',
      borderLineColor: '#000000',
    },
    // With two notes in a row, even indexes stand on the left and odd ones on the right. Aligning
    // them to the outer sides makes notes 0, 2 and 4 flush with the left side of the column, and 1
    // and 3 with the right.
    gridStyle: ({ modelAttributes }) => ({
      'grid-cell-content-align':
        modelAttributes.topicIndex % 2 === 0 ? GridCellContentAlign.TopLeft : GridCellContentAlign.TopRight,
      'grid-cell-fill-pattern': FillPattern.None,
    }),
    fixedChoices: ['grid-cell-content-align', 'grid-cell-fill-pattern'],
  }),
  {
    topicExtensions: {
      viewAttributes: { canHaveChildrenTopics: forNote(() => false) },
      computedStyle: {
        fillColor: forNote(noteFill),
        blendedFillColor: forNote(blendedNoteFill),
        textColor: forNote(noteTextColor),
      },
      nodeShape: forNote((_context, next) => withFilledDecoration(next())),
      coordinatedLayout: forNote(layoutOfNote),
      validatedLayout: forNote(layoutOfNote),
      supplementaries: { effectiveStructureClass: forNote(() => LogicChartStructureClass.Right) },
    },
  },
])

/** The sheet behind the note is a dark edge, not an outline. */
function withFilledDecoration(shape: NodeShapeDescription): NodeShapeDescription {
  // Works on copies, so the shape handed in stays unchanged. A shape without decorations keeps
  // none.
  return { ...shape, decorativeShapes: shape.decorativeShapes?.map(each => ({ ...each, kind: 'fill' })) }
}
