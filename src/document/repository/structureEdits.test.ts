/*
 * Checks how edits to a topic tree carry along what is tied to it: the ranges of boundaries and
 * summaries, zone membership, numbering and the order of layers. The range tests start from the
 * same workbook, built afresh each time, run an insertion, removal or move as a transaction and
 * read the ranges back from the repository that it returns. Moves take two steps, a plan made on
 * the repository and its application to a draft of that repository. The last tests build small
 * workbooks of their own or work on a plain list.
 */
import { expect, test } from 'vitest'
import { lookupElement, topicElementOf } from './access'
import type { BoundaryElement, InsertPosition, Repository } from './elements'
import { numberingIndexOf, parentTopicIdOf, zoneIdOf } from './indexes'
import { applyTopicMove, planTopicMove, type TopicMoveOptions } from './moves/topicMove'
import { arrangeableLayerOrderOf, arrangeList } from './order/layerOrder'
import type { TopicPatch } from './patches'
import { commitTopicPatch } from './patchTransactions'
import { removeTopicFromParent } from './removal'
import { createRepositoryFromPatch, runDocumentTransaction } from './transaction'
import { isTopicFoldedInZone } from './zoneLookup'

const topics = (...ids: string[]): TopicPatch[] => ids.map(id => ({ id }))

/** A root with the children 0 to 4, a boundary over 1..2 and a summary over 3, and two floating topics. */
function makeRepository(): Repository {
  // The two ranges touch, so index 3 is both the first place behind the boundary and the start of
  // the summary.
  const rootTopic: TopicPatch = {
    id: 'root',
    children: topics('0', '1', '2', '3', '4'),
    boundaries: [{ id: 'boundary', rangeStart: 1, rangeEnd: 2 }],
    summaries: [{ id: 'summary', rangeStart: 3, rangeEnd: 3, topic: { id: 'summaryTopic' } }],
    detachedChildren: [
      { id: 'floating', children: topics('below'), boundaries: [{ id: 'around', rangeType: 'parent' }] },
      { id: 'target', children: topics('t0', 't1') },
    ],
  }
  const zones = [{ id: 'zone', folded: true, items: [{ id: 'floating' }] }]
  return createRepositoryFromPatch({ sheets: [{ id: 'sheet', rootTopic, zones }] })
}

/**
 * Puts owner and range into one string such as "root 1..2", so one comparison catches a wrong
 * parent as well as wrong bounds. Null means that the element is gone. Summaries pass through the
 * same cast, as only the two range fields are read.
 */
function rangeIn(repo: Repository, id: string): string | null {
  const element = lookupElement(repo, id) as BoundaryElement | null
  return element && `${parentTopicIdOf(repo, id)} ${element.rangeStart}..${element.rangeEnd}`
}

/**
 * Answers null without starting a transaction when no plan can be made, so the casts to Repository
 * below hold only for moves that are allowed.
 */
const move = (repo: Repository, ids: string[], options: TopicMoveOptions) => {
  const plan = planTopicMove(repo, ids, options)
  return plan && runDocumentTransaction(repo, draft => applyTopicMove(draft, plan))
}

// A neighbour inside the range draws the new topic in, a bare index at the range's edge doesn't.
// Before topic 1 and at 1 both mean index 1, yet the first widens the boundary to 1..3 and the
// second shifts it to 2..3. An index past the end appends, as does leaving the position out.
test.each<[InsertPosition | undefined, string, string]>([
  [{ before: { id: '1' } }, 'root 1..3', 'root 4..4'],
  [{ at: 1 }, 'root 2..3', 'root 4..4'],
  [{ after: { id: '2' } }, 'root 1..3', 'root 4..4'],
  [{ at: 3 }, 'root 1..2', 'root 4..4'],
  [{ at: 99 }, 'root 1..2', 'root 3..3'],
  [undefined, 'root 1..2', 'root 3..3'],
])('a child inserted at %j makes the ranges follow', (options, boundary, summary) => {
  const repo = commitTopicPatch(makeRepository(), {
    id: 'root',
    additionalChildren: [{ topics: topics('new'), options }],
  })
  expect([rangeIn(repo, 'boundary'), rangeIn(repo, 'summary')]).toEqual([boundary, summary])
})

