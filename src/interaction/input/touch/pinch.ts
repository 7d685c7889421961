/*
 * Zooms by the distance of two fingers and moves the view with the point midway between them. The
 * first move of a pair starts the gesture, taking over from a pan if need be, and later moves
 * change it until either finger is released. A lift by another recognizer makes it forget its
 * fingers.
 */
import { combinePoints, distanceBetween, type Point } from '../../../basics/geometry/point'
import { isRelease, isSamePointer, type TrackedPointer } from './pointerTracker'
import type { GestureRecognizer, TouchContext } from './touch'

/** Two fingers zoom the view and move it. */
export function makePinchRecognizer({ context, tracker, emit }: TouchContext): GestureRecognizer {
  const { sessionState, onViewportRequest } = context
  /** Two at most. */
  let pressed: readonly TrackedPointer[] = []
  // Each scale is relative to the start and not to the step before: from 100 pixels, a distance of
  // 150 gives 1.5 and one of 50 gives 0.5.
  let initialDistance = 1
  // Tells a pan, which a pinch may take over, from other browsing, which it has to leave alone.
  let isPanActive = false
  let isPinching = false

  tracker.listenPointerAction('lift', () => {
    pressed = []
  })
  tracker.listenPointerAction('browseStart', () => {
    isPanActive = true
  })
  tracker.listenPointerAction('browseEnd', () => {
    isPanActive = false
  })
  tracker.listenPointerAction('reset', () => {
    pressed = []
    isPanActive = false
    stopPinching()
  })

  function stopPinching(): void {
    if (!isPinching) return
    isPinching = false
    sessionState.duringBrowsing = false
    onViewportRequest({ kind: 'endViewportGesture' })
  }

  function move(a: Point, b: Point): void {
    const middle = combinePoints(a, b, (one, other) => (one + other) / 2)
    // Fingers that seem to touch would make the scale infinite.
    const distance = Math.max(distanceBetween(a, b), 1)
    if (isPinching) {
      const magnifyingScale = distance / initialDistance
      onViewportRequest({ kind: 'changeViewportGesture', pointerLocation: middle, magnifyingScale })
    } else if ((isPanActive || !sessionState.duringBrowsing) && !sessionState.duringDragging) {
      initialDistance = distance
      // Ends the gesture of a pan or glide under way, as the new one counts from the middle of the
      // fingers.
      onViewportRequest({ kind: 'endViewportGesture' })
      context.scrollingManager.suspend()
      emit({ kind: 'aimOut' })
      onViewportRequest({ kind: 'startViewportGesture', pointerLocation: middle })
      isPinching = true
      sessionState.duringBrowsing = true
      // Published last, because the listeners give up their pan and rely on the pinch having taken
      // over.
      tracker.publishPointerAction('pinchStart')
    }
  }

  return event => {
    if (event.type === 'pointerdown') {
      const pointer = tracker.getPointerByEvent(event)
      // A third finger is ignored, and doesn't step in when one of the two is lifted.
      if (pointer && pressed.length < 2) pressed = [...pressed, pointer]
      return
    }
    if (!pressed.some(pointer => isSamePointer(pointer, event))) return
    if (isRelease(event)) {
      pressed = pressed.filter(pointer => !isSamePointer(pointer, event))
      if (!isPinching) return
      stopPinching()
      tracker.publishPointerAction('pinchEnd')
    } else {
      const [first, second] = pressed
      if (first && second) move(first.location, second.location)
    }
  }
}
