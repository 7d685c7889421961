/*
 * Tests the commands through document views: a view yields a mutation, a removal, a move or an
 * arrangement, and running it answers a view of the changed document. Most cases start from one
 * sample document and compare ids, ranges and order afterwards. Several also check that the view
 * they started from still shows the old state, or that a command that isn't possible is answered
 * with null.
 */
import { describe, expect, test } from 'vitest'
import type { Document } from '../views/document'
import { TopicBuilder } from './builders/topicBuilder'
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
} from './testDocument.fixture'

/**
 * Undefined when the id is unknown or doesn't belong to a topic.
 */
const childIdsOf = (document: Document, id: string) =>
  document
    .query({ id })
    ?.asTopic()
    ?.children.map(child => child.id)

/** root: a (a1), b, c with a boundary over a and b and a summary over b and c; x, y, z float, y and z in a zone. */
function sampleDocument(): Document {
  const root = topic('root', topic('a', topic('a1')), topic('b'), topic('c'))
    .boundaries([boundary('boundary', 0, 1)])
    .summaries([summary(topic('s'), 1, 2)])
    .detachedChildren([topic('x'), topic('y'), topic('z')])
  // The second relationship joins a zone and a boundary, so the tests also cover ends that are not
  // topics.
  const first = sheet('sheet', root)
    .relationships([relationship('a to b', 'a', 'b'), relationship('zone to boundary', 'zone', 'boundary')])
    .zones([zone('zone', 'y', 'z')])
  return documentOf(first, sheet('second', topic('second root')))
}

