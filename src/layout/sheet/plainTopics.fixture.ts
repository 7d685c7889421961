/*
 * Gives each topic the simplest parts that the layout can work with. The steps build on each
 * other: the title view is measured and becomes the whole content, the content is padded into a
 * box, and the right edge of that box decides where the children go. Each step reads the result of
 * the one before from its context, and the branch also reads the finished branches of the children
 * from the sheet figure.
 */
import { pathForRect } from '../../basics/geometry/path'
import { translate, zeroPoint } from '../../basics/geometry/point'
import { type Rect, rectCenteredAt } from '../../basics/geometry/rect'
import type { TextView } from '../../toolkit/view/viewRecord'
import type { LayoutExtensions } from '../extensions/layoutExtensions'
import type { Branch } from '../figures/branch'
import type { BranchContext, NodeContentContext, NodeContext, TopicContext } from '../figures/topicContext'
import type { TopicNode, TopicNodeContent } from '../figures/topicNode'

/**
 * For tests of the layout alone: every topic is a box around its title, with its children stacked to the right. Takes
 * the place of the structures and drawings, which stand above the layout.
 */
export const plainTopicExtensions: LayoutExtensions = {
  topicExtensions: { expectedText: titleOf, nodeContent: titleContent, node: boxAround, branch: childrenToTheRight },
}

const PADDING = 10
const SPACING = 20

/**
 * Serves both as the expected text and as the view that titleContent measures, so the two have the
 * same id, text and font.
 */
function titleOf({ topicId, topicFigure }: TopicContext): TextView {
  const { transformedTitleText, titleTextFontSize, titleTextFontFamily } = topicFigure.viewAttributes
  return {
    id: `topic-title:${topicId}`,
    type: 'text',
    content: [{ text: transformedTitleText }],
    fontFamily: titleTextFontFamily,
    fontSize: titleTextFontSize,
  }
}

/**
 * Fills in the title and leaves the other views null, so the size of a node follows from its text
 * and the padding alone.
 */
function titleContent(context: NodeContentContext): TopicNodeContent {
  const { topicFigure, instruments } = context
  const titleTextView = titleOf(context)
  // The measured size is spread over the unmeasured view, which is itself returned unchanged
  // beside it.
  const measuredTitleTextView = { ...titleTextView, ...instruments.measureText(titleTextView) }
  return {
    nodeJustifiedWidth: topicFigure.nodeJustification.justifiedNodeWidth ?? null,
    nodePreferredWidth: null,
    nodePreferredWidthSource: 'layout',
    isNodePreferredWidthHardLimit: false,
    nodeContentPreferredWidth: null,
    prefixGroupView: null,
    numberingView: null,
    measuredNumberingView: null,
    taskButtonView: null,
    taskButtonViewTouchHitRegionExpansion: null,
    taskPriorityView: null,
    markerGroupView: null,
    markerViews: new Map(),
    centralGroupView: null,
    imageView: null,
    measuredImageView: null,
    imageNaturalSize: null,
    imageFallbackPlaceholderView: null,
    imageBorderView: null,
    imageGroupView: null,
    webVideoPlayButtonView: null,
    linkPreviewView: null,
    mapLinkPreviewOpenButtonView: null,
    embedView: null,
    embedExportView: null,
    titleTextView,
    measuredTitleTextView,
    titleTextViewMaxWidth: null,
    isTitleTextFolded: false,
    isTitleTextFoldable: false,
    isTitleTextViewExcluded: false,
    shouldHideTextView: false,
    sidesGroupLayoutTopInsert: 0,
    suffixGroupView: null,
    infoButtonView: null,
    infoButtonViewTouchHitRegionExpansion: null,
    subGroupView: null,
    notesView: null,
    taskView: null,
    mainGroupView: null,
    nodeContentView: measuredTitleTextView,
    nodeContentMinimumWidth: measuredTitleTextView.width,
  }
}

/**
 * Works on the content view that titleContent returned, which must already have a width and
 * height.
 */
function boxAround({ topicId, nodeContent }: NodeContext): TopicNode {
  const { width, height } = nodeContent.nodeContentView
  // A text of 30 by 12 gives a box of 50 by 32, which starts at (-25, -16) once it is centered.
  const size = { width: width + 2 * PADDING, height: height + 2 * PADDING }
  const rect: Rect = rectCenteredAt(zeroPoint, size)
  // This path lies around the center, like the connective anchor point. The path of the node shape
  // starts at (0, 0) instead, in the node's own coordinates.
  const path = pathForRect(rect)
  const paddings = { left: PADDING, top: PADDING, right: PADDING, bottom: PADDING }
  return {
    nodeView: {
      id: `topic-node:${topicId}`,
      type: 'group',
      ...rect,
      subviews: [{ ...nodeContent.nodeContentView, x: PADDING, y: PADDING }],
    },
    nodeBackgroundView: null,
    nodeShape: { paddings, path: pathForRect({ x: 0, y: 0, ...size }) },
    nodeMinimumWidth: size.width,
    nodeConnectiveAnchorPoint: zeroPoint,
    nodeConnectiveBoundingPath: path,
    nodeConnectiveBoundingPathExpansion: { left: 0, top: 0, right: 0, bottom: 0 },
    nodeHitTestRegion: rect,
    nodeOutlineBounds: rect,
    labelGroup: null,
    nodeOuterViews: [],
    nodeOuterBounds: rect,
  }
}

function childrenToTheRight({ topicFigure, sheetFigure, node }: BranchContext): Branch {
  const { visibleChildrenTopics, visibleCalloutId } = topicFigure.viewAttributes
  // Every visible child gets an entry at once, so a child that the loop skips for want of a figure
  // still has an offset.
  const offsets = new Map(visibleChildrenTopics.map(id => [id, zeroPoint]))
  const right = node.nodeView.x + node.nodeView.width + SPACING
  // The stack starts at the height of the node's center and grows downwards; it is not centered on
  // the node.
  let top = 0
  for (const id of visibleChildrenTopics) {
    // The bounds come from the child's own branch, so children have to be laid out before their
    // parent.
    const bounds = sheetFigure.topicFigureByTopicId.get(id)?.branch.bounds
    if (!bounds) continue
    const paddings = topicFigure.outerPaddingsForChildTopicById.get(id)
    const margins = topicFigure.marginsForChildTopicById.get(id)
    top += (paddings?.top ?? 0) + (margins?.top ?? 0)
    // The bounds are relative to the child's center, so subtracting their origin puts the top left
    // corner at (right, top). With a node and children of 50 by 32 and no paddings or margins,
    // right is 45, the first child goes to (70, 16) and the next to (70, 68).
    offsets.set(id, translate({ x: right, y: top }, { x: -bounds.x, y: -bounds.y }))
    top += bounds.height + (paddings?.bottom ?? 0) + (margins?.bottom ?? 0) + SPACING
  }
  // The bounds passed on are those of the node alone; the children placed above do not widen them.
  // A callout, where one is visible, goes 100 units up.
  return {
    majorSpacing: SPACING,
    minorSpacing: SPACING,
    arrowSpacing: 0,
    offsetForChildTopicById: offsets,
    calloutOffset: visibleCalloutId === null ? null : { x: 0, y: -100 },
    foldButtonMetrics: null,
    bounds: node.nodeOuterBounds,
  }
}
