/*
 * Lays out a primary head together with its content cells and the topics stacked in them. The
 * first stage measures what each cell needs and lines the cells up behind the node. Later stages
 * read the table that the parent matrix built in the pass before, which gives the head its minimum
 * size and, in an unmerged matrix, the paddings that let boxes fill their cell. The last stage
 * drops the provisional row and places the topics by the table's cells, from which the box of a
 * single topic is derived too.
 */
import { requireValue } from '../../basics/existence'
import type { Insets } from '../../basics/geometry/insets'
import { type Point, translate } from '../../basics/geometry/point'
import {
  bottomOf,
  centerOf,
  type Rect,
  rectCenteredAt,
  rightOf,
  unionOfRects,
  zeroRect,
} from '../../basics/geometry/rect'
import { expandSize, type Size, sizeOf } from '../../basics/geometry/size'
import type { Branch, GrowthConstraints, LayoutFactors } from '../../layout/figures/branch'
import type {
  BranchContext,
  LayoutFactorsContext,
  RevisedBranchContext,
  RevisedLayoutFactorsContext,
  TopicContext,
} from '../../layout/figures/topicContext'
import { allowAllGrowthDirections, DEFAULT_PREFERRED_GROWTH_DIRECTIONS } from '../../layout/queries/growthDirections'
import { spacingsForTopic } from '../placement/branchSpacing'
import { calloutOffsetForTopic } from '../placement/calloutPlacement'
import { identifierOfMatrixPrimaryHead, isMatrixContentCell, labelsOfMatrixCell } from './matrixMetadata'
import { cellsOfMatrixHead, type MatrixHeadCells } from './matrixTable'
import { isUnmergedMatrix } from './matrixTopics'

/** A content cell as its primary head knows it. */
export interface MatrixHeadContent {
  readonly cellId: string
  /**
   * Key of contentCellSizeForSecondaryHeadById, whereas the paddings and the final cells are
   * looked up by cellId. Mixing the two up makes requireValue fail or silently selects the default
   * paddings.
   */
  readonly secondaryHeadId: string
  /** Those of the secondary head: a topic that is dropped here gets them. */
  readonly labels: readonly string[]
  /**
   * Ids from top to bottom as they are stacked; empty for a cell without topics, which still takes
   * up room.
   */
  readonly topics: readonly string[]
}

/**
 * Adds fields to the shared interfaces. They are optional because figures of other structures lack
 * them, so code that relies on one asks for it with requireValue.
 */
declare module '../../layout/figures/branch' {
  interface LayoutFactors {
    /** Of a primary head, in the order of the secondary heads. */
    readonly matrixHeadContents?: readonly MatrixHeadContent[]
    /** The cells of a primary head, known from the last pass on. */
    readonly matrixHeadCells?: MatrixHeadCells
    /** Where every topic has its own box: the room around it that makes the boxes fill the cell. */
    readonly cellPaddingsOfCellById?: ReadonlyMap<string, Insets> | null
    /** That box, relative to the topic's anchor point. */
    readonly cellTopicBounds?: Rect
  }
  interface Branch {
    /** How large each cell of a primary head has to be. */
    readonly contentCellSizeForSecondaryHeadById?: ReadonlyMap<string, Size>
  }
}

const DIRECTIONS_IN_CELLS: GrowthConstraints = {
  ...allowAllGrowthDirections(),
  preferredGrowthDirections: DEFAULT_PREFERRED_GROWTH_DIRECTIONS,
}

/**
 * Reads the metadata, paddings and line width from the parent's factors, which therefore must be
 * computed before those of its heads. The box paddings and the final cells are still missing here,
 * as they depend on a finished table.
 */
export function computeMatrixHeadLayoutFactors(context: LayoutFactorsContext): LayoutFactors {
  const { topicId, topicFigure, parentTopicFigure } = context
  const { visibleChildrenTopics } = topicFigure.viewAttributes
  const matrixFactors = requireValue(parentTopicFigure()).layoutFactors
  const { cellById, contentCellsForHeadById } = requireValue(matrixFactors.matrixMetadata)
  const constraints = context.constraints()
  // Gives all visible children the same value; the table, not the single topic, decides where
  // things go.
  const forEachChild = <Value>(value: Value) => new Map(visibleChildrenTopics.map(id => [id, value]))
  return {
    ...constraints,
    primaryGrowthDirection: constraints.allowedGrowthDirections.includes('down') ? 'down' : 'right',
    passiveGrowthDirectionForChildTopicById: forEachChild('right'),
    rangeGrowthDirectionForChildTopicById: forEachChild('down'),
    constraintsForChildTopicById: forEachChild(DIRECTIONS_IN_CELLS),
    effectiveStructureClass: matrixFactors.effectiveStructureClass,
    matrixPaddings: matrixFactors.matrixPaddings,
    matrixLineWidth: matrixFactors.matrixLineWidth,
    matrixHeadContents: requireValue(contentCellsForHeadById.get(identifierOfMatrixPrimaryHead(topicId))).map(
      (cellId): MatrixHeadContent => {
        const cell = requireValue(cellById.get(cellId))
        // Narrows the type for the lines below, and stops at once if the metadata lists a head
        // among the content cells.
        if (!isMatrixContentCell(cell)) throw new Error(`${cellId} is no content cell`)
        const { secondaryHeadId, topics } = cell
        return {
          cellId,
          secondaryHeadId,
          labels: labelsOfMatrixCell(requireValue(cellById.get(secondaryHeadId))),
          topics,
        }
      },
    ),
  }
}

