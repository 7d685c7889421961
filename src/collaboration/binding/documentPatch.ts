import type { RawObject } from '../../basics/rawJson'
import type { DocumentDiff, ElementUpdate } from '../../document/archive/documentDiff'
import type { NameRecord } from '../../document/repository/elements'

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

/** Whether the update changes which elements stand below its element. */
export function isStructuralUpdate({ set = {}, unset = [] }: ElementUpdate): boolean {
  return [...Object.keys(set), ...unset].some(key => STRUCTURAL_REPO_KEYS.has(key))
}
