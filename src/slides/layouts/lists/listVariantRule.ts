import { hasPicture, type PicturedTopic } from '../../boxes/pictures'
import type { SlideContent } from '../../content/slideContent'
import type { TopicAttributes } from '../../content/topicContentProvider'
import type { SlideLayoutVariantId } from '../../records/layoutIds'

/** A topic that is only a picture. */
export function isImageable(topic: TopicAttributes): topic is PicturedTopic {
  return topic.title === '' && hasPicture(topic)
}

export function isImageableTopic({ topic }: SlideContent): boolean {
  return isImageable(topic)
}

export function areAllSubtopicsImageable({ subtopics }: SlideContent): boolean {
  return subtopics.every(isImageable)
}

/** The variant that takes over from a list of titles when there are pictures in their place, or only one subtopic. */
export function specialListVariant(content: SlideContent): SlideLayoutVariantId | null {
  const hasOneChild = content.subtopics.length === 1
  const childrenArePictures = areAllSubtopicsImageable(content)
  if (isImageableTopic(content)) {
    if (childrenArePictures) return 'imageable-list-slide'
    return hasOneChild ? 'only-child-imageable-parent' : 'imageable-parent-slide'
  }
  if (childrenArePictures) return hasOneChild ? 'only-imageable-child' : 'imageable-children-slide'
  return hasOneChild ? 'only-child' : null
}
