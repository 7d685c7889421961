/*
 * Follows the first finger from its press through the phases "lifted" or "panning" back to
 * "pressed". A finger that rests for the delay is lifted or pans, depending on the dragging mode;
 * with quick lifting it is lifted at the press. The actions published on the way make the other
 * recognizers let go of the finger or arm the menu.
 */
import { isPointNear } from '../../../basics/geometry/point'
import type { PointerRequest } from '../../../editing/context/editRequest'
import { pointerRequestOf } from '../pointerRequest'
import { isRelease, isSamePointer, type TrackedPointer } from './pointerTracker'
import type { GestureRecognizer, TouchContext, TouchInterpreterOptions } from './touch'

/** A held finger lifts what it is on and drags it, or pans the view when the dragging mode says so. */
export function makeDragRecognizer(
  { context, tracker, dragRequestEmitter, emit }: TouchContext,
  { canPerformQuickLifting, longPressDelay = 300, dragProximity = 8 }: TouchInterpreterOptions,
): GestureRecognizer {
  const { sessionState, onViewportRequest } = context
  let held: TrackedPointer | null = null
  // "pressed" is also the phase at rest; whether a finger is down is told by `held`.
  let phase: 'pressed' | 'lifted' | 'panning' = 'pressed'

  tracker.listenPointerAction('reset', () => {
    if (phase === 'lifted') {
      putDown()
      emit({ kind: 'dragEnd' })
    } else if (phase === 'panning') {
      stopPanning()
    }
    held = null
  })
  // Two fingers now move the view.
  tracker.listenPointerAction('pinchStart', () => {
    // Only the phase changes. stopPanning() would end the viewport gesture that the pinch has just
    // started and lower the flag that it has raised.
    if (phase === 'panning') phase = 'pressed'
  })

  function press(event: PointerEvent): void {
    held = tracker.getPointerByEvent(event)
    if (!held) return
    emitAt(held, event, 'aim')
    // Only now is it known what the finger is on.
    if (canPerformQuickLifting?.() && context.getDraggingMode() !== 'viewport' && isFree()) {
      lift(held, event, ['reach', 'lift'])
      tracker.publishPointerAction('lift')
      // Published without waiting for a move, so that neither a pan nor the menu can follow. A
      // long press leaves this to its first move, which is why releasing it in place can still
      // open the menu.
      tracker.publishPointerAction('drag')
      return
    }
    const pointer = held
    context.schedule(() => {
      // Much may have happened during the delay: the finger was lifted, another one came, or the
      // view began to move. With the defaults, a finger that is 20 pixels from its press after 300
      // ms lifts nothing.
      if (phase === 'pressed' && held === pointer && isAtPress(pointer) && isFree()) holdLong(pointer, event)
    }, longPressDelay)
  }

  function holdLong(pointer: TrackedPointer, event: PointerEvent): void {
    if (context.getDraggingMode() === 'viewport') {
      phase = 'panning'
      sessionState.duringBrowsing = true
      context.scrollingManager.suspend()
      emit({ kind: 'aimOut' })
      onViewportRequest({ kind: 'startViewportGesture', pointerLocation: pointer.location })
      // Lets a second finger turn this pan into a pinch, although `duringBrowsing` is set.
      tracker.publishPointerAction('browseStart')
    } else {
      lift(pointer, event, ['aim', 'reach', 'lift'])
      tracker.publishPointerAction('lift')
    }
    tracker.publishPointerAction('contextMenu')
  }

  function move(pointer: TrackedPointer, event: PointerEvent): void {
    // Holds during a drag too: back within this distance of the press, no further request goes
    // out.
    if (isAtPress(pointer)) return
    if (phase === 'lifted') {
      const request = pointerRequestOf('drag', event, pointer.location)
      dragRequestEmitter.renewRequest(request)
      // An idle emitter marks the first step of the drag, so "drag" is published once.
      if (!dragRequestEmitter.isActive()) {
        tracker.publishPointerAction('drag')
        dragRequestEmitter.listen()
      }
      emit(request)
      context.startReveal(pointer.location)
    } else if (phase === 'panning') {
      tracker.publishPointerAction('browseDrag')
      onViewportRequest({ kind: 'changeViewportGesture', pointerLocation: pointer.location, magnifyingScale: 1 })
    }
  }

  function release(pointer: TrackedPointer, event: PointerEvent): void {
    held = null
    if (phase === 'lifted') {
      dragRequestEmitter.dispose()
      putDown()
      emitAt(pointer, event, 'drop')
    } else if (phase === 'panning') {
      stopPanning()
      tracker.publishPointerAction('browseEnd')
    }
  }

  function lift(pointer: TrackedPointer, event: PointerEvent, kinds: readonly PointerRequest['kind'][]): void {
    phase = 'lifted'
    sessionState.duringDragging = true
    for (const kind of kinds) emitAt(pointer, event, kind)
  }

  function putDown(): void {
    phase = 'pressed'
    sessionState.duringDragging = false
    context.stopReveal()
  }

  function stopPanning(): void {
    phase = 'pressed'
    sessionState.duringBrowsing = false
    onViewportRequest({ kind: 'endViewportGesture' })
  }

  function emitAt({ location }: TrackedPointer, event: PointerEvent, kind: PointerRequest['kind']): void {
    emit(pointerRequestOf(kind, event, location))
  }

  // A second finger, or a view that is already moving, rules out a lift.
  function isFree(): boolean {
    return !sessionState.duringBrowsing && tracker.getPointerCount() === 1
  }

  function isAtPress({ location, reachedLocation }: TrackedPointer): boolean {
    return isPointNear(location, reachedLocation, dragProximity)
  }

  return event => {
    // The first finger owns the gesture.
    if (event.type === 'pointerdown') {
      if (!held) press(event)
    } else if (isSamePointer(held, event)) {
      if (isRelease(event)) release(held, event)
      else move(held, event)
    }
  }
}
