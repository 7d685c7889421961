/** Copied pages have some dozens. The more there are, the longer browsers take for what follows. */
const MOST_LEVELS = 300

/** In letters. So many are read in good time, whatever they are. */
const PIECE = 2000

/** The HTML itself; only its text if the browser would take too long to read it. */
export function withoutSlowMarkup(html: string): string {
  return html.length > PIECE && isSlow(html) ? html.replaceAll(/<[^<>]*>?/g, ' ').replaceAll(/\s+/g, ' ') : html
}

function isSlow(html: string): boolean {
  // Without a window it runs no script and loads nothing.
  const trial = document.implementation.createHTMLDocument()
  const start = performance.now()
  trial.open()
  for (let end = PIECE; end < html.length + PIECE; end += PIECE) {
    trial.write(html.slice(end - PIECE, end))
    if (levelsOf(trial) > MOST_LEVELS) return true
    // Bold text that isn't closed in its paragraph is opened anew in each that follows. Slow phones read ten times as fast.
    if (performance.now() - start > 2000 + end / 300) return true
  }
  return false
}

function levelsOf({ documentElement }: Document): number {
  let levels = 0
  for (let element: Element | null = documentElement; element; element = element.lastElementChild) levels++
  return levels
}
