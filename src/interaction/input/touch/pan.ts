/*
 * Pans with a single finger once it has moved far enough, and measures its speed on the way for
 * the glide after the release. Fingers are collected at their presses and dropped when a drag or a
 * reset takes over. With two down, moves are left to the pinch.
 */
import { isPointNear } from '../../../basics/geometry/point'
import { makeInertiaScroller } from './inertiaScroller'
import { isRelease, isSamePointer, type TrackedPointer } from './pointerTracker'
import type { GestureRecognizer, TouchContext } from './touch'

/** How far a finger moves, on one axis, before it pans; in pixels. */
const PAN_THRESHOLD = 8

/** One finger moves the view, which glides on after the release. */
export function makePanRecognizer({ context, tracker, emit }: TouchContext): {
  readonly recognize: GestureRecognizer
  stopGliding(): void
} {
  const { sessionState, onViewportRequest } = context
  // Comes when the glide runs out by itself; stop() cancels the frame without it.
  const inertiaScroller = makeInertiaScroller(context, () => tracker.publishPointerAction('browseEnd'))
  /** In the order of their presses. */
  let pressed: readonly TrackedPointer[] = []
  let isPanning = false

  tracker.listenPointerAction('drag', () => {
    pressed = []
  })
  tracker.listenPointerAction('pinchStart', () => {
    // The viewport gesture and `duringBrowsing` now belong to the pinch, so neither is ended here.
    // The fingers stay listed, and the one that remains can pan again later.
    if (pressed.length > 0) isPanning = false
  })
  tracker.listenPointerAction('reset', () => {
    pressed = []
    if (!isPanning) return
    isPanning = false
    sessionState.duringBrowsing = false
    onViewportRequest({ kind: 'endViewportGesture' })
  })

  function move(pointer: TrackedPointer, event: PointerEvent): void {
    const { location, reachedLocation } = pointer
    const isFree = !sessionState.duringBrowsing && !sessionState.duringDragging
    // The threshold counts only until the pan begins; after that the smallest move is followed.
    if (!isPanning && isFree && !isPointNear(location, reachedLocation, PAN_THRESHOLD)) {
      context.scrollingManager.suspend()
      emit({ kind: 'aimOut' })
      onViewportRequest({ kind: 'startViewportGesture', pointerLocation: location })
      sessionState.duringBrowsing = true
      isPanning = true
      tracker.publishPointerAction('browseStart')
    }
    if (!isPanning) return
    tracker.publishPointerAction('browseDrag')
    onViewportRequest({ kind: 'changeViewportGesture', pointerLocation: location, magnifyingScale: 1 })
    inertiaScroller.measure(location, event.timeStamp)
  }

  return {
    recognize(event) {
      if (event.type === 'pointerdown') {
        const pointer = tracker.getPointerByEvent(event)
        if (!pointer) return
        pressed = [...pressed, pointer]
        inertiaScroller.reset(pointer.location, event.timeStamp)
        return
      }
      const pointer = pressed.find(each => isSamePointer(each, event))
      if (!pointer) return
      if (event.type === 'pointermove') {
        if (pressed.length === 1) move(pointer, event)
      } else if (isRelease(event)) {
        pressed = pressed.filter(each => each !== pointer)
        const [remaining] = pressed
        // Measures afresh from the finger that stays. Otherwise the gap between the two would pass
        // for speed: 200 pixels within 10 ms would make 20 pixels per millisecond.
        if (remaining) inertiaScroller.reset(remaining.location, event.timeStamp)
        if (!isPanning) return
        isPanning = false
        // Lowered before the glide, so that a new gesture can begin while the view still moves.
        sessionState.duringBrowsing = false
        inertiaScroller.start(event.timeStamp)
      }
    },
    stopGliding: inertiaScroller.stop,
  }
}
