import type { TopicBuilder } from '../../document/commands/builders/topicBuilder'
import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import type { ClipboardItem } from '../../editing/context/clipboardItem'
import { firstNonNullFrom } from '../../editing/context/executor'
import { updateTopics } from '../../editing/context/sheetChanges'
import { appendChildTopics } from '../../editing/topics/insertedTopics'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { spansWithStyleAttributes } from '../../layout/style/text/textStyles'
import { isBrainstormingOrLeafGrid } from '../../structures/grid/gridTopics'
import { normalizeLineBreaks } from '../../toolkit/text/textSpan'
import { isAttachmentLink, isFileLink } from '../../toolkit/vocabulary/topicContent/links'
import { fileItemsOf, isImageItem, plainTextsOfItems, urlsOfUriList } from '../clipboard/formats/clipboardItems'
import { topicTreeFromIndentedText } from '../clipboard/formats/indentedText'
import { topicBuildersFromOutline } from '../clipboard/formats/outline'
import { richTextSpansFromClipboard } from '../clipboard/formats/richTextFragments'
import { newTopic, topicForFile, withImageFile, withLink } from '../clipboard/topicsOfItems'

// A drag mostly carries one thing in several forms. So only the items of the first kind that it has are taken:
// pictures, other files, links, links to files, texts.

type Items = readonly ClipboardItem[]

/** The topics that the items become between others, or on the blank map. */
export function topicsFromDropItems(items: Items): readonly TopicBuilder[] {
  const kinds = [
    () => imageFilesOf(items).map(file => topicForFile(file).attrs({ title: file.name })),
    () => fileItemsOf(items).map(topicForFile),
    () => urlsOfUriList(items).map(url => newTopic({ href: url, title: url })),
    () => fileLinksOf(items).map(({ url, name }) => newTopic({ href: url, title: name })),
    () => topicsFromTextItems(items),
  ]
  for (const topicsOfKind of kinds) {
    const topics = topicsOfKind()
    if (topics.length > 0) return topics
  }
  return []
}

/** Answers the changed sheet; null when the items hold nothing of its kind. */
type DropConverter = (items: Items, topic: TopicView, sheetFigure: SheetFigure) => SheetView | null

const dropImageFilesOnTopic: DropConverter = (items, topic, sheetFigure) => {
  const images = imageFilesOf(items)
  const only = onlyOf(images)
  return only ? withImageFile(topic, only) : withChildren(topic, images.map(topicForFile), sheetFigure)
}

const dropFilesOnTopic: DropConverter = (items, topic, sheetFigure) =>
  withChildren(topic, fileItemsOf(items).map(topicForFile), sheetFigure)

const dropUriListOnTopic: DropConverter = (items, topic, sheetFigure) =>
  withLinks(
    topic,
    urlsOfUriList(items).map(href => ({ href })),
    sheetFigure,
  )

const dropFileLinksOnTopic: DropConverter = (items, topic, sheetFigure) =>
  withLinks(
    topic,
    fileLinksOf(items).flatMap(({ url, name }) => (url && isFileLink(url) ? { href: url, title: name } : [])),
    sheetFigure,
  )

/** On a brainstorming board each text is a note, with all its lines. */
const dropTextOnGridTopic: DropConverter = (items, topic, sheetFigure) => {
  const figure = sheetFigure.topicFigureByTopicId.get(topic.id)
  if (!figure || !isBrainstormingOrLeafGrid(figure)) return null
  return withChildren(
    topic,
    plainTextsOfItems(items).map(text => newTopic({ title: normalizeLineBreaks(text) })),
    sheetFigure,
  )
}

const dropTextOnTopic: DropConverter = (items, topic, sheetFigure) => {
  const text = onlyOf(plainTextsOfItems(items))
  if (text === undefined) return withChildren(topic, topicsFromTextItems(items), sheetFigure)
  const title = normalizeLineBreaks(text)
  const attributedTitle = spansWithStyleAttributes(richTextSpansFromClipboard(title, items))
  return updateTopics(topic.ownerSheet, [topic.id], { title, attributedTitle, titleUnedited: null })
}

/** A single picture, link or text changes the topic itself. Several, and other files, become its children. */
export const dropItemsOnTopic: DropConverter = firstNonNullFrom([
  dropImageFilesOnTopic,
  dropFilesOnTopic,
  dropUriListOnTopic,
  dropFileLinksOnTopic,
  dropTextOnGridTopic,
  dropTextOnTopic,
])

/** A link in the place of an attachment would lose the file. */
function withLinks(
  topic: TopicView,
  links: readonly { readonly href: string; readonly title?: string }[],
  sheetFigure: SheetFigure,
) {
  const only = onlyOf(links)
  return only && !isAttachmentLink(topic.href)
    ? withLink(topic, only.href)
    : withChildren(topic, links.map(newTopic), sheetFigure)
}

function withChildren(topic: TopicView, topics: readonly TopicBuilder[], sheetFigure: SheetFigure): SheetView | null {
  return topics.length > 0 ? appendChildTopics(topic, topics, sheetFigure) : null
}

function topicsFromTextItems(items: Items): TopicBuilder[] {
  return plainTextsOfItems(items).flatMap(text =>
    topicBuildersFromOutline(topicTreeFromIndentedText(richTextSpansFromClipboard(text, items))),
  )
}

const imageFilesOf = (items: Items) => fileItemsOf(items).filter(isImageItem)
const fileLinksOf = (items: Items) => items.filter(({ kind }) => kind === 'file-link')
const onlyOf = <Member>(list: readonly Member[]) => (list.length === 1 ? list[0] : undefined)
