/**
 * Hands a value to a callback: at once when the value is known, later otherwise. Layout and measuring run on these, so
 * that a run that meets only known values ends within one call. Each invocation starts whatever makes the value and
 * calls back once, unless its maker says otherwise. There is no failure: what cannot make its value never calls back.
 */
export type CallbackPromise<T> = (callback: (value: T) => void) => void

/** Cancels what it was returned for. */
export type CancelFunction = () => void

/** Calls back synchronously, every time. */
export function resolvedPromise<T>(value: T): CallbackPromise<T> {
  return callback => callback(value)
}

/** Remembers nothing: each invocation invokes the given promise again. */
export function mapPromise<T, R>(promise: CallbackPromise<T>, transform: (value: T) => R): CallbackPromise<R> {
  return callback => promise(value => callback(transform(value)))
}

/** Always calls back later. A rejection, and a failure of the callback, surface as an unhandled rejection. */
export function fromPlatformPromise<T>(platformPromise: Promise<T>): CallbackPromise<T> {
  return callback => {
    void platformPromise.then(callback)
  }
}

/** All values in the order of the promises, whatever the order in which they arrive. To be invoked once. */
export function allOfPromises<T>(promises: readonly CallbackPromise<T>[]): CallbackPromise<readonly T[]> {
  const values = new Array<T>(promises.length)
  let outstanding = promises.length
  return callback => {
    if (outstanding === 0) callback(values)
    promises.forEach((promise, index) => {
      promise(value => {
        values[index] = value
        outstanding -= 1
        if (outstanding === 0) callback(values)
      })
    })
  }
}
