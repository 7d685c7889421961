/** Programs declare up to some thirty for a whole file. */
const COMMON_NAMESPACES = 50
const MOST_FURTHER_LOOKUPS = 3_000_000

/** Parsers look for the namespace of each element in all that are declared around it: thousands hold them up for minutes. */
export function isSlowByNamespaces(xml: string): boolean {
  if (xml.split('xmlns', COMMON_NAMESPACES + 2).length <= COMMON_NAMESPACES + 1) return false
  const declaredByLevel: number[] = []
  let declared = 0
  let lookups = 0
  for (const tag of tagsIn(xml)) {
    if (tag.startsWith('</')) {
      declared -= declaredByLevel.pop() ?? 0
      continue
    }
    const own = tag.split('xmlns').length - 1
    declared += own
    // What a document type declares holds for all elements.
    if (tag.startsWith('<!')) continue
    lookups += Math.max(0, declared - COMMON_NAMESPACES)
    if (lookups > MOST_FURTHER_LOOKUPS) return true
    if (tag.endsWith('/')) declared -= own
    else declaredByLevel.push(own)
  }
  return false
}

/** What begins and ends so has no tags, whatever it says. */
const PASSAGES = [
  ['<!--', '-->'],
  ['<![CDATA[', ']]>'],
  ['<?', '?>'],
] as const

/** Each without its ">", up to the first that doesn't end. Regular expressions would take too long for some texts. */
function* tagsIn(xml: string): Generator<string> {
  let start = xml.indexOf('<')
  while (start >= 0) {
    const passage = PASSAGES.find(([opening]) => xml.startsWith(opening, start))
    const end = passage ? xml.indexOf(passage[1], start + passage[0].length) : endOfTag(xml, start)
    if (end < 0) return
    if (!passage) yield xml.slice(start, end)
    start = xml.indexOf('<', end)
  }
}

/** The declarations of a document type stand in brackets, and count as tags of their own. */
function endOfTag(xml: string, start: number): number {
  const sign = /["'>[]/g
  sign.lastIndex = start
  for (let found = sign.exec(xml); found; found = sign.exec(xml)) {
    const [mark] = found
    if (mark === '>' || mark === '[') return found.index
    const endOfValue = xml.indexOf(mark, found.index + 1)
    if (endOfValue < 0) return -1
    sign.lastIndex = endOfValue + 1
  }
  return -1
}
