/*
 * Checks a laid-out matrix against its geometry, using one small comparison of two topics whose
 * children carry labels. The sheet is built in comparison, laid out in layOutMatrix, and then read
 * through the supplementaries of the topic m and the hit rectangles of the topics in its cells.
 * The cell, drop and secondary head cases run both row-based and column-based, while head colors
 * are checked without any layout.
 */
import { describe, expect, it } from 'vitest'
import { controlBoundsOfPath } from '../../basics/geometry/pathWalk'
import { isRectInside, type Rect } from '../../basics/geometry/rect'
import { TopicBuilder } from '../../document/commands/builders/topicBuilder'
import { topic } from '../../document/commands/testDocument.fixture'
import { ExtensionProviders } from '../../document/vocabulary/extensionIds'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { rgba } from '../../toolkit/color/rgba'
import type { ViewRecord } from '../../toolkit/view/viewRecord'
import { isShapeView } from '../../toolkit/view/viewTree'
import { MatrixStructureClass } from '../../toolkit/vocabulary/structureClasses'
import { layOutTopics, sheetWith } from '../layOutTopics.fixture'
import { areTiles, hitRectOf, nodesInCells } from '../tables/nodesInCells.fixture'
import { makeMatrixStructureExtensions } from './matrix'
import { matrixCellBoundsOf, matrixSupplementariesFrom } from './matrixSupplementaries'
import { lightenedForHeads } from './matrixViews'

const labeled = (id: string, ...labels: string[]) => topic(id).attrs({ labels })

/**
 * The labels form three sets: cost, time and none, the last from the topic without labels. Train
 * thus has one topic for cost, two for time and an empty cell for none, so a single, a shared and
 * an empty cell are covered at once.
 */
function comparison(structureClass: string, merging = 'merged') {
  const extensions = {
    [ExtensionProviders.ExtendedStyle]: { content: { 'matrix-cell-merging': merging }, resources: [] },
  }
  return sheetWith(
    new TopicBuilder({ id: 'm', title: 'm', structureClass, extensions }).children([
      topic('train', labeled('cheap', 'cost'), labeled('six hours in all', 'time'), labeled('or seven', 'time')),
      topic('a car', labeled('nine hours', 'time'), topic('anything else')),
    ]),
  )
}

const layOutMatrix = (sheet: ReturnType<typeof comparison>): ReadonlyMap<string, TopicFigure> =>
  layOutTopics(sheet, makeMatrixStructureExtensions(), nodesInCells)

/** On the sheet. */
function boundsOfCell(figures: ReadonlyMap<string, TopicFigure>, cellId: string): Rect {
  const [cell] = matrixCellBoundsOf({ topicFigureByTopicId: figures }, 'm', [cellId])
  return cell!.cellBounds
}

