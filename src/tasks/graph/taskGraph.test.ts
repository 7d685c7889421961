/*
 * Pins down what a `TaskGraph` tells its listeners, when it tells them, which dependencies it
 * allows, and how plans pass through JSON. Most cases build a small graph, edit or query it, and
 * compare the announced operations or the resulting plan. The graph that `fromJson` built last
 * outlives a single test, so the cases about reuse first build the graph they expect to get back,
 * or not.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { configureLogger, type LogRecord } from './operations/logger'
import { deserializeOperations, serializeOperations } from './operations/taskOperation'
import { announced, datesOf, days, endOf, graphOf, startOf, task, weekendsOff } from './plans.fixture'
import type { TaskJson } from './records/taskJson'
import { TaskGraph } from './taskGraph'

// The fake clock and the logger settings are shared by all tests here, so a test that changes them
// would otherwise affect the next ones.
afterEach(() => {
  vi.useRealTimers()
  configureLogger()
})

const mei = { id: 'mei', name: 'Mei', avatarUrl: '' }
/**
 * Task a takes day 1, b waits for it on day 2, and c takes day 1 inside phase. Being a function,
 * it keeps the edits of one case out of the next.
 */
const plan = () =>
  graphOf([task('a', 1), task('b', 2, 1, 'a'), { id: 'phase', children: [{ ...task('c', 1), assignees: [mei] }] }])

type Edit = (graph: TaskGraph) => unknown

// The second column lists the announced operations in order, and is empty where nothing changed.
// Linking b, phase, c and a yields one dependency: phase is skipped as a summary, b to c is added
// and pushes c to day 3, and c to a would close a cycle. Adding b to a does close one, since
// `addDependency` refuses nothing, so that edit moves no task.
test.each<[Edit, string]>([
  [g => g.addTask({ id: 'd' }), 'ADD_TASK'],
  [g => g.removeTask('a'), 'REMOVE_TASK'],
  [g => g.linkTasks(['b', 'phase', 'c', 'a']), 'LINK_TASKS moved:c'],
  [g => g.linkTasks(['b', 'a']), ''],
  [g => g.addDependency('b', 'c'), 'ADD_DEPENDENCY moved:c'],
  [g => g.addDependency('b', 'phase'), 'ADD_DEPENDENCY'],
  [g => g.addDependency('a', 'b', { type: 'SS' }), ''],
  [g => g.updateDependency('a', 'b', { lag: days(1) }), 'UPDATE_DEPENDENCY moved:b'],
  [g => g.updateDependency('a', 'b', { type: 'FS', lag: 0 }), ''],
  [g => [g.addTask({ id: 'd', parentId: 'b' }), g.updateDependency('a', 'b', { type: 'SS' })], 'ADD_TASK'],
  [
    g => [g.addDependency('b', 'a'), g.addDependency('a', 'c'), g.removeTask('b')],
    'ADD_DEPENDENCY ADD_DEPENDENCY moved:c REMOVE_TASK',
  ],
  [g => g.removeDependency('a', 'b'), 'REMOVE_DEPENDENCY'],
  [g => g.removeTaskDependencies('a'), 'REMOVE_TASK_DEPENDENCIES'],
  [g => g.updateTaskDuration('a', days(2)), 'UPDATE_TASK_DURATION moved:a,b'],
  [g => g.updateTaskStartTime('b', startOf(1)), ''],
  [g => g.updateTaskFinishTime('b', endOf(3)), 'UPDATE_TASK_FINISH_TIME moved:b'],
  [g => g.updateTaskLockDuration('a', true), ''],
  [g => [g.addTaskAssignee('c', mei), g.removeTaskAssignee('a', mei)], ''],
  [g => [g.addTaskAssignee('a', mei), g.removeTaskAssignee('c', mei)], 'ADD_TASK_ASSIGNEE REMOVE_TASK_ASSIGNEE'],
  [g => g.clear(), 'CLEAR_GRAPH'],
])('an edit announces what it changed: %#', (edit, expected) => {
  // The template joins the ids with commas, which is where `moved:a,b` comes from.
  const told = announced(plan(), edit).map(({ type, payload }) =>
    type === 'SYSTEM_UPDATE' ? `moved:${payload.affectedTaskIds}` : type,
  )
  expect(told.join(' ')).toBe(expected)
})

