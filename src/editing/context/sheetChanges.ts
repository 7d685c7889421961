import { compactMap } from '../../basics/existence'
import type { AttributesOf, ExtensionInput } from '../../document/commands/patchEditor'
import type { TopicPatch } from '../../document/repository/patches'
import type { ElementListQueryResult } from '../../document/views/queries/elementListQueryResult'
import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'

// Selections hold ids, and may hold some of things that are gone. These functions pass over those, and over the ids of
// other sheets.

export type TopicAttributes = AttributesOf<TopicPatch>

export function topicOf(sheet: SheetView, id: string): TopicView | null {
  return sheet.query({ id })?.asTopic() ?? null
}

export function topicsOf(sheet: SheetView, ids: Iterable<string>): TopicView[] {
  return compactMap(ids, id => topicOf(sheet, id))
}

/** To change or remove many elements in one transaction. */
export function elementsOf(sheet: SheetView, ids: Iterable<string>): ElementListQueryResult {
  return sheet.queryList(compactMap(ids, id => (sheet.query({ id }) ? { id } : null)))
}

/** Gives all the topics the same attributes, or each its own. */
export function updateTopics(
  sheet: SheetView,
  ids: Iterable<string>,
  attributes: TopicAttributes | ((topic: TopicView) => TopicAttributes),
): SheetView {
  const mutation = elementsOf(sheet, ids).asTopics()?.asMutable()
  if (typeof attributes === 'function') mutation?.mapAttrs(id => attributes(topicOf(sheet, id)!))
  else mutation?.attrs(attributes)
  return mutation?.commit().primaryOwnerSheet ?? sheet
}

/** Null removes the extension. */
export function updateTopicsExtension(
  sheet: SheetView,
  ids: Iterable<string>,
  provider: string,
  extensionFor: (topic: TopicView) => ExtensionInput | null,
): SheetView {
  const mutation = elementsOf(sheet, ids).asTopics()?.asMutable()
  mutation?.mapExtensionBy(id => ({ provider, extension: extensionFor(topicOf(sheet, id)!) }))
  return mutation?.commit().primaryOwnerSheet ?? sheet
}
