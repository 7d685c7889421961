/*
 * Lays out a matrix topic as one table whose title cell belongs to the topic's own node and whose
 * primary heads are its visible children. The layout factors carry the metadata, paddings and line
 * width from pass to pass, and the branch carries the table. The two depend on each other: the
 * table's title cell sets the least width and later the least height of the node, while the node's
 * view sizes and centres the table.
 */
import { requireValue } from '../../basics/existence'
import type { Point } from '../../basics/geometry/point'
import { centerOf, type Rect, zeroRect } from '../../basics/geometry/rect'
import { sizeOf } from '../../basics/geometry/size'
import type { Branch, GrowthConstraints, LayoutFactors } from '../../layout/figures/branch'
import type {
  BranchContext,
  LayoutFactorsContext,
  RevisedBranchContext,
  RevisedLayoutFactorsContext,
  TopicContext,
  TopicLayout,
} from '../../layout/figures/topicContext'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { MatrixStructureClass } from '../../toolkit/vocabulary/structureClasses'
import { calloutOffsetForTopic } from '../placement/calloutPlacement'
import { titleNodeOfTable } from '../tables/cellNode'
import { buildMatrixMetadata, identifierOfMatrixPrimaryHead, type MatrixMetadata } from './matrixMetadata'
import { layoutMatrixTable, type MatrixTable, measureMatrixHeadTexts } from './matrixTable'
import { type MatrixPaddings, matrixPaddingsFor } from './matrixTopics'

// A matrix converges over the three passes like every table: the first gives the widths of the columns, the second the
// heights of the rows, and in the third every node fills its cell.

declare module '../../layout/figures/branch' {
  // Merged into a shared interface, so the fields are optional; code that needs one unwraps it
  // with requireValue or falls back to a default.
  interface LayoutFactors {
    /** Of a matrix: whether its children are columns. */
    readonly isColumnBased?: boolean
    readonly matrixMetadata?: MatrixMetadata
    /** These two are known to the heads as well. */
    readonly matrixPaddings?: MatrixPaddings
    readonly matrixLineWidth?: number
  }
  interface Branch {
    readonly matrixTable?: MatrixTable
  }
}

/**
 * Anything but an explicit wish for columns gives rows, a missing class too.
 */
function matrixClassOf({ extendedAttributes }: Pick<TopicFigure, 'extendedAttributes'>): MatrixStructureClass {
  return extendedAttributes.desiredStructureClass === MatrixStructureClass.ColumnBased
    ? MatrixStructureClass.ColumnBased
    : MatrixStructureClass.RowBased
}

const DIRECTIONS_OF_ROWS: GrowthConstraints = { allowedGrowthDirections: ['right'] }
const DIRECTIONS_OF_COLUMNS: GrowthConstraints = { allowedGrowthDirections: ['down'] }

export function computeMatrixLayoutFactors(context: LayoutFactorsContext): LayoutFactors {
  const { topicFigure } = context
  const { visibleChildrenTopics, nodeBorderLineWidth } = topicFigure.viewAttributes
  const effectiveStructureClass = matrixClassOf(topicFigure)
  const isColumnBased = effectiveStructureClass === MatrixStructureClass.ColumnBased
  const forEachHead = <Value>(value: Value) => new Map(visibleChildrenTopics.map(id => [id, value]))
  // The given constraints come first, so the entries below win over them. Heads follow each other
  // across the direction of their contents: in a row-based matrix the contents run to the right
  // and the heads go down.
  return {
    ...context.constraints(),
    primaryGrowthDirection: 'down',
    passiveGrowthDirectionForChildTopicById: forEachHead(isColumnBased ? 'down' : 'right'),
    rangeGrowthDirectionForChildTopicById: forEachHead(isColumnBased ? 'right' : 'down'),
    constraintsForChildTopicById: forEachHead(isColumnBased ? DIRECTIONS_OF_COLUMNS : DIRECTIONS_OF_ROWS),
    effectiveStructureClass,
    isColumnBased,
    matrixMetadata: metadataOf(context),
    matrixPaddings: matrixPaddingsFor(topicFigure.modelAttributes.primaryClass),
    matrixLineWidth: nodeBorderLineWidth,
  }
}

function metadataOf({ topicId, topicFigure, sheetFigure, input }: TopicContext): MatrixMetadata {
  const figureOf = (id: string) => requireValue(sheetFigure.topicFigureByTopicId.get(id))
  // Without stored matrix data, the columns come from the labels of the visible content topics
  // alone.
  const { matrixData } = topicFigure.modelAttributes
  return buildMatrixMetadata({
    matrixTopicId: topicId,
    heads: topicFigure.viewAttributes.visibleChildrenTopics.map(headTopicId => ({
      topicId: headTopicId,
      contentTopics: figureOf(headTopicId).viewAttributes.visibleChildrenTopics.map(id => ({
        topicId: id,
        labels: figureOf(id).modelAttributes.labels,
      })),
    })),
    storedColumns: matrixData?.secondaryColumns ?? [],
    leadingLabels: matrixData?.leadingColumn.labels ?? [],
    language: input.language,
  })
}

