import { runExtensionChain } from '../../layout/extensions/extensionChain'
import type { NodeContext, NodeShapeContext } from '../../layout/figures/topicContext'
import type { TopicViewAttributes } from '../../layout/figures/topicFigure'
import type {
  DecorativeShape,
  NodeShapeDescription,
  PlacedGroupView,
  PreferredConnectionPoints,
  TopicNode,
} from '../../layout/figures/topicNode'
import { computeNodeBackground, computeNodeBorder } from '../../layout/topic/node/shapeViews'
import { filterNonNullable } from '../../toolkit/basics/existence'
import { type Insets, insetsOf } from '../../toolkit/geometry/insets'
import { mapPathPoints } from '../../toolkit/geometry/path'
import { type Point, translate } from '../../toolkit/geometry/point'
import { bottomOf, type Rect, rightOf, unionOfRects } from '../../toolkit/geometry/rect'
import { expandSize, sizeOf } from '../../toolkit/geometry/size'
import { differenceOfPoints } from '../../toolkit/geometry/vector'
import type { ShapeView, ViewRecord } from '../../toolkit/view/viewRecord'
import { shapeViewForLine } from '../../toolkit/view/viewTree'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import { labelGroupAt, layoutTopicLabelGroup } from './labels/labelRows'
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
  const innerLabelGroup = viewAttributes.includesLabelGroupInNode ? layoutTopicLabelGroup(context, contentRect) : null
  const nodeShape = computeTopicNodeShape({
    ...context,
    nodeContentSize: sizeOf(nodeContentView),
    nodeBasePaddings: innerLabelGroup
      ? paddingsAroundLabels(viewAttributes.nodeBasePaddings, contentRect, innerLabelGroup.bounds)
      : viewAttributes.nodeBasePaddings,
  })
  const { paddings, preferredAnchorPoint, preferredConnectiveAnchorPoint } = nodeShape
  const contentCenter = {
    x: paddings.left + nodeContentView.width / 2,
    y: paddings.top + nodeContentView.height / 2,
  }
  const anchor = preferredAnchorPoint ?? contentCenter
  const connectiveAnchor = preferredConnectiveAnchorPoint ?? contentCenter
  const { width, height } = expandSize(sizeOf(nodeContentView), paddings)
  const rect: Rect = { x: 0 - anchor.x, y: 0 - anchor.y, width, height }

  const backgroundLine = computeNodeBackground(context, nodeShape.path)
  const backgroundView =
    backgroundLine &&
    shapeViewForLine(`topic-node-background:${topicId}`, backgroundLine, viewAttributes.nodeFillColor, 0)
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
  const nodeView: PlacedGroupView = {
    id: identifierOfTopicNodeView(topicId),
    type: 'group',
    x: rect.x,
    y: rect.y,
    width,
    height,
    minimumWidth: nodeContentMinimumWidth + paddings.left + paddings.right,
    subviews: filterNonNullable([
      isNodeBackgroundViewIsolated ? null : backgroundView,
      borderView,
      { ...nodeContentView, x: paddings.left, y: paddings.top },
      ...decorativeViewsOf(topicId, nodeShape, viewAttributes),
    ]),
    ...(extendedAttributes.isPlaceholderTopic && { opacity: extendedAttributes.placeholderTopicNodeOpacity }),
  }

  const labelGroup = viewAttributes.includesLabelGroupInNode
    ? innerLabelGroup && labelGroupAt(innerLabelGroup, { x: rect.x + paddings.left, y: rect.y + paddings.top })
    : layoutTopicLabelGroup(context, rect)
  const fromConnectiveAnchor = (point: Point): Point => differenceOfPoints(point, connectiveAnchor)
  return {
    nodeView,
    nodeBackgroundView: isNodeBackgroundViewIsolated && backgroundView ? translate(backgroundView, rect) : null,
    nodeShape,
    nodeMinimumWidth: nodeContentMinimumWidth + paddings.left + paddings.right,
    nodeConnectiveAnchorPoint: differenceOfPoints(connectiveAnchor, anchor),
    nodeConnectiveBoundingPath: mapPathPoints(fromConnectiveAnchor)(nodeShape.connectiveBoundingPath ?? nodeShape.path),
    nodeConnectiveBoundingPathExpansion:
      nodeShape.boundingPathExpansion ?? insetsOf(viewAttributes.nodeBorderLineWidth / 2),
    nodePreferredConnectionPoints: mapConnectionPoints(nodeShape.preferredConnectionPoints, fromConnectiveAnchor),
    nodeHitTestRegion: rect,
    nodeOutlineBounds: rect,
    labelGroup,
    nodeOuterViews: labelGroup
      ? filterNonNullable([...labelGroup.labelViews.values(), labelGroup.ellipsisView])
      : NO_VIEWS,
    nodeOuterBounds: labelGroup ? unionOfRects(rect, labelGroup.bounds) : rect,
  }
}

const NO_VIEWS: readonly ViewRecord[] = []

/** Keeps room for labels that reach beyond the content. */
function paddingsAroundLabels(paddings: Insets, contentRect: Rect, labelBounds: Rect): Insets {
  return {
    left: paddings.left,
    top: paddings.top,
    right: paddings.right + Math.max(0, rightOf(labelBounds) - rightOf(contentRect)),
    bottom: paddings.bottom + Math.max(0, bottomOf(labelBounds) - bottomOf(contentRect)),
  }
}

export function computeTopicNodeShape(context: NodeShapeContext): NodeShapeDescription {
  return runExtensionChain(context, () => computePlainNodeShape(context), context.extensions.topicExtensions?.nodeShape)
}

function decorativeViewsOf(
  topicId: string,
  { decorativeShapes = [] }: NodeShapeDescription,
  attributes: Pick<TopicViewAttributes, 'nodeBorderLineWidth' | ColorKey>,
): readonly ShapeView[] {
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

const COLOR_KEYS: Readonly<Record<DecorativeShape['colorSource'], ColorKey>> = {
  fillColor: 'nodeFillColor',
  borderLineColor: 'nodeBorderLineColor',
  connectionLineColor: 'connectionLineColor',
}

function mapConnectionPoints(
  points: PreferredConnectionPoints = {},
  map: (point: Point) => Point,
): PreferredConnectionPoints {
  const mapped: { [Direction in LinearGrowthDirection]?: Point } = {}
  if (points.left) mapped.left = map(points.left)
  if (points.right) mapped.right = map(points.right)
  if (points.up) mapped.up = map(points.up)
  if (points.down) mapped.down = map(points.down)
  return mapped
}
