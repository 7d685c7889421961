/*
 * Fades views in and out as they enter, change and leave. One controller animates numbers, keyed
 * by view and property, in a single frame loop, and also holds the phase of each view for the
 * current render. The reconciler must run before the views are drawn: it sets those phases and
 * keeps removed views in the list while they fade. Drawing then reads the phase and starts, turns
 * or stops the animation. When a leaving view has settled, the controller calls back, the
 * reconciler lets go of the view and asks for another render.
 */
import { clamp } from '../../../basics/numbers'
import type { Easing, ViewRecord } from '../../view/viewRecord'
import { setOrRemoveAttribute } from '../elements'

/** What happens to a view in one render. */
export type TransitionPhase = 'enter' | 'update' | 'exit'

/** Runs a callback once at the next animation frame, with that frame's time in milliseconds. */
export type FrameRequest = (callback: (time: number) => void) => unknown

export interface AnimationController {
  /** Starts the animation of a property, or turns a running one towards `to`. `apply` writes a value. */
  drive(
    viewId: string,
    property: string,
    to: number,
    duration: number,
    easing: Easing,
    from: number,
    apply: (value: number) => void,
  ): void
  /**
   * Ends an animation where it is, without writing its end value. If it was the last one of the
   * view, the settle callbacks run before this returns.
   */
  stop(viewId: string, property: string): void
  isRunning(viewId: string, property: string): boolean
  hasRunning(viewId: string): boolean
  /**
   * The controller only stores phases; they have no influence on running animations.
   */
  setPendingPhase(viewId: string, phase: TransitionPhase): void
  getPendingPhase(viewId: string): TransitionPhase | null
  clearPendingPhases(): void
  /** Calls back once, the next time that an animation of the view ended and none runs any more. */
  notifyOnAllSettled(viewId: string, callback: () => void): void
}

interface Animation {
  readonly viewId: string
  from: number
  to: number
  easing: Easing
  duration: number
  /**
   * Milliseconds away from `from`, kept between 0 and `duration`. It counts down while `direction`
   * is -1, so turning back takes as long as the way already gone.
   */
  elapsed: number
  direction: 1 | -1
  apply: (value: number) => void
}

/** Values closer than this count as equal. */
const valueTolerance = 0.001
/** What one frame advances animations by at most, so that they don't jump after the page was busy or hidden. */
const longestStep = 64

/**
 * Each curve leads from 0 to 1. The two halves of `easeInOut` meet at 0.5, where both give 0.5.
 */
const easings: Record<Easing, (t: number) => number> = {
  linear: t => t,
  easeIn: t => t * t,
  easeOut: t => t * (2 - t),
  easeInOut: t => (t < 0.5 ? 2 * t * t : -1 + (4 - 2 * t) * t),
}

function currentValueOf({ from, to, easing, duration, elapsed }: Animation): number {
  // Without a duration the animation counts as complete, which also avoids dividing by zero.
  const fraction = duration <= 0 ? 1 : clamp(elapsed / duration, 0, 1)
  return from + (to - from) * easings[easing](fraction)
}

function isClose(a: number, b: number): boolean {
  return Math.abs(a - b) < valueTolerance
}

