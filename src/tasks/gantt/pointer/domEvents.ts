import type { Stop } from '../state/observable'

type EventMap = HTMLElementEventMap & DocumentEventMap

export function listen<Type extends keyof EventMap>(
  target: EventTarget,
  type: Type,
  listener: (event: EventMap[Type]) => void,
  options: AddEventListenerOptions = {},
): Stop {
  target.addEventListener(type, listener as EventListener, options)
  return () => target.removeEventListener(type, listener as EventListener, options)
}

/** The nearest element at or above the event's target that matches. */
export const closestTo = ({ target }: Event, selector: string): Element | null =>
  target instanceof Element ? target.closest(selector) : null

export interface Located {
  readonly node: Element | null
  /** Empty when nothing was found. */
  readonly id: string
}

/** The nearest element, at or above the target, that has an id in that attribute. */
export function locate(target: Element | Event, attribute = 'data-id'): Located {
  const selector = `[${attribute}]:not([${attribute}=""])`
  const node = target instanceof Event ? closestTo(target, selector) : target.closest(selector)
  return { node, id: node?.getAttribute(attribute) ?? '' }
}

export const isSecondary = (event: MouseEvent): boolean => event.button === 2

export const hasCommandKey = (event: MouseEvent | KeyboardEvent): boolean => event.ctrlKey || event.metaKey

/** The keys with which a click extends the selection. */
export const hasSelectionKey = (event: MouseEvent): boolean => event.shiftKey || hasCommandKey(event)

export const isSecondClick = (event: MouseEvent): boolean => event.detail === 2

/** A move that follows a missed release: another frame of the page keeps the releases above it to itself. */
export const isAfterRelease = ({ buttons }: MouseEvent): boolean => buttons === 0

/** How often, at most, a move of the pointer is handled, in milliseconds. */
export const MOVE_THROTTLE_MS = 10
