import type { SlideType } from '../../slides/records/requests'
import type { Slide } from '../../slides/records/slide'
import { slideAliasKey } from '../../slides/records/slideAlias'
import { computeInSlideScrollState } from './groupScrolling'
import { nextShownSlide } from './order/navigation'
import { aliasOf } from './order/outline'
import type { SlideLookups } from './order/slideDeck'
import { slidesAlong } from './order/slideLinks'
import {
  hasShownSlideBeforeOutro,
  isInSingleChildChain,
  isSlideSkipped,
  type VisibilityOptions,
} from './order/visibility'
import type { RequestResult } from './queues'
import type { Slideshow } from './slideshow'
import { waitFor } from './waiting'

export interface PreviewOptions {
  /** How many milliseconds the last slide stands before it fades. */
  readonly interval?: number
  readonly signal?: AbortSignal
  /** Leaves the last slide standing. */
  readonly skipDissolve?: boolean
  /** Chooses the kind of slide by the user's choices alone. */
  readonly ignoresComputedVisibility?: boolean
}

export type PreviewSteps = typeof previewSteps

/** Plays the slides of one topic once, from the wanted kind of slide to a natural stop. */
export function previewTopicSlides(
  slideshow: Slideshow,
  topicId: string,
  slideType?: SlideType,
  options?: PreviewOptions,
): Promise<void> {
  return slideshow.preview(topicId, previewSteps, slideType, options)
}

async function previewSteps(
  slideshow: Slideshow,
  topicId: string,
  slideType: SlideType | undefined,
  { signal, ignoresComputedVisibility = false }: PreviewOptions,
): Promise<void> {
  /** False when the request was dropped, and then only after the one that was in its way has had its turn. */
  const isCarriedOut = async (request: Promise<RequestResult>) => {
    if (!(await request).ignored) return true
    await waitFor(done => {
      slideshow.on('transitionEnd', done)
      slideshow.on('modalClosed', done)
      return () => {
        slideshow.off('transitionEnd', done)
        slideshow.off('modalClosed', done)
      }
    }, signal)
    return false
  }
  const goForwardWhile = async (holds: (slide: Slide) => boolean) => {
    while (!signal?.aborted && slideshow.currentSlide && holds(slideshow.currentSlide)) {
      await isCarriedOut(slideshow.forward())
    }
  }

  const type = choosePreviewSlideType(slideshow, topicId, slideType, ignoresComputedVisibility)
  while (!signal?.aborted && !(await isCarriedOut(slideshow.present(topicId, type))));
  const presented = slideshow.currentSlide
  if (!presented || signal?.aborted) return

  const { disablesAutoTransition } = slideshow
  slideshow.disablesAutoTransition = true
  try {
    const stop = findPreviewStopSlide(slideshow, presented)
    await goForwardWhile(slide => !isSamePlace(slide, stop))
    await goForwardWhile(
      slide =>
        slide.topicId === presented.topicId &&
        slide.type !== 'list' &&
        computeInSlideScrollState({ kind: 'forward' }, slide, slideshow.slideState) !== null,
    )
  } finally {
    slideshow.disablesAutoTransition = disablesAutoTransition
  }
}

/** A change of settings makes all slides anew, so the objects themselves tell nothing. */
function isSamePlace(a: Slide, b: Slide): boolean {
  const keyOf = ({ aliases }: Slide) => aliases?.[0] && slideAliasKey(aliases[0])
  return keyOf(a) === keyOf(b)
}

type SlideKind = Exclude<SlideType, 'epilogue'>

export function choosePreviewSlideType(
  deck: SlideLookups,
  topicId: string,
  wanted: SlideType | undefined,
  ignoresComputedVisibility: boolean,
): SlideKind {
  const isSkipped = (kind: SlideKind) =>
    ignoresComputedVisibility ? userChoiceFor(deck, topicId, kind) !== 'on' : isSlideKindSkipped(deck, topicId, kind)
  const firstWish = wanted ?? 'summary'
  if (firstWish !== 'epilogue' && !isSkipped(firstWish)) return firstWish
  if (wanted === 'topic') return isSkipped('list') ? 'summary' : 'list'
  if (wanted === 'list') return isSkipped('summary') ? 'topic' : 'summary'
  return isSkipped('topic') ? 'list' : 'topic'
}

