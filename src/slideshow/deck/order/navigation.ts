import type { TransitionRequest } from '../../../slides/records/requests'
import type { Slide } from '../../../slides/records/slide'
import type { SlideAliasKind } from '../../../slides/records/slideAlias'
import { aliasOf } from './outline'
import type { SlideLookups } from './slideDeck'
import {
  findAlias,
  isIntroListSlide,
  isLastOutroListSlide,
  isOutroListSlide,
  type LinkDirection,
  linkedSlide,
  slidesAlong,
} from './slideLinks'
import { isSlideSkipped } from './visibility'

/** The starting slide when none is current; null at the end of the deck. */
export function nextShownSlide(deck: SlideLookups, current: Slide | null): Slide | null {
  return current ? firstShownSlideAlong(deck, current, 'nextSlide') : deck.getStartingSlide()
}

/** At the beginning of the deck, the current slide itself. */
export function previousShownSlide(deck: SlideLookups, current: Slide | null): Slide | null {
  return current && (firstShownSlideAlong(deck, current, 'previousSlide') ?? current)
}

function firstShownSlideAlong(deck: SlideLookups, from: Slide, direction: LinkDirection): Slide | null {
  for (const slide of slidesAlong(deck, from, direction)) if (!isSlideSkipped(slide, deck)) return slide
  return null
}

/** The slide before all those of the topic, which by default is the current slide's. It may be a skipped one. */
export function fastBackwardTarget(deck: SlideLookups, current: Slide | null, topicId?: string): Slide | null {
  const before = current?.type === 'summary' ? 'introOfSummary' : 'introOfTopic'
  return slideOfTopic(deck, [before, 'startOfTopic'], topicId ?? current?.topicId) ?? current
}

/** The slide after all those of the topic. */
export function fastForwardTarget(deck: SlideLookups, current: Slide | null, topicId?: string): Slide | null {
  const after = current?.type === 'summary' ? 'outroOfSummary' : 'outroOfTopic'
  return slideOfTopic(deck, [after, 'endOfTopic'], topicId ?? current?.topicId) ?? current
}

/** The slide of the first of the kinds that the topic has. */
function slideOfTopic(deck: SlideLookups, kinds: readonly SlideAliasKind[], topicId?: string): Slide | null {
  if (topicId === undefined) return null
  return kinds.reduce<Slide | null>((found, kind) => found ?? deck.getSlideByAlias(aliasOf(kind, topicId)), null)
}

export function resolvePresentTarget(
  deck: SlideLookups,
  current: Slide | null,
  { topicId, slideType, viaIntro }: Extract<TransitionRequest, { kind: 'present' }>,
): Slide | null {
  const wantedSlide = () => {
    if (topicId === undefined) return null
    if (slideType === 'list') return deck.getSlideByAlias(aliasOf('listOfTopic', topicId, 0))
    if (slideType === 'summary') return deck.getSlideByAlias(aliasOf('startOfSummary', topicId))
    const intro = viaIntro ? deck.getSlideByAlias(aliasOf('introOfTopic', topicId)) : null
    return intro === current ? null : intro
  }
  return wantedSlide() ?? deck.getStartingSlide(topicId) ?? current
}

export function goesBackward({ kind }: TransitionRequest): boolean {
  return kind === 'backward' || kind === 'fastBackward'
}

/** Whether the slide, just reached by the request, is only a step on the way, from which the deck moves on by itself. */
export function shouldAutoTransition(request: TransitionRequest, slide: Slide, deck: SlideLookups): boolean {
  const delivery = deck.getSlideContent(slide.topicId)?.computedListSlideDelivery
  if (!delivery) return false
  const isBetweenSubtopics = isOutroListSlide(slide) && !isLastOutroListSlide(slide)
  if (isBetweenSubtopics && linkedSlide(deck, slide, 'nextSlide')?.type === slide.type) return true
  const drillsIn = delivery === 'one-by-one-drill-in'
  if (drillsIn && findAlias(slide, 'listOfTopic')?.index === 0) return true
  if (goesBackward(request)) return false
  return (!drillsIn && isIntroListSlide(slide)) || (slide.type === 'summary' && !!findAlias(slide, 'outroOfTopic'))
}
