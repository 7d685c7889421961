/*
 * Shows a map read-only from texts that the host passes in, and replaces it when the host sends
 * newer ones. The first command goes through the document loader; a refresh parses the texts
 * itself and puts the result into the editor that is already there. Failures of a refresh are
 * reported to the host from here.
 */
import { UnsupportedDataStructureError } from '../../document/archive/versions'
import { deserializeKorva } from '../../document/content/documentTexts'
import type { CommandHandlers } from '../commands/commandTable'
import type { SendEvent } from '../hostEvents'
import type { DocumentLoader } from '../loading/documentLoader'
import { currentEditor, requireEditor } from '../pageState'

/** A shared map that the person may only look at: the host fetches its texts, and there is no connection. */
export function makeStaticShareCommands(
  loader: DocumentLoader,
  send: SendEvent,
): Pick<CommandHandlers, 'InitStaticMapShare' | 'RefreshStaticMapShare'> {
  function reportFailure(error: unknown, content: string): void {
    if (error instanceof UnsupportedDataStructureError) {
      send('OnUnsupportedDataStructure', { dataStructureVersion: error.dataStructureVersion })
      return
    }
    // Kept so that a later `RepairDocument` has this content to work on. A format that is too new
    // has returned above and leaves nothing to repair.
    loader.cacheContentToRepair(content)
    // Thrown values that are no errors are wrapped first: the string "x" is reported as "Error:x".
    const { name, message } = error instanceof Error ? error : new Error(String(error))
    send('OnUnarchiveKorvaDocumentFailed', { reason: `${name}:${message}` })
  }

  return {
    InitStaticMapShare(payload) {
      console.log('InitStaticMapShare', payload)
      const { contentJson, metadataJson } = payload
      const access = { isApproved: true, isEditable: false }
      void loader.initCrumb({ content: contentJson, metadata: metadataJson, isCreating: false, ...access })
    },

    RefreshStaticMapShare(payload) {
      console.log('RefreshStaticMapShare', payload)
      const { contentJson, metadataJson } = payload
      const editor = requireEditor()
      void deserializeKorva(contentJson, metadataJson, error => reportFailure(error, contentJson)).then(document => {
        // Parsing takes time, and another document may have been opened meanwhile; a result for an
        // editor that is no longer current is dropped.
        if (!document || editor !== currentEditor()) return
        if (document.sheets.length > 0) editor.$doc.next(document)
        else reportFailure(new Error('The document has no sheet'), contentJson)
      })
    },
  }
}
