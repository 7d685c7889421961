/*
 * Runs the task commands through a test page, as the host would send them, and checks the task
 * data stored in the topics. `openPlan` loads a small plan and returns `run`, which selects
 * topics, sends a command and counts the documents that come of it, and `stored`, which reads a
 * topic's task from the current sheet. The tables cover edits that succeed and edits that change
 * nothing; the single tests cover undo, days off, locks, removal and the lifetime of the graphs.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ExtensionProviders } from '../../document/vocabulary/extensionIds'
import { topicOf } from '../../editing/context/sheetChanges'
import { days, endOf, startOf, weekendsOff } from '../../tasks/graph/plans.fixture'
import { TaskGraph } from '../../tasks/graph/taskGraph'
import { currentMetadata, startTestPage } from '../hostEntry.fixture'
import { $lockedObjects } from '../pageState'
import { makeTaskHost } from '../panels/topicContent/taskPanel'

beforeEach(() => void vi.spyOn(console, 'log').mockImplementation(() => {}))
// Locks are state of the page module and outlast a test, so they are cleared here or the next test
// would find its topics locked.
afterEach(() => {
  vi.restoreAllMocks()
  $lockedObjects.next([])
})

/**
 * The progress of 0 comes first, so `task` can override it; with an empty `task` it is all that is
 * stored.
 */
const planned = (id: string, task: object, ...attached: readonly object[]) => ({
  id,
  extensions: [{ provider: ExtensionProviders.Task, content: { progress: 0, ...task } }],
  children: { attached },
})

/** With weekends off. `a` runs Monday to Tuesday; `b` waits for it but is stored on Monday; `c` waits for `b`. */
async function openPlan(calendar: object = weekendsOff) {
  // `b` lies two levels below `phase`, under a topic that has no task. A `Date` reaches
  // 100,000,000 days from the start of 1970, so `endless`, if it begins later than that, has no
  // end that a `Date` can hold.
  const attached = [
    planned('a', { start: startOf(1), duration: days(2), priority: 3, note: 'kept' }),
    planned(
      'phase',
      {},
      { id: 'plain', children: { attached: [planned('b', { start: startOf(1), dependencies: [{ id: 'a' }] })] } },
    ),
    planned('endless', { start: startOf(1), duration: days(1e8) }),
  ]
  const detached = [planned('c', { start: startOf(4), dependencies: [{ id: 'b' }, { id: 'a', type: 'XX' }] })]
  const sheet = {
    id: 'sheet',
    nonWorkingDaysSkipping: 'skip',
    extensions: [{ provider: ExtensionProviders.WorkingDaySettings, content: calendar }],
    rootTopic: { id: 'root', children: { attached, detached } },
  }
  const page = startTestPage()
  page.command('Init', { sheets: JSON.stringify([sheet]), metadata: currentMetadata })
  // No command is sent before the page has reported its task settings, for which it gets up to 40
  // seconds.
  await vi.waitUntil(() => page.payloadsOf('UpdateTaskGlobalSettings').length > 0, 40_000)
  const state = page.editor().getCurrentSheetState()
  // Reads the sheet anew at each call, so the same function serves before and after a command.
  const stored = (id: string) => topicOf(state.$sheet.value, id)?.extensionBy(ExtensionProviders.Task)?.content
  return {
    ...page,
    stored,
    /** Answers how many documents the command made. */
    run(selected: string, name: string, payload?: object): number {
      state.$selection.next({ kind: 'topics', topics: selected.split(' ') })
      // Subscribing delivers the current document at once, which brings the count to 0; a command
      // that makes one document then ends at 1.
      let count = -1
      const counting = page.editor().$doc.subscribe(() => count++)
      page.command(name, payload)
      counting.unsubscribe()
      return count
    },
  }
}

/**
 * `length` counts working days and so can't be derived from the two day numbers. In the first row
 * below, `a` takes Thursday 4 and Friday 5; `b` starts as `a` ends, on Saturday 6, but its one
 * working day is Monday 8, hence `span(6, 8)`; `c` follows on 9.
 */
