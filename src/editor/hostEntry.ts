/*
 * Wires the editor's parts together and gives the host one function that takes a command name and
 * a payload. The loader, co-editing and the assistant stream are made once per call, while editors
 * come and go: each opened document gets a new one in `openEditor`, and the page state holds the
 * current one. The parts refer to each other in a circle, so some closures name constants that are
 * assigned only further down. None of those closures may run before `makeHostEntry` has come to
 * its end.
 */
import type { StringTranslator } from '../toolkit/async/translator'
import { actionCommands } from './actions/actionTable'
import { makeAssistantStream } from './assistant/streamCommands'
import { clipboardCommands } from './clipboard/clipboardCommands'
import { makeCoEditing } from './collaboration/coEditing'
import { makeStaticShareCommands } from './collaboration/staticShareCommands'
import { makeDispatcher } from './commands/dispatcher'
import { makeDocumentCommands } from './commands/documentCommands'
import { editCommands } from './commands/editCommands'
import { historyCommands } from './commands/historyCommands'
import { makeInsertionCommands } from './commands/insertionCommands'
import { makeModeCommands } from './commands/modeCommands'
import { makeResourceCommands } from './commands/resourceCommands'
import { makeSheetCommands } from './commands/sheetCommands'
import { makeTaskCommands } from './commands/taskCommands'
import { titleCommands } from './commands/titleCommands'
import { viewCommands } from './commands/viewCommands'
import { createCrumb, type EditorCore, type EditorPage } from './editorCore'
import { makeExportCommands } from './exchange/exportCommands'
import { makeImportCommands } from './exchange/importCommands'
import { importMarkdown } from './exchange/markdownImport'
import { makePrintCommands } from './exchange/printCommands'
import { makeLinkPreviewCommands } from './linkPreviews/linkPreviewCommands'
import { makePagePreviews } from './linkPreviews/pagePreviews'
import { makeDocumentLoader } from './loading/documentLoader'
import { setModeOfDocument } from './modes/editorMode'
import { currentEditor, setCurrentEditor } from './pageState'
import { makePanelCommands } from './panels/panelCommands'
import { reportToHost } from './reports/editorReports'
import type { ReportingPage } from './reports/sheetReports'
import { themeCommands } from './themes/themeCommands'

/** Puts the editor together. Answers the function through which the host runs its commands. */
export function makeHostEntry(
  page: EditorPage &
    ReportingPage & {
      /** Titles that the editor itself gives, in the page's language. */
      readonly translate: StringTranslator
      /** The texts of map templates, in the page's language. */
      readonly loadTemplateTranslator: () => Promise<(text: string) => string>
      readonly onEditorCreated?: (editor: EditorCore) => void
    },
): (name: string, payload?: unknown) => void {
  const { send, translate, loadTemplateTranslator } = page
  const linkPreviews = makePagePreviews(send)
  // `dispatch` is assigned only near the end, so the arrow looks it up when it is called; passing
  // `dispatch` itself here would throw. This way in doesn't pass `closeOverdueStep`, unlike the
  // host's commands.
  const assistantStream = makeAssistantStream(id => dispatch('ChangeSkeleton', { id }))
  const loader = makeDocumentLoader({
    send,
    currentEditor,
    onLoad: assistantStream.clearPendingAigc,
    openEditor(document, isEditable) {
      // Comes first, while the former editor is still current and not yet disposed.
      coEditing.documentWillShow()
      currentEditor()?.dispose()
      // Undefined leaves the mode as it was; false is a real value, so a plain truth test would
      // lose it.
      if (isEditable !== undefined) setModeOfDocument(isEditable, send)
      const editor = createCrumb(document, page, linkPreviews)
      // From here on `currentEditor()` answers the new editor, so the callback, the reports and
      // co-editing below don't meet the disposed one.
      setCurrentEditor(editor)
      page.onEditorCreated?.(editor)
      editor.subscriptions.add(reportToHost(editor, page))
      coEditing.follow(editor)
      return editor
    },
  })
  const coEditing = makeCoEditing({
    send,
    loader,
    loadTemplateTranslator,
    importMarkdown,
  })
  // A later group wins over an earlier one for the same name, so moving a group can change which
  // handler runs.
  const commands = {
    // First, so that a command that does more than its action goes by its own handler.
    ...actionCommands,
    ...makeDocumentCommands(loader, send, loadTemplateTranslator),
    ...makeSheetCommands(translate),
    ...editCommands,
    ...makeInsertionCommands(send),
    ...titleCommands,
    ...themeCommands,
    ...historyCommands,
    ...coEditing.commands,
    ...makeStaticShareCommands(loader, send),
    ...assistantStream.commands,
    ...clipboardCommands,
    ...viewCommands,
    ...makeModeCommands(send),
    ...makeLinkPreviewCommands(linkPreviews),
    ...makePanelCommands(send),
    ...makeResourceCommands(send),
    ...makeTaskCommands(send),
    ...makeImportCommands(loader, send),
    ...makeExportCommands(send),
    ...makePrintCommands(send),
  }
  const dispatch = makeDispatcher(commands, () => currentEditor() !== null)
  return (name, payload) => {
    // Comes before the command, so that an overdue step is closed without the changes that the
    // command is about to make.
    currentEditor()?.closeOverdueStep()
    dispatch(name, payload)
  }
}