/**
 * Second stage: fixes the minimum width of the head, but not yet its height.
 */
export function coordinateMatrixHeadLayoutFactors(context: RevisedLayoutFactorsContext): LayoutFactors {
  return factorsForCells(context, cellsFromPreviousPass(context))
}

export function validateMatrixHeadLayoutFactors(context: RevisedLayoutFactorsContext): LayoutFactors {
  const cells = cellsFromPreviousPass(context)
  // Keeps the very cells from which the paddings were computed, so that validateMatrixHeadBranch
  // and boxOfMatrixTopic work with the same numbers.
  return { ...factorsForCells(context, cells), matrixHeadCells: cells, nodeMinHeight: cells.headCell.height }
}

function factorsForCells(context: RevisedLayoutFactorsContext, cells: MatrixHeadCells): LayoutFactors {
  const factors = context.computedLayoutFactors()
  return {
    ...factors,
    nodeMinWidth: cells.headCell.width,
    // In both passes: a table within a cell may have become lower by the last one.
    cellPaddingsOfCellById: isUnmergedMatrix(requireValue(context.parentTopicFigure()))
      ? paddingsOfBoxes(context, factors, cells)
      : null,
  }
}

// The branch of the parent is laid out after those of its children, and so is still that of the pass before.
function cellsFromPreviousPass(context: RevisedLayoutFactorsContext): MatrixHeadCells {
  const { branch, layoutFactors } = requireValue(context.parentTopicFigure())
  const { isColumnBased = false, matrixLineWidth } = layoutFactors
  return cellsOfMatrixHead(
    identifierOfMatrixPrimaryHead(context.topicId),
    requireValue(context.computedLayoutFactors().matrixHeadContents),
    requireValue(branch.matrixTable),
    { isColumnBased, lineWidth: requireValue(matrixLineWidth) },
  )
}

/** The topics of a cell share its height evenly, one line of the table between two boxes. */
function paddingsOfBoxes(
  { sheetFigure }: TopicContext,
  { matrixHeadContents, matrixPaddings, matrixLineWidth }: LayoutFactors,
  cells: MatrixHeadCells,
): ReadonlyMap<string, Insets> {
  // Spare height is shared, so boxes of unequal topics stay unequal. With a cell 100 high, a line
  // of 2 and topics of 30 and 20, the room is 100 - 2 - 50 = 48 and each half is 12. The boxes are
  // 54 and 44 high, and with the line they fill the 100.
  const paddings = new Map<string, Insets>()
  for (const { cellId, topics } of requireValue(matrixHeadContents)) {
    // Without topics there is nothing to divide by. The cell gets no entry, and contentPaddingsOf
    // falls back to the ordinary paddings.
    if (topics.length === 0) continue
    let room = requireValue(cells.contentCells.get(cellId)).height - requireValue(matrixLineWidth) * (topics.length - 1)
    for (const id of topics) room -= requireValue(sheetFigure.topicFigureByTopicId.get(id)).branch.bounds.height
    const half = room / topics.length / 2
    // Left and right stay as they are; just the vertical paddings absorb the room.
    paddings.set(cellId, { ...requireValue(matrixPaddings).contentCellPaddings, top: half, bottom: half })
  }
  return paddings
}

export function estimateMatrixHeadBranch(context: BranchContext): Branch {
  const { matrixPaddings, matrixLineWidth } = context.topicFigure.layoutFactors
  // No cell has paddings of its own at this stage, so the gap between boxes is derived from the
  // ordinary ones.
  const minorSpacing = isUnmergedMatrix(requireValue(context.parentTopicFigure()))
    ? spacingBetweenBoxes(requireValue(matrixPaddings).contentCellPaddings, requireValue(matrixLineWidth))
    : spacingsForTopic(context).minorSpacing
  return {
    majorSpacing: 0,
    minorSpacing,
    arrowSpacing: 0,
    foldButtonMetrics: null,
    bounds: zeroRect,
    ...contentBehindNode(context, minorSpacing),
  }
}

