/*
 * Checks how parsed JSON becomes a document: which values are dropped and with which warnings,
 * which ids make the reading fail, and what happens to names that also exist on JavaScript's own
 * objects. Two tables of cases cover the warnings and the repeated ids, both through one helper
 * that gathers the warnings of a single reading. The tests after them look at the resulting
 * document, at a sheet read alone, and at the cache.
 */
import { expect, test } from 'vitest'
import { deserializeDocumentContent, deserializeSheetContent } from './contentReader'
import type { DeserializationWarning } from './warnings'

type Warnings = readonly DeserializationWarning[]

/**
 * The arguments are unknown on purpose, so that cases can pass content of any shape. Warnings are
 * gathered in the order in which the reader raises them.
 */
function read(sheets: unknown, metadata: unknown = {}, cache?: unknown) {
  const warnings: DeserializationWarning[] = []
  const document = deserializeDocumentContent(sheets, metadata, cache, { onWarning: each => warnings.push(each) })
  return { document, warnings }
}

/**
 * The given fields are spread last, so a case can replace the ids 'r' and 's', and a rootTopic
 * among the sheet's fields would replace the whole topic.
 */
const sheetWith = (topic: object, sheet: object = {}) => [{ id: 's', rootTopic: { id: 'r', ...topic }, ...sheet }]

/**
 * Gives relationships and zones topics whose ids they can name.
 */
const children = [{ id: 'a' }, { id: 'b' }]

