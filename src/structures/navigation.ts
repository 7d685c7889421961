import type { TopicExtensions } from '../layout/extensions/layoutExtensions'
import type { NavigationMove, NavigationRules } from '../layout/figures/branch'
import { mergeListMaps, oppositeGrowthDirection } from '../layout/queries/growthDirections'
import type { LinearGrowthDirection } from '../toolkit/vocabulary/growthDirection'
import { primaryDirectionOf } from './dropping/dropTargets'
import type { answeringFor } from './structureFamily'

/** In which direction the children of a topic that grows in the given direction follow one another. */
export type SecondaryDirectionRule = (primary: LinearGrowthDirection) => LinearGrowthDirection

/** Leads the arrow keys from a topic to its children, through them, and back. */
export function navigationThroughChildren(
  inFamily: ReturnType<typeof answeringFor>,
  secondaryDirectionFor: SecondaryDirectionRule,
): TopicExtensions['supplementaries'] {
  return {
    navigationRules: inFamily(context => {
      const primary = primaryDirectionOf(context)
      return navigationRuleToChildren(primary, secondaryDirectionFor(primary))
    }),
    navigationRulesForChildTopicById: inFamily(context => {
      const primary = primaryDirectionOf(context)
      const { visibleChildrenTopics } = context.topicFigure.viewAttributes
      return navigationRulesForBranch(visibleChildrenTopics, primary, secondaryDirectionFor(primary))
    }),
  }
}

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
