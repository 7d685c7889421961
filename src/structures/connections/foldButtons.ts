/*
 * Places the button that folds or unfolds a branch and builds its views, hit area and connection
 * points. The metrics come first and are stored with the branch; the two group makers read them
 * from there and return null when the button is hidden or has no metrics. Fold and unfold buttons
 * share the position but differ in radius and content, the latter showing the number of hidden
 * topics. Views inside a button use the coordinates of its frame, while hover views and hit areas
 * use those of the topic.
 */
import { pathForOval } from '../../basics/geometry/path'
import type { Point } from '../../basics/geometry/point'
import { bottomOf, boundsOfPoints, type Rect, rectCenteredAt, rectOf } from '../../basics/geometry/rect'
import { rememberingLast } from '../../basics/remembering'
import type { FoldButtonGroup, FoldButtonMetrics, UnfoldButtonGroup } from '../../layout/figures/branch'
import type { BranchContext, TopicContext } from '../../layout/figures/topicContext'
import type { TopicNode } from '../../layout/figures/topicNode'
import { assertLinearGrowthDirection, transposerForGrowthDirection } from '../../layout/queries/growthDirections'
import { connectionPointOnNode, foldButtonCenterBelow } from '../../layout/topic/connections/connectionPoints'
import type { Rgba } from '../../toolkit/color/rgba'
import { FontWeight, TextAlignment } from '../../toolkit/text/textEnums'
import type { GroupView, ShapeView, TextView } from '../../toolkit/view/viewRecord'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'

/** Answers the centre of the button, given where the branch line leaves the node. */
export type FoldingPointFunction = (
  connectionStartPoint: Point,
  node: TopicNode,
  direction: LinearGrowthDirection,
  distance: number,
) => Point

/**
 * A structure can move its button with its own function; without one, foldButtonCenterBelow
 * decides.
 */
export interface FoldButtonMetricsOptions {
  readonly computeCustomTopicFoldingPoint?: FoldingPointFunction
}

/** Where the topic's fold or unfold button sits; null for a topic without one. */
export function computeFoldButtonMetrics(
  { topicFigure, node }: Pick<BranchContext, 'topicFigure' | 'node'>,
  { computeCustomTopicFoldingPoint = foldButtonCenterBelow }: FoldButtonMetricsOptions = {},
): FoldButtonMetrics | null {
  const { isUnfoldButtonVisible, isFoldButtonVisible, unfoldButtonRadius, foldButtonRadius, foldingPointDistance } =
    topicFigure.viewAttributes
  // This return has to stay ahead of the direction check: a topic that grows radially and has no
  // button never reaches the assertion.
  if (!isUnfoldButtonVisible && !isFoldButtonVisible) return null
  const orientation = assertLinearGrowthDirection(topicFigure.layoutFactors.primaryGrowthDirection)
  const connectionStartPoint = connectionPointOnNode(node, orientation)
  const offset = computeCustomTopicFoldingPoint(connectionStartPoint, node, orientation, foldingPointDistance)
  // The unfold button has precedence should both flags be set. For a fold button at (-62, 0) with
  // radius 6, the bounds start at (-68, -6) and are 12 wide and high.
  const bounds = squareAround(offset, isUnfoldButtonVisible ? unfoldButtonRadius : foldButtonRadius)
  return { orientation, offset, connectionStartPoint, bounds }
}

/** The button that folds the branch of a finished topic. */
export function makeFoldButtonGroup({ topicId, topicFigure, sheetFigure }: TopicContext): FoldButtonGroup | null {
  const { isFoldButtonVisible, foldButtonRadius, connectionLineColor } = topicFigure.viewAttributes
  // The metrics are taken from the finished branch instead of being computed again, so a
  // structure's own folding point holds here too. A branch with null metrics has no button even if
  // the flag is set.
  const metrics = isFoldButtonVisible ? topicFigure.branch.foldButtonMetrics : null
  if (metrics === null) return null
  const background = sheetFigure.viewAttributes.mapBlendedBackgroundColor
  // The frame is built anew from the radius of this kind of button; the bounds in the metrics
  // follow the unfold button when that one is visible.
  const frame = squareAround(metrics.offset, foldButtonRadius)
  const { foldButtonView, foldButtonHoverView } = foldButtonViews(topicId, frame, connectionLineColor, background)
  return {
    foldButtonView,
    foldButtonHoverView,
    foldButtonHitArea: hitAreaOf(metrics, topicFigure.node, foldButtonRadius),
    foldButtonConnectionStartPoint: metrics.connectionStartPoint,
    foldButtonConnectionEndPoint: metrics.offset,
  }
}

