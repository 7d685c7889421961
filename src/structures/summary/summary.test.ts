/*
 * Runs whole sheets through the layout to check two things: that a summary topic and its
 * descendants take over the direction of the topics summed up, and that a callout is laid out
 * without anything attached to it.
 */
import { expect, it } from 'vitest'
import { boundary, summary, topic } from '../../document/commands/testDocument.fixture'
import { layOutTopics, sheetWith } from '../layOutTopics.fixture'

const RIGHT = 'org.korva.ui.logic.right'
const LEFT = 'org.korva.ui.logic.left'
const DOWN = 'org.korva.ui.org-chart.down'
const UP = 'org.korva.ui.org-chart.up'
const TREE = 'org.korva.ui.tree.right'

it.each([
  ['the right side of a map', 'org.korva.ui.map', 0, 'right', RIGHT],
  ['the left side of a map', 'org.korva.ui.map', 3, 'left', LEFT],
  ['an org chart', DOWN, 1, 'down', DOWN],
  ['an org chart that grows up', UP, 1, 'up', UP],
] as const)('the summary of topics in %s grows on with them', (_name, structureClass, index, direction, shown) => {
  // The tree class on "sum" itself must have no effect, whereas the same class on its child "tree"
  // must be respected.
  const sum = topic('sum', topic('below', topic('deeper')), topic('tree').attrs({ structureClass: TREE })).attrs({
    structureClass: TREE,
  })
  // The summary covers a single topic, the one at the index: in the map, 0 is on the right and 3
  // on the left.
  const root = topic('root', ...Array.from('abcd', id => topic(id)))
    .attrs({ structureClass })
    .summaries([summary(sum, index, index)])
  const figures = layOutTopics(sheetWith(root))
  for (const id of ['sum', 'below']) {
    const { layoutFactors, supplementaries } = figures.get(id)!
    expect(layoutFactors.primaryGrowthDirection).toBe(direction)
    expect(supplementaries.effectiveStructureClass).toBe(shown)
    expect(supplementaries.availableMinorStructureClasses).toEqual([shown])
  }
  expect(figures.get('sum')?.supplementaries.availableMajorStructureClasses).toEqual([shown])
  // Only the summary topic itself is tied to one major class; those below it may still change
  // theirs.
  expect(figures.get('below')?.supplementaries.availableMajorStructureClasses.length).toBeGreaterThan(1)
  expect(figures.get('tree')?.extendedAttributes.structureFamily).toBe('tree-chart')
})

it('a callout shows nothing but itself', () => {
  const callout = topic('callout', topic('child'))
    .boundaries([boundary('around', 0, 0)])
    .summaries([summary(topic('sum'), 0, 0)])
    .callout(topic('second'))
    .attrs({ structureClass: DOWN, borderLineWidth: '5pt', borderLinePattern: 'dash' })
  const figures = layOutTopics(sheetWith(topic('root').callout(callout)))
  // Child, summary topic and second callout get no figure at all.
  expect([...figures.keys()].sort()).toEqual(['callout', 'root'])
  const { branch, node, supplementaries, computedStyle } = figures.get('callout')!
  expect(branch.bounds).toMatchObject({ width: node.nodeView.width, height: node.nodeView.height })
  expect(supplementaries).toMatchObject({ connectionGroup: null, foldButtonGroup: null, unfoldButtonGroup: null })
  // The border set above, 5pt and dashed, is overruled.
  expect(computedStyle).toMatchObject({ borderLineWidth: '0', borderLinePattern: 'none' })
})
