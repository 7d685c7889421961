/*
 * Checks brainstorming boards by laying out small sheets with nodes of given widths and comparing
 * the resulting figures. Most cases share one board inside an ordinary grid and look at distances,
 * cell sizes and accepted drops; the table at the end lays out a board for each pair of line and
 * sheet color.
 */
import { describe, expect, it } from 'vitest'
import { bottomOf, leftOf, rightOf, topOf } from '../../basics/geometry/rect'
import { SheetBuilder } from '../../document/commands/builders/sheetBuilder'
import { documentOf, sheetOf, topic } from '../../document/commands/testDocument.fixture'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { absoluteBoundsOfTopicNode } from '../../layout/queries/figureBounds'
import { GridStructureClass } from '../../toolkit/vocabulary/structureClasses'
import { layOutTopics, sheetWith } from '../layOutTopics.fixture'
import { makeGridStructureExtensions } from './grid'
import { absoluteGridCellBoundsOfTopic } from './gridTopics'
import { nodesOfGivenWidth } from './nodesOfGivenWidth.fixture'

/**
 * Serves as title and as id of the topic, so figures are looked up by it too.
 */
const TITLE = 'a column whose title is much too long for one line'

/**
 * The outer grid provides drop targets that don't belong to a board. Array.from splits the string
 * into five notes with the ids 0 to 4, which fill the rows 0 1, 2 3 and 4.
 */
function layOutBoard({ lineColor = '#486AFF', fillColor = '#ffffff' } = {}): ReadonlyMap<string, TopicFigure> {
  const board = topic(
    'board',
    topic('column', ...Array.from('01234', id => topic(id).attrs({ lineColor }))),
    topic(TITLE, topic('note')),
    topic('empty'),
  ).attrs({ structureClass: GridStructureClass.TopTitleBrainstorming })
  const grid = topic('grid', board, topic('other')).attrs({ structureClass: GridStructureClass.TopTitle })
  const sheet = new SheetBuilder({ id: 'sheet', themeStyles: { map: { fillColor } }, rootTopic: grid.patch })
  return layOutTopics(sheetOf(documentOf(sheet)), nodesOfGivenWidth, makeGridStructureExtensions())
}

describe('on a brainstorming board', () => {
  const figures = layOutBoard()
  const nodeOf = (id: string) => absoluteBoundsOfTopicNode(figures.get(id)!)
  const cellOf = (id: string) => absoluteGridCellBoundsOfTopic(figures.get(id)!, { topicFigureByTopicId: figures })

  it('the first notes of all columns stand side by side', () => {
    // Makes sure that the title really wraps; with headers of equal height the next check would
    // prove nothing.
    expect(nodeOf(TITLE).height).toBeGreaterThan(nodeOf('column').height)
    expect(topOf(nodeOf('note'))).toBeCloseTo(topOf(nodeOf('0')))
    expect(topOf(nodeOf('0'))).toBeCloseTo(bottomOf(nodeOf(TITLE)) + 16)
  })

  it('notes keep the same distance from each other both ways, and line up with the sides of the column', () => {
    expect(leftOf(nodeOf('1')) - rightOf(nodeOf('0'))).toBeCloseTo(24)
    expect(topOf(nodeOf('2')) - bottomOf(nodeOf('0'))).toBeCloseTo(24)
    expect(topOf(nodeOf('4')) - bottomOf(nodeOf('2'))).toBeCloseTo(24)
    // Note 4 begins the third row at the left, and note 3 ends the second at the right. Here the
    // values must be exactly equal.
    expect([leftOf(nodeOf('4')), rightOf(nodeOf('3'))]).toEqual([leftOf(nodeOf('column')), rightOf(nodeOf('column'))])
  })

  it('a note that its children make wider stays apart from its neighbor', () => {
    // Notes can't be given children, but topics that already have some must still be laid out
    // without overlap.
    const column = topic('column', topic('wide', topic('a child from before')), topic('next'))
    const board = topic('board', column).attrs({ structureClass: GridStructureClass.TopTitleBrainstorming })
    const wide = layOutTopics(sheetWith(board), nodesOfGivenWidth, makeGridStructureExtensions())
    const child = absoluteBoundsOfTopicNode(wide.get('a child from before')!)
    expect(leftOf(absoluteBoundsOfTopicNode(wide.get('next')!)) - rightOf(child)).toBeGreaterThanOrEqual(24)
  })

  it('an empty column has room for notes', () => {
    expect(cellOf('empty').height).toBe(400)
    expect(topOf(nodeOf('empty')) - topOf(cellOf('empty'))).toBeCloseTo(32)
  })

  it('columns can only be dropped on boards', () => {
    const { isDropAvailableFor } = figures.get('column')!.supplementaries
    const isAccepted = (id: string) =>
      figures.get(id)!.supplementaries.dropTargets.map(({ drop }) => isDropAvailableFor(drop))
    // The sets reduce the answers to their distinct values. A board without targets would give an
    // empty set, and so fail as well.
    expect(new Set(isAccepted('board'))).toEqual(new Set([true]))
    expect(new Set([...isAccepted('grid'), ...isAccepted('column')])).toEqual(new Set([false]))
  })
})

// The sheet colors #7F7F7F and #808080 are a single step apart, yet fall on different sides of the
// border between dark and light. Colors are compared as strings, so letter case and the alpha
// digits count.
it.each([
  ['light', '#486AFF', '#ffffff', '#d1daffff', '#000000'],
  ['dark', '#486aff', '#7F7F7F', '#5866A6', '#ffffff'],
  ['light', '#486aff', '#808080', '#727ba0ff', '#ffffff'],
  ['dark', '#123456', '#000000', '#050d16ff', '#ffffff'],
])('a note on a %s sheet with lines of %s over %s is filled with %s', (_look, lineColor, sheetColor, fill, text) => {
  const { fillColor, textColor } = layOutBoard({ lineColor, fillColor: sheetColor }).get('0')!.computedStyle
  expect([fillColor, textColor]).toEqual([fill, text])
})