describe.each([
  [MatrixStructureClass.RowBased, 'merged'],
  [MatrixStructureClass.RowBased, 'unmerged'],
  [MatrixStructureClass.ColumnBased, 'merged'],
  [MatrixStructureClass.ColumnBased, 'unmerged'],
])('in a matrix %s, %s', (structureClass, merging) => {
  // One layout serves both tests of a combination, so neither may change it.
  const figures = layOutMatrix(comparison(structureClass, merging))
  const matrix = matrixSupplementariesFrom(figures.get('m'))!

  it('every topic stands in its cell', () => {
    expect(areTiles([...matrix.boundsOfCellById.values()], matrix.lineWidth)).toBe(true)
    const isInItsCell = Array.from(matrix.ownerCellIdForTopicById, ([topicId, cellId]) => {
      const { x, y, width, height } = boundsOfCell(figures, cellId)
      const tolerant = { x: x - 1e-6, y: y - 1e-6, width: width + 2e-6, height: height + 2e-6 }
      return isRectInside(tolerant, hitRectOf(figures.get(topicId)!))
    })
    // Seven entries: the two heads and the five topics below them.
    expect(isInItsCell).toEqual([true, true, true, true, true, true, true])
    const [first, second] = [matrix.primaryHeads, matrix.secondaryHeads].map(
      ([id]) => matrix.indicesOfCellById.get(id!)!,
    )
    // Row-based, the primary heads stand left of the secondary ones, so the comparison is false;
    // column-based, they stand to the right of the first column, which the secondary heads take.
    expect(first!.columnIndex > second!.columnIndex).toBe(structureClass === MatrixStructureClass.ColumnBased)
  })

  it('a drop gives the labels of the cell', () => {
    const { dropTargets } = figures.get('train')!.supplementaries
    // Indices count among all children of train, not within a cell. Cost holds child 0, giving
    // places 0 and 1; time holds children 1 and 2, giving 1, 2 and 3. Index 1 thus occurs twice,
    // and just the labels tell the cells apart. The empty cell gives one place, at 0.
    const described = dropTargets.map(({ drop }) => [drop.insertionIndex, drop.attributeChanges?.labels])
    expect(described).toEqual([
      [0, ['cost']],
      [1, ['cost']],
      [1, ['time']],
      [2, ['time']],
      [3, ['time']],
      [0, []],
    ])
  })
})

it.each([
  [MatrixStructureClass.RowBased, 'x', 'width'],
  [MatrixStructureClass.ColumnBased, 'y', 'height'],
] as const)('secondary heads of %s can be moved to the lines around them', (structureClass, along, length) => {
  const matrix = matrixSupplementariesFrom(layOutMatrix(comparison(structureClass)).get('m'))!
  const heads = matrix.secondaryHeads.map(id => matrix.boundsOfCellById.get(id)!)
  const lines = matrix.secondaryHeadDropTargets.map(({ indicatorView }) => controlBoundsOfPath(pathOf(indicatorView))!)
  // A single table line separates two heads, so the place after one head is also the place before
  // the next, and n heads have n + 1 places.
  const ends = heads.map(head => head[along] + head[length] + matrix.lineWidth / 2)
  expect(lines.map(line => line[along])).toEqual([heads[0]![along] - matrix.lineWidth / 2, ...ends])
  expect(lines.every(line => line[length] === 0)).toBe(true)
})

/**
 * Declared after the test that uses it, which works because test callbacks run once the module has
 * been evaluated.
 */
const pathOf = (view: ViewRecord) => (isShapeView(view) ? view.path : [])

it('the topics of an unmerged cell share it in boxes of their own', () => {
  const figures = layOutMatrix(comparison(MatrixStructureClass.RowBased, 'unmerged'))
  const matrix = matrixSupplementariesFrom(figures.get('m'))!
  const cell = boundsOfCell(figures, matrix.ownerCellIdForTopicById.get('or seven')!)
  const boxes = ['six hours in all', 'or seven'].map(id => hitRectOf(figures.get(id)!))
  expect(areTiles(boxes, matrix.lineWidth)).toBe(true)
  expect(boxes.map(({ width }) => width)).toEqual([cell.width, cell.width])
  // Two boxes have one line between them, so their heights and that line add up to the cell; the
  // halved paddings may leave a rounding error.
  expect(boxes[0]!.height + boxes[1]!.height + matrix.lineWidth).toBeCloseTo(cell.height)
})

it.each([
  ['dark', rgba(200, 100, 50, 0.5), rgba(224, 112, 56, 0.5)],
  ['white', rgba(255, 255, 255), rgba(252, 252, 252)],
  ['black', rgba(0, 0, 0), rgba(26, 26, 26)],
])('heads are lighter than a %s title', (_name, fill, headFill) => {
  // The dark fill shows the plain case: its channels grow by the factor 1.12, as from 200 to 224,
  // and its opacity stays 0.5. White and black pin down the two ends of the range.
  expect(lightenedForHeads(fill)).toEqual(headFill)
})