describe('mutations', () => {
  test('null clears an attribute, an absent key leaves it, and the last value wins', () => {
    const { rootTopic } = sheetOf(documentOf(sheet('sheet', topic('root').attrs({ href: 'h', labels: ['l'] }))))
    // Both calls to `attrs` gather in one mutation, and nothing takes effect before `commit`.
    const changed = rootTopic.asMutable().attrs({ title: 'first', href: null }).attrs({ title: 'second' }).commit()
    expect(changed).toMatchObject({ title: 'second', href: null, labels: ['l'] })
    // The view from before the commit must still show the old values, as views of both states can
    // be in use at once.
    expect(rootTopic).toMatchObject({ title: 'root', href: 'h' })
    expect(changed.ownerSheet.revisionId).not.toBe(rootTopic.ownerSheet.revisionId)
  })

  test('a commit that changes nothing keeps the revision of the sheet', () => {
    const { rootTopic } = sheetOf(sampleDocument())
    // The fixture already gives the topic the title root, so this sets a value that is there.
    const same = rootTopic.asMutable().attrs({ title: 'root' }).commit()
    expect(same.ownerSheet.revisionId).toBe(rootTopic.ownerSheet.revisionId)
  })

  test('topics join with what spans them', () => {
    const document = sampleDocument()
    // The range of the new boundary counts within the added topics: 0 to 1 means n1 and n2.
    const added = { topics: [topic('n1'), topic('n2')], boundaries: [boundary('new boundary', 0, 1)] }
    const root = sheetOf(document).rootTopic.asMutable().addChildren(added, { at: 1 }).commit()
    expect(root.children.map(child => child.id)).toEqual(['a', 'n1', 'n2', 'b', 'c'])
    // Inserting two topics at index 1 falls inside the boundary over a and b, which grows from 0
    // to 1 into 0 to 3. The new boundary moves by the insertion index and becomes 1 to 2.
    expect(root.boundaries.map(({ id, rangeStart, rangeEnd }) => [id, rangeStart, rangeEnd])).toEqual([
      ['boundary', 0, 3],
      ['new boundary', 1, 2],
    ])
    // The summary over b and c lies wholly behind the insertion, so 1 to 2 moves by two and
    // becomes 3 to 4.
    expect(root.summaries[0]).toMatchObject({ id: 's', rangeStart: 3, rangeEnd: 4 })
  })

  test('each kind of element changes, alone and together with others of its kind', () => {
    const document = sampleDocument()
    // Each commit starts from the same unchanged document, so none of these sees the changes of
    // another.
    const alone = [
      document.query({ id: 'a to b' })?.asRelationship()?.asMutable().attrs({ lineColor: '#f00' }).commit(),
      document.query({ id: 'boundary' })?.asBoundary()?.asMutable().attrs({ lineColor: '#f00' }).commit(),
      document.query({ id: 's' })?.asSummary()?.asMutable().attrs({ lineColor: '#f00' }).commit(),
    ]
    expect(alone.map(view => [view?.id, view?.lineColor])).toEqual([
      ['a to b', '#f00'],
      ['boundary', '#f00'],
      ['s', '#f00'],
    ])
    // The list mixes kinds and holds an id that doesn't exist; each conversion below has to pick
    // out its own kind.
    const all = document.queryList(selectors('a', 'a to b', 'boundary', 's', 'zone', 'missing'))
    // The topic of the summary counts as a topic too, hence s beside a.
    expect(
      all
        .asTopics()
        ?.asMutable()
        .mapAttrs(id => ({ title: `${id}!` }))
        .commit().ids,
    ).toEqual(['a', 's'])
    const relationships = all.asRelationships()?.asMutable().attrs({ title: 'r' }).commit()
    expect(relationships?.primaryOwnerSheet?.relationships[0]?.title).toBe('r')
    const boundaries = all.asBoundaries()?.asMutable().attrs({ title: 'b' }).commit()
    expect(boundaries?.primaryOwnerSheet?.rootTopic.boundaries[0]?.title).toBe('b')
    const summaries = all
      .asSummaries()
      ?.asMutable()
      .mapAttrs(id => ({ shapeClass: id }))
      .commit()
    // The callback receives the id of the summary element itself, whereas the view above reports
    // the id of its topic, s.
    expect(summaries?.primaryOwnerSheet?.rootTopic.summaries[0]?.shapeClass).toBe('record of s')
    expect(all.asZones()?.asMutable().attrs({ title: 'z' }).commit().primaryOwnerSheet?.zones[0]?.title).toBe('z')
  })

  test('a zone takes in floating topics only, and the last item list counts', () => {
    const document = sampleDocument()
    const mutation = () => document.query({ id: 'zone' })?.asZone()?.asMutable()
    // Of the four ids only x is added: the zone is no topic, a is attached to the root, and y is
    // an item already.
    expect(
      mutation()
        ?.addItems(selectors('zone', 'a', 'y', 'x'))
        .commit().associatedTopics,
    ).toEqual(['y', 'z', 'x'])
    // Both calls work out their list from the committed items y and z. The second one gives z
    // alone and replaces the first, so x is not added.
    const last = mutation()?.addItems(selectors('x')).removeItems(selectors('y')).commit()
    expect(last?.associatedTopics).toEqual(['z'])
    expect(last?.ownerDocument.query({ id: 'y' })?.asTopic()?.parentZone).toBeNull()
  })

  test('sheets and metadata change in the order of the calls', () => {
    const document = sampleDocument()
    // The sheets go from sheet, second to third, sheet, second, then to second, third, sheet.
    // Replacing the content of sheet keeps its place, and removing third leaves second, sheet.
    const changed = document
      .asMutable()
      .metadataFor('__proto__', 'odd name')
      .addSheets([sheet('third', topic('third root'))], { before: { id: 'sheet' } })
      .moveSheet('second', 0)
      .updateSheets([sheet('sheet', topic('new root'))])
      .removeSheets(['third'])
      .commit()
    expect(changed.sheets.map(each => each.id)).toEqual(['second', 'sheet'])
    expect(sheetOf(changed).rootTopic.id).toBe('new root')
    // On an ordinary object this key would reach the prototype instead of storing an entry.
    expect(changed.metadataFor('__proto__')).toBe('odd name')
    expect(document.sheets.map(each => each.id)).toEqual(['sheet', 'second'])
  })

  test('names from files are plain names in markers, legends and styles', () => {
    const marker = { id: 'm', name: 'Marker', resource: 'zuq:resources/m.png' }
    // The names constructor, __proto__ and toString exist on every ordinary object through its
    // prototype. They must be stored and found like other names, and must not appear where nobody
    // set them.
    const changed = sheetOf(sampleDocument())
      .asMutable()
      .ensureCustomMarker('constructor', marker)
      .legendMarkerNameFor('__proto__', 'Legend')
      .styleFor('toString', { lineWidth: '2pt', fillColor: '#fff' })
      .addZones([zone('new zone', 'x')])
      .commit()
    expect(changed.customMarkerDescriptionFor('m')).toEqual(marker)
    expect(changed.legendMarkerNameFor('__proto__')).toBe('Legend')
    // This name was given to a marker above but never to a legend, so an inherited property must
    // not show through.
    expect(changed.legendMarkerNameFor('constructor')).toBeNull()
    // The fill colour was set together with the line width, but the global style is expected
    // without it.
    expect(changed.styleFor('toString')?.asGlobalStyle()).toEqual({ lineWidth: '2pt' })
    expect(changed.styleFor('valueOf')).toBeNull()
    expect(changed.zones.map(each => each.id)).toEqual(['zone', 'new zone'])
  })

  test('a builder of the wrong kind is refused', () => {
    // The wrong builder is a type error, which the directive below confirms, and must also throw
    // at run time for callers that are not type-checked.
    const mutation = sheetOf(sampleDocument()).rootTopic.asMutable()
    // @ts-expect-error a summary builder where a topic builder belongs
    expect(() => mutation.addChildren([mutation.patch, new TopicBuilder().asSummary()])).toThrow(
      'Invalid argument type',
    )
  })
})

