/*
 * Checks what a clone of selected elements holds and how it behaves once it is added to a
 * document. Most tests share one map, select elements in it by id, and compare the copied topics
 * as a short outline and the ranges of boundaries and summaries as pairs of indexes. Later tests
 * build maps of their own for links, resources, zones and whole sheets. The shared document must
 * never change, since tests that run later rely on it.
 */
import { describe, expect, test } from 'vitest'
import type { TopicPatch } from '../../repository/patches'
import { ExtensionProviders } from '../../vocabulary/extensionIds'
import {
  boundary,
  documentOf,
  parentBoundary,
  relationship,
  selectors,
  sheet,
  sheetOf,
  summary,
  topic,
  zone,
} from '../testDocument.fixture'
import type { ClonedFragment } from './clonedFragment'

/** The copied topics by title, as "a(a1,a2)". */
const outlineOf = (topics: readonly { readonly patch: TopicPatch }[]): string =>
  topics.map(each => outline(each.patch)).join(' ')

/**
 * Children are separated by blanks, as in "a(a1(a11) a2)". An empty list of children looks the
 * same as none.
 */
function outline({ title, children }: TopicPatch): string {
  return children?.length ? `${title}(${children.map(outline).join(' ')})` : `${title}`
}

/**
 * Both ends belong to the range, and they count in the fragment's own topics. Ranges inside a
 * copied topic stay in its patch and don't show here.
 */
const rangesOf = (elements: ClonedFragment['boundaries'] | ClonedFragment['summaries']) =>
  elements.map(({ patch }) => [patch.rangeStart, patch.rangeEnd])

/**
 * The children of the root are a, b, c and d at 0 to 3. So the boundary from 1 to 2 holds b and c,
 * and the summary s from 1 to 3 holds b, c and d. Titles serve as ids too.
 */
const root = topic(
  'root',
  topic('a', topic('a1', topic('a11')), topic('a2')),
  topic('b'),
  topic('c', topic('c1'), topic('c2')).boundaries([boundary('over c1 and c2', 0, 1)]),
  topic('d'),
)
  .boundaries([boundary('over b and c', 1, 2)])
  .summaries([summary(topic('s', topic('s1')), 1, 3)])
  .detachedChildren([topic('floating').boundaries([parentBoundary('around')]), topic('other floating')])
const document = documentOf(
  sheet('sheet', root).relationships([
    relationship('a to b', 'a', 'b'),
    relationship('b to boundary', 'b', 'over b and c'),
  ]),
)
/**
 * Each call makes a new fragment with new ids from the same document.
 */
const clone = (...ids: string[]) => document.queryList(selectors(...ids)).clone()

