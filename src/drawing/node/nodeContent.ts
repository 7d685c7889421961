/*
 * Works out a topic's content in steps: a plan for the node's width, the prefix and suffix, the
 * preferred content width, then a last composition at that width. `computeTopicNodeContent` hands
 * back the former content while the plan is unchanged. Otherwise the prefix and suffix are made
 * once, whereas `composeContent` runs again for every width a shape tries through
 * `measureNodeContent`. `computeTopicNodeContentWhileEditing` skips both the plan and the width
 * search and composes anew from the content it is given. Nothing is remembered here between calls:
 * a former result arrives through the context.
 */
import { requireValue } from '../../basics/existence'
import { type Size, sizeOf } from '../../basics/geometry/size'
import { runExtensionChain } from '../../layout/extensions/extensionChain'
import type { NodeContentContext, NodeContentWidthContext, TopicContext } from '../../layout/figures/topicContext'
import type {
  NodeCentralContent,
  NodePrefixContent,
  NodeSubContent,
  NodeSuffixContent,
  NodeWidthPlan,
  TopicNodeContent,
} from '../../layout/figures/topicNode'
import type { TextView } from '../../toolkit/view/viewRecord'
import { type CentralContentOptions, composeTopicCentralContent } from './centralContent'
import { VERTICAL_GAP } from './gaps'
import { composeTopicSuffixContent } from './infoButton'
import { layoutTopicMainRow } from './mainRow'
import { computePlainContentWidth } from './plainShape'
import { composeTopicPrefixContent } from './prefix/prefixContent'
import { type StackView, stackViewsVertically } from './stacking'
import { makeTopicSubContentGroup } from './subContent/subContentGroup'

/** A larger width counts as this one. */
const MAXIMUM_CUSTOM_WIDTH = 3000

/** A topic's own drawing without its outline: the main row, and what stands below it. */
export function computeTopicNodeContent(context: NodeContentContext): TopicNodeContent {
  const plan = planNodeWidth(context)
  // Of all that the passes find out, the content depends on its width alone.
  const formerContent = context.computedNodeContent?.()
  // The former object itself is returned, so callers can compare by identity. Its
  // `nodeContentPreferredWidth` can't take part in the comparison, because it is found only
  // further down, from the plan.
  if (formerContent && isSamePlan(plan, formerContent)) return formerContent

  // These don't depend on the width, which shapes look for by trial.
  const prefix = composeTopicPrefixContent(context)
  const suffix = composeTopicSuffixContent(context)
  // Each call composes the central part, the main row and the sub content afresh. The prefix and
  // suffix groups are shared between the calls, so composing must not change them.
  const composeAt = (nodeContentPreferredWidth: number | null): ComposedContent =>
    composeContent(context, {
      nodeContentPreferredWidth,
      prefixGroupView: prefix.prefixGroupView,
      suffixGroupView: suffix.suffixGroupView,
      forceToRevealTitleTextArea: false,
    })
  // A trial passes on just the outer view, as the search needs no more than a size.
  const nodeContentPreferredWidth = computeNodeContentPreferredWidth(
    context,
    plan,
    width => composeAt(width).nodeContentView,
  )
  // The compositions made during the search are dropped. This one, at the width finally chosen,
  // supplies the views, so the result holds even if the last width tried was a different one.
  return joinContent(plan, nodeContentPreferredWidth, prefix, suffix, composeAt(nodeContentPreferredWidth))
}

/** How wide the content should be for the node to get its preferred width. Shapes try widths out with `composeAt`. */
export function computeNodeContentPreferredWidth(
  context: TopicContext,
  plan: WidthPlan,
  composeAt: (nodeContentPreferredWidth: number | null) => Size,
): number | null {
  const widthContext = contentWidthContext(context, plan, width => {
    // The count has to be read before composing, since composing is what may add tasks.
    const countOfTasks = context.instruments.pendingTasks()
    const size = sizeOf(composeAt(width))
    // More pending tasks than before mean that this composition has started some, so the caller
    // gets null instead of the size. With 2 tasks before and 3 after, the answer is null; with 2
    // and 2 it is the size.
    return context.instruments.pendingTasks() > countOfTasks ? null : size
  })
  // The plain rectangle's width is passed as a function, so it is computed only if the chain calls
  // for it. It reads the same context as the extensions do.
  return runExtensionChain(
    widthContext,
    () => computePlainContentWidth(widthContext),
    context.extensions.topicExtensions?.nodeContentPreferredWidth,
  )
}

