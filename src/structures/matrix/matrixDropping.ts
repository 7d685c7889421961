import { requireValue } from '../../basics/existence'
import { inset, insetsOf } from '../../basics/geometry/insets'
import { pathForRect, pathForRoundedRect } from '../../basics/geometry/path'
import { type Point, translate } from '../../basics/geometry/point'
import {
  bottomLeftOf,
  bottomOf,
  bottomRightOf,
  boundsOfPoints,
  type Rect,
  rightMiddleOf,
  topLeftOf,
} from '../../basics/geometry/rect'
import { identityTransposer, swappingXYTransposer, type Transposer } from '../../basics/geometry/transposer'
import type { DropTarget } from '../../layout/figures/branch'
import type { DropIndicatorContext, TopicContext } from '../../layout/figures/topicContext'
import type { GroupView, ShapeView, ViewRecord } from '../../toolkit/view/viewRecord'
import {
  DROP_INDICATOR_COLOR,
  DROP_INDICATOR_CORNER_RADIUS,
  DROP_INDICATOR_HEIGHT,
  DROP_INDICATOR_WIDTH,
} from '../dropping/dropIndicators'
import type { MatrixHeadContent } from './matrixHeadLayout'
import { contentCellRectsOf } from './matrixViews'

/** How far beyond the last head a drop still adds one, in view units. */
const REGION_BEYOND_LAST_HEAD = 50
const INSERTION_LINE_WIDTH = 4

/** Heads that follow one another, in a frame in which they do so downwards, as the rows of a table. */
interface HeadsInFrame {
  readonly frame: Transposer
  readonly heads: readonly Rect[]
  /** Where the first head would begin if there were a head before it. */
  readonly start: Point
  /** The corner of the table, inside its frame. */
  readonly innerCorner: Point
  readonly lineWidth: number
}

function headsInFrame({ topicFigure }: TopicContext, kind: 'primary' | 'secondary'): HeadsInFrame {
  const { matrixMetadata, matrixLineWidth, isColumnBased = false } = topicFigure.layoutFactors
  const { boundsOfHeadById, tableBounds } = requireValue(topicFigure.branch.matrixTable)
  const { leadingHeadId, primaryHeads, secondaryHeads } = requireValue(matrixMetadata)
  const lineWidth = requireValue(matrixLineWidth)
  const headIds = kind === 'primary' ? primaryHeads : secondaryHeads
  // The place for a first head is below the leading head, whatever the head becomes.
  const areRows = isColumnBased === (kind === 'secondary') || headIds.length === 0
  const frame = areRows ? identityTransposer : swappingXYTransposer
  const rectOfCell = (id: string) => frame.tRect(requireValue(boundsOfHeadById.get(id)))
  const innerTable = frame.tRect(inset(tableBounds, insetsOf(lineWidth)))
  return {
    frame,
    heads: headIds.map(rectOfCell),
    start: topLeftOf(rectOfCell(leadingHeadId)),
    innerCorner: bottomRightOf(innerTable),
    lineWidth,
  }
}

/** From the middle of one head to the middle of the next; the last region reaches beyond the table. */
function regionsBetween({ frame, heads, start, innerCorner }: HeadsInFrame): readonly Rect[] {
  const starts = [start, ...heads.map(({ x, y, height }) => ({ x, y: y + height / 2 }))]
  const lastCorner = heads.length > 0 ? bottomRightOf(heads.at(-1)!) : innerCorner
  const ends = [...heads.map(rightMiddleOf), translate(lastCorner, 0, REGION_BEYOND_LAST_HEAD)]
  return starts.map((point, index) => frame.rRect(boundsOfPoints(point, requireValue(ends[index]))))
}

/** A line along the edge of the table's row at which a head would be inserted. */
function insertionLineAt(
  { frame, heads, start: corner, innerCorner, lineWidth }: HeadsInFrame,
  index: number,
  id: string,
): ShapeView {
  const next = heads[index]
  const last = heads.at(-1)
  const start = next
    ? translate(topLeftOf(next), 0, -lineWidth / 2)
    : translate(last ? bottomLeftOf(last) : { x: corner.x - lineWidth, y: innerCorner.y }, 0, lineWidth / 2)
  return {
    id: `matrix-drop-indicator:${id}`,
    type: 'shape',
    path: [{ moveTo: frame.rPoint(start) }, { lineTo: frame.rPoint({ x: innerCorner.x, y: start.y }) }],
    fillColor: null,
    strokeColor: DROP_INDICATOR_COLOR,
    lineWidth: INSERTION_LINE_WIDTH,
    lineCap: 'round',
  }
}

