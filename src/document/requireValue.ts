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
