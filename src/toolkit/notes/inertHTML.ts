import { withoutSlowMarkup } from '../text/slowHTML'

let inert: Document | null = null

/**
 * A document without a window: its pictures don't load and its handlers don't run. A detached element of the page is no
 * such place. What is made here comes to life when it is moved into the page, so it must be cleaned first.
 */
export function inertDocument(): Document {
  inert ??= document.implementation.createHTMLDocument('')
  return inert
}

// What is parsed here isn't in the inert document: in any document, browsers take a hundred times as long for sounds and
// nested summaries, and ever longer for comments.

/** An element that holds the parsed HTML. */
export function parseInertHTML(html: string): HTMLElement {
  return parseWithin('div', html)
}

/** The body of a whole page, or of a piece of one: without its title, but with the style that holds for all of it. */
export function parseInertPage(html: string): HTMLElement {
  const page = parseWithin('html', html)
  return page.querySelector('body') ?? page
}

function parseWithin(name: string, html: string): HTMLElement {
  const container = inertDocument().createElement(name)
  container.innerHTML = withoutSlowMarkup(html)
  return container
}