/** A topic's content with the title that is being edited, which has its own size. */
export interface EditedNodeContent extends TopicNodeContent {
  readonly titleTextEditingView: TextView
  readonly measuredTitleTextEditingView: TextView & Size
}

/**
 * Composes the content again around the title being edited. The plan, the preferred content width,
 * the prefix and the suffix are taken over from `content` as they are, so typing sets off no new
 * width search.
 */
export function computeTopicNodeContentWhileEditing(
  context: TopicContext,
  content: EditedNodeContent,
): EditedNodeContent {
  // `content` doubles as the options: it already carries the preferred width and both side groups.
  // The flag comes after the spread so that nothing in `content` can override it.
  const { central, sub, mainGroupView, nodeContentView } = composeContent(context, {
    ...content,
    forceToRevealTitleTextArea: true,
  })
  const { minimumWidth: nodeContentMinimumWidth } = nodeContentView
  // The order matters: the fresh central and sub parts must follow `content` to replace their
  // former values. The minimum width is set again too, as it belongs to the new outer view.
  return { ...content, ...central, ...sub, mainGroupView, nodeContentView, nodeContentMinimumWidth }
}

/**
 * The part of the plan that is known before any content has been composed.
 */
type WidthPlan = Omit<NodeWidthPlan, 'nodeContentPreferredWidth'>

/**
 * Compares all four members of `WidthPlan`. A member added to the type has to be added here as
 * well, or a change in it would leave the former content in use.
 */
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
  // A placeholder topic can opt out of the width shared by justified nodes. This leaves
  // `nodeMinWidth` and the custom width in force.
  const keepsOwnWidth = extendedAttributes.isPlaceholderTopic && extendedAttributes.placeholderTopicIgnoresJustification
  // Undefined becomes null here, which the strict comparison with null further down relies on.
  const nodeJustifiedWidth = keepsOwnWidth ? null : (nodeJustification.justifiedNodeWidth ?? null)
  // A custom width of 0 counts as none, like a missing one. 5000 becomes 3000.
  const customWidth = viewAttributes.nodeCustomWidth
    ? Math.min(viewAttributes.nodeCustomWidth, MAXIMUM_CUSTOM_WIDTH)
    : null
  const layoutWidth = layoutFactors.nodeMinWidth ?? nodeJustifiedWidth
  // The hard limit follows from a custom width being set, even where the layout's width wins. With
  // a custom width of 400 and a `nodeMinWidth` of 200, the node prefers 200 from 'layout', with a
  // hard limit. Without the 200 it prefers 400 from 'custom'. With neither, it prefers null from
  // 'layout', with no hard limit.
  return {
    nodeJustifiedWidth,
    nodePreferredWidth: layoutWidth ?? customWidth,
    nodePreferredWidthSource: layoutWidth === null && customWidth !== null ? 'custom' : 'layout',
    isNodePreferredWidthHardLimit: customWidth !== null,
  }
}

interface ComposedContent {
  readonly central: NodeCentralContent
  readonly sub: NodeSubContent
  readonly mainGroupView: StackView | null
  readonly nodeContentView: StackView
}

/**
 * The order of the steps is fixed: the main row needs the central content, and the sub content
 * needs the width of the finished row. `options` also brings the prefix and suffix groups that the
 * row sets beside the central one.
 */
function composeContent(context: NodeContentContext, options: CentralContentOptions): ComposedContent {
  const { topicId, topicFigure } = context
  const central = composeTopicCentralContent(context, options)
  const mainGroupView = layoutTopicMainRow(topicId, topicFigure.viewAttributes, options, central)
  // Without a main row the sub content is told a width of 0.
  const sub = makeTopicSubContentGroup(context, { topicMainContentWidth: mainGroupView?.width ?? 0 })
  // The title always has a group, even where it takes no room.
  const nodeContentView = requireValue(
    stackViewsVertically([{ view: mainGroupView, gap: VERTICAL_GAP }, { view: sub.subGroupView }], {
      id: `topic-content:${topicId}`,
    }),
  )
  return { central, sub, mainGroupView, nodeContentView }
}

