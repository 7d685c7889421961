/*
 * Checks the helpers for values and work that arrive later: collecting, loading once, batching,
 * canceling and throttling. A fake clock is installed before each test, so delays pass only when a
 * test advances it. Where a promise or loader owes an answer, the test keeps the callback in an
 * array and calls it when it wants the value to arrive.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { allOfPromises, type CallbackPromise, mapPromise, resolvedPromise } from './callbackPromise'
import { makeBatcher, makeKeyedLoader, microtaskDebouncer } from './loaders'
import { cancelableManager, composeBinary, delayedRunner } from './runners'
import { throttle } from './throttle'

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

test('all values arrive once, in the order of the promises', () => {
  const callbacks: ((value: string) => void)[] = []
  const later: CallbackPromise<string> = callback => callbacks.push(callback)
  const received: unknown[] = []
  allOfPromises([later, mapPromise(resolvedPromise(2), String), later])(values => received.push(values))
  // The middle promise answers at once and stores no callback, so index 1 belongs to the third
  // promise. It answers first, yet its value must come last.
  callbacks[1]!('last')
  expect(received).toEqual([])
  callbacks[0]!('first')
  expect(received).toEqual([['first', '2', 'last']])
})

test('a keyed loader loads once for a key and remembers the result', () => {
  const answers: ((value: string) => void)[] = []
  const loader = vi.fn(
    (_request: { key: string }): CallbackPromise<string> =>
      callback =>
        answers.push(callback),
  )
  const load = makeKeyedLoader(loader, request => request.key)
  const log: string[] = []
  load({ key: 'a' })(value => log.push(`1${value}`))
  load({ key: 'a' })(value => log.push(`2${value}`))
  // In a plain object this key would find an inherited member. Here it must start a load of its
  // own, which is never answered, so `3` stays out of the log while the loader counts two calls.
  load({ key: 'constructor' })(value => log.push(`3${value}`))
  answers[0]!('x')
  load({ key: 'a' })(value => log.push(`4${value}`))
  expect(log).toEqual(['1x', '2x', '4x'])
  expect(loader).toHaveBeenCalledTimes(2)
})

test('a batcher delivers full batches at once and the rest after the synchronous work', async () => {
  const batches: (readonly number[])[] = []
  const add = makeBatcher<number>(items => batches.push(items), { debounce: microtaskDebouncer(), maxCount: 3 })
  for (const item of [1, 2, 3, 4, 5]) add(item)
  // The third item reaches `maxCount` and is delivered inside `add`; 4 and 5 wait for the
  // microtask that item 1 requested.
  expect(batches).toEqual([[1, 2, 3]])
  await Promise.resolve()
  expect(batches).toEqual([
    [1, 2, 3],
    [4, 5],
  ])
})

test('one call cancels every pending callback of a runner', () => {
  const manager = cancelableManager()
  const run = composeBinary(delayedRunner(globalThis, 10), manager.collect)
  const log: string[] = []
  run(() => log.push('soon'), 5)
  run(() => log.push('never'), 20)
  vi.advanceTimersByTime(10)
  manager.cancelAll()
  vi.advanceTimersByTime(100)
  expect(log).toEqual(['soon'])
})

test('a throttled function runs with the latest arguments, at most once in the time', () => {
  const calls: number[] = []
  const throttled = throttle((value: number) => calls.push(value), 100)
  throttled(1)
  throttled(2)
  expect(calls).toEqual([])
  vi.advanceTimersByTime(100)
  expect(calls).toEqual([2])
  vi.advanceTimersByTime(60)
  // The last run was at 100 and it is now 160, so 40 of the 100 ms remain and the run comes at
  // 200.
  throttled(3)
  vi.advanceTimersByTime(39)
  expect(calls).toEqual([2])
  vi.advanceTimersByTime(1)
  expect(calls).toEqual([2, 3])
  // With false, the call with 4 starts a new wait of 100 ms. The second cancel drops that run and
  // also makes the call with 5 do nothing.
  throttled.cancel(false)
  throttled(4)
  throttled.cancel()
  throttled(5)
  vi.advanceTimersByTime(1000)
  expect(calls).toEqual([2, 3])
})

test('a leading call runs at once', () => {
  const calls: number[] = []
  const throttled = throttle((value: number) => calls.push(value), 100, true)
  throttled(1)
  throttled(2)
  expect(calls).toEqual([1])
  vi.advanceTimersByTime(100)
  expect(calls).toEqual([1, 2])
})