describe('copied topics', () => {
  // A boundary is copied only with all its topics, while a selected summary shrinks to those that
  // are there: for c, d and s, the range 1 to 3 over b, c and d becomes 0 to 1 over c and d. The
  // boundary over b and c is missing there, as b is.
  test.each([
    { why: 'whole branches', ids: ['c', 'a'], topics: 'a(a1(a11) a2) c(c1 c2)' },
    { why: 'only the selected children of a selected topic', ids: ['a', 'a2'], topics: 'a(a2)' },
    { why: 'a grandchild beside its grandparent', ids: ['a', 'a11'], topics: 'a a11' },
    { why: 'a range whose topics are all selected', ids: ['b', 'c'], topics: 'b c(c1 c2)', boundaries: [[0, 1]] },
    { why: 'no range that is selected in part', ids: ['c', 'd'], topics: 'c(c1 c2) d' },
    // a1 is selected too, but comes inside a: it takes no place in the list.
    {
      why: 'ranges by places in the copied list',
      ids: ['a', 'a1', 'c1', 'c2'],
      topics: 'a(a1(a11)) c1 c2',
      boundaries: [[1, 2]],
    },
    {
      why: 'a selected summary over what is left of it',
      ids: ['c', 'd', 's'],
      topics: 'c(c1 c2) d',
      summaries: [[0, 1]],
    },
    { why: 'a summary topic alone as a topic', ids: ['s'], topics: 's(s1)' },
    {
      why: 'a topic out of a summary without that summary',
      ids: ['b', 'c', 'd', 's1'],
      topics: 'b c(c1 c2) d s1',
      boundaries: [[0, 1]],
    },
    {
      why: 'a summary with what is selected inside it',
      ids: ['b', 'c', 'd', 's', 's1'],
      topics: 'b c(c1 c2) d',
      boundaries: [[0, 1]],
      summaries: [[0, 2]],
    },
    {
      why: 'a boundary around a floating topic, by its place',
      ids: ['a', 'floating'],
      topics: 'a(a1(a11) a2) floating',
      boundaries: [[1, 1]],
    },
    {
      why: 'floating topics beside the selected central one',
      ids: ['root', 'b', 'floating', 'other floating'],
      topics: 'root(b) floating other floating',
      boundaries: [[1, 1]],
    },
    {
      why: 'a selected summary topic beside its parent with a part of what it sums up',
      ids: ['root', 'c', 's'],
      topics: 'root(c(c1 c2)) s(s1)',
    },
  ])('are $why', ({ ids, topics, boundaries = [], summaries = [] }) => {
    const fragment = clone(...ids)
    // The topics follow the order of the map and not of the selection: c and a come out as a, then
    // c.
    expect(outlineOf(fragment.topics)).toBe(topics)
    // A case that names no ranges expects none, because the lists default to empty.
    expect(rangesOf(fragment.boundaries)).toEqual(boundaries)
    expect(rangesOf(fragment.summaries)).toEqual(summaries)
  })

  test('keep the relationships among them, under new ids', () => {
    const fragment = clone('a', 'b', 'c')
    const ends = fragment.relationships.map(({ patch }) => [patch.source?.id, patch.target?.id])
    const newId = (id: string) => fragment.idMap.get(id)
    // The second relationship ends at a boundary. It is kept because b and c are both selected, so
    // that the boundary is copied too.
    expect(ends).toEqual([
      [newId('a'), newId('b')],
      [newId('b'), newId('over b and c')],
    ])
    // With b left out the relationship from a would lose its end, so it isn't copied.
    expect(clone('a').relationships).toEqual([])
    expect(clone('a').topics[0]?.id).not.toBe(clone('a').topics[0]?.id)
  })

  test('can be pasted, and the source stays as it was', () => {
    const before = sheetOf(document).rootTopic
    const fragment = clone('b', 'c', 'd', 's')
    // Changes the copy of b only; the last expectation looks for this extension at the source, the
    // child at index 1.
    fragment.topics[0]?.extensionBy('new', { content: 1 })
    const pasted = before.asMutable().addChildren(fragment).commit()
    expect(pasted.children.map(each => each.title)).toEqual(['a', 'b', 'c', 'd', 'b', 'c', 'd'])
    // The root has four children before the paste, so ranges of the fragment move by four: the
    // boundary from 0 to 1 lands at 4 to 5, and the summary from 0 to 2 at 4 to 6.
    expect(pasted.boundaries.map(each => [each.rangeStart, each.rangeEnd])).toEqual([
      [1, 2],
      [4, 5],
    ])
    expect(pasted.summaries.map(each => [each.topic.title, each.rangeStart, each.rangeEnd])).toEqual([
      ['s', 1, 3],
      ['s', 4, 6],
    ])
    expect(before.children[1]?.extensionProviders).toEqual([])
  })

  test('show the tasks of a summary topic as soon as they are pasted', () => {
    const todo = topic('s').extensionBy(ExtensionProviders.Task, { content: { status: 'todo' } })
    const source = documentOf(sheet('sheet', topic('root', topic('a')).summaries([summary(todo, 0, 0)])))
    const fragment = source.queryList(selectors('a', 's')).clone()
    const pasted = sheetOf(document).rootTopic.asMutable().addChildren(fragment).commit()
    // The target has a summary of its own already, so the pasted one is the last.
    expect(pasted.summaries.at(-1)?.topic.taskPresentation).toBe('todo-checkbox')
  })

  // Here descendants stand beside their parents and not inside them, so the expected outlines have
  // no brackets. A selected summary topic joins the list as a topic, followed by its own child.
  test.each([
    { ids: ['c', 'a'], topics: 'a a1 a11 a2 c c1 c2' },
    { ids: ['root', 'b', 'c', 'd', 's', 'floating'], topics: 'root b c c1 c2 d s s1 floating' },
    { ids: ['root', 'b', 's'], topics: 'root b s s1' },
  ])('of $ids as a flat list leave out what spans them unselected', ({ ids, topics }) => {
    const flat = document
      .queryList(selectors(...ids))
      .asTopics()
      ?.flattenClone()
    // Without a flat clone the outline is empty, which matches none of the cases.
    expect(outlineOf(flat?.topics ?? [])).toBe(topics)
  })
})

