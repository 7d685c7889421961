/*
 * Applies patches to a map that isn't co-edited: the document is written out as JSON, patched,
 * read back and given to the editor as a new one. Checking and reading come before the editor is
 * touched, so a patch that fails there leaves the map as it was. The new history entry is then
 * tied to an id in the shared anchors, which answer later whether it can still be undone.
 */
import { randomId } from '../../basics/randomId'
import { deserializeDocumentContent } from '../../document/content/reading/contentReader'
import { serializeDocumentContent } from '../../document/content/writing/contentWriter'
import { shareEqualRecords } from '../../document/repository/recordSharing'
import { Document } from '../../document/views/document'
import { validateDocumentForLayoutEngine } from '../../editing/layoutEngineVersion'
import { editBetween, indexContent, isEmptyEdit } from '../binding/contentEdit'
import { patchedJson } from '../binding/documentPatch'
import { ownValueChanges } from '../binding/ownValues'
import type { DocumentJson } from '../binding/sharedJson'
import type { CoEditor } from '../editorPort'
import type { ChatbotAdapter } from './chatbotAdapter'
import type { LocalUndoAnchors } from './localUndoAnchors'
import { ChatbotPatchError } from './patchErrors'
import { preflightChatbotPatch } from './patchPreflight'

/** The least time between two writes, in milliseconds: the editor takes closer changes for one step. */
const CHATBOT_LOCAL_WRITE_SPACING = 6

/** Gives the editor a new document, and takes steps back through its own history. */
export function makeLocalChatbotAdapter(editor: CoEditor, anchors: LocalUndoAnchors): ChatbotAdapter {
  const { $doc, $historyHead } = editor
  let lastWriteTime = -Infinity

  function currentJson(): DocumentJson {
    const { content, metadata } = serializeDocumentContent($doc.value)
    return { content, metadata }
  }

  return {
    currentContent: () => currentJson().content,
    currentState: () => ({ localDocument: currentJson() }),

    async applyPatch(patch, toolCallId, guard) {
      // After a write at 100 and with the clock at 102, 4 milliseconds are left to wait. The first
      // write doesn't wait, as the sum is -Infinity.
      const wait = lastWriteTime + CHATBOT_LOCAL_WRITE_SPACING - performance.now()
      if (wait > 0) await new Promise(resolve => setTimeout(resolve, wait))
      // Comes after the wait, during which the map may have changed. Nothing below awaits, so the
      // document read next is the one that is replaced.
      guard()
      const before = currentJson()
      preflightChatbotPatch(before.content, patch)
      const { content, metadata } = patchedJson(before, patch)
      const read = validateDocumentForLayoutEngine(deserializeDocumentContent(content, metadata)).document
      const document = new Document(shareEqualRecords(read.internalRepository, $doc.value.internalRepository))
      // Compares what the new document writes, not the patched JSON, so a change that gets lost in
      // reading counts as none.
      if (saysTheSame(before, serializeDocumentContent(document))) {
        throw new ChatbotPatchError('applyFailed', `Local apply of ${toolCallId} produced no change`)
      }

      // What the person does just before and after stays out of this step.
      editor.flushMultistepChange()
      const formerHead = $historyHead.value
      $doc.next(document)
      lastWriteTime = performance.now()
      const head = $historyHead.value
      editor.flushMultistepChange()
      // Without a new entry, or with one that holds another document, there is no step of the
      // assistant's to mark.
      if (head === formerHead || head.value !== document) return null
      const undoItemId = randomId()
      // Marks the entry that the anchors observed last, which relies on the editor being followed.
      anchors.anchorHead(undoItemId)
      return undoItemId
    },

    canUndo: anchors.canUndo,

    undoLastStep() {
      const formerHead = $historyHead.value
      // There may be no handler, so success is judged by whether the head has moved.
      editor.makeUndoHandler()?.()
      return $historyHead.value !== formerHead
    },
  }
}

function saysTheSame(before: DocumentJson, after: DocumentJson): boolean {
  if (ownValueChanges(before.metadata, after.metadata).length > 0) return false
  return isEmptyEdit(editBetween(indexContent(before.content), indexContent(after.content)))
}
