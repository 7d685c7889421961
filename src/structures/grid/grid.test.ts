/*
 * Checks grids from a built document through to the finished figures. Topics are put together with
 * builders and laid out with the grid extensions, and the resulting cells, offsets, styles and
 * drop targets are compared with expected values. Most tests go through layOutGrid, which turns
 * the given root into a grid; the last one lays out its sheet directly, because its root has to
 * stay an ordinary topic. Cell bounds come either relative to the grid's topic or in absolute
 * coordinates, and the two must not be mixed.
 */
import { describe, expect, it } from 'vitest'
import { bottomOf, centerOf, isRectInside, leftOf, rightOf, topOf } from '../../basics/geometry/rect'
import { TopicBuilder } from '../../document/commands/builders/topicBuilder'
import { summary, topic } from '../../document/commands/testDocument.fixture'
import type { JsonValue } from '../../document/repository/elements'
import { ExtensionProviders } from '../../document/vocabulary/extensionIds'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { absoluteBranchBoundsOf } from '../../layout/queries/figureBounds'
import { GridStructureClass } from '../../toolkit/vocabulary/structureClasses'
import { layOutTopics, sheetWith } from '../layOutTopics.fixture'
import { makeGridStructureExtensions } from './grid'
import { absoluteGridCellBoundsOfTopic } from './gridTopics'

const { TopTitle, TopTitleBrainstorming } = GridStructureClass

function withStyle(style: Readonly<Record<string, JsonValue>>, id: string, ...children: TopicBuilder[]): TopicBuilder {
  // The style is stored as the content of an extension, as raw JSON, so that values of the wrong
  // type can be tried too.
  const extensions = { [ExtensionProviders.ExtendedStyle]: { content: style, resources: [] } }
  return new TopicBuilder({ id, title: id, extensions }).children(children)
}

function layOutGrid(root: TopicBuilder): ReadonlyMap<string, TopicFigure> {
  // The class is set here, so a test need not set it on its root; nested grids must still ask for
  // it themselves.
  return layOutTopics(sheetWith(root.attrs({ structureClass: TopTitle })), makeGridStructureExtensions())
}

/**
 * One topic for each letter, with the letter as its id: 'abc' makes three.
 */
const topics = (ids: string) => Array.from(ids, id => topic(id))

it('puts the children in rows of cells below the title', () => {
  const figures = layOutGrid(
    withStyle({ 'grid-number-of-columns': '3', 'grid-cell-border-line-width': '4' }, 'title', ...topics('abcde')),
  )
  const { branch, node } = figures.get('title')!
  const places = Array.from(branch.indicesOfCellForTopicById!, ([id, cell]) => [
    id,
    cell.rowIndex,
    cell.columnIndex,
    cell.columnSpan,
  ])
  // Five children in three columns leave the last place of the second row empty, and the title
  // spans all three columns in row 0.
  expect(places).toEqual([
    ['title', 0, 0, 3],
    ['a', 1, 0, 1],
    ['b', 1, 1, 1],
    ['c', 1, 2, 1],
    ['d', 2, 0, 1],
    ['e', 2, 1, 1],
  ])
  // A node is 10 by 20, in a cell with 22 and 16 around it; the lines are 4 wide.
  const [a, b, d] = ['a', 'b', 'd'].map(id =>
    absoluteGridCellBoundsOfTopic(figures.get(id)!, { topicFigureByTopicId: figures }),
  )
  // The width is 10 + 2 * 22 and the height 20 + 2 * 16.
  expect(a).toMatchObject({ width: 54, height: 52 })
  // Cell bounds are the insides of cells, so neighbors are exactly one line apart.
  expect([leftOf(b!) - rightOf(a!), topOf(d!) - bottomOf(a!)]).toEqual([4, 4])
  // The title's cell adds room only below its node, and then one line follows.
  expect(topOf(a!) - bottomOf(node.nodeView)).toBe(16 + 4)
  expect(centerOf(branch.extendedBounds!).x).toBeCloseTo(centerOf(node.nodeView).x)
})

it.each([
  ['top', 0, -1],
  ['left', -1, 0],
  ['right', 1, 0],
  ['center', 0, 0],
  ['bottom', 0, 1],
  ['top-left', -1, -1],
  ['top-right', 1, -1],
  ['bottom-left', -1, 1],
  ['bottom-right', 1, 1],
])('a branch stands at the %s of its cell', (align, dx, dy) => {
  const style = { 'grid-cell-content-align': align }
  // The three children of this topic make the row high, and the long title in the next row widens
  // the first column. Both are needed to give the cell of 'a' free room in each direction.
  const tall = topic('tall', ...topics('xyz'))
  const figures = layOutGrid(
    topic('title', withStyle(style, 'a', topic('b')), tall, topic('a wide one below the others')),
  )
  const figure = figures.get('a')!
  const cell = absoluteGridCellBoundsOfTopic(figure, { topicFigureByTopicId: figures })
  const branch = absoluteBranchBoundsOf(figure)
  expect(isRectInside(cell, branch)).toBe(true)
  const room = { x: cell.width - branch.width, y: cell.height - branch.height }
  // Without free room, all nine alignments would put the branch in the same place and the checks
  // below would prove nothing.
  expect(Math.min(room.x, room.y)).toBeGreaterThan(10)
  // A branch at the side is off the middle by half the free room: with 40 to spare, 'left' moves
  // its center by -20.
  expect(centerOf(branch).x - centerOf(cell).x).toBeCloseTo((dx * room.x) / 2)
  expect(centerOf(branch).y - centerOf(cell).y).toBeCloseTo((dy * room.y) / 2)
})

