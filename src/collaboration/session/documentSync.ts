import type * as Y from 'yjs'
import { isStructurallyEqual } from '../../basics/equality'
import type { RawObject } from '../../basics/rawJson'
import { serializeDocumentContent } from '../../document/content/writing/contentWriter'
import { shareEqualRecords } from '../../document/repository/recordSharing'
import { Document } from '../../document/views/document'
import { type ContentEdit, editBetween, type IndexedContent, indexContent, isEmptyEdit } from '../binding/contentEdit'
import { removeDoubles } from '../binding/doubles'
import { writeEdit } from '../binding/editWriting'
import type { MainDocument } from '../binding/mainDocument'
import { ownValueChanges, type ValueChange, writeValue } from '../binding/ownValues'
import { insertIntoSharedList, sharedContentOf, sharedMetadataOf } from '../binding/sharedJson'
import type { SharedEditor } from '../editorPort'
import { newerVersionOf, readWithRepairs, type StartReading } from './documentReading'
import { makeBuriedWork } from './merging/buriedWork'
import { makePlacesAfterMerge } from './merging/placesAfterMerge'
import { DEFAULT_LOCAL_ORIGIN } from './origins'
import { makePassTimer } from './passTimer'
import { makeSharedUndo, watchAssistantSteps } from './sharedUndo'

/**
 * Keeps an editor's document in step with a shared one, in two passes. The local pass writes what was edited since the
 * two were last equal. The remote pass runs the local one, and then shows what the shared document holds. Neither ever
 * waits: passes that overlapped would write an edit twice, or drop it.
 */
export interface DocumentSync {
  readonly main: MainDocument
  canWrite(): boolean
  /** Whether a colleague is working on the element. */
  isInWork(id: string): boolean
  /** Runs the passes that are waiting. */
  flush(): void
  scheduleRemotePass(): void
  /** Writes an edit of the assistant, and shows it before it answers. */
  writeAssistantEdit(edit: ContentEdit, metadataChanges: readonly ValueChange[], step: AssistantStep): void
  /** The undo steps, the oldest first: the ids of the assistant's, and null for the others. */
  assistantSteps(): readonly (string | null)[]
  undoLastStepAlone(): void
  /** The server has all that was written. */
  confirmWrites(): void
  /** Nothing that the server had is ever written again. */
  forgetConfirmedWrites(): void
  /** After one last local pass. */
  stop(): void
}

interface AssistantStep {
  readonly undoItemId: string
  /** As whom the shared document knows the assistant. */
  readonly clientId: number
}

export interface SyncSurroundings extends Pick<DocumentSync, 'canWrite' | 'isInWork'> {
  onAssistantStepsChange(): void
  /** When a colleague's newer app has made the file one that this page must leave alone; null when it no longer is. */
  onNewerFile(dataStructureVersion: string | null): void
}

