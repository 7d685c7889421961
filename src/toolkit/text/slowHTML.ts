// A short text can keep a browser busy for minutes, and no page can stop it while it reads. These limits are far above
// what people copy or write.

/** Copied pages have some dozens. What is deeper takes longer with each level. */
const MANY_LEVELS = 100

/** The levels beyond those, added up at every tenth tag. */
const MOST_LEVELS = 100_000

/** Of one element. To take so many away again takes time with the square of their number. */
const MOST_ATTRIBUTES = 500

// Browsers take longer for each of these than for the one before, and no note keeps them. Others take their places: to
// find where a tag ends is the browser's work.

/** A "center" is read and shown as these are. */
const SLOW_BLOCKS = /(<\/?)(?:fieldset|form)(?=[\s/>])/gi
/** A note shows nothing of a "desc" either: their texts are for browsers that can't play them. */
const SLOW_PLAYERS = /(<\/?)(?:audio|video)(?=[\s/>])/gi
/** A "wbr" holds nothing, so that their texts stay. */
const SLOW_TAGS = /<\/?(?:option|picture)(?=[\s/>])/gi

/** Elements and attributes that the HTML doesn't have itself: what isn't closed in its paragraph is opened anew in each. */
const MOST_REPEATED = 10_000

/** A tag as programs write it; of whatever else begins with "<", only that. */
const TAG = /<(?:(\/?)([a-z][a-z\d]*)((?: [a-z\d-]+="[^"<]*")*) ?\/?>)?/gi
const WITHOUT_END = /^(w?br|hr|img)$/i

/** Ten tags at a time. A long text stays whole. */
const PIECE = /.[^<]*(?:<[^<]*){0,9}/gs

/** The tags, and the texts that browsers don't show. */
const MARKUP = /<(?:script|style|title)[^<]*|<[^<>]*>?/gi
const LINE = /^<\/?(?:address|blockquote|br|d[dt]|div|h\d|li|p|pre|tr)\b/i

/** The HTML without slow tags; only its lines of text if browsers would make far more of it than it holds. */
export function withoutSlowMarkup(html: string): string {
  const kept = html.replaceAll(SLOW_BLOCKS, '$1center').replaceAll(SLOW_PLAYERS, '$1desc').replaceAll(SLOW_TAGS, '<wbr')
  return isWellMade(kept) || !isSlow(kept) ? kept : linesOf(kept)
}

/** Whether each element ends in its place and few are open at each tag, as no others can be opened anew. Most notes are. */
function isWellMade(html: string): boolean {
  const open: { readonly name: string; readonly size: number }[] = []
  let openSize = 0
  let repeated = 0
  for (const [, slash, name, attributes = ''] of html.matchAll(TAG)) {
    if (!name) return false
    const size = attributes.split('="').length
    repeated += openSize + size
    if (repeated > MOST_REPEATED) return false
    if (slash) {
      const last = open.pop()
      if (last?.name !== name) return false
      openSize -= last.size
    } else if (!WITHOUT_END.test(name)) {
      open.push({ name, size })
      openSize += size
    }
  }
  return true
}

/** Lets the browser read it piece by piece, and counts what comes out. */
function isSlow(html: string): boolean {
  // Without a window it runs no script and loads nothing.
  const trial = document.implementation.createHTMLDocument()
  trial.open()
  // Inside of a drawing, "</html>" doesn't end the page: the comments behind it would go into the document.
  trial.write('<body><svg><foreignObject>')
  const root = trial.documentElement
  // Outside of a document, browsers take far less time for sounds and nested summaries.
  root.remove()
  const observer = new MutationObserver(() => {})
  observer.observe(root, { childList: true, attributes: true, subtree: true })
  let room = MOST_REPEATED
  let levels = 0
  // The trial can't look into templates. Without its texts, browsers would look through all of it for the direction again
  // and again.
  const visible = html.replaceAll(/(<\/?)template\b/gi, '$1div').replaceAll(/\b(?:bdi|dir(?=\s*=))\b/gi, '$&_')
  for (const piece of visible.match(PIECE) ?? []) {
    trial.write(piece)
    // What isn't repeated takes some letters. Tags count too, as also those that make nothing take time.
    room += piece.length / 2 - 10
    let last: Element | null = null
    for (const { addedNodes, target } of observer.takeRecords()) {
      const node = addedNodes[0] ?? target
      // To add to a text takes ever longer.
      if (node instanceof Text) node.remove()
      if (!(node instanceof Element)) continue
      const { length } = node.attributes
      if (length > MOST_ATTRIBUTES) return true
      room -= length + 1
      last = node
    }
    levels += Math.max(0, levelsAbove(last) - MANY_LEVELS)
    if (room < 0 || levels > MOST_LEVELS) return true
    observer.takeRecords()
  }
  return false
}

function levelsAbove(element: Element | null): number {
  let levels = 0
  for (let parent = element?.parentElement; parent; parent = parent.parentElement) levels++
  return levels
}

function linesOf(html: string): string {
  const lines = html.replaceAll(MARKUP, tag => (LINE.test(tag) ? '<p>' : ' '))
  return lines.replaceAll(/\s+/g, ' ').replaceAll(/(?: ?<p>)+ ?/g, '<p>')
}
