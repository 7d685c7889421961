/*
 * Turns wheel events into short viewport gestures, each a start, a change and an end sent
 * together. The listener puts scrolls and zooms into a queue, where a step that continues the last
 * one is added to it. Animation frames then play one step each, in the order of arrival, until a
 * frame finds the queue empty. The flag isPlaying keeps a second chain of frames from starting
 * beside the first.
 */
import { type Point, zeroPoint } from '../../basics/geometry/point'
import type { Vector } from '../../basics/geometry/vector'
import { clamp } from '../../basics/numbers'
import type { ViewportRequest } from '../../editing/context/editRequest'
import type { InterpreterContext } from './eventInterpretation'

type WheelStep =
  | { readonly kind: 'scroll'; readonly delta: Vector }
  | { readonly kind: 'zoom'; readonly delta: Vector; readonly pointerLocation: Point }

/**
 * The wheel scrolls; with the command key, or by a pinch on a trackpad, it zooms at the pointer. What comes between two
 * frames moves the view once.
 */
export function makeWheelEventInterpreter(context: InterpreterContext): (event: WheelEvent) => void {
  const { window, scrollingManager, shouldShiftKeyFlipScrollDirection, locationOfEvent } = context
  const queue: WheelStep[] = []
  let isPlaying = false

  function playNextStep(): void {
    const step = queue.shift()
    // The chain ends one frame after the last step. Events that come before that join the queue
    // without asking for a frame.
    isPlaying = step !== undefined
    if (!step) return
    scrollingManager.suspend()
    context.onEditRequest?.({ kind: 'aimOut' })
    if (step.kind === 'scroll') handleScrollingByScrollDelta(step.delta, context.onViewportRequest)
    else handleZoomingByScrollDelta(step.delta, step.pointerLocation, context.onViewportRequest)
    window.requestAnimationFrame(playNextStep)
  }

  return event => {
    scrollingManager.suspend()
    const { deltaX, deltaY } = event
    const isZooming = event.ctrlKey || event.metaKey
    // A zoom without a delta goes on, so that the browser's own handling is prevented for it too.
    if (deltaX === 0 && deltaY === 0 && !isZooming) return
    event.preventDefault()
    // With a deltaX of its own the event is left as it is, since flipping would lose that part.
    const isFlipped = event.shiftKey && shouldShiftKeyFlipScrollDirection === true && deltaX === 0
    if (isZooming)
      enqueue(queue, { kind: 'zoom', delta: { x: deltaX, y: deltaY }, pointerLocation: locationOfEvent(event) })
    else enqueue(queue, { kind: 'scroll', delta: isFlipped ? { x: deltaY, y: 0 } : { x: deltaX, y: deltaY } })
    if (isPlaying) return
    isPlaying = true
    window.requestAnimationFrame(playNextStep)
  }
}

function enqueue(queue: WheelStep[], step: WheelStep): void {
  const last = queue.at(-1)
  if (!last || !isContinuedBy(last, step)) {
    queue.push(step)
    return
  }
  // The sum is limited once when played: two zooms of -30 give -60 and so x1.5, where apart they
  // would give x1.3 twice.
  const delta = { x: last.delta.x + step.delta.x, y: last.delta.y + step.delta.y }
  queue[queue.length - 1] = { ...step, delta }
}

/**
 * Comparing with the last step alone keeps scrolls and zooms in turn. Zooms must also share their
 * location, as a merged one has a single fixed point.
 */
function isContinuedBy(last: WheelStep, next: WheelStep): boolean {
  if (last.kind === 'scroll' || next.kind === 'scroll') return last.kind === next.kind
  return last.pointerLocation.x === next.pointerLocation.x && last.pointerLocation.y === next.pointerLocation.y
}

/** Moves the view by the delta, in pixels. */
export function handleScrollingByScrollDelta(delta: Vector, send: (request: ViewportRequest) => void): void {
  // Starting from zero makes the location of the change equal to the shift itself.
  send({ kind: 'startViewportGesture', pointerLocation: zeroPoint })
  // The content follows the pointer, against the way of the view.
  send({ kind: 'changeViewportGesture', pointerLocation: { x: -delta.x, y: -delta.y }, magnifyingScale: 1 })
  send({ kind: 'endViewportGesture' })
}

/** Keeps the content under the pointer in its place. */
export function handleZoomingByScrollDelta(
  delta: Vector,
  pointerLocation: Point,
  send: (request: ViewportRequest) => void,
): void {
  const magnifyingScale = 1 + computeZoomScaleDeltaByScrollDelta(delta.y)
  send({ kind: 'startViewportGesture', pointerLocation })
  send({ kind: 'changeViewportGesture', pointerLocation, magnifyingScale })
  send({ kind: 'endViewportGesture' })
}

/** One step changes the zoom by half at most. */
export function computeZoomScaleDeltaByScrollDelta(deltaY: number): number {
  // A deltaY of 10 gives -0.1, and -80 gives 0.8, cut to 0.5. The factor made from it thus stays
  // between 0.5 and 1.5 and can't reach zero.
  return clamp(-deltaY * 0.01, -0.5, 0.5)
}
