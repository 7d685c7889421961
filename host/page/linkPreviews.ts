import type { Host } from './host'

const OPENED_SCHEMES = /^(https?|mailto):/i

/** Describes links without asking anybody, where a native app would fetch the page; and opens them. */
export function answerLinks({ editor }: Host): void {
  editor.on('ResolveLinkPreviews', ({ pageSession, wanted }) => {
    const results = wanted.map(({ key, attempt, href, mode }) => {
      const info = URL.canParse(href)
        ? { title: new URL(href).hostname, embedUrl: mode === 'embed' ? href : null }
        : ({ status: 'failed' } as const)
      return { pageSession, key, attempt, outcome: 'resolved', info }
    })
    if (results.length > 0) editor.send('ApplyLinkPreviewResults', { results })
  })
  const openLink = ({ data }: { readonly data?: { readonly href: string } }) => {
    if (data && OPENED_SCHEMES.test(data.href)) open(data.href, '_blank', 'noopener,noreferrer')
  }
  editor.on('OnGotoHyperlink', openLink)
  editor.on('OnPlayWebVideo', openLink)
}
