import type { StringTranslator } from '../../toolkit/async/translator'
import { fernwingLang } from '../texts/languages'
import { makeMarkerGroupStringTranslator } from '../texts/translators'
import { markerGroupEntries } from './markerGroups'

export interface MarkerRecord {
  readonly markerId: string
  readonly groupId: string
  /** The path of its picture, relative to the folder of the host's resources. */
  readonly resource: string
  /** Pickers don't list it; documents that have it still show it. */
  readonly hidden: boolean
  /** English; only looked-up markers have it. */
  readonly name?: string
}

export interface MarkerGroup {
  readonly id: string
  readonly hidden: boolean
  readonly markers: readonly MarkerRecord[]
}

const markerGroups: readonly MarkerGroup[] = markerGroupEntries.map(({ id: groupId, markers }) => ({
  id: groupId,
  hidden: false,
  markers: markers.map(([markerId, , offer]) => ({
    markerId,
    groupId,
    resource: `markers/${markerId}.svg`,
    hidden: offer !== undefined,
  })),
}))

const englishNames: ReadonlyMap<string, string> = new Map(
  markerGroupEntries.flatMap(({ markers }) => markers.map(([markerId, name]) => [markerId, name] as const)),
)

const markersById: ReadonlyMap<string, MarkerRecord> = new Map(
  markerGroups.flatMap(({ markers }) =>
    markers.map(marker => [marker.markerId, { ...marker, name: englishNames.get(marker.markerId) ?? marker.markerId }]),
  ),
)

/** Null for a marker that doesn't come with the app, such as one that a document brings along. */
export function getMarkerById(markerId: string): MarkerRecord | null {
  return markersById.get(markerId) ?? null
}

/** What pickers list, in the order in which topics show their markers. */
export function getMarkerGroupOrderList(
  translatorOrLanguage: StringTranslator | string,
): readonly (MarkerGroup & { readonly name: string })[] {
  const translate =
    typeof translatorOrLanguage === 'string'
      ? makeMarkerGroupStringTranslator(translatorOrLanguage)
      : translatorOrLanguage
  return markerGroups
    .filter(group => !group.hidden)
    .map(group => ({
      ...group,
      name: translate(group.id),
      markers: group.markers.flatMap(marker => (marker.hidden ? [] : (getMarkerById(marker.markerId) ?? []))),
    }))
}

/** A group as the host's pickers take it. */
export interface PickerGroup {
  readonly name: string
  readonly items: readonly { readonly id: string; readonly resource: string }[]
}

export function getMarkerGroups(): readonly PickerGroup[] {
  return getMarkerGroupOrderList(fernwingLang).map(({ name, markers }) => ({
    name,
    items: markers.map(({ markerId, resource }) => ({ id: markerId, resource })),
  }))
}

/** Whether one of the two takes the place of the other on a topic. A marker doesn't replace itself. */
export function isSameMarkerGroup(a: string, b: string): boolean {
  const group = getMarkerById(a)?.groupId
  return a !== b && group !== undefined && group === getMarkerById(b)?.groupId
}
