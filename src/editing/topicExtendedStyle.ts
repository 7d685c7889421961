import type { JsonValue } from '../document/repository/elements'
import type { SheetView } from '../document/views/sheetView'
import { EXTENDED_STYLE_PROVIDER } from '../document/vocabulary/extensionIds'
import type { ExtendedStyleKey } from '../toolkit/vocabulary/extendedStyleKeys'
import { extensionContentFor, recordContentOf } from '../toolkit/vocabulary/topicContent/extensionContents'

/** Null removes the key from the topic's own extended style. */
export type ExtendedStylePatch = { readonly [Key in ExtendedStyleKey]?: JsonValue }

/** Answers the sheet of the first topic, or the given one when none of the ids is a topic's. */
export function mergeTopicsExtendedStyle(
  ids: readonly string[],
  patch: ExtendedStylePatch,
  sheet: SheetView,
): SheetView {
  const topics = sheet.queryList(ids.map(id => ({ id }))).asTopics()
  if (!topics) return sheet
  const changed = topics.asMutable().mapExtensionBy(id => {
    const stored = sheet.ownerDocument.query({ id })?.asTopic()?.extensionBy(EXTENDED_STYLE_PROVIDER)
    const merged = Object.entries({ ...recordContentOf(stored), ...patch }).filter(([, value]) => value !== null)
    return { provider: EXTENDED_STYLE_PROVIDER, extension: extensionContentFor(Object.fromEntries(merged)) }
  })
  return changed.commit().primaryOwnerSheet ?? sheet
}
