import { isStructurallyEqual } from '../../../basics/equality'
import { runExtensionChain, tableForGroupsOf } from '../../extensions/extensionChain'
import type { TopicExtensions } from '../../extensions/layoutExtensions'
import type { LayoutFactors } from '../../figures/branch'
import type { TopicContext } from '../../figures/topicContext'
import type { TopicNodeJustification } from '../../figures/topicNode'
import type { ReusabilityHelper } from '../../store/reusability'
import { estimatedNodeWidthsOfBranch, type LevelWidths } from './justification'

/** What the later passes want to know of a topic's branch once it has been estimated. */
export interface TopicEstimate {
  /** Of the topic and the visible children below it, level by level. */
  readonly nodeWidths: readonly LevelWidths[]
  /**
   * Whether another pass would lay the whole branch out just the same, as long as its parent gives it the same
   * constraints. That is so for most branches of most maps.
   */
  readonly isSettled: boolean
  /** In force where the coordinate pass leaves the branch out. */
  readonly nodeJustification: TopicNodeJustification
}

/** The estimates of all visible children must be there already. */
export function computeTopicEstimate(context: TopicContext, store: ReusabilityHelper): TopicEstimate {
  const { topicFigure } = context
  const ofChildren = topicFigure.viewAttributes.visibleChildrenTopics.map(id =>
    store.slotOf('topicEstimate', id).read(),
  )
  return {
    nodeWidths: estimatedNodeWidthsOfBranch(
      topicFigure,
      ofChildren.map(({ nodeWidths }) => nodeWidths),
    ),
    isSettled: ofChildren.every(({ isSettled }) => isSettled) && isTopicSettled(context),
    nodeJustification: { justifiedNodeWidth: null, estimatedNodeWidth: topicFigure.node.nodeView.width },
  }
}

/** Whether a later pass has nothing to do in the branch of a child, given the factors of its parent before and now. */
export function isBranchRepeated(
  topicId: string,
  store: ReusabilityHelper,
  parent?: { readonly before: LayoutFactors; readonly now: LayoutFactors },
): boolean {
  return (
    store.getMember('topicEstimate', topicId, 'isSettled') &&
    isStructurallyEqual(
      parent?.before.constraintsForChildTopicById.get(topicId),
      parent?.now.constraintsForChildTopicById.get(topicId),
    )
  )
}

function isTopicSettled(context: TopicContext): boolean {
  const { viewAttributes } = context.topicFigure
  const hooks = context.extensions.topicExtensions
  return (
    hooks !== undefined &&
    !viewAttributes.requiresNodeWidthJustification &&
    viewAttributes.visibleBoundaries.length === 0 &&
    viewAttributes.allVisibleSubtopics.length === viewAttributes.visibleChildrenTopics.length &&
    runExtensionChain(context, () => false, hooks.isSameInAllPasses) &&
    !hasHooksOfSinglePasses(hooks, context)
  )
}

const HOOKS_OF_SINGLE_PASSES: readonly (keyof TopicExtensions)[] = [
  'estimatedLayoutFactors',
  'coordinatedLayoutFactors',
  'validatedLayoutFactors',
  'estimatedBranch',
  'coordinatedBranch',
  'validatedBranch',
  'coordinatedLayout',
  'validatedLayout',
]

const hooksOfSinglePasses = new WeakMap<TopicExtensions, TopicExtensions>()

/** Tables and grids have such hooks also for topics of other structures that stand in their cells. */
function hasHooksOfSinglePasses(hooks: TopicExtensions, context: TopicContext): boolean {
  let table = hooksOfSinglePasses.get(hooks)
  if (!table) {
    table = Object.fromEntries(HOOKS_OF_SINGLE_PASSES.flatMap(name => (hooks[name] ? [[name, hooks[name]]] : [])))
    hooksOfSinglePasses.set(hooks, table)
  }
  return Object.keys(tableForGroupsOf(table, context)).length > 0
}
