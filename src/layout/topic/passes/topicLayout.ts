import { isStructurallyEqual } from '../../../basics/equality'
import { type ExtensionFunction, runExtensionChain } from '../../extensions/extensionChain'
import type { Branch, GrowthConstraints, LayoutFactors } from '../../figures/branch'
import type {
  BranchContext,
  LayoutFactorsContext,
  NodeContentContext,
  NodeContext,
  TopicContext,
  TopicLayout,
} from '../../figures/topicContext'
import type { TopicNode, TopicNodeContent } from '../../figures/topicNode'
import { topicBranchOuterBoundsOf } from './branchBounds'

// What the extensions make of one topic: its directions, its content, the node around that, and the branch.

/** The directions of a topic. A function for the pass in progress wraps those for all passes. */
export function computeLayoutFactors<Context extends LayoutFactorsContext>(
  context: Context,
  functionOfPass?: ExtensionFunction<Context, LayoutFactors>,
): LayoutFactors {
  const forAllPasses = () =>
    runExtensionChain<LayoutFactorsContext, LayoutFactors>(
      context,
      () => defaultLayoutFactors(context.constraints()),
      context.extensions.topicExtensions?.layoutFactors,
    )
  return runExtensionChain(context, forAllPasses, functionOfPass)
}

const NOTHING_FOR_CHILDREN = new Map<string, never>()

function defaultLayoutFactors({
  allowedGrowthDirections,
  preferredGrowthDirections,
}: GrowthConstraints): LayoutFactors {
  return {
    allowedGrowthDirections,
    preferredGrowthDirections,
    primaryGrowthDirection: 'right',
    passiveGrowthDirectionForChildTopicById: NOTHING_FOR_CHILDREN,
    constraintsForChildTopicById: NOTHING_FOR_CHILDREN,
    rangeGrowthDirectionForChildTopicById: NOTHING_FOR_CHILDREN,
  }
}

/** A topic's content as the extensions draw it. */
export function drawTopicNodeContent(context: NodeContentContext): TopicNodeContent {
  return runExtensionChain(context, () => unanswered('nodeContent'), context.extensions.topicExtensions?.nodeContent)
}

/** A topic's node as the extensions draw it around its content. */
export function drawTopicNode(context: NodeContext): TopicNode {
  return runExtensionChain(context, () => unanswered('node'), context.extensions.topicExtensions?.node)
}

/** `formerNode` answers the node as the previous pass has drawn it, before anything of its layout was revised. */
export function reviseTopicLayout<Context extends NodeContentContext>(
  context: Context,
  functionOfPass: ExtensionFunction<Context & BranchContext, Branch> | undefined,
  formerNode: () => TopicNode,
): TopicLayout {
  const nodeContent = drawTopicNodeContent(context)
  const node = isDrawnAlready(context, nodeContent) ? formerNode() : drawTopicNode({ ...context, nodeContent })
  return layoutAround(nodeContent, node, context, functionOfPass)
}

export function layoutAround<Context extends NodeContentContext>(
  nodeContent: TopicNodeContent,
  node: TopicNode,
  context: Context,
  functionOfPass: ExtensionFunction<Context & BranchContext, Branch> | undefined,
): TopicLayout {
  const branchContext = { ...context, nodeContent, node }
  const forAllPasses = () =>
    runExtensionChain<BranchContext, Branch>(
      branchContext,
      () => unanswered('branch'),
      context.extensions.topicExtensions?.branch,
    )
  return { nodeContent, node, branch: runExtensionChain(branchContext, forAllPasses, functionOfPass) }
}

/** Of all that the passes find out, a node depends on its content and the topic's layout factors alone. */
function isDrawnAlready(
  { topicFigure, computedNodeContent, computedLayoutFactors }: NodeContentContext,
  nodeContent: TopicNodeContent,
): boolean {
  return (
    computedNodeContent?.() === nodeContent && isStructurallyEqual(computedLayoutFactors?.(), topicFigure.layoutFactors)
  )
}

// The engine itself draws nothing: the last of the extensions answers for every topic.
function unanswered(name: string): never {
  throw new Error(`No layout extension answers "${name}"`)
}

export function withBranchBounds({ topicFigure, sheetFigure }: TopicContext): TopicLayout {
  const { nodeContent, node, branch } = topicFigure
  const bounds = topicBranchOuterBoundsOf({ sheetFigure, topicFigure, node, branch })
  return { nodeContent, node, branch: { ...branch, bounds } }
}
