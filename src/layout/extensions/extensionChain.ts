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
  const members = functions.flatMap(each => (each ? membersOf(each) : []))
  const chain = chainMembers(members)
  if (members.length > 1) membersByChain.set(chain, members)
  return chain
}

/**
 * A function that answers only where `groupOf` answers one of the groups, such as the topics of one structure. A chain
 * asks `groupOf` once, and leaves out the functions of all other groups, instead of going through them each time.
 */
export function restrictToGroups<Context, Value, Group>(
  groupOf: (context: Context) => Group,
  groups: readonly Group[],
  answer: ExtensionFunction<Context, Value>,
): ExtensionFunction<Context, Value> {
  const restricted: ExtensionFunction<Context, Value> = (context, next) =>
    groups.includes(groupOf(context)) ? answer(context, next) : next()
  restrictions.set(restricted, { groupOf, groups, answer })
  return restricted
}

export function runExtensionChain<Context, Value>(
  context: Context,
  computeDefault: () => Value,
  extension: ExtensionFunction<Context, Value> | null | undefined,
): Value {
  return extension ? extension(context, computeDefault) : computeDefault()
}

interface Restriction<Context, Value> {
  readonly groupOf: (context: Context) => unknown
  readonly groups: readonly unknown[]
  readonly answer: ExtensionFunction<Context, Value>
}

const restrictions = new WeakMap<object, unknown>()
/** The functions that a chain was made of, so that chains of chains are one chain. */
const membersByChain = new WeakMap<object, unknown>()

function restrictionOf<Context, Value>(each: ExtensionFunction<Context, Value>): Restriction<Context, Value> | null {
  // Kept for this very function, and so of its types.
  return (restrictions.get(each) as Restriction<Context, Value> | undefined) ?? null
}

function membersOf<Context, Value>(
  each: ExtensionFunction<Context, Value>,
): readonly ExtensionFunction<Context, Value>[] {
  return (membersByChain.get(each) as readonly ExtensionFunction<Context, Value>[] | undefined) ?? [each]
}

function chainMembers<Context, Value>(
  members: readonly ExtensionFunction<Context, Value>[],
): ExtensionFunction<Context, Value> {
  const groupOf = members.map(each => restrictionOf(each)?.groupOf).find(each => each !== undefined)
  return groupOf ? chainByGroup(members, groupOf) : chainInOrder(members)
}

function chainInOrder<Context, Value>(
  members: readonly ExtensionFunction<Context, Value>[],
): ExtensionFunction<Context, Value> {
  const [first, second, ...others] = members
  if (!first) return (_context, next) => next()
  if (!second) return first
  if (others.length === 0) return (context, next) => first(context, () => second(context, next))
  return (context, computeDefault) => {
    // One `next` for the whole run: it knows how deep in the chain its caller is.
    let depth = 0
    const next = (): Value => {
      const member = members[depth]
      if (!member) return computeDefault()
      depth += 1
      try {
        return member(context, next)
      } finally {
        depth -= 1
      }
    }
    return next()
  }
}

function chainByGroup<Context, Value>(
  members: readonly ExtensionFunction<Context, Value>[],
  groupOf: (context: Context) => unknown,
): ExtensionFunction<Context, Value> {
  const chains = new Map<unknown, ExtensionFunction<Context, Value>>()
  const chainFor = (group: unknown): ExtensionFunction<Context, Value> =>
    chainMembers(
      members.flatMap(each => {
        const restriction = restrictionOf(each)
        if (restriction?.groupOf !== groupOf) return [each]
        return restriction.groups.includes(group) ? [restriction.answer] : []
      }),
    )
  return (context, next) => {
    const group = groupOf(context)
    let chain = chains.get(group)
    if (!chain) {
      chain = chainFor(group)
      chains.set(group, chain)
    }
    return chain(context, next)
  }
}
