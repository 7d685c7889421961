/*
 * Checks what a transaction guarantees beyond the edit itself: when a sheet's revision changes,
 * how refs and relationships are settled at the end, and what survives when a tree is replaced.
 * Each of these tests commits patches to a repository and compares the returned version with the
 * old one, which stays usable because transactions never change it. The last test covers the
 * read-only view on its own, without a repository.
 */
import { expect, test } from 'vitest'
import { topicElementOf } from './access'
import type { Repository, SheetElement } from './elements'
import { incomingRelationshipIdsOf, zoneIdOf } from './indexes'
import { applyTopicMove, planTopicMove } from './moves/topicMove'
import type { TopicPatch } from './patches'
import { commitRelationshipPatch, commitSheetPatch, commitTopicPatch, commitWorkbookPatch } from './patchTransactions'
import { readOnlyView } from './readOnlyView'
import { createRepositoryFromPatch, runDocumentTransaction } from './transaction'

const sheetOf = (repo: Repository, id = 'sheet') => repo.elements.get(id)?.record as SheetElement

function makeRepository(rootTopic: Partial<TopicPatch> = {}): Repository {
  return createRepositoryFromPatch({
    sheets: [
      { id: 'sheet', rootTopic: { id: 'root', children: [{ id: 'a', title: 'A' }, { id: 'b' }], ...rootTopic } },
      { id: 'other', rootTopic: { id: 'otherRoot' } },
    ],
  })
}

test('a sheet gets a new revision only from a transaction that changed something in it', () => {
  const repo = makeRepository()
  const moveInPlace = () => {
    // The topic is at index 0 already, so the move leads back to the same tree.
    const plan = planTopicMove(repo, ['a'], { parent: { id: 'root' }, at: 0 })
    return runDocumentTransaction(repo, (draft, context) => {
      // Applying a plan doesn't receive the context, so the sheet is registered here. Without this
      // no revision would be renewed whatever the move did, and the case would prove nothing.
      context.registerRelatedSheet('sheet')
      if (plan) applyTopicMove(draft, plan)
    })
  }
  // The flag tells whether the revision must differ. The last three cases register the sheet or
  // patch it too, but what they leave stored equals the start.
  const cases: [boolean, Repository][] = [
    [true, commitTopicPatch(repo, { id: 'a', title: 'new' })],
    [true, commitTopicPatch(repo, { id: 'a', additionalChildren: [{ topics: [{ id: 'c' }] }] })],
    [true, commitSheetPatch(repo, { id: 'sheet', extensions: { x: { content: 1, resources: [] } } })],
    [false, commitTopicPatch(repo, { id: 'a', title: 'A', labels: [], extensions: { x: null } })],
    [false, commitSheetPatch(repo, { id: 'sheet', title: null, lineTapered: 'wide' })],
    [false, moveInPlace()],
  ]
  for (const [index, [isChanged, next]] of cases.entries()) {
    expect(sheetOf(next).revisionId !== sheetOf(repo).revisionId, `case ${index}`).toBe(isChanged)
    // Compares by identity: the sheet that wasn't involved must keep the very same record, not an
    // equal copy.
    expect(sheetOf(next, 'other')).toBe(sheetOf(repo, 'other'))
  }
})

test('names that every object knows are names like any other', () => {
  // Parsing makes "__proto__" an ordinary own key, whereas in an object literal it would set the
  // prototype.
  const named = JSON.parse('{"__proto__": {"content": {"__proto__": "x"}, "resources": []}}')
  const repo = commitTopicPatch(makeRepository(), { id: 'a', extensions: named })
  expect(JSON.stringify(topicElementOf(repo, 'a')?.extensions)).toBe(JSON.stringify(named))
  // An ordinary object would answer with the inherited constructor here, so the stored record must
  // not let inherited names show through.
  expect(topicElementOf(repo, 'a')?.extensions?.constructor).toBeUndefined()

  const next = commitWorkbookPatch(repo, { metadata: JSON.parse('{"__proto__": "m", "constructor": "c", "gone": ""}') })
  expect([...next.metadata.entries()]).toEqual([
    ['__proto__', 'm'],
    ['constructor', 'c'],
  ])
  // Would find the content if a copy had written through "__proto__" into the prototype that all
  // plain objects share.
  expect(({} as Record<string, unknown>).content).toBeUndefined()
})

