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

/**
 * An element that holds the parsed HTML. It isn't in the inert document: there, browsers take a hundred times as long for
 * sounds and nested summaries, and ever longer for comments.
 */
export function parseInertHTML(html: string): HTMLElement {
  const container = inertDocument().createElement('div')
  container.innerHTML = withoutSlowMarkup(html)
  return container
}
