/*
 * Lays out a small document with simple instruments whose answers can be worked out by hand, so
 * that tests can compare exact sizes. figuresWith builds the sheet, combines the instruments and
 * extensions, and runs the layout. mainTopicWith picks the one topic that received the attributes,
 * and outlineOf turns a view tree into a short string for comparing.
 */
import { documentOf, sheet, sheetOf, topic } from '../../document/commands/testDocument.fixture'
import type { SheetPatch, TopicPatch } from '../../document/repository/patches'
import type { InstrumentSources } from '../../layout/engine/instruments'
import type { LayoutInput, PlaceholderTopic } from '../../layout/engine/layoutInput'
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { makeTestLayout } from '../../layout/sheet/layoutOnce.fixture'
import { resolvedPromise } from '../../toolkit/async/callbackPromise'
import type { ViewRecord } from '../../toolkit/view/viewRecord'
import { isGroupView } from '../../toolkit/view/viewTree'
import { makeInfoItemTypeExtensions } from '../infoItems'
import { topicNodeShapeExtensions } from '../shapes/topicNodeShapes'
import { topicNodeExtensions } from './topicNodeExtensions'

// Topics as the layout draws them.

/** Each character is 10 wide, and a line 20 high; words wrap anywhere. */
const measureText: InstrumentSources['measureText'] = ({ content, maxWidth, clampedLines }) => {
  // With a maximum width of 100, 25 characters make 250, so three lines of 83.3 and a height of
  // 60. Clamped to two lines, the text is 100 wide and 40 high. Without a maximum it stays on one
  // line, and empty text still has a height of 20.
  const width = 10 * content.reduce((length, { text }) => length + text.length, 0)
  const lines = Math.max(1, Math.ceil(width / (maxWidth ?? Number.POSITIVE_INFINITY)))
  const shownLines = Math.min(lines, clampedLines ?? lines)
  return resolvedPromise({ width: shownLines < lines ? maxWidth! : width / lines, height: 20 * shownLines })
}

/** Pictures tell their size in their name: "picture 160x90". */
const measureImage: InstrumentSources['measureImage'] = ({ src }) => {
  // The first two runs of digits count. A name without digits gives 0x0, which the layout of
  // images treats as not measurable.
  const [width = 0, height = 0] = src.match(/\d+/g)?.map(Number) ?? []
  return resolvedPromise({ width, height })
}

const sources: Partial<InstrumentSources> = {
  measureText,
  measureImage,
  // Names with any other beginning resolve to null, as an image that can't be had.
  loadImage: source => resolvedPromise(source.startsWith('picture') ? source : null),
  loadTaskImage: id => resolvedPromise(`image of ${id}`),
  loadMarkerAsset: id => resolvedPromise({ name: id, imageSource: `image of ${id}` }),
  loadInfoButton: type => resolvedPromise({ text: type[0] ?? '', fontFamily: 'icons' }),
  numberingTextTranslator: (_pattern, index) => `${index}.`,
}

export interface TopicSample {
  readonly attributes?: Partial<TopicPatch>
  readonly sheetAttributes?: Partial<SheetPatch>
  readonly extensions?: readonly LayoutExtensions[]
  readonly input?: Omit<LayoutInput, 'sheet' | 'placeholderTopics'>
  readonly sources?: Partial<InstrumentSources>
  readonly placeholder?: Omit<PlaceholderTopic, 'id' | 'parentTopicId'>
}

/** Lays out a central topic with the children "main", which has the attributes, and "other". */
export function figuresWith(sample: TopicSample): ReadonlyMap<string, TopicFigure> {
  const { attributes = {}, sheetAttributes = {}, extensions = [], placeholder } = sample
  const rootTopic = topic('root', topic('main').attrs(attributes), topic('other'))
  const document = documentOf(sheet('sheet', rootTopic).attrs(sheetAttributes))
  // The sample's own sources come last and so replace the ones above.
  const { layOut } = makeTestLayout(
    [...extensions, topicNodeShapeExtensions, makeInfoItemTypeExtensions(), topicNodeExtensions],
    { ...sources, ...sample.sources },
  )
  const placeholderTopics = placeholder && [{ id: 'placeholder', parentTopicId: 'root', ...placeholder }]
  // The sheet and the placeholder topics follow the sample's input, so that it can't override
  // them.
  return layOut({ ...sample.input, sheet: sheetOf(document), placeholderTopics }).topicFigureByTopicId
}

export function mainTopicWith(attributes: Partial<TopicPatch>, ...extensions: LayoutExtensions[]): TopicFigure {
  return figuresWith({ attributes, extensions }).get('main')!
}

/** The ids of the views in a tree, without that of their topic. */
export function outlineOf(view: ViewRecord): string {
  // "topic-image-group:main" around "topic-image:main" becomes "image-group(image)". Ids that
  // belong to other topics keep their ending.
  const own = view.id.replace(/:main\b/, '').replace(/^topic-/, '')
  return isGroupView(view) ? `${own}(${view.subviews.map(outlineOf).join(' ')})` : own
}
