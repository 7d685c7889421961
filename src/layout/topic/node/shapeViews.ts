import type { Path } from '../../../basics/geometry/path'
import type { LineDrawing } from '../../../toolkit/view/viewRecord'
import { runExtensionChain } from '../../extensions/extensionChain'
import type { NodeBackgroundContext, NodeBorderContext, TopicContext } from '../../figures/topicContext'

/** What a table sets to draw a cell in the manner of a topic's node. */
export type NodeDrawingOverrides = Omit<NodeBackgroundContext, keyof TopicContext | 'nodeBackgroundPath'>

/** How the topic's fill pattern fills a path; null draws nothing. */
export function computeNodeBackground(
  context: TopicContext,
  nodeBackgroundPath: Path,
  overrides?: NodeDrawingOverrides,
): LineDrawing | null {
  const hookContext: NodeBackgroundContext = { ...context, ...overrides, nodeBackgroundPath }
  return runExtensionChain(
    hookContext,
    () => ({ kind: 'fill', path: nodeBackgroundPath }),
    context.extensions.topicExtensions?.nodeBackground,
  )
}

/** How the topic's border pattern draws a path; null draws nothing. */
export function computeNodeBorder(
  context: TopicContext,
  nodeBorderPath: Path,
  overrides?: NodeDrawingOverrides,
): LineDrawing | null {
  const hookContext: NodeBorderContext = { ...context, ...overrides, nodeBorderPath }
  return runExtensionChain(
    hookContext,
    () => ({ kind: 'stroke', path: nodeBorderPath }),
    context.extensions.topicExtensions?.nodeBorder,
  )
}
