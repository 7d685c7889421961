import { isStructurallyEqual } from '../../basics/equality'
import { requireValue } from '../../basics/existence'
import { jsonTextOf } from '../../basics/jsonText'
import { NONE } from '../../basics/lists'
import { ExtensionProviders } from '../vocabulary/extensionIds'
import type { TopicType } from '../vocabulary/topicType'
import { type RepositoryDraft, type Writable, writableRecordOf } from './draft'
import type {
  BoundaryElement,
  ElementRecord,
  NameRecord,
  RelationshipElement,
  Repository,
  ResourceRecord,
  Selector,
  SheetElement,
  SummaryElement,
  TopicElement,
  ZoneElement,
} from './elements'

// ---- Values

/** Writes a field of a record that the caller owns: null and empty lists remove it, every other value is stored. */
export function setOrRemoveField<Fields extends object, Key extends keyof Fields>(
  record: Fields,
  key: Key,
  value: Fields[Key] | null | undefined,
): void {
  if (isCleared(value)) delete record[key]
  else record[key] = value as Fields[Key]
}

/** A copy by way of JSON text: members without a JSON value disappear. */
export function deepCopyJson<Value>(value: Value): Value {
  const text: string | undefined = jsonTextOf(value)
  return text === undefined ? value : JSON.parse(text)
}

/** An empty record for names that come from files: it has no prototype that such a name could reach. */
export function makeNameRecord<Value>(present?: NameRecord<Value> | null): Record<string, Value> {
  return Object.assign(Object.create(null), present)
}

/** The entry of a name in a record of any make, or null. Names of the record's prototype are not found. */
export function ownEntryOf<Value>(record: NameRecord<Value> | null | undefined, name: string): Value | null {
  return record && Object.hasOwn(record, name) ? (record[name] ?? null) : null
}

// ---- Elements

/** The id of the sheet that holds the element; a sheet holds itself. */
export function ownerSheetIdOf(repo: Repository, id: string): string | null {
  return repo.elements.get(id)?.sheetId ?? null
}

export function lookupElement(repo: Repository, id: string): ElementRecord | null {
  return repo.elements.get(id)?.record ?? null
}

type MaybeElement = ElementRecord | null | undefined

export function asSheetElement(element: MaybeElement): SheetElement | null {
  return element?.type === 'sheet' ? element : null
}

export function asTopicElement(element: MaybeElement): TopicElement | null {
  return element?.type === 'topic' ? element : null
}

export function asRelationshipElement(element: MaybeElement): RelationshipElement | null {
  return element?.type === 'relationship' ? element : null
}

export function asBoundaryElement(element: MaybeElement): BoundaryElement | null {
  return element?.type === 'boundary' ? element : null
}

export function asSummaryElement(element: MaybeElement): SummaryElement | null {
  return element?.type === 'summary' ? element : null
}

export function asZoneElement(element: MaybeElement): ZoneElement | null {
  return element?.type === 'zone' ? element : null
}

/** Null for an id that names no topic, even if another element has it. */
export function topicElementOf(repo: Repository, id: string): TopicElement | null {
  return asTopicElement(lookupElement(repo, id))
}

export function sheetElementOf(repo: Repository, id: string): SheetElement | null {
  return asSheetElement(lookupElement(repo, id))
}

/** Every element of a sheet, the sheet's own record included. Visits the whole workbook. */
export function* elementsOfSheet(repo: Repository, sheetId: string): Generator<ElementRecord> {
  for (const [, entry] of repo.elements.entries()) if (entry.sheetId === sheetId) yield entry.record
}

export function inSameSheet(repo: Repository, idA: string, idB: string): boolean {
  const sheetId = ownerSheetIdOf(repo, idA)
  return sheetId !== null && sheetId === ownerSheetIdOf(repo, idB)
}

/** The resource files of the workbook, in the order in which they were added. */
export function resourcesOf(repo: Repository): ResourceRecord[] {
  return Array.from(repo.resources.entries(), ([, resource]) => resource)
}

// ---- Selectors

/** An id is answered as it is, whether or not there is such an element. */
export function resolveSelector(repo: Repository, selector: Selector): string | null {
  if (selector.id !== undefined) return selector.id
  return repo.refs.get(selector.ref) ?? null
}

/** The distinct ids, in first-seen order. */
export function resolveSelectors(repo: Repository, selectors: readonly Selector[]): string[] {
  const ids = new Set<string>()
  for (const selector of selectors) {
    const id = resolveSelector(repo, selector)
    if (id !== null) ids.add(id)
  }
  return [...ids]
}

/** The selectors whose element exists and passes the test. */
export function filterSelectors(
  repo: Repository,
  selectors: readonly Selector[],
  test: (element: ElementRecord) => boolean,
): Selector[] {
  return selectors.filter(selector => {
    const id = resolveSelector(repo, selector)
    const element = id === null ? null : lookupElement(repo, id)
    return element !== null && test(element)
  })
}

// ---- Writing, inside a transaction

