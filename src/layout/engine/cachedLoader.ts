import type { CallbackPromise } from '../../toolkit/async/callbackPromise'
import type { ReusabilityHelper } from '../store/reusability'
import { SharedTasks, type StartTask } from './sharedTasks'

export interface CachedLoaderContext {
  readonly store: Pick<ReusabilityHelper, 'track' | 'invalidate'>
  readonly startTask: StartTask
}

export interface CachedLoaderOptions<Arguments extends readonly unknown[], Result> {
  /** Where the store keeps the answers. */
  readonly kind: string
  readonly keyOf: (...request: Arguments) => string
  /** Answered while the load runs, and always without a loader. */
  readonly placeholder: Result
  readonly loader: ((...request: Arguments) => CallbackPromise<Result>) | undefined
}

interface Loading<Result> {
  result: Result
  readonly tasks: SharedTasks
}

/**
 * Loads once for each key and answers at once. The computation that asked is computed again when the answer comes
 * later, and with every further answer that a loader may give. A loader that throws leaves nothing behind, so that the
 * next request tries again. What no computation asks for any more is forgotten sooner or later.
 */
export function makeCachedLoader<Arguments extends readonly unknown[], Result>(
  { store, startTask }: CachedLoaderContext,
  { kind, keyOf, placeholder, loader }: CachedLoaderOptions<Arguments, Result>,
): (...request: Arguments) => Result {
  if (!loader) return () => placeholder
  return (...request) => {
    const key = keyOf(...request)
    const entry = store.track(kind, key, { whileRead: true })
    // Entries of this kind are written here alone.
    const known = entry.value as Loading<Result> | undefined
    if (known) {
      known.tasks.waitIn(startTask)
      return known.result
    }

    const loading: Loading<Result> = { result: placeholder, tasks: new SharedTasks() }
    entry.value = loading
    const finishTask = loading.tasks.start(startTask)
    let hasReturned = false
    try {
      loader(...request)(result => {
        loading.result = result
        if (hasReturned) store.invalidate(kind, key)
        finishTask()
      })
    } catch (error) {
      entry.value = undefined
      store.invalidate(kind, key)
      finishTask()
      throw error
    }
    hasReturned = true
    return loading.result
  }
}
