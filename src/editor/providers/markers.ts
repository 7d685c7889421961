import type { CustomMarker } from '../../document/repository/elements'
import type { SheetView } from '../../document/views/sheetView'
import type { MarkerAsset } from '../../layout/engine/instruments'
import { getMarkerById, getMarkerGroupOrderList } from '../../themes/pictures/markers'
import { fernwingLang } from '../../themes/texts/languages'
import { makeMarkerGroupStringTranslator } from '../../themes/texts/translators'
import { type CallbackPromise, mapPromise, resolvedPromise } from '../../toolkit/async/callbackPromise'
import { toNativeAsync } from '../../toolkit/bridge/hostBridge'
import { makeResourceProvider } from './imageSources'

type GetSheets = () => readonly Pick<SheetView, 'customMarkerGroups' | 'customMarkerDescriptionFor'>[]

/**
 * Loads the picture of a marker, by its id: one of the catalogue, or one that the document brings along. One that the
 * host can't load is answered as null, and once more when the device is back online.
 */
export function makeMarkerProvider(getSheets: GetSheets): (markerId: string) => CallbackPromise<MarkerAsset | null> {
  const provideResource = makeResourceProvider()
  return markerId => {
    const marker = getMarkerById(markerId)
    if (marker) {
      return function load(callback) {
        nativeLoadImage(`fernwing/${marker.resource}`).then(
          imageSource => callback({ imageSource, name: marker.name ?? '' }),
          () => {
            // An answer that never came would keep the sheet loading.
            callback(null)
            window.addEventListener('online', () => load(callback), { once: true })
          },
        )
      }
    }
    const custom = findCustomMarkerInDoc(getSheets(), markerId)
    if (!custom) return resolvedPromise(null)
    return mapPromise(provideResource(custom.resource), source =>
      source === null ? null : { imageSource: source, name: custom.name },
    )
  }
}

/** Asks the host for an image as a data URL. */
export async function nativeLoadImage(src: string): Promise<string> {
  return ((await toNativeAsync('LoadImage', { src })) as { readonly dataUrl: string }).dataUrl
}

export function findCustomMarkerInDoc(sheets: ReturnType<GetSheets>, markerId: string): CustomMarker | null {
  for (const sheet of sheets) {
    const marker = sheet.customMarkerDescriptionFor(markerId)
    if (marker) return marker
  }
  return null
}

/**
 * Compares markers by their places: the catalogue first, then the markers that the sheets have now, then all others,
 * which count as equal.
 */
export function makeMarkerComparer(getSheets: GetSheets): (a: string, b: string) => number {
  const positions = new Map<string, number>()
  const append = (markerId: string) => {
    if (!positions.has(markerId)) positions.set(markerId, positions.size)
  }
  for (const { markers } of getMarkerGroupOrderList(makeMarkerGroupStringTranslator(fernwingLang))) {
    for (const { markerId } of markers) append(markerId)
  }
  for (const { customMarkerGroups } of getSheets()) {
    for (const { markers } of customMarkerGroups) for (const { id } of markers) append(id)
  }
  const positionOf = (markerId: string) => positions.get(markerId) ?? Number.MAX_SAFE_INTEGER
  return (a, b) => positionOf(a) - positionOf(b)
}
