/*
 * Works out the shape, the drawings and the view of the frame around a boundary's content. The
 * extension chain settles paddings and path first, because the drawings follow the path and the
 * group view takes its size from the paddings. Fill and stroke are drawn only for valid content,
 * but the size is computed in either case.
 */
import { filterNonNullable } from '../../basics/existence'
import { inset, invertInsets, zeroInsets } from '../../basics/geometry/insets'
import { pathForRect } from '../../basics/geometry/path'
import { shapeViewForLine } from '../../toolkit/view/viewTree'
import { runExtensionChain } from '../extensions/extensionChain'
import type { BoundaryBody, BoundaryBodyShape } from '../figures/boundaryFigure'
import type { BoundaryContentContext } from '../figures/elementContexts'
import { sizedRectAtOrigin } from '../queries/figureBounds'
import { drawByPattern } from '../style/patternDrawing'

/** The frame around the content. While that has no place yet, only the room that the frame takes is known. */
export function computeBoundaryBody(context: BoundaryContentContext): BoundaryBody {
  const { boundaryId, boundaryFigure, content, extensions } = context
  const { bodyBackgroundFillColor, bodyBorderLineColor, bodyBorderLineWidth } = boundaryFigure.viewAttributes
  const hooks = extensions.boundaryExtensions
  const bodyShape = runExtensionChain<BoundaryContentContext, BoundaryBodyShape>(
    context,
    () => ({ paddings: zeroInsets, path: pathForRect(sizedRectAtOrigin(content.contentBounds)) }),
    hooks?.bodyShape,
  )
  // A shape without a border path of its own has its border drawn along the path of the fill.
  const { path, borderPath = path } = bodyShape
  const bodyBackground = content.isContentValid
    ? drawByPattern({ ...context, bodyBackgroundPath: path }, { kind: 'fill', path }, hooks?.bodyBackground)
    : null
  const bodyBorder = content.isContentValid
    ? drawByPattern({ ...context, bodyBorderPath: borderPath }, { kind: 'stroke', path: borderPath }, hooks?.bodyBorder)
    : null

  const bodyBackgroundView =
    bodyBackground &&
    shapeViewForLine(`boundary-body-background:${boundaryId}`, bodyBackground, bodyBackgroundFillColor, 0)
  const bodyBorderView =
    bodyBorder &&
    shapeViewForLine(`boundary-body-border:${boundaryId}`, bodyBorder, bodyBorderLineColor, bodyBorderLineWidth)
  // Inverted paddings enlarge the rectangle: content of size 0 at the origin with paddings of 9
  // gives a body at (-9, -9), 18 wide and 18 high. Without drawings the group has no subviews but
  // still this size.
  return {
    bodyShape,
    bodyBackground,
    bodyBackgroundView,
    bodyBorder,
    bodyBorderView,
    bodyView: {
      id: `boundary-body:${boundaryId}`,
      type: 'group',
      subviews: filterNonNullable([bodyBackgroundView, bodyBorderView]),
      ...inset(content.contentBounds, invertInsets(bodyShape.paddings)),
    },
  }
}
