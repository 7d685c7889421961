import { expect, test } from 'vitest'
import type { ElementEntry, ElementRecord, Repository } from './elements'
import { applyTopicMove, planTopicMove } from './moves/topicMove'
import { arrangeableLayerOrderOf } from './order/layerOrder'
import { ancestorChainOf } from './order/topicOrder'
import type { SheetPatch, TopicPatch } from './patches'
import {
  commitBoundaryPatch,
  commitRelationshipPatch,
  commitSheetPatch,
  commitSummaryPatch,
  commitTopicPatch,
  commitZonePatch,
} from './patchTransactions'
import { removeBoundary, removeRelationships, removeSummary, removeTopicFromParent, removeZone } from './removal'
import { createRepositoryFromPatch, runDocumentTransaction } from './transaction'

type Random = () => number

function randomFrom(seed: number): Random {
  let state = seed * 7919 + 1
  return () => {
    state = (Math.imul(state, 1103515245) + 12345) & 0x7fffffff
    return state / 0x80000000
  }
}

const indexBelow = (random: Random, count: number) => Math.floor(random() * count)
const oneOf = <Item>(random: Random, items: readonly Item[]) => items[indexBelow(random, items.length)]

function makeDocument(random: Random, newId: (kind: string) => string): Repository {
  const makeTopic = (depth: number): TopicPatch => {
    const children = Array.from({ length: depth === 0 ? 0 : indexBelow(random, 4) }, () => makeTopic(depth - 1))
    const range = () => ({ rangeStart: indexBelow(random, children.length), rangeEnd: children.length - 1 })
    const hasRanges = children.length > 0 && random() < 0.5
    return {
      id: newId('topic'),
      title: 'a topic',
      children,
      numberingPattern: random() < 0.3 ? 'numeral-arabic' : undefined,
      boundaries: hasRanges ? [{ id: newId('boundary'), ...range() }] : [],
      summaries: hasRanges ? [{ id: newId('summary'), ...range(), topic: { id: newId('topic') } }] : [],
      callout: random() < 0.1 ? { id: newId('topic') } : undefined,
    }
  }
  const detachedChildren = Array.from({ length: 3 }, () => ({
    ...makeTopic(1),
    boundaries: [{ id: newId('boundary'), rangeType: 'parent' as const }],
  }))
  const rootTopic = { ...makeTopic(3), detachedChildren }
  const sheet: SheetPatch = {
    id: newId('sheet'),
    rootTopic,
    zones: [{ id: newId('zone'), folded: true, items: detachedChildren.slice(0, 2).map(({ id }) => ({ id })) }],
    relationships: detachedChildren.map(({ id }) => ({
      id: newId('relationship'),
      source: { id },
      target: { id: rootTopic.id },
    })),
    arrangeableLayerOrder: [rootTopic.id, ...detachedChildren.map(({ id }) => id)],
  }
  return createRepositoryFromPatch({ sheets: [sheet] })
}

function editAtRandom(repo: Repository, random: Random, newId: (kind: string) => string): Repository {
  const entries = Array.from(repo.elements.entries(), ([, entry]) => entry)
  const sheetId = repo.sheets[0] ?? ''
  const pick = (type: ElementRecord['type']) =>
    oneOf(
      random,
      entries.filter(({ record }) => record.type === type),
    )
  const topic = pick('topic') as ElementEntry
  const parent = topic.parentTopicId
  const topicId = topic.record.id
  const end = () => ({
    id: (pick(oneOf(random, ['topic', 'boundary', 'zone'] as const) ?? 'topic') ?? topic).record.id,
  })
  const neighbor = { id: (pick('topic') as ElementEntry).record.id }
  const position = oneOf(random, [{ at: indexBelow(random, 4) }, { before: neighbor }, { after: neighbor }])
  const edit = (run: Parameters<typeof runDocumentTransaction>[1]) =>
    runDocumentTransaction(repo, (draft, context) => {
      context.registerRelatedSheet(sheetId)
      run(draft, context)
    })

  const edits: (() => Repository)[] = [
    () => {
      const topics = [{ id: newId('topic') }, { id: newId('topic'), numberingPattern: 'numeral-arabic' }]
      const boundaries = [{ id: newId('boundary'), rangeStart: 0, rangeEnd: indexBelow(random, 3) }]
      return commitTopicPatch(repo, { id: topicId, additionalChildren: [{ topics, boundaries, options: position }] })
    },
    () => {
      const rangeStart = indexBelow(random, 3)
      const topic = { id: newId('topic'), children: [{ id: newId('topic') }] }
      const summary = { id: newId('summary'), topic, rangeStart, rangeEnd: rangeStart + 1 }
      return commitTopicPatch(repo, { id: topicId, additionalSummaries: [summary] })
    },
    () => commitTopicPatch(repo, { id: topicId, children: [{ id: newId('topic') }, { id: newId('topic') }] }),
    () => {
      // An existing topic turns up below a new one.
      if (ancestorChainOf(repo, topicId).includes(neighbor.id)) return repo
      const topics = [{ id: newId('topic'), children: [neighbor] }]
      return commitTopicPatch(repo, { id: topicId, additionalChildren: [{ topics, options: position }] })
    },
    () => commitTopicPatch(repo, { id: topicId, callout: { id: newId('topic') } }),
    () => {
      const relationship = { id: newId('relationship'), source: end(), target: end() }
      return commitSheetPatch(repo, { id: sheetId, additionalRelationships: [{ relationships: [relationship] }] })
    },
    () => {
      const relationship = pick('relationship')
      return relationship ? commitRelationshipPatch(repo, { id: relationship.record.id, target: end() }) : repo
    },
    () => {
      const zone = { id: newId('zone'), items: [end(), end()] }
      return commitSheetPatch(repo, { id: sheetId, additionalZones: [{ zones: [zone] }] })
    },
    () => {
      const zone = pick('zone')
      return zone ? commitZonePatch(repo, { id: zone.record.id, items: [end(), end(), end()] }) : repo
    },
    () => {
      const boundary = pick('boundary')
      const range = { rangeStart: indexBelow(random, 4), rangeEnd: indexBelow(random, 4) }
      return boundary ? commitBoundaryPatch(repo, { id: boundary.record.id, ...range }) : repo
    },
    () => {
      const summary = pick('summary')
      return summary ? commitSummaryPatch(repo, { id: summary.record.id, topic: { id: newId('topic') } }) : repo
    },
    () => (parent ? edit(draft => removeTopicFromParent(draft, topicId, parent)) : repo),
    () =>
      edit(draft => {
        const element = (pick(oneOf(random, ['boundary', 'relationship', 'zone'] as const) ?? 'zone') ?? topic).record
        if (element.type === 'boundary') removeBoundary(draft, element.id)
        if (element.type === 'relationship') removeRelationships(draft, [element.id])
        if (element.type === 'zone') removeZone(draft, element.id)
        if (element.type === 'topic') removeSummary(draft, element.id)
      }),
    ...Array.from({ length: 6 }, () => () => {
      const moving = [topicId, ...Array.from({ length: 3 }, () => (pick('topic') as ElementEntry).record.id)]
      const as = random() < 0.6 ? ('attached' as const) : ('detached' as const)
      const newParent = as === 'attached' ? neighbor : { id: rootTopicIdOf(repo) }
      const plan = planTopicMove(repo, moving, { parent: newParent, as, at: indexBelow(random, 3) })
      return plan ? edit(draft => applyTopicMove(draft, plan)) : repo
    }),
  ]
  return (oneOf(random, edits) as () => Repository)()
}