export function makeAnimationController(requestFrame: FrameRequest): AnimationController {
  const animations = new Map<string, Animation>()
  // Running animations per view. An entry is deleted when it falls to zero, so its mere presence
  // means that something runs.
  const runningCounts = new Map<string, number>()
  const pendingPhases = new Map<string, TransitionPhase>()
  const settleCallbacks = new Map<string, (() => void)[]>()
  // True from the first request for `advance` until a frame ends with no animations left, so that
  // there is one loop however many animations start.
  let isLooping = false
  let lastFrameTime: number | null = null

  const keyOf = (viewId: string, property: string) => `${viewId}:${property}`
  const hasRunning = (viewId: string) => runningCounts.has(viewId)

  function register(key: string, animation: Animation): void {
    animations.set(key, animation)
    runningCounts.set(animation.viewId, (runningCounts.get(animation.viewId) ?? 0) + 1)
  }

  function unregister(key: string, { viewId }: Animation): void {
    animations.delete(key)
    const left = (runningCounts.get(viewId) ?? 0) - 1
    if (left > 0) runningCounts.set(viewId, left)
    else runningCounts.delete(viewId)
  }

  function settle(viewId: string): void {
    // An earlier callback of the same frame, or a `drive` since the frame was requested, may have
    // started a new animation; the callbacks then wait for that one.
    if (hasRunning(viewId)) return
    const callbacks = settleCallbacks.get(viewId) ?? []
    // Removed before the calls, so that a callback registered by one of them is kept for the next
    // time.
    settleCallbacks.delete(viewId)
    for (const callback of callbacks) callback()
  }

  function settleAtNextFrame(viewId: string): void {
    // `drive` is called in the middle of a render, and a callback may ask for another render, so
    // it must not run before `drive` returns.
    if (!hasRunning(viewId) && settleCallbacks.has(viewId)) requestFrame(() => settle(viewId))
  }

  function startLoop(): void {
    if (isLooping || animations.size === 0) return
    isLooping = true
    // The first frame then advances by 0, and the pause since an earlier loop is not counted.
    lastFrameTime = null
    requestFrame(advance)
  }

  function advance(time: number): void {
    const step = lastFrameTime === null ? 0 : Math.min(time - lastFrameTime, longestStep)
    lastFrameTime = time
    const settled: string[] = []
    // Goes over a copy because finished animations leave the map on the way, and one that `apply`
    // adds should wait for the next frame.
    for (const [key, animation] of [...animations]) {
      const { duration, direction } = animation
      animation.elapsed = clamp(animation.elapsed + step * direction, 0, duration)
      animation.apply(currentValueOf(animation))
      const hasFinished = direction === 1 ? animation.elapsed >= duration : animation.elapsed <= 0
      if (!hasFinished) continue
      unregister(key, animation)
      // With several animated properties, a view settles only when the last of them has ended.
      if (!hasRunning(animation.viewId)) settled.push(animation.viewId)
    }
    settled.forEach(settle)
    // Checked after the callbacks, since an animation they start finds `isLooping` still set and
    // requests no frame itself.
    if (animations.size > 0) {
      requestFrame(advance)
    } else {
      isLooping = false
      lastFrameTime = null
    }
  }

  return {
    drive(viewId, property, to, duration, easing, from, apply) {
      const key = keyOf(viewId, property)
      const running = animations.get(key)
      if (!running) {
        if (duration <= 0 || isClose(from, to)) {
          apply(to)
          settleAtNextFrame(viewId)
          return
        }
        register(key, { viewId, from, to, easing, duration, elapsed: 0, direction: 1, apply })
        // Writes the start value right away, so that the end value doesn't show until the first
        // frame.
        apply(from)
        startLoop()
        return
      }
      // The newest `apply` takes over, as it may write to another element than the one before.
      running.apply = apply
      // Going from 0 to 1 in 100 ms, linear and 60 ms in: a target of 1 just carries on, 0 runs
      // back in 60 ms, and 0.5 starts afresh from 0.6. In the first two cases the new duration and
      // easing are ignored; in all three `from` is.
      if (isClose(to, running.to)) {
        running.direction = 1
      } else if (isClose(to, running.from)) {
        running.direction = -1
      } else {
        // Must be read before the fields it is computed from are overwritten.
        const current = currentValueOf(running)
        Object.assign(running, { from: current, to, easing, duration, elapsed: 0, direction: 1 })
        if (duration <= 0 || isClose(current, to)) {
          unregister(key, running)
          apply(to)
          settleAtNextFrame(viewId)
          return
        }
      }
      startLoop()
    },
    stop(viewId, property) {
      const key = keyOf(viewId, property)
      const running = animations.get(key)
      if (!running) return
      unregister(key, running)
      settle(viewId)
    },
    isRunning: (viewId, property) => animations.has(keyOf(viewId, property)),
    hasRunning,
    setPendingPhase: (viewId, phase) => void pendingPhases.set(viewId, phase),
    getPendingPhase: viewId => pendingPhases.get(viewId) ?? null,
    clearPendingPhases: () => pendingPhases.clear(),
    notifyOnAllSettled(viewId, callback) {
      settleCallbacks.set(viewId, [...(settleCallbacks.get(viewId) ?? []), callback])
    },
  }
}

