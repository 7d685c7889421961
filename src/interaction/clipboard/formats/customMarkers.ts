import { compactMap } from '../../../basics/existence'
import type { SheetView } from '../../../document/views/sheetView'
import type { ClipboardItem } from '../../../editing/context/clipboardItem'
import type { EditContext } from '../../../editing/context/editContext'
import { attachmentLinkFor } from '../../../toolkit/vocabulary/topicContent/links'
import { FragmentAttribute, fragmentAttributesOf } from './htmlFragments'

/** A sheet's own marker on its way through the clipboard, with its picture inside. */
export interface PortableCustomMarker {
  readonly groupId: string
  readonly markerId: string
  readonly name: string
  readonly resourceDataUrl: string
}

/** Turns the reference of a marker's picture into a data URL. */
export type MarkerResourceLoader = (resource: string) => string | null | undefined

/** Those of the markers that are the sheet's own and whose pictures can be had, each once. */
export function portableCustomMarkersFor(
  sheet: SheetView,
  markerIds: Iterable<string>,
  loadResource: MarkerResourceLoader,
): PortableCustomMarker[] {
  return compactMap(new Set(markerIds), markerId => {
    const marker = sheet.customMarkerDescriptionFor(markerId)
    const group = sheet.customMarkerGroups.find(({ markers }) => markers.some(({ id }) => id === markerId))
    const resourceDataUrl = marker && group && loadResource(marker.resource)
    return resourceDataUrl ? { groupId: group.id, markerId, name: marker.name, resourceDataUrl } : null
  })
}

export function portableCustomMarkersAttribute(markers: readonly PortableCustomMarker[]): Record<string, string> {
  return markers.length > 0 ? { [FragmentAttribute.CustomMarkers]: JSON.stringify(markers) } : {}
}

/** What is malformed is passed over. Of two markers with one id, the first counts. */
export function portableCustomMarkersFromClipboard(items: readonly ClipboardItem[]): PortableCustomMarker[] {
  const markers = new Map<string, PortableCustomMarker>()
  for (const entry of fragmentAttributesOf(items, FragmentAttribute.CustomMarkers).flatMap(listOfJson)) {
    if (isPortableCustomMarker(entry) && !markers.has(entry.markerId)) markers.set(entry.markerId, entry)
  }
  return [...markers.values()]
}

function listOfJson(text: string): unknown[] {
  try {
    const value: unknown = JSON.parse(text)
    return Array.isArray(value) ? value : []
  } catch {
    return []
  }
}

function isPortableCustomMarker(value: unknown): value is PortableCustomMarker {
  if (typeof value !== 'object' || value === null) return false
  return ['groupId', 'markerId', 'name', 'resourceDataUrl'].every(key => typeof Reflect.get(value, key) === 'string')
}

/** Gives the sheet the markers that it lacks. `saveResource` stores a data URL with the document and answers its path. */
export async function ensurePortableCustomMarkers(
  context: EditContext,
  markers: readonly PortableCustomMarker[],
  saveResource: ((dataUrl: string) => Promise<string>) | undefined,
): Promise<EditContext> {
  if (markers.length === 0 || !saveResource) return context
  const mutation = context.sheet.asMutable()
  for (const { groupId, markerId, name, resourceDataUrl } of markers) {
    const resource = attachmentLinkFor(await saveResource(resourceDataUrl))
    mutation.ensureCustomMarker(groupId, { id: markerId, name, resource })
  }
  return { ...context, sheet: mutation.commit() }
}
