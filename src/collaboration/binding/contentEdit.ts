import type { RawObject } from '../../basics/rawJson'
import { type ElementIndex, indexOf, type JsonElement, jsonElementsOf } from './elements'
import { ownValueChanges, type ValueChange } from './ownValues'

/** What was done to a content, told by ids: it still fits after colleagues have added, moved and removed. */
export interface ContentEdit {
  readonly values: readonly (ValueChange & { readonly id: string })[]
  /** The elements as they stand afterwards, parents first and each list from its front. */
  readonly placements: readonly { readonly kind: 'added' | 'moved'; readonly element: JsonElement }[]
  /** The elements as they stood before, those of a removed branch among them. */
  readonly removals: readonly JsonElement[]
}

/** A content with its elements found. Each id occurs once. */
export type IndexedContent = ElementIndex<RawObject>

export const indexContent = (content: readonly unknown[]): IndexedContent => indexOf(jsonElementsOf(content))

export function editBetween(before: IndexedContent, after: IndexedContent): ContentEdit {
  const values: ContentEdit['values'][number][] = []
  const placements: ContentEdit['placements'][number][] = []
  for (const { id, node, parent, index, siblings } of after.values()) {
    // What is the very same JSON on both sides holds no change, and its lists none either.
    const former = before.get(id)
    if (former && former.node !== node) {
      for (const change of ownValueChanges(former.node, node)) values.push({ ...change, id })
    }
    if (index > 0 || (parent && before.get(parent.id)?.node === parent.node)) continue
    for (const element of newcomersAmong(siblings, before)) {
      placements.push({ kind: before.has(element.id) ? 'moved' : 'added', element })
    }
  }
  return { values, placements, removals: [...before.values()].filter(({ id }) => !after.has(id)) }
}

export function isEmptyEdit({ values, placements, removals }: ContentEdit): boolean {
  return values.length + placements.length + removals.length === 0
}

/** The fewest elements that must be put into a list to make it what it is: every move costs a copy. */
function newcomersAmong(siblings: readonly JsonElement[], before: IndexedContent): readonly JsonElement[] {
  const formerIndexes = siblings.map(({ id, parent, slot }) => {
    const former = before.get(id)
    return former && former.parent?.id === parent?.id && former.slot === slot ? former.index : null
  })
  if (formerIndexes.every((former, index) => former === index)) return []
  const stayed = longestRisingRun(formerIndexes)
  return siblings.filter(({ index }) => !stayed.has(index))
}

/** The places of as many of the numbers as can be that rise from left to right. */
function longestRisingRun(numbers: readonly (number | null)[]): Set<number> {
  interface Run {
    readonly place: number
    readonly last: number
    readonly earlier: Run | undefined
  }
  // For each length, the run that ends lowest.
  const runs: Run[] = []
  for (const [place, last] of numbers.entries()) {
    if (last === null) continue
    let length = runs.length
    while (length > 0 && runs[length - 1]!.last > last) length--
    runs[length] = { place, last, earlier: runs[length - 1] }
  }
  const places = new Set<number>()
  for (let run = runs.at(-1); run; run = run.earlier) places.add(run.place)
  return places
}
