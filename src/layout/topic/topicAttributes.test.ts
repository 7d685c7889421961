import { expect, test } from 'vitest'
import { SheetBuilder } from '../../document/commands/builders/sheetBuilder'
import { TopicBuilder } from '../../document/commands/builders/topicBuilder'
import {
  boundary,
  documentOf,
  parentBoundary,
  sheetOf,
  summary,
  topic,
} from '../../document/commands/testDocument.fixture'
import type { SheetPatch, TopicPatch } from '../../document/repository/patches'
import type { SheetView } from '../../document/views/sheetView'
import { makeDefaultNumberingTextTranslator } from '../../document/vocabulary/numberingText'
import { LOADING_INDICATOR_IMAGE } from '../engine/instruments'
import { styledTopicsOf } from './styledTopics.fixture'

function sheetWith(rootTopic: TopicBuilder, patch: Partial<SheetPatch> = {}): SheetView {
  return sheetOf(documentOf(new SheetBuilder({ id: 'sheet', ...patch, rootTopic: rootTopic.patch })))
}

function styled(id: string, patch: Partial<TopicPatch>, ...children: TopicBuilder[]): TopicBuilder {
  return new TopicBuilder({ id, title: id, ...patch }).children(children)
}

test('the place in the map decides type, depth and classes', () => {
  const root = topic(
    'root',
    topic('main', topic('sub', topic('leaf')), styled('important', { classes: ['importantTopic'] })),
  )
    .detachedChildren([topic('floating', topic('below'))])
    .callout(topic('callout'))
  const sheet = sheetWith(root, { themeStyles: { level4: { fillColor: '#123456' } } })
  const topics = styledTopicsOf(sheet)
  const placeOf = (id: string) => {
    const { topicType, depthLevel, primaryClass, levelClass, effectiveClass } = topics.topic(id).modelAttributes
    return [topicType, depthLevel, primaryClass, levelClass, effectiveClass]
  }
  expect(placeOf('root')).toEqual(['root', 1, 'centralTopic', null, 'centralTopic'])
  expect(placeOf('main')).toEqual(['attached', 2, 'mainTopic', null, 'mainTopic'])
  expect(placeOf('sub')).toEqual(['attached', 3, 'subTopic', 'level3', 'subTopic'])
  expect(placeOf('leaf')).toEqual(['attached', 4, 'subTopic', 'level4', 'level4'])
  expect(placeOf('important')).toEqual(['attached', 3, 'subTopic', 'level3', 'importantTopic'])
  expect(placeOf('floating')).toEqual(['detached', 2, 'floatingTopic', null, 'floatingTopic'])
  expect(placeOf('below')).toEqual(['attached', 3, 'subTopic', 'level3', 'subTopic'])
  expect(placeOf('callout')).toEqual(['callout', 2, 'calloutTopic', null, 'calloutTopic'])
  expect(topics.topic('leaf').styleCascade.fillColor.value).toBe('#123456')
  expect(topics.topic('root').stats).toMatchObject({ aggregatedCountOfTopics: 6, maximumDepthLevel: 4 })
})

test('topics of the input take their place after the real children', () => {
  const sheet = sheetWith(topic('root', topic('main')))
  const placeholderTopics = [
    { id: 'new', parentTopicId: 'root', nodeOpacity: 0.5 },
    { id: 'newer', parentTopicId: 'new', title: 'Newer' },
  ]
  const { topic: topicBy } = styledTopicsOf(sheet, { input: { placeholderTopics } })
  expect(topicBy('root').viewAttributes.visibleChildrenTopics).toEqual(['main', 'new'])
  expect(topicBy('new').modelAttributes).toMatchObject({ topicIndex: 1, primaryClass: 'mainTopic', depthLevel: 2 })
  expect(topicBy('new').extendedAttributes).toMatchObject({
    isPlaceholderTopic: true,
    placeholderTopicNodeOpacity: 0.5,
  })
  expect(topicBy('newer').modelAttributes).toMatchObject({ depthLevel: 3, attributedTitle: [{ text: 'Newer' }] })
  expect(topicBy('root').stats.aggregatedCountOfTopics).toBe(2)
})

test('extensions count only while they belong to what the topic shows', () => {
  const equation = { content: { content: 'x^2' }, resources: [] }
  const video = {
    content: { url: 'https://v.example', thumbnail: 'zuq:a.png', embedUrl: 'https://e.example' },
    resources: [],
  }
  const preview = {
    content: { title: 'T', imageUrl: 'https://spy.example/a.png', faviconUrl: 'zuq:resources/f.png' },
    resources: [],
  }
  const extensions = {
    'org.korva.ui.mathJax': equation,
    'org.korva.ui.webVideo': video,
    'org.korva.ui.linkPreview': preview,
  }
  const image = { imageSource: 'zuq:a.png' }
  const sheet = sheetWith(
    topic(
      'root',
      styled('equation', { ...image, imageIsMathJaxImage: true, extensions }),
      styled('picture', { ...image, href: 'https://v.example', extensions }),
      styled('moved', { ...image, href: 'https://other.example', extensions }),
    ),
  )
  const { topic: topicBy } = styledTopicsOf(sheet)
  expect(topicBy('equation').modelAttributes).toMatchObject({
    equation: { text: 'x^2' },
    webVideo: null,
    linkPreviewInfo: null,
  })
  expect(topicBy('picture').modelAttributes).toMatchObject({
    equation: null,
    webVideo: { embedUrl: 'https://e.example' },
  })
  expect(topicBy('moved').modelAttributes.webVideo).toBeNull()
  expect(topicBy('moved').modelAttributes.linkPreviewInfo).toMatchObject({
    title: 'T',
    imageUrl: null,
    faviconUrl: 'zuq:resources/f.png',
  })
})

