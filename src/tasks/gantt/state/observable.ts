import { batch, computed, effect, signal, untracked } from '@preact/signals'

/** Ends a listener, an observer or an effect. */
export type Stop = () => void

export const stopAll =
  (...stops: readonly Stop[]): Stop =>
  () => {
    for (const stop of stops) stop()
  }

/** A record whose readers, components and effects alike, follow each field that they have read. */
export function observable<Fields extends object>(initial: Fields): Fields {
  const record = { ...initial }
  for (const [name, value] of Object.entries(initial)) {
    const field = signal(value)
    Object.defineProperty(record, name, {
      get: () => field.value,
      set: next => {
        field.value = next
      },
    })
  }
  return record
}

/** Sets the fields that hold a value, as one change. */
export function assignPresent<Fields extends object>(record: Fields, changes: Partial<Fields>): void {
  const present = Object.entries(changes).filter(([, value]) => value !== undefined)
  batch(() => Object.assign(record, Object.fromEntries(present)))
}

/** Calls back in a microtask after the value has changed, once for several changes, with the latest. */
export function watch<Value>(read: () => Value, onChange: (value: Value) => void, { immediate = false } = {}): Stop {
  const current = computed(read)
  let reported = current.peek()
  let isStopped = false
  const report = () => {
    if (isStopped || Object.is(current.peek(), reported)) return
    reported = current.peek()
    onChange(reported)
  }
  if (immediate) untracked(() => onChange(reported))
  const stop = effect(() => {
    if (!Object.is(current.value, reported)) queueMicrotask(report)
  })
  return () => {
    isStopped = true
    stop()
  }
}
