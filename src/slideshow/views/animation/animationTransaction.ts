import { decomposeTransformList, type TransformList } from '../../../slides/records/transformList'
import { type AnimatedValues, prepareStrokeDash, setValues, Timeline, type TweenTarget } from './tweenEngine'

export interface StyleChange extends AnimatedValues {
  /** Changes only the functions that it names: "none" leaves an earlier transform as it is. */
  readonly transform?: TransformList
  /** The fraction of a path's stroke that is not drawn. */
  readonly strokeOffset?: number
}

/**
 * Collects the changes that views perform, and plays them together. So one `update` serves both to jump to a look and
 * to glide to it:
 *
 *     await new AnimationTransaction({ duration }).animate(() => view.update()).play()
 */
export class AnimationTransaction {
  static current: AnimationTransaction | null = null

  /** Makes the change at once, unless a transaction is collecting. */
  static perform(target: TweenTarget, change: StyleChange): void {
    if (AnimationTransaction.current) AnimationTransaction.current.registerPendingChange(target, change)
    else setValues(target, toTweenProperties(target, change))
  }

  readonly duration: number
  readonly easing: string
  private pendingChanges = new Map<TweenTarget, StyleChange>()

  constructor({ duration, easing = 'linear' }: TransactionOptions) {
    this.duration = duration
    this.easing = easing
  }

  registerPendingChange(target: TweenTarget, change: StyleChange): void {
    this.pendingChanges.set(target, { ...this.pendingChanges.get(target), ...change })
  }

  /** Collects what the callback performs before it returns. Transactions may nest. */
  animate(callback: () => void): this {
    const outer = AnimationTransaction.current
    AnimationTransaction.current = this
    try {
      callback()
    } finally {
      AnimationTransaction.current = outer
    }
    return this
  }

  play(): Promise<void> {
    const timeline = new Timeline({ duration: this.duration, easing: this.easing })
    for (const [target, change] of this.pendingChanges) timeline.add(target, toTweenProperties(target, change))
    this.pendingChanges = new Map()
    return timeline.play()
  }
}

export interface TransactionOptions {
  /** In milliseconds. */
  readonly duration: number
  readonly easing?: string
}

/** Glides to what the callback performs; without a duration it jumps there within the call. */
export async function animateChanges(options: TransactionOptions, callback: () => void): Promise<void> {
  if (options.duration > 0) await new AnimationTransaction(options).animate(callback).play()
  else callback()
}

function toTweenProperties(target: TweenTarget, { transform, strokeOffset, ...values }: StyleChange): AnimatedValues {
  if (strokeOffset !== undefined && target instanceof SVGGeometryElement) {
    return { ...values, strokeDashoffset: prepareStrokeDash(target) * strokeOffset }
  }
  if (transform === undefined || transform === 'none') return values
  const { translate, scale, rotate, skew } = decomposeTransformList(transform)
  const names = new Set(transform.flatMap(Object.keys))
  return {
    ...values,
    ...(names.has('translate') && { translateX: translate.x, translateY: translate.y }),
    ...(names.has('scale') && { scaleX: scale.x, scaleY: scale.y }),
    ...(names.has('rotate') && { rotate }),
    ...(names.has('skew') && { skewX: skew.ax, skewY: skew.ay }),
  }
}
