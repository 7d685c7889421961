import { allTopicsWithin } from '../../document/views/queries/traversal'
import type { SheetView } from '../../document/views/sheetView'
import { type TopicAttributes, updateTopics } from '../../editing/context/sheetChanges'

/** A skeleton clears the styles of titles and the structures of the top levels. Here those are what the text said. */
export function withMarkupOf(themed: SheetView, imported: SheetView): SheetView {
  const markup = new Map<string, TopicAttributes>()
  for (const topic of allTopicsWithin([imported.rootTopic])) {
    const { attributedTitle, fontWeight, fontStyle, textDecoration, structureClass } = topic
    if (attributedTitle.length > 1 || fontWeight || fontStyle || textDecoration || structureClass) {
      markup.set(topic.id, {
        attributedTitle,
        fontWeight,
        fontStyle,
        textDecoration,
        ...(structureClass && { structureClass }),
      })
    }
  }
  return updateTopics(themed, markup.keys(), ({ id }) => markup.get(id) ?? {})
}
