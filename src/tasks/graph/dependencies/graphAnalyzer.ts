import type { TaskRepository } from '../records/taskRepository'
import { findAllCycles, findKnots, type Knot, knotsByTask, type SuccessorsOf } from './cycles'
import type { DependencyManager } from './dependencyManager'

/** How many cycles `getAllCycles` lists at most. */
const MOST_LISTED_CYCLES = 1000

export type TopologicalSortResult =
  | { readonly isValid: true; readonly sortedIds: readonly string[] }
  | {
      readonly isValid: false
      /** The part that could be sorted. */
      readonly sortedIds: readonly string[]
      /** The tasks on cycles, and those behind them. */
      readonly cycle: readonly string[]
    }

export interface LongestPathResult {
  /** In milliseconds. */
  readonly length: number
  /** Task ids, the first task first. */
  readonly path: readonly string[]
}

/**
 * Cycles, orders and paths over the regular tasks and their normal dependencies. What it knows of cycles is kept until
 * whoever changes the graph calls `invalidateCycleCache`.
 */
export class GraphAnalyzer {
  private cachedKnots: ReadonlyMap<string, Knot> | undefined
  private cachedCycles: readonly (readonly string[])[] | undefined
  private readonly successorsOf: SuccessorsOf = id => this.dependencies.normal.directSuccessorsOf(id)

  constructor(
    private readonly tasks: TaskRepository,
    private readonly dependencies: DependencyManager,
  ) {}

  invalidateCycleCache(): void {
    this.cachedKnots = undefined
    this.cachedCycles = undefined
  }

  /** Each cycle as its ids in the order of its dependencies. The list may be cut short; the other queries are exact. */
  getAllCycles(): readonly (readonly string[])[] {
    this.cachedCycles ??= findAllCycles(this.tasks.getRegularTaskIds(), this.successorsOf, MOST_LISTED_CYCLES)
    return this.cachedCycles
  }

  hasCycle(): boolean {
    return this.knots.size > 0
  }

  isTaskInCycle(taskId: string): boolean {
    return this.knots.has(taskId)
  }

  isDependencyInCycle(fromTaskId: string, toTaskId: string): boolean {
    const exists = this.dependencies.normal.get(fromTaskId, toTaskId) !== undefined
    return exists && this.getTasksInCyclesContainingTask(fromTaskId).has(toTaskId)
  }

  /** The tasks that both wait for this one and are waited for by it, itself included; empty off the cycles. */
  getTasksInCyclesContainingTask(taskId: string): ReadonlySet<string> {
    return this.knots.get(taskId) ?? new Set()
  }

  /** Orders regular tasks so that each comes after those of them that it waits for. */
  topologicalSort(taskIds: readonly string[] = this.tasks.getAllTaskIds()): TopologicalSortResult {
    const awaitedCounts = new Map<string, number>()
    for (const id of taskIds) if (this.tasks.isRegularTask(id)) awaitedCounts.set(id, 0)
    const countFor = (id: string, change: number) => {
      const count = awaitedCounts.get(id)
      if (count !== undefined) awaitedCounts.set(id, count + change)
      return awaitedCounts.get(id)
    }
    const subset = [...awaitedCounts.keys()]
    for (const id of subset) for (const successor of this.successorsOf(id)) countFor(successor, 1)

    // The list is its own queue.
    const sortedIds = subset.filter(id => awaitedCounts.get(id) === 0)
    for (const id of sortedIds) {
      for (const successor of this.successorsOf(id)) if (countFor(successor, -1) === 0) sortedIds.push(successor)
    }
    if (sortedIds.length === subset.length) return { isValid: true, sortedIds }
    return { isValid: false, sortedIds, cycle: subset.filter(id => awaitedCounts.get(id) !== 0) }
  }

  /** The longest chain of durations and lags among the tasks with a start; every dependency counts as finish-to-start. */
  findLongestPath(): LongestPathResult {
    const { isValid, sortedIds } = this.topologicalSort()
    if (!isValid) throw new Error('Cannot find longest path in a graph with cycles')
    const dated = this.tasks.getTasks(sortedIds).filter(task => task.hasStartTime())
    const chains = new Map<string, Chain>(dated.map(({ id, duration }) => [id, { id, duration, length: duration }]))
    let longest: Chain | undefined
    for (const chain of chains.values()) {
      if (!longest || chain.length > longest.length) longest = chain
      for (const { toTaskId, lag } of this.dependencies.normal.outgoingOf(chain.id)) {
        const next = chains.get(toTaskId)
        if (!next || chain.length + lag + next.duration <= next.length) continue
        next.length = chain.length + lag + next.duration
        next.previous = chain
      }
    }
    const path: string[] = []
    for (let chain = longest; chain; chain = chain.previous) path.push(chain.id)
    return { length: longest?.length ?? 0, path: path.reverse() }
  }

  private get knots(): ReadonlyMap<string, Knot> {
    this.cachedKnots ??= knotsByTask(findKnots(this.tasks.getRegularTaskIds(), this.successorsOf))
    return this.cachedKnots
  }
}

/** The longest chain so far that ends with a task. */
interface Chain {
  readonly id: string
  readonly duration: number
  length: number
  previous?: Chain
}
