/*
 * Drives the topic commands end to end on maps written as short sketches, and compares the map and
 * selection they leave. A sketch becomes an edit context, `run` applies a factory to it with the
 * given options and yields the new context, or null where the command doesn't apply, and
 * `sketchAfter` writes the result as a sketch again. In the sketches `*` marks what is selected,
 * `+` a folded topic and `~` a floating one, with children in brackets. Where a sketch can't show
 * the outcome, as with positions, widths, locks or the count on the right, the tests read the
 * topics or the layout figures instead.
 */
import { describe, expect, test } from 'vitest'
import { bottomOf } from '../../basics/geometry/rect'
import {
  readUnbalancedRightCount,
  UNBALANCED_MAP_EXTENSION,
  unbalancedMapExtensionFor,
} from '../../document/views/unbalancedMap'
import { ExtensionProviders } from '../../document/vocabulary/extensionIds'
import { absoluteBoundsOfTopicNode, absoluteBranchBoundsOf } from '../../layout/queries/figureBounds'
import { PositioningMode } from '../../toolkit/vocabulary/sheetSettings'
import { MapStructureClass, MatrixStructureClass } from '../../toolkit/vocabulary/structureClasses'
import type { EditContext } from '../context/editContext'
import type { ExecutorFactory } from '../context/executor'
import { plainTopicsOf } from '../context/selections'
import { topicOf } from '../context/sheetChanges'
import { contextOf, figureOf, run, sketchAfter } from '../context/sketch.fixture'
import { makeExecutorForDeletingSelectedObjects as remove } from '../deleteSelection'
import { makeExecutorForDeletingTopicNodeOnly as removeNode } from './deletion'
import { makeExecutorForDuplicatingSelectedTopics as duplicate } from './duplication'
import {
  makeExecutorForFolding as fold,
  makeExecutorForTogglingTopicBranchState as toggle,
  makeExecutorForUnfolding as unfold,
} from './folding'
import {
  makeExecutorForInsertingSiblingTopicAfter as addAfter,
  makeExecutorForInsertingSiblingTopicBefore as addBefore,
  makeExecutorForInsertingSubtopic as addChild,
  makeExecutorForInsertingFloatingTopicAtLocation as addFloating,
} from './insertion'
import { makeExecutorForMovingTopic, type TopicMove } from './movingByCommand'
import { makeExecutorForApplyingNumberingAttributesToSiblings, makeExecutorForNumberingWithTitle } from './numbering'
import { justifyCustomWidthAtDepthLevel, makeExecutorForSettingTopicWidthFitToContent } from './topicWidth'

const commands = { addChild, addAfter, addBefore, remove, removeNode, duplicate, fold, unfold, toggle }
type Command = keyof typeof commands
/**
 * The tables hold only a command's name, so that it can stand in the test's title; the factory is
 * looked up when it is run.
 */
const factoryOf =
  (name: Command): ExecutorFactory =>
  (context, options) =>
    commands[name](context, options)

/**
 * The first selected topic, taken from the sheet of the same context. It throws when the command
 * didn't apply or left no topic selected, which fails the test.
 */
const selectedTopicOf = (context: EditContext | null) =>
  topicOf(context!.sheet, plainTopicsOf(context!.selection)![0]!)!

