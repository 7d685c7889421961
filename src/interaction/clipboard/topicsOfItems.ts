import { TopicBuilder } from '../../document/commands/builders/topicBuilder'
import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import { dropTopicLinkPreview, removeTopicsImages } from '../../editing/content/images'
import { type TopicAttributes, topicOf } from '../../editing/context/sheetChanges'
import { attachmentLinkFor } from '../../toolkit/vocabulary/topicContent/links'
import { type FileItem, isImageItem } from './formats/clipboardItems'

// What files and links do to a map, whether they are pasted or dropped.

export function newTopic(attributes: TopicAttributes): TopicBuilder {
  return new TopicBuilder().attrs(attributes)
}

/** A picture is shown. Any other file is attached under its name. */
export function topicForFile(file: FileItem): TopicBuilder {
  const link = attachmentLinkFor(file.resourcePath)
  return newTopic(isImageItem(file) ? { imageSource: link } : { title: file.name, href: link })
}

/** In place of the picture or the card that the topic has. */
export function withImageFile({ id, ownerSheet }: TopicView, { resourcePath }: FileItem): SheetView {
  const topic = topicOf(removeTopicsImages([id], ownerSheet), id)
  const imageSource = attachmentLinkFor(resourcePath)
  return topic ? dropTopicLinkPreview(topic).attrs({ imageSource }).commit().ownerSheet : ownerSheet
}

/** The card of the link before goes with that link. */
export function withLink(topic: TopicView, href: string): SheetView {
  return (topic.href === href ? topic : dropTopicLinkPreview(topic).attrs({ href }).commit()).ownerSheet
}
