/*
 * Supplies the views behind title typing on a topic. Without a title session, the composer places
 * a standby input over the laid-out title of the first selected topic. With one, the topic's
 * content is measured again around the session's text, a node is computed from that content, and
 * its anchor is shifted so the node grows away from its parent. The outcome is a set of preview
 * views, patches that hide the laid-out node, and a text input on top of the preview's title. Each
 * step reads the figure made by the step before, so their order matters.
 */
import { filterNonNullable } from '../../basics/existence'
import { type Point, translate } from '../../basics/geometry/point'
import { zeroSize } from '../../basics/geometry/size'
import { TopicType } from '../../document/vocabulary/topicType'
import {
  computeNodeContentPreferredWidth,
  computeTopicNodeContentWhileEditing,
  type EditedNodeContent,
} from '../../drawing/node/nodeContent'
import { DEFAULT_TITLE_WIDTH, makeTopicTitleTextView } from '../../drawing/node/title'
import { computeTopicNode } from '../../drawing/node/topicNode'
import type { TextEditSession } from '../../editing/context/textEditSession'
import type { TitleTextSpan } from '../../layout/figures/titleText'
import { type TopicContext, topicFigureContext } from '../../layout/figures/topicContext'
import type { TopicNode } from '../../layout/figures/topicNode'
import type { TopicViewAttributes } from '../../layout/figures/topicViewAttributes'
import { absoluteBoundsOfNodeSubview } from '../../layout/queries/figureBounds'
import { placeView } from '../../layout/queries/placedView'
import {
  contrastSourceForTopicText,
  readableColorsForTextBackgrounds,
} from '../../layout/style/colors/readableTitleColors'
import {
  textAttributesFromTitleView,
  textSpansForTitle,
  titleTextAttributesFromStyle,
} from '../../layout/style/text/textStyles'
import { transparentColor } from '../../toolkit/color/rgba'
import type { ViewRecord } from '../../toolkit/view/viewRecord'
import type { SupportingViews } from '../handling/supportingViews'
import { makeOutlineViewFactory, topicOutlineViewConfigurations } from '../supportingViews/outlines'
import { opacityPatchOf } from '../supportingViews/previews'
import {
  standbyInputOver,
  type TextInputViewComposer,
  textInputViewFor,
  titleSessionOf,
  withIdPrefix,
} from './editingViews'

export function makeTextInputViewComposerForTopicTitle(): TextInputViewComposer {
  return input => {
    const { sheetFigure, selection, context, outlineScale } = input
    const session = titleSessionOf(input, 'topic-title')
    // A running session decides the topic even if the selection has moved on. Otherwise the first
    // selected topic is taken, and a selection of another kind leads to null below.
    const topicId = session?.topicId ?? (selection?.kind === 'topics' ? selection.topics[0] : undefined)
    const figure = topicId === undefined ? undefined : sheetFigure.topicFigureByTopicId.get(topicId)
    if (!figure) return null
    if (session)
      return composeTopicTitleEditingViews(topicFigureContext(context, figure.topicId), session, outlineScale)
    // A topic without a measured title view has nothing to lay the standby input over, so the
    // missing value itself is returned.
    const { measuredTitleTextView } = figure.nodeContent
    return (
      measuredTitleTextView &&
      standbyInputOver(measuredTitleTextView, absoluteBoundsOfNodeSubview(figure, measuredTitleTextView.id))
    )
  }
}

/** The topic's node alone is laid out around the typed title. The rest of the map moves only after the commit. */
function composeTopicTitleEditingViews(
  topicContext: TopicContext,
  session: TextEditSession,
  outlineScale: number,
): Partial<SupportingViews> {
  const { topicFigure: figure, sheetFigure } = topicContext
  const spans = textSpansForTitle(session.attributedText ?? [], session.text)
  // These attributes must be in the context before anything is measured, because the measuring
  // below reads the title and its spans from the figure and not from the session.
  const viewAttributes = previewAttributesOf(figure.viewAttributes, session, spans)
  const context = { ...topicContext, topicFigure: { ...figure, viewAttributes } }
  const nodeContent = measureTopicNodeContentForEditing(context)
  const node = computeTopicNode({ ...context, nodeContent })
  const anchorPoint = anchorPointForEditingTopicNode(node.nodeView.width, topicContext)
  // The bounds of the title below are absolute, so the figure must already hold the new content,
  // node and anchor together. With the old anchor, the input would drift away from the preview as
  // the node grows.
  const editingTopicFigure = { ...figure, nodeContent, node, anchorPoint }

  const titleView = nodeContent.measuredTitleTextEditingView
  const { x, y } = absoluteBoundsOfNodeSubview(editingTopicFigure, titleView.id)
  // The flag in the model still holds while a session runs, so the session's own flag ends the
  // unedited state. While it lasts, the laid-out title serves as the placeholder.
  const titleUnedited = figure.modelAttributes.titleUnedited === true && !session.edited
  const outline = makeOutlineViewFactory(topicOutlineViewConfigurations(), outlineScale)(
    `topic-outline:${PREVIEW_PREFIX}${node.nodeView.id}`,
    translate(node.nodeOutlineBounds, anchorPoint),
  )
  // The laid-out node stays in the sheet at opacity 0, and the preview is drawn in its place. The
  // input takes its colours from the original figure, since those in the preview are transparent,
  // and this way the text shows once, in the input. A committed session leaves the input readonly.
  return {
    editingTopicFigure,
    patches: viewsOfNode(figure.node).map(view => opacityPatchOf(view, 0)),
    views: [...viewsOfNode(node).map(view => placeView(withIdPrefix(PREVIEW_PREFIX, view), anchorPoint)), outline],
    textInputView: {
      ...titleView,
      x,
      y,
      content: spans.map(textAttributesFromTitleView),
      textColor: figure.viewAttributes.titleTextColor,
      textBackgroundColor: figure.viewAttributes.titleTextBackgroundColor,
      derivedTextColors: readableColorsForTextBackgrounds(
        spans,
        contrastSourceForTopicText(figure, sheetFigure.viewAttributes),
      ),
      active: true,
      readonly: session.committed === true,
      titleUnedited,
      ...(titleUnedited && { placeholder: figure.viewAttributes.titleText }),
    },
  }
}