export function coordinateMatrixHeadBranch(context: RevisedBranchContext): Branch {
  const branch = context.computedBranch()
  // Arranges the cells anew, because the node may have become wider and the cells may have
  // received their own paddings since the estimate.
  return { ...branch, ...contentBehindNode(context, branch.minorSpacing) }
}

export function validateMatrixHeadBranch(context: RevisedBranchContext): Branch {
  const { headCell, contentCells } = requireValue(context.topicFigure.layoutFactors.matrixHeadCells)
  const branch = context.computedBranch()
  // The offsets of the cells count from the corner of the head cell, not from that of the node.
  // The node may be smaller than its cell, so the cell is rebuilt around the node's center.
  const ownRect = rectCenteredAt(centerOf(context.node.nodeView), sizeOf(headCell))
  const offsets = new Map<string, Point>()
  let extendedBounds: Rect = ownRect
  for (const content of requireValue(context.topicFigure.layoutFactors.matrixHeadContents)) {
    const cell = requireValue(contentCells.get(content.cellId))
    // The size is spread last, since translate leaves the rectangle with the size of the head
    // cell.
    const rect = { ...translate(ownRect, cell.offset), ...sizeOf(cell) }
    stackTopicsInCell(context, content, rect, branch.minorSpacing, offsets)
    extendedBounds = unionOfRects(extendedBounds, rect)
  }
  return { ...branch, ...placedTopics(context, offsets), extendedBounds }
}

type PlacedContent = Pick<Branch, 'offsetForChildTopicById' | 'calloutOffset' | 'extendedBounds'>

/** The cells one after another, each as large as its topics need it; the largest is centred on the node. */
function contentBehindNode(
  context: BranchContext,
  minorSpacing: number,
): PlacedContent & Pick<Branch, 'contentCellSizeForSecondaryHeadById'> {
  const { layoutFactors } = context.topicFigure
  const lineWidth = requireValue(layoutFactors.matrixLineWidth)
  const contents = requireValue(layoutFactors.matrixHeadContents)
  const sizes = new Map(
    contents.map(content => [content.secondaryHeadId, sizeOfContent(context, content, minorSpacing)]),
  )
  const growsDown = layoutFactors.primaryGrowthDirection === 'down'
  const nodeBounds = context.node.nodeOuterBounds
  const center = centerOf(nodeBounds)
  // All cells start at the same edge, which the largest one determines: for widths of 80 and 40
  // and a center at x = 100, both begin at 60. The first cell begins one table line beyond the
  // node.
  let corner = growsDown
    ? { x: center.x - largest(sizes, 'width') / 2, y: bottomOf(nodeBounds) + lineWidth }
    : { x: rightOf(nodeBounds) + lineWidth, y: center.y - largest(sizes, 'height') / 2 }
  const offsets = new Map<string, Point>()
  let extendedBounds = nodeBounds
  for (const content of contents) {
    const size = requireValue(sizes.get(content.secondaryHeadId))
    stackTopicsInCell(context, content, corner, minorSpacing, offsets)
    extendedBounds = unionOfRects(extendedBounds, { ...corner, ...size })
    // Moves on by the cell's own size and one line; the other coordinate stays, which keeps the
    // starting edges aligned.
    corner = growsDown ? translate(corner, 0, size.height + lineWidth) : translate(corner, size.width + lineWidth)
  }
  return { ...placedTopics(context, offsets), extendedBounds, contentCellSizeForSecondaryHeadById: sizes }
}

/**
 * Gives 0 when there are no cells, so the corner then lies at the center itself.
 */
function largest(sizes: ReadonlyMap<string, Size>, side: keyof Size): number {
  let length = 0
  for (const size of sizes.values()) length = Math.max(length, size[side])
  return length
}

/**
 * Each visible child must have received an offset from one of the cells; requireValue fails for a
 * child that the metadata didn't assign. The callout is placed last because it depends on these
 * offsets.
 */
function placedTopics(
  context: BranchContext,
  offsets: ReadonlyMap<string, Point>,
): Pick<Branch, 'offsetForChildTopicById' | 'calloutOffset'> {
  // In the order of the children, not of the cells.
  const inOrder = new Map(
    context.topicFigure.viewAttributes.visibleChildrenTopics.map(id => [id, requireValue(offsets.get(id))]),
  )
  return {
    offsetForChildTopicById: inOrder,
    calloutOffset: calloutOffsetForTopic(context, inOrder, { secondaryGrowthDirection: 'right' }),
  }
}

