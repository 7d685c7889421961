import type { CoverStrings } from './overlayConfig'
import { isRetryable, type OverlayItem } from './overlayItems'
import { makeBlock } from './overlayLayer'

/** What lies over a card or an embed that has nothing of its own to show. */
export type OverlayCover =
  | { readonly kind: 'text'; readonly text: string }
  | { readonly kind: 'failed'; readonly text: string; readonly retry: string | null }
  | { readonly kind: 'play' }

/** `loadsOnTap` tells of a ready embed that a tap would start it. */
export function coverOf(item: OverlayItem, strings: CoverStrings, loadsOnTap: boolean): OverlayCover | null {
  if (item.status === 'loading') return { kind: 'text', text: strings.loading }
  if (item.status === 'failed') {
    const retry = isRetryable(item) ? strings.retry : null
    return { kind: 'failed', text: item.failureMessage ?? strings.loadFailed, retry }
  }
  if (!loadsOnTap) return null
  return item.media === 'video' ? { kind: 'play' } : { kind: 'text', text: strings.tapToLoad }
}

export function makeCover(document: Document, cover: OverlayCover): HTMLElement {
  const element = makeBlock(document, `rlo-cover rlo-cover-${cover.kind}`)
  if (cover.kind === 'play') element.append(makeBlock(document, 'rlo-play'))
  else element.append(makeBlock(document, 'rlo-cover-text', cover.text))
  if (cover.kind === 'failed' && cover.retry !== null) element.append(makeBlock(document, 'rlo-retry', cover.retry))
  return element
}
