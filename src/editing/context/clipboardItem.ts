/** One item of the clipboard or of a drag and drop from outside the page. */
export interface ClipboardItem {
  readonly mimeType: string
  readonly kind: 'string' | 'file' | 'file-link'
  /** The text of a "string" item. */
  readonly content?: string
  /** Where a "file" item lies among the document's resources. */
  readonly resourcePath?: string
  /** The file name to show, of "file" and "file-link" items. */
  readonly name?: string
  /** The link of a "file-link" item, and its path. */
  readonly url?: string
  readonly path?: string
}
