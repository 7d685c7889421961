import type { JsonObject, JsonValue } from '../../document/repository/elements'
import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import { EXTENDED_STYLE_PROVIDER } from '../../document/vocabulary/extensionIds'
import type { ExtendedStyleKey } from '../../toolkit/vocabulary/extendedStyleKeys'
import { recordContentOf } from '../../toolkit/vocabulary/topicContent/extensionContents'
import { updateTopicsExtension } from '../context/sheetChanges'

/** Null removes the key from the topic's own extended style. */
export type ExtendedStylePatch = { readonly [Key in ExtendedStyleKey | 'topic-title-folding']?: JsonValue }

export function mergeTopicsExtendedStyle(
  ids: readonly string[],
  patch: ExtendedStylePatch,
  sheet: SheetView,
): SheetView {
  return updateTopicsExtension(sheet, ids, EXTENDED_STYLE_PROVIDER, topic => ({
    content: { ...extendedStyleOf(topic), ...patch },
  }))
}

/** What a topic sets itself; of a sheet, its settings by class. */
export function extendedStyleOf(owner: TopicView | SheetView): JsonObject {
  return recordContentOf(owner.extensionBy(EXTENDED_STYLE_PROVIDER)) ?? {}
}
