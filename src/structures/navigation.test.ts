/*
 * Runs each pair of growth and sibling directions through both halves of arrow-key navigation: the
 * rules a child gets, and the rule its parent gets.
 */
import { expect, it } from 'vitest'
import { navigationRulesForBranch, navigationRuleToChildren } from './navigation'

it.each([
  ['right', 'down', { up: ['prevSibling'], down: ['nextSibling'], left: ['parent'] }, { right: ['firstChild'] }],
  ['up', 'right', { left: ['prevSibling'], right: ['nextSibling'], down: ['parent'] }, { up: ['firstChild'] }],
  // From the first child, there is no sibling to go up to.
  ['down', 'down', { up: ['prevSibling', 'parent'], down: ['nextSibling'] }, { down: ['firstChild'] }],
  ['down', 'up', { up: ['nextSibling', 'parent'], down: ['prevSibling'] }, { down: ['lastChild'] }],
] as const)(
  'keys around children that lie %s of their topic and run %s',
  (primary, secondary, fromChild, toChildren) => {
    expect(navigationRulesForBranch(['a'], primary, secondary).get('a')).toEqual(fromChild)
    // When siblings run against the growth direction, as in the row with down and up, the last
    // child is the nearest one, so the key leads there.
    expect(navigationRuleToChildren(primary, secondary)).toEqual(toChildren)
  },
)