// Each row has a name, the content and the full list of warnings. Their order is that of the
// reader's field tables, not of the JSON: position stands first in its case but is reported after
// title, notes and labels. A null field is passed over silently, while a null inside a list is
// reported with its original index, as labels[3] shows. The number 1e9 is finite and is still
// refused, because lengths end at 1,000,000.
test.each<[string, unknown, Warnings]>([
  ['content that is no list', { id: 's' }, [{ code: 'INVALID_FIELD', field: 'content', droppedValue: { id: 's' } }]],
  ['sheets without an id', [7, { id: 3 }], [7, { id: 3 }].map(droppedValue => ({ code: 'MISSING_ID', droppedValue }))],
  ['keys that nobody knows and null', sheetWith({ title: null, constructor: 1, toString: 'x', '': {} }), []],
  [
    'an unusable root topic',
    [{ id: 's', rootTopic: [] }],
    [{ code: 'SYNTHESIZED_ROOT', ownerId: 's', field: 'rootTopic', droppedValue: [] }],
  ],
  ['no root topic at all', [{ id: 's' }, { id: 't', rootTopic: null }], []],
  [
    'fields of the wrong kind, in reading order',
    sheetWith({ position: { x: '1', y: 2 }, title: 5, labels: ['a', 1, 'b', null], customWidth: '9', notes: 'n' }),
    [
      { code: 'INVALID_FIELD', ownerId: 'r', field: 'title', droppedValue: 5 },
      { code: 'INVALID_FIELD', ownerId: 'r', field: 'notes', droppedValue: 'n' },
      { code: 'INVALID_FIELD', ownerId: 'r', field: 'labels[1]', droppedValue: 1 },
      { code: 'INVALID_FIELD', ownerId: 'r', field: 'labels[3]', droppedValue: null },
      { code: 'INVALID_COMPOSITE', ownerId: 'r', field: 'position', droppedValue: { x: '1', y: 2 } },
      { code: 'INVALID_FIELD', ownerId: 'r', field: 'customWidth', droppedValue: '9' },
    ],
  ],
  [
    'image and style properties, named by their own keys',
    sheetWith({ image: { width: 'wide' }, style: { properties: { 'svg:opacity': 0.5, 'line-width': 2 } } }),
    [
      { code: 'INVALID_FIELD', ownerId: 'r', field: 'width', droppedValue: 'wide' },
      { code: 'INVALID_FIELD', ownerId: 'r', field: 'svg:opacity', droppedValue: 0.5 },
    ],
  ],
  [
    'numbers that are too large to be numbers',
    sheetWith({ customWidth: JSON.parse('1e999'), position: { x: JSON.parse('-1e999'), y: 0 } }),
    [
      { code: 'INVALID_COMPOSITE', ownerId: 'r', field: 'position', droppedValue: { x: -Infinity, y: 0 } },
      { code: 'INVALID_FIELD', ownerId: 'r', field: 'customWidth', droppedValue: Infinity },
    ],
  ],
  [
    'numbers that are far beyond every map',
    sheetWith({ customWidth: 1e9, position: { x: 0, y: -1e9 } }),
    [
      { code: 'INVALID_COMPOSITE', ownerId: 'r', field: 'position', droppedValue: { x: 0, y: -1e9 } },
      { code: 'INVALID_FIELD', ownerId: 'r', field: 'customWidth', droppedValue: 1e9 },
    ],
  ],
  [
    'titles in pieces',
    sheetWith({
      attributedTitle: [{ text: 'a' }, 'b', { text: 1 }],
      children: { attached: [{ id: 'a', attributedTitle: {} }] },
    }),
    [
      { code: 'INVALID_TEXT', ownerId: 'r', field: 'attributedTitle[1]', droppedValue: 'b' },
      { code: 'INVALID_TEXT', ownerId: 'r', field: 'attributedTitle[2].text', droppedValue: 1 },
      { code: 'INVALID_ATTRIBUTED_TITLE', ownerId: 'a', field: 'attributedTitle', droppedValue: {} },
    ],
  ],
  [
    'lists of children',
    sheetWith({ children: { attached: {}, detached: [null], callout: [] } }),
    [
      { code: 'INVALID_FIELD', ownerId: 'r', field: 'children.attached', droppedValue: {} },
      { code: 'MISSING_ID', droppedValue: null },
      { code: 'DROPPED_ELEMENT', ownerId: 'r', field: 'children.callout' },
    ],
  ],
  [
    'ranges and summaries without a topic',
    sheetWith({
      children: { attached: children, summary: [{ id: 't' }] },
      boundaries: [{ id: 'b1', range: '(1)' }],
      summaries: [
        { id: 's1', topicId: 5 },
        { id: 's2', topicId: 'x' },
        { id: 's3', topicId: 't', range: 'master' },
      ],
    }),
    [
      { code: 'INVALID_FIELD', ownerId: 'b1', field: 'range', droppedValue: '(1)' },
      { code: 'DROPPED_ELEMENT', ownerId: 's1', field: 'topicId', droppedValue: 5 },
      { code: 'DROPPED_ELEMENT', ownerId: 's2', field: 'topic', droppedValue: 'x' },
      { code: 'INVALID_FIELD', ownerId: 's3', field: 'range', droppedValue: 'master' },
    ],
  ],
  [
    'relationships and zones',
    sheetWith(
      { children: { attached: children } },
      {
        relationships: [
          { id: 'r1', end1Id: 'a', end2Id: 7 },
          { id: 'r2', end1Id: 'a', end2Id: 'b', controlPoints: { 0: { angle: 1 } }, flexibleControlPoints: [{}] },
        ],
        zones: [{ id: 'z', size: { width: 1 }, items: ['a', {}] }],
      },
    ),
    [
      { code: 'DROPPED_ELEMENT', ownerId: 'r1', field: 'end2Id', droppedValue: 7 },
      { code: 'INVALID_COMPOSITE', ownerId: 'r2', field: 'controlPoints.0', droppedValue: { angle: 1 } },
      { code: 'INVALID_COMPOSITE', ownerId: 'r2', field: 'flexibleControlPoints[0]', droppedValue: {} },
      { code: 'INVALID_COMPOSITE', ownerId: 'z', field: 'size', droppedValue: { width: 1 } },
      { code: 'INVALID_FIELD', ownerId: 'z', field: 'items[1]', droppedValue: {} },
    ],
  ],
])('warns of exactly what it drops: %s', (_, content, expected) => {
  const { document, warnings } = read(content)
  // The whole list is compared, so a surplus warning or a changed order fails just like a missing
  // one.
  expect(warnings).toEqual(expected)
  // A sheet whose root topic is missing or unusable is given one with a new id. Rows that yield no
  // sheet at all have nothing to check here.
  for (const sheet of document.sheets) expect(sheet.rootTopic.id).not.toBe('')
})

// One register serves the whole document, across sheets and kinds of elements. An id is registered
// before the rest of its element is read, so the relationship 'x' still occupies its id after
// being dropped for its bad end, and the zone 'x' collides with it. In the summary row the JSON
// holds 't' as a topic only once, but two summaries refer to it.
test.each<[string, unknown]>([
  ['two topics', sheetWith({ children: { attached: [{ id: 'a' }, { id: 'a' }] } })],
  ['a topic below itself', sheetWith({ children: { attached: [{ id: 'r' }] } })],
  ['elements of two sheets', [...sheetWith({}), { id: 't', rootTopic: { id: 'r' } }]],
  ['a dropped relationship', sheetWith({}, { relationships: [{ id: 'x', end1Id: 1 }], zones: [{ id: 'x' }] })],
  [
    'a summary topic of two summaries',
    sheetWith({
      children: { attached: children, summary: [{ id: 't' }] },
      summaries: ['s1', 's2'].map(id => ({ id, topicId: 't', range: '(0,1)' })),
    }),
  ],
])('refuses an id that occurs twice: %s', (_, content) => {
  expect(() => read(content)).toThrow('Duplicated ID found during deserialization process.')
})

