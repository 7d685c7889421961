import { QuillDeltaToHtmlConverter } from 'quill-delta-to-html'

/** The HTML of a note that is stored as the operations of a rich-text delta. */
export function opsToHTML(ops: readonly unknown[]): string {
  return new QuillDeltaToHtmlConverter([...ops], { paragraphTag: 'div' }).convert()
}
