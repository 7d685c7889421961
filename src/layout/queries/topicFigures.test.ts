/*
 * Runs the topic walks over one small hand-made sheet, kept as a map from topic id to a partial
 * figure. Stored and visible subtopics differ on purpose, so the result shows which of the two
 * lists a walk followed. The walks are generators, so each result is first collected into a list
 * of ids and then compared, order included.
 */
import { describe, expect, it } from 'vitest'
import { TopicType } from '../../document/vocabulary/topicType'
import type { TopicFigure } from '../figures/topicFigure'
import {
  allTopicFiguresIn,
  ancestorTopicFiguresOf,
  type TopicWalkOptions,
  topicFigureAndAncestorsWithinTree,
  topicFiguresIn,
  topicRootIdsOf,
  topmostTopicIds,
} from './topicFigures'

//  central ─ a ─ a1, a2 (a2 is folded away, p stands in its place)
//          └ b
//  floating ─ f1
const PARENTS = { central: null, a: 'central', a1: 'a', p: 'a', b: 'central', floating: 'central', f1: 'floating' }
/**
 * "a2" is stored but has no figure, so walks skip it; "p" has a figure but is listed only as
 * visible, so only walks with `all` reach it.
 */
const STORED: Record<string, readonly string[]> = { central: ['a', 'b'], a: ['a1', 'a2'], floating: ['f1'] }
const VISIBLE: Record<string, readonly string[]> = { central: ['a', 'b'], a: ['a1', 'p'], floating: ['f1'] }

const figures = new Map(
  Object.entries(PARENTS).map(([topicId, parentTopicId]) => [
    topicId,
    {
      topicId,
      modelAttributes: {
        parentTopicId,
        topicType:
          topicId === 'central' ? TopicType.Root : topicId === 'floating' ? TopicType.Detached : TopicType.Attached,
        allSubtopics: STORED[topicId] ?? [],
      },
      viewAttributes: { allVisibleSubtopics: VISIBLE[topicId] ?? [] },
      extendedAttributes: { isPlaceholderTopic: topicId === 'p' },
    } as unknown as TopicFigure,
  ]),
)
/**
 * With a rootTopicZIndex of 1, one floating topic lies below the central topic, which puts
 * "floating" first when sorted.
 */
const sheet = {
  modelAttributes: { centralTopicId: 'central', floatingTopics: ['floating'], rootTopicZIndex: 1 },
  topicFigureByTopicId: figures,
}
const ids = (walk: Iterable<TopicFigure>) => Array.from(walk, ({ topicId }) => topicId)

describe('walks over topic figures', () => {
  it.each<[string, TopicWalkOptions<TopicFigure>, string]>([
    ['stored topics that have a figure', {}, 'central a a1 b floating f1'],
    ['visible topics', { all: true }, 'central a a1 p b floating f1'],
    ['scope topics', { all: true, scopeTopics: ['a', 'f1', 'unknown'] }, 'a a1 p f1'],
    ['roots in drawing order', { sortByZIndex: true }, 'floating f1 central a a1 b'],
    ['a pruned branch', { prune: ({ topicId }) => topicId === 'a' }, 'central a b floating f1'],
  ])('go through %s, and backwards in the exact reverse', (_name, options, expected) => {
    // Backward walks take siblings in reverse and yield parents after their children, so reversing
    // the result must restore the forward order.
    expect(ids(topicFiguresIn(sheet, options)).join(' ')).toBe(expected)
    expect(
      ids(topicFiguresIn(sheet, { ...options, backward: true }))
        .reverse()
        .join(' '),
    ).toBe(expected)
  })

  it('go through a map of any depth', () => {
    const chain = new Map<string, TopicFigure>()
    // These figures carry only what a scoped walk with `all` reads. The last one names a child
    // without a figure, which ends the walk; a recursive generator could exhaust the stack at this
    // depth.
    for (let depth = 0; depth < 20_000; depth++) {
      const figure = { topicId: `${depth}`, viewAttributes: { allVisibleSubtopics: [`${depth + 1}`] } }
      chain.set(`${depth}`, figure as unknown as TopicFigure)
    }
    const deep = { ...sheet, topicFigureByTopicId: chain }
    expect(ids(allTopicFiguresIn(deep, { scopeTopics: ['0'] }))).toHaveLength(20_000)
  })

  it('climb to the central topic, or to the root of the own tree', () => {
    // The parent of "floating" is "central", so the plain climb passes on to it, while the climb
    // within the tree stops at the detached type.
    expect(ids(ancestorTopicFiguresOf('f1', figures))).toEqual(['floating', 'central'])
    expect(ids(topicFigureAndAncestorsWithinTree('f1', figures))).toEqual(['f1', 'floating'])
    expect(ids(topicFigureAndAncestorsWithinTree('a1', figures))).toEqual(['a1', 'a', 'central'])
    // "a1" drops out because its ancestor "a" is given too, even though it comes later; the rest
    // keep their order.
    expect(topmostTopicIds(['a1', 'b', 'a', 'f1'], figures)).toEqual(['b', 'a', 'f1'])
  })

  it('put the central topic among the floating ones by its place in the drawing', () => {
    const modelAttributes = { centralTopicId: 'c', floatingTopics: ['f1', 'f2', 'f3'], rootTopicZIndex: 2 }
    // An index of 2 puts two floating topics before the central one.
    expect(topicRootIdsOf({ modelAttributes }, { sortByZIndex: true })).toEqual(['f1', 'f2', 'c', 'f3'])
    expect(topicRootIdsOf({ modelAttributes })).toEqual(['c', 'f1', 'f2', 'f3'])
  })
})
