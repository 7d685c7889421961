import { randomId } from '../../basics/randomId'
import { makeExecutorForSettingSelection } from '../../editing/selection/settingSelection'
import { interrupted } from '../../editing/titles/inPlaceEditing'
import { requireEditor } from '../pageState'
import { execActionFrom, execWithPayload } from './runOperations'

/** Selects a topic of any sheet and brings it into view, even if it is selected already. */
export function selectTopicForHost(id: string): void {
  const editor = requireEditor()
  const sheet = editor.$doc.value.query({ id })?.asTopic()?.ownerSheet
  if (sheet && !editor.isActiveSheet(sheet.id)) editor.switchSheet(sheet.id)
  execWithPayload(makeExecutorForSettingSelection, {
    selection: { kind: 'topics', topics: [id], revealRequestId: randomId() },
  })
}

/**
 * What was typed is kept as an undo step of its own, which remembers where it was typed. No session stays behind to wait
 * for a layout.
 */
export function endEditSession(): void {
  if (!requireEditor().getCurrentSheetState().$editSession.value) return
  execActionFrom((value, options) => () => ({ ...interrupted(value, options), editSession: null }))
}

/** The same, but a title stays open: the map may soon be edited again. */
export function keepTypedTitle(): void {
  if (!requireEditor().getCurrentSheetState().$editSession.value) return
  execActionFrom((value, options) => () => {
    const { editSession, selection } = value
    const kept = interrupted(value, options)
    // A head of a matrix is another one once it has another title.
    const staysOpen = editSession?.kind === 'text-edit' && kept.selection === selection
    // Unless more is typed, what others make of the title meanwhile is left alone.
    return { ...kept, editSession: staysOpen ? { ...editSession, edited: false } : null }
  })
}
