import type { Size } from '../../basics/geometry/size'
import type { SlideAppearanceId } from '../../toolkit/vocabulary/topicContent/slideSettings'

export type SlideType = 'topic' | 'list' | 'summary' | 'epilogue'

/** What a navigation command or a tap on a box asks of the slideshow. */
export type TransitionRequest =
  | { readonly kind: 'present'; readonly topicId?: string; readonly slideType?: SlideType; readonly viaIntro?: boolean }
  | { readonly kind: 'forward' }
  | { readonly kind: 'backward' }
  | { readonly kind: 'fastForward'; readonly topicId?: string }
  | { readonly kind: 'fastBackward'; readonly topicId?: string }
  | { readonly kind: 'changeSlideSize'; readonly slideSize: Size }
  | { readonly kind: 'changeAppearance'; readonly appearanceId: SlideAppearanceId }
  | { readonly kind: 'changeWatermarkDisabled'; readonly disabled: boolean }
  /** Without a topic: all topics. */
  | { readonly kind: 'forceUpdateSlideContent'; readonly topicId?: string }

/** A tap on a link, which the slideshow passes on to its host. */
export interface RevealRequest {
  readonly type: 'hyperlink'
  readonly href: string
  readonly topicId: string
  readonly title: string
}

/** Told apart by `'kind' in request`. */
export type HitRequest = TransitionRequest | RevealRequest