/** The button that stands for the hidden topics of a folded branch. */
export function makeUnfoldButtonGroup(context: TopicContext): UnfoldButtonGroup | null {
  const { topicFigure } = context
  const { isUnfoldButtonVisible, unfoldButtonRadius } = topicFigure.viewAttributes
  const metrics = isUnfoldButtonVisible ? topicFigure.branch.foldButtonMetrics : null
  if (metrics === null) return null
  // The line ends at the centre of the button, not at its rim; lineToUnfoldButton draws between
  // these two points.
  return {
    ...unfoldButtonViews(context, squareAround(metrics.offset, unfoldButtonRadius)),
    unfoldButtonHitArea: hitAreaOf(metrics, topicFigure.node, unfoldButtonRadius),
    unfoldButtonConnectionStartPoint: metrics.connectionStartPoint,
    unfoldButtonConnectionEndPoint: metrics.offset,
  }
}

/** The visible circle is smaller than the area of the button. */
export const FOLD_BUTTON_INNER_RADIUS_RATIO = 0.75
const HOVER_OPACITY = 0.15

export function foldButtonViews(
  topicId: string,
  frame: Rect,
  lineColor: Rgba,
  background: Rgba | null,
): Pick<FoldButtonGroup, 'foldButtonView' | 'foldButtonHoverView'> {
  const { x, y, width, height } = frame
  // A frame 12 wide has a half width of 6, so the drawn circle gets a radius of 4.5.
  const radius = (width / 2) * FOLD_BUTTON_INNER_RADIUS_RATIO
  const subviews = [circleView(`topic-fold-button-background:${topicId}`, frame, radius, background, lineColor)]
  // The circle is a subview and needs no position of its own, while the hover disc stands beside
  // the group and therefore carries the frame itself.
  return {
    foldButtonView: { id: `topic-fold-button:${topicId}`, type: 'group', subviews, x, y, width, height },
    foldButtonHoverView: filledCircleView(`topic-fold-button-hover:${topicId}`, frame, radius, lineColor),
  }
}

export function unfoldButtonViews(
  context: TopicContext,
  frame: Rect,
): Pick<UnfoldButtonGroup, 'unfoldButtonView' | 'unfoldButtonHoverView'> {
  const { topicId, topicFigure, sheetFigure } = context
  const { connectionLineColor } = topicFigure.viewAttributes
  const { mapBlendedBackgroundColor } = sheetFigure.viewAttributes
  // Here the circle fills the whole frame, unlike that of the fold button, to leave room for the
  // number. The same value is the centre of the text within the group: for a radius of 8 that is
  // (8, 8).
  const radius = frame.width / 2
  const circleId = `topic-unfold-button-background:${topicId}`
  const unfoldButtonView: GroupView = {
    id: `topic-unfold-button:${topicId}`,
    type: 'group',
    subviews: [
      circleView(circleId, frame, radius, mapBlendedBackgroundColor, connectionLineColor),
      unfoldCountTextView(context, { x: radius, y: radius }),
    ],
    ...frame,
  }
  return {
    unfoldButtonView,
    unfoldButtonHoverView: filledCircleView(`topic-unfold-button-hover:${topicId}`, frame, radius, connectionLineColor),
  }
}

/** A circle with an outline in the middle of a frame, in the coordinates of that frame. */
export function circleView(
  id: string,
  frame: Rect,
  radius: number,
  fillColor: Rgba | null,
  strokeColor: Rgba,
): ShapeView {
  // There is no position in this view: the path is centred at half the width and height, so the
  // view belongs inside a group that has the frame.
  return { id, type: 'shape', path: circleIn(frame, radius), fillColor, strokeColor, lineWidth: 1 }
}

