// A map as a Word document: titles become headings and, further down, bullets; labels, picture and notes follow each.

import { Document, ImageRun, type IRunOptions, Packer, type Paragraph } from 'docx'
import { fitImageSize } from '../../../basics/geometry/imageSize'
import type { Size } from '../../../basics/geometry/size'
import { SheetView } from '../../../document/views/sheetView'
import { TopicView } from '../../../document/views/topicView'
import type { ZoneView } from '../../../document/views/zoneView'
import { getNumberingTextOfTopic } from '../../../document/vocabulary/numberingText'
import { nameOfZone, outlineChildrenOf, unseenItemsOf } from '../../archive/floatingTopics'
import { FORMULA_PLACEHOLDER_SOURCE, texOf } from '../../archive/formulas'
import type { ExportTarget } from '../exportTarget'
import type { ImageInfo, WordImageResolver } from './imageResolver'
import { traverseHTMLNotes } from './notes'
import {
  blockPropertiesAt,
  bulletDefinitions,
  DEEPEST_LEVEL,
  FIRST_BULLET_LEVEL,
  fontSizeAt,
  type NumberingDefinition,
  type NumberingRequest,
  numberingLevelFor,
  pictureLimitsAt,
  points,
  TITLE_BULLETS,
  titlePropertiesAt,
  wordDocumentStyles,
} from './styles'
import { paragraphOf, runsOf, type TraversalContext } from './traversalContext'

/**
 * One part of a map, or several sheets for one document.
 */
type WordTarget = ExportTarget | readonly SheetView[]

/**
 * Takes the same arguments as buildWordDocument and packs its result into a file.
 */
export async function exportDocxV2AsBlob(...request: Parameters<typeof buildWordDocument>): Promise<Blob> {
  return Packer.toBlob(await buildWordDocument(...request))
}

/**
 * Each sheet is a section. Pictures are asked for one at a time, in the order of the text. Equations whose size the map
 * doesn't tell get their own.
 */
export async function buildWordDocument(
  target: WordTarget,
  getImageInfo: WordImageResolver,
  shownEquationSize: TraversalContext['shownEquationSize'] = () => null,
): Promise<Document> {
  // A copy, so that the shared bullet definitions don't grow with each export. The list fills
  // while paragraphs are made, so the Document has to be built after the last of them.
  const numberings: NumberingDefinition[] = [...bulletDefinitions]
  function registerNumbering(request: NumberingRequest): string {
    // The count of definitions so far keeps references apart: with two in the list, a title gets
    // titleNumbering2 and a notes list right after it notesNumbering3.
    const reference = `${request.type}Numbering${numberings.length}`
    numberings.push({ reference, levels: [numberingLevelFor(request)] })
    return reference
  }

  const sections: { readonly children: Paragraph[] }[] = []
  // Flattening gives one list of parts, whether the target is a single view or an array of sheets.
  for (const part of [target].flat()) {
    const children: Paragraph[] = []
    sections.push({ children })
    const registerParagraph = (paragraph: Paragraph) => void children.push(paragraph)
    const context = { level: 1, getImageInfo, shownEquationSize, registerParagraph, registerNumbering }
    // Only a sheet has a level 0, for its root topic, which gets the style of the document title.
    // A topic exported by itself starts as a heading of level 1.
    if (part instanceof SheetView) await appendParagraphsOfTopic(part.rootTopic, { ...context, level: 0 })
    else if (part instanceof TopicView) await appendParagraphsOfTopic(part, context)
    else {
      appendZoneTitle(part, context)
      await traverseZoneItems(part, new Set(), context)
    }
  }
  return new Document({ sections, styles: wordDocumentStyles, numbering: { config: numberings } })
}

/**
 * However deep the map goes, the level stops at DEEPEST_LEVEL, so topics below it are written as
 * its siblings.
 */
const oneLevelDown = (context: TraversalContext) => ({ ...context, level: Math.min(context.level + 1, DEEPEST_LEVEL) })

/**
 * The same set goes through the whole recursion, while the context is copied with a new level for
 * the items of a nested zone.
 */
async function traverseZoneItems(zone: ZoneView, seen: Set<string>, context: TraversalContext): Promise<void> {
  for (const item of unseenItemsOf(zone, seen)) {
    if (item instanceof TopicView) await appendParagraphsOfTopic(item, context)
    else {
      appendZoneTitle(item, context)
      await traverseZoneItems(item, seen, oneLevelDown(context))
    }
  }
}

/**
 * A zone gives a bare title, without number, bullet or markers.
 */
function appendZoneTitle(zone: ZoneView, { level, registerParagraph }: TraversalContext): void {
  const name = nameOfZone(zone)
  registerParagraph(paragraphOf(titlePropertiesAt(level), name, isFromRight => runsOf(name, isFromRight)))
}

/**
 * Shades the labels themselves; the commas between them get runs without this style.
 */
const labelStyle: IRunOptions = { size: points(12), shading: { type: 'pct5', color: '000000', fill: 'EBEBEB' } }