// Every topic of a map goes through the next two. They name all members, which is many times faster than spreading.

function contentWidthContext(
  context: TopicContext,
  { nodePreferredWidth, nodePreferredWidthSource }: WidthPlan,
  measureNodeContent: NodeContentWidthContext['measureNodeContent'],
): NodeContentWidthContext {
  return {
    input: context.input,
    sheetFigure: context.sheetFigure,
    instruments: context.instruments,
    extensions: context.extensions,
    outdatedSheetFigureRef: context.outdatedSheetFigureRef,
    topicId: context.topicId,
    topicFigure: context.topicFigure,
    parentTopicFigure: context.parentTopicFigure,
    layoutIntent: context.layoutIntent,
    nodePreferredWidth,
    nodePreferredWidthSource,
    measureNodeContent,
  }
}

/**
 * Puts the plan, the sides and the composed parts together into one flat record. A new member of
 * `TopicNodeContent` has to be named here too; the return type makes the compiler complain about a
 * required one that is left out.
 */
function joinContent(
  plan: WidthPlan,
  nodeContentPreferredWidth: number | null,
  prefix: NodePrefixContent,
  suffix: NodeSuffixContent,
  { central, sub, mainGroupView, nodeContentView }: ComposedContent,
): TopicNodeContent {
  return {
    mainGroupView,
    nodeJustifiedWidth: plan.nodeJustifiedWidth,
    nodePreferredWidth: plan.nodePreferredWidth,
    nodePreferredWidthSource: plan.nodePreferredWidthSource,
    isNodePreferredWidthHardLimit: plan.isNodePreferredWidthHardLimit,
    nodeContentPreferredWidth,
    prefixGroupView: prefix.prefixGroupView,
    numberingView: prefix.numberingView,
    measuredNumberingView: prefix.measuredNumberingView,
    taskButtonView: prefix.taskButtonView,
    taskButtonViewTouchHitRegionExpansion: prefix.taskButtonViewTouchHitRegionExpansion,
    taskPriorityView: prefix.taskPriorityView,
    markerGroupView: prefix.markerGroupView,
    markerViews: prefix.markerViews,
    centralGroupView: central.centralGroupView,
    imageView: central.imageView,
    measuredImageView: central.measuredImageView,
    imageNaturalSize: central.imageNaturalSize,
    imageFallbackPlaceholderView: central.imageFallbackPlaceholderView,
    imageBorderView: central.imageBorderView,
    imageGroupView: central.imageGroupView,
    webVideoPlayButtonView: central.webVideoPlayButtonView,
    linkPreviewView: central.linkPreviewView,
    mapLinkPreviewOpenButtonView: central.mapLinkPreviewOpenButtonView,
    embedView: central.embedView,
    embedExportView: central.embedExportView,
    titleTextView: central.titleTextView,
    measuredTitleTextView: central.measuredTitleTextView,
    titleTextViewMaxWidth: central.titleTextViewMaxWidth,
    isTitleTextFolded: central.isTitleTextFolded,
    isTitleTextFoldable: central.isTitleTextFoldable,
    isTitleTextViewExcluded: central.isTitleTextViewExcluded,
    shouldHideTextView: central.shouldHideTextView,
    sidesGroupLayoutTopInsert: central.sidesGroupLayoutTopInsert,
    suffixGroupView: suffix.suffixGroupView,
    infoButtonView: suffix.infoButtonView,
    infoButtonViewTouchHitRegionExpansion: suffix.infoButtonViewTouchHitRegionExpansion,
    subGroupView: sub.subGroupView,
    notesView: sub.notesView,
    taskView: sub.taskView,
    nodeContentView,
    nodeContentMinimumWidth: nodeContentView.minimumWidth,
  }
}
