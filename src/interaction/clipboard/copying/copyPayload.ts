import type { DocumentBuilder } from '../../../document/commands/documentBuilder'
import type { ClipboardItem } from '../../../editing/context/clipboardItem'
import type { ExecutorFactory } from '../../../editing/context/executor'
import type { MarkerResourceLoader } from '../formats/customMarkers'

/** Where a copy puts what it makes. */
export interface CopyPayload {
  /** Of the portable document. Copied objects add one sheet to it; copied text leaves it empty. */
  readonly builder: DocumentBuilder
  /** Is told the paths of the files that the portable document refers to. */
  exportResources(paths: readonly string[]): void
  /** Is told what other programs get. A copy that comes to nothing doesn't call it. */
  setItems(items: readonly ClipboardItem[]): void
  /** Deletes what is selected in the edited title, for a cut. */
  deleteText?(): void
}

export type CopyExecutorFactory = ExecutorFactory<
  CopyPayload,
  { readonly loadCustomMarkerResourceDataUrl?: MarkerResourceLoader }
>
