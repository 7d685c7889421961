import type { NotesContent } from '../../../document/repository/elements'

/** What the info button of a topic stands for; "multiple" when there are several. */
export const InfoItemType = {
  Multiple: 'multiple',
  Note: 'note',
  AudioNote: 'audio-note',
  Attachment: 'attachment',
  FileLink: 'file-link',
  TopicLink: 'topic-link',
  WebLink: 'web-link',
  MapLink: 'map-link',
} as const
export type InfoItemType = (typeof InfoItemType)[keyof typeof InfoItemType]

/** Whether a topic's notes are an icon or a block of text. */
export const NotesDisplay = { Icon: 'icon', Block: 'block' } as const
export type NotesDisplay = (typeof NotesDisplay)[keyof typeof NotesDisplay]

/** Notes may have only one of their two forms, the other being absent or empty, and emptied ones stay stored. */
export function hasNotesContent(notes: NotesContent | null | undefined): boolean {
  return !!(notes?.html || notes?.text)
}
