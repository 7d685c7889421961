import { type Point, translate, zeroPoint } from '../../basics/geometry/point'
import { centerOf, type Rect } from '../../basics/geometry/rect'
import { invertVector, vectorFor } from '../../basics/geometry/vector'
import { isNearlyEqual } from '../../basics/numbers'
import type { SheetView } from '../../document/views/sheetView'
import { TopicType } from '../../document/vocabulary/topicType'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { absoluteOutlineBoundsOfTopicNode } from '../../layout/queries/topicsInRect'
import { updateTopics } from '../context/sheetChanges'
import { justifyCustomWidthAtDepthLevel } from '../topics/topicWidth'

/** Gives a topic the width of new outline bounds, in sheet coordinates; where widths go by level, its level too. */
export function resizeTopic(
  sheet: SheetView,
  sheetFigure: SheetFigure,
  figure: TopicFigure,
  newBounds: Rect,
): SheetView {
  const origin = originOfPosition(figure, sheetFigure)
  if (!origin) return sheet
  const relative = (bounds: Rect) => translate(bounds, invertVector(origin))
  const oldBounds = absoluteOutlineBoundsOfTopicNode(figure)
  const attributes = resizedTopicAttributes(figure, relative(newBounds), relative(oldBounds))
  if (!attributes) return sheet
  const resized = updateTopics(sheet, [figure.topicId], attributes)
  return figure.viewAttributes.requiresNodeWidthJustification
    ? justifyCustomWidthAtDepthLevel(resized, sheetFigure, figure.modelAttributes.depthLevel, attributes.customWidth)
    : resized
}

/** The position of a callout counts from its parent; null when that has no figure. */
function originOfPosition({ modelAttributes }: TopicFigure, sheetFigure: SheetFigure): Point | null {
  if (modelAttributes.topicType !== TopicType.Callout) return zeroPoint
  return sheetFigure.topicFigureByTopicId.get(modelAttributes.parentTopicId ?? '')?.anchorPoint ?? null
}

/** The position moves with the centre, so that the edge that wasn't dragged stays. Null for the same width. */
export function resizedTopicAttributes(
  { modelAttributes, node }: TopicFigure,
  newBounds: Rect,
  oldBounds: Rect,
): { readonly position: Point; readonly customWidth: number } | null {
  const growth = Math.ceil(newBounds.width) - oldBounds.width
  if (isNearlyEqual(growth, 0)) return null
  const center = centerOf(newBounds)
  const { position } = modelAttributes
  const nodeWidth = node.nodeView.width
  const storedWidth = modelAttributes.customWidth ?? nodeWidth
  // In a table the outline is that of the cell, which may be wider than the node.
  const widthInCell = storedWidth === oldBounds.width ? nodeWidth : storedWidth
  const baseWidth = oldBounds.width === nodeWidth ? Math.max(storedWidth, nodeWidth) : widthInCell
  return {
    position: position ? translate(position, vectorFor(center, centerOf(oldBounds))) : center,
    customWidth: Math.max(node.nodeMinimumWidth, baseWidth + growth),
  }
}