/** Adds the offsets of the topics in a cell, which stand below each other from its corner on. */
function stackTopicsInCell(
  { topicFigure, sheetFigure }: BranchContext,
  { cellId, topics }: MatrixHeadContent,
  corner: Point,
  minorSpacing: number,
  offsets: Map<string, Point>,
): void {
  const { left, top } = contentPaddingsOf(topicFigure.layoutFactors, cellId)
  const spacing = spacingInCell(topicFigure.layoutFactors, cellId, minorSpacing)
  let y = corner.y + top
  for (const id of topics) {
    // The bounds are relative to the topic's anchor point and may begin at negative coordinates,
    // so they are subtracted. With the corner at 0, a left padding of 10 and bounds from x = -50,
    // the offset is 60 and the branch begins at 10.
    const { bounds } = requireValue(sheetFigure.topicFigureByTopicId.get(id)).branch
    offsets.set(id, { x: corner.x + left - bounds.x, y: y - bounds.y })
    y += bounds.height + spacing
  }
}

function sizeOfContent(
  { topicFigure, sheetFigure }: BranchContext,
  { cellId, topics }: MatrixHeadContent,
  minorSpacing: number,
): Size {
  // Must use the same spacing and paddings as stackTopicsInCell, or topics would stick out of the
  // measured cell. For topics of 30 and 20 with own paddings of 12 and a line of 2, the height is
  // 26 + 50 = 76, and with the outer paddings 100, the height the cell already had.
  let width = 0
  // The lower limit of 0 keeps an empty cell from getting a negative height; what remains of it
  // are its paddings.
  let height = spacingInCell(topicFigure.layoutFactors, cellId, minorSpacing) * Math.max(0, topics.length - 1)
  for (const id of topics) {
    const { bounds } = requireValue(sheetFigure.topicFigureByTopicId.get(id)).branch
    width = Math.max(width, bounds.width)
    height += bounds.height
  }
  return expandSize({ width, height }, contentPaddingsOf(topicFigure.layoutFactors, cellId))
}

/**
 * The paddings of a cell take precedence over the general spacing. They are absent in a merged
 * matrix, in the first stage and for a cell without topics.
 */
function spacingInCell(
  { cellPaddingsOfCellById, matrixLineWidth }: LayoutFactors,
  cellId: string,
  minorSpacing: number,
): number {
  const ownPaddings = cellPaddingsOfCellById?.get(cellId)
  return ownPaddings ? spacingBetweenBoxes(ownPaddings, requireValue(matrixLineWidth)) : minorSpacing
}

/**
 * From one branch to the next: the bottom padding of the upper box, the line, then the top padding
 * of the lower box, as in 12 + 2 + 12 = 26.
 */
function spacingBetweenBoxes({ top, bottom }: Insets, lineWidth: number): number {
  return top + lineWidth + bottom
}

function contentPaddingsOf({ cellPaddingsOfCellById, matrixPaddings }: LayoutFactors, cellId: string): Insets {
  return cellPaddingsOfCellById?.get(cellId) ?? requireValue(matrixPaddings).contentCellPaddings
}

export function validateMatrixContentLayoutFactors(
  context: RevisedLayoutFactorsContext,
  factors: LayoutFactors,
): LayoutFactors {
  // Leaves the factors untouched when there is no box, so that the absence of cellTopicBounds can
  // be tested later.
  const cellTopicBounds = boxOfMatrixTopic(context, context.computedBranch().bounds)
  return cellTopicBounds ? { ...factors, cellTopicBounds } : factors
}

/**
 * The box of a topic whose cell isn't shared, around the bounds of its branch; null where the cell is unknown. It is
 * as wide as the cell.
 */
export function boxOfMatrixTopic(
  { topicId, parentTopicFigure }: Pick<TopicContext, 'topicId' | 'parentTopicFigure'>,
  branchBounds: Rect,
): Rect | null {
  const headFactors = parentTopicFigure()?.layoutFactors
  const content = headFactors?.matrixHeadContents?.find(({ topics }) => topics.includes(topicId))
  // The cells are in the head's factors from its validated stage on; with an earlier head, or
  // without a parent, the result is null.
  const cell = content && headFactors?.matrixHeadCells?.contentCells.get(content.cellId)
  if (!headFactors || !cell) return null
  // Undoes the paddings that stackTopicsInCell applied, so the box begins at the cell's left edge.
  // Bounds from y = -15 with a height of 30 and paddings of 12 give a box from -27 to 27; the next
  // branch starts 26 below this one, which leaves exactly the line of 2 between the boxes.
  const { left, top, bottom } = contentPaddingsOf(headFactors, content.cellId)
  return {
    x: branchBounds.x - left,
    y: branchBounds.y - top,
    width: cell.width,
    height: branchBounds.height + top + bottom,
  }
}
