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
  const [onlyMember] = members
  if (onlyMember && members.length === 1) return onlyMember
  const chain = chainMembers(members)
  membersByChain.set(chain, members)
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

/**
 * The table, which may hold further tables, with only those functions that count for the groups of one element. Few are
 * left to ask, and most elements of a map share the result.
 */
export function tableForGroupsOf<Table extends object>(table: Table, context: unknown): Table {
  let fitting: object = table
  for (let division = divisionOf(fitting); division !== null; division = divisionOf(fitting)) {
    const { groupOf, tables } = division
    const group = groupOf(context)
    let next = tables.get(group)
    if (!next) {
      next = restrictTable(fitting, groupOf, group)
      tables.set(group, next)
    }
    fitting = next
  }
  // What is left out is optional: a table has no function where nobody wraps the default.
  return fitting as Table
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
  const groupOf = groupingOf(members)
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
  return (context, next) => {
    const group = groupOf(context)
    let chain = chains.get(group)
    if (!chain) {
      chain = chainMembers(membersForGroup(members, groupOf, group))
      chains.set(group, chain)
    }
    return chain(context, next)
  }
}

function membersForGroup<Context, Value>(
  members: readonly ExtensionFunction<Context, Value>[],
  groupOf: (context: Context) => unknown,
  group: unknown,
): readonly ExtensionFunction<Context, Value>[] {
  return members.flatMap(each => {
    const restriction = restrictionOf(each)
    if (restriction?.groupOf !== groupOf) return [each]
    return restriction.groups.includes(group) ? membersOf(restriction.answer) : []
  })
}

type AnyFunction = ExtensionFunction<unknown, unknown>

/** By one way to group elements, the tables for its groups. */
interface Division {
  readonly groupOf: (context: unknown) => unknown
  readonly tables: Map<unknown, object>
}

const divisions = new WeakMap<object, Division | null>()

/** Null for a table whose functions count for all elements. */
function divisionOf(table: object): Division | null {
  let division = divisions.get(table)
  if (division === undefined) {
    const groupOf = groupingIn(table)
    division = groupOf && { groupOf, tables: new Map() }
    divisions.set(table, division)
  }
  return division
}

function groupingIn(table: object): Division['groupOf'] | null {
  for (const value of Object.values(table)) {
    const groupOf = typeof value === 'function' ? groupingOf(membersOf(value as AnyFunction)) : groupingIn(value)
    if (groupOf) return groupOf
  }
  return null
}

function groupingOf<Context, Value>(
  members: readonly ExtensionFunction<Context, Value>[],
): ((context: Context) => unknown) | null {
  for (const member of members) {
    const restriction = restrictionOf(member)
    if (restriction) return restriction.groupOf
  }
  return null
}

function restrictTable(table: object, groupOf: Division['groupOf'], group: unknown): object {
  const restricted: Record<string, unknown> = {}
  for (const [name, value] of Object.entries(table)) {
    if (typeof value !== 'function') {
      restricted[name] = restrictTable(value, groupOf, group)
      continue
    }
    const members = membersForGroup(membersOf(value as AnyFunction), groupOf, group)
    if (members.length > 0) restricted[name] = chainExtensionFunctions(members)
  }
  return restricted
}
