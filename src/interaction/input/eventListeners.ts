type EventOf<Name extends string> = Name extends keyof WindowEventMap ? WindowEventMap[Name] : Event

/** Answers what removes the listener from every event. */
export type ObserveEvents = <Name extends string>(
  target: EventTarget,
  names: readonly Name[],
  listener: (event: EventOf<Name>) => void,
  options?: AddEventListenerOptions,
) => () => void

/** The observer, when there is one, sees each event before its listener does. */
export function makeEventListenerBinder(observer?: (event: Event) => void): ObserveEvents {
  return (target, names, listener, options) => {
    const heard = (event: Event) => {
      observer?.(event)
      // The name of an event tells its type.
      listener(event as Parameters<typeof listener>[0])
    }
    for (const name of names) target.addEventListener(name, heard, options)
    return () => {
      for (const name of names) target.removeEventListener(name, heard, options)
    }
  }
}

/** Cancels what the browser would do by itself. */
export function prevent(event: Event): void {
  event.preventDefault()
}

/** Text areas over the map take their own input. */
export function isTriggeredAtTextareaElement({ target }: Event): boolean {
  return target instanceof Element && target.tagName.toLowerCase() === 'textarea'
}
