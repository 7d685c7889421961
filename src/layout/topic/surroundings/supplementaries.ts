import { NONE } from '../../../basics/lists'
import { makeLazyPropertyRecord, type PropertyRules } from '../../extensions/lazyPropertyRecord'
import type { NavigationRules } from '../../figures/branch'
import type { TopicContext } from '../../figures/topicContext'
import type { TopicSupplementaries } from '../../figures/topicFigure'
import { topicSnapPoints } from './snapPoints'

/** What surrounds a laid-out topic. */
export function computeTopicSupplementaries(context: TopicContext): TopicSupplementaries {
  return makeLazyPropertyRecord(context, 'supplementaries', rules, context.extensions.topicExtensions?.supplementaries)
}

const RIGHT_LOGIC_CHART = 'org.korva.ui.logic.right'
const MINOR_STRUCTURE_CLASSES: readonly string[] = [RIGHT_LOGIC_CHART]
const NO_RULES: NavigationRules = {}
const NO_RULES_FOR_CHILDREN: ReadonlyMap<string, NavigationRules> = new Map()
const isDropAvailable = (): boolean => true

const rules: PropertyRules<TopicContext, 'supplementaries', TopicSupplementaries> = {
  effectiveStructureClass: () => RIGHT_LOGIC_CHART,
  availableMajorStructureClasses: ({ extensions }) => extensions.registeredTopicStructureClasses ?? NONE,
  availableMinorStructureClasses: () => MINOR_STRUCTURE_CLASSES,
  availableSubMinorStructureClasses: () => NONE,
  // Buttons and branch lines are drawn by extensions.
  foldButtonGroup: () => null,
  unfoldButtonGroup: () => null,
  connectionGroup: () => null,
  backgroundViews: () => NONE,
  foregroundViews: () => NONE,
  dropTargets: () => NONE,
  navigationRules: () => NO_RULES,
  navigationRulesForChildTopicById: () => NO_RULES_FOR_CHILDREN,
  topicRangeConstraints: () => NONE,
  extendedSupplementaries: () => null,
  computeAvailableTopicSnapPoints: () => topicSnapPoints,
  ignoresChildrenTopicsForTopicSnapping: () => false,
  isDropAvailableFor: () => isDropAvailable,
}
