import type { CallbackPromise } from './callbackPromise'

/**
 * A loader that loads once for each key: requests that come while a load runs wait for it, later ones get the
 * remembered result at once. Results are kept as long as the loader.
 */
export function makeKeyedLoader<Request, Result>(
  loader: (request: Request) => CallbackPromise<Result>,
  keyOf: (request: Request) => string,
): (request: Request) => CallbackPromise<Result> {
  const results = new Map<string, { readonly result: Result }>()
  const waiters = new Map<string, ((result: Result) => void)[]>()
  return request => callback => {
    const key = keyOf(request)
    const loaded = results.get(key)
    if (loaded) {
      callback(loaded.result)
      return
    }
    const waiting = waiters.get(key)
    if (waiting) {
      waiting.push(callback)
      return
    }
    const callbacks = [callback]
    waiters.set(key, callbacks)
    loader(request)(result => {
      results.set(key, { result })
      waiters.delete(key)
      for (const waitingCallback of callbacks) waitingCallback(result)
    })
  }
}

export interface BatcherOptions {
  /** Is handed the flush function whenever an item is added, and calls it when the batch is to be delivered. */
  readonly debounce?: (flush: () => void) => void
  /** So many queued items are delivered at once; 0 for no limit. */
  readonly maxCount?: number
}

/** Queues items and hands them on as one list. */
export function makeBatcher<T>(
  consumer: (items: readonly T[]) => void,
  { debounce, maxCount = 0 }: BatcherOptions,
): (item: T) => void {
  let pending: T[] = []
  const flush = (): void => {
    if (pending.length === 0) return
    const items = pending
    pending = []
    consumer(items)
  }
  return item => {
    pending.push(item)
    if (maxCount > 0 && pending.length >= maxCount) flush()
    else debounce?.(flush)
  }
}

/** Runs what it is asked to run once the current synchronous work has ended; requests made until then share one run. */
export function microtaskDebouncer(): (flush: () => void) => void {
  const requested = new Set<() => void>()
  const runRequested = (): void => {
    const flushes = [...requested]
    requested.clear()
    for (const flush of flushes) flush()
  }
  return flush => {
    if (requested.size === 0) queueMicrotask(runRequested)
    requested.add(flush)
  }
}
