/*
 * Times the Gantt chart in a real page, from the first drawing through scrolling, dragging and
 * zooming to PNG export and printing. `planOf` makes a chain of tasks, `show` mounts it, and the
 * rows then act on the page's elements or on the chart returned. Single steps are measured by
 * `busyTime` as work of the main thread; the other rows take elapsed time. One chart is mounted at
 * a time: `shown` remembers it, so that `emptyElement` can unmount it before the next.
 */
import { MS_PER_DAY } from '../../src/document/schedule/localClock'
import type { Gantt } from '../../src/tasks/gantt/createGantt'
import { createGantt, TaskGraph } from '../../src/tasks/gantt/gantt'
import { painted, pause } from '../frames'
import type { PageTools } from '../page'
import { median, medianTime, type Row } from '../row'

const CELL = 126

/** From today on. Each task waits for the one before: for its finish so often that the plan takes that many days. */
function planOf(count: number, days: number): TaskGraph {
  // Local midnight as a timestamp. All tasks get this same start, so it is the dependencies alone
  // that spread them over the days.
  const startDate = new Date().setHours(0, 0, 0, 0)
  // Rounds down to a multiple of 3, the duration of a task in days. With 2,000 tasks over 730
  // days, tasks 0 to 8 get day 0 and task 9 gets day 3, so task 9 waits for the finish of task 8,
  // while tasks 1 to 8 are tied to the start of the one before. Task 1999 gets day 729.
  const dayOfTask = (index: number) => 3 * Math.floor((index * days) / count / 3)
  const forest = Array.from({ length: count }, (_, index) => ({
    id: `task-${index}`,
    name: `Task number ${index}`,
    startDate,
    duration: 3 * MS_PER_DAY,
    progress: (index * 7) % 101,
    dependencies:
      index > 0 ? [{ id: `task-${index - 1}`, type: dayOfTask(index) > dayOfTask(index - 1) ? 'FS' : 'SS' }] : [],
  }))
  return TaskGraph.fromJson(forest, { ignoreCache: true })
}

/**
 * Builds a new graph on each call, so a plan that one row has dragged about isn't passed on to the
 * next.
 */
const largePlan = () => planOf(2000, 730)

let shown: Gantt | null = null

function emptyElement(): HTMLElement {
  // Comes before `replaceChildren`, so that the old chart is unmounted while its element is still
  // in the page.
  shown?.unmount()
  const element = document.createElement('div')
  element.style.cssText = 'width: 1180px; height: 780px'
  document.body.replaceChildren(element)
  return element
}

/**
 * The default element is made on each call that passes none, which also unmounts the previous
 * chart. The first row passes its own, so that this clearing belongs to its preparation.
 */
async function show(taskGraph: TaskGraph, element = emptyElement()): Promise<Gantt> {
  shown = createGantt(element, { taskGraph })
  await painted(window)
  return shown
}

/** How long the main thread works on a step and all that follows from it. `prepare` is not measured. */
async function busyTime(step: (run: number) => unknown, prepare?: () => unknown): Promise<number> {
  const { mainThreadTime } = window as unknown as PageTools
  const times: number[] = []
  for (let run = 0; run < 20; run++) {
    await prepare?.()
    // Lets work left over from the preparation or the previous run finish before the counter is
    // read. The pause and the paint after the step do the opposite: they let its delayed work be
    // counted.
    await pause(50)
    const before = await mainThreadTime()
    step(run)
    await pause(30)
    await painted(window)
    times.push((await mainThreadTime()) - before)
  }
  // The first five of the 20 runs serve as warm-up; the median is that of the other 15.
  return median(times.slice(5))
}

/** Presses the middle of the first bar; answers a function that moves the mouse, or releases it, so far from there. */
function pressFirstBar() {
  const bar = document.querySelector('.gantt-task')!
  const { x, y, width } = bar.getBoundingClientRect()
  // Distances count from the point of the press, not from the last move: 10 and then 20 leaves the
  // mouse 20 away. The bar's place is read only once, before it moves.
  const send = (type: string, distance: number) => {
    const place = { clientX: x + width / 2 + distance, clientY: y + 20 }
    bar.dispatchEvent(new MouseEvent(type, { ...place, bubbles: true, buttons: type === 'mouseup' ? 0 : 1 }))
  }
  send('mousedown', 0)
  return send
}

const rows: readonly Row[] = [
  {
    name: 'the first drawing of 2,000 tasks over two years',
    goal: 150,
    measure: () =>
      medianTime(
        () => ({ graph: largePlan(), element: emptyElement() }),
        ({ graph, element }) => show(graph, element),
        { runs: 5, warmUps: 0 },
      ),
  },
  {
    name: 'a step of scrolling there, down and along',
    goal: 8,
    async measure() {
      await show(largePlan())
      return busyTime(() => document.querySelector('.gantt-chart-viewport')?.scrollBy(92, 88))
    },
  },
  {
    name: 'a step of dragging a bar',
    goal: 8,
    async measure() {
      await show(largePlan())
      const send = pressFirstBar()
      // Starts at 10 because a move by 0 would change nothing; the last of the 20 runs is 200
      // away. The button stays down throughout.
      return busyTime(run => send('mousemove', 10 * (run + 1)))
    },
  },
  {
    name: 'a step of zooming',
    goal: 16,
    async measure() {
      const gantt = await show(largePlan())
      // Goes from 100 down to 5 in run 19, so the zoom stays above zero. More runs in `busyTime`
      // would need smaller steps here.
      return busyTime(run => gantt.setZoom(100 - 5 * run))
    },
  },
  {
    name: 'a release that moves all 2,000',
    goal: 60,
    async measure() {
      const graph = largePlan()
      await show(graph)
      const lastStart = graph.getTask('task-1999')?.start
      let send: ReturnType<typeof pressFirstBar>
      // Runs as the unmeasured preparation, so that only the release is counted. It looks up the
      // bar anew, since the previous release has moved it.
      const hold = () => {
        send = pressFirstBar()
        send('mousemove', CELL)
      }
      const time = await busyTime(() => send('mouseup', CELL), hold)
      // Without this check, a drag that did nothing would pass as a very fast one. The last task
      // can move only through the whole chain of dependencies. A missing task fails too, since
      // `undefined` equals `undefined`.
      if (graph.getTask('task-1999')?.start === lastStart) throw new Error('The last task did not move')
      return time
    },
  },
  {
    name: 'a PNG of 100 tasks over 60 days, at scale 2',
    goal: 4500,
    measure: () =>
      medianTime(
        () => show(planOf(100, 60)),
        gantt => gantt.exportChart({ format: 'png' }),
        { runs: 1, warmUps: 0 },
      ),
  },
  {
    name: '200 tasks over a year, ready to print at actual size',
    goal: 5000,
    async measure() {
      const gantt = await show(planOf(200, 365))
      const start = performance.now()
      const job = await gantt.preparePrint({ pageSize: 'A4', orientation: 'portrait' })
      document.body.append(job.printElement)
      await painted(window)
      const time = performance.now() - start
      // Only after the time is taken, so that the cleanup isn't part of it.
      job.cleanup()
      return time
    },
  },
]
export default rows