test('what moved names the edit that caused it, and both can be exchanged', () => {
  // The finish moves along with the start because the duration of a is locked by default. Task a
  // goes from day 1 to day 2 and pushes b from day 2 to day 3.
  const operations = announced(plan(), graph => graph.updateTaskStartTime('a', startOf(2)))
  // The day is the one on which the task stood before it moved by one.
  const moved = (taskId: string, day: number) => ({
    taskId,
    changes: { start: { from: startOf(day), to: startOf(day + 1) }, finish: { from: endOf(day), to: endOf(day + 1) } },
  })
  // The system operation points to the user's through `trigger`, and lists the edited task a next
  // to b, which merely followed.
  expect(operations.map(({ source, payload }) => [source, payload])).toEqual([
    ['user', moved('a', 1)],
    [
      'system',
      { trigger: operations[0]?.id, taskUpdates: [moved('a', 1), moved('b', 2)], affectedTaskIds: ['a', 'b'] },
    ],
  ])
  const batch = serializeOperations(operations)
  expect(deserializeOperations(batch)).toEqual(operations)
  expect(() => deserializeOperations({ ...batch, version: '2.0' })).toThrow('Unsupported operation format version: 2.0')
})

test('a burst of edits is delivered 16 ms after the last, past a listener that fails', () => {
  // Has to come before the first edit, or the delivery would wait on the real clock.
  vi.useFakeTimers()
  const records: LogRecord[] = []
  // Below the level `warn`, this message must not reach `records`, whose exact length is checked
  // further down.
  configureLogger({ level: 'warn', sink: { write: record => records.push(record) } }).info('Too quiet')
  const graph = plan()
  const listener = vi.fn()
  // Throws on every call. It is registered first, so the second listener shows that delivery goes
  // on after a failure.
  graph.addOperationListener(() => expect.fail())
  graph.addOperationListener(listener)
  // The edits come at 0 and 15 ms and the loop ends at 30 ms. Delivery would have come at 16 ms if
  // the second edit had not restarted the wait; now it is due at 31 ms.
  for (const priority of [1, 2]) {
    graph.updateTaskPriority('a', priority)
    vi.advanceTimersByTime(15)
  }
  expect(listener).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  // One call for each operation, not one for the burst. A priority moves no task, so no system
  // operation is added.
  expect(listener).toHaveBeenCalledTimes(2)
  const logged = { msg: 'Error in operation listener', prefix: '[task-graph]', ctx: { module: 'task-graph' } }
  expect(records).toMatchObject([logged, logged])

  // With `flush` the listener is called before the edit returns, hence no step of the clock.
  graph.updateTaskProgress('a', 100, true)
  expect(listener).toHaveBeenCalledTimes(3)
})

test.each([
  ['z', 'a', "Source task 'z' does not exist"],
  ['a', 'a', 'Cannot create dependency to self'],
  ['a', 'b', "Dependency from 'a' to 'b' already exists"],
  ['a', 'phase', 'Summary tasks cannot have dependencies'],
  ['b', 'a', 'Would create a cycle'],
  ['b', 'c', undefined],
])('whether %s can be waited for by %s', (from, to, reason) => {
  expect(plan().getValidDependencyTypes(from, to).reason).toBe(reason)
  // The list of successors has to agree with the single check: for b it holds c but not a.
  if (from === 'b') expect(plan().getValidSuccessors(from).includes(to)).toBe(reason === undefined)
})

