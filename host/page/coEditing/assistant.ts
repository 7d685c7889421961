/*
 * Adds three items to the menu Map that drive the editor by the commands an assistant would use.
 * Streaming sends topics one by one; patching works out a change on a parsed copy of the map and
 * sends just the difference. The ids of patches that landed are kept in `undoItemIds`, from which
 * the third item takes back the latest.
 */
import { deserializeDocumentContent } from '../../../src/document/content/reading/contentReader'
import type { Document } from '../../../src/document/views/document'
import type { EditorConnection } from '../connection'
import type { Host } from '../host'
import { say } from '../shell/messages'

/** Plays what an assistant would send: a stream of topics, and a patch that can be taken back. */
export function offerAssistant({ editor, menus, document }: Host): void {
  const undoItemIds: string[] = []

  async function playStream(): Promise<void> {
    const [sheet] = (await readMap()).sheets.filter(({ id }) => id === editor.last('UpdateSheetId')?.id)
    const branch = `0.${sheet?.rootTopic.children.length ?? 0}`
    editor.send('SetAiReadOnly', { readOnly: true })
    editor.send('StreamAiBegin', { aigc: contentLabel() })
    for (const [path, title] of streamedTitles) {
      // Tells the depth by the length of the path: `.0` has two characters and stays a plain
      // topic, `.0.0` has four and becomes a to-do.
      editor.send('StreamAiNode', { path: branch + path, title, isTodo: path.length > 2 })
      await new Promise(resolve => setTimeout(resolve, 250))
    }
    editor.send('StreamAiEnd')
    editor.send('SetAiReadOnly', { readOnly: false })
  }

  async function applyPatch(): Promise<void> {
    const { patchBetween } = await import('../../../src/collaboration/assistant/patchBetween')
    const earlier = await readMap()
    const { sheetId, selectedTopicIds } = await askForContext(editor)
    const [id] = selectedTopicIds
    // Only the first selected id counts; with nothing selected, the questions go below the root
    // topic of the shown sheet. An id that leads to no topic ends the run without a patch.
    const topic = id ? earlier.query({ id })?.asTopic() : earlier.query({ id: sheetId })?.asSheet()?.rootTopic
    if (!topic) return
    const questions = ['Why?', 'How?', 'By when?'].map(title => earlier.Topic().attrs({ title }))
    // The questions are added to the copy alone. The editor's map changes when it applies
    // `details`, and it may refuse them.
    const details = patchBetween(earlier, topic.asMutable().addChildren(questions).commit().ownerDocument)
    // Listens before sending, so that the answer can't slip by.
    const answer = editor.next('ChatbotApplyResult')
    editor.send('ApplyChatbotToolEnd', { requestId: crypto.randomUUID(), toolCallId: 'questions', details })
    const result = await answer
    if (result.landed && result.undoItemId) undoItemIds.push(result.undoItemId)
    say(result.landed ? 'The assistant has added three questions.' : `The patch was dropped: ${result.dropReason}`)
  }

  async function undoPatch(): Promise<void> {
    const answer = editor.next('ChatbotUndoResult')
    // Sends the newest id but leaves it in the list: it is removed only after the page confirms,
    // so a refused undo can be tried again.
    editor.send('ChatbotUndo', { requestId: crypto.randomUUID(), undoItemIds: undoItemIds.slice(-1) })
    const { undone } = await answer
    if (undone) undoItemIds.pop()
    say(undone ? 'The patch was taken back.' : 'The patch is not the last step.')
  }

  async function readMap(): Promise<Document> {
    const { content, metadata } = await document.settled({ keepsTyping: true })
    return deserializeDocumentContent(JSON.parse(content), JSON.parse(metadata))
  }

  // The ids belong to the map that was shown before. The array is emptied in place because the
  // functions above share it.
  editor.on('InitSheets', () => undoItemIds.splice(0))
  menus.Map.add(
    { label: 'Assistant: play a stream', run: playStream },
    { label: 'Assistant: apply a patch', run: applyPatch },
    { label: 'Assistant: undo the patch', run: undoPatch, isEnabled: () => undoItemIds.length > 0 },
  )
}

/** The shown sheet and what is selected in it. */
async function askForContext(editor: EditorConnection) {
  const answer = editor.next('ChatbotContextResult')
  editor.send('GetChatbotContext', { requestId: crypto.randomUUID() })
  const context = await answer
  if ('error' in context) throw new Error(context.error)
  return context
}

/** By their paths below a new main topic. */
const streamedTitles = [
  ['', 'Next steps'],
  ['.0', 'This week'],
  ['.0.0', 'Agree on the goal'],
  ['.0.1', 'Ask who can help'],
  ['.1', 'Later'],
  ['.1.0', 'Look back on it'],
] as const

function contentLabel(): string {
  // These fields are sent along although they are empty; only `ProduceID` differs from call to
  // call.
  const unused = { ReservedCode1: '', ContentPropagator: '', PropagateID: '', ReservedCode2: '' }
  return JSON.stringify({ Label: '1', ContentProducer: 'stand-in-host', ProduceID: crypto.randomUUID(), ...unused })
}
