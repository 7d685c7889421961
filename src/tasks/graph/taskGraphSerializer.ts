/*
 * Carries plans between nested JSON and a graph. On the way in, the forest is flattened into a
 * list that is walked twice, for the tasks and then for their dependencies. On the way out, the
 * graph is walked level by level from its top-level tasks, and each dependency is written at the
 * task that waits.
 */
import type { DependencyType, UncheckedDependencyOptions } from './dependencies/dependency'
import type { ReadonlyTaskGraph } from './readonlyTaskGraph'
import type { Task, TaskOptions } from './records/task'
import type { TaskDependencyJson, TaskJson } from './records/taskJson'

/** What a dependency gets that names no type, or no lag other than 0. */
export interface DependencyDefaults {
  readonly defaultDependencyType?: DependencyType
  readonly defaultLag?: number
}

/**
 * The two calls that filling needs, so the code here depends on nothing else of the graph.
 */
export interface FillableGraph {
  addTask(options: TaskOptions): void
  addDependency(fromTaskId: string, toTaskId: string, options: UncheckedDependencyOptions): void
}

/** Adds all tasks, each before its children, and only then the dependencies: those are judged by what exists. */
export function fillFromJson(
  graph: FillableGraph,
  forest: readonly TaskJson[],
  { defaultDependencyType = 'FS', defaultLag = 0 }: DependencyDefaults,
): void {
  const nodes = depthFirst(forest)
  for (const { node, parentId } of nodes) {
    const { id, name, creator, duration, progress, priority, lockDuration, assignees } = node
    const { startDate: start, dueDate: finish } = node
    graph.addTask({ id, name, creator, start, finish, duration, progress, priority, lockDuration, assignees, parentId })
  }
  for (const { node } of nodes) {
    // The listed id is the predecessor, and the task that holds the list is the one that waits.
    for (const { id, type, lag } of node.dependencies ?? []) {
      // With a default lag of 5, a missing lag and a lag of 0 both become 5, while 3 stays 3. As
      // `graphToJson` omits a lag of 0, it comes back as 0 only if the default is 0.
      graph.addDependency(id, node.id, {
        type: type ?? defaultDependencyType,
        lag: (lag ?? 0) === 0 ? defaultLag : lag,
      })
    }
  }
}

/**
 * Without `parentId` the task is at the top level.
 */
interface PlacedNode {
  readonly node: TaskJson
  readonly parentId?: string
}

// Lists instead of recursion, here and below: plans from files may be deeper than the call stack.
function depthFirst(forest: readonly TaskJson[]): PlacedNode[] {
  const nodes: PlacedNode[] = []
  // Reversed because `pop` takes from the end. For a with child c, followed by b, the stack goes
  // from b, a to b, c, and the order is a, c, b.
  const pending: PlacedNode[] = forest.map(node => ({ node })).reverse()
  for (let placed = pending.pop(); placed; placed = pending.pop()) {
    nodes.push(placed)
    const { id, children } = placed.node
    // The copy keeps `reverse` from reordering the caller's own JSON.
    for (const node of [...(children ?? [])].reverse()) pending.push({ node, parentId: id })
  }
  return nodes
}

/** The forest of the top-level tasks. Invalid dependencies are left out. */
export function graphToJson(graph: ReadonlyTaskGraph): TaskJson[] {
  const forest: TaskJson[] = []
  const pending = [{ tasks: graph.getTopLevelTasks(), nodes: forest }]
  // The loop also reaches entries that are pushed while it runs, and ends once no summary has
  // added more.
  for (const { tasks, nodes } of pending) {
    for (const task of tasks) {
      // Goes into the node while still empty and is filled when its entry in `pending` comes up,
      // so the node has to keep this very array.
      const children: TaskJson[] = []
      nodes.push(taskToJson(graph, task, children))
      if (task.isSummaryTask()) pending.push({ tasks: graph.getChildTasks(task.id), nodes: children })
    }
  }
  return forest
}

function taskToJson(graph: ReadonlyTaskGraph, task: Task, children: readonly TaskJson[]): TaskJson {
  const { id, name, duration, creator, priority, lockDuration, progress, assignees, start, finish } = task
  const node: { -readonly [Field in keyof TaskJson]: TaskJson[Field] } = { id, name, duration }
  if (creator !== undefined) node.creator = creator
  if (priority !== undefined) node.priority = priority
  if (lockDuration !== undefined) node.lockDuration = lockDuration
  if (progress !== undefined) node.progress = progress
  // An empty list is left out like an absent one. The assignees are copied, so replacing a field
  // in the JSON doesn't alter the task.
  if (assignees?.length) node.assignees = assignees.map(assignee => ({ ...assignee }))
  if (start !== undefined) node.startDate = start
  if (finish !== undefined) node.dueDate = finish
  if (task.isSummaryTask()) node.children = children
  // Only the incoming ones, or a dependency would be written at both of its ends.
  const dependencies = [
    ...graph.getTaskDependencies(id).incoming,
    ...graph.getSummaryTaskDependencies(id).incoming,
  ].map(
    ({ fromTaskId, type, lag }): TaskDependencyJson =>
      lag === 0 ? { id: fromTaskId, type } : { id: fromTaskId, type, lag },
  )
  if (dependencies.length > 0) node.dependencies = dependencies
  return node
}
