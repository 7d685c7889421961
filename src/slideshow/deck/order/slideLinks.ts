import type { Slide } from '../../../slides/records/slide'
import type { SlideAlias, SlideAliasKind } from '../../../slides/records/slideAlias'
import type { SlideLookups } from './slideDeck'

export type LinkDirection = 'nextSlide' | 'previousSlide'

/** The slides after or before the given one, skipped ones too. Each is made only when the walk gets there. */
export function* slidesAlong(deck: SlideLookups, from: Slide, direction: LinkDirection): Generator<Slide> {
  for (let slide = linkedSlide(deck, from, direction); slide; slide = linkedSlide(deck, slide, direction)) yield slide
}

export function linkedSlide(deck: SlideLookups, from: Slide, direction: LinkDirection): Slide | null {
  const alias = from[direction]
  return alias ? deck.getSlideByAlias(alias) : null
}

/** The slide's first alias of that kind; of that topic, where one is given. */
export function findAlias(slide: Slide, kind: SlideAliasKind, topicId?: string): SlideAlias | undefined {
  return slide.aliases?.find(alias => alias.kind === kind && (topicId === undefined || alias.topicId === topicId))
}

/** The list slide that leads into a subtopic. */
export function isIntroListSlide(slide: Slide): boolean {
  return slide.type === 'list' && findAlias(slide, 'introOfTopic') !== undefined
}

/** The list slide to which the talk comes back from a subtopic. */
export function isOutroListSlide(slide: Slide): boolean {
  return slide.type === 'list' && findAlias(slide, 'outroOfTopic') !== undefined
}

export function isLastOutroListSlide(slide: Slide): boolean {
  const lastId = slide.subtopics.at(-1)
  return slide.type === 'list' && lastId !== undefined && findAlias(slide, 'outroOfTopic', lastId) !== undefined
}
