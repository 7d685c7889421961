/*
 * Compares the graph's cycle queries with an exhaustive search on small random graphs, then tries
 * them on a dense graph and on a very long ring. The rotation that makes cycles comparable is
 * tested by itself.
 */
import { expect, test } from 'vitest'
import { seededRandom } from '../../../../samples/generated'
import { graphOf, task } from '../plans.fixture'
import { normalizeCycle } from './cycles'

test('cycles are those, and in the order, that trying every path finds', () => {
  for (let seed = 1; seed <= 200; seed++) {
    const random = seededRandom(seed)
    // Not alphabetical, so an order by name would differ from the order of the tasks.
    const ids = [...'dfbeac']
    const edges = new Set(ids.flatMap(from => ids.filter(() => random() < 0.3).map(to => from + to)))
    // Extends a path until it returns to its first id; a return to any other id on it is dropped.
    const closings = (path: readonly string[]): string[][] =>
      ids
        .filter(next => edges.has(path.at(-1) + next))
        .flatMap(next => (next === path[0] ? [[...path]] : path.includes(next) ? [] : closings([...path, next])))
    // A cycle turns up once from each member; the set keeps the first find.
    const cycles = [...new Set(ids.flatMap(id => closings([id])).map(cycle => normalizeCycle(cycle).join('')))]

    // An edge is handed over at its successor, which lists its predecessors.
    const graph = graphOf(ids.map(to => task(to, 1, 1, ...ids.filter(from => edges.has(from + to)))))
    expect(graph.getAllCycles().map(cycle => cycle.join(''))).toEqual(cycles)
    for (const from of ids) {
      expect(graph.detectTaskHasConflictDependency(from)).toBe(cycles.some(cycle => cycle.includes(from)))
      for (const to of ids) {
        // Repeating the first id includes the closing edge: "abc" becomes "abca", which contains
        // "ca".
        expect(graph.isConflictDependency(from, to)).toBe(cycles.some(cycle => (cycle + cycle[0]).includes(from + to)))
      }
    }
  }
})

test('a cycle is listed from where its ids read smallest', () => {
  // The rotations read "bcba", "cbab" and "babc"; the last is smallest.
  expect(normalizeCycle(['b', 'c', 'ba'])).toEqual(['ba', 'b', 'c'])
})

test('of a hundred tasks that all wait for each other a thousand cycles are listed', () => {
  const ids = Array.from({ length: 100 }, (_, n) => `${n}`)
  const graph = graphOf(ids.map(id => task(id, 1, 1, ...ids.filter(other => other !== id))))
  expect(new Set(graph.getAllCycles().map(String)).size).toBe(1000)
  expect(graph.isConflictDependency('99', '98')).toBe(true)
})

test('a ring of 20,000 tasks is one cycle', () => {
  // The remainder makes the last task wait for task 0, closing the ring.
  const graph = graphOf(Array.from({ length: 20_000 }, (_, n) => task(`${n}`, null, 1, `${(n + 1) % 20_000}`)))
  expect(graph.getAllCycles().map(cycle => cycle.length)).toEqual([20_000])
})
