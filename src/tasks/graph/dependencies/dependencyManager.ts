import type { TaskRepository } from '../records/taskRepository'
import {
  DEPENDENCY_TYPES,
  Dependency,
  type DependencyOptions,
  type DependencyRecord,
  type DependencyType,
  isDependencyType,
  isLag,
  type UncheckedDependencyOptions,
} from './dependency'
import { DependencyTable } from './dependencyTable'

export interface DependencyValidity {
  readonly validTypes: readonly DependencyType[]
  readonly canCreateDependency: boolean
  /** Only on a refusal. */
  readonly reason?: string
}

/**
 * Files the dependencies of one graph by kind, once, when they are added. Only the normal ones schedule anything; the
 * others are kept to be reported as conflicts.
 */
export class DependencyManager {
  /** Between two regular tasks. */
  readonly normal = new DependencyTable<Dependency>()
  /** With a summary task at either end. */
  readonly atSummaries = new DependencyTable<Dependency>()
  /** With a missing task at either end, or with a type or lag that is none. */
  readonly invalid = new DependencyTable<DependencyRecord>()

  constructor(private readonly tasks: TaskRepository) {}

  /**
   * Answers the dependency as it was filed; undefined when the two tasks have a normal one already, which stays.
   * Cycles are let in: ask `getValidDependencyTypes` first to avoid them.
   */
  addDependency(
    fromTaskId: string,
    toTaskId: string,
    options: UncheckedDependencyOptions = {},
  ): DependencyRecord | undefined {
    if (this.normal.get(fromTaskId, toTaskId)) return undefined
    const type = options.type ?? 'FS'
    const lag = options.lag ?? 0
    if (!this.tasks.hasTask(fromTaskId) || !this.tasks.hasTask(toTaskId) || !isDependencyType(type) || !isLag(lag)) {
      const record = { fromTaskId, toTaskId, type, lag }
      this.invalid.set(record)
      return record
    }
    const dependency = new Dependency(fromTaskId, toTaskId, type, lag)
    const table = this.areRegular(fromTaskId, toTaskId) ? this.normal : this.atSummaries
    table.set(dependency)
    return dependency
  }

  /** Changes a normal dependency. False when one of its tasks has become a summary since: then it stays as it is. */
  updateDependency(fromTaskId: string, toTaskId: string, changes: DependencyOptions): boolean {
    const dependency = this.requireDependency(fromTaskId, toTaskId)
    if (!this.areRegular(fromTaskId, toTaskId)) return false
    const type = changes.type ?? dependency.type
    const lag = changes.lag ?? dependency.lag
    if (!isDependencyType(type)) throw new Error(`Unknown dependency type: ${type}`)
    if (!isLag(lag)) throw new Error(`Lag must be a finite number, got ${lag}`)
    dependency.type = type
    dependency.lag = lag
    return true
  }

  /** Removes and answers one dependency between the two tasks: an invalid one first, a normal one last. */
  removeDependency(fromTaskId: string, toTaskId: string): DependencyRecord {
    const removed =
      this.invalid.delete(fromTaskId, toTaskId) ??
      this.atSummaries.delete(fromTaskId, toTaskId) ??
      this.normal.delete(fromTaskId, toTaskId)
    if (!removed) throw missingDependency(fromTaskId, toTaskId)
    return removed
  }

  /** Removes and answers the dependencies of every kind with the task at either end. */
  removeTaskDependencies(taskId: string): DependencyRecord[] {
    return [this.normal, this.atSummaries, this.invalid].flatMap(table => table.deleteAllOf(taskId))
  }

  clear(): void {
    for (const table of [this.normal, this.atSummaries, this.invalid]) table.clear()
  }

  requireDependency(fromTaskId: string, toTaskId: string): Dependency {
    const dependency = this.normal.get(fromTaskId, toTaskId)
    if (!dependency) throw missingDependency(fromTaskId, toTaskId)
    return dependency
  }

  /** The given tasks and all that wait for them, directly or not; each is visited once. */
  withSuccessors(taskIds: Iterable<string>): Set<string> {
    return reachableFrom(taskIds, id => this.normal.directSuccessorsOf(id))
  }

  /** All that wait for the task, directly or not; never the task itself. */
  getSuccessors(taskId: string): Set<string> {
    return without(this.withSuccessors([taskId]), taskId)
  }

  /** All that the task waits for, directly or not; never the task itself. */
  getPredecessors(taskId: string): Set<string> {
    const reached = reachableFrom([taskId], id => this.normal.directPredecessorsOf(id))
    return without(reached, taskId)
  }

  canReach(fromTaskId: string, toTaskId: string): boolean {
    return this.withSuccessors([fromTaskId]).has(toTaskId)
  }

  wouldCreateCycle(fromTaskId: string, toTaskId: string): boolean {
    return this.canReach(toTaskId, fromTaskId)
  }

  /** The tasks that this one can wait for without a cycle, also those that it waits for already. */
  getValidPredecessors(taskId: string): string[] {
    return this.partnersOf(taskId, this.getSuccessors(taskId))
  }

  /** The tasks that can wait for this one without a cycle, also those that do already. */
  getValidSuccessors(taskId: string): string[] {
    return this.partnersOf(taskId, this.getPredecessors(taskId))
  }

  getValidDependencyTypes(fromTaskId: string, toTaskId: string): DependencyValidity {
    const reason = this.reasonAgainst(fromTaskId, toTaskId)
    return reason === null
      ? { validTypes: [...DEPENDENCY_TYPES], canCreateDependency: true }
      : { validTypes: [], canCreateDependency: false, reason }
  }

  private reasonAgainst(from: string, to: string): string | null {
    if (!this.tasks.hasTask(from)) return `Source task '${from}' does not exist`
    if (!this.tasks.hasTask(to)) return `Target task '${to}' does not exist`
    if (from === to) return 'Cannot create dependency to self'
    if (this.normal.get(from, to) || this.atSummaries.get(from, to)) {
      return `Dependency from '${from}' to '${to}' already exists`
    }
    if (!this.areRegular(from, to)) return 'Summary tasks cannot have dependencies'
    return this.wouldCreateCycle(from, to) ? 'Would create a cycle' : null
  }

  private partnersOf(taskId: string, excluded: ReadonlySet<string>): string[] {
    if (this.tasks.requireTask(taskId).isSummaryTask()) return []
    return this.tasks.getRegularTaskIds().filter(id => id !== taskId && !excluded.has(id))
  }

  private areRegular(fromTaskId: string, toTaskId: string): boolean {
    return this.tasks.isRegularTask(fromTaskId) && this.tasks.isRegularTask(toTaskId)
  }
}

const missingDependency = (from: string, to: string) => new Error(`Dependency from '${from}' to '${to}' does not exist`)

/** Depth first, from one origin after the other. */
function reachableFrom(origins: Iterable<string>, neighboursOf: (id: string) => Iterable<string>): Set<string> {
  const reached = new Set<string>()
  const pending = [...origins].reverse()
  for (let id = pending.pop(); id !== undefined; id = pending.pop()) {
    if (reached.has(id)) continue
    reached.add(id)
    for (const neighbour of neighboursOf(id)) pending.push(neighbour)
  }
  return reached
}

function without(ids: Set<string>, id: string): Set<string> {
  ids.delete(id)
  return ids
}