function rootTopicIdOf(repo: Repository): string {
  const sheet = repo.elements.get(repo.sheets[0] ?? '')?.record
  return sheet?.type === 'sheet' ? (sheet.rootTopicId ?? '') : ''
}

/** Derives everything anew from the lists in the records, and names whatever the repository holds differently. */
function faultsOf(repo: Repository): string[] {
  const faults: string[] = []
  const expected = new Map<string, Partial<ElementEntry>>()
  const recordOf = (id: string) => repo.elements.get(id)?.record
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
      const { rangeStart = -1, rangeEnd = -1 } = element
      const isAround = element.type === 'boundary' && element.rangeType === 'parent'
      const isSound = isAround ? rangeStart === 0 && rangeEnd === 0 : 0 <= rangeStart && rangeStart <= rangeEnd
      if (!isSound || (!isAround && rangeEnd >= count)) faults.push(`${element.id} has a range outside ${id}`)
    }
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
    visitTopic(sheet.rootTopicId ?? 'no root', { parentTopicId: null, topicType: 'root' })
    for (const id of sheet.zones ?? []) {
      expectEntry(id, {})
      const zone = recordOf(id)
      for (const item of (zone?.type === 'zone' && zone.items) || []) {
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
    if (new Set(layers).size < layers.length) faults.push('a layer lies in two places')
  }
  for (const [id, entry] of repo.elements.entries()) {
    const derived = expected.get(id)
    if (derived === undefined) faults.push(`${id} hangs nowhere`)
    const full = { parentTopicId: null, topicType: null, ownerSummaryId: null, ...derived }
    for (const key of ['parentTopicId', 'topicType', 'ownerSummaryId'] as const) {
      if (entry[key] !== full[key]) faults.push(`${id} has the ${key} ${entry[key]}, not ${full[key]}`)
    }
    if (entry.zoneId !== (zoneIds.get(id) ?? null)) faults.push(`${id} has the zone ${entry.zoneId}`)
    if (`${[...entry.incomingRelationshipIds].sort()}` !== `${(incoming.get(id) ?? []).sort()}`)
      faults.push(`into ${id}`)
    if (`${[...entry.outgoingRelationshipIds].sort()}` !== `${(outgoing.get(id) ?? []).sort()}`)
      faults.push(`out of ${id}`)
  }
  return faults
}

const textOf = (repo: Repository) =>
  JSON.stringify([repo.sheets, [...repo.elements.entries()], [...repo.refs.entries()]])

test('random edits keep every list and index in step, and never touch the version they start from', () => {
  for (let seed = 0; seed < 100; seed++) {
    const random = randomFrom(seed)
    let count = 0
    const newId = (kind: string) => `${kind}${count++}`
    let repo = makeDocument(random, newId)
    expect(faultsOf(repo), `seed ${seed}`).toEqual([])
    for (let step = 0; step < 40; step++) {
      const before = textOf(repo)
      const next = editAtRandom(repo, random, newId)
      expect(textOf(repo), `seed ${seed}, step ${step}`).toBe(before)
      expect(faultsOf(next), `seed ${seed}, step ${step}`).toEqual([])
      repo = next
    }
  }
}, 30_000)