/** True also when the topic has no slide of that kind. */
export function isSlideKindSkipped(
  deck: SlideLookups,
  topicId: string,
  kind: SlideKind,
  options: VisibilityOptions = {},
) {
  if (kind !== 'list') {
    const slide = ownSlideOf(deck, topicId, kind)
    return !slide || isSlideSkipped(slide, deck, options)
  }
  const choice = userChoiceFor(deck, topicId, 'list')
  if (choice === 'absent' || !options.ignoresUserValue) return choice !== 'on'
  const firstList = deck.getSlideByAlias(aliasOf('listOfTopic', topicId, 0))
  return firstList !== null && isInSingleChildChain(firstList, deck)
}

/** Whether the user has switched off every kind of slide that the topic has; null when that can't be told. */
export function areTopicSlidesSkipped(deck: SlideLookups, topicId: string): boolean | null {
  try {
    if (!deck.getSlideContent(topicId)) return null
    const choices = (['topic', 'summary', 'list'] as const).map(kind => userChoiceFor(deck, topicId, kind))
    return choices.includes('off') && !choices.includes('on')
  } catch {
    return null
  }
}

const CHOICE_FIELDS = { topic: 'topicSlide', list: 'listSlides', summary: 'summarySlide' } as const

function userChoiceFor(deck: SlideLookups, topicId: string, kind: SlideKind): 'on' | 'off' | 'absent' {
  const content = deck.getSlideContent(topicId)
  const hasKind = kind === 'list' ? content?.subtopics.length : ownSlideOf(deck, topicId, kind)
  if (!content || !hasKind) return 'absent'
  return content.topic[CHOICE_FIELDS[kind]] === 'skip' ? 'off' : 'on'
}

function ownSlideOf(deck: SlideLookups, topicId: string, kind: 'topic' | 'summary'): Slide | null {
  return deck.getSlideByAlias(aliasOf(kind === 'topic' ? 'startOfTopic' : 'startOfSummary', topicId))
}

/** The last slide that shows between the presented one and the natural stop, both included. */
function findPreviewStopSlide(deck: SlideLookups, presented: Slide): Slide {
  const naturalStop = naturalStopOf(deck, presented)
  if (!naturalStop || naturalStop === presented) return presented
  let lastShown: Slide | null = isSlideSkipped(naturalStop, deck) ? null : naturalStop
  for (const slide of slidesAlong(deck, naturalStop, 'previousSlide')) {
    if (slide === presented) return lastShown ?? presented
    if (!lastShown && !isSlideSkipped(slide, deck)) lastShown = slide
  }
  // The deck has moved on past the stop by itself.
  return presented
}

const MOST_REVEALED_SUBTOPICS = 5

function naturalStopOf(deck: SlideLookups, presented: Slide): Slide | null {
  const { topicId } = presented
  const content = deck.getSlideContent(topicId)
  const firstSubtopic = content?.subtopics[0]
  if (!firstSubtopic || content.topic.listSlides === 'skip') {
    return presented.type === 'list' ? presented : ownSlideOf(deck, topicId, 'topic')
  }
  const delivery = content.computedListSlideDelivery
  if (delivery !== 'one-by-one-drill-in') {
    const revealed = delivery === 'one-by-one' ? Math.min(MOST_REVEALED_SUBTOPICS, content.subtopics.length) : 1
    return deck.getSlideByAlias(aliasOf('listOfTopic', topicId, revealed - 1))
  }
  const intro = deck.getSlideByAlias(aliasOf('introOfTopic', firstSubtopic.id))
  return intro && hasShownSlideBeforeOutro(intro, deck) ? nextShownSlide(deck, intro) : intro
}