export interface TransitionPhaseReconciler {
  /** The views to draw for a new list: the list itself and, above it, the removed views that still fade out. */
  reconcile(views: readonly ViewRecord[]): readonly ViewRecord[]
}

/**
 * Decides before each full render which top-level views enter, stay or leave. `renderAgain` is called when a view has
 * faded out and must go.
 */
export function makeTransitionPhaseReconciler(
  controller: AnimationController,
  renderAgain: () => void,
): TransitionPhaseReconciler {
  // Only the views of the last list that have transitions; others leave without an exit phase.
  let previousViews = new Map<string, ViewRecord>()
  const exitingViews = new Map<string, ViewRecord>()

  function startExit(view: ViewRecord): void {
    const exit = view.transitions?.opacity?.exit
    if (!exit) return
    // The exit value becomes the opacity that drawing aims for. The same copy is listed in every
    // render until the view is gone, so it counts as unchanged there, and its identity tells this
    // exit from a later one.
    const copy = { ...view, opacity: exit.to }
    exitingViews.set(view.id, copy)
    controller.notifyOnAllSettled(view.id, () => {
      // The view may have come back meanwhile, and even be leaving anew.
      if (exitingViews.get(view.id) !== copy) return
      exitingViews.delete(view.id)
      renderAgain()
    })
  }

  return {
    reconcile(views) {
      controller.clearPendingPhases()
      if (previousViews.size === 0 && exitingViews.size === 0 && !views.some(view => view.transitions)) return views

      const currentViews = new Map<string, ViewRecord>()
      const listedIds = new Set<string>()
      for (const view of views) {
        listedIds.add(view.id)
        // Taken out even if the view has no transitions any more, or it would be listed twice. A
        // view that came back gets 'update', so its fade turns round instead of starting again
        // from the enter value.
        const cameBack = exitingViews.delete(view.id)
        if (!view.transitions) continue
        currentViews.set(view.id, view)
        controller.setPendingPhase(view.id, cameBack || previousViews.has(view.id) ? 'update' : 'enter')
      }
      for (const [id, view] of previousViews) {
        // Compares with all listed ids, because a view that merely lost its transitions has not
        // left.
        if (!listedIds.has(id) && !exitingViews.has(id)) startExit(view)
      }
      for (const id of exitingViews.keys()) controller.setPendingPhase(id, 'exit')
      previousViews = currentViews
      return exitingViews.size === 0 ? views : [...views, ...exitingViews.values()]
    },
  }
}

/** Brings an element's opacity to that of its view: at once, or gradually where the view asks for it. */
export function updateOpacityTransition(
  controller: AnimationController | null | undefined,
  element: Element,
  view: ViewRecord,
  previous: ViewRecord | null | undefined,
): void {
  const target = view.opacity ?? 1
  const phase = controller?.getPendingPhase(view.id) ?? null
  const isRunning = controller?.isRunning(view.id, 'opacity') ?? false
  const hasChanged = view.opacity !== previous?.opacity
  // A running animation is passed on even if the opacity is the same, so that it gets the new
  // `apply`.
  if (phase !== 'enter' && phase !== 'exit' && !isRunning && !hasChanged) return

  const transitions = view.transitions?.opacity
  const ofPhase = phase && transitions?.[phase]
  // A running animation without a transition for this phase borrows another one of the view, so
  // that it is steered on rather than cut off.
  const transition = ofPhase ?? (isRunning ? (transitions?.update ?? transitions?.enter ?? transitions?.exit) : null)
  if (!controller || !transition) {
    // Stopping comes first, or the next frame would overwrite the value written below.
    controller?.stop(view.id, 'opacity')
    if (hasChanged || isRunning) setOrRemoveAttribute(element, 'opacity', target)
    return
  }
  // A leaving view with opacity 0.5 fades from 0.5; one without an opacity starts from 1.
  const start = (phase === 'enter' ? transitions?.enter?.from : null) ?? previous?.opacity ?? 1
  controller.drive(view.id, 'opacity', target, transition.duration, transition.easing ?? 'linear', start, value =>
    setOrRemoveAttribute(element, 'opacity', value),
  )
}
