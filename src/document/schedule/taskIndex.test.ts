/*
 * Checks what tasks in raw sheets turn into once they are read: roll-ups, completed schedules,
 * dependencies, and very large input. `open` sends plain objects through the content reader, and
 * the views that `topicIn` finds give back the derived values. Expected dates are built with `day`
 * and `endOf`, so that cases can cross a weekend or a clock change. The last tests use long chains
 * and crowded calendars, where a careless walk would overflow the stack or take far too long.
 */
import { expect, test } from 'vitest'
import { deserializeDocumentContent } from '../content/reading/contentReader'
import { serializeDocumentContent } from '../content/writing/contentWriter'
import type { TopicView } from '../views/topicView'
import { MS_PER_DAY } from './localClock'

interface Raw {
  readonly [key: string]: unknown
}

/**
 * Puts the further topics in `attached` only. A case that needs floating or summary topics spreads
 * the result and replaces `children`.
 */
const task = (id: string, content: Raw, ...attached: readonly object[]) => ({
  id,
  extensions: [{ provider: 'org.korva.ui.task', content }],
  children: { attached },
})

const open = (rootTopic: object, sheet: object = {}) =>
  deserializeDocumentContent([{ id: 's', rootTopic, ...sheet }], {})

const topicIn = (document: ReturnType<typeof open>, id: string) => document.query({ id })?.asTopic() ?? null

/**
 * A date with a time but no offset is read as local time. The bare date would be read as UTC and
 * miss local midnight in most zones.
 */
const day = (text: string, time = '00:00:00') => new Date(`${text}T${time}`).getTime()
/**
 * Due dates fall on the last full second of a day: a one-day task that starts on 2024-03-31 is due
 * at 23:59:59 on that same day.
 */
const endOf = (text: string) => day(text, '23:59:59')

test.each<[string, object, Partial<TopicView>]>([
  [
    'a checkbox',
    task('r', { status: 'todo' }),
    { taskPresentation: 'todo-checkbox', todoProgress: 0, taskProgress: null },
  ],
  ['a done checkbox', task('r', { status: 'done' }), { todoStatus: 'done', todoProgress: 1 }],
  [
    'a to-do with three below, through a topic without a task',
    task('r', { status: 'todo' }, task('a', { status: 'done' }), task('b', { status: 'done' }), {
      id: 'c',
      children: { attached: [task('d', { status: 'todo' })] },
    }),
    { taskPresentation: 'todo-progress', todoProgress: 0.67, todoDescendants: ['a', 'b', 'd'] },
  ],
  [
    'a plan with two parts',
    task(
      'r',
      { progress: 0.5, start: 1, due: 2 },
      task('a', { progress: 0.2, start: day('2024-03-30'), duration: 2 * MS_PER_DAY }),
      task('b', { progress: 0.6, start: day('2024-04-02'), due: endOf('2024-04-02') }),
    ),
    {
      taskProgress: 0.4,
      taskRollupProgress: 0.4,
      taskStartDate: day('2024-03-30'),
      taskDueDate: endOf('2024-04-02'),
      taskDurationDays: 4,
      taskDescendants: ['a', 'b'],
    },
  ],
  [
    'a plan over a to-do that holds a plan',
    task('r', { progress: 0 }, task('a', { status: 'done' }, task('b', { progress: 0.5 }))),
    { taskDescendants: ['b'], taskProgress: 0.5, todoDescendants: ['a'], todoRollupProgress: 1 },
  ],
  [
    'floating topics and summaries count for nothing above',
    {
      ...task('r', { progress: 0.25 }),
      children: {
        attached: [{ id: 'a' }],
        detached: [task('d', { progress: 1 })],
        summary: [task('t', { progress: 1 })],
        callout: [task('c', { progress: 1 })],
      },
      summaries: [{ id: 'su', topicId: 't', range: '(0,0)' }],
    },
    { taskProgress: 0.25, taskRollupProgress: null, taskDurationDays: 1, taskDescendants: [] },
  ],
  [
    'values out of bounds',
    task('r', { progress: 7, priority: 12, status: 'maybe', creator: 5, assignees: ['a', 1], lockDuration: 'no' }),
    {
      taskProgress: 1,
      taskPriority: 9,
      todoStatus: null,
      taskCreator: null,
      taskAssignees: ['a'],
      taskLockDuration: true,
    },
  ],
  ['no task at all', task('r', { status: 'maybe', start: 5 }), { taskIndex: null, taskDescendants: [] }],
])('derives %s', (_, rootTopic, expected) => {
  // Only the listed fields are compared, but a listed array must match in full.
  expect(topicIn(open(rootTopic), 'r')).toMatchObject(expected)
})

/**
 * Monday to Friday. Two working days from Friday 29 March end on Monday 1 April, and counting back
 * from there leads to that Friday again.
 */
const weekdaysOnly = {
  nonWorkingDaysSkipping: 'skip',
  extensions: [
    {
      provider: 'org.korva.ui.working-day-settings',
      content: { id: 'c', name: 'c', defaultWorkingDays: [1, 2, 3, 4, 5] },
    },
  ],
}

