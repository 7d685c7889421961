/*
 * Tests the writer together with the reader. Sample documents and one handmade sheet are read,
 * written and compared, with the ids that arise at reading or writing taken out first. Further
 * tests cover what is left out as a default, which resource paths are reported, how metadata is
 * nested, and the export of one element with or without those below it. The handmade sheet and the
 * small function that opens a sheet serve several of them.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { describe, expect, test } from 'vitest'
import type { JsonValue } from '../../repository/elements'
import { deserializeDocumentContent } from '../reading/contentReader'
import type { DeserializationWarning } from '../reading/warnings'
import { serializeDocumentContent } from './contentWriter'
import { exportElementContent, exportElementOwnContent } from './elementExport'

/** Ids that every reading or writing makes anew. */
const withoutFreshIds = (value: unknown): unknown =>
  JSON.parse(JSON.stringify(value), function (this: Record<string, unknown>, key, member: JsonValue) {
    // Returning undefined makes JSON.parse remove the member. An id goes only when it stands
    // beside "properties", as in a style, so the ids of elements are still compared. The test
    // needs the holder as "this", hence a function and not an arrow.
    return key === 'revisionId' || (key === 'id' && 'properties' in this) ? undefined : member
  })

/**
 * Resolved from the place of this module, so the tests do not depend on the working directory.
 */
const samples = new URL('../../../../samples/', import.meta.url)

const readSample = (path: string): unknown => JSON.parse(readFileSync(new URL(path, samples), 'utf8'))

/**
 * Only folders count as samples. One needs a content.json and a metadata.json, or its test fails
 * at reading.
 */
const sampleNames = readdirSync(samples, { withFileTypes: true }).flatMap(entry =>
  entry.isDirectory() ? entry.name : [],
)

test.each(sampleNames)('the sample %s survives writing and reading', name => {
  const warnings: DeserializationWarning[] = []
  // Both readings report to the same list, so a warning about the text just written fails the test
  // as well.
  const onWarning = (warning: DeserializationWarning) => warnings.push(warning)
  const document = deserializeDocumentContent(
    readSample(`${name}/content.json`),
    readSample(`${name}/metadata.json`),
    null,
    { onWarning },
  )
  const first = serializeDocumentContent(document)
  // Through texts, as files go.
  const { content, metadata } = JSON.parse(JSON.stringify(first))
  const second = serializeDocumentContent(deserializeDocumentContent(content, metadata, null, { onWarning }))
  expect(warnings).toEqual([])
  expect(withoutFreshIds(second)).toEqual(withoutFreshIds(first))
  // toEqual disregards the order of keys, while the texts differ when it changes. This also holds
  // the writer to a stable order.
  expect(JSON.stringify(withoutFreshIds(second))).toBe(JSON.stringify(withoutFreshIds(first)))
})

/**
 * The ids refer to one another: the relationship joins "a" and "z", the zone holds "d", and the
 * summary names "t". The root shows the marker "m", without which its group would not be written.
 * Values that equal a default are avoided, since they would be missing from the result.
 */
const everything = {
  id: 's',
  class: 'wide sheet',
  title: 'Sheet',
  floatingTopicFlexible: true,
  compactLayoutModeLevel: 'small',
  rootTopicZIndex: 2,
  arrangeableLayerOrder: ['r', 'z'],
  legend: { visibility: 'visible', position: { x: 1, y: 2 }, markers: { flag: { name: 'Flag' } } },
  customMarkerGroups: [{ id: 'g', markers: [{ id: 'm', name: 'M', resource: 'zuq:resources/m.png' }] }],
  extensions: [{ provider: 'p', content: { a: 1 }, resourceRefs: ['zuq:resources/p.bin'] }],
  style: { properties: { 'svg:fill': '#ffffff', 'color-list': '#1 #2' } },
  theme: { mainTopic: { properties: { 'fo:font-size': '12', 'global_line-width': true } }, colorThemeId: 'c' },
  relationships: [
    {
      id: 'rel',
      end1Id: 'a',
      end2Id: 'z',
      title: 'leads to',
      controlPoints: { 0: { angle: 1, amount: 0.5 }, 1: { x: 1, y: 2 } },
      lineEndPoints: { 1: { x: 3, y: 4 } },
      flexibleControlPoints: [{ x: 5, y: 6 }],
    },
  ],
  zones: [
    { id: 'z', title: 'Zone', position: { x: 0, y: 0 }, size: { width: 9, height: 8 }, items: ['d'], folded: false },
  ],
  rootTopic: {
    id: 'r',
    class: 'topic',
    title: 'Root',
    titleUnedited: false,
    attributedTitle: [{ text: 'Ro', 'fo:font-weight': '700' }, { text: 'ot' }],
    notes: { plain: { content: 'n' }, realHTML: { content: '<p>n<img src="zuq:resources/R&amp;D.png"></p>' } },
    labels: ['x'],
    image: { src: 'zuq:resources/i.png', width: 10, lockRatio: false },
    href: 'zuq:resources/i.png',
    markers: [{ markerId: 'm' }],
    customWidth: 100,
    extensions: [{ provider: 'org.korva.ui.numbering', content: { tiered: false } }],
    children: {
      attached: [
        { id: 'a', title: 'A', style: { properties: { 'shape-class': 'org.korva.topicShape.rect' } } },
        { id: 'b' },
      ],
      detached: [{ id: 'd', position: { x: 1, y: 1 }, boundaries: [{ id: 'bd', range: 'master' }] }],
      summary: [{ id: 't', title: 'Both' }],
      callout: [
        {
          id: 'c',
          style: { properties: { 'callout-shape-class': 'org.korva.calloutTopicShape.balloon.ellipse' } },
        },
      ],
    },
    boundaries: [{ id: 'bo', range: '(0,1)', title: 'Both' }],
    summaries: [{ id: 'su', range: '(0,1)', topicId: 't' }],
  },
}