/** A faint disc that lies over a button while the pointer is on it. */
export function filledCircleView(id: string, frame: Rect, radius: number, color: Rgba): ShapeView {
  // The opacity replaces that of the given color, however transparent the line itself may be.
  const fillColor = { ...color, a: HOVER_OPACITY }
  const { x, y, width, height } = frame
  const path = circleIn(frame, radius)
  return { id, type: 'shape', path, fillColor, strokeColor: null, lineWidth: 0, x, y, width, height }
}

/** Nearly all buttons of a map are of one size, and share their circle. */
const circleAround = rememberingLast((x: number, y: number, radius: number) => pathForOval({ x, y }, radius))

function circleIn({ width, height }: Rect, radius: number): ShapeView['path'] {
  // The position of the frame is left out on purpose: the path depends on the size and the radius
  // alone, so buttons in different places can use the same remembered circle.
  return circleAround(width / 2, height / 2, radius)
}

/** From here on the number has no room in the button. */
const UNFOLD_COUNT_LIMIT = 99
const MANY_TOPICS = '···'

/**
 * The limit itself is still written out: 99 gives '99', and 100 gives the dots.
 */
export function unfoldCountText(countOfHiddenTopics: number): string {
  return countOfHiddenTopics > UNFOLD_COUNT_LIMIT ? MANY_TOPICS : String(countOfHiddenTopics)
}

/**
 * The font is chosen by comparing the text with the dots, so the larger, heavier type goes with
 * them and the smaller, lighter one with a number.
 */
export function unfoldCountTextView({ topicId, topicFigure, instruments }: TopicContext, center: Point): TextView {
  // The count includes the topic itself.
  const text = unfoldCountText(topicFigure.stats.aggregatedCountOfTopics - 1)
  const view: TextView = {
    id: `topic-unfold-button-text:${topicId}`,
    type: 'text',
    content: [{ text }],
    fontFamily: topicFigure.viewAttributes.unfoldButtonFontFamily,
    ...(text === MANY_TOPICS
      ? { fontSize: 12, fontWeight: FontWeight.Medium }
      : { fontSize: 10, fontWeight: FontWeight.Light }),
    textColor: topicFigure.viewAttributes.connectionLineColor,
    textAlignment: TextAlignment.Center,
  }
  // The text is measured with its final font before it gets a frame, as the size depends on the
  // font. A text of 10 by 12 around (8, 8) is then placed at (3, 2).
  const { width, height } = instruments.measureText(view)
  return { ...view, ...rectCenteredAt(center, { width, height }) }
}

/** Reaches from the edge of the node to beyond the button, so that a finger need not hit the small circle. */
export function foldButtonHitArea(
  nodeOuterBounds: Rect,
  connectionStartPoint: Point,
  center: Point,
  radius: number,
  direction: LinearGrowthDirection,
): Rect {
  // The work is done in a frame turned so that the branch grows downwards; one calculation thus
  // serves all four directions, and rRect turns the result back.
  const frame = transposerForGrowthDirection(direction)
  const start = frame.tPoint(connectionStartPoint)
  // The farther of the node's outer edge and the start of the line counts, so the added strip
  // begins outside the node even where its outer bounds reach past the start.
  const edge = Math.max(bottomOf(frame.tRect(rectOf(nodeOuterBounds))), start.y)
  const { x, y } = frame.tPoint(center)
  const reach = 1.5 * radius
  // The edge point can extend the square around the button but never trims it. For a button at -62
  // with a reach of 9 and the edge at -50, the square ends at -53 and is stretched by 3, which
  // closes the gap to the node.
  return frame.rRect(
    boundsOfPoints({ x: x - reach, y: y - reach }, { x: x + reach, y: y + reach }, { x: start.x, y: edge }),
  )
}

/**
 * The radius is passed in and not derived from the metrics, so that both kinds of button get an
 * area that fits their own size.
 */
function hitAreaOf(metrics: FoldButtonMetrics, { nodeOuterBounds }: TopicNode, radius: number): Rect {
  const { connectionStartPoint, offset, orientation } = metrics
  return foldButtonHitArea(nodeOuterBounds, connectionStartPoint, offset, radius, orientation)
}

function squareAround(center: Point, radius: number): Rect {
  return rectCenteredAt(center, { width: 2 * radius, height: 2 * radius })
}
