import * as Y from 'yjs'

/** Of maps and lists that clients write, one in the other. Each topic takes three. */
const MOST_LEVELS = 2500

type Struct = Y.Item | Y.GC | Y.Skip

/**
 * Whether the update of a client writes a value into the document that is nested deeply. A plain one overflows the call
 * stack of who reads or sends it: beyond 3000 levels if that has one megabyte, as on phones. Shared ones don't, but a page
 * that joins is busy for minutes with topics that are 10,000 levels deep.
 */
export function bringsDeepValue(update: Uint8Array, document: Y.Doc): boolean {
  const { structs } = Y.decodeUpdate(update)
  const levelsOf = levelsIn(structs, document)
  return structs.some(struct => {
    const levels = levelsWithin(struct)
    return levels > 0 && levelsOf(struct) + levels > MOST_LEVELS
  })
}

/** Tells in how many shared maps and lists a part of the update will stand, up to what the server itself wrote. */
function levelsIn(structs: readonly Struct[], { store, clientID }: Y.Doc): (struct: Struct) => number {
  const arriving = new Map<number, Struct[]>()
  for (const struct of structs) {
    const run = arriving.get(struct.id.client)
    // Of several runs of one client the document takes the last.
    if (run && endOf(run) === struct.id.clock) run.push(struct)
    else arriving.set(struct.id.client, [struct])
  }

  function structAt(id: Y.ID): Struct | undefined {
    const { client, clock } = id
    if (clock < Y.getState(store, client)) return client === clientID ? undefined : Y.getItem(store, id)
    const run = arriving.get(client)
    return run?.[0] && run[0].id.clock <= clock && clock < endOf(run) ? run[Y.findIndexSS(run, clock)] : undefined
  }

  /** What holds the part; for one that doesn't say so, a part beside it. */
  function nextOf(struct: Struct): Struct | undefined {
    if (!(struct instanceof Y.Item)) return undefined
    const { parent, origin, rightOrigin } = struct
    const id = parent instanceof Y.AbstractType ? parent._item?.id : (parent ?? origin ?? rightOrigin)
    return id instanceof Y.ID ? structAt(id) : undefined
  }

  const levels = new Map<Struct, number>()
  return struct => {
    const path: Struct[] = []
    let next: Struct | undefined = struct
    while (next && !levels.has(next)) {
      path.push(next)
      // Ends a circle, which no document takes in.
      levels.set(next, 0)
      next = nextOf(next)
    }
    let level = (next && levels.get(next)) ?? 0
    for (const part of path.reverse()) {
      // One that stands beside what the server wrote has a holder, too.
      if (part instanceof Y.Item && (part.parent || level === 0)) level++
      levels.set(part, level)
    }
    return level
  }
}

function endOf(run: readonly Struct[]): number {
  const last = run.at(-1)
  return last ? last.id.clock + last.length : 0
}

/** Plain values count like shared ones: a page that writes them anew, as it does with one of two copies, shares them. */
function levelsWithin(struct: Struct): number {
  if (!(struct instanceof Y.Item)) return 0
  const { content } = struct
  if (content instanceof Y.ContentType) return 1
  let values = Object.values(content instanceof Y.ContentDoc ? content.opts : content)
    .flat()
    .filter(isPlain)
  let levels = 0
  for (; levels < MOST_LEVELS && values.length > 0; levels++) {
    values = values.flatMap(value => Object.values(value).filter(isPlain))
  }
  return levels
}

const isPlain = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !ArrayBuffer.isView(value) && !(value instanceof Y.AbstractType)
