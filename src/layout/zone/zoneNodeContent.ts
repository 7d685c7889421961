/*
 * Turns a zone into views: the body is measured and shaped, filled and outlined, then the title is
 * laid out and both are gathered in the node view. Extensions can step in at the shape, the
 * background and the border; the shape's path feeds the other two, so it has to be settled first.
 * Folding takes the body out of the node view, while its views and metrics are still computed and
 * returned.
 */
import { filterNonNullable } from '../../basics/existence'
import { pathForRoundedRect } from '../../basics/geometry/path'
import { rectOf, unionOfRects } from '../../basics/geometry/rect'
import { shapeViewForLine } from '../../toolkit/view/viewTree'
import { BuiltinImageSource } from '../../toolkit/vocabulary/imageSources'
import { runExtensionChain } from '../extensions/extensionChain'
import type { ZoneContext } from '../figures/elementContexts'
import type { PlacedGroupView } from '../figures/topicNode'
import type { ZoneNodeContent } from '../figures/zoneFigure'
import { sizedRectAtOrigin } from '../queries/figureBounds'
import { drawByPattern } from '../style/patternDrawing'
import { computeZoneBodyMetrics } from './zonePlace'
import { GAP_BESIDE_BODY, zoneTitleLayout } from './zoneTitle'

const BODY_CORNER_RADIUS = 4
const FOLD_BUTTON_SIZE = { width: 20, height: 20 }

/** All that is drawn of a zone. The fold button is not part of the node view: it shows only near the pointer. */
export function computeZoneNodeContent(context: ZoneContext): ZoneNodeContent {
  const { zoneId, zoneFigure } = context
  // Comes before the title, whose layout receives the finished body as `bodyContent`.
  const body = computeZoneBody(context)
  const { bodyView } = body
  const title = zoneTitleLayout({ ...context, bodyContent: body })
  const isFolded = zoneFigure.modelAttributes.folded === true
  // A folded zone is as large as its title; otherwise the size covers body and title together.
  const { width, height } = isFolded ? title.titleView : unionOfRects(rectOf(bodyView), rectOf(title.titleView))
  return {
    nodeView: {
      id: `zone-node:${zoneId}`,
      type: 'group',
      subviews: isFolded ? [title.titleView] : [bodyView, title.titleView],
      x: 0,
      y: 0,
      width,
      height,
    },
    ...body,
    ...title,
    foldButtonView: foldButtonViewOf(context, bodyView),
  }
}

function computeZoneBody(
  context: ZoneContext,
): Omit<ZoneNodeContent, 'nodeView' | 'measuredTitleTextView' | 'titleView' | 'foldButtonView'> {
  const { zoneId, zoneFigure, extensions } = context
  const { nodeBackgroundFillColor, nodeBorderLineColor, nodeBorderLineWidth } = zoneFigure.viewAttributes
  const hooks = extensions.zoneExtensions
  const metrics = computeZoneBodyMetrics(context)
  const { width, height } = metrics.contentMetrics
  // The default is a rounded rectangle that starts at (0, 0), so the path doesn't depend on where
  // the zone lies on the sheet. An extension gets the size through the context.
  const bodyShape = runExtensionChain(
    { ...context, size: { width, height } },
    () => ({ path: pathForRoundedRect({ x: 0, y: 0, width, height }, BODY_CORNER_RADIUS) }),
    hooks?.bodyShape,
  )
  const { path } = bodyShape
  const bodyBackground = drawByPattern(
    { ...context, bodyBackgroundPath: path },
    { kind: 'fill', path },
    hooks?.bodyBackground,
  )
  // Takes the same path as the background, so the border follows a shape that an extension has
  // supplied.
  const bodyBorder = drawByPattern({ ...context, bodyBorderPath: path }, { kind: 'stroke', path }, hooks?.bodyBorder)

  // Without a drawing there is no view either; the empty value is filtered out of the body's
  // subviews below. The fill is given a line width of 0.
  const bodyBackgroundView =
    bodyBackground && shapeViewForLine(`zone-body-background:${zoneId}`, bodyBackground, nodeBackgroundFillColor, 0)
  const bodyBorderView =
    bodyBorder && shapeViewForLine(`zone-body-border:${zoneId}`, bodyBorder, nodeBorderLineColor, nodeBorderLineWidth)
  return {
    bodyShape,
    bodyBackground,
    bodyBorder,
    bodyBackgroundView,
    bodyBorderView,
    bodyView: {
      id: `zone-body:${zoneId}`,
      type: 'group',
      subviews: filterNonNullable([bodyBackgroundView, bodyBorderView]),
      ...sizedRectAtOrigin(metrics.bodyMetrics),
      opacity: zoneFigure.modelAttributes.folded === true ? 0 : 1,
    },
    ...metrics,
  }
}

/** Outside of the body's top left corner. */
function foldButtonViewOf({ zoneId, zoneFigure, instruments }: ZoneContext, body: PlacedGroupView): PlacedGroupView {
  const { width, height } = FOLD_BUTTON_SIZE
  // Half of the border lies outside of the body's edge. Adding it keeps the gap the same for thick
  // borders: a width of 2 adds 1, a width of 6 adds 3.
  const distance = zoneFigure.viewAttributes.nodeBorderLineWidth / 2 + GAP_BESIDE_BODY
  const isFolded = zoneFigure.modelAttributes.folded === true
  const src = instruments.sourceForImage(
    isFolded ? BuiltinImageSource.ZoneFoldedButton : BuiltinImageSource.ZoneUnFoldedButton,
  )
  // Without an image source the group is empty but keeps its size and place.
  return {
    id: `zone-fold-button:${zoneId}`,
    type: 'group',
    subviews: src === null ? [] : [{ id: `zone-fold-button-image:${zoneId}`, type: 'image', src, width, height }],
    x: body.x - width - distance,
    y: body.y - height - distance,
    width,
    height,
  }
}
