import type { Size } from '../../basics/geometry/size'
import type { EndingScreenContent } from '../../slides/content/topicContentProvider'
import type { BoxId } from '../../slides/records/box'
import type { Slide } from '../../slides/records/slide'
import type { SlideState } from '../../slides/records/slideState'
import type { Transition } from './transition'

/** Whatever shows a slideshow. The slideshow hands every change to all its presenters, and waits for the slowest. */
export interface Presenter {
  /** Set while the presenter belongs to a slideshow. */
  delegate?: PresenterDelegate
  performTransition(transition: Transition): Promise<void>
  /** Prepares the transition that is likely to come next. */
  preloadTransition?(transition: Transition): Promise<void> | void
  /** The state replaces the one that lies over the current slide. */
  performStateChange(slideState: SlideState, options?: StateChangeOptions): Promise<void>
  presentEndingScreen?(
    content: EndingScreenContent,
    slideSize: Size,
    epilogueSlide: Slide | undefined,
    backgroundColor: string,
    options: EndingScreenOptions,
  ): Promise<void>
  dismissEndingScreen?(options: EndingScreenOptions): Promise<void>
  presentModalDisplay(descriptor: { readonly contentType: ModalContentType }, boxId: BoxId): void
  dismissModalDisplay(contentType: ModalContentType): Promise<void>
}

export interface StateChangeOptions {
  readonly duration?: number
  readonly easing?: string
}

export interface EndingScreenOptions {
  readonly duration?: number
  readonly animated?: boolean
}

export type ModalContentType = 'image'

export interface PresenterDelegate {
  readonly disablesAnimations: boolean
  readonly baseDuration: number
  presenterDidReceivePointerInteraction(presenter: Presenter, interaction: PointerInteraction): void
  emitEvent(name: string): void
}

export type PointerInteraction =
  | HitInteraction
  | { readonly kind: 'scroll'; readonly boxId: BoxId; readonly scrollOffset: number }
  /** "captured" and "released" are the mouse button going down and up. */
  | { readonly kind: 'enter' | 'leave' | 'captured' | 'released'; readonly boxId: BoxId }

/** A tap; without a box, on the slide itself. */
export interface HitInteraction {
  readonly kind: 'hit'
  readonly boxId?: BoxId
  readonly modal?: { readonly toggle: 'show' | 'close'; readonly contentType: ModalContentType }
  readonly isPlayVideo?: boolean
}
