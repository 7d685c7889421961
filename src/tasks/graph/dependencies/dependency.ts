import { endOfDay, MS_PER_DAY, startOfDay, wallTimeOf } from '../../../document/schedule/localClock'
import type { Task } from '../records/task'

/** The first letter names the predecessor's edge, start or finish; the second the successor's edge that waits for it. */
export const DEPENDENCY_TYPES = ['FS', 'SS', 'FF', 'SF'] as const

export type DependencyType = (typeof DEPENDENCY_TYPES)[number]

export const isDependencyType = (value: unknown): value is DependencyType =>
  DEPENDENCY_TYPES.some(type => type === value)

export const isLag = (value: unknown): value is number => Number.isFinite(value)

export interface DependencyEnds {
  /** The predecessor. */
  readonly fromTaskId: string
  /** The successor, which waits. */
  readonly toTaskId: string
}

export interface DependencyOptions {
  readonly type?: DependencyType
  /** Signed, in milliseconds of calendar time: days off count. */
  readonly lag?: number
}

/** Options as a file may give them. */
export interface UncheckedDependencyOptions {
  readonly type?: unknown
  readonly lag?: unknown
}

/** A dependency of any kind as a plain record; only an invalid one has a type or lag that is none. */
export interface DependencyRecord extends DependencyEnds, UncheckedDependencyOptions {}

export function recordOf({ fromTaskId, toTaskId, type, lag }: DependencyRecord): DependencyRecord {
  return { fromTaskId, toTaskId, type, lag }
}

export const CONSTRAINT_ERROR_CODES = { start: 'MISSING_START_TIME', finish: 'MISSING_FINISH_TIME' } as const

/** A dependency sets no bound, since a time that it needs is missing. */
export class ConstraintCalculationError extends Error {
  override readonly name = 'ConstraintCalculationError'
  readonly code: (typeof CONSTRAINT_ERROR_CODES)[Edge]
  readonly reason: `missing_${Edge}_time`

  constructor(
    message: string,
    /** The predecessor. */
    readonly taskId: string,
    readonly dependencyType: DependencyType,
  ) {
    super(message)
    const { awaitedEdge } = meanings[dependencyType]
    this.code = CONSTRAINT_ERROR_CODES[awaitedEdge]
    this.reason = `missing_${awaitedEdge}_time`
  }
}

type Edge = 'start' | 'finish'

const meanings = {
  FS: { name: 'Finish-to-Start', awaitedEdge: 'finish', boundEdge: 'start', daysLater: 1 },
  SS: { name: 'Start-to-Start', awaitedEdge: 'start', boundEdge: 'start', daysLater: 0 },
  FF: { name: 'Finish-to-Finish', awaitedEdge: 'finish', boundEdge: 'finish', daysLater: 0 },
  SF: { name: 'Start-to-Finish', awaitedEdge: 'start', boundEdge: 'finish', daysLater: 0 },
} as const

/** The type of a dependency may be set from outside. */
function meaningOf(type: DependencyType) {
  if (!isDependencyType(type)) throw new Error(`Unknown dependency type: ${type}`)
  return meanings[type]
}

type Predecessor = Pick<Task, 'id' | 'start' | 'finish'>
type Successor = Pick<Task, 'duration'>

/** Finds a task's one edge from its other edge and its duration; null when the calendar has no such date. */
type EdgeConversion = (time: number, duration: number) => number | null

export class Dependency implements DependencyRecord {
  constructor(
    readonly fromTaskId: string,
    readonly toTaskId: string,
    public type: DependencyType = 'FS',
    public lag = 0,
  ) {}

  /** The successor's earliest start; null beyond what a date can hold. */
  calculateStartConstraint(predecessor: Predecessor, successor: Successor, startFromFinish: EdgeConversion) {
    return this.earliest('start', predecessor, successor, startFromFinish)
  }

  /** The successor's earliest finish; null beyond what a date can hold. */
  calculateFinishConstraint(predecessor: Predecessor, successor: Successor, finishFromStart: EdgeConversion) {
    return this.earliest('finish', predecessor, successor, finishFromStart)
  }

  getDescription(): string {
    const lag = this.lag === 0 ? '' : ` (lag: ${this.lag})`
    return `${this.fromTaskId} → ${this.toTaskId} [${meaningOf(this.type).name}]${lag}`
  }

  private earliest(edge: Edge, predecessor: Predecessor, successor: Successor, convert: EdgeConversion): number | null {
    const { type } = this
    const { awaitedEdge, boundEdge, daysLater } = meaningOf(type)
    const awaited = predecessor[awaitedEdge]
    if (awaited === undefined) {
      const lack = `predecessor task '${predecessor.id}' has no ${awaitedEdge} time`
      throw new ConstraintCalculationError(`Cannot calculate ${type} constraint: ${lack}`, predecessor.id, type)
    }
    // On the wall clock, where the days on which the clocks change are as long as all others.
    const day = Math.floor((wallTimeOf(awaited) + this.lag) / MS_PER_DAY) + daysLater
    const bound = boundEdge === 'start' ? startOfDay(day) : endOfDay(day)
    if (edge === boundEdge || bound === null) return bound
    const converted = convert(bound, successor.duration)
    if (converted !== null) return converted
    const message = `Cannot calculate ${type} ${edge} constraint: failed to calculate ${edge} from ${boundEdge}`
    throw new ConstraintCalculationError(message, predecessor.id, type)
  }
}
