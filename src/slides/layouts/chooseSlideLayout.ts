import { isLyricListAvailable, type ListSlideDelivery } from '../../toolkit/vocabulary/topicContent/slideSettings'
import { hasPicture } from '../boxes/pictures'
import type { SlideContent } from '../content/slideContent'
import type { TopicAttributes } from '../content/topicContentProvider'
import type { TopicLevel } from '../content/topicRelations'
import type { SlideLayoutId } from '../records/layoutIds'
import type { SlideType } from '../records/requests'
import { SLIDE_LAYOUTS } from './slideLayouts'

/** The slide's size plays no part here; it may choose among the layout's variants. */
export function chooseSlideLayout(
  type: SlideType,
  content: SlideContent,
  { ignoresUserValue = false } = {},
): SlideLayoutId {
  switch (type) {
    case 'topic':
      return hasPicture(content.topic) ? 'image-topic-slide' : 'topic-slide'
    case 'list':
      return chooseListSlideLayout(content, ignoresUserValue)
    case 'summary':
      return 'summary'
    case 'epilogue':
      return 'topic-slide'
  }
}

function chooseListSlideLayout(content: SlideContent, ignoresUserValue: boolean): SlideLayoutId {
  const { topic, topicLevel, parentTopic, subtopics, computedListSlideDelivery } = content
  const choiceOf = ({ listSlideLayout }: TopicAttributes) => (ignoresUserValue ? null : listSlideLayout)

  const isOnParentsList = topicLevel !== 'floatingTopic' && topicLevel !== 'summaryTopic'
  if (parentTopic && parentTopic.listSlides !== 'skip' && isOnParentsList) {
    const head = listLayoutHeadVariant(choiceOf(parentTopic) ?? parentTopic.preferredDefaultListSlideLayout)
    if (head) return head
  }
  const chosen = choiceOf(topic)
  if (chosen && Object.hasOwn(SLIDE_LAYOUTS, chosen) && SLIDE_LAYOUTS[chosen].isEligibleFor('list', content)) {
    return chosen
  }
  return defaultListSlideLayout(computedListSlideDelivery, topic, topicLevel, subtopics)
}

const LONGEST_BRACE_LIST_TITLE = 24

/**
 * What a talk shows for a topic without a choice. The editor's panel goes by a simpler rule,
 * `computeDefaultListSlideLayoutId` in editing/properties/computers/slides.ts: the two can differ.
 */
export function defaultListSlideLayout(
  delivery: ListSlideDelivery,
  topic: TopicAttributes,
  level: TopicLevel,
  subtopics: readonly TopicAttributes[],
): SlideLayoutId {
  if (topic.preferredDefaultListSlideLayout) return topic.preferredDefaultListSlideLayout
  const hasShortTitles = [topic, ...subtopics].every(({ title }) => title.length <= LONGEST_BRACE_LIST_TITLE)
  if (level === 'centralTopic' || (level === 'mainTopic' && subtopics.length > 1 && hasShortTitles)) return 'brace-list'
  return isLyricListAvailable(delivery) ? 'lyric-list' : 'bullet-list'
}

/** The layout that the entries of a timeline or a fishbone give their own lists, whatever was chosen for those. */
export function listLayoutHeadVariant(layout: SlideLayoutId | undefined): SlideLayoutId | null {
  if (layout === 'timeline') return 'timeline-head'
  return layout === 'fishbone' ? 'fishbone-head' : null
}
