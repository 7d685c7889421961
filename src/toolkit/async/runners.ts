import type { CancelFunction } from './callbackPromise'

/** The timer functions of a window. */
export interface Timers<Timer> {
  setTimeout(callback: () => void, delay: number): Timer
  clearTimeout(timer: Timer): void
}

/** Runs callbacks after a delay in milliseconds. Canceling one that has run is harmless. */
export function delayedRunner<Timer>(
  timers: Timers<Timer>,
  defaultDelay = 0,
): (callback: () => void, delay?: number) => CancelFunction {
  return (callback, delay = defaultDelay) => {
    const timer = timers.setTimeout(callback, delay)
    return () => timers.clearTimeout(timer)
  }
}

/** Runs a callback as a task of its own after the current one. */
export function nextTick(callback: () => void): void {
  setTimeout(callback, 0)
}

/** In milliseconds: short enough that nobody notices, and the first after what was going on has been drawn. */
const SPARE_STEP = 4
const PAUSE_BETWEEN_STEPS = 12
const PAUSE_BEFORE_STEPS = 200

/** Does what nobody waits for, in steps. Each of them answers whether anything is left. */
export function runInSpareTime(step: (mayGoOn: () => boolean) => boolean): CancelFunction {
  const run = (): void => {
    const end = performance.now() + SPARE_STEP
    if (step(() => performance.now() < end)) timer = setTimeout(run, PAUSE_BETWEEN_STEPS)
  }
  let timer = setTimeout(run, PAUSE_BEFORE_STEPS)
  return () => clearTimeout(timer)
}

/** In milliseconds. */
const SHORT_TURN = 200

/**
 * Runs jobs at once, in their order. When they have taken long, the page goes on before the next. Where it is busy for
 * longer then, as with the layout of a large map on a slow device, the next turn is as long, so that few are needed.
 */
export function runnerInTurns(): (job: () => void) => void {
  const waiting: (() => void)[] = []
  let spent = 0
  let longestTurn = SHORT_TURN
  let endOfLastJob = 0
  let isTurnPlanned = false

  function run(job: () => void): void {
    if (waiting.length > 0 || spent > longestTurn) waiting.push(job)
    else {
      const start = performance.now()
      job()
      endOfLastJob = performance.now()
      spent += endOfLastJob - start
    }
    if (!isTurnPlanned) nextTick(beginTurn)
    isTurnPlanned = true
  }

  function beginTurn(): void {
    isTurnPlanned = false
    spent = 0
    longestTurn = Math.max(SHORT_TURN, performance.now() - endOfLastJob)
    for (const job of waiting.splice(0)) run(job)
  }
  return run
}

export interface CancelableManager {
  readonly collect: (cancel: CancelFunction) => void
  readonly cancelAll: () => void
}

/** Collects cancel functions, to call them all at once in the order in which they came. */
export function cancelableManager(): CancelableManager {
  let cancels: CancelFunction[] = []
  return {
    collect: cancel => {
      cancels.push(cancel)
    },
    cancelAll: () => {
      const collected = cancels
      cancels = []
      for (const cancel of collected) cancel()
    },
  }
}

/** First f, then g. Of a delayed runner and a manager's `collect` it makes a runner that one `cancelAll` cancels. */
export function composeBinary<Arguments extends readonly unknown[], Middle, Result>(
  f: (...args: Arguments) => Middle,
  g: (middle: Middle) => Result,
): (...args: Arguments) => Result {
  return (...args) => g(f(...args))
}
