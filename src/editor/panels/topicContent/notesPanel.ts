/*
 * Exchanges the notes of a single selected topic with the host, and tells whether it has any. The
 * topic is looked up anew for each command; with none or several selected, reading gives an empty
 * record and writing does nothing. A change is pushed straight into the $sheet stream instead of
 * going through a property.
 */
import type { TopicView } from '../../../document/views/topicView'
import type { EditContext } from '../../../editing/context/editContext'
import { plainTopicsOf } from '../../../editing/context/selections'
import { topicOf, updateTopics } from '../../../editing/context/sheetChanges'
import { hasNotesContent } from '../../../toolkit/vocabulary/topicContent/infoItems'
import type { CommandHandlers } from '../../commands/commandTable'
import type { SendEvent } from '../../hostEvents'
import { requireEditor } from '../../pageState'

/** The notes of a topic as hosts exchange them; a record with neither member stands for none. */
export interface HostNotes {
  readonly realHTML?: { readonly content: string }
  readonly plain?: { readonly content: string }
}

export const makeNotesCommands = (send: SendEvent): Pick<CommandHandlers, 'ToggleNotes' | 'ChangeNotes'> => ({
  ToggleNotes({ isShowing }) {
    // The notes travel as a JSON string inside the message, not as an object.
    if (isShowing) send('UpdateNotes', { notes: JSON.stringify(getNotes(requireEditor().getCurrentSheetStateValue())) })
  },
  // No lock is asked: a refusal would throw away what the person has typed.
  ChangeNotes({ realHTML, plain }) {
    const editor = requireEditor()
    const topic = singleSelectedTopic(editor.getCurrentSheetStateValue())
    if (!topic) return
    // One member is enough, and the other is stored as null: plain content 'a' alone becomes {
    // text: 'a', html: null }.
    const notes = realHTML || plain ? { text: plain?.content ?? null, html: realHTML?.content ?? null } : null
    editor.getCurrentSheetState().$sheet.next(updateTopics(topic.ownerSheet, [topic.id], { notes }))
  },
})

export function hasNotes(context: EditContext): boolean {
  return hasNotesContent(singleSelectedTopic(context)?.notes)
}

function getNotes(context: EditContext): HostNotes {
  const topic = singleSelectedTopic(context)
  return topic ? { realHTML: { content: topic.notes?.html ?? '' }, plain: { content: topic.notes?.text ?? '' } } : {}
}

/**
 * Several selected topics give null just as none does, so callers needn't choose among them.
 */
export function singleSelectedTopic({ sheet, selection }: EditContext): TopicView | null {
  const [id, ...others] = plainTopicsOf(selection) ?? []
  return id !== undefined && others.length === 0 ? topicOf(sheet, id) : null
}
