import { bottomOf, doRectsIntersect, intersectionOfRects, type Rect, rightOf } from '../../toolkit/geometry/rect'
import type { SheetFigure } from '../figures/sheetFigure'
import { opaqueBoundsOfTopic } from '../queries/figureBounds'
import { allTopicFiguresIn } from '../queries/topicFigures'

export interface OverlayOcclusion {
  /** Of the zone or branch that holds the topic, counted from the bottom of the drawing. */
  readonly layerIndex: number | null
  /** What nothing above the topic covers, relative to the origin of the rect that was asked for. */
  readonly visibleRects: readonly Rect[]
}

/** Which parts of a rect on a topic can be seen: what the page lays over the map must not cover topics above it. */
export function computeTopicOverlayOcclusion(sheetFigure: SheetFigure, topicId: string, rect: Rect): OverlayOcclusion {
  if (!(rect.width > 0 && rect.height > 0)) return { layerIndex: null, visibleRects: [] }
  const { layerIndexByTopicId, opaqueRectsByLayer } = topicOcclusionLayers(sheetFigure)
  const layerIndex = layerIndexByTopicId.get(topicId) ?? null
  let visibleRects: readonly Rect[] = [{ x: 0, y: 0, width: rect.width, height: rect.height }]
  if (layerIndex === null) return { layerIndex, visibleRects }

  for (const opaqueRects of opaqueRectsByLayer.slice(layerIndex + 1)) {
    for (const opaqueRect of opaqueRects) {
      if (!doRectsIntersect(opaqueRect, rect)) continue
      const cover = { ...opaqueRect, x: opaqueRect.x - rect.x, y: opaqueRect.y - rect.y }
      visibleRects = visibleRects.flatMap(piece => subtractRect(piece, cover))
      if (visibleRects.length === 0) return { layerIndex, visibleRects }
    }
  }
  return { layerIndex, visibleRects }
}

interface OcclusionLayers {
  readonly layerIndexByTopicId: ReadonlyMap<string, number>
  /** In sheet coordinates. */
  readonly opaqueRectsByLayer: readonly (readonly Rect[])[]
}

const layersBySheetFigure = new WeakMap<SheetFigure, OcclusionLayers>()

function topicOcclusionLayers(sheetFigure: SheetFigure): OcclusionLayers {
  const known = layersBySheetFigure.get(sheetFigure)
  if (known) return known
  const layerIndexByTopicId = new Map<string, number>()
  const opaqueRectsByLayer = sheetFigure.viewAttributes.arrangeableRenderOrder.map(({ type, id }, layerIndex) => {
    if (type !== 'topic') return []
    const opaqueRects: Rect[] = []
    for (const figure of allTopicFiguresIn(sheetFigure, { scopeTopics: [id] })) {
      if (!layerIndexByTopicId.has(figure.topicId)) layerIndexByTopicId.set(figure.topicId, layerIndex)
      opaqueRects.push(...opaqueBoundsOfTopic(figure))
    }
    return opaqueRects
  })
  const layers = { layerIndexByTopicId, opaqueRectsByLayer }
  layersBySheetFigure.set(sheetFigure, layers)
  return layers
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