// A null as the last entry means that the command must not apply at all. Ranges count children
// from zero and must follow every change: adding after `a` and `b` gives a, new, b, new, c, so
// `[0-1]` becomes `[0-3]`, and putting x and y in the place of `b` stretches `[0-1]` to `[0-2]`
// and `{1-1}` to `{1-2}`. A copied branch takes along a relationship that lies within it (`x>y`),
// but not one that leaves it (`x>b`).
test.each<[Command, before: string, after: string | null]>([
  ['addChild', 'root*(a)', 'root(a Main_Topic_2*)'],
  ['addChild', 'root(a+*(x) b*)', 'root(a(x Subtopic_2*) b(Subtopic_1*))'],
  ['addChild', 'root(a(!note*))', null],
  ['addAfter', 'root(a* b* c [0-1])', 'root(a Main_Topic_4* b Main_Topic_5* c [0-3])'],
  ['addAfter', 'root*(a)', 'root(a Main_Topic_2*)'],
  ['addAfter', 'root(~f*) <zone:f>', 'root(~f ~Floating_Topic*) <zone:f,Floating_Topic>'],
  ['addAfter', 'root(a {0-0}sum*)', null],
  ['addBefore', 'root(a(x y*))', 'root(a(x Subtopic_3* y))'],
  ['addBefore', 'root*(a)', null],

  ['remove', 'root(a b* c)', 'root(a* c)'],
  ['remove', 'root(a* b* c)', 'root(c*)'],
  ['remove', 'root(a b*(x*) c(y*))', 'root(a* c*)'],
  ['remove', 'root(a b {0-0}s {1-1}t*)', 'root(a b {0-0}s*)'],
  ['remove', 'root(a(!note*))', 'root(a*)'],
  ['remove', 'root(a ~f*) a>f', 'root(a)'],
  ['remove', 'root*(a)', null],
  ['remove', 'root*(a* b*)', 'root*'],
  ['remove', 'root(a b [0-1]*)', 'root(a b)'],
  ['remove', 'root(a b) a>b* b>a', 'root(a b) b>a'],
  ['remove', 'root(~f(x) ~g) <zone:f>*', 'root(~g)'],

  ['removeNode', 'root(a b*(x y) c [0-1] {1-1}sum)', 'root(a x* y* c [0-2] {1-2}sum)'],
  ['removeNode', 'root(a*(b*(x) y))', 'root(x* y*)'],
  ['removeNode', 'root(a* b)', 'root(b)'],
  ['removeNode', 'root*(~f*(x))', null],

  ['duplicate', 'root(a*(x* y [0-0]) b) x>y x>b', 'root(a(x y [0-0]) a*(x y [0-0]) b) x>y x>b x>y'],
  ['duplicate', 'root(a* b* [0-1]) a>root[0-1]', 'root(a a* b b* [0-3]) a>root[0-1]'],
  ['duplicate', 'root(~f*(x))', 'root(~f(x) ~f*(x))'],
  ['duplicate', 'root(a* ~f* ~g*(x []) [0-0])', 'root(a a* [0-1] ~f ~g(x []) ~f* ~g*(x []))'],
  ['duplicate', 'root*(a)', null],

  ['fold', 'root(a*(b*(c*)))', 'root(a+*(b+(c)))'],
  ['fold', 'root(a* b+*(x))', null],
  ['unfold', 'root(a*(x) b+*(y))', 'root(a*(x) b*(y))'],
  ['toggle', 'root(a*(x) b+*(y))', 'root(a+*(x) b+*(y))'],
  ['toggle', 'root(b+*(y))', 'root(b*(y))'],
])('%s: %s', (command, before, after) => {
  expect(sketchAfter(factoryOf(command), before)).toBe(after)
})

// `b` lies within `a` and both go, so `x` and `y` move up to the root. The selection is given
// child first, against the order of the tree, and still has to come out in tree order without
// repeats.
test('deleting nodes selects each of the children once, whichever topic was selected first', () => {
  const context: EditContext = { ...contextOf('root(a(b(x) y))'), selection: { kind: 'topics', topics: ['b', 'a'] } }
  expect(run(removeNode, context)?.selection).toEqual({ kind: 'topics', topics: ['x', 'y'] })
})

// A lock anywhere below the topic stops what would remove, copy or fold the branch, even two
// levels down as in `a*(x(held))`. Adding a child beside the held one is allowed, and so is
// removing a topic whose parent is held. Unfolding works even on the held topic itself.
test.each<[Command, before: string, applies: boolean]>([
  ['remove', 'root(a*(held))', false],
  ['remove', 'root(~f(held)) <zone:f>*', false],
  ['removeNode', 'root(a*(x(held)))', false],
  ['duplicate', 'root(a*(held))', false],
  ['fold', 'root(a*(held))', false],
  ['addAfter', 'root(held*)', false],
  ['addChild', 'root(a*(held))', true],
  ['remove', 'root(held(a*))', true],
  ['unfold', 'root(held+*(a))', true],
])('while a collaborator holds a topic, %s on %s applies: %s', (command, before, applies) => {
  // Only whether the command applies is compared, so a case that is true says nothing of the
  // resulting map.
  expect(run(factoryOf(command), before, { lockedObjects: [{ kind: 'topic', id: 'held' }] }) !== null).toBe(applies)
})

