/** Browsers read so many in 0.1 seconds, but twice as many take four times as long. Copied pages have some dozens. */
const MOST_OPEN_ELEMENTS = 5000

/**
 * What isn't closed in its paragraph, browsers open anew in each that follows: in time with the cube of how many differ.
 * This is the sum of the cubes, about a second.
 */
const MOST_REOPENING = 2e8
const reopened = namesOf('b big code em font i s small strike strong tt u')

const withoutEnd = namesOf('area base br col embed hr image img input link meta param source track wbr')

/** Elements that also end where another of their row begins, or of a row above it. */
const endingByThemselves = ['caption colgroup tbody thead tfoot', 'tr', 'td th', 'li dd dt', 'p'].map(namesOf)

/** Elements that may end without an end of the last of those in them. */
const containers = namesOf('table tbody thead tfoot tr td th ul ol dl li dd dt div blockquote')

const shapes = namesOf('g defs path rect circle ellipse line polyline polygon text tspan use stop')

// HTML is cut as browsers do it: a "<" in an attribute, a comment or a script begins nothing. Each part matches whatever
// follows, as going back would take too long. A blank stands for every kind of them.
const attributes = `(?:[ ]+|/(?!>)|[^ />][^ />=]*(?:[ ]*=[ ]*(?:"[^"]*"?|'[^']*'?|[^ >"'][^ >]*)?)?){0,1000}`
const hidden = [
  '<!--(?:-?>|[^]*?(?:--!?>|$))',
  '<!\\[CDATA\\[[^]*?(?:]]>|$)',
  '<(?:[!?]|/(?![a-z]))[^>]*>?',
  `<(script|style|title|textarea|xmp|iframe|noembed|noframes)(?=[ />])${attributes}/?>?[^]*?(?:</\\2(?=[ />])|$)`,
].join('|')
const tag = `<(/?)([a-z][^ />]*)${attributes}(/?)>?`
const markup = new RegExp(`(${hidden})|${tag}`.replaceAll(' ', ' \\t\\n\\f\\r'), 'gi')

function namesOf(text: string): ReadonlySet<string> {
  return new Set(text.split(' '))
}

/** The HTML itself; but if its elements nest so deep that reading it would freeze the page, only its text. */
export function withoutDeepNesting(html: string): string {
  return isSlowToRead(html) ? html.replaceAll(markup, ' ').replaceAll(/\s+/g, ' ') : html
}

/** Follows which elements are open. Where browsers may see it otherwise, it counts those that they could leave open. */
function isSlowToRead(html: string): boolean {
  const open: { readonly name: string; readonly tag: string }[] = []
  const countsByName = new Map<string, number>()
  const countOf = (name: string) => countsByName.get(name) ?? 0
  const reopenedTags = new Map<string, number>()
  let leftOpen = 0
  let reopening = 0
  let isAmongShapes = false

  const change = (counts: Map<string, number>, key: string, by: number) => {
    const count = (counts.get(key) ?? 0) + by
    if (count > 0) counts.set(key, count)
    else counts.delete(key)
  }
  const isLast = (names: ReadonlySet<string>) => names.has(open.at(-1)?.name ?? '')
  const closeLast = () => change(countsByName, open.pop()?.name ?? '', -1)

  for (const [text, hiddenText, , slash, writtenName = '', endSlash] of html.matchAll(markup)) {
    const isForeign = countOf('svg') + countOf('math') + countOf('frameset') > 0
    if (hiddenText !== undefined) {
      // There a style holds elements, and only there CDATA holds none.
      const isDoubtful = hiddenText.startsWith('<![') || (isForeign && !hiddenText.startsWith('<!'))
      if (isDoubtful && /.<[a-z]/is.test(hiddenText)) return true
      continue
    }
    const name = writtenName.toLowerCase()
    isAmongShapes = name === 'svg' ? !slash && !endSlash : isAmongShapes && shapes.has(name)
    if (isForeign ? isAmongShapes && endSlash : withoutEnd.has(name)) continue
    if (!slash) {
      const row = isForeign ? -1 : endingByThemselves.findIndex(names => names.has(name))
      if (row >= 0) while (endingByThemselves.slice(row).some(isLast)) closeLast()
      open.push({ name, tag: text })
      change(countsByName, name, 1)
      if (reopened.has(name)) change(reopenedTags, text, 1)
    } else if (countOf(name) > 0) {
      const last = open.at(-1)
      if (last?.name === name) change(reopenedTags, last.tag, -1)
      for (; open.at(-1)?.name !== name; closeLast()) {
        if (!containers.has(name) || !endingByThemselves.some(isLast)) leftOpen++
      }
      closeLast()
    }
    reopening += reopenedTags.size ** 3
    if (open.length + leftOpen > MOST_OPEN_ELEMENTS || reopening > MOST_REOPENING) return true
  }
  return false
}
