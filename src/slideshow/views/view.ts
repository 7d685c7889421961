import type { SlideState } from '../../slides/records/slideState'
import type { DrawnElement } from './animation/tweenEngine'
import type { BoxView } from './boxes/boxView'
import type { GroupBoxView } from './boxes/groupBoxView'
import type { PresentationState } from './presenting/presentationState'

export interface ViewOptions {
  readonly superview?: View | null
}

/** Owns one element and brings it up to date from plain records. Only a connected view takes input. */
export abstract class View<ViewElement extends DrawnElement = DrawnElement> {
  readonly superview: View | null
  private element: ViewElement | null = null
  private connection: AbortController | null = null

  constructor({ superview = null }: ViewOptions = {}) {
    this.superview = superview
  }

  /** Made on first use. The superview puts it into the page. */
  get el(): ViewElement {
    this.element ??= this.createViewElement()
    return this.element
  }

  get connected(): boolean {
    return this.connection !== null
  }

  update(): void {}

  connect(): void {
    this.connection?.abort()
    this.connection = new AbortController()
  }

  disconnect(): void {
    this.connection?.abort()
    this.connection = null
  }

  protected abstract createViewElement(): ViewElement

  /** For `connect`: the listener stays until the view is disconnected. */
  protected listen<Type extends MouseEventType>(
    target: EventTarget,
    type: Type,
    listener: (event: HTMLElementEventMap[Type]) => void,
  ): void {
    target.addEventListener(type, listener as EventListener, { signal: this.connection?.signal })
  }
}

type MouseEventType = 'click' | 'mousedown' | 'mouseup' | 'pointermove' | 'mouseenter' | 'mouseleave'

/** A button on an image that was hit in place of the image itself. */
export type BoxAction = 'zoomImage' | 'playVideo'

/** What a view may look for among the views above it. */
export interface Responder {
  readonly slideState: SlideState
  readonly presentationState: PresentationState
  boxViewDidGetHit(view: BoxView, action?: BoxAction): void
  boxViewDidGetPointerEntered(view: BoxView): void
  boxViewDidGetPointerLeft(view: BoxView): void
  boxViewDidGetPointerCaptured(view: BoxView): void
  boxViewDidGetPointerReleased(view: BoxView): void
  groupViewDidGetScrolled(view: GroupBoxView): void
}

/** The nearest of the view and its superviews that offers the member. */
export function findResponder<Name extends keyof Responder>(view: View, name: Name): Pick<Responder, Name> | null {
  const offers = (candidate: View): candidate is View & Pick<Responder, Name> => name in candidate
  for (let candidate: View | null = view; candidate; candidate = candidate.superview) {
    if (offers(candidate)) return candidate
  }
  return null
}
