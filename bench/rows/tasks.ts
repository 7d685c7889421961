/*
 * Times the task graph, both alone and behind the editor's sheet state. `chainOf` makes the tasks
 * for all rows. The first two rows put them into a map with `openPlan` and go through the host's
 * graphs, while the others hand the JSON straight to `TaskGraph`. Where a run could finish early
 * for a wrong reason, the row checks the outcome and throws.
 */
import { of } from 'rxjs'
import { MS_PER_DAY } from '../../src/document/schedule/localClock'
import { ExtensionProviders } from '../../src/document/vocabulary/extensionIds'
import { makeTaskModule } from '../../src/editor/providers/taskModule'
import { makeSheetState } from '../../src/editor/sheets/sheetState'
import { makeSheetGraphs } from '../../src/tasks/editor/sheetGraphs'
import { updateTaskStart } from '../../src/tasks/editor/taskEdits'
import type { TaskHost } from '../../src/tasks/editor/taskHost'
import type { TaskJson } from '../../src/tasks/graph/records/taskJson'
import { TaskGraph } from '../../src/tasks/graph/taskGraph'
import { readContent, sheetOf, withTitle } from '../maps'
import { medianTime, type Row } from '../row'

/**
 * `Date` carries days past the end of a month into the following ones, so `startOf(499)` needs no
 * care. Local calendar days also stay at midnight when the clocks change.
 */
const startOf = (day: number) => new Date(2027, 0, 4 + day).getTime()

/** Tasks of a day each, one after the other; each waits for so many of those before it. */
function chainOf(count: number, awaited: number): TaskJson[] {
  // The first tasks have fewer tasks before them: with `awaited` 2, `task-0` waits for none,
  // `task-1` for one, and `task-5` for `task-4` and `task-3`. Starts lie a day apart and tasks
  // last a day, so there is no slack to absorb a move.
  return Array.from({ length: count }, (_, index) => ({
    id: `task-${index}`,
    startDate: startOf(index),
    duration: MS_PER_DAY,
    dependencies: Array.from({ length: Math.min(awaited, index) }, (_, back) => ({ id: `task-${index - back - 1}` })),
  }))
}

/** 2,000 topics, 500 of them tasks with 1,000 dependencies; the first task is selected. */
async function openPlan() {
  const attached = chainOf(500, 2).map(({ id, startDate: start, duration, dependencies }) => ({
    id,
    title: id,
    extensions: [{ provider: ExtensionProviders.Task, content: { progress: 0, start, duration, dependencies } }],
    children: { attached: ['a', 'b', 'c'].map(title => ({ id: id + title, title })) },
  }))
  const document = await readContent([{ id: 'sheet', rootTopic: { id: 'root', children: { attached } } }])
  const state = makeSheetState(sheetOf(document))
  // `updateTaskStart` is given no task id, only the host and a start. The selection says which
  // task is meant.
  state.$selection.next({ kind: 'topics', topics: ['task-0'] })
  const members = makeTaskModule()
  const host: TaskHost = {
    graphs: makeSheetGraphs(members),
    members,
    $isShowingTaskInfo: of(true),
    activeSheet: () => state,
    sendTaskInfo: () => {},
    sendTaskGlobalSettings: () => {},
  }
  // Comes before the first `graphOf`, so that the graphs follow this state from its first sheet.
  host.graphs.subscribeTaskGraphState(state)
  return { state, host, graph: () => host.graphs.graphOf(state) }
}

/**
 * Every run gets the same `forest`, hence `ignoreCache`: a graph kept from an earlier run would
 * leave nothing to time.
 */
const timeOfBuilding = (forest: readonly TaskJson[]) =>
  medianTime(
    () => forest,
    json => TaskGraph.fromJson(json, { ignoreCache: true }),
  )

const rows: readonly Row[] = [
  {
    name: 'a new start that moves 500 tasks in a map of 2,000 topics',
    goal: 40,
    async measure() {
      const { state, host, graph } = await openPlan()
      const first = graph()
      const time = await medianTime(
        run => startOf(7 * (run + 1)),
        start => updateTaskStart(host, start),
      )
      // The row is about moving tasks in a graph that lives on. Another instance would mean that
      // the time includes building one.
      if (graph() !== first) throw new Error('The graph was built anew')
      // The last task is the far end of the chain, so its new start shows that the move went
      // through all the others.
      const last = state.$sheet.value.query({ id: 'task-499' })?.asTopic()
      if (last?.taskStartDate === startOf(499)) throw new Error('The last task did not move')
      return time
    },
  },
  {
    name: "what a task's new title costs there while the task panel shows",
    goal: 8,
    async measure() {
      // The new title is set in the preparing step, and the work is only the question for the
      // graph that follows.
      const { state, graph } = await openPlan()
      return medianTime(
        run => state.$sheet.next(sheetOf(withTitle(state.$sheet.value.ownerDocument, 'task-7', `Title ${run}`))),
        graph,
      )
    },
  },
  {
    name: 'the graph of 2,000 tasks with 4,000 dependencies',
    goal: 30,
    measure: () => timeOfBuilding(chainOf(2000, 2)),
  },
  {
    name: 'the graph of 100 tasks that all wait for each other',
    goal: 50,
    measure() {
      // The chain comes without dependencies, and then each task gets the other 99: 9,900 in all,
      // with cycles everywhere.
      const tasks = chainOf(100, 0)
      return timeOfBuilding(tasks.map(task => ({ ...task, dependencies: tasks.filter(other => other !== task) })))
    },
  },
  ...[2000, 20_000].map(count => ({
    name: `a chain of ${count} tasks: built and moved`,
    measure: () =>
      medianTime(
        () => chainOf(count, 1),
        chain => TaskGraph.fromJson(chain, { ignoreCache: true }).updateTaskStartTime('task-0', startOf(7), true),
        { runs: 3, warmUps: 1 },
      ),
  })),
]
export default rows
