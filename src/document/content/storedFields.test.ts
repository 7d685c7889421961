/*
 * Checks that stored fields survive a full round trip. One sample per kind of element is combined
 * into a sheet patch, built into a document, serialized, passed through JSON text and read back.
 * The records found by id are then compared with the same samples. Fields that refer to other
 * elements are left out of the samples and given as nested patches in the test.
 */
import { expect, test } from 'vitest'
import { SheetBuilder } from '../commands/builders/sheetBuilder'
import { DocumentBuilder } from '../commands/documentBuilder'
import { lookupElement } from '../repository/access'
import type {
  BoundaryElement,
  ElementRecord,
  RelationshipElement,
  SheetElement,
  SummaryElement,
  TextStyleFields,
  TopicElement,
  ZoneElement,
} from '../repository/elements'
import type { SheetPatch } from '../repository/patches'
import { deserializeDocumentContent } from './reading/contentReader'
import { serializeDocumentContent } from './writing/contentWriter'

// A new field doesn't compile until it has a value here, and then fails until content is written and read with it.
type Stored<Element extends ElementRecord, Apart extends keyof Element> = Required<
  Omit<Element, 'id' | 'type' | 'ref' | Apart>
>

/**
 * Spread into the topic, relationship, boundary and zone samples. All values differ, so two fields
 * that were swapped on the way would show up.
 */
const textStyle: Required<TextStyleFields> = {
  fontFamily: 'Lato',
  fontSize: '20',
  fontWeight: '700',
  fontStyle: 'italic',
  textColor: '#111111',
  textBackgroundColor: '#222222',
  textTransform: 'uppercase',
  textDecoration: 'underline',
  textAlign: 'center',
}

/**
 * The second span has no formatting, so both plain and formatted spans make the trip.
 */
const attributedTitle = [{ text: 'Ti', fontWeight: '700' }, { text: 'tle' }]

/**
 * The excluded keys are links to other elements. imageLockRatio is false on purpose of coverage: a
 * writer or reader that kept only truthy values would lose it. The two line widths differ, so
 * lineWidth and borderLineWidth can't stand in for each other.
 */
const topic: Stored<TopicElement, 'children' | 'detachedChildren' | 'callout' | 'boundaries' | 'summaries'> = {
  ...textStyle,
  title: 'Title',
  titleUnedited: true,
  attributedTitle,
  classes: ['own'],
  labels: ['label'],
  notes: { text: 'note', html: '<p>note</p>' },
  notesDisplay: 'card',
  href: 'https://example.org/',
  position: { x: 1, y: 2 },
  structureClass: 'org.korva.ui.logic.right',
  branchState: 'folded',
  markers: ['flag-red'],
  imageSource: 'zuq:resources/i.png',
  imageWidth: 10,
  imageHeight: 20,
  imagePlacement: 'left',
  imageLockRatio: false,
  imageBorderLineColor: '#333333',
  imageBorderLineWidth: 2,
  imageShadowVisible: true,
  imageOpacity: 0.5,
  imageIsMathJaxImage: true,
  customWidth: 300,
  extensions: { 'org.example': { content: { a: 1 }, resources: ['zuq:resources/e.bin'] } },
  numberingPattern: 'org.korva.numbering.arabic',
  numberingTiered: true,
  numberingFixedIndex: 3,
  shapeClass: 'org.korva.topicShape.rect',
  fillColor: '#444444',
  fillPattern: 'solid',
  lineClass: 'org.korva.branchConnection.curve',
  lineColor: '#555555',
  lineWidth: '2pt',
  linePattern: 'dash',
  borderLineWidth: '3pt',
  borderLinePattern: 'dot',
  borderLineColor: '#666666',
  arrowEndClass: 'org.korva.arrowShape.triangle',
  alignmentByLevel: 'actived',
}

/**
 * The control points use one form each, angle with amount and x with y, so both branches of
 * readControlPoint are run. The ends are given in the test as source and target.
 */
const relationship: Stored<RelationshipElement, 'sourceId' | 'targetId'> = {
  ...textStyle,
  title: 'Title',
  attributedTitle,
  classes: ['own'],
  controlPoint1: { angle: 1, amount: 0.5 },
  controlPoint2: { x: 1, y: 2 },
  flexibleControlPoints: [{ x: 3, y: 4 }],
  sourceRefPoint: { x: 5, y: 6 },
  targetRefPoint: { x: 7, y: 8 },
  shapeClass: 'org.korva.relationshipShape.curved',
  lineColor: '#777777',
  lineWidth: '1pt',
  linePattern: 'dash',
  arrowBeginClass: 'org.korva.arrowShape.dot',
  arrowEndClass: 'org.korva.arrowShape.triangle',
}

/**
 * A start of 0 makes sure that zero isn't taken for a missing number. The range 0 to 1 covers the
 * two children that the test puts under the root.
 */
