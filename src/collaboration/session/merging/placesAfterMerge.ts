import type { Document } from '../../../document/views/document'
import type { ContentEdit } from '../../binding/contentEdit'
import type { SharedElement } from '../../binding/elements'
import type { MainDocument } from '../../binding/mainDocument'
import { writeValue } from '../../binding/ownValues'
import { writeRepairs } from '../../binding/repairs'
import type { SharedMap } from '../../binding/sharedJson'
import { followTopics, rangesAfterMerge } from './coveredTopics'
import { countsAfterMerge, isChangeOfCount } from './mapSides'

/**
 * Some values count topics: how many stand on the right side of a map, and which places a boundary or summary covers.
 * When colleagues have changed the topics at the same moment as the person, each has counted only those that he knew.
 */
export interface PlacesAfterMerge {
  /** Right before the page writes the edit. */
  noteOwnEdit(edit: ContentEdit): void
  /** After each update from the server, with how much there was of each author before it. */
  noteRemoteUpdate(stateBefore: ReadonlyMap<number, number>): void
  /** The server has all that the page has written. */
  confirm(): void
  /**
   * Inside a transaction. `shown` doesn't have the colleagues' last changes yet. Answers what was moved, as it stood before.
   */
  mend(shown: Document): readonly SharedElement[]
  /** From now on the colleagues' changes are shown. */
  forgetNews(): void
}

export function makePlacesAfterMerge(main: MainDocument): PlacesAfterMerge {
  /** Whether a colleague's changes may have crossed one to how many topics stand on the right side of a map. */
  let hasCountedTopics = false
  /** Whether the server has all changes to such counts, and to the ranges of boundaries and summaries. */
  let isConfirmed = true
  /** Whether some of the colleagues' changes that are not shown yet came before that: their authors didn't know of it. */
  let haveCrossed = false
  /** How much there was of each author when the first of the colleagues' changes came that are not shown yet. */
  let stateBeforeNews: ReadonlyMap<number, number> | null = null

  /** Whether a colleague has written the element, or its value of that key, since his changes were last shown. */
  function isNews(element: SharedMap, key?: string): boolean {
    const item = key === undefined ? element._item : element._map.get(key)
    if (!stateBeforeNews || !item || item.id.client === main.shared.clientID) return false
    return item.id.clock >= (stateBeforeNews.get(item.id.client) ?? 0)
  }

  /** Whether a colleague who knew of the person's own changes has written the range of a boundary or summary. */
  const isNewRange = (element: SharedMap) => !haveCrossed && isNews(element, 'range')

  return {
    noteOwnEdit({ values }) {
      const countsTopics = values.some(isChangeOfCount)
      if (countsTopics) hasCountedTopics = true
      if (countsTopics || values.some(({ path: [key] }) => key === 'range')) isConfirmed = false
    },

    noteRemoteUpdate(stateBefore) {
      stateBeforeNews ??= stateBefore
      if (!isConfirmed) haveCrossed = true
    },

    confirm() {
      isConfirmed = true
    },

    mend(shown) {
      for (const change of hasCountedTopics ? countsAfterMerge(main, shown, isNews) : []) {
        const map = main.index().get(change.id)?.node
        if (map) writeValue(map, change)
      }
      const moved = followTopics(main, shown, isNewRange)
      writeRepairs(rangesAfterMerge(main, shown, isNews, isNewRange))
      return moved
    },

    forgetNews() {
      // Of two who write at once, the one whose change reaches the server last hears of the other's before the
      // confirmation.
      if (isConfirmed) hasCountedTopics = false
      haveCrossed = false
      stateBeforeNews = null
    },
  }
}
