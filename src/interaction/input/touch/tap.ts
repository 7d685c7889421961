/*
 * Turns the presses and releases of one pointer into tap requests. A release near its press sends
 * the tap at once and keeps it in pending for the time of a double tap; the timer, or a press
 * elsewhere, then makes it a single tap. A near press within that time turns its release into a
 * double tap instead. The closures share pressed, pending and isSecondPress, and the start of a
 * browse or pinch, a lift or a reset clears all three.
 */
import { isPointNear, type Point } from '../../../basics/geometry/point'
import type { ModifierKeys } from '../../../toolkit/vocabulary/modifierKeys'
import { pointerRequestOf, translatedModifierKeysOfEvent } from '../pointerRequest'
import { isSamePointer, type TrackedPointer } from './pointerTracker'
import type { GestureRecognizer, TouchContext } from './touch'

/** How far a finger may stray, and how far apart the taps of a double tap may be, on each axis; in pixels. */
const TAP_TOLERANCE = 12
/** How long a tap waits for a second one, in milliseconds. */
export const DOUBLE_TAP_DELAY = 250

interface Tap {
  readonly location: Point
  readonly keys: ModifierKeys
  /** It was the first of a double tap. Until its time is over, a further tap makes another one. */
  isDoubled: boolean
}

export function makeTapRecognizer(
  { context, tracker, emit }: TouchContext,
  recognizesDoubleTaps: boolean,
): GestureRecognizer {
  let pressed: TrackedPointer | null = null
  let pending: Tap | null = null
  let isSecondPress = false

  function forget(): void {
    pressed = null
    pending = null
    isSecondPress = false
  }
  for (const action of ['browseStart', 'pinchStart', 'lift', 'reset'] as const) {
    tracker.listenPointerAction(action, forget)
  }

  function press(event: PointerEvent): void {
    pressed = tracker.getPointerByEvent(event)
    // After a tap at 50,50 a press at 60,50 is the second one, while a press at 70,50 is beyond
    // the tolerance.
    isSecondPress =
      recognizesDoubleTaps &&
      pressed !== null &&
      pending !== null &&
      isPointNear(pressed.location, pending.location, TAP_TOLERANCE)
    if (!pending || isSecondPress) return
    // A press elsewhere settles the waiting tap early, with the keys of its own release, not those
    // of this event.
    if (!pending.isDoubled) emit(pointerRequestOf('singleTap', event, pending.location, pending.keys))
    pending = null
  }

  function release(event: PointerEvent, { location }: TrackedPointer): void {
    pressed = null
    if (isSecondPress) {
      isSecondPress = false
      if (pending) pending.isDoubled = true
      emit(pointerRequestOf('tap', event, location))
      emit(pointerRequestOf('doubleTap', event, location))
      emit({ kind: 'aimOut' })
      return
    }
    const tap: Tap = { location, keys: translatedModifierKeysOfEvent(event), isDoubled: false }
    pending = tap
    for (const kind of ['aim', 'reach', 'tap'] as const) emit(pointerRequestOf(kind, event, location))
    context.schedule(() => {
      // A later press or forget may have settled or dropped this tap already, and an old timer
      // must not report it again.
      if (pending !== tap) return
      pending = null
      // A finger that is down here is the second press: no single tap is sent, and its release
      // still doubles.
      if (tap.isDoubled || pressed) return
      emit(pointerRequestOf('singleTap', event, location, tap.keys))
      emit({ kind: 'aimOut' })
    }, DOUBLE_TAP_DELAY)
  }

  return event => {
    if (event.type === 'pointerdown') {
      press(event)
    } else if (isSamePointer(pressed, event)) {
      const isNear = isPointNear(pressed.location, pressed.reachedLocation, TAP_TOLERANCE)
      if (event.type === 'pointermove' && !isNear) forget()
      else if (event.type === 'pointerup') {
        const { duringDragging, duringBrowsing } = context.sessionState
        if (duringDragging || duringBrowsing) forget()
        else if (isNear) release(event, pressed)
      }
    }
  }
}
