import { expect, it } from 'vitest'
import { runExtensionChain } from './extensionChain'
import { type LayoutExtensions, mergeLayoutExtensions } from './layoutExtensions'
import { makeLazyPropertyRecord } from './lazyPropertyRecord'

it('runs the functions of earlier records first, on every depth of the tables', () => {
  const calls: string[] = []
  const wrapAs =
    (name: string) =>
    (_context: unknown, next: () => string | null): string | null => {
      calls.push(name)
      return `${name}(${next()})`
    }
  const recordOf = (name: string): LayoutExtensions => ({
    topicExtensions: {
      structureFamily: wrapAs(name),
      styleCascade: { fillColor: { userValue: wrapAs(name) } },
    },
    registeredTopicNodeShapeClasses: ['rect', name],
  })
  const merged = mergeLayoutExtensions([recordOf('a'), {}, recordOf('b'), recordOf('a')])
  const context = {} as never
  expect(runExtensionChain(context, () => 'default', merged.topicExtensions?.structureFamily)).toBe('a(b(a(default)))')
  expect(runExtensionChain(context, () => null, merged.topicExtensions?.styleCascade?.fillColor?.userValue)).toBe(
    'a(b(a(null)))',
  )
  expect(calls).toEqual(['a', 'b', 'a', 'a', 'b', 'a'])
  expect(merged.registeredTopicNodeShapeClasses).toEqual(['rect', 'a', 'b'])
})

it('computes a property that another one reads before its turn, once', () => {
  interface Sizes {
    readonly outer: number
    readonly inner: number
    readonly optional?: string
  }
  let countOfInner = 0
  const sizes = makeLazyPropertyRecord<{ readonly base: number }, 'sizes', Sizes>(
    { base: 10 },
    'sizes',
    {
      outer: context => context.sizes.inner + 1,
      inner: ({ base }) => {
        countOfInner += 1
        return base
      },
      optional: () => undefined,
    },
    { inner: (context, next) => next() * 2 + (context.sizes.optional ? 1 : 0) },
  )
  expect(sizes).toEqual({ outer: 21, inner: 20 })
  expect(countOfInner).toBe(1)
})
