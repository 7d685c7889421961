/*
 * Works out where a request leads from the current slide, and how the change is to look. The
 * request first picks a target through the navigation functions; the pair of slides then picks an
 * effect and its length, and the kind of request decides which of the slides' own animations go
 * along. No state is kept here: the result depends on the arguments alone.
 */
import type { TransitionRequest } from '../../slides/records/requests'
import type { Slide } from '../../slides/records/slide'
import {
  type AnimationCondition,
  mergeSlideStates,
  type SlideState,
  type StageAnimation,
} from '../../slides/records/slideState'
import {
  fastBackwardTarget,
  fastForwardTarget,
  nextShownSlide,
  previousShownSlide,
  resolvePresentTarget,
} from './order/navigation'
import type { SlideLookups } from './order/slideDeck'

export type TransitionEffect = 'none' | 'dissolve' | 'animateInSlide' | 'magicMove'

/** All that a presenter needs to go from one slide to another. Plain data: it travels to guests as JSON. */
export interface Transition {
  readonly effect: TransitionEffect
  /** In milliseconds, like `baseDuration`, of which the slides' own animations take multiples. */
  readonly duration: number
  /**
   * Keeps its value when `duration` is 0, as it is for the effect 'none'.
   */
  readonly baseDuration: number
  readonly sourceSlide: Slide | null
  /** Null at the end of the deck. */
  readonly targetSlide: Slide | null
  readonly sourceSlideAnimations?: readonly StageAnimation[]
  readonly targetSlideAnimations?: readonly StageAnimation[]
  /**
   * Left out when no entrance is to be played, or when there is no target slide.
   */
  readonly targetSlideEnteringState?: SlideState
}

export interface TransitionSettings {
  readonly baseDuration: number
  readonly disablesAnimations: boolean
}

/** Null when the request leads nowhere else. */
export function computeTransition(
  request: TransitionRequest,
  source: Slide | null,
  deck: SlideLookups,
  { baseDuration, disablesAnimations }: TransitionSettings,
): Transition | null {
  const target = targetOf(request, source, deck)
  // Compares by identity. Null to null counts as staying too, so going on from the end of the deck
  // yields no transition.
  if (target === source) return null
  const playsEffect = !disablesAnimations && request.kind !== 'backward'
  // The three flags narrow each other down: 'backward' plays nothing, 'fastBackward' only the
  // effect, and a 'present' via the intro the effect and the leaving animations, but no entrance.
  const playsLeaving = playsEffect && request.kind !== 'fastBackward'
  const playsEntering = playsLeaving && !(request.kind === 'present' && request.viaIntro)
  // With a base duration of 400, a 'magicMove' lasts 2.5 * 400 = 1000 milliseconds.
  const [effect, multiplier] = playsEffect ? chooseTransitionEffect(source, target) : (['none', 0] as const)
  return {
    effect,
    duration: multiplier * baseDuration,
    baseDuration,
    sourceSlide: source,
    targetSlide: target,
    ...(playsLeaving && source && { sourceSlideAnimations: source.leavingAnimations }),
    ...(playsEntering && target && entranceOf(target, when => matchesAnimationCondition(when, request, source))),
  }
}

function targetOf(request: TransitionRequest, source: Slide | null, deck: SlideLookups): Slide | null {
  switch (request.kind) {
    case 'present':
      return resolvePresentTarget(deck, source, request)
    case 'forward':
      return nextShownSlide(deck, source)
    case 'backward':
      return previousShownSlide(deck, source)
    case 'fastBackward':
      return fastBackwardTarget(deck, source, request.topicId)
    case 'fastForward':
      return fastForwardTarget(deck, source, request.topicId)
    // Any other kind stays on the source, which `computeTransition` turns into null.
    default:
      return source
  }
}

/** With its length in base durations. */
function chooseTransitionEffect(source: Slide | null, target: Slide | null): readonly [TransitionEffect, number] {
  const opensRoot = target?.type === 'topic' && ['centralTopic', 'floatingTopic'].includes(target.topicLevel)
  // Tested first, so it also wins when there is no source, or when both slides are of one
  // template.
  if (opensRoot) return ['dissolve', 1.5]
  if (!source || !target) return ['dissolve', 1]
  return areOfOneTemplate(source, target) ? ['animateInSlide', 1.5] : ['magicMove', 2.5]
}

/** Such slides have the same boxes, and differ in what they reveal. */
export function areOfOneTemplate(a: Slide, b: Slide): boolean {
  return a.topicId === b.topicId && a.type === b.type
}

function entranceOf(slide: Slide, holds: (when?: AnimationCondition) => boolean): Partial<Transition> {
  // Conditions are judged against the request and the slide being left, so the same slide can
  // enter differently from different places. Additional states are merged onto `enteringStates` in
  // the order in which they are listed.
  const animations = slide.enteringAnimations?.filter(({ when }) => holds(when)) ?? []
  const additions = slide.additionalEnteringStates?.filter(({ when }) => holds(when)) ?? []
  return {
    targetSlideEnteringState: additions.reduce(
      (merged, { state }) => mergeSlideStates(merged, state),
      slide.enteringStates,
    ),
    ...(animations.length > 0 && { targetSlideAnimations: animations }),
  }
}

function matchesAnimationCondition(
  when: AnimationCondition | undefined,
  { kind }: TransitionRequest,
  source: Slide | null,
) {
  // What a condition leaves out holds for everything: one that names only the request 'forward'
  // holds from any source. With no source slide, a condition that names a source type or topic
  // fails.
  const matches = (wanted: string | undefined, actual: string | undefined) => wanted === undefined || wanted === actual
  return (
    matches(when?.request, kind) &&
    matches(when?.sourceSlideType, source?.type) &&
    matches(when?.sourceSlideTopicId, source?.topicId)
  )
}
