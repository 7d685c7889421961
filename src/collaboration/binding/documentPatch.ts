import { isRawObject, listOf, type RawObject } from '../../basics/rawJson'
import type { DocumentDiff, ElementUpdate } from '../../document/archive/documentDiff'
import { ownEntryOf } from '../../document/repository/access'
import type { NameRecord } from '../../document/repository/elements'
import { type IndexedContent, indexContent } from './contentEdit'
import { COMPONENT_ARRAYS, NON_OWN_KEYS } from './elements'
import type { DocumentJson } from './sharedJson'

/** Which elements the assistant has added, removed and changed. What they hold now is in the `PatchElements`. */
export type DocumentPatch = Omit<DocumentDiff, 'addedElements'> & {
  readonly addedElements?: NameRecord<{ readonly element: { readonly id: string; readonly type: string } }>
}

/** The stored form of the elements that a patch touches, by id. */
export interface PatchElements {
  /** With the elements below each. */
  readonly full: NameRecord<RawObject>
  /** Its own values alone. */
  readonly shallow: NameRecord<RawObject>
}

export interface PatchWithElements {
  readonly documentPatch: DocumentPatch
  readonly patchElements: PatchElements
}

/** The fields of an element's record that name other elements. */
const STRUCTURAL_REPO_KEYS: ReadonlySet<string> = new Set([
  'children',
  'detachedChildren',
  'boundaries',
  'summaries',
  'relationships',
  'callout',
  'rootTopicId',
  'zones',
])

const areStructural = ({ set = {}, unset = [] }: ElementUpdate) =>
  [...Object.keys(set), ...unset].map(key => STRUCTURAL_REPO_KEYS.has(key))

/** Whether the update changes which elements stand below its element. */
export const isStructuralUpdate = (update: ElementUpdate): boolean => areStructural(update).includes(true)

/**
 * What the patch makes of a document. The stored forms that come with it are the truth: elements stand where the updated
 * element above them lists them. But topics that were there before stay as they are, wherever they are listed.
 */
export function patchedJson(
  { content, metadata }: DocumentJson,
  { documentPatch, patchElements: { full, shallow } }: PatchWithElements,
): DocumentJson {
  const { metadata: entries = {}, sheets, updatedElements = {}, removedElements = [] } = documentPatch
  const present = indexContent(content)
  const removed = new Set(removedElements)
  const placed = new Map<string, Record<string, unknown>>()
  let unfilled: Record<string, unknown>[] = []

  /** Who moves a topic that the assistant is working on may have it listed twice: it is where it is found first. */
  function place(items: unknown, known?: IndexedContent): readonly RawObject[] {
    return listOf(items).flatMap(item => {
      if (!isRawObject(item) || typeof item.id !== 'string' || placed.has(item.id)) return []
      const element = updated(known?.get(item.id)?.node ?? item, item.id)
      placed.set(item.id, element)
      unfilled.push(element)
      return [element]
    })
  }

  function updated(element: RawObject, id: string): Record<string, unknown> {
    const update = ownEntryOf(updatedElements, id)
    if (!update) return { ...element }
    const structure = isStructuralUpdate(update) ? ownEntryOf(full, id) : element
    const values = areStructural(update).includes(false) ? ownEntryOf(shallow, id) : element
    return {
      ...membersOf(values, key => !NON_OWN_KEYS.has(key)),
      ...membersOf(structure, key => NON_OWN_KEYS.has(key)),
    }
  }

  /** Places what stands below the elements that were placed. */
  function fill(): void {
    // The list grows while it is walked: trees may be deeper than the call stack.
    for (const element of unfilled) {
      const { rootTopic, children } = element
      if (rootTopic) [element.rootTopic] = place([rootTopic], present)
      if (isRawObject(children)) {
        const lists = Object.entries(children).map(([slot, topics]) => [slot, place(topics, present)])
        element.children = Object.fromEntries(lists)
      }
      for (const slot of COMPONENT_ARRAYS) if (element[slot]) element[slot] = place(element[slot])
    }
    unfilled = []
  }

  const sheetForms = sheets?.order.map(id => ownEntryOf(full, id) ?? { id })
  const patchedContent = place(sheetForms ?? content, present)
  fill()
  // What has come or was moved since the assistant read the document stays with its parent, behind the others.
  for (const { id, parent, slot, siblings } of present.values()) {
    const holder = parent && placed.get(parent.id)
    if (!holder || slot === 'rootTopic' || placed.has(id) || removed.has(id)) continue
    const kept = place(siblings.filter(each => !removed.has(each.id)).map(({ node }) => node))
    const children = isRawObject(holder.children) ? holder.children : {}
    if (NON_OWN_KEYS.has(slot)) holder[slot] = [...listOf(holder[slot]), ...kept]
    else holder.children = { ...children, [slot]: [...listOf(children[slot]), ...kept] }
    fill()
  }
  return { content: patchedContent, metadata: membersOf({ ...metadata, ...entries }, key => entries[key] !== '') }
}

function membersOf(json: RawObject | null, isWanted: (key: string) => boolean): RawObject {
  return Object.fromEntries(Object.entries(json ?? {}).filter(([key]) => isWanted(key)))
}
