import type { TopicBuilder } from '../../document/commands/builders/topicBuilder'
import { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import type { ClipboardItem } from '../../editing/context/clipboardItem'
import { updateTopics } from '../../editing/context/sheetChanges'
import { addChildTopics } from '../../editing/topics/insertedTopics'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { spansWithStyleAttributes } from '../../layout/style/text/textStyles'
import { isBrainstormingOrLeafGrid } from '../../structures/grid/gridTopics'
import { normalizeLineBreaks } from '../../toolkit/text/textSpan'
import { isAttachmentLink, isFileLink } from '../../toolkit/vocabulary/topicContent/links'
import { fileItemsOf, isImageItem, plainTextsOfItems, urlsOfUriList } from '../clipboard/formats/clipboardItems'
import { topicTreeFromIndentedText } from '../clipboard/formats/indentedText'
import { topicBuildersFromOutline } from '../clipboard/formats/outline'
import { richTextSpansFromClipboard } from '../clipboard/formats/richTextFragments'
import { newTopic, topicForFile, withImageFile, withLink } from '../clipboard/topicsOfItems'

// A drag carries files, or mostly one thing in several forms. So only the items of the first kind that it has are taken:
// files, links, links to files, texts.

type Items = readonly ClipboardItem[]

/** The topics that the items become between others, or on the blank map. */
export function topicsFromDropItems(items: Items): readonly TopicBuilder[] {
  const kinds = [
    () => fileItemsOf(items).map(file => topicForFile(file).attrs({ title: file.name })),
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

/** Answers the sheet with the changed topic, or topics for its children: none when the items hold nothing of its kind. */
type DropConverter = (items: Items, topic: TopicView, figure?: TopicFigure) => SheetView | readonly TopicBuilder[]

const dropFilesOnTopic: DropConverter = (items, topic) => {
  const files = fileItemsOf(items)
  const only = onlyOf(files)
  return only && isImageItem(only) ? withImageFile(topic, only) : files.map(topicForFile)
}

const dropUriListOnTopic: DropConverter = (items, topic) =>
  dropLinksOnTopic(
    urlsOfUriList(items).map(href => ({ href })),
    topic,
  )

const dropFileLinksOnTopic: DropConverter = (items, topic) =>
  dropLinksOnTopic(
    fileLinksOf(items).flatMap(({ url, name }) => (url && isFileLink(url) ? { href: url, title: name } : [])),
    topic,
  )

/** A link in the place of an attachment would lose the file. */
function dropLinksOnTopic(links: readonly { readonly href: string; readonly title?: string }[], topic: TopicView) {
  const only = onlyOf(links)
  return only && !isAttachmentLink(topic.href) ? withLink(topic, only.href) : links.map(newTopic)
}

/** On a brainstorming board each text is a note, with all its lines. */
const dropTextOnGridTopic: DropConverter = (items, _topic, figure) =>
  figure && isBrainstormingOrLeafGrid(figure)
    ? plainTextsOfItems(items).map(text => newTopic({ title: normalizeLineBreaks(text) }))
    : []

const dropTextOnTopic: DropConverter = (items, topic) => {
  const text = onlyOf(plainTextsOfItems(items))
  if (text === undefined) return topicsFromTextItems(items)
  const title = normalizeLineBreaks(text)
  const attributedTitle = spansWithStyleAttributes(richTextSpansFromClipboard(title, items))
  return updateTopics(topic.ownerSheet, [topic.id], { title, attributedTitle, titleUnedited: null })
}

const converters = [dropFilesOnTopic, dropUriListOnTopic, dropFileLinksOnTopic, dropTextOnGridTopic, dropTextOnTopic]

/** A single picture, link or text changes the topic itself. Several, and other files, become its children. */
export function dropItemsOnTopic(items: Items, topic: TopicView, sheetFigure: SheetFigure): SheetView | null {
  for (const convert of converters) {
    const result = convert(items, topic, sheetFigure.topicFigureByTopicId.get(topic.id))
    if (result instanceof SheetView) return result
    if (result.length > 0) return addChildTopics(topic, result, sheetFigure)
  }
  return null
}

function topicsFromTextItems(items: Items): TopicBuilder[] {
  return plainTextsOfItems(items).flatMap(text =>
    topicBuildersFromOutline(topicTreeFromIndentedText(richTextSpansFromClipboard(text, items))),
  )
}

const fileLinksOf = (items: Items) => items.filter(({ kind }) => kind === 'file-link')
const onlyOf = <Member>(list: readonly Member[]) => (list.length === 1 ? list[0] : undefined)
