import { Hidden, OtherBlocks, ShownAsBlock, SideBySide } from '../../../toolkit/copiedHTML/shownElements'
import { keepsWhiteSpaceAround } from '../../../toolkit/copiedHTML/whiteSpace'
import { parseInertHTML } from '../../../toolkit/notes/inertHTML'
import { isBlock } from '../document/readHTML'
import { makeListsOfOfficeItems } from './pastedLists'

/** The display of a page's elements goes with their styles. What it makes of the text stays. */
export function asShown(html: string): string {
  const container = parseInertHTML(html)
  for (const element of container.querySelectorAll(`select, ${Hidden}`)) element.remove()
  // A note has no formulas. Their letters stay.
  for (const formula of container.querySelectorAll('math')) formula.replaceWith(formula.textContent)
  for (const element of container.querySelectorAll('*')) keepLineBreaks(element)
  makeListsOfOfficeItems(container)
  const lines = `${OtherBlocks}, ${ShownAsBlock}`
  // The inner ones first: what becomes a line needs no gap.
  for (const element of [...container.querySelectorAll(`${lines}, ${SideBySide}`)].reverse()) {
    if (element.matches(SideBySide)) partInlineChildren(element)
    if (element.matches(lines) && !isBlock(element)) wrapInLine(element)
  }
  return container.innerHTML
}

/** Chats show the line ends of their source. Those between blocks only lay it out. */
function keepLineBreaks(element: Element): void {
  // A copy: after each change, browsers count the live list anew from its start.
  for (const text of [...element.childNodes]) {
    const isGap = text.textContent?.trim() === '' && (isBlock(text.previousSibling) || isBlock(text.nextSibling))
    if (!(text instanceof Text) || !text.data.includes('\n') || isGap || !keepsWhiteSpaceAround(text)) continue
    const lines = element.ownerDocument.createDocumentFragment()
    for (const [index, line] of text.data.split('\n').entries()) {
      if (index > 0) lines.append(element.ownerDocument.createElement('br'))
      lines.append(line)
    }
    text.replaceWith(lines)
  }
}

function partInlineChildren(element: Element): void {
  for (const child of [...element.childNodes].slice(1)) {
    if (!isBlock(child) && !isBlock(child.previousSibling)) child.before(' ')
  }
}

function wrapInLine(element: Element): void {
  const line = element.ownerDocument.createElement('div')
  element.replaceWith(line)
  line.append(element)
}

/** A note has no tables: a row becomes a line. */
export function partCellsByTabs(row: Element): void {
  const contents = Array.from(row.children, (cell, index) => [index > 0 ? '\t' : '', ...contentOfCell(cell).childNodes])
  row.replaceChildren(...contents.flat())
}

/** Word processors have a paragraph in each cell. */
function contentOfCell(cell: Element): Element {
  let last: ChildNode | null = cell
  while (last?.lastChild) last = last.lastChild
  // The last line of a cell ends with its row. Many programs have nothing else in an empty one.
  if (last?.nodeName === 'BR') last.remove()
  const block = cell.querySelector(':scope > :is(p, div):only-child')
  return block?.textContent.trim() === cell.textContent.trim() ? block : cell
}
