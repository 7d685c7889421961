import { inset, insetsOf } from '../../basics/geometry/insets'
import type { Path } from '../../basics/geometry/path'
import { intersectionsOfPathWithSegment } from '../../basics/geometry/pathIntersections'
import { nearestPointTo, type Point, translate } from '../../basics/geometry/point'
import {
  bottomOf,
  boundsOfPoints,
  leftOf,
  type Rect,
  rectOf,
  rightOf,
  topOf,
  unionOfRects,
  zeroRect,
} from '../../basics/geometry/rect'
import type { Size } from '../../basics/geometry/size'
import type { ViewRecord } from '../../toolkit/view/viewRecord'
import { relativeRectOfSubview } from '../../toolkit/view/viewTree'
import type { BoundaryFigure } from '../figures/boundaryFigure'
import type { TopicFigure } from '../figures/topicFigure'
import type { ZoneFigure } from '../figures/zoneFigure'

/** A figure's own coordinates are relative to its anchor point. */
interface AnchoredFigure {
  readonly anchorPoint: Point
}

type NodeFigure = Pick<TopicFigure, 'anchorPoint' | 'node'>

// All "absolute" rects are in sheet coordinates.

export function absoluteBoundsOfFigure(figure: AnchoredFigure & { readonly bounds: Rect }): Rect {
  return translate(figure.bounds, figure.anchorPoint)
}

export function absoluteBodyBoundsOfFigure(figure: AnchoredFigure & { readonly bodyBounds: Rect }): Rect {
  return translate(figure.bodyBounds, figure.anchorPoint)
}

export function absoluteContentBoundsOfFigure(figure: AnchoredFigure & { readonly contentBounds: Rect }): Rect {
  return translate(figure.contentBounds, figure.anchorPoint)
}

export function absoluteBranchBoundsOf(figure: Pick<TopicFigure, 'anchorPoint' | 'branch'>): Rect {
  return translate(figure.branch.bounds, figure.anchorPoint)
}

export function absoluteBoundsOfTopicNode(figure: NodeFigure): Rect {
  return translate(rectOf(figure.node.nodeView), figure.anchorPoint)
}

export function absoluteBoundsOfBoundary(figure: Pick<BoundaryFigure, 'anchorPoint' | 'bounds'>): Rect {
  return absoluteBoundsOfFigure(figure)
}

export function absoluteBodyBoundsOfBoundary(figure: Pick<BoundaryFigure, 'anchorPoint' | 'body'>): Rect {
  return translate(rectOf(figure.body.bodyView), figure.anchorPoint)
}

export function absoluteTitleBoundsOf(figure: AnchoredFigure & { readonly title: { readonly titleView: Rect } }): Rect {
  return translate(rectOf(figure.title.titleView), figure.anchorPoint)
}

export function absoluteTitleBoundsOfZone(figure: Pick<ZoneFigure, 'anchorPoint' | 'nodeContent'>): Rect {
  const { titleView, nodeView } = figure.nodeContent
  return translate(relativeRectOfSubview(titleView.id, nodeView), figure.anchorPoint)
}

export function absoluteBoundsOfZone(figure: Pick<ZoneFigure, 'anchorPoint' | 'nodeContent' | 'bodyBounds'>): Rect {
  return unionOfRects(absoluteBodyBoundsOfFigure(figure), absoluteTitleBoundsOfZone(figure))
}

/** The rect of one label, or of the sign that stands for the labels without room. */
export function absoluteBoundsOfTopicLabel(figure: NodeFigure, labelId?: string): Rect | null {
  const { labelGroup } = figure.node
  const view = labelId === undefined ? labelGroup?.ellipsisView : labelGroup?.labelViews.get(labelId)
  return view ? translate(rectOfView(view), figure.anchorPoint) : null
}

/** The rect grown by half the width of the figure's border. */
export function borderOuterBounds(
  rect: Rect,
  figure: { readonly viewAttributes: { readonly nodeBorderLineWidth: number } },
): Rect {
  return inset(rect, insetsOf(-figure.viewAttributes.nodeBorderLineWidth / 2))
}

type ContentFigure = Pick<TopicFigure, 'anchorPoint' | 'node' | 'nodeContent'>

export function absoluteBoundsOfTopicImage(figure: ContentFigure): Rect | null {
  const { measuredImageView, imageFallbackPlaceholderView } = figure.nodeContent
  return boundsOfNodeView(figure, measuredImageView ?? imageFallbackPlaceholderView)
}

