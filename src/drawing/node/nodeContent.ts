import { runExtensionChain } from '../../layout/extensions/extensionChain'
import type { NodeContentContext, NodeContentWidthContext, TopicContext } from '../../layout/figures/topicContext'
import type {
  NodeCentralContent,
  NodeSubContent,
  NodeWidthPlan,
  TopicNodeContent,
} from '../../layout/figures/topicNode'
import { assertExists } from '../../toolkit/basics/existence'
import { type Size, sizeOf } from '../../toolkit/geometry/size'
import type { TextView } from '../../toolkit/view/viewRecord'
import { type CentralContentOptions, composeTopicCentralContent } from './centralContent'
import { VERTICAL_GAP } from './gaps'
import { composeTopicSuffixContent } from './infoButton'
import { layoutTopicMainRow } from './mainRow'
import { computePlainContentWidth } from './plainShape'
import { composeTopicPrefixContent } from './prefix/prefixContent'
import { stackViewsVertically } from './stacking'
import { makeTopicSubContentGroup } from './subContent/subContentGroup'

/** A larger width counts as this one. */
const MAXIMUM_CUSTOM_WIDTH = 3000

/** A topic's own drawing without its outline: the main row, and what stands below it. */
export function computeTopicNodeContent(context: NodeContentContext): TopicNodeContent {
  const plan = planNodeWidth(context)
  // Of all that the passes find out, the content depends on its width alone.
  const formerContent = context.computedNodeContent?.()
  if (formerContent && isSamePlan(plan, formerContent)) return formerContent

  // These don't depend on the width, which shapes look for by trial.
  const sides = { ...composeTopicPrefixContent(context), ...composeTopicSuffixContent(context) }
  const composeAt = (nodeContentPreferredWidth: number | null) =>
    composeContent(context, {
      nodeContentPreferredWidth,
      prefixGroupView: sides.prefixGroupView,
      suffixGroupView: sides.suffixGroupView,
      forceToRevealTitleTextArea: false,
    })

  const widthContext: NodeContentWidthContext = {
    ...context,
    nodePreferredWidth: plan.nodePreferredWidth,
    nodePreferredWidthSource: plan.nodePreferredWidthSource,
    measureNodeContent: (width): Size => sizeOf(composeAt(width).nodeContentView),
  }
  const nodeContentPreferredWidth = runExtensionChain(
    widthContext,
    () => computePlainContentWidth(widthContext),
    context.extensions.topicExtensions?.nodeContentPreferredWidth,
  )
  return { ...plan, nodeContentPreferredWidth, ...sides, ...composeAt(nodeContentPreferredWidth) }
}

/** A topic's content with the title that is being edited, which has its own size. */
export interface EditedNodeContent extends TopicNodeContent {
  readonly titleTextEditingView: TextView
  readonly measuredTitleTextEditingView: TextView & Size
}

export function computeTopicNodeContentWhileEditing(
  context: TopicContext,
  content: EditedNodeContent,
): EditedNodeContent {
  return { ...content, ...composeContent(context, { ...content, forceToRevealTitleTextArea: true }) }
}

type WidthPlan = Omit<NodeWidthPlan, 'nodeContentPreferredWidth'>

function isSamePlan(a: WidthPlan, b: WidthPlan): boolean {
  return (
    a.nodePreferredWidth === b.nodePreferredWidth &&
    a.nodePreferredWidthSource === b.nodePreferredWidthSource &&
    a.nodeJustifiedWidth === b.nodeJustifiedWidth &&
    a.isNodePreferredWidthHardLimit === b.isNodePreferredWidthHardLimit
  )
}

/** How wide the node should be: as the structure asks, else as its level, else as the user has set it. */
function planNodeWidth({ topicFigure }: TopicContext): WidthPlan {
  const { nodeJustification, layoutFactors, viewAttributes, extendedAttributes } = topicFigure
  const keepsOwnWidth = extendedAttributes.isPlaceholderTopic && extendedAttributes.placeholderTopicIgnoresJustification
  const nodeJustifiedWidth = keepsOwnWidth ? null : (nodeJustification.justifiedNodeWidth ?? null)
  const customWidth = viewAttributes.nodeCustomWidth
    ? Math.min(viewAttributes.nodeCustomWidth, MAXIMUM_CUSTOM_WIDTH)
    : null
  const layoutWidth = layoutFactors.nodeMinWidth ?? nodeJustifiedWidth
  return {
    nodeJustifiedWidth,
    nodePreferredWidth: layoutWidth ?? customWidth,
    nodePreferredWidthSource: layoutWidth === null && customWidth !== null ? 'custom' : 'layout',
    isNodePreferredWidthHardLimit: customWidth !== null,
  }
}

type ComposedContent = NodeCentralContent &
  NodeSubContent &
  Pick<TopicNodeContent, 'mainGroupView' | 'nodeContentView' | 'nodeContentMinimumWidth'>

function composeContent(context: TopicContext, options: CentralContentOptions): ComposedContent {
  const { topicId, topicFigure } = context
  const central = composeTopicCentralContent(context, options)
  const mainGroupView = layoutTopicMainRow(topicId, topicFigure.viewAttributes, { ...options, ...central })
  const sub = makeTopicSubContentGroup(context, { topicMainContentWidth: mainGroupView?.width ?? 0 })
  // The title always has a group, even where it takes no room.
  const nodeContentView = assertExists(
    stackViewsVertically([{ view: mainGroupView, gap: VERTICAL_GAP }, { view: sub.subGroupView }], {
      id: `topic-content:${topicId}`,
    }),
  )
  return {
    ...central,
    ...sub,
    mainGroupView,
    nodeContentView,
    nodeContentMinimumWidth: nodeContentView.minimumWidth,
  }
}
