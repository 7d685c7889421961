import { serializeDocumentContent } from '../../document/content/writing/contentWriter'
import { isStructurallyEqual } from '../../document/equality'
import type { RawObject } from '../../document/rawJson'
import { shareEqualRecords } from '../../document/repository/recordSharing'
import { Document } from '../../document/views/document'
import { editBetween, type IndexedContent, indexContent, isEmptyEdit } from '../binding/contentEdit'
import { makeListsFor, writeEdit } from '../binding/editWriting'
import type { MainDocument } from '../binding/mainDocument'
import { ownValueChanges, writeValue } from '../binding/ownValues'
import { insertIntoSharedList, sharedContentOf, sharedMetadataOf } from '../binding/sharedJson'
import type { SharedEditor } from '../editorPort'
import { makeBuriedWork } from './buriedWork'
import { newerVersionOf, readWithRepairs, type StartReading } from './documentReading'
import { ChatbotOrigin, DEFAULT_LOCAL_ORIGIN, UNTRACKED_ORIGIN } from './origins'
import { makePassTimer } from './passTimer'
import { assistantStepsOf, makeUndoManager, takeStep, undoLastStepAlone, watchAssistantSteps } from './sharedUndo'

/**
 * Keeps an editor's document in step with a shared one, in two passes. The local pass writes what was edited since the
 * two were last equal. The remote pass runs the local one, and then shows what the shared document holds. Neither ever
 * waits: passes that overlapped would write an edit twice, or drop it.
 */
