/*
 * Checks when arriving figures are previewed or published, on a fake clock. `showFigures` plays a
 * list of arrivals and writes down each showing with its time since the start, so a whole course
 * of loading can be compared as a list of strings.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { makeFigureArrival } from './figureArrival'
import { typesetInTurn } from './formulaTurns'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** Lets figures with so many pending loads arrive at the given milliseconds, and tells when which of them is shown. */
function showFigures(arrivals: readonly (readonly [time: number, pendingTasks: number])[]): readonly string[] {
  const shown: string[] = []
  const start = Date.now()
  const note = (way: string) => (figure: { pendingTasks: number }) => {
    shown.push(`${way} ${figure.pendingTasks} at ${Date.now() - start}`)
  }
  const arrival = makeFigureArrival({
    publish: note('publish'),
    preview: note('preview'),
  })
  for (const [time, pendingTasks] of arrivals) {
    // Advances by what is left until the arrival: from 100 to 300 that is 200. Waits that end in
    // between fire first, so their showings are noted before the next figure arrives.
    vi.advanceTimersByTime(start + time - Date.now())
    arrival.arrive({ pendingTasks })
  }
  // Lets waits that still run come to their end, such as the one behind "publish 3 at 2550" after
  // the last arrival at 2500.
  vi.advanceTimersByTime(5000)
  return shown
}

describe('the arrival of figures', () => {
  // In the last row the wait of 50 runs from the first incomplete figure at 100; the one at 120
  // replaces the figure but doesn't prolong the wait, so 8 is published at 150.
  it.each<[string, [number, number][], string[]]>([
    ['a complete figure at once', [[10, 0]], ['publish 0 at 10']],
    [
      'previews of a sheet that opens with many loads',
      [
        [0, 5],
        [100, 4],
        [300, 1],
        [400, 0],
      ],
      ['preview 4 at 200', 'publish 1 at 350', 'publish 0 at 400'],
    ],
    [
      'also a figure whose loads never end, once nothing has happened for a while',
      [
        [0, 5],
        [1000, 4],
        [2500, 3],
      ],
      ['preview 5 at 200', 'preview 4 at 1000', 'publish 4 at 2250', 'publish 3 at 2550'],
    ],
    [
      'no preview after a published figure',
      [
        [0, 5],
        [20, 0],
      ],
      ['publish 0 at 20'],
    ],
    [
      'the latest of the incomplete ones after a short wait',
      [
        [0, 0],
        [100, 9],
        [120, 8],
      ],
      ['publish 0 at 0', 'publish 8 at 150'],
    ],
  ])('shows %s', (_, arrivals, shown) => {
    expect(showFigures(arrivals)).toEqual(shown)
  })

  it('shows a sheet that opens once its formulas are there, unless they take very long', () => {
    // Has to be set before `showFigures` moves the clock. The typesetting at 1000 falls into the
    // wait for silence, and no incomplete figure is published before the complete one at 2000.
    setTimeout(() => typesetInTurn(() => {}), 1000)
    expect(
      showFigures([
        [0, 5],
        [2000, 0],
      ]),
    ).toEqual(['preview 5 at 200', 'publish 0 at 2000'])
    // From 99 pending loads at 0 down to 88 at 11000, never silent for longer than a second. That
    // the last is published at 11050, still incomplete, shows that the waiting has a limit.
    const steadily = Array.from({ length: 12 }, (_, second): [number, number] => [1000 * second, 99 - second])
    expect(showFigures(steadily)).toContain('publish 88 at 11050')
  })
})
