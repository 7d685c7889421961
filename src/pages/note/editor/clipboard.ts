import { DOMParser, DOMSerializer, Fragment, Slice } from 'prosemirror-model'
import type { EditorProps } from 'prosemirror-view'
import { cleanNoteHTML } from '../../../toolkit/notes/cleaner'
import { readNote } from '../document/readHTML'
import { nodeTypes, noteSchema } from '../document/schema'
import { asShown, partCellsByTabs } from './pastedHTML'

class PastedHTMLParser extends DOMParser {
  override parseSlice(container: Element): Slice {
    for (const row of container.querySelectorAll('tr')) partCellsByTabs(row)
    return Slice.maxOpen(readNote(container).content)
  }
}

/** An empty line is one only with a line break in it, here as in other programs. */
const copiedHTMLWriter = new DOMSerializer(
  { ...DOMSerializer.nodesFromSchema(noteSchema), line: ({ childCount }) => ['div', childCount > 0 ? 0 : ['br']] },
  DOMSerializer.marksFromSchema(noteSchema),
)

/** What is pasted or dropped is read like a note that is loaded. Files are not taken. */
export function makeClipboardProps(): EditorProps {
  return {
    transformPastedHTML: html => cleanNoteHTML(asShown(html)),
    clipboardParser: new PastedHTMLParser(noteSchema, []),
    clipboardSerializer: copiedHTMLWriter,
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
