/** The value, failing when there is none. Look-ups that must find something go through it. */
export function requireValue<Value>(value: Value): NonNullable<Value> {
  if (value === null || value === undefined) throw new Error('Object is null or undefined.')
  return value
}

/** The value, failing when it is not of the given class. */
export function requireArgumentKind<Kind>(value: unknown, kind: abstract new (...args: never[]) => Kind): Kind {
  if (!(value instanceof kind)) throw new Error('Invalid argument type')
  return value
}

export function doesExist<T>(value: T): value is NonNullable<T> {
  return value !== null && value !== undefined
}

export function filterNonNullable<T>(values: Iterable<T>): NonNullable<T>[] {
  return compactMap(values, value => value)
}

/** Maps every value and drops the results that are null or absent. */
export function compactMap<T, R>(values: Iterable<T>, transform: (value: T, index: number) => R): NonNullable<R>[] {
  const results: NonNullable<R>[] = []
  let index = 0
  for (const value of values) {
    const result = transform(value, index++)
    if (result !== null && result !== undefined) results.push(result)
  }
  // A list that has grown keeps room for many more, and figures hold thousands of short ones.
  return results.slice()
}
