import type { TaskOptions } from './task'

/** One node of the forest through which a plan enters and leaves a graph. */
export interface TaskJson extends Omit<TaskOptions, 'parentId' | 'start' | 'finish'> {
  readonly startDate?: number
  readonly dueDate?: number
  readonly children?: readonly TaskJson[]
  /** What this task waits for. */
  readonly dependencies?: readonly TaskDependencyJson[]
}

/** Type and lag come from files unchecked; the graph files a dependency with unusable ones as invalid. */
export interface TaskDependencyJson {
  /** The predecessor. */
  readonly id: string
  readonly type?: unknown
  readonly lag?: unknown
}

/** A single node stands for the forest of that one tree. */
export const asForest = (json: TaskJson | readonly TaskJson[]): readonly TaskJson[] => ('id' in json ? [json] : json)
