/*
 * Tests the tree table from the bare spans of its cells up to whole sheets. One test hands plain
 * topics to tableRowsFromTopics; the others build a tree of topics, send it through layOutTable
 * and look up the resulting figures by topic id. Their recurring check is that the rects of the
 * cells tile, which fails as soon as one cell isn't stretched or moved along with its neighbors.
 * Each test builds its own topics, so their order doesn't matter.
 */
import { expect, it } from 'vitest'
import { inset, insetsOf } from '../../basics/geometry/insets'
import { translate } from '../../basics/geometry/point'
import { centerOf, isRectInside, type Rect } from '../../basics/geometry/rect'
import { zeroSize } from '../../basics/geometry/size'
import type { TopicBuilder } from '../../document/commands/builders/topicBuilder'
import { topic } from '../../document/commands/testDocument.fixture'
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { hexColorOf } from '../../layout/style/styleValues'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import {
  GridStructureClass,
  OrgChartStructureClass,
  TreeTableStructureClass,
} from '../../toolkit/vocabulary/structureClasses'
import { makeGridStructureExtensions } from '../grid/grid'
import { layOutTopics, sheetWith } from '../layOutTopics.fixture'
import { areTiles, hitRectOf, nodesInCells } from '../tables/nodesInCells.fixture'
import { makeTreeTableStructureExtensions } from './treeTable'
import { type TreeTableTopic, tableRowsFromTopics } from './treeTableCells'

const { LeftTitle, TopTitle, RightTitle, BottomTitle } = TreeTableStructureClass

/**
 * The structures that a test adds go in before that of the tree table. The title of a topic serves
 * as its id in the result, as in figures.get('b wide').
 */
function layOutTable(
  root: TopicBuilder,
  ...moreStructures: readonly LayoutExtensions[]
): ReadonlyMap<string, TopicFigure> {
  return layOutTopics(sheetWith(root), ...moreStructures, makeTreeTableStructureExtensions(), nodesInCells)
}

/**
 * A function, so that attributes set by one test can't reach another. The leaves a1, 'a2 is much
 * longer', 'b wide' and c2 make four rows, and the branches differ in depth, so the shallow ones
 * have to be stretched.
 */
const smallTable = () =>
  topic(
    'root',
    topic('a', topic('a1'), topic('a2 is much longer')),
    topic('b wide'),
    topic('c', topic('c1', topic('c2'))),
  )

// Each cell is written as its id, rowSpan x columnSpan. The leaves A1, A2 and B make three rows: A
// spans two of them, and B spans two columns because it has no children. Beside its children the
// root spans all three rows; above or below them it is a row of its own, 1x2.
it.each<[LinearGrowthDirection, readonly string[]]>([
  ['right', ['root 3x1, A 2x1, A1 1x1', 'A2 1x1', 'B 1x2']],
  ['left', ['A 2x1, A1 1x1, root 3x1', 'A2 1x1', 'B 1x2']],
  ['down', ['root 1x2', 'A 2x1, A1 1x1', 'A2 1x1', 'B 1x2']],
  ['up', ['A 2x1, A1 1x1', 'A2 1x1', 'B 1x2', 'root 1x2']],
])('stretches topics over the rows of their children, which lie %s', (side, rows) => {
  // The size can be zero because only spans are compared.
  const topicOf = (topicId: string, ...children: TreeTableTopic[]): TreeTableTopic => ({
    topicId,
    contentSize: zeroSize,
    children,
  })
  const table = topicOf('root', topicOf('A', topicOf('A1'), topicOf('A2')), topicOf('B'))
  // The cells keep their order within a row. For 'left' the root comes last in the first row,
  // while A still stands before A1: the side moves the title alone.
  const described = tableRowsFromTopics(table, side).map(({ cells }) =>
    cells.map(({ topicId, rowSpan, columnSpan }) => `${topicId} ${rowSpan}x${columnSpan}`).join(', '),
  )
  expect(described).toEqual(rows)
})

it.each([
  [LeftTitle, -1, 0],
  [RightTitle, 1, 0],
  [TopTitle, 0, -1],
  [BottomTitle, 0, 1],
])('%s fills a table with the topics, the title at its side', (structureClass, x, y) => {
  const figures = layOutTable(smallTable().attrs({ structureClass }))
  const cells = Array.from(figures.values(), hitRectOf)
  expect(areTiles(cells, 1)).toBe(true)
  const { branch, node } = figures.get('root')!
  const table = centerOf(branch.bounds)
  const title = centerOf(node.nodeView)
  // The signs leave only the direction from the table's center to the title, so the expected
  // values don't depend on the measured size of the texts.
  expect([Math.sign(Math.round(title.x - table.x)), Math.sign(Math.round(title.y - table.y))]).toEqual([x, y])
})

