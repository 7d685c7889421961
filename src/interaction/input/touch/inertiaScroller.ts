import { type Point, zeroPoint } from '../../../basics/geometry/point'
import { scaleVector, type Vector } from '../../../basics/geometry/vector'
import type { InterpreterContext } from '../eventInterpretation'

/** Pixels of the first step for each pixel that the finger moved in a millisecond. */
const STEP_FACTOR = 10
/** What a frame leaves of the speed. */
const DECAY = 0.95
/** In pixels per millisecond, on each axis. */
const STOP_SPEED = 0.01
/** So long after its last move a finger counts as resting, in milliseconds. */
const REST_TIME = 100

/** Lets the view glide on at the speed that a finger had at its release. */
export interface InertiaScroller {
  /** Follows another finger from now on, and stops the view. Times are in milliseconds. */
  reset(location: Point, time: number): void
  measure(location: Point, time: number): void
  /** The finger is lifted. The view stays where it is when the finger had come to rest. */
  start(time: number): void
  stop(): void
}

export function makeInertiaScroller(
  { window, onViewportRequest }: InterpreterContext,
  onEnd: () => void,
): InertiaScroller {
  let last = { location: zeroPoint, time: 0 }
  let velocity: Vector = zeroPoint
  let frame: number | null = null

  function step(): void {
    if (!isMoving()) {
      frame = null
      onViewportRequest({ kind: 'endViewportGesture' })
      onEnd()
      return
    }
    const pointerLocation = scaleVector(velocity, STEP_FACTOR)
    onViewportRequest({ kind: 'startViewportGesture', pointerLocation: zeroPoint })
    onViewportRequest({ kind: 'changeViewportGesture', pointerLocation, magnifyingScale: 1 })
    onViewportRequest({ kind: 'endViewportGesture' })
    velocity = scaleVector(velocity, DECAY)
    frame = window.requestAnimationFrame(step)
  }

  function isMoving(): boolean {
    return Math.abs(velocity.x) > STOP_SPEED || Math.abs(velocity.y) > STOP_SPEED
  }

  function stop(): void {
    if (frame !== null) window.cancelAnimationFrame(frame)
    frame = null
  }

  return {
    reset(location, time) {
      stop()
      last = { location, time }
      velocity = zeroPoint
    },
    measure(location, time) {
      const duration = time - last.time
      if (duration <= 0) return
      velocity = {
        x: (location.x - last.location.x) / duration,
        y: (location.y - last.location.y) / duration,
      }
      last = { location, time }
    },
    start(time) {
      if (isMoving() && time - last.time < REST_TIME) frame = window.requestAnimationFrame(step)
    },
    stop,
  }
}
