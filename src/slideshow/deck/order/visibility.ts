import type { SlideContent } from '../../../slides/content/slideContent'
import { chooseSlideLayout, listLayoutHeadVariant } from '../../../slides/layouts/chooseSlideLayout'
import { isContentFeatureCoveredBy, type Slide } from '../../../slides/records/slide'
import type { SlideVisibility } from '../../../toolkit/vocabulary/topicContent/slideSettings'
import { aliasOf } from './outline'
import type { SlideLookups } from './slideDeck'
import { findAlias, isIntroListSlide, isLastOutroListSlide, isOutroListSlide, slidesAlong } from './slideLinks'

export interface VisibilityOptions {
  /** Answers what would hold if the user had made no choice for this slide. */
  readonly ignoresUserValue?: boolean
}

/** A deck has more slides than an audience sees: those that would only repeat the one before are skipped. */
export function computeSlideVisibility(
  slide: Slide,
  deck: SlideLookups,
  { ignoresUserValue = false }: VisibilityOptions = {},
): SlideVisibility {
  const content = deck.getSlideContent(slide.topicId)
  if (!content) return 'skip'
  const choices = ignoresUserValue ? null : content.topic
  switch (slide.type) {
    case 'topic':
      return visibilityIn(choices?.topicSlide) ?? (isTopicSlideShown(slide, content, deck) ? 'show' : 'skip')
    case 'list':
      return choices?.listSlides !== 'skip' && isListSlideShown(slide, content, deck) ? 'show' : 'skip'
    case 'summary':
      return visibilityIn(choices?.summarySlide) ?? 'show'
    case 'epilogue':
      return 'show'
  }
}

export function isSlideSkipped(slide: Slide, deck: SlideLookups, options?: VisibilityOptions): boolean {
  return computeSlideVisibility(slide, deck, options) === 'skip'
}

/** Whatever else a provider may hand in counts as no choice. */
function visibilityIn(choice: unknown): SlideVisibility | null {
  return choice === 'show' || choice === 'skip' ? choice : null
}

function isTopicSlideShown(slide: Slide, content: SlideContent, deck: SlideLookups): boolean {
  return isInSingleChildChain(slide, deck) || isShownByLevel(slide, deck) || isShownByFeatures(slide, content, deck)
}

function isShownByLevel({ topicLevel, parentTopicId }: Slide, deck: SlideLookups): boolean {
  if (topicLevel !== 'mainTopic') return topicLevel === 'centralTopic' || topicLevel === 'floatingTopic'
  // Below a timeline or a fishbone, the head slide takes the part of the topic slide.
  const parent = parentTopicId === null ? null : deck.getSlideContent(parentTopicId)
  return !parent || listLayoutHeadVariant(chooseSlideLayout('list', parent)) === null
}

/** Whether the slide has something that the audience hasn't seen on the slide before it. */
function isShownByFeatures(slide: Slide, { topic }: SlideContent, deck: SlideLookups): boolean {
  const intro = deck.getSlideByAlias(aliasOf('introOfTopic', topic.id))
  if (!intro || intro === slide) return true
  if (deck.getSlideContent(intro.topicId)?.topic.listSlides === 'skip') return true
  const followsSummary = slide.previousSlide?.kind === 'startOfSummary' && slide.previousSlide.topicId === topic.id
  if (followsSummary && topic.summarySlide === 'skip') return true
  const seen = intro.contentFeatures ?? []
  return (slide.contentFeatures ?? []).some(feature => !seen.some(other => isContentFeatureCoveredBy(feature, other)))
}

function isListSlideShown(slide: Slide, content: SlideContent, deck: SlideLookups): boolean {
  if (isInSingleChildChain(slide, deck)) return false
  const drillsIn = content.computedListSlideDelivery === 'one-by-one-drill-in'
  if (!drillsIn && isIntroListSlide(slide) && !hasShownSlideUpToOutro(slide, deck)) return false
  if (!isOutroListSlide(slide) || hasShownSlideBackToIntro(slide, deck)) return true
  // A list that was left for one of its subtopics shows once more at its end.
  const wasLeftFor = (id: string) => {
    const intro = deck.getSlideByAlias(aliasOf('introOfTopic', id))
    return intro !== null && hasShownSlideUpToOutro(intro, deck)
  }
  return !drillsIn && isLastOutroListSlide(slide) && slide.subtopics.slice(0, -1).some(wasLeftFor)
}

const CHAIN_LENGTH = 3

/** A chain of only children is told by topic slides alone. */
export function isInSingleChildChain({ topicId, parentTopicId }: Slide, deck: SlideLookups): boolean {
  const countLinks = (firstId: string | null, nextIdOf: (content: SlideContent) => string | undefined) => {
    let count = 0
    for (let id = firstId; id !== null && count < CHAIN_LENGTH; count++) {
      const content = deck.getSlideContent(id)
      if (content?.subtopics.length !== 1) break
      id = nextIdOf(content) ?? null
    }
    return count
  }
  const above = countLinks(parentTopicId, ({ parentTopic }) => parentTopic?.id)
  const below = countLinks(topicId, ({ subtopics }) => subtopics[0]?.id)
  return above + below >= CHAIN_LENGTH
}

/** Whether the subtopic that an intro list slide leads into shows a slide of its own. */
export function hasShownSlideBeforeOutro(intro: Slide, deck: SlideLookups): boolean {
  return walkThroughSubtopic(intro, deck, 'nextSlide') === 'shown'
}

/** The same, or a summary follows that subtopic. */
function hasShownSlideUpToOutro(intro: Slide, deck: SlideLookups): boolean {
  const end = walkThroughSubtopic(intro, deck, 'nextSlide')
  return end === 'shown' || (end !== null && findAlias(end, 'introOfSummary') !== undefined)
}

function hasShownSlideBackToIntro(outro: Slide, deck: SlideLookups): boolean {
  return walkThroughSubtopic(outro, deck, 'previousSlide') === 'shown'
}

const WALK_ENDS = {
  nextSlide: ['introOfTopic', 'outroOfTopic'],
  previousSlide: ['outroOfTopic', 'introOfTopic'],
} as const

/** From the list slide on one side of a subtopic to that on the other, which is the answer when all between is skipped. */
function walkThroughSubtopic(
  from: Slide,
  deck: SlideLookups,
  direction: keyof typeof WALK_ENDS,
): 'shown' | Slide | null {
  const [nearKind, farKind] = WALK_ENDS[direction]
  const subtopicId = findAlias(from, nearKind)?.topicId
  if (subtopicId === undefined) return null
  for (const slide of slidesAlong(deck, from, direction)) {
    if (findAlias(slide, farKind, subtopicId)) return slide
    if (!isSlideSkipped(slide, deck)) return 'shown'
  }
  return null
}
