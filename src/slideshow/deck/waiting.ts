/** Waits for so many milliseconds, or until the signal aborts. For no time it sets no timer. */
export function sleep(duration: number, signal?: AbortSignal): Promise<void> {
  if (duration <= 0) return Promise.resolve()
  return waitFor(done => {
    const timer = setTimeout(done, duration)
    return () => clearTimeout(timer)
  }, signal)
}

/** Answers null if the promise has no answer after so many milliseconds. */
export async function answerWithin<Answer>(duration: number, answer: Promise<Answer>): Promise<Answer | null> {
  const waiting = new AbortController()
  try {
    return await Promise.race([answer, sleep(duration, waiting.signal).then(() => null)])
  } finally {
    waiting.abort()
  }
}

/** Waits until `watch` calls back or the signal aborts, and then ends the watch by the function that it answered. */
export function waitFor(watch: (done: () => void) => () => void, signal?: AbortSignal): Promise<void> {
  if (signal?.aborted) return Promise.resolve()
  return new Promise(resolve => {
    const done = () => {
      stopWatching()
      signal?.removeEventListener('abort', done)
      resolve()
    }
    const stopWatching = watch(done)
    signal?.addEventListener('abort', done)
  })
}
