/*
 * Runs whole plans through the task graph and compares the resulting dates. Most tests load nodes
 * with `graphOf`, which schedules them at once, apply an edit and read all dates back through
 * `datesOf` as text such as `a 1-2`, first and last day. Days are numbers, with day 1 on Monday, 1
 * January 2024, so days 6 and 7 are a weekend. Expected values are worked out by hand, except in
 * the random test, which has a second, simpler scheduler to compare with. Each test builds its own
 * graphs, so they share no state.
 */
import { describe, expect, test } from 'vitest'
import { seededRandom } from '../../../../samples/generated'
import { DEPENDENCY_TYPES } from '../dependencies/dependency'
import { announced, datesOf, days, endOf, graphOf, startOf, task, weekendsOff } from '../plans.fixture'
import type { TaskJson } from '../records/taskJson'
import type { TaskGraph } from '../taskGraph'

test('the house of the textbooks is built in 44 days', () => {
  // Each word is an id, a length in days and the ids it waits for: `H9EG` takes 9 days after E and
  // G. The capturing group keeps the number in the split result, and spreading the last part gives
  // one predecessor per letter. Only A has a start, so the other dates must come from the
  // dependencies.
  const activities = 'A2 B4A C10B D6C E4C F5E G7D H9EG I7C J8FI K4J L5J M2H N6KL'.split(' ').map(text => {
    const [id = '', length = '', awaited = ''] = text.split(/(\d+)/)
    return task(id, id === 'A' ? 1 : null, Number(length), ...awaited)
  })
  const graph = graphOf(activities)
  // The lengths along this path add up: 2 + 4 + 10 + 4 + 5 + 8 + 5 + 6 = 44.
  expect(graph.calculateCriticalPath()).toMatchObject({ length: days(44), path: [...'ABCEFJLN'] })
  expect(graph.getTask('N')?.finish).toBe(endOf(44))
  expect(graph.validateSchedule()).toEqual({ isValid: true, errors: [] })
})

test('a scheduler that steps through day numbers finds the same dates in a thousand random plans', () => {
  for (let seed = 1; seed <= 1000; seed++) {
    const random = seededRandom(seed)
    const below = (limit: number) => Math.floor(random() * limit)
    // The clocks change on the days 91 and 301.
    const firstDay = seed % 4 < 2 ? 75 : 285
    const skips = seed % 2 === 0
    const holiday = firstDay + below(30)
    const works = (day: number) => !skips || ((day - 1) % 7 < 5 && day !== holiday)
    const walk = (from: number, count: number, step: number): number => {
      const left = works(from) ? count - 1 : count
      return left === 0 ? from : walk(from + step, left, step)
    }
    const jobs = Array.from({ length: 2 + below(9) }, (_, id) => ({
      id,
      start: firstDay + below(20),
      length: 1 + below(6),
    }))
    type Job = (typeof jobs)[number]
    const links = jobs.flatMap(to =>
      jobs
        .filter(from => from.id < to.id && random() < 0.35)
        .map(from => ({ from, to, type: DEPENDENCY_TYPES[below(4)] ?? 'FS', lag: below(9) - 4 })),
    )
    const lastDayOf = ({ start, length }: Job) => walk(start, length, 1)
    function pushUntilNothingMoves(): void {
      for (let moved = true; moved; ) {
        moved = false
        for (const { from, to, type, lag } of links) {
          const day = (type[0] === 'S' ? from.start : lastDayOf(from)) + lag + (type === 'FS' ? 1 : 0)
          const earliest = type[1] === 'S' ? day : walk(day, to.length, -1)
          moved ||= earliest > to.start
          to.start = Math.max(to.start, earliest)
        }
      }
    }

    const listed = [...jobs].reverse()
    const selectedDates = [new Date(Date.UTC(2024, 0, holiday)).toISOString().slice(0, 10)]
    const rule = { id: 'off', name: 'Off', type: 'NON_WORKING_DAY', frequency: 'NONE', selectedDates } as const
    const graph = graphOf(
      listed.map(job => ({
        ...task(`${job.id}`, job.start, job.length),
        dependencies: links
          .filter(({ to }) => to === job)
          .map(({ from, type, lag }) => ({ id: `${from.id}`, type, lag: days(lag) })),
      })),
      skips ? { ...weekendsOff, rules: [rule] } : undefined,
    )
    for (let move = 0; move < 5; move++) {
      pushUntilNothingMoves()
      const expected = listed.map(job => `${job.id} ${job.start}-${lastDayOf(job)}`).join(', ')
      expect(datesOf(graph), `seed ${seed}, move ${move}`).toBe(expected)
      const job = jobs[below(jobs.length)] as Job
      job.start += below(15) - 5
      graph.updateTaskStartTime(`${job.id}`, startOf(job.start))
    }
  }
})

