/*
 * Lays out small sheets whole and checks what an org chart reports about itself against where its
 * children end up. The first test nests a topic with two children under a root of varying class,
 * so that the root's limits on direction and the topic's own class both come into play. The second
 * looks at a lone root.
 */
import { expect, it } from 'vitest'
import { topic } from '../../document/commands/testDocument.fixture'
import { layOutTopics, sheetWith } from '../layOutTopics.fixture'

const DOWN = 'org.korva.ui.org-chart.down'
const UP = 'org.korva.ui.org-chart.up'
const RIGHT = 'org.korva.ui.logic.right'

// The third row asks for DOWN under a root that grows up and still gets UP, as only one direction
// is open there. Under the logic chart both are open, so the class of the child decides.
it.each([
  { of: 'a chart that grows down', root: DOWN, child: null, shown: DOWN, minor: [DOWN] },
  { of: 'a chart that grows up', root: UP, child: null, shown: UP, minor: [UP] },
  { of: 'a chart that grows up, whatever its own class,', root: UP, child: DOWN, shown: UP, minor: [UP] },
  { of: 'a logic chart', root: RIGHT, child: UP, shown: UP, minor: [DOWN, UP] },
])('a child of $of is $shown', ({ root, child, shown, minor }) => {
  const a = topic('a', topic('first'), topic('second')).attrs({ structureClass: child })
  const figures = layOutTopics(sheetWith(topic('root', a).attrs({ structureClass: root })))
  const { supplementaries, layoutFactors, branch } = figures.get('a')!
  expect(supplementaries.effectiveStructureClass).toBe(shown)
  expect(supplementaries.availableMajorStructureClasses).toContain(shown)
  expect(supplementaries.availableMinorStructureClasses).toEqual(minor)
  const direction = shown === UP ? 'up' : 'down'
  expect(layoutFactors.primaryGrowthDirection).toBe(direction)
  expect(supplementaries.navigationRules).toEqual({ [direction]: ['firstChild'] })

  // Two children are needed to tell a row from a column: x must rise while y stays equal.
  const [first, second] = [...branch.offsetForChildTopicById.values()]
  expect(first!.x).toBeLessThan(second!.x)
  expect(first!.y).toBe(second!.y)
  // Offsets count downwards, so children above their topic have a negative y.
  expect(Math.sign(first!.y)).toBe(shown === UP ? -1 : 1)
})

it('is offered to other topics in one form', () => {
  const { supplementaries } = layOutTopics(sheetWith(topic('root'))).get('root')!
  expect(supplementaries.availableMajorStructureClasses).toContain(DOWN)
  expect(supplementaries.availableMajorStructureClasses).not.toContain(UP)
})
