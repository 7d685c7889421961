/** Copied pages have some dozens. The more there are, the longer browsers take for what follows. */
const MOST_LEVELS = 300

/** Of one element. To take so many away again takes time with the square of their number. */
const MOST_ATTRIBUTES = 500

/** In letters. What is shorter is read in good time, and a search reads thousands of short notes in a row. */
const SHORT = 2000

/** So many tags are read in good time, whatever they are. A long text stays whole: to add to one takes ever longer. */
const PIECE = /.[^<]*(?:<[^<]*){0,99}/gs

/** The HTML itself; only its text if the browser would take too long to read it. */
export function withoutSlowMarkup(html: string): string {
  return html.length > SHORT && isSlow(html) ? html.replaceAll(/<[^<>]*>?/g, ' ').replaceAll(/\s+/g, ' ') : html
}

function isSlow(html: string): boolean {
  // Without a window it runs no script and loads nothing.
  const trial = document.implementation.createHTMLDocument()
  const start = performance.now()
  let length = 0
  let attributeCount = 0
  trial.open()
  for (const piece of html.match(PIECE) ?? []) {
    trial.write(piece)
    length += piece.length
    if (levelsOf(trial) > MOST_LEVELS) return true
    // Bold text that isn't closed in its paragraph is opened anew in each that follows. Slow phones read ten times as fast.
    if (performance.now() - start > 2000 + length / 300) return true
  }
  for (const { attributes } of trial.querySelectorAll('*')) {
    if (attributes.length > MOST_ATTRIBUTES) return true
    attributeCount += attributes.length
  }
  // There are more than letters only where elements are opened anew.
  return attributeCount > length + 10_000
}

function levelsOf({ documentElement }: Document): number {
  let levels = 0
  for (let element: Element | null = documentElement; element; element = element.lastElementChild) levels++
  return levels
}
