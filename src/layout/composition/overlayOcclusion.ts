import { bottomOf, doRectsIntersect, intersectionOfRects, type Rect, rightOf } from '../../basics/geometry/rect'
import type { SheetFigure } from '../figures/sheetFigure'
import { opaqueBoundsOfTopic } from '../queries/figureBounds'
import { allTopicFiguresIn, topicFigureAndAncestorsWithinTree } from '../queries/topicFigures'

export interface OverlayOcclusion {
  /** Of the zone or branch that holds the topic, counted from the bottom of the drawing. */
  readonly layerIndex: number | null
  /** What nothing above the topic covers, relative to the origin of the rect that was asked for. */
  readonly visibleRects: readonly Rect[]
}

/** Which parts of a rect on a topic can be seen: what the page lays over the map must not cover topics above it. */
export function computeTopicOverlayOcclusion(sheetFigure: SheetFigure, topicId: string, rect: Rect): OverlayOcclusion {
  if (!(rect.width > 0 && rect.height > 0)) return { layerIndex: null, visibleRects: [] }
  const layerIndex = layerIndexOf(sheetFigure, topicId)
  let visibleRects: readonly Rect[] = [{ x: 0, y: 0, width: rect.width, height: rect.height }]
  if (layerIndex === null) return { layerIndex, visibleRects }

  for (const { type, id } of sheetFigure.viewAttributes.arrangeableRenderOrder.slice(layerIndex + 1)) {
    if (type !== 'topic') continue
    for (const opaqueRect of opaqueRectsOfTree(sheetFigure, id)) {
      if (!doRectsIntersect(opaqueRect, rect)) continue
      const cover = { ...opaqueRect, x: opaqueRect.x - rect.x, y: opaqueRect.y - rect.y }
      visibleRects = visibleRects.flatMap(piece => subtractRect(piece, cover))
      if (visibleRects.length === 0) return { layerIndex, visibleRects }
    }
  }
  return { layerIndex, visibleRects }
}

function layerIndexOf({ viewAttributes, topicFigureByTopicId }: SheetFigure, topicId: string): number | null {
  for (const figure of topicFigureAndAncestorsWithinTree(topicId, topicFigureByTopicId)) {
    const index = viewAttributes.arrangeableRenderOrder.findIndex(({ id }) => id === figure.topicId)
    if (index >= 0) return index
  }
  return null
}

const opaqueRectsBySheetFigure = new WeakMap<SheetFigure, Map<string, readonly Rect[]>>()

/** In sheet coordinates. Only trees that lie above something are ever walked, and each once. */
function opaqueRectsOfTree(sheetFigure: SheetFigure, rootId: string): readonly Rect[] {
  const known = opaqueRectsBySheetFigure.get(sheetFigure) ?? new Map<string, readonly Rect[]>()
  opaqueRectsBySheetFigure.set(sheetFigure, known)
  const rects =
    known.get(rootId) ??
    [...allTopicFiguresIn(sheetFigure, { scopeTopics: [rootId] })].flatMap(figure => opaqueBoundsOfTopic(figure))
  known.set(rootId, rects)
  return rects
}

/**
 * What is left of a rect, in up to four pieces:
 *
 *     ┌───────────┐
 *     │   above   │
 *     ├───┬───┬───┤
 *     │   │ × │   │
 *     ├───┴───┴───┤
 *     │   below   │
 *     └───────────┘
 */
function subtractRect(rect: Rect, cover: Rect): readonly Rect[] {
  if (!doRectsIntersect(rect, cover)) return [rect]
  const hole = intersectionOfRects(rect, cover)
  const right = rightOf(hole)
  const bottom = bottomOf(hole)
  return [
    { x: rect.x, y: rect.y, width: rect.width, height: hole.y - rect.y },
    { x: rect.x, y: hole.y, width: hole.x - rect.x, height: hole.height },
    { x: right, y: hole.y, width: rightOf(rect) - right, height: hole.height },
    { x: rect.x, y: bottom, width: rect.width, height: bottomOf(rect) - bottom },
  ].filter(({ width, height }) => width > 0 && height > 0)
}
