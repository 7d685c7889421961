/*
 * Checks in which turn queued jobs run, on a clock that moves only when a job or a test adds to
 * `now`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { runnerInTurns } from './runners'

let now = 0
beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(performance, 'now').mockImplementation(() => now)
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('jobs run at once until they have taken long, and then in turns, in their order', () => {
  const done: number[] = []
  const run = runnerInTurns()
  const add = (number: number, duration: number) =>
    run(() => {
      now += duration
      done.push(number)
    })
  add(1, 10)
  add(2, 1000)
  for (const number of [3, 4, 5]) add(number, 150)
  expect(done).toEqual([1, 2])
  vi.advanceTimersToNextTimer()
  add(6, 10)
  // Job 4 starts with 150 of 200 ms spent and ends at 300, so 5 waits, and the short 6 must queue
  // behind it.
  expect(done).toEqual([1, 2, 3, 4])
  vi.runAllTimers()
  expect(done).toEqual([1, 2, 3, 4, 5, 6])
})

test('a turn is as long as the page was busy before it', () => {
  const done: number[] = []
  const run = runnerInTurns()
  for (let number = 1; number <= 9; number++) {
    run(() => {
      now += 300
      done.push(number)
    })
  }
  // The turn now lasts 1000 ms: job 5 still starts, at 900 spent, but job 6 would start at 1200.
  now += 1000
  vi.advanceTimersToNextTimer()
  expect(done).toEqual([1, 2, 3, 4, 5])
})
