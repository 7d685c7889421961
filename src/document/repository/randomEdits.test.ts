/*
 * Runs long chains of random edits and checks the whole repository after each one. The checker
 * walks down from the sheets, collecting the parent, topic type, zone and relationships that each
 * element should have according to the records. It then compares these with the stored entries,
 * which also reveals elements that no list reaches. A text copy taken before each edit shows
 * whether the edit changed the version it started from.
 */
import { expect, test } from 'vitest'
import { seededRandom } from '../../../samples/generated'
import type { ElementEntry, ElementRecord, Repository } from './elements'
import { arrangeableLayerOrderOf } from './order/layerOrder'
import { editAtRandom, makeDocument } from './randomEdits.fixture'

/** Derives everything anew from the lists in the records, and names whatever the repository holds differently. */
function faultsOf(repo: Repository): string[] {
  const faults: string[] = []
  const expected = new Map<string, Partial<ElementEntry>>()
  const recordOf = (id: string) => repo.elements.get(id)?.record
  // Each element may be reached once only. A second visit means that two lists hold it.
  const expectEntry = (id: string, entry: Partial<ElementEntry>) => {
    if (expected.has(id)) faults.push(`${id} hangs in two places`)
    if (recordOf(id) === undefined) faults.push(`${id} is listed but missing`)
    expected.set(id, entry)
  }
  const visitTopic = (id: string, entry: Partial<ElementEntry>) => {
    expectEntry(id, entry)
    const topic = recordOf(id)
    if (topic?.type !== 'topic') return
    const count = topic.children?.length ?? 0
    const checkRange = (element: ElementRecord | undefined) => {
      if (element?.type !== 'boundary' && element?.type !== 'summary') return
      // A missing bound counts as -1 and so fails the check below.
      const { rangeStart = -1, rangeEnd = -1 } = element
      const isAround = element.type === 'boundary' && element.rangeType === 'parent'
      // A boundary around its parent must hold the range 0 to 0, even if the topic has no
      // children. Any other range must lie within them: with 3 children, 1 to 2 is sound and 1 to
      // 3 is a fault.
      const isSound = isAround ? rangeStart === 0 && rangeEnd === 0 : 0 <= rangeStart && rangeStart <= rangeEnd
      if (!isSound || (!isAround && rangeEnd >= count)) faults.push(`${element.id} has a range outside ${id}`)
    }
    // Only children with a numbering pattern are counted. If the first and third of three have
    // one, they must be numbers 0 and 1.
    let number = -1
    for (const child of topic.children ?? []) {
      const record = recordOf(child)
      if (record?.type !== 'topic' || record.numberingPattern === undefined) continue
      if (repo.elements.get(child)?.numberingIndex !== ++number) faults.push(`${child} is not number ${number}`)
    }
    for (const child of topic.children ?? []) visitTopic(child, { parentTopicId: id, topicType: 'attached' })
    for (const child of topic.detachedChildren ?? []) visitTopic(child, { parentTopicId: id, topicType: 'detached' })
    if (topic.callout) visitTopic(topic.callout, { parentTopicId: id, topicType: 'callout' })
    for (const boundaryId of topic.boundaries ?? []) {
      expectEntry(boundaryId, { parentTopicId: id })
      checkRange(recordOf(boundaryId))
    }
    for (const summaryTopicId of topic.summaries ?? []) {
      // The topic lists its summaries by their summary topics, so the summary itself is found
      // through the index. The check below makes sure that its record points back to the same
      // topic.
      const summaryId = repo.elements.get(summaryTopicId)?.ownerSummaryId ?? 'no summary'
      const summary = recordOf(summaryId)
      expectEntry(summaryId, { parentTopicId: id })
      if (summary?.type !== 'summary' || summary.topicId !== summaryTopicId) faults.push(`${summaryId} is lost`)
      checkRange(summary)
      visitTopic(summaryTopicId, { parentTopicId: id, topicType: 'summary', ownerSummaryId: summaryId })
    }
  }

  const incoming = new Map<string, string[]>()
  const outgoing = new Map<string, string[]>()
  const zoneIds = new Map<string, string>()
  for (const sheetId of repo.sheets) {
    expectEntry(sheetId, {})
    const sheet = recordOf(sheetId)
    if (sheet?.type !== 'sheet') continue
    // A sheet without a root is reported, since no element is found under the substitute id.
    visitTopic(sheet.rootTopicId ?? 'no root', { parentTopicId: null, topicType: 'root' })
    for (const id of sheet.zones ?? []) {
      expectEntry(id, {})
      const zone = recordOf(id)
      for (const item of (zone?.type === 'zone' && zone.items) || []) {
        // Zones are gathered across all sheets, so this also catches an item claimed by zones of
        // different sheets.
        if (zoneIds.has(item) || !recordOf(item)) faults.push(`${item} is in two zones, or missing`)
        zoneIds.set(item, id)
      }
    }
    for (const id of sheet.relationships ?? []) {
      expectEntry(id, {})
      const relationship = recordOf(id)
      if (relationship?.type !== 'relationship') continue
      const { sourceId = 'no source', targetId = 'no target' } = relationship
      if (!recordOf(sourceId) || !recordOf(targetId)) faults.push(`${id} lacks an end`)
      outgoing.set(sourceId, [...(outgoing.get(sourceId) ?? []), id])
      incoming.set(targetId, [...(incoming.get(targetId) ?? []), id])
    }
    if (sheet.arrangeableLayerOrder?.some(id => !recordOf(id))) faults.push('a layer is missing')
    const layers = arrangeableLayerOrderOf(repo, sheetId)
    // The set drops repeated ids, so a smaller size means a duplicate layer.
    if (new Set(layers).size < layers.length) faults.push('a layer lies in two places')
  }
  // The opposite direction: whatever is stored must have been reached by the walk, so leftovers of
  // a removal show up here.
  for (const [id, entry] of repo.elements.entries()) {
    const derived = expected.get(id)
    if (derived === undefined) faults.push(`${id} hangs nowhere`)
    // Fields that the walk left out must be null in the entry, as for a zone, which has no parent
    // topic.
    const full = { parentTopicId: null, topicType: null, ownerSummaryId: null, ...derived }
    for (const key of ['parentTopicId', 'topicType', 'ownerSummaryId'] as const) {
      if (entry[key] !== full[key]) faults.push(`${id} has the ${key} ${entry[key]}, not ${full[key]}`)
    }
    if (entry.zoneId !== (zoneIds.get(id) ?? null)) faults.push(`${id} has the zone ${entry.zoneId}`)
    // Both sides are sorted because the order of relationship ids doesn't matter here. The stored
    // ids are copied first, as sorting works in place and would alter the repository under test.
    if (`${[...entry.incomingRelationshipIds].sort()}` !== `${(incoming.get(id) ?? []).sort()}`)
      faults.push(`into ${id}`)
    if (`${[...entry.outgoingRelationshipIds].sort()}` !== `${(outgoing.get(id) ?? []).sort()}`)
      faults.push(`out of ${id}`)
  }
  return faults
}

/**
 * Serializing gives a deep snapshot, so a change inside a shared record is noticed even if the
 * object itself stays the same.
 */
const textOf = (repo: Repository) =>
  JSON.stringify([repo.sheets, [...repo.elements.entries()], [...repo.refs.entries()]])

test('random edits keep every list and index in step, and never touch the version they start from', () => {
  // 100 seeds with 40 steps each give 4000 edits. The seed and step in the message are enough to
  // repeat a failing run.
  for (let seed = 0; seed < 100; seed++) {
    const random = seededRandom(seed)
    let count = 0
    // One counter serves all kinds, so an id is not given twice within a run.
    const newId = (kind: string) => `${kind}${count++}`
    let repo = makeDocument(random, newId)
    expect(faultsOf(repo), `seed ${seed}`).toEqual([])
    for (let step = 0; step < 40; step++) {
      const before = textOf(repo)
      const next = editAtRandom(repo, random, newId)
      expect(textOf(repo), `seed ${seed}, step ${step}`).toBe(before)
      expect(faultsOf(next), `seed ${seed}, step ${step}`).toEqual([])
      // Each edit builds on the result of the last, so the document drifts into states that a
      // single edit wouldn't reach.
      repo = next
    }
  }
})
