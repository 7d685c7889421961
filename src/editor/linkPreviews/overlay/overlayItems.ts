import { compactMap } from '../../../basics/existence'
import { zeroInsets } from '../../../basics/geometry/insets'
import type { Point } from '../../../basics/geometry/point'
import { isPointInside, type Rect } from '../../../basics/geometry/rect'
import { topicEmbedViewContentPaddings } from '../../../drawing/node/linkPreview/embed'
import { computeTopicOverlayOcclusion } from '../../../layout/composition/overlayOcclusion'
import type { SheetFigure } from '../../../layout/figures/sheetFigure'
import type { TopicFigure } from '../../../layout/figures/topicFigure'
import { absoluteBoundsOfTopicLinkPreview } from '../../../layout/queries/figureBounds'
import { allTopicFiguresIn, ancestorTopicFiguresOf } from '../../../layout/queries/topicFigures'
import {
  isEmbedLinkPreviewInfo,
  isMapLinkPreviewInfo,
  isVideoEmbedPosterInfo,
  type LinkPreviewInfo,
  resolvedLinkDisplayMode,
} from '../../../toolkit/vocabulary/topicContent/linkPreview'

/** An embed, or a card that is not ready: what the drawing can't show by itself. */
export interface OverlayItem {
  readonly key: string
  readonly topicId: string
  readonly href: string
  readonly mode: 'preview' | 'embed'
  readonly media: 'video' | 'web'
  readonly status: 'ready' | 'loading' | 'failed'
  readonly failureCode: string | null
  readonly failureMessage: string | null
  /** Set for ready embeds, and for them alone. Safe to frame. */
  readonly embedUrl: string | null
  /** In sheet coordinates. The rects below are relative to its origin. */
  readonly bounds: Rect
  readonly contentRect: Rect
  /** What no higher topic covers. */
  readonly visibleRects: readonly Rect[]
}

/** From the bottom to the top. */
export function computeOverlayItems(figure: SheetFigure, pageOrigin: string): readonly OverlayItem[] {
  // This runs after every edit: only the branches that lead to an item are walked.
  const ancestorIds = new Set<string>()
  for (const topic of figure.topicFigureByTopicId.values()) {
    if (!needsOverlay(topic.viewAttributes.linkPreviewInfo)) continue
    for (const { topicId } of ancestorTopicFiguresOf(topic.topicId, figure.topicFigureByTopicId)) {
      ancestorIds.add(topicId)
    }
  }
  const topics = allTopicFiguresIn(figure, { prune: ({ topicId }) => !ancestorIds.has(topicId) })
  return compactMap(topics, topic => overlayItemOf(topic, figure, pageOrigin))
}

export function isRetryable({ status, failureCode }: OverlayItem): boolean {
  return status === 'failed' && failureCode !== 'unsupported-embed-domain'
}

/** The point is in sheet coordinates. */
export function hitsItem({ bounds, visibleRects }: OverlayItem, { x, y }: Point): boolean {
  return visibleRects.some(rect => isPointInside({ x: x - bounds.x, y: y - bounds.y }, rect))
}

function needsOverlay(info: LinkPreviewInfo | null): info is LinkPreviewInfo {
  if (!info) return false
  if (info.kind) return isMapLinkPreviewInfo(info) && info.status === 'failed'
  return isEmbedLinkPreviewInfo(info) || info.status === 'loading' || info.status === 'failed'
}

function overlayItemOf(topic: TopicFigure, figure: SheetFigure, pageOrigin: string): OverlayItem | null {
  const { topicId } = topic
  const { href } = topic.modelAttributes
  const { linkPreviewInfo: info, isOutOfScope } = topic.viewAttributes
  if (isOutOfScope || !href || !needsOverlay(info)) return null
  const bounds = absoluteBoundsOfTopicLinkPreview(topic)
  if (!bounds || bounds.width <= 0 || bounds.height <= 0) return null

  const mode = resolvedLinkDisplayMode(info)
  const status = info.status ?? 'ready'
  const embedUrl = status === 'ready' ? frameAddressOf(info.embedUrl, pageOrigin) : null
  const { left, top, right, bottom } = mode === 'embed' ? topicEmbedViewContentPaddings : zeroInsets
  return {
    key: JSON.stringify([topicId, href, mode]),
    topicId,
    href,
    mode,
    media: isVideoEmbedPosterInfo(info) ? 'video' : 'web',
    status: status === 'ready' && !embedUrl ? 'loading' : status,
    failureCode: info.failureCode ?? null,
    failureMessage: info.failureMessage?.trim() || null,
    embedUrl,
    bounds,
    contentRect: {
      x: left,
      y: top,
      width: Math.max(0, bounds.width - left - right),
      height: Math.max(0, bounds.height - top - bottom),
    },
    visibleRects: computeTopicOverlayOcclusion(figure, topicId, bounds).visibleRects,
  }
}

/**
 * Null unless it is an https address of another origin: a frame of the page's own could leave its sandbox and read the
 * bridge token. Answers the address in full, since a frame would take "https:name" for a relative one.
 */
function frameAddressOf(text: string | null, pageOrigin: string): string | null {
  try {
    const { protocol, origin, href } = new URL(text ?? '')
    return protocol === 'https:' && origin !== pageOrigin ? href : null
  } catch {
    return null
  }
}
