/*
 * Applies patches to a co-edited document by working out the result on plain JSON and writing just
 * the difference. The sync object does the writing and keeps the list of the assistant's steps, in
 * which the ids for undoing are looked up later. The adapter itself remembers no more than the
 * client id that it writes under.
 */
import * as Y from 'yjs'
import { randomId } from '../../basics/randomId'
import { editBetween, indexContent, isEmptyEdit } from '../binding/contentEdit'
import { patchedJson } from '../binding/documentPatch'
import { ownValueChanges } from '../binding/ownValues'
import type { DocumentSync } from '../session/documentSync'
import type { ChatbotAdapter } from './chatbotAdapter'
import { ChatbotPatchError } from './patchErrors'
import { preflightChatbotPatch } from './patchPreflight'

/** Writes into the shared document, and takes steps back from it. */
export function makeCloudChatbotAdapter(sync: DocumentSync): ChatbotAdapter {
  const { main } = sync
  const live = main.shared
  let clientId: number | undefined

  return {
    currentContent() {
      sync.flush()
      return main.json().content
    },

    currentState() {
      sync.flush()
      return { stateVector: [...Y.encodeStateVector(live)] }
    },

    async applyPatch(patch, _toolCallId, guard) {
      sync.flush()
      // Nothing from here to the write awaits, so the map can't be switched in between.
      guard()
      if (!sync.canWrite()) throw new ChatbotPatchError('applyFailed', 'The file is read-only')
      const before = main.json()
      preflightChatbotPatch(before.content, patch)
      const after = patchedJson(before, patch)
      const edit = editBetween(indexContent(before.content), indexContent(after.content))
      const metadataChanges = ownValueChanges(before.metadata, after.metadata)
      const { updatedElements = {}, metadata = {} } = patch.documentPatch
      // One that gives elements the values that they have already is no step, and no failure either.
      if (isEmptyEdit(edit) && Object.keys({ ...updatedElements, ...metadata }).length === 0)
        throw new ChatbotPatchError('applyFailed', 'Shadow apply produced no effective update')
      // One such element refuses the whole patch, before anything is written.
      if (edit.removals.some(({ id }) => sync.isInWork(id)))
        throw new ChatbotPatchError('applyFailed', 'A colleague is working on what the patch removes')
      const undoItemId = randomId()
      clientId ??= unusedClientIdOf(live)
      sync.writeAssistantEdit(edit, metadataChanges, { undoItemId, clientId })
      // The write may leave no step under this id, and then there is nothing to offer for undoing.
      return sync.assistantSteps().includes(undoItemId) ? undoItemId : null
    },

    canUndo(ids) {
      sync.flush()
      // For steps a, b, c the ids [b, c] fit and [a, b] don't. An empty list needs its own test
      // below: `slice(-0)` gives the whole list, and `every` holds for no ids.
      const last = sync.assistantSteps().slice(-ids.length)
      return sync.canWrite() && ids.length > 0 && ids.every((id, index) => id === last[index])
    },

    undoLastStep() {
      // Doesn't check what the last step is, so `canUndo` has to be asked first.
      sync.undoLastStepAlone()
      return true
    },
  }
}

/** All that the assistant writes into a document has one author of its own. */
function unusedClientIdOf(live: Y.Doc): number {
  for (;;) {
    // From 1 to 2 ** 32 - 1. An id that is in use is drawn again, because Yjs identifies content
    // by client and clock, and two writers under one id would clash.
    const id = 1 + Math.floor(Math.random() * (2 ** 32 - 1))
    if (id !== live.clientID && !live.store.clients.has(id)) return id
  }
}