it('gives a branch with a structure of its own one cell', () => {
  const chart = topic('chart', topic('one'), topic('two')).attrs({ structureClass: OrgChartStructureClass.Down })
  const figures = layOutTable(
    topic('root', topic('a', chart, topic('a long title beside it')), topic('b')).attrs({ structureClass: LeftTitle }),
  )
  const rectsOf = (...ids: string[]): Rect[] => ids.map(id => hitRectOf(figures.get(id)!))
  // The topics 'one' and 'two' are not in this list, since they lie within the cell of 'chart' and
  // would overlap with it.
  expect(areTiles(rectsOf('root', 'a', 'b', 'chart', 'a long title beside it'), 1)).toBe(true)
  const [cell, ...others] = rectsOf('chart', 'one', 'two')
  expect(others.every(rect => isRectInside(cell!, rect))).toBe(true)
  // The cell is filled as a whole, and not the node in it.
  const viewIds = figures.get('chart')!.supplementaries.backgroundViews.map(({ id }) => id)
  // The views of the branch itself come between these two, so the fill has to be the first in the
  // list and the border the last.
  expect(viewIds[0]).toBe('topic-tree-table-cell-background:chart')
  expect(viewIds.at(-1)).toBe('topic-tree-table-cell-border-line:chart')
})

it('gives a branch that grows in later passes a cell with room around it', () => {
  const grid = topic('grid', topic('one'), topic('two'), topic('three')).attrs({
    structureClass: GridStructureClass.TopTitle,
  })
  const board = topic('board', topic('column', topic('note'))).attrs({
    structureClass: GridStructureClass.TopTitleBrainstorming,
  })
  // The plain topics stand right after the grids: if a grid grew and they didn't move along, the
  // cells would no longer tile.
  const table = topic('root', grid, topic('between'), board, topic('last')).attrs({ structureClass: TopTitle })
  const figures = layOutTable(table, makeGridStructureExtensions())
  expect(
    areTiles(
      ['root', 'grid', 'between', 'board', 'last'].map(id => hitRectOf(figures.get(id)!)),
      1,
    ),
  ).toBe(true)
  for (const id of ['grid', 'board']) {
    const figure = figures.get(id)!
    // The extended bounds are relative to the topic's anchor point and must be shifted before they
    // can be compared with the cell.
    const innerGrid = translate(figure.branch.extendedBounds!, figure.anchorPoint)
    // Even when shrunk by 10 on every side, the cell must enclose the grid. The id is the message
    // that tells which of the two failed.
    expect(isRectInside(inset(hitRectOf(figure), insetsOf(10)), innerGrid), id).toBe(true)
  }
})

it.each([
  ['apart from the fill of its cell', {}, '#FFFFFFFF'],
  ['in the color that the user chose, however faint', { lineColor: '#00000000' }, '#00000000'],
])('keeps the lines of a branch %s', (_, chosen, expected) => {
  // The cells and the table's lines share this color, so a line in it has a contrast ratio of 1
  // against the cell. The border color then gives way to the white text color; 'chart' takes its
  // connection lines from that, and the topics below take them from their parent.
  const color = '#000000'
  const filled = { fillColor: color, textColor: '#ffffff', ...chosen }
  const chart = topic('chart', topic('one', topic('two').attrs(filled)).attrs(filled))
  const grid = topic('grid', topic('three')).attrs({ ...filled, structureClass: GridStructureClass.TopTitle })
  const figures = layOutTable(
    topic('root', chart.attrs({ ...filled, structureClass: OrgChartStructureClass.Down }), grid).attrs({
      structureClass: LeftTitle,
      borderLineColor: color,
    }),
    makeGridStructureExtensions(),
  )
  const lineColors = ['chart', 'one', 'two'].map(id => hexColorOf(figures.get(id)!.viewAttributes.connectionLineColor))
  // The grid's border is white in both cases, because the chosen lineColor concerns connection
  // lines and not the borders of cells.
  expect([...lineColors, figures.get('grid')!.extendedStyle['grid-cell-border-line-color']]).toEqual([
    expected,
    expected,
    expected,
    '#ffffff',
  ])
})

it('offers a place before, between and behind the cells of the children', () => {
  const figures = layOutTable(smallTable().attrs({ structureClass: TopTitle }))
  const { supplementaries, branch, layoutFactors } = figures.get('root')!
  // Three children give four places, from 0 before 'a' to 3 behind 'c'.
  expect(supplementaries.dropTargets.map(({ drop }) => drop.insertionIndex)).toEqual([0, 1, 2, 3])
  expect(areTiles(supplementaries.dropTargets.map(({ region }) => region).slice(1, 3), 0)).toBe(true)
  // The first place begins inside the outer line of the table, one line width from its edge.
  expect(supplementaries.dropTargets[0]?.region.x).toBe(branch.bounds.x + layoutFactors.treeTableLineWidth!)
  // A leaf gets its first child on its right edge.
  const [target, ...more] = figures.get('b wide')!.supplementaries.dropTargets
  const { nodeView } = figures.get('b wide')!.node
  expect(more).toEqual([])
  expect(centerOf(target!.region)).toEqual({ x: nodeView.x + nodeView.width, y: 0 })
  // With the title on top, the parent and the previous sibling both lie above a child, so they
  // share 'up', with the sibling listed first.
  expect(supplementaries.navigationRulesForChildTopicById.get('a')).toEqual({
    up: ['prevSibling', 'parent'],
    down: ['nextSibling'],
  })
})