describe('a new topic', () => {
  test('is a to-do and numbered like its sibling', () => {
    const extensions = { [ExtensionProviders.Task]: { content: { status: 'done' }, resources: [] } }
    const topic = selectedTopicOf(
      run(addAfter, contextOf('root(a*)', { a: { numberingPattern: 'numeral-roman', extensions } })),
    )
    expect([topic.todoStatus, topic.numberingPattern, topic.titleUnedited]).toEqual(['todo', 'numeral-roman', true])
  })

  test('stands in the matrix cell of its sibling', () => {
    // The two cells carry different labels, so the result shows that the label comes from the
    // selected sibling `a` and not from `b`.
    const context = contextOf('root(row(a* b))', {
      root: { structureClass: MatrixStructureClass.RowBased },
      a: { labels: ['cost'] },
      b: { labels: ['time'] },
    })
    expect(selectedTopicOf(run(addAfter, context)).labels).toEqual(['cost'])
  })

  // A floating topic has no place in a row of siblings, so even `addBefore` puts the new one
  // below.
  test('floats below the branch of its floating sibling, like a copy', () => {
    const context = contextOf('root(~f*(x y z))')
    const figure = figureOf(context).topicFigureByTopicId.get('f')!
    // Measured from the bottom of the whole branch with x, y and z, not of the node alone: a gap
    // of 5, then half the height of f's own node.
    const below = bottomOf(absoluteBranchBoundsOf(figure)) + 5 + absoluteBoundsOfTopicNode(figure).height / 2
    expect(selectedTopicOf(run(addBefore, context)).position).toEqual({ x: 0, y: below })
    expect(selectedTopicOf(run(duplicate, context)).position).toEqual({ x: 0, y: 320 + figure.branch.bounds.height })
  })

  test.each([PositioningMode.Free, null])(
    'stands below the main topic that it copies where the user has placed that, copied in the mode %s',
    mode => {
      const context = contextOf('root(a*(x y) b)', {
        root: { structureClass: MapStructureClass.MapUnbalanced },
        a: { position: { x: -300, y: 40 } },
      })
      // Returns the sheet of a context with another positioning mode, leaving the context itself
      // as it is.
      const sheetIn = ({ sheet }: EditContext, topicPositioning: PositioningMode | null) =>
        sheet.asMutable().attrs({ topicPositioning }).commit()
      const after = run(duplicate, { ...context, sheet: sheetIn(context, mode) })!
      // Whatever mode the copying ran in, the outcome is laid out in the free mode, so that the
      // stored positions of both topics show in the figures.
      const figures = figureOf({ sheet: sheetIn(after, PositioningMode.Free) }).topicFigureByTopicId
      const original = absoluteBranchBoundsOf(figures.get('a')!)
      const copy = absoluteBranchBoundsOf(figures.get(selectedTopicOf(after).id)!)
      // Spreading the original's bounds also demands the same x, width and height, so the copy
      // must have brought x and y along; only the top edge differs, 20 below the original's
      // bottom.
      expect(copy).toEqual({ ...original, y: bottomOf(original) + 20 })
    },
  )

  // The same payload is used twice; only the selected root makes the second run return null.
  test('floats where it is asked for, but not while topics are selected', () => {
    const payload = { location: { x: 7, y: 9 } }
    expect(selectedTopicOf(run(addFloating, 'root', { payload })).position).toEqual({ x: 7, y: 9 })
    expect(run(addFloating, 'root*', { payload })).toBeNull()
  })

  test('opens for typing when that is asked for, although it has no figure yet', () => {
    const after = run(addChild, 'root*', { shouldStartEditingAfterInsertingTopic: true })
    expect(after?.editSession).toMatchObject({ topicId: selectedTopicOf(after).id, text: '' })
  })
})

// The counts are those of main topics on the right, which are the first ones in order. With 2 of
// a, b, c, d there, removing `a` leaves only `b`, so 1, whereas removing `c` on the left keeps 2.
// Replacing `a` by x, y and z gives x, y, z, b, so 4.
test.each<[Command, before: string, formerCount: number, rightCount: number]>([
  ['addBefore', 'root(a* b c d)', 2, 3],
  ['addAfter', 'root(a b c d*)', 2, 2],
  ['remove', 'root(a* b c d)', 2, 1],
  ['remove', 'root(a b c* d)', 2, 2],
  ['removeNode', 'root(a*(x y z) b c d)', 2, 4],
  ['removeNode', 'root(a b c*(x y))', 3, 4],
])('no other main topic changes sides: %s on %s with %d on the right', (command, before, formerCount, rightCount) => {
  expect(rightCountOf(run(factoryOf(command), withCountOnTheRight(before, formerCount)))).toBe(rightCount)
})

// A main topic that moves among its siblings may itself change sides. With 2 on the right, `c` put
// after `a` joins that side and makes it 3, while `a` put after `c` leaves it and makes it 1. A
// subtopic that becomes the last main topic lands on the left, so the count stays 2.
test.each<[before: string, move: TopicMove, rightCount: number]>([
  ['root(a* b c d)', { dest: 'd' }, 1],
  ['root(a* b c d)', { toFloating: true }, 1],
  ['root(a b c* d)', { dest: 'root', after: 'a' }, 3],
  ['root(a* b c d)', { dest: 'root', after: 'c' }, 1],
  ['root(a b c(x*) d)', { dest: 'root' }, 2],
])('nor when one is moved in %s with %o', (before, move, rightCount) => {
  expect(rightCountOf(run(makeExecutorForMovingTopic, withCountOnTheRight(before, 2), move))).toBe(rightCount)
})

