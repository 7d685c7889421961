import type { TopicModelAttributes } from '../../layout/figures/topicFigure'
import type { Dependency, DependencyType } from '../graph/dependencies/dependency'
import type { ReadonlyTaskGraph } from '../graph/readonlyTaskGraph'
import type { Task, TaskOptions } from '../graph/records/task'
import type { TaskMember, TaskMembers } from './taskHost'

/** All that the host's task panel shows of a topic, whether it is a task or not. Times are timestamps. */
export interface TaskInfo {
  readonly id: string
  readonly start: number | null
  readonly due: number | null
  readonly durationDays: number | null
  readonly creatorInfo: TaskMember | null
  readonly assignees: readonly TaskMember[]
  /** From 0 to 1. */
  readonly progress: number | null
  readonly priority: number | null
  readonly lockDuration: boolean
  /** Whether times and progress follow from the tasks below, and so can't be set. */
  readonly rollup: boolean
  /** Only those that schedule: none that is invalid or ends at a summary task. */
  readonly predecessorDependencies: readonly TaskInfoDependency[]
  readonly successorDependencies: readonly TaskInfoDependency[]
  readonly hasConflict: boolean
  readonly minStartTime?: number
  readonly minFinishTime?: number
  readonly maxStartTime?: number
}

export interface TaskInfoDependency {
  readonly fromTask: TaskRecord
  readonly toTask: TaskRecord
  readonly type: DependencyType
}

/** A task as its graph has it, with its progress in percent. */
type TaskRecord = TaskOptions & { readonly childIds: readonly string[] }

export function assembleTaskInfo(
  id: string,
  attributes: TopicModelAttributes,
  graph: ReadonlyTaskGraph | undefined,
  members: TaskMembers,
): TaskInfo {
  const { incoming = [], outgoing = [] } = graph?.getTaskDependencies(id) ?? {}
  const describe = ({ fromTaskId, toTaskId, type }: Dependency): TaskInfoDependency[] => {
    const from = graph?.getTask(fromTaskId)
    const to = graph?.getTask(toTaskId)
    return from && to ? [{ fromTask: recordOf(from), toTask: recordOf(to), type }] : []
  }
  const [creatorInfo = null] = attributes.taskCreator ? members.loadTaskMembers([attributes.taskCreator]) : []
  return {
    id,
    start: attributes.taskStartDate ?? attributes.taskRollupStartDate,
    due: attributes.taskDueDate ?? attributes.taskRollupDueDate,
    durationDays: attributes.taskRollupDurationDays ?? attributes.taskDurationDays,
    creatorInfo,
    assignees: members.loadTaskMembers(attributes.taskAssignees),
    progress: attributes.taskProgress ?? attributes.taskRollupProgress,
    priority: attributes.taskPriority,
    lockDuration: attributes.taskLockDuration,
    rollup: graph?.getTask(id)?.isSummaryTask() ?? false,
    predecessorDependencies: incoming.flatMap(describe),
    successorDependencies: outgoing.flatMap(describe),
    hasConflict: graph?.detectTaskHasConflictDependency(id) ?? false,
    minStartTime: graph?.calculateTaskMinStartTime(id),
    minFinishTime: graph?.calculateTaskMinFinishTime(id),
    maxStartTime: graph?.calculateTaskMaxStartTime(id),
  }
}

const recordOf = (task: Task): TaskRecord => ({ ...task, childIds: task.childIds })
