import {
  distinctUntilChanged,
  filter,
  type MonoTypeOperatorFunction,
  map,
  type OperatorFunction,
  ReplaySubject,
  Subject,
} from 'rxjs'
import { doesExist } from '../../basics/existence'

/** A subject that starts with its current value for every new subscriber. */
export interface Publisher<T, Current = T> extends Subject<T> {
  readonly value: Current
}

class CurrentValueSubject<T> extends ReplaySubject<T> {
  value: T | undefined = undefined

  constructor() {
    super(1)
  }

  override next(value: T): void {
    this.value = value
    super.next(value)
  }
}

/** Without an initial value the stream is silent until one is published. */
export function publisher<T>(): Publisher<T, T | undefined>
export function publisher<T>(initial: T): Publisher<T>
export function publisher<T>(...initial: readonly [] | readonly [T]): Publisher<T, T | undefined> {
  const subject = new CurrentValueSubject<T>()
  if (initial.length > 0) subject.next(initial[0] as T)
  return subject
}

/** A plain subject: who comes late misses what was pushed before. */
export function pusher<T = void>(): Subject<T> {
  return new Subject<T>()
}

export function nonNullable<T>(): OperatorFunction<T, NonNullable<T>> {
  return filter(doesExist)
}

/** Transforms the values; neither null and absent values nor such results go on. */
export function compactMap<T, R>(transform: (value: NonNullable<T>) => R): OperatorFunction<T, NonNullable<R>> {
  return source => source.pipe(nonNullable(), map(transform), nonNullable())
}

/** Lets a value through only when it differs from the previous one; the comparison answers true for equal values. */
export function changesOf<T>(comparison: NoInfer<(previous: T, current: T) => boolean>): MonoTypeOperatorFunction<T> {
  return distinctUntilChanged(comparison)
}
