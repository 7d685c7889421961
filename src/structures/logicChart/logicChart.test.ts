/*
 * Lays out a small tree whose root has an obsolete logic chart class, and checks that its topics
 * take the current left class and matching navigation.
 */
import { expect, it } from 'vitest'
import { topic } from '../../document/commands/testDocument.fixture'
import { layOutTopics, sheetWith } from '../layOutTopics.fixture'

const LEFT = 'org.korva.ui.logic.left'
const RIGHT = 'org.korva.ui.logic.right'

it('a logic chart with an old class grows as that says, together with all its topics', () => {
  const root = topic('root', topic('a', topic('a1'), topic('a2'))).attrs({
    structureClass: 'org.korva.ui.logic-chart.left',
  })
  const figures = layOutTopics(sheetWith(root))
  for (const id of ['root', 'a', 'a1']) {
    expect(figures.get(id)?.extendedAttributes.structureFamily).toBe('logic-chart')
    expect(figures.get(id)?.supplementaries.effectiveStructureClass).toBe(LEFT)
  }
  expect(figures.get('root')?.supplementaries.availableMinorStructureClasses).toEqual([RIGHT, LEFT])
  const { availableMajorStructureClasses, availableMinorStructureClasses, ...a } = figures.get('a')!.supplementaries
  // Other families may add their classes to this list, so the test looks just for the left class
  // and the absence of the right one. The minor classes come from this family and are compared
  // exactly.
  expect(availableMajorStructureClasses).toContain(LEFT)
  expect(availableMajorStructureClasses).not.toContain(RIGHT)
  expect(availableMinorStructureClasses).toEqual([LEFT])
  expect(a.navigationRules).toEqual({ left: ['firstChild'] })
  expect(a.navigationRulesForChildTopicById.get('a1')).toEqual({
    up: ['prevSibling'],
    down: ['nextSibling'],
    right: ['parent'],
  })
})
