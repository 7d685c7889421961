import * as Y from 'yjs'
import { randomId } from '../../basics/randomId'
import { indexContent } from '../binding/contentEdit'
import type { PatchWithElements } from '../binding/documentPatch'
import { applyDocumentPatchToSharedDocument } from '../binding/patchWriting'
import { readMainDocument } from '../binding/sharedJson'
import type { DocumentSync } from '../session/documentSync'
import { ChatbotOrigin } from '../session/origins'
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

    async applyPatch(patch, toolCallId, guard) {
      sync.flush()
      guard()
      if (!sync.canWrite()) throw new ChatbotPatchError('applyFailed', 'The file is read-only')
      const origin = new ChatbotOrigin(toolCallId, randomId())
      sync.runChatbotWrite(origin, () => {
        preflightChatbotPatch(main.json().content, patch)
        clientId ??= unusedClientIdOf(live)
        Y.applyUpdate(live, updateForPatch(sync, patch, clientId), origin)
      })
      return sync.assistantSteps().includes(origin.undoStackItemID) ? origin.undoStackItemID : null
    },

    canUndo(ids) {
      sync.flush()
      const last = sync.assistantSteps().slice(-ids.length)
      return sync.canWrite() && ids.length > 0 && ids.every((id, index) => id === last[index])
    },

    undoLastStep() {
      sync.undoLastStepAlone()
      return true
    },
  }
}

/**
 * Applies the patch to a copy: a transaction that fails halfway cannot be rolled back, and would reach everybody. Fails if
 * it takes away what a colleague is working on.
 */
function updateForPatch({ main, isInWork }: DocumentSync, patch: PatchWithElements, clientId: number): Uint8Array {
  const shadow = new Y.Doc({ gc: false })
  const updates: Uint8Array[] = []
  let isComplete: boolean
  try {
    Y.applyUpdate(shadow, Y.encodeStateAsUpdate(main.shared))
    shadow.clientID = clientId
    shadow.on('update', update => updates.push(update))
    isComplete = !applyDocumentPatchToSharedDocument(shadow, patch).sheetOrderSkipped
  } catch (error) {
    throw new ChatbotPatchError('applyFailed', `Shadow apply threw: ${error}`)
  } finally {
    shadow.destroy()
  }
  if (!isComplete) throw new ChatbotPatchError('applyFailed', 'Shadow apply returned an incomplete report')
  const kept = indexContent(readMainDocument(shadow).content)
  if ([...main.index().keys()].some(id => isInWork(id) && !kept.has(id))) {
    throw new ChatbotPatchError('applyFailed', 'A colleague is working on what the patch removes')
  }
  const [update] = updates
  if (!update) throw new ChatbotPatchError('applyFailed', 'Shadow apply produced no effective update')
  return update
}

/** All that the assistant writes into a document has one author of its own. */
function unusedClientIdOf(live: Y.Doc): number {
  for (;;) {
    const id = 1 + Math.floor(Math.random() * (2 ** 32 - 1))
    if (id !== live.clientID && !live.store.clients.has(id)) return id
  }
}