describe('removing', () => {
  test('what cannot go is not offered', () => {
    // With a single sheet neither the sheet nor its root topic can go, whether asked for alone or
    // through a list.
    const document = documentOf(sheet('only', topic('root')))
    expect(sheetOf(document, 'only').asRemovable()).toBeNull()
    expect(sheetOf(document, 'only').rootTopic.asRemovable()).toBeNull()
    expect(document.queryList(selectors('root')).asTopics()?.asRemovable()).toBeNull()
  })

  test('a topic goes with its subtree and its relationships, and ranges follow', () => {
    const document = sampleDocument()
    // Since a1 lies below a, it goes with it and its own parent is not reported; the root is the
    // one parent left.
    const parents = document.queryList(selectors('a', 'a1')).asTopics()?.asRemovable()?.remove()
    expect(parents?.ids).toEqual(['root'])
    const root = parents?.primaryOwnerSheet?.rootTopic
    expect(root?.children.map(child => child.id)).toEqual(['b', 'c'])
    // The boundary covered a and b at 0 to 1 and keeps b, now at index 0. The summary over b and c
    // moves from 1 to 2 down to 0 to 1.
    expect(root?.boundaries[0]).toMatchObject({ rangeStart: 0, rangeEnd: 0 })
    expect(root?.summaries[0]).toMatchObject({ rangeStart: 0, rangeEnd: 1 })
    // The relationship from a to b has lost an end and goes as well; the other one touches neither
    // removed topic.
    expect(root?.ownerSheet.relationships.map(each => each.id)).toEqual(['zone to boundary'])
    expect(document.query({ id: 'a1' })).not.toBeNull()
  })

  test('every other kind goes alone', () => {
    const document = sampleDocument()
    expect(document.query({ id: 'a to b' })?.asRelationship()?.remove().relationships).toHaveLength(1)
    expect(document.query({ id: 'boundary' })?.asBoundary()?.remove().boundaries).toEqual([])
    expect(document.query({ id: 's' })?.asSummary()?.remove().summaries).toEqual([])
    // Removing a zone takes the relationship that ends at it, but its items y and z stay as
    // floating topics.
    const withoutZone = document.query({ id: 'zone' })?.asZone()?.remove()
    expect(withoutZone?.zones).toEqual([])
    expect(withoutZone?.relationships.map(each => each.id)).toEqual(['a to b'])
    expect(withoutZone?.rootTopic.detachedChildren.map(each => each.id)).toEqual(['x', 'y', 'z'])
    // Possible here because a second sheet remains.
    const withoutSheet = sheetOf(document).asRemovable()?.remove()
    expect(withoutSheet?.sheets.map(each => each.id)).toEqual(['second'])
    expect(withoutSheet?.query({ id: 'a' })).toBeNull()
  })
})

