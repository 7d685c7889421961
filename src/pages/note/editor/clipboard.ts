import { DOMParser, Fragment, Slice } from 'prosemirror-model'
import type { EditorProps } from 'prosemirror-view'
import { cleanNoteHTML } from '../../../toolkit/notes/cleaner'
import { parseInertHTML } from '../../../toolkit/notes/inertHTML'
import { Hidden, OtherBlocks, ShownAsBlock, SideBySide } from '../../../toolkit/text/shownElements'
import { isBlock, readNote } from '../document/readHTML'
import { nodeTypes, noteSchema } from '../document/schema'
import { makeListsOfOfficeItems } from './officeLists'

class PastedHTMLParser extends DOMParser {
  override parseSlice(container: Element): Slice {
    for (const row of container.querySelectorAll('tr')) partCellsByTabs(row)
    return Slice.maxOpen(readNote(container).content)
  }
}

/** A note has no tables: a row becomes a line. */
function partCellsByTabs(row: Element): void {
  const contents = Array.from(row.children, (cell, index) => [index > 0 ? '\t' : '', ...contentOfCell(cell).childNodes])
  row.replaceChildren(...contents.flat())
}

/** Word processors have a paragraph in each cell. */
function contentOfCell(cell: Element): Element {
  const block = cell.querySelector(':scope > :is(p, div):only-child')
  return block?.textContent.trim() === cell.textContent.trim() ? block : cell
}

/** The display of a page's elements goes with their styles. What it makes of the text stays. */
function asShown(html: string): string {
  const container = parseInertHTML(html)
  for (const element of container.querySelectorAll(`select, ${Hidden}`)) element.remove()
  makeListsOfOfficeItems(container)
  const lines = `${OtherBlocks}, ${ShownAsBlock}`
  // The inner ones first: what becomes a line needs no gap.
  for (const element of [...container.querySelectorAll(`${lines}, ${SideBySide}`)].reverse()) {
    for (const child of element.matches(SideBySide) ? [...element.childNodes].slice(1) : []) {
      if (!isBlock(child) && !isBlock(child.previousSibling)) child.before(' ')
    }
    if (isBlock(element) || !element.matches(lines)) continue
    const line = element.ownerDocument.createElement('div')
    element.replaceWith(line)
    line.append(element)
  }
  return container.innerHTML
}

/** What is pasted or dropped is read like a note that is loaded. Files are not taken. */
export function makeClipboardProps(): EditorProps {
  return {
    transformPastedHTML: html => cleanNoteHTML(asShown(html)),
    clipboardParser: new PastedHTMLParser(noteSchema, []),
    // By itself, the library drops empty lines from pasted text and puts them into copied text.
    clipboardTextParser(text, $context) {
      const contentOf = (line: string) => (line ? noteSchema.text(line, $context.marks()) : null)
      return Slice.maxOpen(
        Fragment.from(text.split(/\r\n?|[\n\v]/).map(line => nodeTypes.line.create(null, contentOf(line)))),
      )
    },
    clipboardTextSerializer: ({ content }) => content.textBetween(0, content.size, '\n'),
    // With neither text nor HTML, the library would let the browser paste, which makes a picture of a file.
    handlePaste: (_view, _event, slice) => slice.size === 0,
    handleDrop: (_view, event) => Boolean(event.dataTransfer?.files.length),
  }
}
