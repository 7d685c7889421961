/*
 * Lays out a grid with trees in its cells and compares the edges of the resulting nodes in sheet
 * coordinates. The first test covers the families given to the topics and the widths they agree
 * on, the second the option that turns this off.
 */
import { expect, it } from 'vitest'
import { leftOf, rightOf } from '../../basics/geometry/rect'
import { topic } from '../../document/commands/testDocument.fixture'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { absoluteBoundsOfTopicNode } from '../../layout/queries/figureBounds'
import { GridStructureClass, TreeChartStructureClass } from '../../toolkit/vocabulary/structureClasses'
import { layOutTopics, sheetWith } from '../layOutTopics.fixture'
import { makeGridStructureExtensions } from './grid'
import type { JustifiedGridOptions } from './justifiedTrees'
import { nodesOfGivenWidth } from './nodesOfGivenWidth.fixture'

const { BranchAlignedLeft } = TreeChartStructureClass

/**
 * Figures are looked up by topic id, which is the title given to each topic here.
 */
function layOutTrees(options?: JustifiedGridOptions): ReadonlyMap<string, TopicFigure> {
  const tree = (id: string, ...children: ReturnType<typeof topic>[]) =>
    topic(id, ...children).attrs({ structureClass: BranchAlignedLeft })
  // No number of columns is set, so the default of two applies and "alone" comes to stand below
  // "tree". The topic "short" asks for an org chart, which the tree around it overrules;
  // "ordinary" lacks the structure class of the trees and stays outside the alignment.
  const grid = topic(
    'grid',
    tree(
      'tree',
      topic('parent', topic('leaf')),
      topic('short').attrs({ structureClass: 'org.korva.ui.org-chart.down' }),
    ),
    tree('neighbor', topic('a rather long parent', topic('far leaf'))),
    tree('alone'),
    topic('ordinary', topic('child')),
  ).attrs({ structureClass: GridStructureClass.TopTitle })
  return layOutTopics(sheetWith(grid), nodesOfGivenWidth, makeGridStructureExtensions(options))
}

it('trees in the cells of a grid fill their columns, with one width for every level', () => {
  const figures = layOutTrees()
  const nodeOf = (id: string) => absoluteBoundsOfTopicNode(figures.get(id)!)
  const familyOf = (id: string) => figures.get(id)?.extendedAttributes.structureFamily
  expect(familyOf('tree')).toBe('justified-tree-chart-of-grid')
  expect(familyOf('short')).toBe('justified-logic-chart-of-grid')
  expect(familyOf('child')).toBe('logic-chart')

  // Both topics are on the same level but in different columns, so the longer title has to widen
  // the shorter one across cells.
  expect(nodeOf('parent').width).toBe(nodeOf('a rather long parent').width)
  const [left, right] = [leftOf(nodeOf('tree')), rightOf(nodeOf('tree'))]
  expect([leftOf(nodeOf('alone')), rightOf(nodeOf('alone'))]).toEqual([left, right])
  // The last topics of both rows must end at the edge of the cell's topic, however deep they are.
  // These edges are sums of offsets and widths, hence the tolerance.
  expect(rightOf(nodeOf('leaf'))).toBeCloseTo(right)
  expect(rightOf(nodeOf('short'))).toBeCloseTo(right)
  expect(leftOf(nodeOf('short'))).toBeCloseTo(leftOf(nodeOf('parent')))
})

it('they are ordinary tree charts where that is switched off', () => {
  const figures = layOutTrees({ disablesAlignedGridStructure: true })
  expect(figures.get('tree')?.extendedAttributes.structureFamily).toBe('tree-chart')
  expect(figures.get('short')?.extendedAttributes.structureFamily).toBe('org-chart')
})
