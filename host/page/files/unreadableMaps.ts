import type { EditorConnection } from '../connection'
import { confirmDialog } from '../shell/dialogs'

/** What is done about a map that the page cannot show as it is: an older, a newer or a damaged one. */
export function offerRepair(
  editor: EditorConnection,
  { giveUp, metadata }: { readonly giveUp: (reason?: string) => void; readonly metadata: () => string | undefined },
): void {
  editor.on('OnArchivingIncompatibility', async () => {
    if (await confirmDialog('This map has an older format. Open it and save it in the current one?', 'Open')) {
      editor.send('ApproveDataStructureOverriding')
    } else giveUp()
  })
  editor.on('OnUnsupportedDataStructure', () => giveUp('This map was made with a newer version.'))
  editor.on('OnUnarchiveKorvaDocumentFailed', async () => {
    if (await confirmDialog('This map is damaged. Repair it?', 'Repair')) editor.send('RepairDocument')
    else giveUp()
  })
  editor.on('OnContentRepaired', ({ content }) =>
    editor.sendAny('Init', { sheets: content, metadata: readableMetadata(metadata()), isCreating: false }),
  )
  editor.on('OnContentRepairedFailed', () => giveUp('The map cannot be repaired.'))
}

/** The page repairs the content alone, and would find the map damaged again and again. */
function readableMetadata(text = '{}'): string {
  try {
    JSON.parse(text)
    return text
  } catch {
    return '{}'
  }
}
