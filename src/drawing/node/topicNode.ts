/*
 * Wraps the laid-out content of a topic in its shape and returns the node's views together with
 * the bounds and anchor data that connections need. The steps build on each other: labels inside
 * the node enlarge the paddings, the paddings go into the shape, shape and content size give the
 * geometry, and its rect places the views. Labels outside the node need that rect and so come
 * last.
 */
import { filterNonNullable } from '../../basics/existence'
import type { Insets } from '../../basics/geometry/insets'
import { translate } from '../../basics/geometry/point'
import { bottomOf, type Rect, rightOf, unionOfRects } from '../../basics/geometry/rect'
import { sizeOf } from '../../basics/geometry/size'
import { runExtensionChain } from '../../layout/extensions/extensionChain'
import type { NodeContext, NodeShapeContext } from '../../layout/figures/topicContext'
import type { DecorativeShape, NodeShapeDescription, PlacedGroupView, TopicNode } from '../../layout/figures/topicNode'
import type { TopicViewAttributes } from '../../layout/figures/topicViewAttributes'
import { computeNodeBackground, computeNodeBorder } from '../../layout/topic/node/shapeViews'
import type { ShapeView, ViewRecord } from '../../toolkit/view/viewRecord'
import { shapeViewForLine } from '../../toolkit/view/viewTree'
import { labelGroupAt, layoutTopicLabelGroup } from './labels/labelRows'
import { nodeGeometryOf } from './nodeGeometry'
import { computePlainNodeShape } from './plainShape'

export function identifierOfTopicNodeView(topicId: string): string {
  return `topic-node:${topicId}`
}

/** Puts a topic's content into its shape. */
export function computeTopicNode(context: NodeContext): TopicNode {
  const { topicId, topicFigure, nodeContent } = context
  const { viewAttributes, extendedAttributes } = topicFigure
  const { nodeContentView, nodeContentMinimumWidth } = nodeContent

  const contentRect: Rect = { x: 0, y: 0, width: nodeContentView.width, height: nodeContentView.height }
  // Labels inside the node are laid out against the content at 0, 0, because the node's place
  // isn't known yet and depends on the paddings they cause. They are moved to their final place
  // further down.
  const innerLabelGroup = viewAttributes.includesLabelGroupInNode ? layoutTopicLabelGroup(context, contentRect) : null
  const nodeContentSize = sizeOf(nodeContentView)
  const nodeShape = computeTopicNodeShape({
    ...context,
    nodeContentSize,
    nodeBasePaddings: innerLabelGroup
      ? paddingsAroundLabels(viewAttributes.nodeBasePaddings, contentRect, innerLabelGroup.bounds)
      : viewAttributes.nodeBasePaddings,
  })
  const { paddings } = nodeShape
  // Has to follow the shape, whose paddings and path decide where the node lies around the anchor
  // point.
  const geometry = nodeGeometryOf(context, nodeShape, nodeContentSize, viewAttributes.nodeBorderLineWidth)
  const { rect } = geometry

  const backgroundLine = computeNodeBackground(context, nodeShape.path)
  const backgroundView =
    backgroundLine &&
    shapeViewForLine(`topic-node-background:${topicId}`, backgroundLine, viewAttributes.nodeFillColor, 0)
  // A shape may bring a separate path for its border; otherwise the border follows the same
  // outline as the background. If no line comes back, the view is left out.
  const borderLine = computeNodeBorder(context, nodeShape.borderPath ?? nodeShape.path)
  const borderView =
    borderLine &&
    shapeViewForLine(
      `topic-node-border:${topicId}`,
      borderLine,
      viewAttributes.nodeBorderLineColor,
      viewAttributes.nodeBorderLineWidth,
    )
  const { isNodeBackgroundViewIsolated } = viewAttributes
  // The group takes its place from the rect, while its subviews count from the group's own corner,
  // so the content sits at the left and top paddings. Spreading false adds nothing, which leaves
  // topics other than placeholders without an opacity.
  const nodeView: PlacedGroupView = {
    id: identifierOfTopicNodeView(topicId),
    type: 'group',
    x: rect.x,
    y: rect.y,
    width: rect.width,
    height: rect.height,
    minimumWidth: nodeContentMinimumWidth + paddings.left + paddings.right,
    subviews: filterNonNullable([
      isNodeBackgroundViewIsolated ? null : backgroundView,
      borderView,
      { ...nodeContentView, x: paddings.left, y: paddings.top },
      ...decorativeViewsOf(topicId, nodeShape, viewAttributes),
    ]),
    ...(extendedAttributes.isPlaceholderTopic && { opacity: extendedAttributes.placeholderTopicNodeOpacity }),
  }

  // Moves the inner labels from the content's coordinates to those of the node: with a rect at x
  // -38 and a left padding of 8 they shift by -30. Outer labels are laid out against the whole
  // node instead.
  const labelGroup = viewAttributes.includesLabelGroupInNode
    ? innerLabelGroup && labelGroupAt(innerLabelGroup, { x: rect.x + paddings.left, y: rect.y + paddings.top })
    : layoutTopicLabelGroup(context, rect)
  return {
    nodeView,
    nodeBackgroundView: isNodeBackgroundViewIsolated && backgroundView ? translate(backgroundView, rect) : null,
    nodeShape,
    nodeMinimumWidth: nodeContentMinimumWidth + paddings.left + paddings.right,
    nodeConnectiveAnchorPoint: geometry.connectiveAnchorPoint,
    nodeConnectiveBoundingPath: geometry.connectiveBoundingPath,
    nodeConnectiveBoundingPathExpansion: geometry.expansion,
    nodePreferredConnectionPoints: geometry.connectionPoints,
    nodeHitTestRegion: rect,
    nodeOutlineBounds: rect,
    labelGroup,
    nodeOuterViews: labelGroup
      ? filterNonNullable([...labelGroup.labelViews.values(), labelGroup.ellipsisView])
      : NO_VIEWS,
    nodeOuterBounds: labelGroup ? unionOfRects(rect, labelGroup.bounds) : rect,
  }
}