type Edit = (graph: TaskGraph) => unknown

describe('an edit of times, with weekends off', () => {
  // Monday to Tuesday, then Wednesday to Friday, then the Saturday on which c begins to wait for its Monday.
  const plan = (lockDuration: boolean) =>
    graphOf(
      [task('a', 1, 2), { id: 'phase', children: [{ ...task('b', 3, 3, 'a'), lockDuration }, task('c', 6, 1, 'b')] }],
      weekendsOff,
    )

  test.each<[string, boolean, Edit, string]>([
    ['pushes followers', true, g => g.updateTaskStartTime('a', startOf(4)), 'a 4-5, phase 6-11, b 6-10, c 11-11'],
    ['pulls nobody earlier', true, g => g.updateTaskStartTime('a', startOf(-6)), 'a -6--5, phase 3-8, b 3-5, c 6-8'],
    [
      'stops at the earliest start',
      true,
      g => g.updateTaskStartTime('b', startOf(1)),
      'a 1-2, phase 3-8, b 3-5, c 6-8',
    ],
    ['clears a free task', true, g => g.updateTaskStartTime('a', undefined), 'a undated, phase 3-8, b 3-5, c 6-8'],
    ['moves a locked task', true, g => g.updateTaskFinishTime('b', endOf(9)), 'a 1-2, phase 5-10, b 5-9, c 10-10'],
    [
      'stretches an unlocked one',
      false,
      g => g.updateTaskFinishTime('b', endOf(9)),
      'a 1-2, phase 3-10, b 3-9, c 10-10',
    ],
    ['leaves it its last day', false, g => g.updateTaskStartTime('b', startOf(20)), 'a 1-2, phase 5-8, b 5-5, c 6-8'],
    ['moves it when told to', false, g => g.moveTaskStartTime('b', startOf(4)), 'a 1-2, phase 4-9, b 4-8, c 9-9'],
    [
      'keeps a finish on a day off',
      true,
      g => g.updateTaskTimes('b', startOf(4), endOf(6)),
      'a 1-2, phase 4-8, b 4-6, c 7-8',
    ],
    ['takes the weekend in', true, g => g.updateTaskDuration('a', days(5)), 'a 1-7, phase 8-11, b 8-10, c 11-11'],
  ])('%s', (_, isLocked, edit, expected) => {
    const graph = plan(isLocked)
    edit(graph)
    expect(datesOf(graph)).toBe(expected)
  })

  test.each<[Edit, string]>([
    [g => g.updateTaskDuration('a', 0), 'Duration cannot be less than one day, got 0'],
    [g => g.updateTaskDuration('a', days(36_501)), 'Duration cannot be greater than 36500 days'],
    [g => g.updateTaskDuration('a', Number.NaN), 'Duration must be a finite number, got NaN'],
    [g => g.updateTaskDuration('phase', days(2)), 'Cannot directly set duration for summary tasks.'],
    [g => g.updateTaskStartTime('b', Number.NaN), 'Start time must be a finite number, got NaN'],
    [g => g.updateTaskStartTime('a', -1), 'Start time cannot be negative'],
    [g => g.updateTaskStartTime('a', 9e15), "Cannot find a date in the calendar for task 'a'"],
    [g => g.updateTaskFinishTime('b', 9e15), "Cannot find a date in the calendar for task 'b'"],
    [g => g.updateTaskFinishTime('c', startOf(10)), "Start time must be less than finish time for task 'c'"],
    [g => g.updateTaskTimes('b', startOf(9), startOf(8)), 'Finish time cannot be less than start time'],
    [g => g.updateTaskProgress('a', 101), 'Progress cannot be greater than 100'],
    [g => g.updateTaskProgress('a', Number.NaN), 'Progress must be a finite number, got NaN'],
    [g => g.updateTaskLockDuration('phase', false), 'Cannot set duration lock for summary tasks.'],
    [g => g.updateDependency('a', 'b', { type: 'SS', lag: Number.NaN }), 'Lag must be a finite number, got NaN'],
    [g => g.updateTaskName('z', 'Z'), "Task with id 'z' does not exist"],
  ])('that is refused changes and announces nothing: %#', (edit, message) => {
    const graph = plan(false)
    const before = graph.toJson()
    expect(announced(graph, () => expect(() => edit(graph)).toThrow(message))).toEqual([])
    expect(graph.toJson()).toEqual(before)
  })
})

test('an edit that leaves its task where it was moves nobody else', () => {
  const follower = { ...task('c', 1, 2), dependencies: [{ id: 'b', type: 'FF' }] }
  const graph = graphOf([task('a', 1), task('b', 2, 1, 'a'), follower])
  graph.updateTaskTimes('c', startOf(1), endOf(1), true)
  expect(announced(graph, () => graph.moveTaskStartTime('b', startOf(1)))).toEqual([])
  expect(datesOf(graph)).toBe('a 1-1, b 2-2, c 1-1')
})

