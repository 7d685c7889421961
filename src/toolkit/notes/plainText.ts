import { parseInertHTML } from './inertHTML'

/** HTML that reads as the text does. */
export function plainTextToHTML(text: string): string {
  return text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;').replaceAll('\n', '<br>')
}

/** The texts of the HTML, with nothing between its blocks. */
export function htmlToPlainText(html: string): string {
  return parseInertHTML(html).textContent
}
