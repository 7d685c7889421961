/*
 * Maps four host commands to the document loader and the recovery check. Work that takes time is
 * started and not awaited, so the commands return before it is done. The recovery result goes back
 * to the host as an event.
 */
import { withDefaultAutoColor } from '../../document/content/documentTexts'
import { translateTemplateTexts } from '../../document/content/templateTexts'
import type { SendEvent } from '../hostEvents'
import type { DocumentLoader } from '../loading/documentLoader'
import { validateRecoveryContent } from '../loading/recoveryCheck'
import { fixThemes } from '../themes/themeCommands'
import type { CommandHandlers } from './commandTable'

type DocumentCommands = Pick<
  CommandHandlers,
  'Init' | 'ApproveDataStructureOverriding' | 'ValidateRecovery' | 'RepairDocument'
>

export function makeDocumentCommands(
  loader: DocumentLoader,
  send: SendEvent,
  loadTemplateTranslator: () => Promise<(text: string) => string>,
): DocumentCommands {
  // The translator is loaded when a template is prepared, not when the commands are made.
  const prepareTemplate = async (template: string) =>
    withDefaultAutoColor(translateTemplateTexts(template, await loadTemplateTranslator()))

  return {
    // Spreading false adds no key, so without `isCreating` the loader gets no `prepare`, and
    // without `isCreatingDefault` no `onShown`.
    Init({ sheets, metadata = null, isCreating = false, isCreatingDefault, themes }) {
      void loader.initCrumb({
        content: sheets,
        metadata,
        isCreating,
        isEditable: true,
        ...(isCreating && { prepare: prepareTemplate }),
        ...(isCreatingDefault && { onShown: () => fixThemes(themes) }),
      })
    },
    ApproveDataStructureOverriding: loader.approveDataStructureOverriding,
    // The id is sent back with the result, so the host can match an answer to its request.
    ValidateRecovery({ id, content, metadata }) {
      void validateRecoveryContent(content, metadata).then(result => send('OnRecoveryValidated', { id, result }))
    },
    RepairDocument: () => void loader.repairDocument(),
  }
}
