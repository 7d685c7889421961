import { type Publisher, publisher } from '../../toolkit/streams/streams'
import type { SendEvent } from '../hostEvents'
import { createLinkPreviewRuntime, type LinkPreviewRuntime } from './runtime'

/** What the page knows about links. It holds for every document that the page shows. */
export interface PagePreviews extends LinkPreviewRuntime {
  /** Changes whenever the answers may have changed. */
  readonly $revision: Publisher<number>
}

export function makePagePreviews(send: SendEvent): PagePreviews {
  const $revision = publisher(0)
  const pageSession = `${Date.now().toString(36)}-${Math.random().toString(36).slice(2)}`
  const address: Location | undefined = globalThis.location
  const runtime = createLinkPreviewRuntime({
    pageSession,
    lang: new URLSearchParams(address?.search).get('lang') ?? 'en',
    embedParent: address?.hostname ?? '',
    now: () => Date.now(),
    sendWanted: wanted => send('ResolveLinkPreviews', { pageSession, wanted }),
    onChange: () => $revision.next($revision.value + 1),
  })
  return { ...runtime, $revision }
}
