/*
 * Builds a random document and applies one random edit at a time to it, for tests that check the
 * repository afterwards. All chance comes from the `random` function passed in, and ids come from
 * `newId`, so the same sequence of draws gives the same document and edits. Some edits go through
 * the patch commits, others run removals and moves directly inside a transaction. Many inputs are
 * deliberately unchecked: ranges may not fit, and elements may be picked twice.
 */
import type { ElementEntry, ElementRecord, Repository } from './elements'
import { applyTopicMove, planTopicMove } from './moves/topicMove'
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

/**
 * Expects `random` to answer values from 0 up to but not including 1. A count of 0 gives 0, which
 * makes `oneOf` answer undefined for an empty list.
 */
const indexBelow = (random: Random, count: number) => Math.floor(random() * count)
const oneOf = <Item>(random: Random, items: readonly Item[]) => items[indexBelow(random, items.length)]

export function makeDocument(random: Random, newId: (kind: string) => string): Repository {
  const makeTopic = (depth: number): TopicPatch => {
    // Depth 0 ends the recursion; above it a topic gets 0 to 3 children.
    const children = Array.from({ length: depth === 0 ? 0 : indexBelow(random, 4) }, () => makeTopic(depth - 1))
    // The start is an existing child and the end is the last one, so the range fits. With 3
    // children and a draw of 0.5, it runs from 1 to 2. This needs at least one child, which
    // `hasRanges` ensures.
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
  // The spread comes first, so this boundary around the topic itself replaces whatever boundaries
  // `makeTopic` drew.
  const detachedChildren = Array.from({ length: 3 }, () => ({
    ...makeTopic(1),
    boundaries: [{ id: newId('boundary'), rangeType: 'parent' as const }],
  }))
  const rootTopic = { ...makeTopic(3), detachedChildren }
  // The sheet starts with each kind of link in use: a zone around two of the three detached
  // topics, and a relationship from each of the three to the root.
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

export function editAtRandom(repo: Repository, random: Random, newId: (kind: string) => string): Repository {
  const entries = Array.from(repo.elements.entries(), ([, entry]) => entry)
  const sheetId = repo.sheets[0] ?? ''
  // Answers undefined when the document has no element of that type, so callers either fall back
  // or return the repository as it is.
  const pick = (type: ElementRecord['type']) =>
    oneOf(
      random,
      entries.filter(({ record }) => record.type === type),
    )
  // The cast holds as long as a topic exists. The root has no parent topic, and the removal of
  // topics below skips it for that reason.
  const topic = pick('topic') as ElementEntry
  const parent = topic.parentTopicId
  const topicId = topic.record.id
  // Every call draws again, so both ends of a relationship may turn out to be the same element. A
  // kind that has no elements falls back to the chosen topic.
  const end = () => ({
    id: (pick(oneOf(random, ['topic', 'boundary', 'zone'] as const) ?? 'topic') ?? topic).record.id,
  })
  const neighbor = { id: (pick('topic') as ElementEntry).record.id }
  // The neighbor need not be a child of the chosen topic, and may even be that topic.
  const position = oneOf(random, [{ at: indexBelow(random, 4) }, { before: neighbor }, { after: neighbor }])
  // Removals and moves work on a draft, so they need a transaction around them; the commit
  // functions are called on the repository directly.
  const edit = (run: Parameters<typeof runDocumentTransaction>[1]) =>
    runDocumentTransaction(repo, (draft, context) => {
      context.registerRelatedSheet(sheetId)
      run(draft, context)
    })

  // The edits are closures and just one of them runs, so draws and new ids inside the others are
  // not used up.
  const edits: (() => Repository)[] = [
    () => {
      const topics = [{ id: newId('topic') }, { id: newId('topic'), numberingPattern: 'numeral-arabic' }]
      const boundaries = [{ id: newId('boundary'), rangeStart: 0, rangeEnd: indexBelow(random, 3) }]
      return commitTopicPatch(repo, { id: topicId, additionalChildren: [{ topics, boundaries, options: position }] })
    },
    () => {
      // The range can reach from 2 to 3 whatever the number of children, so summaries that don't
      // fit are tried too.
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
      // Start and end are drawn independently, so a reversed range such as 3 to 1 can occur.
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
        // When the drawn kind has no elements, the chosen topic stands in. `removeSummary` then
        // does something only if that is a summary topic.
        const element = (pick(oneOf(random, ['boundary', 'relationship', 'zone'] as const) ?? 'zone') ?? topic).record
        if (element.type === 'boundary') removeBoundary(draft, element.id)
        if (element.type === 'relationship') removeRelationships(draft, [element.id])
        if (element.type === 'zone') removeZone(draft, element.id)
        if (element.type === 'topic') removeSummary(draft, element.id)
      }),
    ...Array.from({ length: 6 }, () => () => {
      // The four picks may repeat a topic or include both a topic and its ancestor, which the
      // planning has to cope with.
      const moving = [topicId, ...Array.from({ length: 3 }, () => (pick('topic') as ElementEntry).record.id)]
      const as = random() < 0.6 ? ('attached' as const) : ('detached' as const)
      const newParent = as === 'attached' ? neighbor : { id: rootTopicIdOf(repo) }
      const plan = planTopicMove(repo, moving, { parent: newParent, as, at: indexBelow(random, 3) })
      // Without a plan there is nothing to apply, and the repository comes back unchanged.
      return plan ? edit(draft => applyTopicMove(draft, plan)) : repo
    }),
  ]
  return (oneOf(random, edits) as () => Repository)()
}

function rootTopicIdOf(repo: Repository): string {
  const sheet = repo.elements.get(repo.sheets[0] ?? '')?.record
  return sheet?.type === 'sheet' ? (sheet.rootTopicId ?? '') : ''
}