// 2024-03-29 is a Friday, and the clocks change on the Sunday after it.
test.each<[string, Raw, object, Raw]>([
  ['nothing given', {}, {}, { start: null, due: null, duration: MS_PER_DAY }],
  ['only a due date', { due: endOf('2024-03-29') }, {}, { start: null, duration: null }],
  ['only a start', { start: day('2024-03-31') }, {}, { due: endOf('2024-03-31'), duration: MS_PER_DAY }],
  ['start and due date', { start: day('2024-03-30'), due: endOf('2024-03-31') }, {}, { duration: 2 * MS_PER_DAY }],
  [
    'start and duration',
    { start: day('2024-03-29'), duration: 2 * MS_PER_DAY },
    weekdaysOnly,
    { due: endOf('2024-04-01') },
  ],
  [
    'due date and duration',
    { due: endOf('2024-04-01'), duration: 2 * MS_PER_DAY },
    weekdaysOnly,
    { start: day('2024-03-29') },
  ],
  [
    'three that disagree',
    { start: day('2024-03-29'), due: endOf('2024-04-05'), duration: MS_PER_DAY },
    {},
    { due: endOf('2024-03-29') },
  ],
  ['a start that no date can hold', { start: 1e300, duration: MS_PER_DAY }, {}, { start: null, due: null }],
  ['a duration that no date can hold', { start: day('2024-03-29'), duration: 1e20 }, {}, { duration: MS_PER_DAY }],
  ['a finish that no date can hold', { start: 8e15, duration: 8e15 }, weekdaysOnly, { start: 8e15, due: null }],
])('completes a schedule: %s', (_, content, sheet, expected) => {
  // The number as progress makes this a planned task; without one the schedule would stay as
  // given.
  const document = open(task('r', { progress: 0, ...content }), sheet)
  expect(topicIn(document, 'r')?.taskIndex?.taskAttributes).toMatchObject(expected)
  const extension = document.query({ id: 'r' })?.asTopic()?.extensionBy('org.korva.ui.task')?.content
  // Nulls are left out, so this doesn't settle how the extension shows an absent date.
  const given = Object.entries(expected).filter(([, value]) => value !== null)
  expect(extension).toMatchObject(Object.fromEntries(given))
})

test('dependencies are known on both sides and go with the topic', () => {
  // Only the first entry names a topic of the document, so only that one may appear as a
  // predecessor.
  const dependencies = [{ id: 'a', type: 'FS', lag: 1 }, { id: 'gone' }, 'x', null]
  const document = open(
    task('r', { status: 'todo' }, task('a', { progress: 0 }), task('b', { progress: 0, dependencies })),
  )
  const topicOf = (id: string) => document.query({ id })?.asTopic()
  expect(topicOf('b')?.taskPredecessors).toEqual([{ id: 'a', type: 'FS', lag: 1 }])
  // Seen from `a`, type and lag stay the same while the id becomes that of the waiting task.
  expect(topicOf('a')?.taskSuccessors).toEqual([{ id: 'b', type: 'FS', lag: 1 }])

  const after = topicOf('a')?.asRemovable()?.remove()
  // Reads the stored element of the document after the removal. Only the entry for `a` has to go
  // with it: `gone` and the plain string don't name that topic and stay.
  const stored = after?.ownerDocument.query({ id: 'b' })?.asTopic()?.internalElement.extensions?.['org.korva.ui.task']
  expect(stored?.content).toEqual({ progress: 0, dependencies: [{ id: 'gone' }, 'x'] })
})

test('dependencies may lead to another sheet, where no predecessor is', () => {
  const content = { progress: 0, dependencies: [{ id: 'other' }, { id: 'gone' }] }
  const sheets = [
    { id: 's', rootTopic: task('r', content) },
    { id: 't', rootTopic: task('other', { progress: 0 }) },
  ]
  const topic = topicIn(deserializeDocumentContent(sheets, {}), 'r')
  // Arrays must match in length too, so this also shows that `gone` is no longer listed.
  expect(topic?.extensionBy('org.korva.ui.task')?.content).toMatchObject({ dependencies: [{ id: 'other' }] })
  expect(topic?.taskPredecessors).toEqual([])
})

test('a task takes no more room for all the tasks above it', () => {
  let chain = task('t0', { progress: 0.5 })
  // Built from the inside out: the last task is the root, and `t0` lies 39,999 levels below it. If
  // each task kept a list of those below, the chain would hold about 800 million entries.
  for (let index = 1; index < 40_000; index++) chain = task(`t${index}`, { progress: 0 }, chain)
  const root = topicIn(open(chain), 't39999')
  // Each level has a single member and takes over its 0.5 in place of its own 0.
  expect(root?.taskProgress).toBe(0.5)
  expect(root?.taskDescendants).toHaveLength(39_999)
})

/**
 * Repeats in both directions of time from the selected date: interval 1 takes out every day,
 * interval 2 every other one.
 */
const nonWorkingDay = (id: string, interval: number) => ({
  id,
  name: id,
  type: 'NON_WORKING_DAY',
  frequency: 'DAILY',
  interval,
  selectedDates: ['2024-01-01'],
})

test.each([
  ['without a working day', [nonWorkingDay('r', 1)], false],
  ['with thousands of rules', Array.from({ length: 10_000 }, (_, index) => nonWorkingDay(`r${index}`, 2)), true],
])('tasks all over time hang no calendar: one %s', (_, rules, hasWorkingDays) => {
  const content = { id: 'c', name: 'c', defaultWorkingDays: [1, 2, 3], rules }
  const calendar = {
    nonWorkingDaysSkipping: 'skip',
    extensions: [{ provider: 'org.korva.ui.working-day-settings', content }],
  }
  // Starts lie about 25 years apart, and the last, near 8e15, is still below the 8.64e15 that a
  // date can hold. The added 1 keeps the first start above 0, which roll-ups pass over.
  const tasks = Array.from({ length: 10_000 }, (_, index) =>
    task(`t${index}`, { progress: 0, start: 1 + index * 8e11, duration: 1e12 }),
  )
  const document = open(task('r', { progress: 0 }, ...tasks), calendar)
  expect(topicIn(document, 't9999')?.taskDueDate !== null).toBe(hasWorkingDays)
  // Writing reads each task by itself.
  expect(serializeDocumentContent(document).content).toHaveLength(1)
})
