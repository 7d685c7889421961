/** Browsers read so many in 0.1 seconds, but twice as many take four times as long. Copied pages have some dozens. */
const MOST_OPEN_ELEMENTS = 5000

/** Elements that have no end tag, or end where the next of their kind begins: outside of drawings they never nest. */
const endByThemselves = new Set(
  'br hr img input wbr col link meta source area p li dt dd td th tr tbody thead tfoot option'.split(' '),
)

/** The HTML itself; but if its elements nest so deep that reading it would freeze the page, only its text. */
export function withoutDeepNesting(html: string): string {
  const countsByName = new Map<string, number>()
  const countOf = (name: string) => countsByName.get(name) ?? 0
  let openElements = 0
  for (const [, slash, writtenName = ''] of html.matchAll(/<(\/?)([a-z][^\s/>]*)/gi)) {
    const name = writtenName.toLowerCase()
    if (endByThemselves.has(name) && countOf('svg') + countOf('math') === 0) continue
    // An end without its beginning closes nothing.
    if (slash && countOf(name) === 0) continue
    const change = slash ? -1 : 1
    countsByName.set(name, countOf(name) + change)
    openElements += change
    if (openElements > MOST_OPEN_ELEMENTS) return html.replaceAll(/<[^<>]*>?/g, ' ').replaceAll(/\s+/g, ' ')
  }
  return html
}
