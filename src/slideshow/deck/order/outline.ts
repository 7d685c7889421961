import type { SlideContent } from '../../../slides/content/slideContent'
import type { TopicContentProvider } from '../../../slides/content/topicContentProvider'
import { computeTopicLevel, rootTopicIds, siblingNeighbours } from '../../../slides/content/topicRelations'
import type { SlideType } from '../../../slides/records/requests'
import type { DeckPlace } from '../../../slides/records/slide'
import type { LayoutOptions, SlideAlias, SlideAliasKind } from '../../../slides/records/slideAlias'

// A deck is never built as a whole. Each topic has a short outline, and outlines meet through aliases: a link names a
// slide of another outline, and lends the slides beside it the names by which that outline points back.
//
//   parent:   list ─────── (link: startOfTopic A) … (link: endOfTopic A) ─────── list
//             = introOfTopic A                                                   = outroOfTopic A
//   A:        (link: introOfTopic A) ─ topic slide ─ list slides … ─ (link: outroOfTopic A)

/** A slide of an outline, or a link where it has no type. */
export interface SlideSpec {
  readonly type?: SlideType
  readonly alias: SlideAlias
  /** Lent to the slide before this entry, like `previousSlide2`. */
  readonly previousSlide?: SlideAlias
  readonly previousSlide2?: SlideAlias
  /** Lent to the slide after this entry. */
  readonly nextSlide?: SlideAlias
  readonly layoutOptions?: LayoutOptions
}

export function aliasOf(kind: SlideAliasKind, topicId: string, index?: number): SlideAlias {
  return index === undefined ? { kind, topicId } : { kind, topicId, index }
}

export function generateSlideSpecsForTopic(content: SlideContent): SlideSpec[] {
  const { topic, topicLevel, siblingTopics } = content
  const own = (kind: SlideAliasKind) => aliasOf(kind, topic.id)
  const body: SlideSpec[] = [
    { type: 'topic', alias: own('startOfTopic'), previousSlide: own('introOfTopic') },
    ...generateListSlideSpecs(content),
  ]
  const outro: SlideSpec = { alias: own('outroOfTopic'), previousSlide: own('endOfTopic') }
  if (topicLevel === 'mainTopic' || topicLevel === 'subtopic') return [{ alias: own('introOfTopic') }, ...body, outro]
  if (topicLevel === 'summaryTopic') {
    return [
      { alias: own('introOfSummary') },
      { type: 'summary', alias: own('startOfSummary') },
      ...body,
      { ...outro, type: 'summary' },
      { alias: own('outroOfSummary'), previousSlide: own('endOfSummary') },
    ]
  }
  const rootIds = siblingTopics.map(({ id }) => id)
  const { previousSiblingTopicId: before, nextSiblingTopicId: after } = siblingNeighbours(topic.id, rootIds)
  const opening: SlideSpec[] =
    topicLevel === 'floatingTopic' && before !== null
      ? [{ alias: aliasOf('endOfTopic', before), nextSlide: aliasOf('outroOfTopic', before) }]
      : []
  const closing: SlideSpec =
    after === null
      ? { ...outro, type: 'epilogue' }
      : { ...outro, alias: aliasOf('startOfTopic', after), previousSlide2: aliasOf('introOfTopic', after) }
  return [...opening, ...body, closing]
}

export function generateListSlideSpecs(content: SlideContent): SlideSpec[] {
  const { topic, subtopics, computedListSlideDelivery: delivery } = content
  const count = subtopics.length
  const specs: SlideSpec[] = []
  let listIndex = 0
  const addList = (layoutOptions: LayoutOptions) =>
    specs.push({ type: 'list', alias: aliasOf('listOfTopic', topic.id, listIndex++), layoutOptions })
  const addVisit = (visited: 'Topic' | 'Summary', id: string) =>
    specs.push(
      { alias: aliasOf(`startOf${visited}`, id), previousSlide: aliasOf(`introOf${visited}`, id) },
      { alias: aliasOf(`endOf${visited}`, id), nextSlide: aliasOf(`outroOf${visited}`, id) },
    )

  if (count === 0) return specs
  if (delivery === 'one-by-one') for (let k = 0; k < count; k++) addList({ numberOfVisibleTopics: k })
  else if (delivery === 'one-by-one-drill-in') addList({ numberOfVisibleTopics: 0 })
  else addList({ numberOfVisibleTopics: count, numberOfVisitedTopics: 0, inSlideScroll: true })

  const narrowestFirst = [...(topic.summaries ?? [])].sort((a, b) => b.startIndex - a.startIndex)
  subtopics.forEach(({ id }, k) => {
    const options =
      delivery === 'one-by-one-drill-in'
        ? { numberOfVisibleTopics: k }
        : { numberOfVisibleTopics: count, numberOfVisitedTopics: k }
    addList(options)
    addVisit('Topic', id)
    for (const summary of narrowestFirst.filter(({ endIndex }) => endIndex === k)) {
      addList(options)
      addVisit('Summary', summary.topicId)
    }
    addList(options)
  })
  return specs
}

/** The place of the slide that an entry stands for, from its neighbours in the outline. */
export function deckPlaceOf(spec: SlideSpec, previous?: SlideSpec, next?: SlideSpec): DeckPlace {
  const aliases = [spec.alias, previous?.nextSlide, next?.previousSlide, next?.previousSlide2]
  return {
    aliases: aliases.filter(alias => alias !== undefined),
    ...(previous && { previousSlide: previous.alias }),
    ...(next && { nextSlide: next.alias }),
  }
}

/** The topic whose outline has the slide of that alias. */
export function generatingTopicOfAlias({ kind, topicId }: SlideAlias, provider: TopicContentProvider): string | null {
  if (kind === 'introOfSummary' || kind === 'outroOfSummary') return provider.getParentTopicId(topicId)
  if (kind !== 'introOfTopic' && kind !== 'outroOfTopic') return topicId
  switch (computeTopicLevel(topicId, provider)) {
    case 'summaryTopic':
      return topicId
    case 'centralTopic':
    case 'floatingTopic': {
      const { previousSiblingTopicId, nextSiblingTopicId } = siblingNeighbours(topicId, rootTopicIds(provider))
      // A root that nothing follows has the closing slide, also when the deck started somewhere below it.
      return kind === 'introOfTopic' ? previousSiblingTopicId : (nextSiblingTopicId ?? topicId)
    }
    default:
      return provider.getParentTopicId(topicId)
  }
}