test('computed styles are valid whatever the document stores', () => {
  const sheet = sheetWith(
    topic(
      'root',
      topic('plain'),
      styled('odd', { fillColor: 'tomato', fontSize: '0', fontWeight: '1200', textDecoration: 'wavy' }),
      styled('valid', { fillColor: '#FF000080', fontSize: '14pt', fontWeight: 'bold' }),
    ),
  )
  const { topic: topicBy } = styledTopicsOf(sheet)
  expect(topicBy('plain').computedStyle).toMatchObject({
    shapeClass: 'org.korva.topicShape.roundedRect',
    fillColor: '#ffffff',
    lineClass: 'org.korva.branchConnection.roundedElbow',
    fontSize: '12',
    fontWeight: '400',
    textBackgroundColor: '#00000000',
    backdropColor: '#ffffffff',
  })
  expect(topicBy('odd').styleCascade.fillColor.value).toBe('tomato')
  expect(topicBy('odd').computedStyle).toMatchObject({ fillColor: '#ffffff', fontSize: '12', fontWeight: '400' })
  expect(topicBy('valid').computedStyle).toMatchObject({
    blendedFillColor: '#ff7f7fff',
    fontSize: '14',
    fontWeight: '700',
  })
})

test('the structure family is the first that anyone names, in the order of their rank', () => {
  const familyByClass = new Map([
    ['map', 'map'],
    ['logic', 'logic-chart'],
    ['tree', 'tree-chart'],
  ])
  const sheet = sheetWith(
    topic(
      'root',
      styled('user', { structureClass: 'map' }),
      topic('skeleton'),
      styled('same', { structureClass: 'logic' }),
    ),
    { extensions: { 'org.korva.ui.skeleton.structure.style': { content: { mainTopic: 'tree' }, resources: [] } } },
  )
  const { topic: topicBy } = styledTopicsOf(sheet, {
    extensions: [
      {
        topicExtensions: {
          structureFamily: ({ structureClass }, next) => familyByClass.get(structureClass) ?? next(),
          extendedAttributes: {
            parentForcedStructureFamily: ({ topicId }, next) => (topicId === 'same' ? 'fishbone' : next()),
          },
        },
      },
    ],
  })
  expect(topicBy('root').extendedAttributes).toMatchObject({
    structureFamily: 'logic-chart',
    desiredStructureClass: null,
  })
  expect(topicBy('user').extendedAttributes).toMatchObject({
    structureFamily: 'map',
    desiredStructureClass: 'map',
    validatedSkeletonRecommendedStructureClass: null,
    parentStructureFamily: 'logic-chart',
  })
  expect(topicBy('skeleton').extendedAttributes).toMatchObject({
    structureFamily: 'tree-chart',
    desiredStructureClass: 'tree',
  })
  expect(topicBy('same').extendedAttributes.structureFamily).toBe('fishbone')
})

test('a folded branch hides what belongs to its children', () => {
  const spans = (id: string, patch: Partial<TopicPatch>) =>
    styled(id, patch, topic(`${id}1`), topic(`${id}2`), topic(`${id}3`))
      .boundaries([boundary(`${id}-outer`, 0, 2), boundary(`${id}-inner`, 1, 1), boundary(`${id}-late`, 2, 2)])
      .summaries([summary(topic(`${id}-s`), 0, 1), summary(topic(`${id}-double`), 0, 1)])
  const root = topic('root', spans('open', {}), spans('shut', { branchState: 'folded' })).detachedChildren([
    topic('floating').boundaries([parentBoundary('around')]),
  ])
  const { topic: topicBy } = styledTopicsOf(sheetWith(root))
  expect(topicBy('open').viewAttributes).toMatchObject({
    visibleBoundaries: ['open-late', 'open-inner', 'open-outer'],
    visibleSummaryTopics: ['open-s'],
    allVisibleSubtopics: ['open1', 'open2', 'open3', 'open-s'],
    isFoldButtonVisible: true,
    isUnfoldButtonVisible: false,
  })
  expect(topicBy('open').viewAttributes.boundaryAllocationStackForChildTopicById.get('open2')).toEqual([
    { id: 'open-inner', starts: true, ends: true },
    { id: 'open-outer', starts: false, ends: false },
  ])
  expect(topicBy('shut').viewAttributes).toMatchObject({
    allVisibleSubtopics: [],
    visibleBoundaries: [],
    isUnfoldButtonVisible: true,
  })
  expect(topicBy('root').viewAttributes.isBranchFoldable).toBe(false)
  expect(topicBy('floating').viewAttributes.visibleBoundaries).toEqual(['around'])
})