test('links, dependencies and resources follow the copies', () => {
  // Only b is copied along with a, so the dependency on b gets the new id and keeps its lag, while
  // the one on c is dropped.
  const task = { content: { progress: 0, dependencies: [{ id: 'b', lag: 1 }, { id: 'c' }] } }
  const a = topic('a')
    .attrs({ href: 'korva:#b', imageSource: 'zuq:resources/x.png' })
    .extensionBy(ExtensionProviders.Task, task)
  const notes = { text: '', html: '<img src="zuq:resources/n.png">' }
  // This link leads to c, which isn't selected, so it must keep the old id.
  const b = topic('b').attrs({ href: 'korva:#c', imageSource: 'zuq:resources/x.png', notes })
  // Of these four only the last is expected among the resources: not a path that climbs out of the
  // folder, the content entry, or a path with a drive letter.
  b.extensionBy('files', {
    content: 1,
    resources: ['zuq:../../secret.png', 'zuq:content.json', 'zuq:C:/x.png', 'zuq:other/y.png'],
  })
  const fragment = documentOf(sheet('sheet', topic('root', a, b, topic('c'))))
    .queryList(selectors('a', 'b'))
    .clone()
  const [newA, newB] = fragment.topics
  expect(newA?.patch.href).toBe(`korva:#${newB?.id}`)
  expect(newB?.patch.href).toBe('korva:#c')
  expect(newA?.patch.extensions?.[ExtensionProviders.Task]?.content).toEqual({
    progress: 0,
    dependencies: [{ id: newB?.id, lag: 1 }],
  })
  // Both topics use x.png, yet it is listed once.
  expect(fragment.resources).toEqual(['resources/x.png', 'resources/n.png', 'other/y.png'])
})

test('zones come with their topics once, and with where these stood', () => {
  const inZone = [topic('x').attrs({ position: { x: 15, y: 30 } }), topic('y').boundaries([parentBoundary('around')])]
  const zones = [zone('zone', 'x', 'y').attrs({ position: { x: 10, y: 10 } })]
  const source = documentOf(sheet('sheet', topic('root').detachedChildren(inZone)).zones(zones))
  // x is selected by itself and also comes with its zone, but must be copied only once.
  const fragment = source.queryList(selectors('zone', 'x')).clone()
  const { topics, boundaries, zones: copies, idMap, zoneRelativePositions } = fragment
  expect(outlineOf(topics)).toBe('x y')
  expect(rangesOf(boundaries)).toEqual([[1, 1]])
  expect(copies[0]?.patch.items).toEqual([{ id: idMap.get('x') }, { id: idMap.get('y') }])
  const zoneId = copies[0]?.id ?? ''
  expect(zoneRelativePositions?.zones.get(zoneId)).toEqual({ x: 10, y: 10 })
  // The offset is the topic's position less that of the zone: 15 - 10 = 5 and 30 - 10 = 20. y has
  // no position and therefore no entry.
  expect([...(zoneRelativePositions?.items ?? [])]).toEqual([[idMap.get('x'), { zoneId, offset: { x: 5, y: 20 } }]])
})

test('a duplicated sheet is whole and keeps its layers in order', () => {
  const floating = [topic('x', topic('x1')).boundaries([parentBoundary('around')]), topic('y')]
  // The layer order names a topic, a zone and the root, so that ids of each kind must be
  // translated.
  const built = sheet('sheet', topic('root', topic('a')).detachedChildren(floating))
    .zones([zone('zone', 'y')])
    .relationships([relationship('r', 'a', 'zone')])
    .attrs({ arrangeableLayerOrder: ['x', 'zone', 'root'] })
    .ensureCustomMarker('group', { id: 'm', name: 'M', resource: 'zuq:resources/m.png' })
    .extensionBy(ExtensionProviders.Watermark, { resources: ['zuq:resources/w.png'] })
  const source = documentOf(built)
  const fragment = sheetOf(source).clone()
  const duplicated = source.asMutable().addSheets(fragment).commit()
  // The copy is looked up by its new id, as the document now holds two sheets.
  const copy = sheetOf(duplicated, fragment.sheets[0]?.id)
  expect(copy.arrangeableLayerOrder).toEqual(['x', 'zone', 'root'].map(id => fragment.idMap.get(id)))
  expect(copy.rootTopic.detachedChildren[0]?.boundaries[0]?.rangeType).toBe('parent')
  // The relationship must end at the copied zone, which in turn must hold the copy of y and not y
  // itself.
  expect(copy.relationships[0]?.target.asZone()?.associatedTopics).toEqual([fragment.idMap.get('y')])
  // Unlike elements, a custom marker keeps its id in the copy.
  expect(copy.customMarkerDescriptionFor('m')?.name).toBe('M')
  expect(fragment.resources).toEqual(['resources/m.png', 'resources/w.png'])
  // The source sheet still has its old root id, so the copy was added beside it and didn't replace
  // it.
  expect(sheetOf(duplicated).rootTopic.id).toBe('root')
})
