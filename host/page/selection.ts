import type { EditorConnection } from './connection'
import { followTitleEditing } from './input/titleEditing'
import { place } from './shell/elements'

/** Of the topics that the commands for topics change. */
export const selectedTopicIds = (editor: EditorConnection): readonly string[] =>
  editor.last('UpdateSelectedTopics')?.ids ?? []

/**
 * Selects the topic that the next commands are to change. False if it is gone, for others may edit the map too: the page
 * then keeps what it had selected, and the commands would change that.
 */
export function selectTopic(editor: EditorConnection, id: string): boolean {
  editor.send('SelectTopic', { id })
  return selectedTopicIds(editor).join() === id
}

/**
 * Answers the function that shows the sheet, selects the topic and opens the title where the person is now: they go on
 * there.
 */
export function rememberPlace(editor: EditorConnection, isEditingTitle: () => boolean): () => void {
  const isTyping = isEditingTitle()
  const sheetId = editor.last('UpdateSheetId')?.id ?? ''
  const [selectedId] = selectedTopicIds(editor)
  return () => {
    editor.send('SwitchSheet', { id: sheetId })
    if (selectedId) editor.send('SelectTopic', { id: selectedId })
    else editor.send('DeselectAll')
    if (isTyping) editor.send('StartEditingTitle')
  }
}

/**
 * Answers a function that runs a change for topics that were selected when it was asked for: others may be by the time.
 * False if none of them is left.
 */
export function changingTopics(editor: EditorConnection): (ids: readonly string[], change: () => void) => boolean {
  const isEditingTitle = followTitleEditing(editor)
  return (ids, change) => {
    const now = selectedTopicIds(editor)
    if (ids.join() === now.join()) {
      change()
      return ids.length > 0
    }
    const goBack = rememberPlace(editor, isEditingTitle)
    let isChanged = false
    for (const id of ids) {
      if (!selectTopic(editor, id)) continue
      change()
      isChanged = true
    }
    goBack()
    return isChanged
  }
}

/** A panel that opens takes room from the map, on a phone half of it: the topic that it is opened for stays in view. */
export function keepTopicInView(editor: EditorConnection): void {
  const isEditingTitle = followTitleEditing(editor)
  let wasShown = false
  new ResizeObserver(([panel]) => {
    const isShown = Number(panel?.contentRect.height) > 0
    const [id = ''] = selectedTopicIds(editor)
    // Several topics, or a picture in one, would no longer be selected.
    const { kind, count } = editor.last('UpdateSelectionCount') ?? {}
    const isOneTopic = kind === 'topics' && count === 1
    if (isShown && !wasShown && isOneTopic && !isEditingTitle()) editor.send('SelectTopic', { id })
    wasShown = isShown
  }).observe(place('panel'))
}

/** All that `edit` sends is one step to undo. */
export function asOneStep(editor: EditorConnection, edit: () => void): void {
  editor.send('StartContiguousEditing', { type: 'several' })
  edit()
  editor.send('FinishContiguousEditing', { type: 'several' })
}
