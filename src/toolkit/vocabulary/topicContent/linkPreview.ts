import type { Size } from '../../../basics/geometry/size'
import { isAttachmentLink } from './links'

/** The card, or the embedded page, that stands for a topic's link. */
export interface LinkPreviewInfo {
  /** The topic's href. */
  readonly url: string
  readonly mode: 'preview' | 'embed'
  /** The texts and images are withheld. */
  readonly private?: true
  /** Empty when not known, like the description. */
  readonly title: string
  readonly description: string
  readonly siteName: string | null
  readonly imageUrl: string | null
  readonly faviconUrl: string | null
  /** Filled while the embed runs; null as read from a document. */
  readonly embedUrl: string | null
  readonly embedState: string | null
  readonly embedMediaKind: 'video' | 'non-video' | null
  readonly embedInteractionMode: 'direct' | null
  readonly embedWidth: number | null
  readonly embedHeight: number | null
  /** What the link leads to; "map" for a map file, which the two ids name. */
  readonly kind: string | null
  readonly fileId: string | null
  readonly spaceId: string | null
  /** Only while a preview is fetched or after that has failed. */
  readonly status?: 'loading' | 'failed'
  /** Why the host has failed: a word for the editor, and a text for the person. */
  readonly failureCode?: string | null
  readonly failureMessage?: string | null
}

type OptionalInfo = LinkPreviewInfo | null | undefined

export const DEFAULT_EMBED_SIZE: Size = Object.freeze({ width: 480, height: 271 })

const MIN_EMBED_SIZE = 100
const MAX_EMBED_SIZE = 1920

export function isEmbedLinkPreviewInfo(info: OptionalInfo): boolean {
  return info?.mode === 'embed'
}

export function resolvedLinkDisplayMode(info: OptionalInfo): 'embed' | 'preview' {
  return info?.mode === 'embed' ? 'embed' : 'preview'
}

/** Whether the embed shows a picture until its video is played. */
export function isVideoEmbedPosterInfo(info: OptionalInfo): boolean {
  return info?.embedMediaKind === 'video' || (!info?.embedMediaKind && info?.embedInteractionMode === 'direct')
}

export function isMapLinkPreviewInfo(info: OptionalInfo): boolean {
  return info?.kind === 'map'
}

/** Whether there is something to show. */
export function hasLinkPreviewCardContent(info: OptionalInfo): boolean {
  if (!info) return false
  if (isEmbedLinkPreviewInfo(info) || info.status === 'loading' || info.status === 'failed') return true
  return !!(info.title || info.description || info.siteName || info.imageUrl)
}

/** Whether it is known what the link leads to, but not yet what to show of it. */
export function hasPendingLinkPreview(info: OptionalInfo): boolean {
  return !!info?.kind && !hasLinkPreviewCardContent(info)
}

/** An empty card that only keeps what the link leads to; null when that is not known. */
export function linkPreviewInfoForKind(
  info:
    | (Pick<LinkPreviewInfo, 'url'> & Partial<Pick<LinkPreviewInfo, 'kind' | 'fileId' | 'spaceId'>>)
    | null
    | undefined,
): LinkPreviewInfo | null {
  if (!info?.kind) return null
  const { url, kind, fileId = null, spaceId = null } = info
  return { ...emptyLinkPreviewInfo(url), kind, fileId, spaceId }
}

/** The card of a link of which nothing is known. */
export function emptyLinkPreviewInfo(url: string): LinkPreviewInfo {
  return {
    url,
    mode: 'preview',
    title: '',
    description: '',
    siteName: null,
    imageUrl: null,
    faviconUrl: null,
    embedUrl: null,
    embedState: null,
    embedMediaKind: null,
    embedInteractionMode: null,
    embedWidth: null,
    embedHeight: null,
    kind: null,
    fileId: null,
    spaceId: null,
  }
}

/** A width or height of an embed within the limits, which are the same for both; null for what is no size. */
export function clampEmbedSize(value: unknown): number | null {
  if (typeof value !== 'number' || !Number.isFinite(value) || value <= 0) return null
  return Math.min(MAX_EMBED_SIZE, Math.max(MIN_EMBED_SIZE, value))
}

const IMAGE_DATA_URL = /^data:image\/(?:png|jpeg|gif|webp);base64,/i

/** As many Base64 characters as 500 KiB take. */
const MAX_IMAGE_PAYLOAD = Math.ceil((500 * 1024) / 3) * 4

/** The source when a document may keep it: a resource of its own, or a small picture as a data URL. */
export function validImageSourceOf(source: string | null | undefined): string | null {
  if (!source) return null
  if (isAttachmentLink(source)) return source
  const prefix = IMAGE_DATA_URL.exec(source)?.[0]
  if (prefix === undefined) return null
  const payloadLength = source.length - prefix.length
  return payloadLength > 0 && payloadLength <= MAX_IMAGE_PAYLOAD ? source : null
}

/**
 * What to show of a link, from the live preview that the host fetched and the one stored in the document. The stored
 * embed size and kind of link hold over the live ones, and an embed keeps its stored picture until it has a new one.
 */
export function effectiveLinkPreviewInfoFrom(
  live: OptionalInfo,
  stored: OptionalInfo,
  href: string | null | undefined,
): LinkPreviewInfo | null {
  const isReady = live?.status !== 'loading' && live?.status !== 'failed'
  if (!live || (isReady && live.url !== href)) return stored ?? null
  if (!stored || stored.url !== live.url) return live
  const overlaid: LinkPreviewInfo = {
    ...live,
    embedWidth: stored.embedWidth,
    embedHeight: stored.embedHeight,
    kind: stored.kind || live.kind,
    fileId: stored.fileId || live.fileId,
    spaceId: stored.spaceId || live.spaceId,
  }
  if (!isEmbedLinkPreviewInfo(live) || !isEmbedLinkPreviewInfo(stored)) return overlaid
  return {
    ...overlaid,
    imageUrl: live.imageUrl || stored.imageUrl,
    embedMediaKind: (isReady && live.embedMediaKind) || stored.embedMediaKind,
    embedInteractionMode: (isReady && live.embedInteractionMode) || stored.embedInteractionMode,
  }
}
