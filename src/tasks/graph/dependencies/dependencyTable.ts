import type { DependencyEnds } from './dependency'

export interface DependencyLists<Entry> {
  /** What the task waits for. */
  readonly incoming: readonly Entry[]
  /** What waits for the task. */
  readonly outgoing: readonly Entry[]
}

/** At most one dependency for each ordered pair of tasks, found by either end. Lists are in the order of adding. */
export class DependencyTable<Entry extends DependencyEnds> {
  private readonly entries = new Set<Entry>()
  private readonly byPredecessor: Index<Entry> = new Map()
  private readonly bySuccessor: Index<Entry> = new Map()

  get size(): number {
    return this.entries.size
  }

  get(fromTaskId: string, toTaskId: string): Entry | undefined {
    return this.byPredecessor.get(fromTaskId)?.get(toTaskId)
  }

  /** An entry for the same two tasks takes over the new one's values, and keeps its place. */
  set(entry: Entry): void {
    const known = this.get(entry.fromTaskId, entry.toTaskId)
    if (known) {
      Object.assign(known, entry)
      return
    }
    this.entries.add(entry)
    rowOf(this.byPredecessor, entry.fromTaskId).set(entry.toTaskId, entry)
    rowOf(this.bySuccessor, entry.toTaskId).set(entry.fromTaskId, entry)
  }

  /** Answers the entry that there was. */
  delete(fromTaskId: string, toTaskId: string): Entry | undefined {
    const entry = this.get(fromTaskId, toTaskId)
    if (entry) this.entries.delete(entry)
    this.byPredecessor.get(fromTaskId)?.delete(toTaskId)
    this.bySuccessor.get(toTaskId)?.delete(fromTaskId)
    return entry
  }

  /** Removes the entries with the task at either end, and answers them: the incoming ones first. */
  deleteAllOf(taskId: string): Entry[] {
    const { incoming, outgoing } = this.listsOf(taskId)
    return [...incoming, ...outgoing].filter(({ fromTaskId, toTaskId }) => this.delete(fromTaskId, toTaskId))
  }

  clear(): void {
    this.entries.clear()
    this.byPredecessor.clear()
    this.bySuccessor.clear()
  }

  all(): Entry[] {
    return [...this.entries]
  }

  incomingOf(taskId: string): Iterable<Entry> {
    return this.bySuccessor.get(taskId)?.values() ?? []
  }

  outgoingOf(taskId: string): Iterable<Entry> {
    return this.byPredecessor.get(taskId)?.values() ?? []
  }

  listsOf(taskId: string): DependencyLists<Entry> {
    return { incoming: [...this.incomingOf(taskId)], outgoing: [...this.outgoingOf(taskId)] }
  }

  /** Whether the task is at either end of an entry. */
  involves(taskId: string): boolean {
    return Boolean(this.bySuccessor.get(taskId)?.size || this.byPredecessor.get(taskId)?.size)
  }

  directPredecessorsOf(taskId: string): Iterable<string> {
    return this.bySuccessor.get(taskId)?.keys() ?? []
  }

  directSuccessorsOf(taskId: string): Iterable<string> {
    return this.byPredecessor.get(taskId)?.keys() ?? []
  }
}

/** By the id of one end, then by that of the other. */
type Index<Entry> = Map<string, Map<string, Entry>>

function rowOf<Entry>(index: Index<Entry>, taskId: string): Map<string, Entry> {
  const known = index.get(taskId)
  if (known) return known
  const row = new Map<string, Entry>()
  index.set(taskId, row)
  return row
}