// A boundary of range type "parent" surrounds the floating topic itself, so it reads 0..0 whatever
// happens to the children, even when the last one goes.
test('insertions and removals below a floating topic leave the boundary around it alone', () => {
  const inserted = commitTopicPatch(makeRepository(), {
    id: 'floating',
    additionalChildren: [{ topics: topics('new'), options: { at: 0 } }],
  })
  expect(rangeIn(inserted, 'around')).toBe('floating 0..0')
  const removed = runDocumentTransaction(makeRepository(), draft => removeTopicFromParent(draft, 'below', 'floating'))
  expect(rangeIn(removed, 'around')).toBe('floating 0..0')
})

// Removing child 0 shifts both ranges down by one, and removing child 1 also shrinks the boundary
// to a single topic. Child 3 is all that the summary covers, so the summary goes with it.
test.each([
  ['0', 'root 0..1', 'root 2..2'],
  ['1', 'root 1..1', 'root 2..2'],
  ['3', 'root 1..2', null],
  ['4', 'root 1..2', 'root 3..3'],
])('removing child %s makes the ranges follow', (id, boundary, summary) => {
  const repo = runDocumentTransaction(makeRepository(), draft => removeTopicFromParent(draft, id, 'root'))
  expect([rangeIn(repo, 'boundary'), rangeIn(repo, 'summary')]).toEqual([boundary, summary])
  // The summary's own topic must exist exactly as long as the summary does.
  expect(lookupElement(repo, 'summaryTopic') === null).toBe(summary === null)
})

test('boundaries and summaries go along with the topics that they hold', () => {
  // The ids are given backwards on purpose: the topics still arrive in their order within the
  // tree. Inserted at 1, they take indexes 1 to 3, which happen to be their old ones, so the
  // parent in the string is what proves the move.
  const attached = move(makeRepository(), ['3', '2', '1'], { parent: { id: 'target' }, at: 1 }) as Repository
  expect(topicElementOf(attached, 'target')?.children).toEqual(['t0', '1', '2', '3', 't1'])
  expect([rangeIn(attached, 'boundary'), rangeIn(attached, 'summary')]).toEqual(['target 1..2', 'target 3..3'])
  expect(parentTopicIdOf(attached, 'summaryTopic')).toBe('target')

  // Floating topics have no shared list of siblings for a range to span, so the boundary over two
  // topics and the summary don't survive.
  const floating = move(makeRepository(), ['1', '2', '3'], { parent: { id: 'root' }, as: 'detached' }) as Repository
  expect([rangeIn(floating, 'boundary'), rangeIn(floating, 'summary')]).toEqual([null, null])

  const single = commitTopicPatch(makeRepository(), {
    id: 'root',
    additionalBoundaries: [{ id: 'single', rangeStart: 0, rangeEnd: 0 }],
  })
  // A boundary over just the one topic does survive, turning into one of type "parent" that
  // belongs to the topic itself.
  const alone = move(single, ['0'], { parent: { id: 'root' }, as: 'detached' }) as Repository
  expect(lookupElement(alone, 'single')).toMatchObject({ rangeType: 'parent', rangeStart: 0, rangeEnd: 0 })
  expect(parentTopicIdOf(alone, 'single')).toBe('0')
})

