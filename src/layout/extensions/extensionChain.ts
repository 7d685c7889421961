/**
 * Wraps one computation. `next` answers what would be used without this function: the answer of the functions that
 * were registered after it, and finally the default. A function either answers by itself, or passes on what `next`
 * answers, changed or not. All functions of a chain see the same context.
 */
export type ExtensionFunction<Context, Value> = (context: Context, next: () => Value) => Value

/** Per property of a record, the function that wraps its computation. */
export type ExtensionTable<Context, Values> = {
  readonly [Name in keyof Values]?: ExtensionFunction<Context, Values[Name]>
}

/** One function for a list of them, the first outermost. Absent ones are left out. */
export function chainExtensionFunctions<Context, Value>(
  functions: readonly (ExtensionFunction<Context, Value> | null | undefined)[],
): ExtensionFunction<Context, Value> {
  const present = functions.filter(each => each !== null && each !== undefined)
  const last = present.pop()
  if (!last) return (_context, next) => next()
  return present.reduceRight<ExtensionFunction<Context, Value>>(
    (rest, first) => (context, next) => first(context, () => rest(context, next)),
    last,
  )
}

export function runExtensionChain<Context, Value>(
  context: Context,
  computeDefault: () => Value,
  extension: ExtensionFunction<Context, Value> | null | undefined,
): Value {
  return extension ? extension(context, computeDefault) : computeDefault()
}
