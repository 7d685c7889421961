import { publisher } from '../../toolkit/streams/streams'
import { sendEvent } from '../hostEvents'
import { createLinkPreviewRuntime } from './runtime'

// What the page knows about links. It holds for every document that the page shows.

/** Changes whenever the answers of the runtime may have changed. */
export const $linkPreviewRevision = publisher(0)

const pageSession = `${Date.now().toString(36)}-${Math.random().toString(36).slice(2)}`
const address: Location | undefined = globalThis.location

export const linkPreviewRuntime = createLinkPreviewRuntime({
  pageSession,
  lang: new URLSearchParams(address?.search).get('lang') ?? 'en',
  embedParent: address?.hostname ?? '',
  now: () => Date.now(),
  sendWanted: wanted => sendEvent('ResolveLinkPreviews', { pageSession, wanted }),
  onChange: () => $linkPreviewRevision.next($linkPreviewRevision.value + 1),
})
