/*
 * Adds loading, saving and searching to the text editor, with HTML as the form that all three
 * share. What comes in is cleaned, parsed and loaded as a document, and what goes out is written
 * from the current document. Searching works on that written HTML, and a replacement is loaded
 * back like any other note.
 */
import { parseCleanNote } from '../../../toolkit/notes/cleaner'
import { notesDataToHTML } from '../../../toolkit/notes/converter'
import {
  type FindOptions,
  type FindResult,
  type FoundRange,
  findHTML,
  type ReplaceResult,
  replaceHTML,
  replaceHTMLByRanges,
} from '../../../toolkit/notes/finder'
import type { LatestNotesData, NotesData } from '../../../toolkit/notes/notesData'
import { documentTextOf } from '../document/offsets'
import { readNote } from '../document/readHTML'
import { writeNote } from '../document/writeHTML'
import { NoteTextEditor } from './noteTextEditor'

/** The text editor with loading, saving and searching. */
export class Editor extends NoteTextEditor {
  /** Loading is no undo step and keeps the history. */
  setHTML(html: string): void {
    this.load(readNote(parseCleanNote(html)))
  }

  setNoteData(data: NotesData | null): void {
    this.setHTML(notesDataToHTML(data))
  }

  /** Null for an empty note. The plain text ends with a line feed. */
  getNoteData(): LatestNotesData | null {
    // Read once, since each access writes the whole note again. An empty note gives the empty
    // text, which leads to null.
    const { html } = this
    return html ? { realHTML: { content: html }, plain: { content: documentTextOf(this.getDocument()) } } : null
  }

  /** Without the closing line feed. */
  get textLength(): number {
    return documentTextOf(this.getDocument()).length - 1
  }

  get htmlLength(): number {
    return this.html.length
  }

  find(text: string, options?: FindOptions): FindResult {
    return findHTML(this.html, text, options)
  }

  replace(text: string, replacement: string, options?: FindOptions): ReplaceResult {
    return this.loadResult(replaceHTML(this.html, text, replacement, options))
  }

  /**
   * The ranges are applied to the HTML as it is now, so an edit made after the search can leave
   * them pointing elsewhere.
   */
  replaceByRanges(ranges: readonly FoundRange[], replacement: string): ReplaceResult {
    return this.loadResult(replaceHTMLByRanges(this.html, ranges, replacement))
  }

  private get html(): string {
    return writeNote(this.getDocument())
  }

  /**
   * Loads the HTML even when nothing was replaced, and hands the result on unchanged.
   */
  private loadResult(result: ReplaceResult): ReplaceResult {
    this.setHTML(result.html)
    return result
  }
}
