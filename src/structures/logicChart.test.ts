/*
 * Checks the logic chart at two levels: as part of a whole layout made by the fixture, and through
 * the bare choice of a side. The layout test starts from an obsolete class on the root and reads
 * family, classes and navigation from the finished figures. The table calls the choice directly
 * and needs no sheet.
 */
import { expect, it } from 'vitest'
import { topic } from '../document/commands/testDocument'
import type { GrowthDirection } from '../toolkit/vocabulary/growthDirection'
import { layOutTopics, sheetWith } from './layOutTopics.fixture'
import { sideForSnappingOffsets } from './logicChart'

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
  // The root may grow to either side, so both classes are offered, right first. Its topic `a`
  // already stands on the left and is offered the left class alone.
  expect(figures.get('root')?.supplementaries.availableMinorStructureClasses).toEqual([RIGHT, LEFT])
  const { availableMajorStructureClasses, availableMinorStructureClasses, ...a } = figures.get('a')!.supplementaries
  expect(availableMajorStructureClasses).toEqual([LEFT])
  expect(availableMinorStructureClasses).toEqual([LEFT])
  expect(a.navigationRules).toEqual({ left: ['firstChild'] })
  expect(a.navigationRulesForChildTopicById.get('a1')).toEqual({
    up: ['prevSibling'],
    down: ['nextSibling'],
    right: ['parent'],
  })
})

// In the fourth row left is preferred and right is not, which outweighs the skeleton's right
// class. In the fifth both are preferred, so the skeleton's left class decides.
it.each<[string | null, GrowthDirection[], GrowthDirection[], string | null, string | null]>([
  ['left', ['left', 'up', 'down'], ['right'], RIGHT, RIGHT],
  [null, ['up', 'down'], ['right'], RIGHT, RIGHT],
  ['right', ['left', 'right'], ['left'], RIGHT, LEFT],
  ['left', ['left', 'right'], ['left', 'up'], null, RIGHT],
  ['left', ['left', 'right'], ['left', 'right'], null, LEFT],
  ['right', ['left', 'right'], [], null, null],
])(
  'goes to %s when %j are allowed and %j preferred, with the classes %s and %s',
  (side, allowed, preferred, user, skeleton) => {
    expect(sideForSnappingOffsets(allowed, preferred, user, skeleton)).toBe(side)
  },
)