export function absoluteBoundsOfTopicLinkPreview(figure: ContentFigure): Rect | null {
  const { linkPreviewView, embedView } = figure.nodeContent
  return boundsOfNodeView(figure, linkPreviewView ?? embedView)
}

export function absoluteBoundsOfTopicMapLinkPreviewOpenButton(figure: ContentFigure): Rect | null {
  return boundsOfNodeView(figure, figure.nodeContent.mapLinkPreviewOpenButtonView)
}

export function absoluteBoundsOfTopicInfoButton(figure: ContentFigure): Rect {
  return boundsOfNodeView(figure, figure.nodeContent.infoButtonView) ?? zeroRect
}

export function absoluteBoundsOfTopicWebVideoPlayButton(figure: ContentFigure): Rect {
  return boundsOfNodeView(figure, figure.nodeContent.webVideoPlayButtonView) ?? zeroRect
}

/** The rect of a view inside the topic's node; an unknown id gives the node's origin with size 0. */
export function absoluteBoundsOfNodeSubview(figure: NodeFigure, viewId: string): Rect {
  const { nodeView } = figure.node
  const rect = relativeRectOfSubview(viewId, nodeView)
  return translate(rect, { x: figure.anchorPoint.x + nodeView.x, y: figure.anchorPoint.y + nodeView.y })
}

// The view's record holds its true size; the drawn one may have been scaled down to a part of it.
function boundsOfNodeView(figure: NodeFigure, view: (ViewRecord & Size) | null): Rect | null {
  if (!view) return null
  const { x, y } = absoluteBoundsOfNodeSubview(figure, view.id)
  return { x, y, width: view.width, height: view.height }
}

function rectOfView(view: ViewRecord): Rect {
  return { x: view.x ?? 0, y: view.y ?? 0, width: view.width ?? 0, height: view.height ?? 0 }
}

/** Where a line from the figure's anchor point to a point leaves the figure's outline; null when it stays inside. */
export function connectionPointOnBoundingPath(
  figure: AnchoredFigure & { readonly boundingPath: Path },
  point: Point,
): Point | null {
  const { anchorPoint, boundingPath } = figure
  const target = { x: point.x - anchorPoint.x, y: point.y - anchorPoint.y }
  const crossing = nearestPointTo(target, intersectionsOfPathWithSegment(boundingPath, { x: 0, y: 0 }, target, 0.01))
  return crossing === null ? null : translate(crossing, anchorPoint)
}

/** The parts of a topic that hide what lies beneath it. */
export function opaqueBoundsOfTopic(
  figure: ContentFigure & Pick<TopicFigure, 'viewAttributes' | 'computedStyle'>,
): readonly Rect[] {
  if (figure.viewAttributes.isOutOfScope) return []
  const contents = [absoluteBoundsOfTopicImage(figure), absoluteBoundsOfTopicLinkPreview(figure)].filter(
    rect => rect !== null,
  )
  return figure.computedStyle.fillPattern === 'solid' || contents.length > 0
    ? [absoluteBoundsOfTopicNode(figure), ...contents]
    : []
}

/** Whether something above the topic's own style, such as its structure, fixes the shape. */
export function isShapeClassUserSet(styleCascade: {
  readonly shapeClass: { readonly preUserValue?: string | null }
}): boolean {
  return (styleCascade.shapeClass.preUserValue ?? null) !== null
}

/** The rect grown to whole tiles; a right or bottom edge between two tiles takes in the next one. */
export function computeContentRenderableArea(rect: Rect, tile: number): Rect {
  const x = Math.floor(leftOf(rect) / tile) * tile
  const y = Math.floor(topOf(rect) / tile) * tile
  return {
    x,
    y,
    width: (Math.floor(rightOf(rect) / tile) + 1) * tile - x,
    height: (Math.floor(bottomOf(rect) / tile) + 1) * tile - y,
  }
}

export function boundsOfTriangle(p1: Point, p2: Point, p3: Point, lineWidth: number): Rect {
  return inset(boundsOfPoints(p1, p2, p3), insetsOf(-lineWidth / 2))
}

export function sizedRectAtOrigin({ width, height }: Size): Rect {
  return { x: 0, y: 0, width, height }
}
