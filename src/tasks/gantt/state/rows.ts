import type { Dependency } from '../../graph/dependencies/dependency'
import type { ReadonlyTaskGraph } from '../../graph/readonlyTaskGraph'
import type { Task, TaskOptions, TaskSnapshot } from '../../graph/records/task'

/** A task as it was when the graph was last read. */
export interface GanttTaskRow extends TaskSnapshot, Pick<TaskOptions, 'creator' | 'priority'> {
  /** In percent. */
  readonly progress: number
  /** 0 for a task without a parent. */
  readonly level: number
  readonly foldable: boolean
  readonly hasConflictDependency: boolean
}

/** What shows of a plan. */
export interface GanttRows {
  /** From top to bottom. */
  readonly tasks: readonly GanttTaskRow[]
  readonly indexById: ReadonlyMap<string, number>
  /** Those with at least one end among the tasks. */
  readonly dependencies: readonly Dependency[]
}

export const noRows: GanttRows = { tasks: [], indexById: new Map(), dependencies: [] }

/** Each task is followed by its subtasks, unless it is folded. */
export function readRows(graph: ReadonlyTaskGraph, foldedTaskIds: readonly string[] = []): GanttRows {
  const folded = new Set(foldedTaskIds)
  const tasks: GanttTaskRow[] = []
  const indexById = new Map<string, number>()
  // A list instead of recursion: plans from files may be deeper than the call stack.
  const pending = graph.getTopLevelTasks().map(task => ({ task, level: 0 }))
  pending.reverse()
  for (let next = pending.pop(); next; next = pending.pop()) {
    const row = rowOf(graph, next.task, next.level)
    indexById.set(row.id, tasks.length)
    tasks.push(row)
    if (folded.has(row.id)) continue
    for (const childId of [...row.childIds].reverse()) {
      const task = graph.getTask(childId)
      if (task) pending.push({ task, level: row.level + 1 })
    }
  }
  const dependencies = [...graph.getAllDependencies(), ...graph.getAllSummaryTaskDependencies()].filter(
    ({ fromTaskId, toTaskId }) => indexById.has(fromTaskId) || indexById.has(toTaskId),
  )
  return { tasks, indexById, dependencies }
}

export const rowById = ({ tasks, indexById }: GanttRows, id: string): GanttTaskRow | undefined =>
  tasks[indexById.get(id) ?? -1]

/** A summary's times follow its subtasks, and those of a task in conflict can't be scheduled. */
export const hasEditableTimes = (row: Pick<GanttTaskRow, 'taskType' | 'hasConflictDependency'>): boolean =>
  row.taskType !== 'SUMMARY' && !row.hasConflictDependency

function rowOf(graph: ReadonlyTaskGraph, task: Task, level: number): GanttTaskRow {
  return Object.assign(task.toInterface(), {
    creator: task.creator,
    priority: task.priority,
    progress: task.progress ?? 0,
    level,
    foldable: task.isSummaryTask(),
    hasConflictDependency: graph.detectTaskHasConflictDependency(task.id),
  })
}
