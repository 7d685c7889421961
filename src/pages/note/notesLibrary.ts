/*
 * Gathers the editor, the format converters, the finder and a few constants into one object. The
 * finder works on HTML, so the two wrappers here turn notes data into HTML before searching, and
 * replacement turns its result back into notes data.
 */
import * as converter from '../../toolkit/notes/converter'
import { opsToHTML } from '../../toolkit/notes/deltaNotes'
import * as finder from '../../toolkit/notes/finder'
import { HTMLtoKorva8, Korva8ToHTML } from '../../toolkit/notes/legacyNotes'
import type { NotesData } from '../../toolkit/notes/notesData'
import { htmlToPlainText } from '../../toolkit/notes/plainText'
import { TextStyles } from './document/schema'
import { Editor } from './editor/editor'
import { ActionNames } from './editor/shortcuts'

/** The page-wide object `Notes`: all that can be done with notes, also what the page itself has no use for. */
export const Notes = {
  Editor,
  Converter: { ...converter, htmlToPlainText, Korva8ToHTML, HTMLtoKorva8, opsToHTML },
  Finder: {
    ...finder,
    find: (data: NotesData, text: string, options?: finder.FindOptions) =>
      finder.findHTML(converter.notesDataToHTML(data), text, options),
    // Only the `html` of the finder's result is converted back; anything else that the result
    // holds doesn't reach the caller.
    replace: (data: NotesData, text: string, replacement: string, options?: finder.FindOptions) =>
      converter.htmlToNotesData(finder.replaceHTML(converter.notesDataToHTML(data), text, replacement, options).html),
  },
  Type: { TextStyles },
  Shortcut: { ActionNames },
}