/** Adds an element without any fields yet, under an id that is free. Its record belongs to the draft from now on. */
export function registerElement(
  draft: RepositoryDraft,
  record: ElementRecord,
  sheetId: string,
  topicType: TopicType | null = null,
  parentTopicId: string | null = null,
): void {
  draft.elements.set(record.id, {
    record,
    sheetId,
    topicType,
    parentTopicId,
    ownerSummaryId: null,
    zoneId: null,
    numberingIndex: null,
    incomingRelationshipIds: NONE,
    outgoingRelationshipIds: NONE,
  })
  draft.touched.set(record.id, 'record')
  if (record.type === 'relationship') draft.newRelationshipIds.add(record.id)
}

/** Deletes the record with everything that is indexed about it. */
export function unregisterElement(draft: RepositoryDraft, id: string): void {
  const entry = draft.elements.get(id)
  if (entry === undefined) return
  draft.sheetsWithRemovals.add(entry.sheetId)
  draft.elements.delete(id)
  draft.taskTopics.delete(id)
  draft.touched.set(id, 'record')
}

/**
 * Writes one field of an element under the rule of `setOrRemoveField`. A value equal to the present one is no change.
 * `element` only names the element and its type: what counts is the record that the draft holds now.
 */
export function setElementField<Element extends ElementRecord, Key extends FieldOf<Element>>(
  draft: RepositoryDraft,
  element: Element,
  key: Key,
  value: Element[Key] | null | undefined,
): void {
  const present = requireValue(lookupElement(draft, element.id)) as Element
  if (holdsValue(present, key, value)) return
  setOrRemoveField(requireValue(writableRecordOf(draft, element.id)) as Writable<Element>, key, value)
  if (key === 'extensions') trackTaskTopic(draft, requireValue(lookupElement(draft, element.id)))
}

/**
 * The fields that patches of an element set just as they are. They must be all but `Apart`, which need more than that:
 * one that is forgotten here would never be stored, and so doesn't compile.
 */
export function storedFieldsOf<Element extends ElementRecord, Apart extends keyof Element>(
  fields: Readonly<Record<StoredField<Element, Apart>, true>>,
): ReadonlySet<StoredField<Element, Apart>> {
  return new Set(Object.keys(fields) as StoredField<Element, Apart>[])
}

type StoredField<Element extends ElementRecord, Apart extends keyof Element> = Exclude<FieldOf<Element>, Apart | 'ref'>

/**
 * Writes those plain fields that the patch gives; an absent one leaves the element's field as it is. Answers whether
 * the patch gives further fields. `isNew` says that `element` is the very record that was just registered.
 */
export function setElementFields<Element extends ElementRecord, Key extends Exclude<FieldOf<Element>, 'extensions'>>(
  draft: RepositoryDraft,
  element: Element,
  patch: { readonly [Name in Key]?: Element[Name] | null },
  keys: ReadonlySet<Key>,
  isNew = false,
): boolean {
  // Reading large documents spends much of its time here: the record is looked up once for all fields, if at all.
  const present = isNew ? element : (requireValue(lookupElement(draft, element.id)) as Element)
  let written: Writable<Element> | null = isNew ? element : null
  let hasFurtherFields = false
  for (const key of Object.keys(patch) as Key[]) {
    const value = patch[key]
    if (value === undefined || (key as string) === 'id') continue
    if (!keys.has(key)) {
      hasFurtherFields = true
      continue
    }
    if (written === null && holdsValue(present, key, value)) continue
    written ??= requireValue(writableRecordOf(draft, element.id)) as Writable<Element>
    setOrRemoveField(written, key, value)
  }
  return hasFurtherFields
}

/** Claims a ref for the element, or gives up its present one. */
export function setElementRef(
  draft: RepositoryDraft,
  element: Exclude<ElementRecord, SummaryElement>,
  ref: string | null,
): void {
  const present = lookupElement(draft, element.id)
  const oldRef = present !== null && 'ref' in present ? (present.ref ?? null) : null
  if (ref === oldRef) return
  setElementField(draft, element, 'ref', ref)
  if (oldRef !== null) releaseRef(draft, oldRef, element.id)
  if (ref !== null) draft.refs.set(ref, element.id)
}

/** Frees a ref unless another element has claimed it since. */
export function releaseRef(draft: RepositoryDraft, ref: string | undefined, id: string): void {
  if (ref !== undefined && draft.refs.get(ref) === id) draft.refs.delete(ref)
}

export function addResource(draft: RepositoryDraft, src: string): void {
  if (!draft.resources.has(src)) draft.resources.set(src, { src, type: 'image' })
}

type FieldOf<Element> = Exclude<keyof Element, 'id' | 'type'>

function holdsValue<Fields extends object, Key extends keyof Fields>(record: Fields, key: Key, value: unknown) {
  return isCleared(value) ? !(key in record) : isStructurallyEqual(record[key], value)
}

function isCleared(value: unknown): boolean {
  return value === null || value === undefined || (Array.isArray(value) && value.length === 0)
}

function trackTaskTopic(draft: RepositoryDraft, record: ElementRecord): void {
  if (record.type !== 'topic') return
  if (ownEntryOf(record.extensions, ExtensionProviders.Task) === null) {
    draft.taskTopics.delete(record.id)
  } else draft.taskTopics.set(record.id, requireValue(ownerSheetIdOf(draft, record.id)))
}
