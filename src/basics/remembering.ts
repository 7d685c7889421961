/** A pure function that answers the very same object again when it gets the same arguments as the last time. */
export function rememberingLast<Arguments extends readonly unknown[], Result>(
  compute: (...values: Arguments) => Result,
): (...values: Arguments) => Result {
  let last: { readonly values: Arguments; readonly result: Result } | null = null
  return (...values) => {
    if (last?.values.length !== values.length || last.values.some((value, index) => value !== values[index])) {
      last = { values, result: compute(...values) }
    }
    return last.result
  }
}
