import type { NavigationRules } from '../layout/figures/branch'
import { mergeListMaps, oppositeGrowthDirection } from '../layout/queries/growthDirections'
import type { LinearGrowthDirection } from '../toolkit/vocabulary/growthDirection'

/** Where the arrow keys lead from each child of a topic: along its siblings, and back to the parent. */
export function navigationRulesForBranch(
  children: readonly string[],
  primary: LinearGrowthDirection,
  secondary: LinearGrowthDirection,
): ReadonlyMap<string, NavigationRules> {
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
  return { [primary]: [secondary === oppositeGrowthDirection(primary) ? 'lastChild' : 'firstChild'] }
}
