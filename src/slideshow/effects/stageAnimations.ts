import {
  type AnimationStage,
  mergeSlideStates,
  type SlideState,
  type StageAnimation,
} from '../../slides/records/slideState'
import { sleep } from '../deck/waiting'
import { animateChanges, type TransactionOptions } from '../views/animation/animationTransaction'
import type { SlideView } from '../views/slideView'

/** Plays the animations of one slide in one transition, stage by stage. */
export class StageAnimationRunner {
  /** How many members of each group have not finished. A group may span stages. */
  private readonly groupCountDown = new Map<string, number>()

  constructor(private readonly animations: readonly StageAnimation[] = []) {
    for (const group of animations.flatMap(({ groups = [] }) => groups)) this.count(group, 1)
  }

  /** Resolves when the stage's animations have finished, and all that follow them by group. */
  async performAnimationsOnStage(baseDuration: number, stage: AnimationStage, view: SlideView): Promise<void> {
    const performAll = (isDue: (animation: StageAnimation) => boolean): Promise<unknown> =>
      Promise.all(this.animations.filter(isDue).map(performWithFollowers))
    const performWithFollowers = async (animation: StageAnimation) => {
      await performStageAnimation(baseDuration, animation, view)
      const finishedGroups = (animation.groups ?? []).filter(group => this.count(group, -1) === 0)
      await performAll(({ on, after }) => !on && after !== undefined && finishedGroups.includes(after))
    }
    await performAll(({ on }) => on === stage)
  }

  private count(group: string, step: number): number {
    const count = (this.groupCountDown.get(group) ?? 0) + step
    this.groupCountDown.set(group, count)
    return count
  }
}

async function performStageAnimation(baseDuration: number, animation: StageAnimation, view: SlideView): Promise<void> {
  const { effect, delayMultiplier = 0, durationMultiplier = 1, finalState, easing } = animation
  const delay = Math.floor(delayMultiplier * baseDuration)
  const duration = Math.floor(durationMultiplier * baseDuration)
  if (delay > 0) await sleep(delay)
  await (effect === 'sleep' ? sleep(duration) : animateSlideViewState(view, finalState, { duration, easing }))
}

/** Lays the state over the view's own and glides there. */
export function animateSlideViewState(view: SlideView, state: SlideState | undefined, options: TransactionOptions) {
  view.slideState = mergeSlideStates(view.slideState, state)
  return animateChanges(options, () => view.update())
}
