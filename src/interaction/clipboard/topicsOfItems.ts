import { TopicBuilder } from '../../document/commands/builders/topicBuilder'
import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import { dropTopicLinkPreview, removeTopicsImages } from '../../editing/content/images'
import { type TopicAttributes, topicOf } from '../../editing/context/sheetChanges'
import { attachmentLinkFor } from '../../toolkit/vocabulary/topicContent/links'
import { type FileItem, isImageItem } from './formats/clipboardItems'

// What files and links do to a map, whether they are pasted or dropped, or come from the assistant.

export function newTopic(attributes: TopicAttributes): TopicBuilder {
  return new TopicBuilder().attrs(attributes)
}

/** A picture is shown. Any other file is attached under its name. */
export function topicForFile(file: FileItem): TopicBuilder {
  const link = attachmentLinkFor(file.resourcePath)
  return newTopic(isImageItem(file) ? { imageSource: link } : { title: file.name, href: link })
}

export function withImageFile(topic: TopicView, { resourcePath }: FileItem): SheetView {
  return withImage(topic, attachmentLinkFor(resourcePath))
}

/** In place of the picture or the card that the topic has. */
export function withImage({ id, ownerSheet }: TopicView, imageSource: string): SheetView {
  const topic = topicOf(removeTopicsImages([id], ownerSheet), id)
  return topic ? dropTopicLinkPreview(topic).attrs({ imageSource }).commit().ownerSheet : ownerSheet
}

/** The card of the link before goes with that link. */
export function withLink(topic: TopicView, href: string): SheetView {
  return (topic.href === href ? topic : dropTopicLinkPreview(topic).attrs({ href }).commit()).ownerSheet
}
