/*
 * Turns the figure of one relationship into views, in two steps. The title is measured first and
 * its padded box is centered on the zero point. The line and arrows are then drawn along the
 * route, gathered in a group and, where the title is shown, clipped with the title's box. The
 * figure must therefore hold its route, anchor point and title before the connection views are
 * made. Both results are placed relative to the anchor point, while the drawings inside keep the
 * coordinates of the route.
 */
import { filterNonNullable } from '../../basics/existence'
import type { Insets } from '../../basics/geometry/insets'
import { pathForRect } from '../../basics/geometry/path'
import { translate, zeroPoint } from '../../basics/geometry/point'
import { boundsOfRects, rectCenteredAt, rectOf } from '../../basics/geometry/rect'
import { invertVector } from '../../basics/geometry/vector'
import { ensureVisibleTextContent } from '../../toolkit/text/textSpan'
import type { LineDrawing, ShapeView } from '../../toolkit/view/viewRecord'
import { boundsOfShapeView, shapeViewForLine } from '../../toolkit/view/viewTree'
import type { LayoutInstruments } from '../engine/instruments'
import { runExtensionChain } from '../extensions/extensionChain'
import type { RelationshipContext } from '../figures/elementContexts'
import type { RelationshipConnection, RelationshipFigure, RelationshipTitle } from '../figures/relationshipFigure'
import { drawByPattern } from '../style/patternDrawing'
import { titleTextViewOf } from '../style/text/titleStyle'

const MAXIMUM_TITLE_WIDTH = 300
const TITLE_PADDINGS: Insets = { left: 2, top: 5, right: 2, bottom: 5 }

/** The title, centered on the anchor point. Editing lays out the typed title with it, too. */
export function relationshipTitleLayout({
  relationshipId,
  relationshipFigure: { viewAttributes },
  instruments,
}: {
  readonly relationshipId: string
  /**
   * Only the view attributes are asked for, so a title can be laid out before there is a route or
   * an anchor point.
   */
  readonly relationshipFigure: Pick<RelationshipFigure, 'viewAttributes'>
  readonly instruments: Pick<LayoutInstruments, 'measureText'>
}): RelationshipTitle {
  // An empty transformed title counts as missing here, because `||` passes over empty strings as
  // well as null, and the fallback text takes its place.
  const titleTextView = titleTextViewOf(
    `relationship-title-text:${relationshipId}`,
    viewAttributes,
    MAXIMUM_TITLE_WIDTH,
    viewAttributes.transformedTitleText || viewAttributes.fallbackTitleText,
  )
  // The text that is measured goes through ensureVisibleTextContent, but the measured view keeps
  // the content of titleTextView and takes only the width and height from the result.
  const { width, height } = instruments.measureText(ensureVisibleTextContent(titleTextView))
  const measuredTitleTextView = { ...titleTextView, width, height }
  // A text of 100 by 20 gets a box of 104 by 30, which starts at (-52, -15), with the text at (2,
  // 5) inside it.
  const { left, top, right, bottom } = TITLE_PADDINGS
  return {
    titleTextView,
    measuredTitleTextView,
    titlePaddings: TITLE_PADDINGS,
    titleView: {
      id: `relationship-title:${relationshipId}`,
      type: 'group',
      subviews: [{ ...measuredTitleTextView, x: left, y: top }],
      ...rectCenteredAt(zeroPoint, { width: left + width + right, height: top + height + bottom }),
    },
  }
}

/** The line with its arrows. A shown title cuts the line away beneath it. */
export function relationshipConnectionViews(context: RelationshipContext): RelationshipConnection {
  const { relationshipId, relationshipFigure, extensions } = context
  const { viewAttributes, route, anchorPoint, title } = relationshipFigure
  const hooks = extensions.relationshipExtensions
  const connectionLine = drawByPattern(context, { kind: 'stroke', path: route.path }, hooks?.connectionLine)
  // Both arrow chains end in null, so without an extension that draws one there is no arrow.
  const connectionSourceArrow = runExtensionChain(context, () => null, hooks?.connectionSourceArrow)
  const connectionTargetArrow = runExtensionChain(context, () => null, hooks?.connectionTargetArrow)
  // A null drawing stays null instead of becoming an empty view, which lets the list of subviews
  // leave it out below.
  const viewOf = (id: string, drawing: LineDrawing | null): ShapeView | null =>
    drawing && shapeViewForLine(id, drawing, viewAttributes.connectionLineColor, viewAttributes.connectionLineWidth)
  const connectionLineView = viewOf(`relationship-connection-line:${relationshipId}`, connectionLine)
  const connectionSourceArrowView = viewOf(
    `relationship-connection-arrow-source:${relationshipId}`,
    connectionSourceArrow,
  )
  const connectionTargetArrowView = viewOf(
    `relationship-connection-arrow-target:${relationshipId}`,
    connectionTargetArrow,
  )

  const subviews = filterNonNullable([connectionLineView, connectionSourceArrowView, connectionTargetArrowView])
  // A line that draws nothing takes no room, wherever its points are.
  const contentRect = boundsOfRects(subviews.map(boundsOfShapeView)) ?? { ...anchorPoint, width: 0, height: 0 }
  // The rectangle is in route coordinates. If it starts at (40, 25), the content group is put at
  // (-40, -25) within the outer view, so its subviews need no change. The title's rectangle is
  // moved to the anchor for the clip path because it is centered on zero, unlike the content.
  const { width, height } = contentRect
  const connectionContentView: RelationshipConnection['connectionContentView'] = {
    id: `relationship-connection-content:${relationshipId}`,
    type: 'group',
    subviews,
    x: -contentRect.x,
    y: -contentRect.y,
    width,
    height,
    clipPath: viewAttributes.prefersHiddenTitle
      ? null
      : [...pathForRect(contentRect), ...pathForRect(translate(rectOf(title.titleView), anchorPoint))],
  }
  // The outer view takes the size of the content and its position from the anchor: content at (40,
  // 25) with the anchor at (100, 60) gives (-60, -35).
  return {
    connectionLine,
    connectionSourceArrow,
    connectionTargetArrow,
    connectionLineView,
    connectionSourceArrowView,
    connectionTargetArrowView,
    connectionContentView,
    connectionView: {
      id: `relationship-connection:${relationshipId}`,
      type: 'group',
      subviews: [connectionContentView],
      ...translate(contentRect, invertVector(anchorPoint)),
    },
  }
}