/** Where topics can be dropped on a matrix to become heads. */
export function computeMatrixDropTargets(context: TopicContext): readonly DropTarget[] {
  return regionsBetween(headsInFrame(context, 'primary')).map((region, insertionIndex) => ({
    drop: { id: String(insertionIndex), parentTopicId: context.topicId, insertionIndex },
    region,
  }))
}

export function makeMatrixDropIndicator(context: DropIndicatorContext): ShapeView {
  const { id, insertionIndex } = context.dropTarget.drop
  return insertionLineAt(headsInFrame(context, 'primary'), insertionIndex, id)
}

/** A place to which secondary heads can be moved. */
export interface SecondaryHeadDropTarget {
  readonly insertionIndex: number
  readonly region: Rect
  readonly indicatorView: ViewRecord
}

export function secondaryHeadDropTargets(context: TopicContext): readonly SecondaryHeadDropTarget[] {
  const heads = headsInFrame(context, 'secondary')
  if (heads.heads.length === 0) return []
  return regionsBetween(heads).map((region, insertionIndex) => ({
    insertionIndex,
    region,
    indicatorView: insertionLineAt(heads, insertionIndex, `${context.topicId}-${insertionIndex}`),
  }))
}

/** Where topics can be dropped in the cells of a primary head; they get the labels of the cell. */
export function computeMatrixHeadDropTargets(context: TopicContext): readonly DropTarget[] {
  const contents = requireValue(context.topicFigure.layoutFactors.matrixHeadContents)
  return contentCellRectsOf(context).flatMap(({ rect }, index) =>
    dropTargetsInCell(context, requireValue(contents[index]), rect),
  )
}

function dropTargetsInCell(
  { topicId, topicFigure }: TopicContext,
  { cellId, labels, topics }: MatrixHeadContent,
  cell: Rect,
): readonly DropTarget[] {
  const { visibleChildrenTopics } = topicFigure.viewAttributes
  const target = (id: string, insertionIndex: number, region: Rect, indicatorView: ViewRecord): DropTarget => ({
    drop: { id, parentTopicId: topicId, insertionIndex, attributeChanges: { labels } },
    region,
    indicatorView,
  })
  const lastTopic = topics.at(-1)
  if (lastTopic === undefined) return [target(`in:${cellId}`, 0, cell, emptyCellDropIndicatorView(cellId, cell))]

  const x = cell.x + requireValue(topicFigure.layoutFactors.matrixPaddings).contentCellPaddings.left
  const targetBetween = (id: string, insertionIndex: number, top: number, bottom: number) =>
    target(
      id,
      insertionIndex,
      { ...cell, y: top, height: bottom - top },
      matrixCellDropIndicatorView(cellId, id, cell, { x, y: (top + bottom) / 2 }),
    )
  const offsetOf = (id: string) => requireValue(topicFigure.branch.offsetForChildTopicById.get(id)).y
  let top = cell.y
  const targets = topics.map(id => {
    const bottom = offsetOf(id)
    const before = targetBetween(`before:${id}`, visibleChildrenTopics.indexOf(id), top, bottom)
    top = bottom
    return before
  })
  return [...targets, targetBetween(`in:${cellId}`, visibleChildrenTopics.indexOf(lastTopic) + 1, top, bottomOf(cell))]
}

function emptyCellDropIndicatorView(cellId: string, cell: Rect): ShapeView {
  return {
    id: `matrix-cell-drop-indicator:${cellId}`,
    type: 'shape',
    path: pathForRect(cell),
    fillColor: DROP_INDICATOR_COLOR,
    strokeColor: null,
    opacity: 0.3,
  }
}

/** The whole cell in a faint color, and in it a small node with its left edge at the point. */
export function matrixCellDropIndicatorView(cellId: string, dropId: string, cell: Rect, { x, y }: Point): GroupView {
  const node = {
    x,
    y: y - DROP_INDICATOR_HEIGHT / 2,
    width: DROP_INDICATOR_WIDTH,
    height: DROP_INDICATOR_HEIGHT,
  }
  const filled = { type: 'shape', fillColor: DROP_INDICATOR_COLOR, strokeColor: null } as const
  const ids = `${cellId}:${dropId}`
  return {
    id: `matrix-cell-drop-indicator:${ids}`,
    type: 'group',
    subviews: [
      { ...filled, id: `matrix-cell-drop-indicator-background:${ids}`, path: pathForRect(cell), opacity: 0.15 },
      {
        ...filled,
        id: `matrix-cell-drop-indicator-node:${ids}`,
        path: pathForRoundedRect(node, DROP_INDICATOR_CORNER_RADIUS),
      },
    ],
  }
}