/**
 * The current constraints are spread last, so they replace those that the first pass wrote into
 * the factors.
 */
export function coordinateMatrixLayoutFactors(context: RevisedLayoutFactorsContext): LayoutFactors {
  // In a map the topic may have come to the other side.
  const factors = { ...context.computedLayoutFactors(), ...context.constraints() }
  return { ...factors, nodeMinWidth: titleCellOf(context).width }
}

/**
 * Starts from the coordinated factors, so the least width stays in force while the height is
 * added.
 */
export function validateMatrixLayoutFactors(context: RevisedLayoutFactorsContext): LayoutFactors {
  return { ...coordinateMatrixLayoutFactors(context), nodeMinHeight: titleCellOf(context).height }
}

/**
 * Reads the table of the branch computed so far, so a branch step must have run before.
 */
function titleCellOf({ computedLayoutFactors, computedBranch }: RevisedLayoutFactorsContext): Rect {
  const { titleCellId } = requireValue(computedLayoutFactors().matrixMetadata)
  return requireValue(requireValue(computedBranch().matrixTable).boundsOfHeadById.get(titleCellId))
}

export function estimateMatrixBranch(context: BranchContext): Branch {
  return {
    majorSpacing: 0,
    minorSpacing: 0,
    arrowSpacing: 0,
    foldButtonMetrics: null,
    bounds: zeroRect,
    ...branchWithTable(context, tableOf(context)),
  }
}

export function coordinateMatrixBranch(context: RevisedBranchContext): Branch {
  return { ...context.computedBranch(), ...branchWithTable(context, tableOf(context)) }
}

/**
 * The table is kept as it is, but the offsets are taken again, because they depend on the heads'
 * nodes, whose views may differ from those of the pass before.
 */
export function validateMatrixBranch(context: RevisedBranchContext): Branch {
  const branch = context.computedBranch()
  return { ...branch, ...branchWithTable(context, requireValue(branch.matrixTable)) }
}

export function validateMatrixLayout({ topicFigure }: TopicContext, layout: TopicLayout): TopicLayout {
  const { tableBounds } = requireValue(layout.branch.matrixTable)
  const lineWidth = requireValue(topicFigure.layoutFactors.matrixLineWidth)
  return { ...layout, node: titleNodeOfTable(layout.node, tableBounds, lineWidth) }
}

/**
 * The heads must be laid out first, since the sizes of their nodes and content cells decide the
 * rows and columns. The topic's node serves twice: its size is the content of the title's cell,
 * and its centre is where that cell is placed.
 */
function tableOf(context: BranchContext): MatrixTable {
  const { topicFigure, sheetFigure, node } = context
  const { matrixMetadata, isColumnBased = false, matrixLineWidth, matrixPaddings } = topicFigure.layoutFactors
  const metadata = requireValue(matrixMetadata)
  const headFigureOf = (id: string) => requireValue(sheetFigure.topicFigureByTopicId.get(id))
  return layoutMatrixTable(
    metadata,
    measureMatrixHeadTexts(context, metadata),
    {
      titleSize: sizeOf(node.nodeView),
      sizeOfHeadTopic: id => sizeOf(headFigureOf(id).node.nodeView),
      // Keyed by secondary head, so that rows can share a column: contents 60 and 90 wide under
      // one secondary head of a row-based matrix make that column's content at least 90 wide.
      contentSizesOfHeadTopic: id => requireValue(headFigureOf(id).branch.contentCellSizeForSecondaryHeadById),
    },
    {
      isColumnBased,
      lineWidth: requireValue(matrixLineWidth),
      headPaddings: requireValue(matrixPaddings).headPaddings,
      titleRect: node.nodeView,
    },
  )
}

/** The nodes of the heads stand in the middle of their cells. */
function branchWithTable(
  context: BranchContext,
  matrixTable: MatrixTable,
): Pick<Branch, 'matrixTable' | 'offsetForChildTopicById' | 'calloutOffset' | 'extendedBounds'> {
  const { topicFigure, sheetFigure } = context
  const offsets = new Map(
    topicFigure.viewAttributes.visibleChildrenTopics.map((id): [string, Point] => {
      // The table knows its cells by their own ids, not by topic ids, so the id is converted
      // first.
      const cell = centerOf(requireValue(matrixTable.boundsOfHeadById.get(identifierOfMatrixPrimaryHead(id))))
      const node = centerOf(requireValue(sheetFigure.topicFigureByTopicId.get(id)).node.nodeView)
      // Brings centre onto centre: a cell centred at (120, 40) and a node centred at (10, 0) give
      // the offset (110, 40).
      return [id, { x: cell.x - node.x, y: cell.y - node.y }]
    }),
  )
  return {
    matrixTable,
    offsetForChildTopicById: offsets,
    calloutOffset: calloutOffsetForTopic(context, offsets, { secondaryGrowthDirection: 'right' }),
    extendedBounds: matrixTable.tableBounds,
  }
}
