/** Copied pages have some dozens. The more there are, the longer browsers take for what follows. */
const MOST_LEVELS = 300

/** Of one element. To take so many away again takes time with the square of their number. */
const MOST_ATTRIBUTES = 5000

/** So many tags are read in good time, whatever they are. A long text stays whole: to add to one takes ever longer. */
const PIECE = /.[^<]*(?:<[^<]*){0,99}/gs

/** The HTML itself; only its text if the browser would take too long to read it. */
export function withoutSlowMarkup(html: string): string {
  const pieces = html.match(PIECE) ?? []
  // It has neither many levels nor many attributes. A search reads thousands of short notes in a row.
  const isShort = pieces.length < 2 && html.length < 2 * MOST_ATTRIBUTES
  return !isShort && isSlow(pieces) ? html.replaceAll(/<[^<>]*>?/g, ' ').replaceAll(/\s+/g, ' ') : html
}

function isSlow(pieces: readonly string[]): boolean {
  // Without a window it runs no script and loads nothing.
  const trial = document.implementation.createHTMLDocument()
  const start = performance.now()
  let length = 0
  trial.open()
  for (const piece of pieces) {
    trial.write(piece)
    length += piece.length
    if (levelsOf(trial) > MOST_LEVELS) return true
    // Bold text that isn't closed in its paragraph is opened anew in each that follows. Slow phones read ten times as fast.
    if (performance.now() - start > 2000 + length / 300) return true
  }
  return [...trial.querySelectorAll('*')].some(({ attributes }) => attributes.length > MOST_ATTRIBUTES)
}

function levelsOf({ documentElement }: Document): number {
  let levels = 0
  for (let element: Element | null = documentElement; element; element = element.lastElementChild) levels++
  return levels
}
