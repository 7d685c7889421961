import type { Transition } from '../deck/transition'
import type { SlideView } from '../views/slideView'
import { performDissolve } from './dissolve'
import { computeMagicMove, type MagicMoveData } from './magicMove/magicMoveData'
import { performMagicMove } from './magicMove/magicMovePlaying'
import { animateSlideViewState } from './stageAnimations'

/** What an effect works out before it plays. It holds no view, so it can be computed ahead of time. */
export type TransitionEffectData =
  | { readonly effect: 'none' | 'dissolve' }
  | ({ readonly effect: 'animateInSlide' } & Pick<Transition, 'targetSlide' | 'targetSlideEnteringState'>)
  | MagicMoveData

export function computeTransitionEffectData(
  transition: Transition,
  sourceView: SlideView,
  targetView: SlideView,
): TransitionEffectData {
  const { effect, targetSlide, targetSlideEnteringState } = transition
  if (effect === 'magicMove') return computeMagicMove(transition, sourceView, targetView)
  return effect === 'animateInSlide' ? { effect, targetSlide, targetSlideEnteringState } : { effect }
}

/** The target view lies above the source view; for "animateInSlide" the two are one. */
export async function performTransitionEffect(
  duration: number,
  data: TransitionEffectData,
  sourceView: SlideView,
  targetView: SlideView,
): Promise<void> {
  switch (data.effect) {
    case 'animateInSlide':
      targetView.slide = data.targetSlide
      return animateSlideViewState(targetView, data.targetSlideEnteringState, { duration, easing: 'easeInOutCubic' })
    case 'magicMove':
      return performMagicMove(duration, data, sourceView, targetView)
    case 'dissolve':
      return performDissolve(duration, sourceView, targetView)
  }
}