test('the initial schedule tells what it corrected', () => {
  const graph = graphOf([
    { id: 'phase', children: [task('a', 1, 1.5), task('b', null, 1, 'a')] },
    { id: 'c', dueDate: endOf(2), dependencies: [{ id: 'b' }] },
  ])
  expect(datesOf(graph)).toBe('phase 1-3, a 1-2, b 3-3, c 4-4')
  expect(
    graph.getInitializationCorrections().map(each => [each.taskId, each.field, each.reason, each.details]),
  ).toEqual([
    ['a', 'duration', 'duration_rounded_to_unit', 'rounded 129600000ms up to 172800000ms'],
    ['a', 'finish', 'inferred_with_non_working_days', `calculated from start=${startOf(1)}, duration=172800000`],
    ['b', 'start', 'inferred_from_predecessors', `calculated from constraints=${startOf(3)}`],
    ['b', 'finish', 'dependency_constraint', undefined],
    ['c', 'start', 'inferred_with_non_working_days', `calculated from finish=${endOf(2)}, duration=86400000`],
    ['c', 'start', 'dependency_constraint', `required>=${startOf(4)}`],
    ['c', 'finish', 'dependency_constraint', undefined],
    ['phase', 'start', 'summary_aggregation', undefined],
    ['phase', 'finish', 'summary_aggregation', undefined],
  ])
})

test('a cycle holds the tasks behind it, and none of its own', () => {
  const dated = (node: TaskJson, lastDay: number) => ({ ...node, dueDate: endOf(lastDay) })
  const graph = graphOf([task('x', 1), dated(task('a', 1, 2, 'b', 'x'), 2), task('b', 1, 1, 'a'), task('c', 1, 1, 'a')])
  graph.updateTaskStartTime('x', startOf(10))
  expect(datesOf(graph)).toBe('x 10-10, a 1-2, b 1-1, c 3-3')
  expect(graph.validateSchedule().errors).toEqual([
    'Schedule contains cycles',
    `Task 'a' violates dependency constraint. Required start: ${startOf(11)}, actual start: ${startOf(1)}`,
    `Task 'b' violates dependency constraint. Required start: ${startOf(3)}, actual start: ${startOf(1)}`,
  ])
  expect(() => graph.calculateCriticalPath()).toThrow('Cannot find longest path in a graph with cycles')
  graph.removeDependency('b', 'a')
  expect(datesOf(graph)).toBe('x 10-10, a 11-12, b 13-13, c 13-13')
})

test('what can not be computed keeps its times, and all else is scheduled', () => {
  const graph = graphOf([
    task('a', 1),
    task('endless', null, 1e8, 'a'),
    { ...task('type', 1), dependencies: [{ id: 'a', type: 'XX' }] },
    { ...task('lag', 1), dependencies: [{ id: 'a', lag: '3' }] },
    { ...task('far', 1), dependencies: [{ id: 'a', lag: 1e300 }] },
    { ...task('nulls', 1), dependencies: [{ id: 'a', type: null, lag: null }] },
  ])
  graph.updateTaskStartTime('a', startOf(5))
  expect(datesOf(graph)).toBe('a 5-5, endless undated, type 1-1, lag 1-1, far 1-1, nulls 6-6')
  const inConflict = graph.getAllTasks().filter(({ id }) => graph.detectTaskHasConflictDependency(id))
  expect(inConflict.map(({ id }) => id)).toEqual(['a', 'type', 'lag'])
})

test('a dependency that was given an unknown type says so', () => {
  const graph = graphOf([task('a', 1), task('b', 2, 1, 'a')])
  Object.assign(graph.getAllDependencies()[0]!, { type: 'XX' })
  expect(() => graph.calculateTaskMinStartTime('b')).toThrow('Unknown dependency type: XX')
})

test('neither a long chain nor a deep tree overflows the stack', () => {
  const chain = graphOf(Array.from({ length: 20_000 }, (_, n) => task(`${n}`, 1, 1, ...(n > 0 ? [`${n - 1}`] : []))))
  chain.updateTaskStartTime('0', startOf(8))
  expect(chain.getTask('19999')?.finish).toBe(endOf(20_007))

  let tree = task('leaf', 1)
  for (let level = 0; level < 20_000; level++) tree = { id: `${level}`, children: [tree] }
  const deep = graphOf([tree])
  deep.updateTaskStartTime('leaf', startOf(8))
  expect(deep.toJson()[0]?.startDate).toBe(startOf(8))
})