const span = (first: number, last: number, length = 1) => ({
  start: startOf(first),
  due: endOf(last),
  duration: days(length),
})

// The two ways to set a date differ. `UpdateTaskDue` to day 3 keeps the two days of `a`, which
// moves to 2 and 3 and pushes `b` and `c`. `ChangeTopicsTaskInfo` with a due day 4 keeps the
// start, stretches `a` to four days and leaves its followers alone. A due date before the start,
// as for `c`, pulls the start along.
test.each<[string, string, object, Record<string, object>]>([
  ['a', 'UpdateTaskStart', { start: startOf(4) }, { a: span(4, 5, 2), b: span(6, 8), c: span(9, 9) }],
  ['a', 'UpdateTaskDue', { due: endOf(3) }, { a: span(2, 3, 2), b: span(4, 4), c: span(5, 5) }],
  ['b', 'UpdateTaskStart', { start: startOf(3) }, { b: span(3, 3) }],
  ['b', 'UpdateTaskDuration', { duration: days(2) }, { b: span(3, 4, 2), c: span(5, 5) }],
  ['endless', 'UpdateTaskDuration', { duration: days(2) }, { endless: span(1, 2, 2) }],
  ['a', 'UpdateTaskStart', { start: null }, { a: { start: undefined, due: undefined } }],
  ['a', 'UpdateTaskProgress', { progress: 0.256 }, { a: { progress: 0.26 } }],
  ['a', 'UpdateTaskPriority', { priority: null }, { a: { priority: undefined } }],
  ['a', 'UpdateTaskLockDuration', { locked: false }, { a: { lockDuration: false } }],
  ['a', 'ChangeTopicsTaskInfo', { start: startOf(8) }, { a: span(8, 9, 2) }],
  ['a', 'ChangeTopicsTaskInfo', { start: startOf(8), due: endOf(10) }, { a: span(8, 10, 3) }],
  ['a', 'ChangeTopicsTaskInfo', { due: endOf(4) }, { a: span(1, 4, 4) }],
  ['c', 'ChangeTopicsTaskInfo', { due: endOf(2) }, { c: span(2, 2) }],
  ['root', 'ChangeTopicsTaskInfo', { priority: 1 }, { root: { priority: 1, progress: 0, duration: days(1) } }],
])('on %s, %s %j is one change of these tasks alone', async (selected, name, payload, changes) => {
  const { run, stored } = await openPlan()
  const ids = ['root', 'a', 'phase', 'b', 'c', 'endless']
  // Worked out before the command runs. Topics without an entry must stay as they were, and so
  // must the other fields of a changed task, such as `note`. `toEqual` takes an undefined field
  // and an absent one as equal.
  const expected = ids.map(id => (changes[id] ? { ...(stored(id) as object), ...changes[id] } : stored(id)))
  expect(run(selected, name, payload)).toBe(1)
  expect(ids.map(stored)).toEqual(expected)
})

// The last column tells whether an error is logged. An edit that has no effect or doesn't suit the
// selection is passed over silently, while a value or date that can't be used is reported.
test.each<[string, string, object, boolean]>([
  ['a', 'UpdateTaskStart', { start: startOf(1) }, false],
  ['a b', 'UpdateTaskStart', { start: startOf(9) }, false],
  ['a b', 'ChangeTopicsTaskInfo', { priority: 1 }, false],
  ['plain', 'UpdateTaskStart', { start: startOf(9) }, false],
  ['phase', 'UpdateTaskStart', { start: startOf(3) }, false],
  ['phase', 'UpdateTaskStart', { start: startOf(9) }, true],
  ['endless', 'UpdateTaskStart', { start: startOf(9) }, true],
  ['a', 'UpdateTaskDuration', { duration: 0 }, true],
  ['a', 'UpdateTaskDue', { due: 'Friday' }, true],
  ['a', 'UpdateTaskProgress', { progress: 50 }, true],
  ['a', 'UpdateTaskProgress', { progress: null }, true],
])('on %s, %s %j changes nothing, and the next command works', async (selected, name, payload, isRefused) => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  const { run, stored } = await openPlan()
  expect(run(selected, name, payload)).toBe(0)
  expect(logged.mock.calls.map(([line]) => line)).toEqual(isRefused ? [`error occurs in toReedchime ${name}`] : [])
  run('a', 'UpdateTaskStart', { start: startOf(2) })
  expect(stored('a')).toMatchObject(span(2, 3, 2))
})

