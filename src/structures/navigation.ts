import type { NavigationMove, NavigationRules } from '../layout/figures/branch'
import { mergeListMaps, oppositeGrowthDirection } from '../layout/queries/growthDirections'
import type { LinearGrowthDirection } from '../toolkit/vocabulary/growthDirection'

const NO_CHILDREN: ReadonlyMap<string, NavigationRules> = new Map()

/** Where the arrow keys lead from each child of a topic: along its siblings, and back to the parent. */
export function navigationRulesForBranch(
  children: readonly string[],
  primary: LinearGrowthDirection,
  secondary: LinearGrowthDirection,
): ReadonlyMap<string, NavigationRules> {
  if (children.length === 0) return NO_CHILDREN
  const towardsSiblings: NavigationRules = {
    [secondary]: ['nextSibling'],
    [oppositeGrowthDirection(secondary)]: ['prevSibling'],
  }
  const towardsParent: NavigationRules = { [oppositeGrowthDirection(primary)]: ['parent'] }
  const rules = mergeListMaps(towardsSiblings, towardsParent)
  return new Map(children.map(id => [id, rules]))
}

/** Where the arrow keys lead from a topic to its children: to the nearest one. */
export function navigationRuleToChildren(
  primary: LinearGrowthDirection,
  secondary: LinearGrowthDirection,
): NavigationRules {
  return (secondary === oppositeGrowthDirection(primary) ? TO_LAST_CHILD : TO_FIRST_CHILD)[primary]
}

const TO_FIRST_CHILD = rulesByDirection('firstChild')
const TO_LAST_CHILD = rulesByDirection('lastChild')

function rulesByDirection(move: NavigationMove): Readonly<Record<LinearGrowthDirection, NavigationRules>> {
  return { left: { left: [move] }, right: { right: [move] }, up: { up: [move] }, down: { down: [move] } }
}