describe('moving', () => {
  test('sheets move to positions that exist', () => {
    const first = sheetOf(sampleDocument())
    // A negative position is refused, while one past the end, such as 9, means the last place.
    expect(first.asMovable({ at: -1 })).toBeNull()
    expect(
      first
        .asMovable({ at: 9 })
        ?.move()
        .ownerDocument.sheets.map(each => each.id),
    ).toEqual(['second', 'sheet'])
    // Moving a sheet changes the order in the document and not the sheet itself, so its revision
    // stays.
    expect(first.asMovable({ at: 9 })?.move().revisionId).toBe(first.revisionId)
  })

  test('a topic moves among its siblings, or below another one with those selected beside it', () => {
    const document = sampleDocument()
    const c = document.query({ id: 'c' })?.asTopic()
    const reordered = c?.asMovable({ before: { id: 'a' } })?.move()
    expect(reordered?.parentTopic?.children.map(each => each.id)).toEqual(['c', 'a', 'b'])
    const options = { parent: { id: 'a' }, at: 1 }
    // The ids are given as c, y, b but arrive as b, c, y: the order in the document counts, with
    // the floating topic last. They go in at index 1, after a1.
    const moved = document
      .queryList(selectors('c', 'y', 'b'))
      .asTopics()
      ?.asMovable(options)
      ?.move()
    expect(moved && childIdsOf(moved.ownerDocument, 'a')).toEqual(['a1', 'b', 'c', 'y'])
    expect(moved?.ids).toEqual(['b', 'c', 'y'])
    // A topic can't move below its own descendant, as that would cut the branch off from the tree.
    expect(
      document
        .query({ id: 'a' })
        ?.asTopic()
        ?.asMovable({ parent: { id: 'a1' }, at: 0 }),
    ).toBeNull()
  })

  test('relationship ends, boundaries and summaries move to what fits them', () => {
    const document = sampleDocument()
    const line = document.query({ id: 'a to b' })?.asRelationship()
    const moved = line?.asMovable({ target: { id: 'zone' } })?.move()
    expect(moved?.target.asZone()?.id).toBe('zone')
    // The old target must no longer list the relationship, or the two directions would disagree.
    expect(moved?.ownerDocument.query({ id: 'b' })?.asRelationshipEnd()?.incomingRelationships).toEqual([])
    // The other end stays in the first sheet, and a relationship can't reach into another one.
    expect(line?.asMovable({ target: { id: 'second root' } })).toBeNull()
    const around = document.query({ id: 'boundary' })?.asBoundary()
    expect(around?.asMovable({ rangeEnd: 2 })?.move()).toMatchObject({ rangeStart: 0, rangeEnd: 2 })
    const brace = document.query({ id: 's' })?.asSummary()
    expect(brace?.asMovable({ rangeStart: 0 })?.move()).toMatchObject({ rangeStart: 0, rangeEnd: 2 })
    // The root has three children, so 2 is the last valid index.
    expect(brace?.asMovable({ rangeEnd: 3 })).toBeNull()
  })
})

describe('arranging', () => {
  // One document serves every case, which works because arranging answers a new view and leaves
  // this one as it was. The topics inside the zones have no layer of their own in the order below.
  const document = documentOf(
    sheet('sheet', topic('root').detachedChildren(['v', 'w', 'x', 'y', 'in 1', 'in 2'].map(id => topic(id)))).zones([
      zone('zone 1', 'in 1'),
      zone('zone 2', 'in 2'),
    ]),
  )
  // From the back: root, zone 1, zone 2, v, w, x, y

  test.each([
    { ids: ['y'], to: 'front', order: null },
    { ids: ['root'], to: 'front', order: null },
    { ids: ['in 1', 'in 2'], to: 'front', order: null },
    { ids: ['in 1'], to: 'front', order: null },
    { ids: ['v'], to: 'back', order: 'v, root, zone 1, zone 2, w, x, y' },
    { ids: ['v', 'x'], to: 'front', order: 'root, zone 1, zone 2, w, y, x, v' },
    { ids: ['v', 'x'], to: 'backward', order: 'root, zone 1, v, zone 2, x, w, y' },
    { ids: ['v', 'w'], to: 'backward', order: null },
    { ids: ['v', 'w'], to: 'forward', order: 'root, zone 1, zone 2, x, v, w, y' },
  ] as const)('topics $ids go $to: $order', ({ ids, to, order }) => {
    // A null order stands for an arrangement that isn't offered, for instance because y is in
    // front already. Going to the front, v and x end up as x, v; going forward, v and w pass x
    // together and keep their order.
    const arranger = document
      .queryList(selectors(...ids))
      .asTopics()
      ?.asArrangeable({ to })
    expect(arranger?.arrange().primaryOwnerSheet?.arrangeableLayerOrder.join(', ') ?? null).toBe(order)
  })

  test('zones go forward, and topics inside one zone by its items', () => {
    // The first zone changes places with the one in front of it, and the root stays at the back.
    const zones = document.queryList(selectors('zone 1')).asZones()?.asArrangeable({ to: 'forward' })?.arrange()
    expect(zones?.primaryOwnerSheet?.arrangeableLayerOrder.slice(0, 3)).toEqual(['root', 'zone 2', 'zone 1'])
    // For a topic in a zone the item list is the order that changes: y, z becomes z, y.
    const inZone = sampleDocument().queryList(selectors('y')).asTopics()?.asArrangeable({ to: 'front' })?.arrange()
    expect(inZone?.primaryOwnerSheet?.zones[0]?.associatedTopics).toEqual(['z', 'y'])
  })
})

test('a floating topic keeps the boundary around it', () => {
  // The boundary surrounds x itself instead of a range of its children, so removing the only child
  // x1 must leave it in place.
  const floating = topic('x', topic('x1')).boundaries([parentBoundary('around x')])
  const document = documentOf(sheet('sheet', topic('root').detachedChildren([floating])))
  const removed = document.query({ id: 'x1' })?.asTopic()?.asRemovable()?.remove()
  expect(removed?.boundaries.map(each => each.id)).toEqual(['around x'])
})
