/** One entry of a history, linked to its neighbours. */
export interface HistoryEntry<Value> {
  /** Replaced in place while the step that led here is still growing. */
  value: Value
  readonly previous: HistoryEntry<Value> | null
  next: HistoryEntry<Value> | null
}

export function firstEntry<Value>(value: Value): HistoryEntry<Value> {
  return { value, previous: null, next: null }
}

/** Adds an entry behind the given one. What followed it until now is given up. */
export function appendEntry<Value>(previous: HistoryEntry<Value>, value: Value): HistoryEntry<Value> {
  const entry = { value, previous, next: null }
  previous.next = entry
  return entry
}
