/*
 * Turns a shape, which is described from the node's own top left corner, into positions around the
 * topic's anchor point. `nodeGeometryOf` looks in the run's map first and calls
 * `computeNodeGeometry` only if the shape is new there or its content size or border width
 * differs. The result is then stored under the shape object, replacing the former entry.
 */
import { type Insets, insetsOf } from '../../basics/geometry/insets'
import { mapPathPoints, type Path } from '../../basics/geometry/path'
import type { Point } from '../../basics/geometry/point'
import type { Rect } from '../../basics/geometry/rect'
import { expandSize, type Size } from '../../basics/geometry/size'
import { vectorFor } from '../../basics/geometry/vector'
import { oneForEachRun, type RunContext } from '../../layout/figures/runContext'
import type { NodeShapeDescription, PreferredConnectionPoints } from '../../layout/figures/topicNode'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'

/** Where a node lies around its topic's anchor point, and where lines meet it. */
export interface NodeGeometry {
  readonly contentSize: Size
  readonly borderWidth: number
  readonly rect: Rect
  readonly connectiveAnchorPoint: Point
  /** These two are relative to the connective anchor point. */
  readonly connectiveBoundingPath: Path
  readonly connectionPoints: PreferredConnectionPoints
  /** How far lines stay away from the outline. */
  readonly expansion: Insets
}

/** Topics that share their outline share this too. */
export function nodeGeometryOf(
  context: Pick<RunContext, 'sheetFigure'>,
  shape: NodeShapeDescription,
  contentSize: Size,
  borderWidth: number,
): NodeGeometry {
  const geometryByShape = geometriesOfRun(context)
  // The key is the shape object itself, so two equal shapes in separate objects don't share an
  // entry. A shape must not be changed once it has been used here.
  const known = geometryByShape.get(shape)
  const { width, height } = contentSize
  // The sizes are compared by value, because the same size may arrive in another object.
  if (known?.contentSize.width === width && known.contentSize.height === height && known.borderWidth === borderWidth) {
    return known
  }
  const geometry = computeNodeGeometry(shape, contentSize, borderWidth)
  geometryByShape.set(shape, geometry)
  return geometry
}

const geometriesOfRun = oneForEachRun(() => new Map<NodeShapeDescription, NodeGeometry>())

function computeNodeGeometry(shape: NodeShapeDescription, contentSize: Size, borderWidth: number): NodeGeometry {
  const { paddings } = shape
  // With paddings of 10 on every side and a content of 100 × 40, the centre is at 60, 30. Uneven
  // paddings move it away from the middle of the node.
  const contentCenter = { x: paddings.left + contentSize.width / 2, y: paddings.top + contentSize.height / 2 }
  const anchor = shape.preferredAnchorPoint ?? contentCenter
  const connectiveAnchor = shape.preferredConnectiveAnchorPoint ?? contentCenter
  const fromConnectiveAnchor = (point: Point): Point => vectorFor(point, connectiveAnchor)
  const { width, height } = expandSize(contentSize, paddings)
  // In that example, without preferred anchors, the rect starts at -60, -30 and measures 120 × 60.
  // Half the border is the default expansion because a line is drawn centred on its path: of a
  // border of 4, 2 lie outside.
  return {
    contentSize,
    borderWidth,
    rect: { x: 0 - anchor.x, y: 0 - anchor.y, width, height },
    connectiveAnchorPoint: vectorFor(connectiveAnchor, anchor),
    connectiveBoundingPath: mapPathPoints(fromConnectiveAnchor)(shape.connectiveBoundingPath ?? shape.path),
    connectionPoints: mapConnectionPoints(shape.preferredConnectionPoints, fromConnectiveAnchor),
    expansion: shape.boundingPathExpansion ?? insetsOf(borderWidth / 2),
  }
}

function mapConnectionPoints(
  points: PreferredConnectionPoints = {},
  map: (point: Point) => Point,
): PreferredConnectionPoints {
  // A direction the shape doesn't name stays absent rather than undefined, and a shape without any
  // points yields an empty object.
  const mapped: { [Direction in LinearGrowthDirection]?: Point } = {}
  if (points.left) mapped.left = map(points.left)
  if (points.right) mapped.right = map(points.right)
  if (points.up) mapped.up = map(points.up)
  if (points.down) mapped.down = map(points.down)
  return mapped
}
