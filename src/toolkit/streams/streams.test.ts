/*
 * Checks which values subscribers get from a publisher, early and late ones, and what the stream
 * filters let through. Values are collected in an array and compared in order.
 */
import { of, toArray } from 'rxjs'
import { expect, test } from 'vitest'
import { isStructurallyEqual } from '../../basics/equality'
import { changesOf, compactMap, publisher } from './streams'

test('a publisher is silent until it has a value, and starts with the current one for who comes late', () => {
  const silent = publisher<number>()
  const log: unknown[] = []
  silent.subscribe(value => log.push(value))
  expect([silent.value, log]).toEqual([undefined, []])
  silent.next(1)
  silent.next(2)
  silent.subscribe(value => log.push(`late ${value}`))
  // The late subscriber gets 2 but not 1, because just the latest value is replayed.
  expect(log).toEqual([1, 2, 'late 2'])
  expect(silent.value).toBe(2)

  const started = publisher<string | null>(null)
  started.subscribe(value => log.push(value))
  expect(log.at(-1)).toBeNull()
})

test('filters of streams', () => {
  const records = of(null, { a: [1] }, { a: [1] }, undefined, { a: [2] })
  const results: unknown[] = []
  records
    .pipe(
      compactMap(record => record.a),
      changesOf(isStructurallyEqual),
      toArray(),
    )
    .subscribe(all => results.push(...all))
  // Both "[1]" are separate arrays, so comparing by identity would let the second through. The
  // null and the undefined record are dropped before "a" is read.
  expect(results).toEqual([[1], [2]])
})