test('names out of files stay names', () => {
  // This has to be parsed from text: in an object literal "__proto__" would set the prototype,
  // while JSON.parse makes an ordinary key of it.
  const names = '{"__proto__": {"polluted": "yes"}, "constructor": "c", "a": {"__proto__": "p", "n": 1}}'
  const style = { properties: { 'svg:fill': '#123456' } }
  const content = JSON.parse(`[{
    "id": "__proto__",
    "theme": {"__proto__": ${JSON.stringify(style)}},
    "legend": {"markers": {"__proto__": {"name": "m"}}},
    "customMarkerGroups": [{"id": "__proto__", "markers": []}],
    "rootTopic": {"id": "constructor", "extensions": [{"provider": "__proto__", "content": ${names}}]}
  }]`)
  const { document, warnings } = read(content, JSON.parse(names))
  expect(warnings).toEqual([])
  // A fresh object would inherit "polluted" if any step had written through to the prototype
  // shared by all plain objects.
  expect(({} as Record<string, unknown>).polluted).toBeUndefined()
  // Nested names are joined with "/", and "a/n" is absent because its value is a number.
  expect(document.metadataKeys).toEqual(['__proto__/polluted', 'constructor', 'a/__proto__'])
  // The sheet's id is such a name as well, so this also tries the lookup by id.
  const sheet = document.query({ id: '__proto__' })?.asSheet()
  expect(sheet?.styleFor('__proto__')?.asAnyStyle().fillColor).toBe('#123456')
  expect(sheet?.legendMarkerNameFor('__proto__')).toBe('m')
  expect(sheet?.customMarkerGroups).toHaveLength(1)
  expect(sheet?.rootTopic.extensionProviders).toEqual(['__proto__'])
  // No extension has this provider; a record with the usual prototype would answer with the
  // inherited function.
  expect(sheet?.rootTopic.extensionBy('toString')).toBeNull()
})

test('extensions keep only what says something, and numbering becomes fields', () => {
  // An entry needs truthy content or at least one resource. 'no' has neither and goes; 'zero' has
  // falsy content but stays for its resource, and the 3 among its references is filtered out. The
  // entries with an empty provider or without an object are skipped.
  const extensions = [
    { provider: 'no', content: false },
    { provider: 'zero', content: 0, resourceRefs: ['zuq:resources/a', 3] },
    { provider: 'nested', content: { a: null, b: [1, null, { c: null }] } },
    { provider: 'org.korva.ui.numbering', content: { pattern: 'numeral-roman', tiered: 'yes' } },
    { provider: '', content: 'x' },
    'x',
  ]
  const topic = read(sheetWith({ extensions })).document.sheets[0]?.rootTopic
  // The numbering entry is missing here because its content turns up in the topic's own fields,
  // checked below.
  expect(topic?.extensionProviders).toEqual(['zero', 'nested'])
  expect(topic?.extensionBy('zero')).toEqual({ content: 0, resources: ['zuq:resources/a'] })
  // The null member "a" disappears, and the list closes up where its null was. The object that
  // held only a null stays, as an empty one.
  expect(topic?.extensionBy('nested')?.content).toEqual({ b: [1, {}] })
  // The text 'yes' is not accepted for the tiered field, which therefore stays null.
  expect([topic?.numberingPattern, topic?.numberingTiered]).toEqual(['numeral-roman', null])
})

test('a sheet alone is read without a check for double ids', () => {
  const ids: string[] = []
  const sheet = { id: 's', rootTopic: { id: 's', children: { detached: [{ id: 'd' }], attached: [{ id: 'a' }] } } }
  // The second argument may be a bare function instead of options; it then receives the ids.
  expect(deserializeSheetContent(sheet, id => ids.push(id)).rootTopic?.id).toBe('s')
  // The ids come in reading order: sheet, root topic, then attached before detached, although the
  // input has these the other way round. The second 's' does not throw, since this path keeps no
  // set of ids seen.
  expect(ids).toEqual(['s', 's', 'a', 'd'])
  // Without a text as id there is no patch to return, so a single sheet throws where a document
  // would warn and read on.
  expect(() => deserializeSheetContent({ id: 1 })).toThrow('No "id" in sheet object: {"id":1}')
})

test('the cache is carried along when it is an object', () => {
  expect(read([], {}, { any: [1] }).document.externalCache).toEqual({ any: [1] })
  // A list does not count as an object here and is treated as if there were no cache.
  expect(read([], {}, [1]).document.externalCache).toBeNull()
})
