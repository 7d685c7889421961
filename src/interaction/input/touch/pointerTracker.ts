import type { Point } from '../../../basics/geometry/point'

/** A finger or a pen on the glass, from its press to its release. */
export interface TrackedPointer {
  readonly identifier: string
  readonly type: string
  readonly reachedLocation: Point
  /** Follows the pointer; after the release it stays where that was. */
  location: Point
}

/** What one recognizer tells the others, so that only one of them takes a gesture. */
export type PointerAction =
  | 'lift'
  | 'drag'
  | 'browseStart'
  | 'browseDrag'
  | 'browseEnd'
  | 'pinchStart'
  | 'pinchEnd'
  | 'contextMenu'
  /** Every gesture ends: its pointers are lost. */
  | 'reset'

export interface PointerTracker {
  trackPointerBy(event: PointerEvent): void
  getPointerByEvent(event: PointerEvent): TrackedPointer | null
  getPointerCount(): number
  listenPointerAction(action: PointerAction, listener: () => void): void
  /** The listeners hear of it in the order in which they came. */
  publishPointerAction(action: PointerAction): void
  resetPointers(): void
}

export function makePointerTracker(locationOfEvent: (event: PointerEvent) => Point): PointerTracker {
  const pointers = new Map<string, TrackedPointer>()
  const listeners = new Map<PointerAction, (() => void)[]>()

  function publishPointerAction(action: PointerAction): void {
    for (const listener of listeners.get(action) ?? []) listener()
  }

  function resetPointers(): void {
    pointers.clear()
    publishPointerAction('reset')
  }

  return {
    trackPointerBy(event) {
      const identifier = pointerIdentifierOf(event)
      if (event.type === 'pointerdown') {
        // The first finger on the glass: any other that is still tracked never told of its release.
        const isFirstFinger = event.isPrimary && event.pointerType === 'touch'
        if (isFirstFinger && Array.from(pointers.values()).some(({ type }) => type === 'touch')) resetPointers()
        const location = locationOfEvent(event)
        pointers.set(identifier, { identifier, type: event.pointerType, reachedLocation: location, location })
      } else if (event.type === 'pointercancel') {
        resetPointers()
      } else {
        const pointer = pointers.get(identifier)
        if (pointer) pointer.location = locationOfEvent(event)
        if (isRelease(event)) pointers.delete(identifier)
      }
    },
    getPointerByEvent: event => pointers.get(pointerIdentifierOf(event)) ?? null,
    getPointerCount: () => pointers.size,
    listenPointerAction(action, listener) {
      listeners.set(action, [...(listeners.get(action) ?? []), listener])
    },
    publishPointerAction,
    resetPointers,
  }
}

export function pointerIdentifierOf({ pointerType, pointerId }: PointerEvent): string {
  return `${pointerType}:${pointerId}`
}

export function isSamePointer(pointer: TrackedPointer | null, event: PointerEvent): pointer is TrackedPointer {
  return pointer?.identifier === pointerIdentifierOf(event)
}

/** A pointer that leaves is as good as released. */
export function isRelease({ type }: PointerEvent): boolean {
  return type === 'pointerup' || type === 'pointerleave'
}
