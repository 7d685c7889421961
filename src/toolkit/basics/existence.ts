/** The value itself; fails when it is null or absent. */
export { requireValue as assertExists } from '../../document/requireValue'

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
