import { sheetElementOf, topicElementOf } from '../access'
import type { Repository, SheetElement } from '../elements'
import { zoneIdOf } from '../indexes'

export interface ArrangeOptions {
  readonly to: 'front' | 'back' | 'forward' | 'backward'
}

export interface LayerCandidates {
  readonly rootTopicId: string | null
  readonly topLevelZoneIds: readonly string[]
  readonly topLevelDetachedChildIds: readonly string[]
}

/** What lies directly on the sheet: the root topic, and the zones and detached topics that no zone holds. */
export function layerCandidatesOf(repo: Repository, sheet: SheetElement): LayerCandidates {
  const isTopLevel = (id: string) => zoneIdOf(repo, id) === null
  const rootTopic = sheet.rootTopicId === undefined ? null : topicElementOf(repo, sheet.rootTopicId)
  return {
    rootTopicId: sheet.rootTopicId ?? null,
    topLevelZoneIds: (sheet.zones ?? []).filter(isTopLevel),
    topLevelDetachedChildIds: (rootTopic?.detachedChildren ?? []).filter(isTopLevel),
  }
}

/** The sheet's layers from the back to the front: as stored, completed by what the stored order lacks. */
export function arrangeableLayerOrderOf(repo: Repository, sheetId: string): string[] {
  const sheet = sheetElementOf(repo, sheetId)
  if (sheet === null) return []
  const { rootTopicId, topLevelZoneIds, topLevelDetachedChildIds } = layerCandidatesOf(repo, sheet)
  const others = [...topLevelZoneIds, ...topLevelDetachedChildIds]
  const candidates = rootTopicId === null ? others : [rootTopicId, ...others]
  if (sheet.arrangeableLayerOrder !== undefined) {
    const present = new Set(candidates)
    return [...new Set([...sheet.arrangeableLayerOrder.filter(id => present.has(id)), ...candidates])]
  }
  if (rootTopicId === null || sheet.rootTopicZIndex === undefined) return candidates
  const index = Math.max(0, sheet.rootTopicZIndex)
  return [...others.slice(0, index), rootTopicId, ...others.slice(index)]
}

/** Where one step takes the entry at an index, or null when it stands at that end already. */
export function arrangeStepIndex(index: number, count: number, { to }: ArrangeOptions): number | null {
  const isForward = to === 'front' || to === 'forward'
  if (index === (isForward ? count - 1 : 0)) return null
  if (to === 'front') return count - 1
  if (to === 'back') return 0
  return isForward ? index + 1 : index - 1
}

/** Moves each of the ids in turn; those that the list lacks are skipped. */
export function arrangeList(list: readonly string[], ids: readonly string[], options: ArrangeOptions): string[] {
  const arranged = [...list]
  for (const id of ids) {
    const index = arranged.indexOf(id)
    const target = index === -1 ? null : arrangeStepIndex(index, arranged.length, options)
    if (target === null) continue
    arranged.splice(index, 1)
    arranged.splice(target, 0, id)
  }
  return arranged
}