/** Those of the topic, and then of all below it but callouts. */
async function appendParagraphsOfTopic(topic: TopicView, context: TraversalContext): Promise<void> {
  // Blocks take the level of their topic, so they go with the title above them. The text is there
  // for the reading direction, and what is seen comes from the runs.
  const appendBlock = (...[text, childrenIn]: [string, Parameters<typeof paragraphOf>[2]]) =>
    context.registerParagraph(paragraphOf(blockPropertiesAt(context.level), text, childrenIn))
  const { labels, notes } = topic

  // Paragraphs land in the document in the order they are registered, so each step is awaited
  // before the next one starts.
  context.registerParagraph(await titleParagraphOf(topic, context))
  if (labels.length > 0) {
    appendBlock(labels.join(), isFromRight =>
      labels.flatMap((label, index) => [
        ...runsOf(index > 0 ? ', ' : '', isFromRight),
        ...runsOf(label, isFromRight, labelStyle),
      ]),
    )
  }
  // Null when the topic has no picture or the resolver left it out, and then no empty paragraph
  // remains. A rejected promise ends the whole export.
  const picture = await pictureOf(topic, context)
  if (picture) appendBlock('', () => [picture])
  const { html, text } = notes ?? {}
  // Formatted notes win over plain ones, which become a single paragraph.
  if (html) traverseHTMLNotes(html, context)
  else if (text) appendBlock(text, isFromRight => runsOf(text, isFromRight))

  // Children come before the topics of summaries, all one level down. Walking them in parallel
  // would mix up their paragraphs.
  for (const child of [...outlineChildrenOf(topic), ...topic.summaries.map(summary => summary.asTopic())]) {
    await appendParagraphsOfTopic(child, oneLevelDown(context))
  }
}

async function titleParagraphOf(topic: TopicView, context: TraversalContext): Promise<Paragraph> {
  const { level } = context
  const text = getNumberingTextOfTopic(topic)
  const bullets = level >= FIRST_BULLET_LEVEL ? TITLE_BULLETS : null
  // A numbered topic gets a definition of its own, with its number from the map as the label.
  // Without a number, a title has a bullet from FIRST_BULLET_LEVEL on and no label above that.
  const reference = text ? context.registerNumbering({ type: 'title', level, text }) : bullets

  // Markers are squares with the font size of the title as their side.
  const side = fontSizeAt(level)
  const markers: ImageRun[] = []
  for (const markerId of topic.markers) {
    const image = await context.getImageInfo('marker', markerId, side, side)
    if (image) markers.push(imageRunOf(image, { width: side, height: side }))
  }
  const title = topic.title ?? ''
  // The level has to match the registered one, since a title's definition describes that level
  // alone.
  const numbering = reference ? { reference, level } : undefined
  return paragraphOf({ ...titlePropertiesAt(level), numbering }, title, isFromRight => [
    ...markers,
    ...runsOf(title, isFromRight),
  ])
}

/** In pixels, for pictures of which neither the map nor the picture tells the size. */
const DEFAULT_PICTURE_SIDE = 50

async function pictureOf(topic: TopicView, context: TraversalContext): Promise<ImageRun | null> {
  const { imageSource, imageWidth, imageHeight } = topic
  if (!imageSource) return null
  const image = topic.imageIsMathJaxImage
    ? await equationImageOf(topic, imageSource, context)
    : await context.getImageInfo('zuq', imageSource, imageWidth, imageHeight)
  // Used when the resolver tells no size. Each side falls back by itself: a stored width of 80
  // without a height gives 80 by 50.
  const size = { width: imageWidth ?? DEFAULT_PICTURE_SIDE, height: imageHeight ?? DEFAULT_PICTURE_SIDE }
  return image && imageRunOf(image, fittedToPage(image.size ?? size, context.level))
}

/** Typeset as in the map. The stored picture, which has a frame of white around it, is for what cannot be typeset. */
async function equationImageOf(topic: TopicView, imageSource: string, context: TraversalContext) {
  const { getImageInfo, shownEquationSize } = context
  // The size shown in the map goes before the stored one, and either side may still be null.
  const { width, height } = shownEquationSize(topic.id) ?? { width: topic.imageWidth, height: topic.imageHeight }
  const tex = texOf(topic)
  const typeset = tex && (await getImageInfo('tex', tex, width, height))
  // The placeholder is no picture of the equation, so it isn't embedded when typesetting fails. A
  // topic without TeX leaves an empty value here, which becomes null.
  if (typeset || imageSource === FORMULA_PLACEHOLDER_SOURCE) return typeset || null
  return getImageInfo('base64', imageSource, topic.imageWidth, topic.imageHeight)
}

/**
 * Both sides share one scale, which keeps the proportions: at a scale of 0.5, 1200 by 600 becomes
 * 600 by 300.
 */
function fittedToPage({ width, height }: Size, level: number): Size {
  const scale = fitImageSize(1, width, height, pictureLimitsAt(level))
  return { width: scale * width, height: scale * height }
}

/**
 * Needs a key for each extension that ImageInfo allows, or the lookup below doesn't compile.
 */
const imageTypes = { '.png': 'png', '.jpg': 'jpg', '.gif': 'gif', '.bmp': 'bmp' } as const

const imageRunOf = ({ data, extension }: ImageInfo, transformation: Size) =>
  new ImageRun({ type: imageTypes[extension], data, transformation })
