import type { SlideType, TransitionRequest } from './requests'
import type { TransformList } from './transformList'

/** What a box shows in place of its own values. */
export interface BoxState {
  readonly id: string
  readonly opacity?: number
  readonly transform?: TransformList
  readonly transformOrigin?: string
  /** A CSS transition. */
  readonly transition?: string
  readonly textColor?: string
  readonly fillColor?: string
  readonly strokeColor?: string
  readonly lineWidth?: number
  readonly lineCap?: string
  readonly lineJoin?: string
  readonly borderColor?: string
  readonly outlineColor?: string
  readonly outlineWidth?: number
  readonly outlineOffset?: number
  readonly scrollOffset?: number
  readonly isZoomButtonVisible?: boolean
  /** The fraction of a stroke that is not drawn yet: 1 hides it, 0 shows it whole. */
  readonly strokeOffset?: number
}

/** The values of a slide that a state can stand in for. */
export interface SlideWideValues {
  readonly opacity?: number
  readonly backgroundOpacity?: number
  readonly backgroundColor?: string
  readonly hitRegionFillColor?: string
  readonly hitRegionCornerRadius?: number
  readonly hitRegionLineWidth?: number
  readonly hitRegionStrokeColor?: string
  readonly hitRegionBoxShadow?: string
  readonly hitRegionHPadding?: number
  readonly hitRegionVPadding?: number
}

export interface SlideState extends SlideWideValues {
  readonly boxes?: readonly BoxState[]
}

/**
 * The later state laid over the earlier one, box by box and field by field; boxes of new ids come last.
 * A field that the later state names without a value replaces the earlier value too.
 */
export function mergeSlideStates<State extends SlideState>(
  earlier: State | null | undefined,
  later: State | null | undefined,
): State {
  const boxes = new Map<string, BoxState>()
  for (const box of [...(earlier?.boxes ?? []), ...(later?.boxes ?? [])]) {
    const before = boxes.get(box.id)
    boxes.set(box.id, before ? { ...before, ...box } : box)
  }
  return Object.assign({}, earlier, later, { boxes: [...boxes.values()] })
}

export type AnimationStage = 'preTransition' | 'transition' | 'postTransition'

/** One timed change of box states. It starts either `on` a stage or `after` the last member of a group. */
export interface StageAnimation {
  readonly on?: AnimationStage
  readonly after?: string
  readonly groups?: readonly string[]
  /** "sleep" only takes time. */
  readonly effect: 'mutate' | 'sleep'
  /** Times the transition's base duration; 1 when absent, and 0 makes the change at once. */
  readonly durationMultiplier?: number
  /** Times the transition's base duration; 0 when absent. */
  readonly delayMultiplier?: number
  readonly easing?: string
  readonly finalState?: SlideState
  readonly when?: AnimationCondition
}

/** Holds when each of its fields matches the request that brings the slide in and the slide that is being left. */
export interface AnimationCondition {
  readonly request?: TransitionRequest['kind']
  readonly sourceSlideType?: SlideType
  readonly sourceSlideTopicId?: string
}

export interface AdditionalEnteringState {
  readonly state: SlideState
  readonly when: AnimationCondition
}