export type DocumentSync = {
  readonly main: MainDocument
  canWrite(): boolean
  /** Runs the passes that are waiting. */
  flush(): void
  scheduleRemotePass(): void
  /** Runs a write with a `ChatbotOrigin`, and shows its result before it answers. */
  runChatbotWrite<Result>(write: () => Result): Result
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

export type SyncSurroundings = {
  canWrite(): boolean
  onAssistantStepsChange(): void
  /** Once, when a colleague's newer app has made the file one that this page must leave alone. */
  onNewerFile(dataStructureVersion: string): void
}

/** `start` is what was read when the editor was asked for. Both sides may differ from it by now. */
export function startDocumentSync(
  main: MainDocument,
  editor: SharedEditor,
  start: StartReading,
  surroundings: SyncSurroundings,
): DocumentSync {
  const { shared } = main
  const { $doc } = editor
  const undoManager = makeUndoManager(shared)
  const reportSteps = watchAssistantSteps(undoManager, surroundings.onAssistantStepsChange)
  const buriedWork = makeBuriedWork(main)
  const localTimer = makePassTimer(localPass)
  const remoteTimer = makePassTimer(remotePass)
  /** The last document of the editor that holds no edit still to be written. */
  let synced = snapshotOf(start.document)
  let hasReportedNewerFile = false

  const canWrite = () => surroundings.canWrite() && newerVersionOf(main) === null
  const hasWaitingChanges = () => $doc.value !== synced.document

  function localPass(origin: symbol = DEFAULT_LOCAL_ORIGIN): void {
    localTimer.cancel()
    if (!hasWaitingChanges()) return
    const edited = snapshotOf($doc.value)
    if (canWrite()) writeDifference(synced.form(), edited.form(), origin)
    synced = edited
    reportSteps()
  }

  function writeDifference(before: StoredForm, after: StoredForm, origin: symbol): void {
    const edit = editBetween(before.content, after.content)
    const metadataChanges = ownValueChanges(before.metadata, after.metadata)
    if (isEmptyEdit(edit) && metadataChanges.length === 0) return
    buriedWork.aroundOwnWrite(() => {
      buriedWork.noteValues(edit)
      const index = main.index()
      shared.transact(() => makeListsFor(shared, index, edit), UNTRACKED_ORIGIN)
      const moved = shared.transact(() => {
        for (const change of metadataChanges) writeValue(sharedMetadataOf(shared), change)
        return writeEdit(shared, index, edit)
      }, origin)
      buriedWork.noteElements(edit, moved)
    })
  }

  function remotePass({ keepsSteps = false, alwaysShows = false } = {}): void {
    remoteTimer.cancel()
    localPass()
    const newerVersion = newerVersionOf(main)
    if (newerVersion !== null) {
      if (!hasReportedNewerFile) surroundings.onNewerFile(newerVersion)
      hasReportedNewerFile = true
      return
    }
    if (canWrite()) {
      shared.transact(buriedWork.writeAgain, UNTRACKED_ORIGIN)
      if (main.elements().length === 0) shared.transact(writeShownSheets, UNTRACKED_ORIGIN)
    }
    const { document: read, hasChangedIds } = readWithRepairs(main, start.readVersion, canWrite())
    // Taking back a step of before would act on the wrong one of two copies.
    if (hasChangedIds && !keepsSteps) undoManager.clear()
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
  function writeAndShow<Result>(write: () => Result, options: Parameters<typeof remotePass>[0]): Result {
    flush()
    const result = buriedWork.aroundOwnWrite(write)
    remotePass(options)
    return result
  }

  // The editor turns to the sheet of a step before it is taken back, and only a new document makes it leave a lost one.
  const showStep = (step: () => void) => writeAndShow(() => noteStep(step), { alwaysShows: true })

  /** What a step brings back is the person's work once more, and can be buried like any other. */
  function noteStep(step: () => void): void {
    const formerIndex = main.index()
    const former = indexContent(main.json().content)
    step()
    const edit = editBetween(former, indexContent(main.json().content))
    // An element that moves back is as it was before it moved, without what colleagues have changed in it since.
    const values = edit.values.filter(({ id }) => formerIndex.get(id)?.node === main.index().get(id)?.node)
    buriedWork.noteValues({ ...edit, values })
    buriedWork.noteElements({ ...edit, removals: [] }, formerIndex)
  }

  function onUpdate(_update: Uint8Array, origin: unknown): void {
    const isOwn = origin === DEFAULT_LOCAL_ORIGIN || origin === UNTRACKED_ORIGIN || origin === undoManager
    if (isOwn || origin instanceof ChatbotOrigin) return
    buriedWork.noteRemoteUpdate()
    remoteTimer.schedule()
  }

  shared.on('update', onUpdate)
  editor.shareHistory({
    canUndo: () => canWrite() && (undoManager.canUndo() || hasWaitingChanges()),
    canRedo: () => canWrite() && undoManager.canRedo() && !hasWaitingChanges(),
    undo: () => showStep(() => takeStep(undoManager, 'undo')),
    redo: () => showStep(() => takeStep(undoManager, 'redo')),
    flushLocalChanges: () => localPass(),
    flushWithoutStep: () => localPass(UNTRACKED_ORIGIN),
  })
  const following = $doc.subscribe(() => {
    if (hasWaitingChanges()) localTimer.schedule()
  })
  localPass(UNTRACKED_ORIGIN)
  if (!isStructurallyEqual(main.json(), start.sharedJson)) remotePass()

  return {
    main,
    canWrite,
    flush,
    scheduleRemotePass: remoteTimer.schedule,
    runChatbotWrite: write => writeAndShow(write, { keepsSteps: true }),
    assistantSteps: () => assistantStepsOf(undoManager),
    undoLastStepAlone: () => showStep(() => undoLastStepAlone(undoManager)),
    confirmWrites: buriedWork.confirm,
    forgetConfirmedWrites: buriedWork.forgetConfirmed,
    stop() {
      following.unsubscribe()
      shared.off('update', onUpdate)
      remoteTimer.cancel()
      editor.shareHistory(null)
      localPass()
      undoManager.clear()
      undoManager.destroy()
      reportSteps()
    },
  }
}

type StoredForm = { readonly content: IndexedContent; readonly metadata: RawObject }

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
