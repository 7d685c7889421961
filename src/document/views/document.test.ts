/*
 * Builds small documents with the fixture's builders and checks what their views answer. It covers
 * finding elements by ref, id and sheet, walking topics, looking up zones, and reading extensions.
 * Each test goes from a builder through documentOf to a document, and from there by query or
 * sheetOf to the views. The tests under "queries" share one document; that works because they only
 * read, and a document never changes.
 */
import { describe, expect, test } from 'vitest'
import { documentOf, parentBoundary, sheet, sheetOf, summary, topic, zone } from '../commands/testDocument.fixture'
import { ExtensionProviders } from '../vocabulary/extensionIds'
import { allTopicsWithin } from './queries/traversal'
import { readUnbalancedRightCount } from './unbalancedMap'

/**
 * Leaves out the weekend, which the task test below relies on when it expects a due date on a
 * Monday.
 */
const WORKDAYS = { content: { id: 'calendar', name: 'Office', defaultWorkingDays: [1, 2, 3, 4, 5] } }

describe('queries', () => {
  const document = documentOf(
    sheet('sheet', topic('root', topic('a').attrs({ ref: 'A' })).summaries([summary(topic('s'), 0, 0)])),
    sheet('other', topic('other root')),
  )

  test('an element is found by ref and by id, and is answered as it was first asked for', () => {
    const byRef = document.query({ ref: 'A' })
    expect(byRef?.asTopic()?.title).toBe('a')
    // The cache of the document is keyed by the resolved id and not by the selector. Ref "A" and
    // id "a" lead to the same entry, hence the very same object, and toBe holds.
    expect(document.query({ id: 'a' })).toBe(byRef)
    expect(document.query({ ref: 'unknown' })).toBeNull()
    expect(document.query({ id: 'unknown' })).toBeNull()
  })

  test('a summary is reached through its topic alone', () => {
    expect(document.query({ id: 'record of s' })).toBeNull()
    // The id answered is that of the summary topic, "s", and the range 0 to 0 covers the single
    // child "a".
    expect(document.query({ id: 's' })?.asSummary()).toMatchObject({ id: 's', rangeStart: 0, rangeEnd: 0 })
    expect(document.query({ id: 'a' })?.asSummary()).toBeNull()
    expect(document.query({ id: 's' })?.asTopic()?.parentTopic?.id).toBe('root')
  })

  test('a sheet finds its own elements, and lists those of others', () => {
    // The topic exists, but its owner sheet is "other", so queryInSheet turns it down. The list
    // below goes to the document as a whole and keeps it.
    expect(sheetOf(document).query({ id: 'other root' })).toBeNull()
    expect(
      sheetOf(document)
        .queryList([{ id: 'other root' }])
        .asTopics()?.ids,
    ).toEqual(['other root'])
  })
})

test('a walk visits a callout but not what hangs on it', () => {
  const root = topic('root', topic('a', topic('a1')), topic('b'))
    .summaries([summary(topic('s', topic('s1')), 0, 1)])
    .callout(topic('callout', topic('below callout')))
    .detachedChildren([topic('floating', topic('f1'))])
  const walk = allTopicsWithin([sheetOf(documentOf(sheet('sheet', root))).rootTopic])
  // Children come first, then summary topics, the callout, and floating topics last. "below
  // callout" is missing because a callout is yielded without being expanded, while "f1" shows that
  // floating topics are.
  expect(Array.from(walk, each => each.id)).toEqual(['root', 'a', 'a1', 'b', 's', 's1', 'callout', 'floating', 'f1'])
})

test('zones answer for the topics in them, and fold what is below their items', () => {
  const root = topic('root').detachedChildren([
    topic('in zone', topic('child')).boundaries([parentBoundary('around')]),
    topic('free'),
  ])
  const built = sheet('sheet', root).zones([zone('zone', 'in zone').attrs({ folded: true })])
  const document = documentOf(built)
  const child = document.query({ id: 'child' })?.asTopic()
  // Only "in zone" is an item of the zone. Its child has no zone of its own and finds one through
  // its parent, which is why parentZone is null while ancestorZone is not.
  expect(child?.parentZone).toBeNull()
  expect(child?.ancestorZone?.associatedTopics).toEqual(['in zone'])
  expect(child?.isFoldedInZone).toBe(true)
  expect(document.query({ id: 'free' })?.asTopic()?.isFoldedInZone).toBe(false)
  expect(document.query({ id: 'around' })?.asBoundary()).toMatchObject({ rangeType: 'parent', rangeStart: 0 })
  // "in zone" is not listed, since the zone takes its place in the order; "free" stands in no zone
  // and is listed itself.
  expect(sheetOf(document).arrangeableLayerOrder).toEqual(['root', 'zone', 'free'])
})