test('with a task its followers are stored, where the schedule has them', async () => {
  const { run, stored } = await openPlan()
  // Puts `c` on day 2 though it waits for `b`, as this command doesn't reschedule. The next edit
  // settles it: `a` ends on day 2, so `b` gets 3 and `c` gets 4.
  run('c', 'ChangeTopicsTaskInfo', { start: startOf(2) })
  expect(run('b', 'UpdateTaskDuration', { duration: days(1) })).toBe(1)
  expect([stored('b'), stored('c')]).toMatchObject([span(3, 3), span(4, 4)])
})

test('after an undo the next edit starts from the dates that came back', async () => {
  const { run, stored } = await openPlan()
  run('a', 'UpdateTaskStart', { start: startOf(22) })
  run('a', 'Undo')
  run('a', 'UpdateTaskStart', { start: startOf(2) })
  // `a` on 2 and 3 puts `b` on 4 and `c` on 5. Dates left from the undone edit would lie beyond
  // day 22.
  expect(stored('c')).toMatchObject(span(5, 5))
})

test('days off count once the sheet includes them, also where no day is a working day', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // A daily rule that makes each day a day off, so a task finds no day to run on.
  const always = { id: 'off', name: 'Off', type: 'NON_WORKING_DAY', frequency: 'DAILY', selectedDates: ['2024-01-01'] }
  const { run, stored, payloadsOf } = await openPlan({ ...weekendsOff, rules: [always] })
  expect(run('a', 'UpdateTaskStart', { start: startOf(5) })).toBe(0)
  run('a', 'ChangeTaskGlobalSettings', { nonWorkingDaysSkipping: 'include' })
  expect(payloadsOf('UpdateTaskGlobalSettings').at(-1)?.nonWorkingDaysSkipping).toBe('include')
  run('a', 'UpdateTaskStart', { start: startOf(5) })
  // `a` takes 5 and 6, and `b` the Sunday after, which counts only because days off are now
  // included.
  expect(stored('b')).toMatchObject(span(7, 7))
})

test("a collaborator's lock stops what writes a topic directly, but no edit of the schedule", async () => {
  const { run } = await openPlan()
  $lockedObjects.next([{ kind: 'topic', id: 'a' }])
  expect(run('a', 'ChangeTopicsTaskInfo', { priority: 1 })).toBe(0)
  // Refused as well, though the payload names no topic.
  expect(run('a', 'ChangeTaskGlobalSettings', { nonWorkingDaysSkipping: 'include' })).toBe(0)
  expect(run('a', 'UpdateTaskStart', { start: startOf(4) })).toBe(1)
})

test('the selected planned tasks are removed', async () => {
  const { run, stored } = await openPlan()
  // `plain` has no task and doesn't hinder the others. `c` isn't selected and keeps its task,
  // though it waits for `b`.
  expect(run('a plain b', 'RemoveTopicsTaskInfo')).toBe(1)
  expect(['a', 'b', 'c'].filter(stored)).toEqual(['c'])
})

test('graphs end with their document', async () => {
  const { graphs, activeSheet } = makeTaskHost(() => {})
  const { run } = await openPlan()
  run('c', 'ChangeTopicsTaskInfo', { dependencies: null })
  const state = activeSheet()
  const graph = graphs.graphOf(state)
  // `toBe` compares identity: while the document is open, the same JSON and settings give back the
  // existing graph, and once another plan has replaced it, a new one.
  const rebuild = () => TaskGraph.fromJson(graph?.toJson() ?? [], { workingDaySettings: weekendsOff })
  expect(rebuild()).toBe(graph)
  await openPlan()
  expect(graphs.graphOf(state)).toBeUndefined()
  expect(rebuild()).not.toBe(graph)
})
