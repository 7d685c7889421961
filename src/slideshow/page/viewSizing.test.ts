/*
 * Runs the size poll on a fake clock with scripted widths, and compares the widths applied, the
 * number of readings and the time elapsed.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { makeSizePoll } from './viewSizing'

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

// In the first row three empty checks, the new size and five confirmations make 9.
it.each<[string, (check: number) => number, number[], number, number]>([
  ['comes late and then stays', check => (check < 3 ? 0 : 800), [800], 9, 3 * 15 + 5 * 100],
  ['changes once', check => (check < 3 ? 800 : 600), [800, 600], 9, 8 * 100],
  ['never comes', () => 0, [], 50, 49 * 15],
])('watches a size that %s', (_, widthAt, applied, checks, time) => {
  vi.useFakeTimers({ now: 0 })
  vi.spyOn(console, 'info').mockImplementation(() => {})
  const widths: number[] = []
  let count = 0
  makeSizePoll(
    () => ({ width: widthAt(count++), height: 400 }),
    ({ width }) => widths.push(width),
  )()
  vi.runAllTimers()
  expect([widths, count, Date.now()]).toEqual([applied, checks, time])
})
