import type { RevealRequest, TransitionRequest } from '../../slides/records/requests'
import type { Slideshow } from './slideshow'

/** What each event tells beside its type and its slideshow. */
export interface SlideshowEventDetails {
  stateWillChange: unknown
  /** All presenters show the new state. */
  stateDidChange: unknown
  transitionStart: { readonly request: TransitionRequest }
  /** The request was carried out, or failed. */
  transitionEnd: { readonly request: TransitionRequest }
  /** After a request, nothing is shown any more. */
  finish: unknown
  modalOpened: unknown
  modalClosed: unknown
  playWebVideo: { readonly request: { readonly videoSource: string } }
  /** A link was tapped. */
  reveal: { readonly request: RevealRequest }
}

export type SlideshowEventType = keyof SlideshowEventDetails

export type SlideshowEvent<Type extends SlideshowEventType = SlideshowEventType> = {
  [Each in Type]: { readonly type: Each; readonly slideshow: Slideshow } & SlideshowEventDetails[Each]
}[Type]

export type SlideshowListener<Type extends SlideshowEventType> = (event: SlideshowEvent<Type>) => void

export class SlideshowEmitter {
  private listeners: { [Type in SlideshowEventType]?: readonly SlideshowListener<Type>[] } = {}

  on<Type extends SlideshowEventType>(type: Type, listener: SlideshowListener<Type>): void {
    this.listeners = { ...this.listeners, [type]: [...this.listenersOf(type), listener] }
  }

  off<Type extends SlideshowEventType>(type: Type, listener: SlideshowListener<Type>): void {
    this.listeners = { ...this.listeners, [type]: this.listenersOf(type).filter(each => each !== listener) }
  }

  /** Calls the listeners within the call, in the order in which they were added. */
  emit<Type extends SlideshowEventType>(event: SlideshowEvent<Type>): void {
    for (const listener of this.listenersOf<Type>(event.type)) listener(event)
  }

  private listenersOf<Type extends SlideshowEventType>(type: Type): readonly SlideshowListener<Type>[] {
    return this.listeners[type] ?? []
  }
}