/**
 * The count is stored as an extension of the root, which also needs the unbalanced structure here
 * for the commands to keep the count up to date.
 */
function withCountOnTheRight(sketch: string, count: number): EditContext {
  const extensions = { [UNBALANCED_MAP_EXTENSION]: { ...unbalancedMapExtensionFor(count), resources: [] } }
  return contextOf(sketch, { root: { structureClass: MapStructureClass.MapUnbalanced, extensions } })
}

const rightCountOf = (context: EditContext | null) => readUnbalancedRightCount(context!.sheet.rootTopic)

// With `src` the selected topic is the new parent, and `dest` is passed over: `b` ends up in `a`,
// not in `c`. The refusals are a move into the topic's own branch, two selected topics, a parent
// that doesn't exist, a lock below the moved topic and a lock on the topic named by `src`.
test.each<[before: string, move: TopicMove, after: string | null]>([
  ['root(a* b(x y))', { dest: 'b', after: 'x' }, 'root(b(x a* y))'],
  ['root(a* b c)', { src: 'b', dest: 'c' }, 'root(a*(b) c)'],
  ['root(a* ~f)', { toFloating: true, before: 'f' }, 'root(~a* ~f)'],
  ['root(a*(x))', { dest: 'x' }, null],
  ['root(a* b* c)', { dest: 'c' }, null],
  ['root(a* b)', { dest: 'gone' }, null],
  ['root(a*(held) b)', { dest: 'b' }, null],
  ['root(a* held)', { src: 'held' }, null],
])('moving in %s with %o', (before, move, after) => {
  // Given in each case, though it matters only in the last two, whose sketches contain a topic
  // `held`.
  const lockedObjects = [{ kind: 'topic', id: 'held' }] as const
  expect(sketchAfter(makeExecutorForMovingTopic, before, { ...move, lockedObjects })).toBe(after)
})

// In the first row `b` and `c` are both selected and numbered; `b` comes first, so its pattern
// also replaces that of `c`. In the second only `a` is selected, which has no pattern, so the
// numbering of `b` and `c` is cleared. The held sibling keeps its own in both.
test.each([
  ['root(a b* c* held)', ['numeral-roman', 'numeral-roman', 'numeral-roman', 'numeral-arabic']],
  ['root(a* b c held)', [null, null, null, 'numeral-arabic']],
])('siblings are numbered like the first numbered selected one: %s', (before, patterns) => {
  const arabic = { numberingPattern: 'numeral-arabic' }
  const context = contextOf(before, { b: { numberingPattern: 'numeral-roman' }, c: arabic, held: arabic })
  const after = run(makeExecutorForApplyingNumberingAttributesToSiblings, context, {
    lockedObjects: [{ kind: 'topic', id: 'held' }],
  })
  expect(after?.sheet.rootTopic.children.map(topic => topic.numberingPattern)).toEqual(patterns)
})

test('a title that is all number leaves no runs of it behind', () => {
  const context = contextOf('root(a)', { a: { title: '1. ', attributedTitle: [{ text: '1. ', fontWeight: '700' }] } })
  // The new title is empty and differs from the run `1. `, which is what makes the command drop
  // the runs.
  const payload = { id: 'a', pattern: 'numeral-arabic', title: '' }
  const { sheet } = run(makeExecutorForNumberingWithTitle, context, { payload })!
  // The cleared runs read back as an empty list, not as null.
  expect(topicOf(sheet, 'a')).toMatchObject({ attributedTitle: [], numberingFixedIndex: 0 })
})

test('a width spreads to the topics of its level that have one, and can be taken away', () => {
  const context = contextOf('root(a*(x y) b(z))', {
    a: { customWidth: 50 },
    x: { customWidth: 60 },
    z: { customWidth: 70 },
  })
  // The root counts as level 1, so level 3 is x, y and z. `a` on level 2 keeps its 50, and `y`
  // gets nothing because it has no width of its own.
  const justified = justifyCustomWidthAtDepthLevel(context.sheet, figureOf(context), 3, 99)
  expect(['a', 'x', 'y', 'z'].map(id => topicOf(justified, id)?.customWidth)).toEqual([50, 99, null, 99])

  const fitted = run(makeExecutorForSettingTopicWidthFitToContent, context)!
  expect(selectedTopicOf(fitted).customWidth).toBeNull()
  // With the width gone there is nothing left to reset, so the command no longer applies.
  expect(run(makeExecutorForSettingTopicWidthFitToContent, fitted)).toBeNull()
})
