import type { Point } from '../../basics/geometry/point'
import { RectSide } from '../../basics/geometry/rectSide'
import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import { removeTopicsImages, setTopicImageAttributes, topicImageAttributesOf } from '../content/images'
import { topicOf, updateTopics } from '../context/sheetChanges'

/** The sheet with a picture in another place, and the topic that has it now. */
export interface MovedImage {
  readonly sheet: SheetView
  readonly topicId: string
}

/** To another side of its own topic, or onto another topic, whose own picture it replaces. */
export function moveImageToTopic(source: TopicView, topicId: string, imagePlacement: RectSide): MovedImage {
  const { ownerSheet: sheet } = source
  const isOwnTopic = topicId === source.id
  const staysInPlace = isOwnTopic && imagePlacement === (source.imagePlacement ?? RectSide.Top)
  if (staysInPlace || !topicOf(sheet, topicId)) return { sheet, topicId }
  const placed = updateTopics(sheet, [topicId], { imagePlacement })
  return isOwnTopic ? { sheet: placed, topicId } : handOverImage(placed, source, topicId)
}

/** Into a new floating topic without a title. */
export function detachImage(source: TopicView, position: Point): MovedImage {
  const { ownerSheet: sheet } = source
  const topic = sheet.Topic().attrs({ position })
  return handOverImage(sheet.rootTopic.asMutable().addDetachedChildren([topic]).commit().ownerSheet, source, topic.id)
}

function handOverImage(sheet: SheetView, source: TopicView, topicId: string): MovedImage {
  const withImage = setTopicImageAttributes(sheet, topicId, topicImageAttributesOf(source))
  return { sheet: removeTopicsImages([source.id], withImage), topicId }
}
