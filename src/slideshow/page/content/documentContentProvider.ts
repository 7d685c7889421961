import { leadsOutOfArchive } from '../../../document/archive/entryPaths'
import type { TopicView } from '../../../document/views/topicView'
import type { TopicAttributes, TopicContentProvider, TopicImage } from '../../../slides/content/topicContentProvider'
import { readSlideSettings } from '../../../toolkit/vocabulary/topicContent/slideSettings'
import type { PresentationDocument } from './documentLoading'
import { equationTextOf, renderEquationImage } from './equationImage'
import { resolveImageSource, withLoadedPictures } from './pictureSources'

/** The attached topics and summaries of a document as slides see them: no floating topics, markers or callouts. */
export function makeDocumentContentProvider(
  loaded: PresentationDocument,
  startingTopicId: string,
): TopicContentProvider {
  const topicOf = (id: string) => loaded.document.query({ id })?.asTopic()
  // Each sibling's slides ask for all the others, equations and all.
  const attributesById = new Map<string, TopicAttributes | null>()
  return {
    getStartingTopicId: () => startingTopicId,
    getTopicAttributes(id) {
      if (!attributesById.has(id)) {
        const topic = topicOf(id)
        attributesById.set(id, topic ? attributesOf(topic, loaded) : null)
      }
      return attributesById.get(id) ?? null
    },
    getSubtopics: id => topicOf(id)?.children.map(child => child.id) ?? [],
    getParentTopicId(id) {
      const topic = topicOf(id)
      return topic && leadsDownTo(topic) ? (topic.parentTopic?.id ?? null) : null
    },
  }
}

/** The slides of its parent lead to no floating topic and no callout: a talk that starts at one has it as its root. */
const leadsDownTo = ({ topicType }: TopicView) => topicType === 'attached' || topicType === 'summary'

function attributesOf(topic: TopicView, loaded: PresentationDocument): TopicAttributes {
  const { id, title, labels, notes, href } = topic
  return {
    id,
    title: title ?? '',
    labels,
    note: {
      plainText: notes?.text ?? undefined,
      // Only its own slides ask, by which time more of its pictures may have loaded.
      get html() {
        return notes?.html ? withLoadedPictures(notes.html, loaded.imageSizes) : undefined
      },
    },
    image: topicImageAttributes(topic, loaded),
    summaries: topic.summaries.map(summary => ({
      topicId: summary.topic.id,
      startIndex: summary.rangeStart,
      endIndex: summary.rangeEnd,
    })),
    hyperlink: href ? { href, type: 'webpage' } : null,
    summarySlide: 'show',
    ...readSlideSettings(topic),
  }
}

const UNKNOWN_IMAGE_SIZE = { width: 20, height: 20 }

/** An equation goes before the topic's picture. */
function topicImageAttributes(topic: TopicView, { imageSizes }: PresentationDocument): TopicImage | null {
  const tex = equationTextOf(topic)
  const equation = tex ? renderEquationImage(tex) : null
  if (equation || !topic.imageSource || leadsOutOfArchive(topic.imageSource)) return equation
  const source = resolveImageSource(topic.imageSource)
  const size = imageSizes.get(source)
  return size === null ? null : { source, size: size ?? UNKNOWN_IMAGE_SIZE }
}