test('a topic that is dragged out of a folded zone into a branch shows again', () => {
  const repo = makeRepository()
  // The zone lists only the parent, so the fold is found by walking up from the child. Each call
  // gets a new cache because cached answers hold for one version of the workbook only.
  expect(isTopicFoldedInZone(repo, 'below', new Map())).toBe(true)
  const moved = move(repo, ['floating'], { parent: { id: '0' } }) as Repository
  expect(isTopicFoldedInZone(moved, 'below', new Map())).toBe(false)
  expect(zoneIdOf(moved, 'floating')).toBeNull()
  // The field has to disappear with its last item, not stay behind as an empty list.
  expect(lookupElement(moved, 'zone')).not.toHaveProperty('items')
  // Once its topic is attached, the boundary belongs to the new parent and covers the topic's
  // index there, 0 as the only child.
  expect(rangeIn(moved, 'around')).toBe('0 0..0')
})

// In order: into its own descendant, into the topic of the summary that covers it, the root
// itself, a parent that doesn't exist, a neighbour that is no child of the target, and a negative
// index.
test.each<[string[], TopicMoveOptions]>([
  [['floating'], { parent: { id: 'below' } }],
  [['3'], { parent: { id: 'summaryTopic' } }],
  [['root'], { parent: { id: '0' } }],
  [['0'], { parent: { id: 'nowhere' } }],
  [['0'], { parent: { id: 'target' }, after: { id: '4' } }],
  [['0'], { parent: { id: 'target' }, at: -1 }],
])('%j cannot move to %j', (ids, options) => {
  expect(planTopicMove(makeRepository(), ids, options)).toBeNull()
})

test('each numbering pattern counts by itself, from a fixed number on', () => {
  const patterns: [string?, number?][] = [
    ['numeral-arabic'],
    ['numeral-roman'],
    ['numeral-arabic', 5],
    [],
    ['unknown'],
    ['numeral-arabic'],
  ]
  const children = patterns.map(([numberingPattern, numberingFixedIndex], index) => ({
    id: `n${index}`,
    numberingPattern,
    numberingFixedIndex,
  }))
  const repo = createRepositoryFromPatch({ sheets: [{ id: 'sheet', rootTopic: { id: 'root', children } }] })
  // Counting starts at 0. The fixed 5 restarts the arabic count, and the last topic gets 6 because
  // the topics between, without a known pattern, get null and don't break the run.
  expect(children.map(({ id }) => numberingIndexOf(repo, id))).toEqual([0, 0, 5, null, null, 6])
})

// The root's z-index is its place among the other layers, cut off at the end of the list. A stored
// order wins over it: ids that no longer exist drop out, and layers that it doesn't name follow in
// their usual order.
test.each([
  [undefined, undefined, ['root', 'zone', 'floating', 'target']],
  [1, undefined, ['zone', 'root', 'floating', 'target']],
  [99, undefined, ['zone', 'floating', 'target', 'root']],
  [1, ['target', 'gone', 'root'], ['target', 'root', 'zone', 'floating']],
])('with z-index %s and the order %j the layers are %j', (rootTopicZIndex, arrangeableLayerOrder, expected) => {
  const rootTopic = { id: 'root', detachedChildren: topics('floating', 'target') }
  const sheet = { id: 'sheet', rootTopic, zones: [{ id: 'zone' }], rootTopicZIndex, arrangeableLayerOrder }
  expect(arrangeableLayerOrderOf(createRepositoryFromPatch({ sheets: [sheet] }), 'sheet')).toEqual(expected)
})

test('arranging steps through the list from the highest entry down', () => {
  const list = ['a', 'b', 'c', 'd', 'e']
  expect(arrangeList(list, ['d', 'b'], { to: 'front' })).toEqual(['a', 'c', 'e', 'd', 'b'])
  // First d steps below c, then b below a.
  expect(arrangeList(list, ['d', 'b'], { to: 'backward' })).toEqual(['b', 'a', 'd', 'c', 'e'])
  // Neighbours cancel out: c steps below b, then b steps back below c.
  expect(arrangeList(list, ['c', 'b'], { to: 'backward' })).toEqual(list)
})