describe('extensions', () => {
  test('a task reads with its schedule completed and without lost dependencies; the record stays as stored', () => {
    const start = new Date(2024, 0, 5, 9).getTime() // a Friday
    // Two days in milliseconds, counted as working days: Friday the 5th is the first, the weekend
    // is passed over, and Monday the 8th is the second. Due is therefore the end of that Monday,
    // not Sunday at nine.
    const content = { progress: 0, start, duration: 2 * 86_400_000, dependencies: [{ id: 'b' }, { id: 'gone' }] }
    const root = topic('root', topic('a').extensionBy(ExtensionProviders.Task, { content }), topic('b'))
    const calendar = sheet('sheet', root)
      .extensionBy(ExtensionProviders.WorkingDaySettings, WORKDAYS)
      .attrs({ nonWorkingDaysSkipping: 'skip' })
    const task = documentOf(calendar).query({ id: 'a' })?.asTopic()
    expect(task?.extensionBy(ExtensionProviders.Task)?.content).toEqual({
      ...content,
      due: new Date(2024, 0, 8, 23, 59, 59).getTime(),
      dependencies: [{ id: 'b' }],
    })
    // The completed schedule exists in the answer alone; the record behind the view must still
    // hold the lost dependency and no due date.
    expect(task?.internalElement.extensions?.[ExtensionProviders.Task]?.content).toEqual(content)
    expect(task?.taskPredecessors.map(each => each.id)).toEqual(['b'])
  })

  test('non-working days are only skipped by a sheet that has a calendar', () => {
    const skipping = sheet('sheet', topic('root')).attrs({ nonWorkingDaysSkipping: 'skip' })
    // "skip" is stored, yet there is no calendar to skip by, so the getter falls back to
    // "include". The last case stores nothing and gets null.
    expect(sheetOf(documentOf(skipping)).nonWorkingDaysSkipping).toBe('include')
    const withCalendar = skipping.extensionBy(ExtensionProviders.WorkingDaySettings, WORKDAYS)
    expect(sheetOf(documentOf(withCalendar)).nonWorkingDaysSkipping).toBe('skip')
    expect(sheetOf(documentOf(sheet('sheet', topic('root')))).nonWorkingDaysSkipping).toBeNull()
  })

  test('extensions cannot be changed, and names of the prototype name none', () => {
    const root = topic('root').extensionBy('x', { content: { list: [1] } })
    const { rootTopic } = sheetOf(documentOf(sheet('sheet', root)))
    const content = rootTopic.extensionBy('x')?.content as { list: number[] }
    expect(() => content.list.push(2)).toThrow(TypeError)
    expect(content.list).toEqual([1])
    // A plain property lookup would find the constructor that every object inherits; null proves
    // that only own entries count.
    expect(rootTopic.extensionBy('constructor')).toBeNull()
  })

  test('a matrix names its columns by labels', () => {
    // Two entries must drop out: the column with content 3, as labels are only read from text, and
    // "odd", which is no node at all. "a, b" becomes two labels of one column.
    const content = [
      {
        name: 'columns',
        content: [
          { name: 'column', content: 'a, b' },
          { name: 'column', content: 3 },
          { name: 'leading-column', content: 'first' },
          'odd',
        ],
      },
    ]
    const root = topic('root', topic('plain')).extensionBy(ExtensionProviders.Matrix, { content })
    const { rootTopic } = sheetOf(documentOf(sheet('sheet', root)))
    expect(rootTopic.matrix).toEqual({
      secondaryColumns: [{ labels: ['a', 'b'] }],
      leadingColumn: { labels: ['first'] },
    })
    expect(rootTopic.children[0]?.matrix).toBeNull()
  })

  // In turn: parseInt skips the blank and stops at the first letter, giving 4; the cap lowers 4 to
  // 3; "many" is no number; -1 is refused before the cap applies; and an array in place of a node
  // is not read.
  test.each([
    { content: [{ name: 'right-number', content: ' 4 topics' }], cap: undefined, count: 4 },
    { content: [{ name: 'right-number', content: '4' }], cap: 3, count: 3 },
    { content: [{ name: 'right-number', content: 'many' }], cap: undefined, count: null },
    { content: [{ name: 'right-number', content: '-1' }], cap: 3, count: null },
    { content: [['4']], cap: undefined, count: null },
  ])('the right side of a map with $content holds $count', ({ content, cap, count }) => {
    // The provider is spelled out here instead of using the constant, so a changed constant makes
    // the cases that expect a number fail.
    const root = topic('root').extensionBy('org.korva.ui.map.unbalanced', { content })
    expect(readUnbalancedRightCount(sheetOf(documentOf(sheet('sheet', root))).rootTopic, cap)).toBe(count)
  })
})
