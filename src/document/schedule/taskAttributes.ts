import { clamp } from '../../basics/numbers'
import { isRawObject } from '../../basics/rawJson'
import type { ExtensionRecord, JsonObject, JsonValue } from '../repository/elements'
import { MAX_TIME } from './localClock'

/** One entry of a task's dependency list; what the scheduler adds to it passes through unchanged. */
export interface TaskDependency extends JsonObject {
  /** The topic that must be seen to first. */
  readonly id: string
}

/** The stored content of a topic's task: a number as `progress` makes it a planned task, else it is a to-do. */
export interface TaskAttributes {
  readonly status?: 'todo' | 'done' | undefined
  /** 0 to 1. */
  readonly progress: number | null
  /** Timestamps and the duration are in milliseconds and above 0. */
  readonly start: number | null
  readonly due: number | null
  readonly duration: number | null
  /** 0 to 9. */
  readonly priority: number | null
  readonly lockDuration?: boolean | undefined
  /** What else is stored, as it is. */
  readonly [field: string]: JsonValue | undefined
}

/** The task that an extension record holds, or null when it holds none. */
export function normalizeTaskAttributes(extension: ExtensionRecord | null | undefined): TaskAttributes | null {
  const content = extension?.content
  if (!isRawObject(content)) return null
  const { status, progress, priority, lockDuration } = content
  const isTodo = status === 'todo' || status === 'done'
  if (!isTodo && typeof progress !== 'number') return null
  return {
    ...noAttributes,
    ...content,
    status: isTodo ? status : undefined,
    progress: typeof progress === 'number' ? clamp(progress, 0, 1) : null,
    start: positiveTimeOf(content.start),
    due: positiveTimeOf(content.due),
    duration: positiveTimeOf(content.duration),
    priority: typeof priority === 'number' ? clamp(priority, 0, 9) : null,
    lockDuration: typeof lockDuration === 'boolean' ? lockDuration : undefined,
  }
}

// Copying begins with these: adding fields to the copy of a stored record takes the engine ten times as long.
const noAttributes: TaskAttributes = {
  status: undefined,
  progress: null,
  start: null,
  due: null,
  duration: null,
  priority: null,
  lockDuration: undefined,
}

/** The dependencies that name a topic; stored lists may hold anything. */
export function dependencyEntriesOf(attributes: TaskAttributes): readonly TaskDependency[] {
  const { dependencies } = attributes
  return Array.isArray(dependencies) ? dependencies.filter(isDependency) : []
}

/** A date or duration that counts as given: above 0, and not beyond what a date can hold. */
export function positiveTimeOf(value: unknown): number | null {
  return typeof value === 'number' && value > 0 && value <= MAX_TIME ? value : null
}

const isDependency = (value: JsonValue): value is TaskDependency => isRawObject(value) && typeof value.id === 'string'