// Numbers out of range are brought to the nearest limit, so '1500' columns become '999' and a
// width of '-3' becomes '0'. What can't be read as a finite number, such as 'abc' or '1e999',
// gives way to the default. A plain number is accepted like its string, but a list is not.
it.each<[key: string, stored: JsonValue, used: string]>([
  ['grid-number-of-columns', '0', '1'],
  ['grid-number-of-columns', '-4', '1'],
  ['grid-number-of-columns', 'abc', '2'],
  ['grid-number-of-columns', '1500', '999'],
  ['grid-number-of-columns', 3, '3'],
  ['grid-number-of-columns', ['3'], '2'],
  ['grid-cell-border-line-width', '-3', '0'],
  ['grid-cell-border-line-width', '1e999', '2'],
  ['grid-cell-border-line-color', 'red; x', '#ffffff'],
  ['grid-cell-fill-color', 'none', '#00000000'],
  ['grid-cell-fill-color', 'red', '#FFFFFF33'],
])('reads %s %j from a file as %s', (key, stored, used) => {
  // The value is stored on the grid and on its child, because the fill of a cell is read from the
  // topic in it and the other keys from the grid.
  const figures = layOutGrid(withStyle({ [key]: stored }, 'title', withStyle({ [key]: stored }, 'a')))
  expect(figures.get(key === 'grid-cell-fill-color' ? 'a' : 'title')?.extendedStyle[key]).toBe(used)
})

describe('topics can be dropped', () => {
  it('before and behind the children of each row', () => {
    const { branch, supplementaries } = layOutGrid(topic('title', ...topics('abc'))).get('title')!
    const targets = supplementaries.dropTargets
    // Three children in two columns make rows of two and one, with 3 + 2 targets. Index 2 occurs
    // twice, once behind 'b' and once before 'c', so the ids have to tell these places apart.
    expect(targets.map(({ drop }) => [drop.id, drop.insertionIndex])).toEqual([
      ['title0:0', 0],
      ['title0:1', 1],
      ['title0:2', 2],
      ['title2:0', 2],
      ['title2:1', 3],
    ])
    const [before, between, behind] = targets.map(({ region }) => region)
    const [a, b] = ['a', 'b'].map(id => branch.boundsOfCellForTopicById!.get(id)!)
    // Neighboring regions meet at the centers of the cells, so the half of a cell under the
    // pointer decides on which side a topic lands.
    expect([leftOf(before!), rightOf(before!)]).toEqual([leftOf(a!), centerOf(a!).x])
    expect([leftOf(between!), rightOf(between!)]).toEqual([centerOf(a!).x, centerOf(b!).x])
    expect([leftOf(behind!), rightOf(behind!)]).toEqual([centerOf(b!).x, rightOf(branch.extendedBounds!)])
  })

  it('below the title of an empty grid, down to the end of its cell', () => {
    const empty = topic('empty').attrs({ structureClass: TopTitle })
    // The tall neighbor must make the row higher than the depth that an empty grid offers anyway,
    // or the end of the cell would not show in the region.
    const figures = layOutGrid(topic('title', empty, topic('tall', ...topics('vwxyz'))))
    const figure = figures.get('empty')!
    const cell = absoluteGridCellBoundsOfTopic(figure, { topicFigureByTopicId: figures })
    const [target, ...others] = figure.supplementaries.dropTargets
    expect(others).toEqual([])
    expect(target!.drop).toEqual({ id: 'empty:0', parentTopicId: 'empty', insertionIndex: 0 })
    expect(topOf(target!.region)).toBe(bottomOf(figure.node.nodeView))
    // The region is relative to the topic, so its anchor point is added before the comparison with
    // absolute bounds.
    expect(bottomOf(target!.region) + figure.anchorPoint.y).toBeCloseTo(bottomOf(cell))
  })
})

it('a cell may hold a map', () => {
  const map = topic('map', ...topics('abcd')).attrs({ structureClass: 'org.korva.ui.map' })
  const offsets = layOutGrid(topic('title', map)).get('map')!.branch.offsetForChildTopicById
  // Children on both sides of the map's center show that its radial structure was kept inside the
  // cell.
  expect(new Set(Array.from(offsets.values(), ({ x }) => Math.sign(x)))).toEqual(new Set([1, -1]))
})

it('a topic that must be something else is no board, whatever its class says', () => {
  const board = topic('board', topic('child', topic('grandchild'))).attrs({ structureClass: TopTitleBrainstorming })
  // The board is attached as the summary of the root's only child, and that role outweighs the
  // class it asks for.
  const root = topic('root', topic('a')).summaries([summary(board, 0, 0)])
  const figures = layOutTopics(sheetWith(root), makeGridStructureExtensions())
  const families = ['board', 'child', 'grandchild'].map(id => figures.get(id)?.extendedAttributes.structureFamily)
  expect(families).toEqual(['summary', 'summary-subtopic', 'summary-subtopic'])
})