/**
 * One shared array, so that nodes without labels return the same empty list in each run.
 */
const NO_VIEWS: readonly ViewRecord[] = []

/** Keeps room for labels that reach beyond the content. */
function paddingsAroundLabels(paddings: Insets, contentRect: Rect, labelBounds: Rect): Insets {
  // Content 100 wide with labels reaching to 130 adds 30 on the right; labels that end within the
  // content add 0. Left and top stay as they are, so the content doesn't move inside the node.
  return {
    left: paddings.left,
    top: paddings.top,
    right: paddings.right + Math.max(0, rightOf(labelBounds) - rightOf(contentRect)),
    bottom: paddings.bottom + Math.max(0, bottomOf(labelBounds) - bottomOf(contentRect)),
  }
}

export function computeTopicNodeShape(context: NodeShapeContext): NodeShapeDescription {
  // The plain shape is the end of the chain and is computed only when reached: an extension that
  // doesn't call next() replaces it altogether.
  return runExtensionChain(context, () => computePlainNodeShape(context), context.extensions.topicExtensions?.nodeShape)
}

function decorativeViewsOf(
  topicId: string,
  { decorativeShapes = [] }: NodeShapeDescription,
  attributes: Pick<TopicViewAttributes, 'nodeBorderLineWidth' | ColorKey>,
): readonly ShapeView[] {
  // The index is part of the id, so a shape has to list its decorations in a stable order for them
  // to keep their ids. colorSource is taken out, as it only selects the color and isn't part of
  // the line.
  return decorativeShapes.map(({ colorSource, ...line }, index) =>
    shapeViewForLine(
      `topic-node-decorative-${index}:${topicId}`,
      line,
      attributes[COLOR_KEYS[colorSource]],
      attributes.nodeBorderLineWidth,
    ),
  )
}

type ColorKey = 'nodeFillColor' | 'nodeBorderLineColor' | 'connectionLineColor'

/**
 * Being a record over all color sources, this fails to compile when a source is added without a
 * key. Each key has to be a ColorKey too, which the attributes of decorativeViewsOf are picked by.
 */
const COLOR_KEYS: Readonly<Record<DecorativeShape['colorSource'], ColorKey>> = {
  fillColor: 'nodeFillColor',
  borderLineColor: 'nodeBorderLineColor',
  connectionLineColor: 'connectionLineColor',
}
