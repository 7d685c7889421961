import type { Host } from './host'
import { say } from './shell/messages'

const OPENED_SCHEMES = /^(https?|mailto|tel|sms):/i

/** Describes links without asking anybody, where a native app would fetch the page; and opens them. */
export function answerLinks({ editor }: Host): void {
  editor.on('ResolveLinkPreviews', ({ pageSession, wanted }) => {
    const results = wanted.map(({ key, attempt, href, mode }) => {
      return { pageSession, key, attempt, outcome: 'resolved', info: describe(href, mode === 'embed') }
    })
    if (results.length > 0) editor.send('ApplyLinkPreviewResults', { results })
  })
  const openLink = ({ data }: { readonly data?: { readonly href: string } }) => {
    if (!data) return
    if (OPENED_SCHEMES.test(data.href)) open(data.href, '_blank', 'noopener,noreferrer')
    else say('Only links to web pages, mail addresses and phone numbers can be opened.')
  }
  editor.on('OnGotoHyperlink', openLink)
  editor.on('OnPlayWebVideo', openLink)
  // Each time that the page loads.
  editor.frame.addEventListener('load', () => {
    editor.send('SetLinkPreviewConfig', { totalMemoryBytes: memoryOfDevice() })
  })
}

/** In bytes; null where the browser doesn't tell. */
function memoryOfDevice(): number | null {
  const { deviceMemory } = navigator as { readonly deviceMemory?: number }
  return deviceMemory ? deviceMemory * 2 ** 30 : null
}

function describe(href: string, isEmbed: boolean) {
  if (!URL.canParse(href)) return { status: 'failed' } as const
  const { protocol, hostname } = new URL(href)
  if (!isEmbed) return { title: hostname }
  if (protocol === 'https:') return { title: hostname, embedUrl: href }
  // The editor frames no such page, and would go on saying that it loads.
  const failureMessage = 'Only pages with https can be embedded.'
  return { status: 'failed', failureCode: 'unsupported-embed-domain', failureMessage } as const
}
