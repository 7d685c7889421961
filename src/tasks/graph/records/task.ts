import { MIN_DURATION } from '../../../document/schedule/workingTimeCalculator'

export interface TaskAssignee {
  readonly id: string
  readonly name: string
  /** May be empty. */
  readonly avatarUrl: string
}

/** What a task is created from. Times are timestamps, the duration is in milliseconds. */
export interface TaskOptions {
  readonly id: string
  readonly name?: string
  /** A member's id. */
  readonly creator?: string
  /** The summary task that this one belongs to. */
  readonly parentId?: string
  /** In percent. */
  readonly progress?: number
  readonly priority?: number
  /** Absent counts as locked. */
  readonly lockDuration?: boolean
  readonly assignees?: readonly TaskAssignee[]
  readonly duration?: number
  readonly start?: number
  readonly finish?: number
}

export type TaskType = 'SUMMARY' | 'REGULAR'

export interface TaskTimes {
  readonly start: number | undefined
  readonly finish: number | undefined
  readonly duration: number
}

/** A plain copy of a task, as operations and schedules report it. */
export interface TaskSnapshot
  extends TaskTimes,
    Pick<TaskOptions, 'id' | 'name' | 'assignees' | 'parentId' | 'lockDuration'> {
  readonly taskType: TaskType
  readonly childIds: readonly string[]
}

/** One task of a graph. It changes in place; edit it through its graph, which schedules and announces the change. */
export class Task implements TaskTimes {
  readonly id: string
  name: string | undefined
  creator: string | undefined
  readonly parentId: string | undefined
  progress: number | undefined
  priority: number | undefined
  lockDuration: boolean | undefined
  assignees: readonly TaskAssignee[] | undefined
  duration: number
  start: number | undefined
  finish: number | undefined
  readonly #childIds = new Set<string>()

  /** Takes the two times unchecked: the initial schedule completes and corrects them. Null, as in JSON, is absent. */
  constructor(options: TaskOptions) {
    this.id = options.id
    this.name = options.name ?? undefined
    this.creator = options.creator ?? undefined
    this.parentId = options.parentId
    this.progress = options.progress ?? undefined
    this.priority = options.priority ?? undefined
    this.lockDuration = options.lockDuration ?? undefined
    this.assignees = options.assignees ?? undefined
    this.duration = options.duration || MIN_DURATION
    this.start = options.start ?? undefined
    this.finish = options.finish ?? undefined
  }

  /** A new list of the direct children, in the order in which they were added. */
  get childIds(): readonly string[] {
    return [...this.#childIds]
  }

  get taskType(): TaskType {
    return this.isSummaryTask() ? 'SUMMARY' : 'REGULAR'
  }

  isSummaryTask(): boolean {
    return this.#childIds.size > 0
  }

  isChildTask(): boolean {
    return this.parentId !== undefined
  }

  /** A locked task moves as a whole when one of its dates changes; an unlocked one grows or shrinks. */
  isDurationLocked(): boolean {
    return this.lockDuration !== false
  }

  hasStartTime(): this is { start: number } {
    return this.start !== undefined
  }

  hasFinishTime(): this is { finish: number } {
    return this.finish !== undefined
  }

  hasTimingSet(): this is { start: number; finish: number } {
    return this.start !== undefined && this.finish !== undefined
  }

  /** Sets or clears both times, and leaves the duration alone. Throws unless the start lies before the finish. */
  setTiming(start: number | undefined, finish: number | undefined): void {
    if ((start === undefined) !== (finish === undefined)) {
      throw new Error(`Start and finish must both be defined or both be undefined for task '${this.id}'`)
    }
    if (start !== undefined && finish !== undefined && start >= finish) {
      throw new Error(
        `Start time must be less than finish time for task '${this.id}', got start: ${start}, finish: ${finish}`,
      )
    }
    this.start = start
    this.finish = finish
  }

  /** Also takes the duration back to one day. */
  clearTiming(): void {
    this.setTiming(undefined, undefined)
    this.duration = MIN_DURATION
  }

  addChild(id: string): void {
    this.#childIds.add(id)
  }

  removeChild(id: string): void {
    this.#childIds.delete(id)
  }

  toInterface(): TaskSnapshot {
    const { id, name, duration, start, finish, assignees, taskType, parentId, lockDuration, childIds } = this
    return { id, name, duration, start, finish, assignees, taskType, parentId, lockDuration, childIds }
  }
}

/** The times as they are now, which later edits of the task don't reach. */
export const timesOf = ({ start, finish, duration }: TaskTimes): TaskTimes => ({ start, finish, duration })

/** A fraction as the whole percent, from 0 to 100, that a task holds. */
export const toPercentProgress = (fraction: number): number => Math.min(Math.max(Math.round(fraction * 100), 0), 100)
