import type { DependencyEnds, DependencyRecord } from '../dependencies/dependency'
import type { TaskAssignee, TaskOptions, TaskSnapshot, TaskTimes } from '../records/task'

/** One announced change of a graph: what was asked of it, or what the scheduler moved as a consequence. */
export type TaskOperation = { [Type in TaskOperationType]: TaskOperationOf<Type> }[TaskOperationType]

export type TaskOperationType = keyof TaskOperationPayloads

export interface TaskOperationOf<Type extends TaskOperationType> {
  readonly id: string
  readonly type: Type
  readonly timestamp: number
  readonly source: 'user' | 'system'
  readonly userId?: string
  readonly payload: TaskOperationPayloads[Type]
}

export interface TaskOperationPayloads {
  ADD_TASK: OfTask<{ taskOptions: TaskOptions }>
  REMOVE_TASK: OfTask<{ removedTask: TaskSnapshot; removedDependencies: readonly DependencyRecord[] }>
  /** The ids are those of the tasks that wait now. */
  LINK_TASKS: Readonly<{ taskIds: readonly string[]; dependencies: readonly DependencyRecord[] }>
  ADD_DEPENDENCY: DependencyRecord
  UPDATE_DEPENDENCY: DependencyEnds & { readonly updatedDependency: DependencyRecord }
  REMOVE_DEPENDENCY: DependencyEnds & { readonly removedDependency: DependencyRecord }
  REMOVE_TASK_DEPENDENCIES: OfTask<{ removedDependencies: readonly DependencyRecord[] }>
  UPDATE_TASK_DURATION: TaskUpdate
  UPDATE_TASK_START_TIME: TaskUpdate
  UPDATE_TASK_FINISH_TIME: TaskUpdate
  UPDATE_TASK_TIMES: TaskUpdate
  UPDATE_TASK_PROGRESS: OfTask<{ newProgress: number; previousProgress?: number }>
  UPDATE_TASK_NAME: OfTask<{ newName?: string; previousName?: string }>
  ADD_TASK_ASSIGNEE: AssigneesUpdate
  UPDATE_TASK_CREATOR: OfTask<{ newCreator?: string; previousCreator?: string }>
  UPDATE_TASK_PRIORITY: OfTask<{ newPriority?: number; previousPriority?: number }>
  UPDATE_TASK_LOCK_DURATION: OfTask<{ newLockDuration: boolean; previousLockDuration?: boolean }>
  REMOVE_TASK_ASSIGNEE: AssigneesUpdate
  CLEAR_GRAPH: Readonly<{ clearedTasks: readonly TaskSnapshot[]; clearedDependencies: readonly DependencyRecord[] }>
  /** The trigger is the id of the operation that caused it. */
  SYSTEM_UPDATE: Readonly<{ trigger: string; taskUpdates: readonly TaskUpdate[]; affectedTaskIds: readonly string[] }>
}

type OfTask<Fields> = Readonly<{ taskId: string } & Fields>

type AssigneesUpdate = OfTask<{ newAssignees: readonly TaskAssignee[]; previousAssignees: readonly TaskAssignee[] }>

export type TaskUpdate = OfTask<{ changes: TaskTimeChanges }>

/** Only the values that changed; `from` or `to` is absent where the task had or has no such time. */
export type TaskTimeChanges = { readonly [Field in keyof TaskTimes]?: { readonly from?: number; readonly to?: number } }

/** Null when none of the fields changed. */
export function timeChangesBetween(
  before: TaskTimes,
  after: TaskTimes,
  fields: readonly (keyof TaskTimes)[] = ['start', 'finish', 'duration'],
): TaskTimeChanges | null {
  const changed = fields.filter(field => before[field] !== after[field])
  if (changed.length === 0) return null
  return Object.fromEntries(changed.map(field => [field, { from: before[field], to: after[field] }]))
}

/** A new operation, made now. */
export function createOperation<Type extends TaskOperationType>(
  type: Type,
  source: TaskOperation['source'],
  payload: TaskOperationPayloads[Type],
  userId?: string,
): TaskOperation {
  const operation: TaskOperationOf<Type> = {
    id: generateOperationId(),
    type,
    timestamp: Date.now(),
    source,
    ...(userId === undefined ? {} : { userId }),
    payload,
  }
  // The compiler doesn't see that an operation of any one type is a member of the union.
  return operation as TaskOperation
}

/** Unique in practice, not by construction. */
export function generateOperationId(): string {
  return `op_${Date.now()}_${Math.random().toString(36).slice(2, 11)}`
}

/** The form in which operations are exchanged. */
export interface OperationBatch {
  readonly version: string
  readonly timestamp: number
  readonly operations: readonly TaskOperation[]
}

const BATCH_VERSION = '1.0'

export function serializeOperations(operations: readonly TaskOperation[]): OperationBatch {
  return { version: BATCH_VERSION, timestamp: Date.now(), operations }
}

export function deserializeOperations({ version, operations }: OperationBatch): readonly TaskOperation[] {
  if (version !== BATCH_VERSION) throw new Error(`Unsupported operation format version: ${version}`)
  return operations
}
