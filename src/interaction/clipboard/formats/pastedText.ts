/** Some spreadsheets write a single cell without its table. */
export const SIGN_OF_CELLS = /<td\b|data-sheets-/i

/** A cell of several lines, as spreadsheets write it. Three quotes in a row are rather those of a program. */
const QUOTED_CELL = /(^|[\t\n])"(?!"")([^"]*(?:""[^"]*)*)"(?=\t|\r?\n|$)/g

/**
 * The plain text of the clipboard as somebody would type it. Other programs end a copied cell or paragraph with line
 * breaks, which would be empty lines in a title: `ending` takes their place, but for a lone cell. Line breaks inside a cell
 * become soft ones: they part no topics.
 */
export function pastedText(text: string, html = '', ending = ''): string {
  // The app's own copies have no more lines than were typed.
  if (html.includes('korva-vk-')) return text
  const hasCells = SIGN_OF_CELLS.test(html)
  const unquoted = hasCells ? text.replace(QUOTED_CELL, unquotedCell) : text
  const end = unquoted.trimEnd().length
  const words = unquoted.slice(0, end)
  const isLoneCell = hasCells && !/[\t\r\n]/.test(words)
  return words + unquoted.slice(end).replace(/[\r\n].*/s, isLoneCell ? '' : ending)
}

function unquotedCell(quoted: string, start: string, cell: string): string {
  return cell.includes('\n') ? start + cell.replaceAll('""', '"').replace(/\r?\n/g, '\v') : quoted
}
