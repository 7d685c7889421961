/*
 * Flattens each sheet's topics, from its root topic on, into one list of titles and notes.
 */
import type { Document } from '../../document/views/document'
import { allTopicsWithin } from '../../document/views/queries/traversal'
import type { TopicView } from '../../document/views/topicView'
import type { SheetTexts } from '../hostEvents'

/** All texts that the host's search looks through. */
export function searchModelOf(document: Document): readonly SheetTexts[] {
  return document.sheets.map(({ id, title, rootTopic }) => ({
    sheet: { id, title: title ?? '' },
    nodes: [...allTopicsWithin([rootTopic])].flatMap(textsOf),
  }))
}

function textsOf({ id, title, notes }: TopicView): SheetTexts['nodes'] {
  // The title's node is there even when empty; a note adds a second node with the same id, told
  // apart by isNote.
  const node = { id, title: title ?? '', isNote: false }
  return notes?.text ? [node, { id, title: notes.text, isNote: true }] : [node]
}
