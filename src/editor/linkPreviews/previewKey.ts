import {
  hasLinkPreviewCardContent,
  isMapLinkPreviewInfo,
  type LinkPreviewInfo,
  resolvedLinkDisplayMode,
} from '../../toolkit/vocabulary/topicContent/linkPreview'
import type { TopicLinkEntry } from './topicLinks'

/** One question to the host. Links with the same `key` share its answer. */
export type LinkPreviewKey = {
  readonly key: string
  readonly href: string
  readonly mode: LinkPreviewInfo['mode']
} & (
  | { readonly resolver: 'web' }
  | {
      readonly resolver: 'map'
      readonly fileId: string | null
      readonly spaceId: string | null
      readonly identityGeneration: number
    }
)

/** What a link to another map leads to depends on who asks. */
export interface LinkPreviewContext {
  /** Links to maps are resolved in the states "signed-out" and "ready". */
  readonly mapResolutionState: string
  /** Grows whenever somebody else is signed in. */
  readonly identityGeneration: number
}

/** Null for a link about which there is nothing to ask, or not yet. */
export function keyOf(
  { href, info }: TopicLinkEntry,
  lang: string,
  context: LinkPreviewContext | null,
): LinkPreviewKey | null {
  if (!info || !/^https?:/i.test(href)) return null
  if (isMapLinkPreviewInfo(info)) {
    if (context?.mapResolutionState !== 'signed-out' && context?.mapResolutionState !== 'ready') return null
    const { fileId, spaceId } = info
    const { identityGeneration } = context
    const key = JSON.stringify(['map', href, fileId, spaceId, lang, identityGeneration])
    return { key, resolver: 'map', href, mode: 'preview', fileId, spaceId, identityGeneration }
  }
  if (info.kind) return null
  const mode = resolvedLinkDisplayMode(info)
  // An embed is always asked for: only the host knows the address of its frame.
  if (mode === 'preview' && (info.private || hasLinkPreviewCardContent(info))) return null
  return { key: JSON.stringify(['web', mode, href, lang]), resolver: 'web', href, mode }
}
