import { type DeepWalk, runDeepWalk } from '../../../basics/deepWalk'

export type SuccessorsOf = (id: string) => Iterable<string>

/** Tasks that all wait for each other, directly or not; a task that waits for itself is a knot of one. */
export type Knot = ReadonlySet<string>

/** The knots among the given tasks, in linear time: their strongly connected components, found Tarjan's way. */
export function findKnots(ids: Iterable<string>, successorsOf: SuccessorsOf): Knot[] {
  const unvisited = new Set(ids)
  const knots: Knot[] = []
  /** The visited tasks whose component isn't complete yet, and for each the lowest place there that it reaches. */
  const open: string[] = []
  const lowestReached = new Map<string, number>()

  function* visit(id: string): DeepWalk {
    unvisited.delete(id)
    const place = open.push(id) - 1
    lowestReached.set(id, place)
    let lowest = place
    let waitsForItself = false
    for (const successor of successorsOf(id)) {
      if (successor === id) waitsForItself = true
      if (unvisited.has(successor)) yield visit(successor)
      lowest = Math.min(lowest, lowestReached.get(successor) ?? lowest)
    }
    lowestReached.set(id, lowest)
    if (lowest < place) return
    const component = open.splice(place)
    for (const member of component) lowestReached.delete(member)
    if (component.length > 1 || waitsForItself) knots.push(new Set(component))
  }

  for (const id of unvisited) runDeepWalk(visit(id))
  return knots
}

export function knotsByTask(knots: readonly Knot[], known = new Map<string, Knot>()): Map<string, Knot> {
  for (const knot of knots) for (const id of knot) known.set(id, knot)
  return known
}

/**
 * The elementary cycles, by Johnson's search: first those through the first of the tasks, then those through the second
 * that are left, and so on. Twelve tasks can form a hundred million, hence the limit.
 */
export function findAllCycles(ids: readonly string[], successorsOf: SuccessorsOf, limit: number): string[][] {
  const ranks = new Map(ids.map((id, rank) => [id, rank]))
  const byRank = (a: string, b: string) => (ranks.get(a) ?? 0) - (ranks.get(b) ?? 0)
  const knots = knotsByTask(findKnots(ids, successorsOf))
  const cycles: string[][] = []
  for (const origin of ids) {
    const knot = knots.get(origin)
    if (!knot) continue
    const successorsInKnot = (id: string) => [...successorsOf(id)].filter(next => knot.has(next)).sort(byRank)
    cycles.push(...cyclesThrough(origin, successorsInKnot, limit - cycles.length))
    if (cycles.length === limit) break
    // Without this task the knot may fall apart.
    for (const id of knot) knots.delete(id)
    const rest = [...knot].filter(id => id !== origin)
    knotsByTask(findKnots(rest, successorsOf), knots)
  }
  return cycles.map(normalizeCycle)
}

function cyclesThrough(origin: string, successorsOf: (id: string) => readonly string[], limit: number): string[][] {
  const cycles: string[][] = []
  const path: string[] = []
  /** Tasks on the path, and those from which no way leads back to the origin without crossing the path. */
  const blocked = new Set<string>()
  const blockedBehind = new Map<string, Set<string>>()

  function unblock(first: string): void {
    const pending = [first]
    for (const id of pending) {
      if (!blocked.delete(id)) continue
      for (const waiting of blockedBehind.get(id) ?? []) pending.push(waiting)
      blockedBehind.delete(id)
    }
  }

  function* extendPath(id: string): DeepWalk {
    const foundBefore = cycles.length
    const successors = successorsOf(id)
    path.push(id)
    blocked.add(id)
    for (const next of successors) {
      if (cycles.length === limit) return
      if (next === origin) cycles.push([...path])
      else if (!blocked.has(next)) yield extendPath(next)
    }
    if (cycles.length > foundBefore) unblock(id)
    else for (const next of successors) blockedBehind.set(next, (blockedBehind.get(next) ?? new Set<string>()).add(id))
    path.pop()
  }

  runDeepWalk(extendPath(origin))
  return cycles
}

/** The rotation whose ids, written in a row, give the smallest text; of equal ones the earliest. */
export function normalizeCycle(cycle: readonly string[]): string[] {
  const text = cycle.join('')
  const twice = text + text
  let best = { index: 0, text }
  let offset = 0
  for (const [index, id] of cycle.entries()) {
    const rotated = twice.slice(offset, offset + text.length)
    if (rotated < best.text) best = { index, text: rotated }
    offset += id.length
  }
  return [...cycle.slice(best.index), ...cycle.slice(0, best.index)]
}
