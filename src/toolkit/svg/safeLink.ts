// Schemes whose target runs in the page or carries its own content into it.
const blockedSchemes = new Set(['javascript', 'vbscript', 'data', 'blob'])

/**
 * The link target when it may become a link, else null. Everything may, links to other apps too, but targets that run
 * or carry content: links come from files, and the page that shows them can talk to the host.
 */
export function safeLinkTarget(target: string | null | undefined): string | null {
  if (!target) return null
  const scheme = /^([a-z][a-z0-9+.-]*):/i.exec(asBrowsersReadIt(target))?.[1]
  return scheme && blockedSchemes.has(scheme.toLowerCase()) ? null : target
}

// Browsers skip leading blanks, and line feeds and tabs anywhere: "java\nscript:" runs. The other
// characters get lost when the link is written as XML.
function asBrowsersReadIt(target: string): string {
  return target.replace(/[\p{Cc}\ufffe\uffff]/gu, '').trimStart()
}