test('a scope topic leaves its own branch in scope', () => {
  const root = topic('root', topic('scope', topic('inside')), topic('outside')).detachedChildren([
    topic('shown'),
    topic('hidden'),
  ])
  const { topic: topicBy } = styledTopicsOf(sheetWith(root), {
    input: { scopeTopicId: 'scope', hiddenFloatingTopics: ['hidden'] },
  })
  const inScope = ['root', 'scope', 'inside', 'outside', 'shown', 'hidden'].filter(
    id => !topicBy(id).viewAttributes.isOutOfScope,
  )
  expect(inScope).toEqual(['scope', 'inside', 'shown'])
})

test('a topic whose number can not be written has no number, and the others keep theirs', () => {
  const numbered = { numberingPattern: 'numeral-roman' as const, numberingTiered: true }
  const many = Array.from({ length: 4001 }, (_, index) => topic(`${index}`))
  many[3998]?.children([topic('below')])
  const root = styled('root', numbered, ...many)
  for (const child of root.patch.children ?? []) Object.assign(child, numbered)
  const { topic: topicBy } = styledTopicsOf(sheetWith(root), {
    instruments: { numberingTextTranslator: makeDefaultNumberingTextTranslator() },
  })
  const texts = ['3', '3998', '3999', '4000'].map(id => topicBy(id).viewAttributes.nodeNumberingText)
  expect(texts).toEqual(['IV.', 'MMMCMXCIX.', '', ''])
})

test('images show how far they are, and none that the host does not trust', () => {
  const sheet = sheetWith(
    topic(
      'root',
      ...['ready', 'loading', 'failed', 'untrusted'].map(name => styled(name, { imageSource: `zuq:${name}` })),
    ),
  )
  const sources = new Map<string, string | null>([
    ['zuq:loading', LOADING_INDICATOR_IMAGE],
    ['zuq:failed', null],
  ])
  const { topic: topicBy } = styledTopicsOf(sheet, {
    input: { resourceStates: [{ type: 'image', src: 'zuq:untrusted', trusted: false }] },
    instruments: { sourceForImage: source => (sources.has(source) ? (sources.get(source) ?? null) : `blob:${source}`) },
  })
  const stateOf = (id: string) => {
    const { imageViewSource, isImageLoadingInProgress, hasImageLoadingFailed } = topicBy(id).viewAttributes
    return [imageViewSource, isImageLoadingInProgress, hasImageLoadingFailed]
  }
  expect(stateOf('root')).toEqual([null, false, false])
  expect(stateOf('ready')).toEqual(['blob:zuq:ready', false, false])
  expect(stateOf('loading')).toEqual([LOADING_INDICATOR_IMAGE, true, false])
  expect(stateOf('failed')).toEqual([null, false, true])
  expect(stateOf('untrusted')).toEqual(['blob:korva-asset:addons/image_untrusted_placeholder.svg', false, false])
})

test.each([
  [{}, null, { width: 480, height: 271 }],
  [{ embedWidth: 640 }, { placeholderWidth: 50, placeholderHeight: 3000 }, { width: 100, height: 1920 }],
  [{ embedWidth: 640, embedHeight: 360 }, { placeholderWidth: 0 }, { width: 640, height: 360 }],
])('an embed stored as %j with the placeholder %j is %j large', (stored, placeholder, size) => {
  const href = 'https://page.example'
  const preview = { content: { mode: 'embed', ...stored }, resources: [] }
  const sheet = sheetWith(styled('root', { href, extensions: { 'org.korva.ui.linkPreview': preview } }))
  const { modelAttributes } = styledTopicsOf(sheet).topic('root')
  const live = modelAttributes.linkPreviewInfo && { ...modelAttributes.linkPreviewInfo, ...placeholder }
  const linkPreviews = new Map(live && placeholder ? [['root', live]] : [])
  const { topic: topicBy } = styledTopicsOf(sheet, { input: { linkPreviews } })
  expect(topicBy('root').viewAttributes.embedViewSize).toEqual(size)
})

test('a rich title is transformed within its spans, and an outdated one gives way to the plain title', () => {
  const attributedTitle = [{ text: 'Gro', fontWeight: 'bold' }, { text: 'ß' }, { text: ' da' }]
  const sheet = sheetWith(
    topic(
      'root',
      styled('rich', { title: 'Groß da', attributedTitle, textTransform: 'uppercase' }),
      styled('outdated', { title: 'Klein', attributedTitle }),
    ),
  )
  const { topic: topicBy } = styledTopicsOf(sheet)
  expect(topicBy('rich').viewAttributes.transformedAttributedTitleText).toEqual([
    { text: 'GRO', titleTextFontWeight: 700 },
    { text: 'SS' },
    { text: ' DA' },
  ])
  expect(topicBy('outdated').viewAttributes.attributedTitleText).toEqual([{ text: 'Klein' }])
})