test('relationships find ends that claim their ref later, and go when an end is missing', () => {
  // The zone claims "later" only after the relationship has asked for it, which works because refs
  // are resolved once the whole patch is applied. The other three end up without a target: nobody
  // claims the ref, its owner is on another sheet, or the end is a sheet.
  const repo = createRepositoryFromPatch({
    sheets: [
      {
        id: 'sheet',
        rootTopic: {
          id: 'root',
          childrenAssociations: {
            relationships: [
              { id: 'found', source: { id: 'root' }, target: { ref: 'later' } },
              { id: 'unknown', source: { id: 'root' }, target: { ref: 'nobody' } },
              { id: 'elsewhere', source: { id: 'root' }, target: { ref: 'abroad' } },
              { id: 'atSheet', source: { id: 'root' }, target: { id: 'sheet' } },
            ],
          },
        },
        zones: [{ id: 'zone', ref: 'later' }],
      },
      { id: 'other', rootTopic: { id: 'otherRoot', ref: 'abroad' } },
    ],
  })
  expect(sheetOf(repo).relationships).toEqual(['found'])
  expect(incomingRelationshipIdsOf(repo, 'zone')).toEqual(['found'])

  // A new target has to leave the index of the old one, or the zone would still list a
  // relationship that no longer reaches it.
  const moved = commitRelationshipPatch(repo, { id: 'found', target: { id: 'root' } })
  expect(incomingRelationshipIdsOf(moved, 'zone')).toEqual([])
  expect(incomingRelationshipIdsOf(moved, 'root')).toEqual(['found'])
})

test('a tree that is replaced under its old ids keeps its zones and layers', () => {
  const rootTopic = { id: 'root', detachedChildren: [{ id: 'x' }, { id: 'y' }] }
  const zones = [{ id: 'zone', items: [{ id: 'x' }] }]
  const repo = createRepositoryFromPatch({
    sheets: [{ id: 'sheet', rootTopic, zones, arrangeableLayerOrder: ['y', 'root', 'zone'] }],
  })
  // The patch names neither zones nor layers, so both must be carried over by id.
  const same = commitSheetPatch(repo, { id: 'sheet', rootTopic })
  expect(zoneIdOf(same, 'x')).toBe('zone')
  // The comparison includes the revision, which therefore stays when the new tree equals the old.
  expect(sheetOf(same)).toEqual(sheetOf(repo))

  // Now x and y are really gone, so y leaves the layer order and the zone loses its items but
  // stays.
  const next = commitSheetPatch(repo, { id: 'sheet', rootTopic: { id: 'root' } })
  expect(sheetOf(next).arrangeableLayerOrder).toEqual(['root', 'zone'])
  expect(next.elements.get('zone')?.record).toEqual({ id: 'zone', type: 'zone' })
})

test('a read-only view reads absent fields as null and refuses every write', () => {
  const record: { list: { x: number }[]; absent?: string } = { list: [{ x: 1 }] }
  const view = readOnlyView(record) as typeof record
  expect(view.absent).toBeNull()
  // Even names inherited from Object.prototype read as null, while the array methods used below
  // still work.
  expect((view as unknown as Record<string, unknown>).toString).toBeNull()
  expect(view.list.map(({ x }) => x)).toEqual([1])
  // Nested views must be the same object on every read, or comparisons by identity would see a
  // change each time.
  expect(view.list).toBe(view.list)
  // Wrapped in functions so that each one throws inside its own expectation. They cover adding,
  // pushing, writing to a nested object and deleting.
  const writes = [
    () => Object.assign(view, { absent: 'x' }),
    () => view.list.push({ x: 2 }),
    () => Object.assign(view.list[0] ?? {}, { x: 2 }),
    () => delete view.absent,
  ]
  for (const write of writes) expect(write).toThrow(TypeError)
  // The absent field reads as null but isn't listed as a key, so it stays out of the text.
  expect(JSON.stringify(view)).toBe('{"list":[{"x":1}]}')
})