/** `start` is what was read when the editor was asked for. Both sides may differ from it by now. */
export function syncSharedDocument(
  main: MainDocument,
  editor: SharedEditor,
  start: StartReading,
  surroundings: SyncSurroundings,
): DocumentSync {
  const { shared } = main
  const { $doc } = editor
  const buriedWork = makeBuriedWork(main)
  const placesAfterMerge = makePlacesAfterMerge(main)
  const steps = makeSharedUndo(main, { apply: writeOwn, isInWork: surroundings.isInWork })
  const reportSteps = watchAssistantSteps(steps, surroundings.onAssistantStepsChange)
  const localTimer = makePassTimer(localPass)
  const remoteTimer = makePassTimer(remotePass)
  /** The last document of the editor that holds no edit still to be written. */
  let synced = snapshotOf(start.document)
  let hasReportedNewerFile = false

  const canWrite = () => surroundings.canWrite() && newerVersionOf(main) === null
  const hasWaitingChanges = () => $doc.value !== synced.document

  function localPass({ isStep = true } = {}): void {
    localTimer.cancel()
    if (!hasWaitingChanges()) return
    const edited = snapshotOf($doc.value)
    if (canWrite()) {
      mendMerge()
      writeDifference(synced.form(), edited.form(), isStep)
    }
    synced = edited
    reportSteps()
  }

  /** Before anything is written by id: of two copies, an edit would find the wrong one. */
  function mendMerge(): void {
    buriedWork.noteDoubles(shared.transact(() => removeDoubles(main), DEFAULT_LOCAL_ORIGIN))
    shared.transact(buriedWork.writeAgain, DEFAULT_LOCAL_ORIGIN)
  }

  function writeDifference(before: StoredForm, after: StoredForm, isStep: boolean): void {
    const edit = editBetween(before.content, after.content)
    const metadataChanges = ownValueChanges(before.metadata, after.metadata)
    if (isEmptyEdit(edit) && metadataChanges.length === 0) return
    const write = () => writeOwn(edit, metadataChanges)
    buriedWork.aroundOwnWrite(() => (isStep ? steps.record(write) : write()))
  }

  /** Inside `aroundOwnWrite`. */
  function writeOwn(edit: ContentEdit, metadataChanges: readonly ValueChange[] = []): void {
    placesAfterMerge.noteOwnEdit(edit)
    buriedWork.noteValues(edit)
    const moved = shared.transact(() => {
      for (const change of metadataChanges) writeValue(sharedMetadataOf(shared), change)
      return writeEdit(shared, main.index(), edit)
    }, DEFAULT_LOCAL_ORIGIN)
    buriedWork.noteElements(edit, moved)
  }

  function remotePass({ alwaysShows = false } = {}): void {
    remoteTimer.cancel()
    localPass()
    const newerVersion = newerVersionOf(main)
    if (hasReportedNewerFile !== (newerVersion !== null)) {
      hasReportedNewerFile = newerVersion !== null
      surroundings.onNewerFile(newerVersion)
    }
    if (newerVersion !== null) return
    if (canWrite()) {
      mendMerge()
      buriedWork.noteDoubles(shared.transact(() => placesAfterMerge.mend($doc.value), DEFAULT_LOCAL_ORIGIN))
      if (main.elements().length === 0) shared.transact(writeShownSheets, DEFAULT_LOCAL_ORIGIN)
    }
    placesAfterMerge.forgetNews()
    const { document: read, hasChangedIds } = readWithRepairs(main, start.readVersion, canWrite())
    // A step of before may name the element that has kept the id, and mean the other.
    if (hasChangedIds) steps.clear()
    buriedWork.refresh()
    reportSteps()
    if (read.sheets.length > 0) show(read, alwaysShows)
  }

  /** Two people have each deleted one of the last two sheets. */
  function writeShownSheets(): void {
    const { content } = serializeDocumentContent($doc.value)
    for (const [index, sheet] of content.entries()) insertIntoSharedList(sharedContentOf(shared), index, sheet)
  }

  function show(read: Document, evenIfEqual: boolean): void {
    const shown = $doc.value.internalRepository
    const repository = shareEqualRecords(read.internalRepository, shown)
    if (repository === shown && !evenIfEqual) return
    synced = snapshotOf(new Document(repository))
    editor.adoptDocument(synced.document)
  }

  function flush(): void {
    if (remoteTimer.isScheduled()) remotePass()
    localPass()
  }

  /** For what changes the shared document itself. Edits that still wait are a step before it. */
  function writeAndShow(write: () => void, options?: Parameters<typeof remotePass>[0]): void {
    flush()
    buriedWork.aroundOwnWrite(write)
    remotePass(options)
  }

  // The editor turns to the sheet of a step before it is taken back, and only a new document makes it leave a lost one.
  const showStep = (takeStep: () => void) => writeAndShow(takeStep, { alwaysShows: true })

  function onUpdate(_update: Uint8Array, origin: unknown, _shared: Y.Doc, { beforeState }: Y.Transaction): void {
    if (origin === DEFAULT_LOCAL_ORIGIN) return
    placesAfterMerge.noteRemoteUpdate(beforeState)
    buriedWork.noteRemoteUpdate()
    remoteTimer.schedule()
  }

  shared.on('update', onUpdate)
  editor.shareHistory({
    canUndo: () => canWrite() && (steps.canUndo() || hasWaitingChanges()),
    canRedo: () => canWrite() && steps.canRedo() && !hasWaitingChanges(),
    undo: () => showStep(steps.undo),
    redo: () => showStep(steps.redo),
    flush,
    flushLocalChanges: () => localPass(),
    flushWithoutStep: () => localPass({ isStep: false }),
  })
  const following = $doc.subscribe(() => {
    if (hasWaitingChanges()) localTimer.schedule()
  })
  localPass({ isStep: false })
  if (!isStructurallyEqual(main.json(), start.sharedJson)) remotePass()

  return {
    main,
    canWrite,
    isInWork: surroundings.isInWork,
    flush,
    scheduleRemotePass: remoteTimer.schedule,
    writeAssistantEdit(edit, metadataChanges, { undoItemId, clientId }) {
      function write(): void {
        const ownId = shared.clientID
        shared.clientID = clientId
        try {
          writeOwn(edit, metadataChanges)
        } finally {
          shared.clientID = ownId
        }
      }
      writeAndShow(() => steps.record(write, undoItemId))
    },
    assistantSteps: steps.assistantSteps,
    undoLastStepAlone: () => showStep(steps.undoLastStepAlone),
    confirmWrites() {
      placesAfterMerge.confirm()
      buriedWork.confirm()
    },
    forgetConfirmedWrites: buriedWork.forgetConfirmed,
    stop() {
      following.unsubscribe()
      shared.off('update', onUpdate)
      remoteTimer.cancel()
      editor.shareHistory(null)
      localPass()
      steps.clear()
      reportSteps()
    },
  }
}

interface StoredForm {
  readonly content: IndexedContent
  readonly metadata: RawObject
}

/** Serialised when it is first needed, and only once: what one pass wrote is what the next one compares with. */
function snapshotOf(document: Document): { readonly document: Document; form(): StoredForm } {
  let form: StoredForm | undefined
  return {
    document,
    form() {
      if (form) return form
      const { content, metadata } = serializeDocumentContent(document)
      form = { content: indexContent(content), metadata }
      return form
    },
  }
}
