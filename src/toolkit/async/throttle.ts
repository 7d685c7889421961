export interface Throttled<Arguments extends readonly unknown[]> {
  (...args: Arguments): void
  /** Drops a pending run. By default all later calls are ignored too; with false the next call counts as the first. */
  readonly cancel: (stop?: boolean) => void
}

/**
 * Runs a function at most once in `wait` milliseconds, with the latest arguments. The first call waits as well, unless
 * `leading` is set.
 */
export function throttle<Arguments extends readonly unknown[]>(
  run: (...args: Arguments) => void,
  wait = 300,
  leading = false,
): Throttled<Arguments> {
  let lastRun: number | null = null
  let timer: ReturnType<typeof setTimeout> | null = null
  let latest: Arguments | null = null
  let isStopped = false

  const clearTimer = (): void => {
    if (timer !== null) clearTimeout(timer)
    timer = null
  }
  const runNow = (): void => {
    clearTimer()
    lastRun = Date.now()
    if (latest !== null) run(...latest)
  }
  const throttled = (...args: Arguments): void => {
    if (isStopped) return
    latest = args
    // A clock set back must not put the next run off by hours.
    const elapsed = lastRun === null ? 0 : Math.max(0, Date.now() - lastRun)
    if ((leading && lastRun === null) || elapsed >= wait) runNow()
    else timer ??= setTimeout(runNow, wait - elapsed)
  }
  const cancel = (stop = true): void => {
    clearTimer()
    lastRun = null
    isStopped = stop
  }
  return Object.assign(throttled, { cancel })
}
