export interface EventHub<Values extends readonly unknown[]> {
  /** Answers what ends the subscription. A listener that subscribes twice still hears of everything once. */
  subscribe(listener: (...values: Values) => void): () => void
  publish(...values: Values): void
}

export function makeEventHub<Values extends readonly unknown[] = []>(): EventHub<Values> {
  const listeners = new Set<(...values: Values) => void>()
  return {
    subscribe(listener) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    publish(...values) {
      for (const listener of listeners) listener(...values)
    },
  }
}