/**
 * Sets the ids of the preview's views apart from those of the laid-out node, which are present at
 * the same time and are being hidden by patches.
 */
const PREVIEW_PREFIX = 'topic-title-editing-node-preview_'

/**
 * Used for both the laid-out node and the preview, so whatever is hidden has its counterpart
 * drawn. A node may lack some of these views, and the missing ones are dropped.
 */
function viewsOfNode({ nodeBackgroundView, nodeView, nodeOuterViews }: TopicNode): readonly ViewRecord[] {
  return filterNonNullable([nodeBackgroundView, nodeView, ...nodeOuterViews])
}

/** The node hides what it grows over, and its title takes its room unseen. */
function previewAttributesOf(
  attributes: TopicViewAttributes,
  { text, defaultAttributes = {} }: TextEditSession,
  spans: readonly TitleTextSpan[],
): TopicViewAttributes {
  // A colour with zero alpha counts as no fill, like the pattern 'none'. Either way the preview
  // becomes solid, or the map would show through the node where it grows.
  const hasNoFill = attributes.nodeFillPattern === 'none' || attributes.nodeFillColor.a === 0
  // The order of the spreads matters: the session's default style replaces the topic's, and the
  // transparent colours come last so that no style can bring the text back. Spans lose their own
  // colours for the same reason.
  return {
    ...attributes,
    ...titleTextAttributesFromStyle(defaultAttributes),
    titleText: text,
    attributedTitleText: spans.map(({ titleTextColor: _, titleTextBackgroundColor: __, ...span }) => span),
    titleTextColor: transparentColor(),
    titleTextBackgroundColor: transparentColor(),
    nodeFillPattern: hasNoFill ? 'solid' : attributes.nodeFillPattern,
    nodeFillColor: attributes.nodeBlendedFillColor,
  }
}

function measureTopicNodeContentForEditing(context: TopicContext): EditedNodeContent {
  const { topicId, topicFigure, instruments } = context
  const { viewAttributes, nodeContent } = topicFigure
  const titleTextViewMaxWidth = nodeContent.titleTextViewMaxWidth ?? 0
  // A node whose width is fixed, justified or tied to its shape keeps the present limit for its
  // title. Other nodes get at least the default title width, so a narrow title has room to grow
  // before it wraps.
  const keepsWidth =
    nodeContent.isNodePreferredWidthHardLimit ||
    !!nodeContent.nodeJustifiedWidth ||
    viewAttributes.isNodeShapeProportional
  const titleTextEditingView = makeTopicTitleTextView(
    topicId,
    viewAttributes.titleText,
    viewAttributes.attributedTitleText,
    viewAttributes,
    keepsWidth ? titleTextViewMaxWidth : Math.max(titleTextViewMaxWidth, DEFAULT_TITLE_WIDTH),
  )
  // A title that was never measured counts as zero in size. The old maximum width is handed on
  // only if the node has a preferred width, and otherwise 0 is.
  const measuredTitleTextEditingView = textInputViewFor(
    titleTextEditingView,
    nodeContent.measuredTitleTextView ?? zeroSize,
    nodeContent.nodePreferredWidth ? titleTextViewMaxWidth : 0,
    instruments.measureText,
  )
  // Runs both for the trial widths that the search below asks for and for the final content. The
  // two title views are shared by all these runs, so only the width differs between them.
  const composeAt = (nodeContentPreferredWidth: number | null) =>
    computeTopicNodeContentWhileEditing(context, {
      ...nodeContent,
      nodeContentPreferredWidth,
      titleTextEditingView,
      measuredTitleTextEditingView,
    })
  const preferredWidth = computeNodeContentPreferredWidth(
    context,
    nodeContent,
    width => composeAt(width).nodeContentView,
  )
  // When the search finds no width, the one from the last layout is used again, which may itself
  // be null.
  return composeAt(preferredWidth ?? nodeContent.nodeContentPreferredWidth)
}

/** The side that faces the parent stays in its place. The central topic and floating ones grow to both sides. */
function anchorPointForEditingTopicNode(newWidth: number, context: TopicContext): Point {
  const { topicId, anchorPoint, node, modelAttributes } = context.topicFigure
  const parent = context.parentTopicFigure()
  if (!parent || modelAttributes.topicType === TopicType.Detached) return anchorPoint
  // The anchor moves by half the added width. If a node centred at x 200 grows from 100 to 140,
  // growth is 20: to the right the centre becomes 220 and the left edge stays at 150, to the left
  // it becomes 180 and the right edge stays at 250.
  const growth = (newWidth - node.nodeView.width) / 2
  const growsLeft = parent.layoutFactors.passiveGrowthDirectionForChildTopicById.get(topicId) === 'left'
  return { x: anchorPoint.x + (growsLeft ? -growth : growth), y: anchorPoint.y }
}
