import type { EditorConnection } from './connection'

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
