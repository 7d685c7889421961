/*
 * Adds a marker to the selected topics or removes one from them. Both factories hand
 * changingMarkers a function from the old list to the new one; it applies that to each unlocked
 * topic and writes only lists whose set of markers differs. Which markers give way to an added one
 * is up to the caller's rule.
 */
import { unique } from '../../basics/lists'
import type { EditContext } from '../context/editContext'
import type { ExecutorFactory, ExecutorOptions } from '../context/executor'
import { unlockedTopicsOf } from '../context/selections'
import { updateTopics } from '../context/sheetChanges'
import { changingSheet } from '../titles/inPlaceEditing'

/** Whether a marker that is added takes the place of one that the topic has. */
export type MarkerReplacementRule = (presentId: string, addedId: string) => boolean

interface MarkerPayload {
  readonly markerId: string
}

export const makeExecutorForAddingMarkerToTopics: ExecutorFactory<
  MarkerPayload,
  { readonly shouldReplaceMarker?: MarkerReplacementRule }
> = (context, options) =>
  changingMarkers(context, options, (markers, id) => markerListMergerFor(options.shouldReplaceMarker)(markers, [id]))

export const makeExecutorForRemovingMarkerFromTopics: ExecutorFactory<MarkerPayload> = (context, options) =>
  changingMarkers(context, options, (markers, id) => markers.filter(each => each !== id))

/** Appends markers to a list, each once and without those that they replace. */
export function markerListMergerFor(
  shouldReplace: MarkerReplacementRule = (a, b) => a === b,
): (markers: readonly string[], addedIds: readonly string[]) => readonly string[] {
  // An added marker ends up last, even one already there: x, y plus x gives y, x under the default
  // rule.
  return (markers, addedIds) =>
    addedIds.reduce((list, added) => unique([...list.filter(id => !shouldReplace(id, added)), added]), markers)
}

/** Another order is no change. */
export function haveMarkersChanged(a: readonly string[], b: readonly string[]): boolean {
  // Counts on lists without duplicates: equal length and no marker of the first missing from the
  // second then mean the same set.
  return a.length !== b.length || a.some(id => !b.includes(id))
}

function changingMarkers(
  context: EditContext,
  options: ExecutorOptions,
  change: (markers: readonly string[], markerId: string) => readonly string[],
) {
  const ids = unlockedTopicsOf(context.selection, options)
  if (!ids) return null
  return changingSheet<MarkerPayload>(context, options, (sheet, { markerId }) =>
    updateTopics(sheet, ids, topic => {
      const markers = change(topic.markers, markerId)
      // An empty patch keeps the stored order when the marker was there already.
      return haveMarkersChanged(topic.markers, markers) ? { markers } : {}
    }),
  )
}