test('hyphens in ids do not confuse two dependencies', () => {
  // Joined with hyphens, a-b to c and a to b-c would both read a-b-c. The predecessors end on days
  // 1 and 5, so a mix-up would show in the dates.
  const graph = graphOf([task('a-b', 1), task('a', 5), task('c', 1, 1, 'a-b'), task('b-c', 1, 1, 'a')])
  expect(datesOf(graph)).toBe('a-b 1-1, a 5-5, c 2-2, b-c 6-6')
})

const first: TaskJson = { id: 'a', name: 'A', duration: days(1), startDate: startOf(1), dueDate: endOf(1) }
/**
 * Has no dates of its own, and waits for a task that comes later in the plan than itself.
 */
const second: TaskJson = {
  id: 'b',
  duration: days(1),
  assignees: [mei],
  dependencies: [{ id: 'c', type: 'SS', lag: 5 }],
}
const third: TaskJson = { id: 'c', duration: days(1), priority: 1, progress: 50, creator: 'mei', lockDuration: false }
/**
 * Takes its times from `first`, the only one of its children that has dates.
 */
const phase: TaskJson = { ...first, id: 'phase', children: [first, second] }

test('a plan comes out as it went in, and is reported once it is built', async () => {
  const onComplete = vi.fn()
  // Without `ignoreCache` an equal graph from before could be returned, and then `onComplete`
  // would not be called.
  const graph = TaskGraph.fromJson([phase, third], { ignoreCache: true, onComplete })
  expect(graph.toJson()).toEqual([phase, third])
  expect(onComplete).not.toHaveBeenCalled()
  // The callback was queued before this await, so it runs before the test goes on.
  await Promise.resolve()
  expect(onComplete).toHaveBeenCalledWith({
    graph,
    corrections: [],
    invalidDependencies: [],
    summaryTaskDependencies: [],
  })
})

test('null means absent', () => {
  const fields = 'name startDate dueDate progress priority creator assignees children dependencies'.split(' ')
  const json = { id: 'a', duration: days(1), ...Object.fromEntries(fields.map(field => [field, null])) }
  const graph = graphOf([json])
  // `toEqual` passes over keys that are undefined, such as the `name` that is written even when
  // absent.
  expect(graph.toJson()).toEqual([{ id: 'a', duration: days(1) }])
  // The comparison with the last graph has to treat null as absent too, or a new one would be
  // built.
  expect(TaskGraph.fromJson(json)).toBe(graph)
})

// Order, the times of a summary and a default spelled out make no difference; the times of a
// regular task, a lag or an assignee do.
test.each<[string, readonly TaskJson[], boolean]>([
  ['another order', [third, { ...phase, children: [second, first] }], true],
  ['other times of a summary', [{ ...phase, startDate: 5 }, third], true],
  ['a lock that goes without saying', [{ ...phase, lockDuration: true }, third], true],
  ['another time deep down', [{ ...phase, children: [{ ...first, startDate: 5 }, second] }, third], false],
  [
    'another lag',
    [{ ...phase, children: [first, { ...second, dependencies: [{ id: 'c', type: 'SS' }] }] }, third],
    false,
  ],
  ['one more assignee', [phase, { ...third, assignees: [mei] }], false],
])('whether the last graph serves a plan with %s', (_, forest, isReused) => {
  const graph = graphOf([phase, third])
  expect(TaskGraph.fromJson(forest) === graph).toBe(isReused)
})

test('the last graph serves neither another calendar, nor a plan whose invalid dependency is gone', () => {
  const graph = graphOf([first], weekendsOff)
  // The settings are copied to show that they are compared by content, not by identity.
  expect(TaskGraph.fromJson(first, { workingDaySettings: { ...weekendsOff } })).toBe(graph)
  expect(TaskGraph.fromJson(first)).not.toBe(graph)
  // The JSON of this graph leaves the dependency on `gone` out and so equals that of `first`. Only
  // the check for invalid dependencies keeps the next call from reusing it.
  expect(graphOf([{ ...first, dependencies: [{ id: 'gone' }] }]).hasConflictDependency()).toBe(true)
  expect(TaskGraph.fromJson(first).hasConflictDependency()).toBe(false)
})
