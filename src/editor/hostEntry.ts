import type { StringTranslator } from '../toolkit/async/translator'
import { makeDispatcher } from './commands/dispatcher'
import { makeDocumentCommands } from './commands/documentCommands'
import { historyCommands } from './commands/historyCommands'
import { makeResourceCommands } from './commands/resourceCommands'
import { makeSheetCommands } from './commands/sheetCommands'
import { viewCommands } from './commands/viewCommands'
import { createCrumb, type EditorPage } from './editorCore'
import { makeDocumentLoader } from './loading/documentLoader'
import { currentEditor, setCurrentEditor } from './pageState'

/** Puts the editor together. Answers the function through which the host runs its commands. */
export function makeHostEntry(
  page: EditorPage & {
    /** Titles that the editor itself gives, in the page's language. */
    readonly translate: StringTranslator
    /** The texts of map templates, in the page's language. */
    readonly loadTemplateTranslator: () => Promise<(text: string) => string>
  },
): (name: string, payload?: unknown) => void {
  const { send, translate, loadTemplateTranslator } = page
  const loader = makeDocumentLoader({
    send,
    currentEditor,
    openEditor(document) {
      currentEditor()?.dispose()
      const editor = createCrumb(document, page)
      setCurrentEditor(editor)
      return editor
    },
  })
  const commands = {
    ...makeDocumentCommands(loader, send, loadTemplateTranslator),
    ...makeSheetCommands(translate),
    ...historyCommands,
    ...viewCommands,
    ...makeResourceCommands(send),
  }
  return makeDispatcher(commands, () => currentEditor() !== null)
}