/**
 * Wraps the sheet in a list, because content is a list of sheets.
 */
const open = (sheet: object, metadata: object = {}) => deserializeDocumentContent([sheet], metadata)

test('every kind of value is written as it was read', () => {
  const { content, resources } = serializeDocumentContent(open(everything))
  expect(withoutFreshIds(content)).toEqual([everything])
  // The order is that of writing: the notes, image and link of the topic, then the used markers,
  // then the extensions of the sheet. The image and the link share a path, which is listed once,
  // and "R&amp;amp;D" in the HTML comes out as "R&D".
  expect(resources).toEqual(['resources/R&D.png', 'resources/i.png', 'resources/m.png', 'resources/p.bin'])
})

test('what is at its default is left out', () => {
  const plain = { attributedTitle: [{ text: 'T' }], title: 'T', image: { src: 'https://x.org/a.png', opacity: 0 } }
  // No topic shows this marker, so neither its group nor its resource may appear below.
  const unused = [{ id: 'g', markers: [{ id: 'm', resource: 'zuq:m' }] }]
  const document = open({ id: 's', rootTopic: { id: 'r', ...plain }, customMarkerGroups: unused })
  // The class, the zones and the theme are written even when there is nothing in them to store,
  // and the layer order names the root topic although the input had none.
  expect(withoutFreshIds(serializeDocumentContent(document))).toEqual({
    content: [
      {
        id: 's',
        class: 'sheet',
        rootTopic: { id: 'r', class: 'topic', title: 'T', image: { src: 'https://x.org/a.png' } },
        arrangeableLayerOrder: ['r'],
        zones: [],
        theme: {},
      },
    ],
    metadata: { dataStructureVersion: '3' },
    resources: [],
  })
})

test.each([
  '../../x.png',
  '/etc/passwd',
  'a//b',
  'a/%2e%2E/b',
  'a\\b',
  'C:x',
  './a',
  'content.json',
  'Manifest.json',
  '',
])('content cannot make the host touch "%s"', path => {
  // The link holds an acceptable path beside the one under test. The list then shows that paths
  // are collected at all and that just the image's is left out.
  const document = open({ id: 's', rootTopic: { id: 'r', image: { src: `zuq:${path}` }, href: 'zuq:other/ok.txt' } })
  expect(serializeDocumentContent(document).resources).toEqual(['other/ok.txt'])
})

// A row has a name, the metadata and what is expected of it. In the clashes "a" already holds a
// text, so "a/b" cannot be nested under it and keeps its flat name. The odd name goes through
// JSON.parse because a literal with __proto__ would set the prototype and not make a key.
test.each<[string, object, object]>([
  ['nested', { creator: { name: 'N', version: 'V' } }, { creator: { name: 'N', version: 'V' } }],
  ['own version', { dataStructureVersion: '2', x: '' }, { dataStructureVersion: '2' }],
  ['clash', { 'a/b': '2', a: '1', 'a/b/c': '3' }, { a: '1', 'a/b': '2', 'a/b/c': '3' }],
  ['clash further down', { x: { 'a/b/c': '2', a: '1' } }, { x: { a: '1', 'a/b/c': '2' } }],
  ['odd names', JSON.parse('{"__proto__": {"a": "1"}}'), JSON.parse('{"__proto__": {"a": "1"}}')],
])('metadata is nested and reads back the same: %s', (_, metadata, expected) => {
  const sheet = { id: 's', rootTopic: { id: 'r' } }
  const document = open(sheet, metadata)
  const written = JSON.parse(JSON.stringify(serializeDocumentContent(document).metadata))
  expect(JSON.stringify(written)).toContain('dataStructureVersion')
  // The expected part is spread last, so a version of the document's own, such as "2", takes the
  // place of the "3" written by default.
  expect({ ...written }).toEqual({ dataStructureVersion: '3', ...expected })
  const again = open(sheet, written)
  for (const key of document.metadataKeys) expect(again.metadataFor(key)).toBe(document.metadataFor(key))
})

describe('exports of one element', () => {
  const document = open(everything)

  test('a summary goes by its own id, its topic by that of the topic', () => {
    expect(exportElementContent(document, 'su')).toEqual({ id: 'su', range: '(0,1)', topicId: 't' })
    expect(exportElementContent(document, 't')).toEqual({ id: 't', title: 'Both' })
    // A zone is found in the document but has no export, so it gives null just as an unknown id
    // does.
    expect([exportElementContent(document, 'z'), exportElementContent(document, 'nothing')]).toEqual([null, null])
  })

  test('no style id is left at any depth', () => {
    const whole = exportElementContent(document, 's')
    expect(withoutFreshIds(whole)).toEqual({ ...everything })
    // withoutFreshIds would hide a leftover style id in the line above. Two exports are compared
    // as they are here, and a random id in either would make them differ.
    expect(JSON.stringify(whole)).toBe(JSON.stringify(exportElementContent(document, 's')))
  })

  test('an element alone comes without those below it', () => {
    // Picks out what belongs to the body, so that "sheet" is the remainder. The marker groups are
    // among it because they are written for the topics that use them, and here no topic is
    // written.
    const { rootTopic, relationships, zones, customMarkerGroups, ...sheet } = everything
    expect(withoutFreshIds(exportElementOwnContent(document, 's'))).toEqual(sheet)
    const { children, boundaries, summaries, ...topic } = rootTopic
    expect(exportElementOwnContent(document, 'r')).toEqual(topic)
  })
})