const boundary: Stored<BoundaryElement, never> = {
  ...textStyle,
  title: 'Title',
  attributedTitle,
  classes: ['own'],
  rangeType: 'children',
  rangeStart: 0,
  rangeEnd: 1,
  shapeClass: 'org.korva.boundaryShape.rect',
  fillColor: '#888888',
  fillOpacity: '0.3',
  fillPattern: 'solid',
  lineColor: '#999999',
  lineWidth: '1pt',
  linePattern: 'dash',
}

const summary: Stored<SummaryElement, 'topicId'> = {
  classes: ['own'],
  rangeStart: 0,
  rangeEnd: 1,
  shapeClass: 'org.korva.summaryShape.square',
  lineColor: '#aaaaaa',
  lineWidth: '1pt',
  linePattern: 'dash',
}

const zone: Stored<ZoneElement, 'items'> = {
  ...textStyle,
  title: 'Title',
  attributedTitle,
  classes: ['own'],
  position: { x: 1, y: 2 },
  size: { width: 30, height: 40 },
  folded: true,
  lockRatio: true,
  autoFitContent: true,
  fillColor: '#bbbbbb',
  fillPattern: 'solid',
  borderLineWidth: '1pt',
  borderLinePattern: 'dash',
  borderLineColor: '#cccccc',
}

/**
 * The flexibility has to be 'flexible', the one value the reader sets when it meets the key.
 * Marker groups are listed here as the finished element holds them.
 */
const sheet: Stored<SheetElement, 'revisionId' | 'rootTopicId' | 'relationships' | 'zones'> = {
  title: 'Title',
  classes: ['own'],
  arrangeableLayerOrder: ['root', 'zone'],
  topicOverlapping: 'overlap',
  floatingTopicAutoColor: 'yes',
  relationshipAutoColor: 'yes',
  rootTopicZIndex: 2,
  topicPositioning: 'free',
  topicNotesDisplay: 'card',
  topicTasksDisplay: 'card',
  topicTasksCreatorVisibility: 'visible',
  nonWorkingDaysSkipping: 'include',
  floatingTopicFlexibility: 'flexible',
  compactLayoutLevel: 'small',
  labelSortOrder: 'byName',
  skeletonThemeId: 'skeleton',
  colorThemeId: 'colors',
  legendVisibility: 'visible',
  legendPosition: { x: 1, y: 2 },
  customMarkerGroups: [{ id: 'g', markers: [{ id: 'flag-red', name: 'M', resource: 'zuq:resources/m.png' }] }],
  legendMarkers: { 'flag-red': { name: 'Flag' } },
  extensions: { 'org.example': { content: { a: 1 }, resources: [] } },
  themeStyles: { mainTopic: { fontSize: '12' } },
  cjkFontFamily: 'Noto',
  lineTapered: 'tapered',
  fillColor: '#dddddd',
  multiLineColors: '#1 #2',
  colorList: '#3 #4',
}

test('no stored field is lost between a patch, the content and the next reading', () => {
  // A patch keeps marker groups in a record by id while the element holds a list, so they are
  // taken out here and converted below.
  const { customMarkerGroups, ...sheetFields } = sheet
  const patch: SheetPatch = {
    ...sheetFields,
    id: 'sheet',
    customMarkerGroups: Object.fromEntries(customMarkerGroups.map(group => [group.id, group])),
    rootTopic: {
      id: 'root',
      children: [{ ...topic, id: 'topic' }, { id: 'other' }],
      boundaries: [{ ...boundary, id: 'boundary' }],
      summaries: [{ ...summary, id: 'summary', topic: { id: 'summary topic' } }],
    },
    zones: [{ ...zone, id: 'zone' }],
    relationships: [{ ...relationship, id: 'relationship', source: { id: 'topic' }, target: { id: 'other' } }],
  }
  // The two children serve the range of the boundary and the summary as well as the ends of the
  // relationship, so those references lead to existing topics.
  const document = new DocumentBuilder().sheets([new SheetBuilder(patch)]).build()
  const { content, metadata } = serializeDocumentContent(document)
  // Going through JSON text leaves only what can really be stored: undefined fields vanish, and no
  // object is shared with the written content.
  const read = deserializeDocumentContent(JSON.parse(JSON.stringify(content)), metadata)
  const recordOf = (id: string) => lookupElement(read.internalRepository, id)
  // toMatchObject ignores extra fields such as id and type, but each field of the sample must be
  // there with an equal value.
  expect(recordOf('topic')).toMatchObject(topic)
  expect(recordOf('relationship')).toMatchObject(relationship)
  expect(recordOf('boundary')).toMatchObject(boundary)
  expect(recordOf('summary')).toMatchObject(summary)
  expect(recordOf('zone')).toMatchObject(zone)
  // Compared with the sample, not the patch, because the element holds its marker groups as a list
  // again.
  expect(recordOf('sheet')).toMatchObject(sheet)
})
