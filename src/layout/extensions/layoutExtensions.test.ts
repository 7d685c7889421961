/*
 * Checks that functions wrapping the same computation keep their order, whether they come from
 * merged records or from a table cut down to an element's groups, and that a lazily computed
 * record runs each computation on demand. The wrappers put their own name before the answer of
 * `next`, so the resulting string shows the order of the chain.
 */
import { expect, it } from 'vitest'
import {
  chainExtensionFunctions,
  type ExtensionFunction,
  restrictToGroups,
  runExtensionChain,
  tableForGroupsOf,
} from './extensionChain'
import { type LayoutExtensions, mergeLayoutExtensions } from './layoutExtensions'
import { makeLazyPropertyRecord } from './lazyPropertyRecord'

it('runs the functions of earlier records first, on every depth of the tables', () => {
  const calls: string[] = []
  const wrapAs =
    (name: string) =>
    (_context: unknown, next: () => string | null): string | null => {
      // Logged before `next` runs, so the list holds the order in which functions are entered,
      // outermost first.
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
  // All three named records list 'rect' and two list 'a'; each id stays at its first place.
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
      // Stands before `inner` but needs it, which forces `inner` to be computed out of turn.
      outer: context => context.sizes.inner + 1,
      inner: ({ base }) => {
        countOfInner += 1
        return base
      },
      optional: () => undefined,
    },
    { inner: (context, next) => next() * 2 + (context.sizes.optional ? 1 : 0) },
  )
  // The default 10 is doubled to 20 and the undefined `optional` adds 0, so `inner` is 20 and
  // `outer` 20 + 1.
  expect(sizes).toEqual({ outer: 21, inner: 20 })
  expect(countOfInner).toBe(1)
})

it('asks the same functions of a table in the same order, whether or not it was cut down to the groups', () => {
  interface Topic {
    readonly family: string
    readonly isLeaf: boolean
  }
  type Rule = ExtensionFunction<Topic, string>
  // Restrictions count as the same grouping only if they share this very function, not an equal
  // copy.
  const familyOf = ({ family }: Topic) => family
  const isLeaf = (topic: Topic) => topic.isLeaf
  const say =
    (name: string): Rule =>
    (_topic, next) =>
      `${name} ${next()}`
  // Nested inside another 'map' restriction below, so cutting the table down for a 'map' topic
  // takes three rounds: by family, by family again for this inner function, then by leaf.
  const leafInMap = restrictToGroups(familyOf, ['map'], restrictToGroups(isLeaf, [true], say('leaf in map')))
  const table = {
    shape: {
      color: chainExtensionFunctions([
        restrictToGroups(familyOf, ['map'], chainExtensionFunctions([say('map'), leafInMap])),
        say('all'),
        restrictToGroups(isLeaf, [true], say('leaf')),
        restrictToGroups(familyOf, ['map', 'grid'], say('map or grid')),
      ]),
    },
  }
  const colorOf = (topic: Topic, { shape }: { readonly shape?: { readonly color?: Rule } }) =>
    runExtensionChain(topic, () => 'default', shape?.color)
  const expected: readonly [Topic, string][] = [
    [{ family: 'map', isLeaf: true }, 'map leaf in map all leaf map or grid default'],
    [{ family: 'map', isLeaf: false }, 'map all map or grid default'],
    [{ family: 'grid', isLeaf: true }, 'all leaf map or grid default'],
    [{ family: 'timeline', isLeaf: false }, 'all default'],
  ]
  for (const [topic, answer] of expected) {
    expect(colorOf(topic, table)).toBe(answer)
    // Tables are kept per group, so the second 'map' topic reuses both family rounds of the first
    // and differs only in the leaf round.
    expect(colorOf(topic, tableForGroupsOf(table, topic))).toBe(answer)
  }
})
