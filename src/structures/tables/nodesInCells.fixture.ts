import { translate, zeroPoint } from '../../basics/geometry/point'
import { boundsOfRects, doRectsIntersect, type Rect, rectCenteredAt, rectOf } from '../../basics/geometry/rect'
import { expandSize, sizeOf } from '../../basics/geometry/size'
import { runExtensionChain } from '../../layout/extensions/extensionChain'
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { NodeShapeContext } from '../../layout/figures/topicContext'
import type { TopicFigure } from '../../layout/figures/topicFigure'

/** Gives plain nodes the shapes that the structures ask for, so that they fill their cells. */
export const nodesInCells: LayoutExtensions = {
  topicExtensions: {
    node: (context, next) => {
      const node = next()
      const shapeContext: NodeShapeContext = {
        ...context,
        nodeContentSize: sizeOf(context.nodeContent.nodeContentView),
        nodeBasePaddings: context.topicFigure.viewAttributes.nodeBasePaddings,
      }
      const { nodeShape } = context.extensions.topicExtensions ?? {}
      const shape = runExtensionChain(shapeContext, () => node.nodeShape, nodeShape)
      const rect = rectCenteredAt(zeroPoint, expandSize(shapeContext.nodeContentSize, shape.paddings))
      return {
        ...node,
        nodeShape: shape,
        nodeView: { ...node.nodeView, ...rect },
        nodeOuterBounds: rect,
        nodeHitTestRegion: rect,
        nodeOutlineBounds: rect,
      }
    },
  },
}

/** The area on the sheet in which the topic can be hit. */
export function hitRectOf({ node, anchorPoint }: TopicFigure): Rect {
  return translate(rectOf(node.nodeHitTestRegion), anchorPoint)
}

/** Whether cells, each with half of the lines around it, cover a rect without gaps and without overlapping. */
export function areTiles(cells: readonly Rect[], lineWidth: number): boolean {
  const tiles = cells.map(({ x, y, width, height }) => ({
    x: x - lineWidth / 2,
    y: y - lineWidth / 2,
    width: width + lineWidth,
    height: height + lineWidth,
  }))
  const areaOf = ({ width, height }: Rect) => width * height
  const whole = boundsOfRects(tiles)
  const missingArea = (whole ? areaOf(whole) : 0) - tiles.reduce((sum, tile) => sum + areaOf(tile), 0)
  // Neighbors may overlap by an error of the last digits.
  const shrunk = tiles.map(({ x, y, width, height }) => ({
    x: x + 1e-6,
    y: y + 1e-6,
    width: width - 2e-6,
    height: height - 2e-6,
  }))
  const haveOverlap = shrunk.some((tile, index) => shrunk.slice(index + 1).some(other => doRectsIntersect(tile, other)))
  return Math.abs(missingArea) < 1e-3 && !haveOverlap
}
