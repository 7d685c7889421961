/*
 * Ties co-editing and the assistant to the editor page. Both work through one shared port, which
 * lets them read the current editor, load documents, ask the host for a password and publish what
 * the viewers show. Host commands go the other way, into the collaboration or the assistant.
 * Quitting is a fixed sequence that ends by telling the host it may close the page.
 */
import { isRawObject } from '../../basics/rawJson'
import { makeAssistant } from '../../collaboration/assistant/assistant'
import { makeCollaboration } from '../../collaboration/collaboration'
import type { EditorPort } from '../../collaboration/editorPort'
import { translateTemplateTexts } from '../../document/content/templateTexts'
import { toNativeAsync } from '../../toolkit/bridge/hostBridge'
import { endEditSession } from '../actions/selectTopic'
import type { CommandHandlers } from '../commands/commandTable'
import { flushRootTitleToNativeAsync } from '../history/contentPush'
import type { SendEvent } from '../hostEvents'
import type { DocumentLoader } from '../loading/documentLoader'
import { setEditorMode } from '../modes/editorMode'
import { $lockedObjects, currentEditor } from '../pageState'
import { $collaborativeStatus, $commentThreads, $hasCollaborationLock, $renderCommentThreads } from './coEditingState'

/** What co-editing needs beside the page's state. */
export interface CoEditingPage {
  readonly send: SendEvent
  readonly loader: DocumentLoader
  readonly loadTemplateTranslator: () => Promise<(text: string) => string>
  /** Makes a new map of the text, with the default themes, and shows it through `initCrumb`. Answers what that does. */
  readonly importMarkdown: (markdown: string, initCrumb: DocumentLoader['initCrumb']) => Promise<boolean>
}

/** Joins co-editing and the assistant's patches to the page. */
export function makeCoEditing(page: CoEditingPage) {
  const port = makeEditorPort(page)
  const collaboration = makeCollaboration(port)
  const assistant = makeAssistant(port, collaboration)

  const commands = {
    ...assistant.commands,
    InitCollaboration: request => void collaboration.setup(request),
    SetHasCollaborationLock: ({ hasLock }) => $hasCollaborationLock.next(hasLock),
    async PrepareQuitingCollaborationEditor() {
      // Called before the edit session ends, while the function it returns runs last. Whatever
      // ending the edit and flushing the title still change therefore falls between the two halves
      // of the teardown.
      const endSession = collaboration.prepareTeardown()
      const editor = currentEditor()
      if (editor) endEditSession()
      // The document is read inside the step, after `endEditSession`, so it is the state which
      // that call left behind. Without an editor the step does nothing and quitting goes on.
      await orLog('flush root title failed', () => editor && flushRootTitleToNativeAsync(editor.$doc.value))
      await orLog('teardown failed', endSession)
      page.send('QuitCollaborationEditor', {})
    },
  } satisfies Partial<CommandHandlers>

  return { commands, documentWillShow: collaboration.documentWillShow, follow: assistant.follow }
}

function makeEditorPort({ send, loader, loadTemplateTranslator, importMarkdown }: CoEditingPage): EditorPort {
  // The translator is fetched when a text is translated, not when the port is made, so a page that
  // shows no template doesn't wait for it.
  const translate = async (content: string) => translateTemplateTexts(content, await loadTemplateTranslator())
  return {
    send,
    setEditorMode: editable => setEditorMode(editable, send),
    currentEditor,
    reportNewerFile: dataStructureVersion => send('OnUnsupportedDataStructure', { dataStructureVersion }),
    async requestFilePassword(incorrect) {
      const answer = await toNativeAsync('RequestFilePassword', { incorrect }).catch(() => null)
      // A failed request, an answer of another shape and an empty password all become null, so
      // callers have one case for "no password": `{ password: '' }` gives null, `{ password: 'abc'
      // }` gives "abc".
      return isRawObject(answer) && typeof answer.password === 'string' && answer.password ? answer.password : null
    },
    reserveLoad() {
      // Both functions belong to the same reservation, so `isOvertaken` speaks of the very load
      // that `showDocument` or `showMarkdown` later carries out.
      const { initCrumb, isOvertaken } = loader.reserve()
      return {
        isOvertaken,
        showDocument({ document, json }, translates) {
          // A file that is too new was read as one without sheets: the loader finds the reason in its JSON.
          const source = translates || document.sheets.length === 0 ? json : { content: document }
          // Two sheets and no translation pass the parsed document on and leave the JSON unused.
          // With translation the JSON goes in, because `translate` works on text, and `prepare` is
          // set; otherwise that key is absent.
          return initCrumb({
            ...source,
            isCreating: false,
            isApproved: true,
            ...(translates && { prepare: translate }),
          })
        },
        showMarkdown: markdown => importMarkdown(markdown, initCrumb),
      }
    },
    $hasCollaborationLock,
    $collaborativeStatus,
    $lockedObjects,
    $commentThreads,
    $renderCommentThreads,
  }
}

/** The host waits to close the page, whatever goes wrong on the way. */
async function orLog(failure: string, step: () => unknown): Promise<void> {
  try {
    // Awaiting inside the `try` catches a rejected promise as well as a direct throw; a step that
    // returns no promise is fine too.
    await step()
  } catch (error) {
    console.error(`PrepareQuitingCollaborationEditor: ${failure}`, error)
  }
}
