import type { Observable } from 'rxjs'
import type { HistoryEntry } from '../basics/historyEntry'
import type { Document } from '../document/views/document'
import type { EditSession, Selection } from '../editing/context/editContext'
import type { EditRequest } from '../editing/context/editRequest'
import type { LockedObject } from '../editing/context/lockedObjects'
import type { Publisher } from '../toolkit/streams/streams'
import type { DocumentJson } from './binding/sharedJson'
import type { CommentThread } from './comments/commentRecords'
import type { RenderCommentThread } from './comments/shownThreads'
import type { CollaborationEvents } from './hostMessages'
import type { CollaboratorStatus } from './presence/collaborators'

/** What co-editing and the assistant need of the page. */
export interface EditorPort {
  send<Name extends keyof CollaborationEvents>(name: Name, payload: CollaborationEvents[Name]): void
  /** Null when the person gives none. */
  requestFilePassword(incorrect: boolean): Promise<string | null>
  /** Tells the host that the file has a data structure that is newer than the page. */
  reportNewerFile(dataStructureVersion: string): void
  setEditorMode(editable: boolean): void
  /** Null while no document is shown. */
  currentEditor(): CoEditor | null
  /** Takes a place in the order of loads for a document that is still to come. */
  reserveLoad(): ReservedLoad

  /** The host has a panel open in which the person edits what is selected. */
  readonly $hasCollaborationLock: Observable<boolean>
  // A session fills these, and leaves them empty.
  readonly $collaborativeStatus: Publisher<readonly CollaboratorStatus[]>
  readonly $lockedObjects: Publisher<readonly LockedObject[]>
  readonly $commentThreads: Publisher<readonly CommentThread[]>
  readonly $renderCommentThreads: Publisher<readonly RenderCommentThread[]>
}

/** Both ways to show a document answer whether this very one is shown; why not, they tell the host. */
export interface ReservedLoad {
  /** Whether a document that was asked for later has been read. */
  isOvertaken(): boolean
  showDocument(
    read: { readonly document: Document; readonly json: DocumentJson },
    translatesTemplateTexts: boolean,
  ): Promise<boolean>
  showMarkdown(markdown: string): Promise<boolean>
}

/** The editor of one shown document. */
export type CoEditor = SharedEditor & {
  /** The present entry of its own history, whenever that is another or holds another document. */
  readonly $historyHead: Publisher<HistoryEntry<Document>>
  readonly $currentSheetId: Publisher<string>
  readonly $currentSheetState: Observable<WatchedSheet>
  getCurrentSheetState(): WatchedSheet
  switchSheet(id: string): void
  makeUndoHandler(): (() => void) | null
  flushMultistepChange(): void
}

/** What keeping an editor in step with a shared document takes. */
export interface SharedEditor {
  readonly $doc: Publisher<Document>
  /** From now on undo and redo are the shared history's, and the editor keeps no earlier documents. Null ends that. */
  shareHistory(history: SharedHistory | null): void
  /** Shows a document without making it a step. */
  adoptDocument(document: Document): void
}

/** The person's own steps in a co-edited map. */
export interface SharedHistory {
  canUndo(): boolean
  canRedo(): boolean
  undo(): void
  redo(): void
  /** Writes what has been edited, and shows what colleagues have written. */
  flush(): void
  /** Writes what has been edited as a step now. */
  flushLocalChanges(): void
  /** Writes what has been edited now, as something that cannot be taken back. */
  flushWithoutStep(): void
}

export interface WatchedSheet {
  readonly $selection: Publisher<Selection | null>
  readonly $editSession: Publisher<EditSession | null>
  readonly $editRequest: Observable<EditRequest>
}
