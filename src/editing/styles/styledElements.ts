/*
 * Lets callers read and write the style of five kinds of elements without knowing which views lie
 * behind a kind. A table gives for each kind its style keys and two ways to resolve a query
 * result, one for a single element and one for a list. Reading goes from an id through a sheet
 * query to the element's record. Writing first gathers the changes by record, then commits them
 * together and returns the resulting sheet, with which the caller has to carry on. A selection is
 * translated into the same kinds, so that commands get from what is selected to ids.
 */
import type { StyleFields, TopicElement } from '../../document/repository/elements'
import type { ExtensionsPatch } from '../../document/repository/patches'
import type { ElementListQueryResult } from '../../document/views/queries/elementListQueryResult'
import type { ElementQueryResult } from '../../document/views/queries/elementQueryResult'
import type { SheetView } from '../../document/views/sheetView'
import type { StyleKey } from '../../layout/style/styleCascade'
import {
  BOUNDARY_STYLE_KEYS,
  RELATIONSHIP_STYLE_KEYS,
  SUMMARY_STYLE_KEYS,
  TOPIC_STYLE_KEYS,
  ZONE_STYLE_KEYS,
} from '../../toolkit/vocabulary/styleKeys'
import type { Selection } from '../context/editContext'
import { elementsOf } from '../context/sheetChanges'

// The five kinds of elements that have a style, behind one face. Summaries go by the ids of their topics.

export type StyledKind = 'topic' | 'relationship' | 'boundary' | 'summary' | 'zone'

/** The record of an element of any of these kinds. */
export type StyledElement = StyleFields & Omit<TopicElement, 'type'>

/** Null removes an attribute. */
export type StyleChange = {
  /**
   * The readonly marks are taken off so that a change can be built up key by key. Identity, notes
   * and the tree fields can't be named in it, so restyling never moves topics about.
   */
  -readonly [Key in keyof Omit<StyledElement, 'id' | 'extensions' | 'notes' | TreeField>]?: StyledElement[Key] | null
} & { extensions?: ExtensionsPatch }

type TreeField = 'children' | 'detachedChildren' | 'callout' | 'boundaries' | 'summaries'

interface Kind {
  readonly keys: readonly StyleKey[]
  one(found: ElementQueryResult): { readonly internalElement: StyledElement } | null
  many(found: ElementListQueryResult): {
    asMutable(): {
      mapAttrs(changeFor: (id: string) => StyleChange): { commit(): { readonly primaryOwnerSheet: SheetView | null } }
    }
  } | null
}

/**
 * One id can stand for a topic and for the summary that the topic belongs to. The kind picks which
 * of the two records is meant.
 */
const kinds: Readonly<Record<StyledKind, Kind>> = {
  topic: { keys: TOPIC_STYLE_KEYS, one: found => found.asTopic(), many: found => found.asTopics() },
  relationship: {
    keys: RELATIONSHIP_STYLE_KEYS,
    one: found => found.asRelationship(),
    many: found => found.asRelationships(),
  },
  boundary: { keys: BOUNDARY_STYLE_KEYS, one: found => found.asBoundary(), many: found => found.asBoundaries() },
  summary: { keys: SUMMARY_STYLE_KEYS, one: found => found.asSummary(), many: found => found.asSummaries() },
  zone: { keys: ZONE_STYLE_KEYS, one: found => found.asZone(), many: found => found.asZones() },
}

export function styleKeysOf(kind: StyledKind): readonly StyleKey[] {
  return kinds[kind].keys
}

export function styledElementOf(sheet: SheetView, kind: StyledKind, id: string): StyledElement | null {
  const found = sheet.query({ id })
  // An unknown id and an id of another kind both end in null.
  return (found && kinds[kind].one(found)?.internalElement) ?? null
}

/** The style keys that are set on the element itself; none for a missing one. */
export function ownStyleOf(sheet: SheetView, kind: StyledKind, id: string): StyleFields {
  const element = styledElementOf(sheet, kind, id)
  // Only undefined counts as not set. With a missing element every key gives undefined, and the
  // result is an empty object.
  const keys = styleKeysOf(kind).filter(key => element?.[key] !== undefined)
  return Object.fromEntries(keys.map(key => [key, element?.[key]]))
}

/** Changes each of the elements in its own way, all in one transaction. One with an empty change isn't written. */
export function changeElements(
  sheet: SheetView,
  kind: StyledKind,
  ids: Iterable<string>,
  changeFor: (element: StyledElement) => StyleChange,
): SheetView {
  const changedIds: string[] = []
  // Keyed by the id in the record, not by the one asked for: a summary is asked for by the id of
  // its topic, while its record has an id of its own.
  const changeByRecordId = new Map<string, StyleChange>()
  for (const id of ids) {
    const element = styledElementOf(sheet, kind, id)
    const change = element && changeFor(element)
    if (!element || !change || isEmpty(change)) continue
    changedIds.push(id)
    changeByRecordId.set(element.id, change)
  }
  const mutation = kinds[kind].many(elementsOf(sheet, changedIds))?.asMutable()
  // With no list to change the given sheet itself comes back, so callers can compare by identity.
  return mutation?.mapAttrs(id => changeByRecordId.get(id) ?? {}).commit().primaryOwnerSheet ?? sheet
}

export interface StyledSelection {
  readonly kind: Exclude<StyledKind, 'summary'>
  readonly ids: readonly string[]
}

/** Null for a selection of things that have no style of their own. */
export function styledSelectionOf(selection: Selection | null): StyledSelection | null {
  switch (selection?.kind) {
    case 'topics':
      return { kind: 'topic', ids: selection.topics }
    case 'relationships':
      return { kind: 'relationship', ids: selection.relationships }
    case 'boundaries':
      return { kind: 'boundary', ids: selection.boundaries }
    case 'zones':
      return { kind: 'zone', ids: selection.zones }
    // No selection at all lands here too, as its kind is undefined.
    default:
      return null
  }
}

export function isEmpty(record: object): boolean {
  return Object.keys(record).length === 0
}
