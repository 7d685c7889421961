import { asZoneElement, lookupElement } from './access'
import type { Repository } from './elements'
import { findUpwards } from './findUpwards'
import { zoneIdOf } from './indexes'

/**
 * The zone that holds the topic or the nearest of its ancestors that a zone holds. The cache belongs to this version
 * of the workbook.
 */
export function ancestorZoneOf(repo: Repository, topicId: string, cache: Map<string, string | null>): string | null {
  return findUpwards(repo, topicId, cache, null, id => zoneIdOf(repo, id))
}

/** Whether a folded zone hides the topic. A zone inside a folded zone doesn't pass this on to its own items. */
export function isTopicFoldedInZone(repo: Repository, topicId: string, cache: Map<string, boolean>): boolean {
  return findUpwards(repo, topicId, cache, false, id => {
    const zoneId = zoneIdOf(repo, id)
    return zoneId !== null && asZoneElement(lookupElement(repo, zoneId))?.folded === true ? true : null
  })
}
