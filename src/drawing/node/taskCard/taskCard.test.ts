/*
 * Checks the task card as a whole, with made-up text measuring in place of a real one, so that
 * widths can be worked out by hand. Most tests flatten the card to its texts and picture names and
 * compare these; others look up views by id and check where they stand. Date texts are also tested
 * by themselves in several languages.
 */
import { describe, expect, it } from 'vitest'
import { rightOf } from '../../../basics/geometry/rect'
import { rgba } from '../../../toolkit/color/rgba'
import type { TextView, ViewRecord } from '../../../toolkit/view/viewRecord'
import { relativeRectOfSubview, walkViewTree } from '../../../toolkit/view/viewTree'
import { taskDateRangeText } from './dateRangeText'
import { makeTopicTaskCardView, type TaskAttributes, type TaskCardOptions } from './taskCard'

/**
 * Each test adds just the details it is about.
 */
const NO_TASK: TaskAttributes = {
  taskPresentation: 'planned-task',
  taskProgress: null,
  taskStartDate: null,
  taskDueDate: null,
  taskDurationDays: null,
  taskCreator: null,
  taskAssignees: [],
}

/**
 * Months count from 0, so 4 is May. The time is local, as is the formatting, so the day is the
 * same in every time zone.
 */
const day = (date: number) => new Date(2026, 4, date, 9).getTime()

/**
 * Only "ann" is a known member; others show their id and the fallback picture. An entry in the
 * options replaces the default one as a whole, without merging.
 */
function cardFor(task: Partial<TaskAttributes>, siblingContentWidth = 0, options: Partial<TaskCardOptions> = {}) {
  return makeTopicTaskCardView(
    't',
    { ...NO_TASK, ...task },
    {
      siblingContentWidth,
      language: 'en-US',
      taskMembers: new Map([['ann', { displayName: 'Ann', avatarSource: 'photo' }]]),
      sheetViewAttributes: { topicTasksDisplayInTopicEnabled: true, topicTasksCreatorDisplayInTopicEnabled: true },
      viewAttributes: {
        subContentTextFontFamily: ['Sans'],
        subContentTextFontSize: 11,
        subContentTextFontWeight: 400,
        subContentTextColor: rgba(0, 0, 0),
        subContentCellBackgroundColor: rgba(0, 0, 0, 0.05),
        taskIconImageSize: { width: 20, height: 20 },
        taskIconFrontColor: rgba(0, 0, 0),
        taskIconBackColor: rgba(0, 0, 0),
        taskMemberMoreIconContentFontSize: 11,
      },
      layoutInstruments: {
        // Each character is 5 wide. What is cut off a line counts too.
        measureText: ({ content, maxWidth, lineWrap }: TextView) => ({
          width: Math.min((lineWrap === 'wrap' && maxWidth) || Number.POSITIVE_INFINITY, 5 * content[0]!.text.length),
          height: 12,
        }),
        // The name of a picture serves as its source, so that it can be read in the list of
        // contents.
        sourceForTaskImage: id => id,
        $T: (text, values) => text.replace(/\$\{(\w+)\}/g, (_match, name) => `${values?.[name]}`),
      },
      ...options,
    },
  )
}

/** All texts and pictures, in the order in which they are drawn. */
function contentsOf(card: ViewRecord | null): readonly string[] {
  const contents: string[] = []
  if (card) {
    walkViewTree(card, view => {
      if (view.type === 'text') contents.push(view.content[0]!.text)
      if (view.type === 'image') contents.push(`(${view.src})`)
    })
  }
  return contents
}

const schedule = { taskStartDate: day(4), taskDueDate: day(8), taskDurationDays: 5 }
/**
 * With the creator shown, two assignees are safe and three are left for the badge.
 */
const members = { taskCreator: 'ann', taskAssignees: ['ben', 'cleo', 'dora', 'emil', 'frida'] }
const avatar = '(task-fallback-avatar)'

describe('a task card', () => {
  // Progress by itself doesn't make a card. Elsewhere 0.405 rounds to 41%, and a third of a day to
  // 0.33.
  it.each<[name: string, Partial<TaskAttributes>, contents: readonly string[]]>([
    ['nothing for a task without details', { taskProgress: 0.5 }, []],
    ['nothing for a to-do', { ...schedule, taskPresentation: 'todo-checkbox' }, []],
    ['progress and schedule', { ...schedule, taskProgress: 0.405 }, ['41%', 'May 4, 2026 - May 8, 2026', '5 days']],
    ['a duration alone', { taskDurationDays: 1 }, ['1 day']],
    ['parts of a day', { taskDurationDays: 1 / 3 }, ['0.33 days']],
    ['assignees alone', { taskAssignees: ['ann', 'ben'] }, ['(photo)', 'Ann', avatar, 'ben']],
    ['the creator alone', { taskCreator: 'ann' }, ['(photo)', 'Ann']],
    [
      'the first members and how many there are besides',
      members,
      ['(photo)', 'Ann', '(task-arrow-right)', avatar, 'ben', avatar, 'cleo', '(task-member-more)', '3+'],
    ],
  ])('shows %s', (_name, task, contents) => {
    expect(contentsOf(cardFor(task))).toEqual(contents)
  })

  it('has room for more members in a wide topic', () => {
    // With pictures 20 wide, the six members and the arrow take 279, and six gaps of 8 make it
    // 327, well within 600.
    const wide = contentsOf(cardFor(members, 600))
    expect(wide).toContain('frida')
    expect(wide).not.toContain('(task-member-more)')
  })

  it('hides the creator where the sheet says so', () => {
    // Without the creator all three safe places go to assignees, which leaves two for the badge.
    const sheetViewAttributes = { topicTasksDisplayInTopicEnabled: true, topicTasksCreatorDisplayInTopicEnabled: false }
    expect(contentsOf(cardFor(members, 0, { sheetViewAttributes }))).toEqual([
      avatar,
      'ben',
      avatar,
      'cleo',
      avatar,
      'dora',
      '(task-member-more)',
      '2+',
    ])
  })

  // The widths range from the least card to wide ones, so that different numbers of members are
  // shown, cut or counted.
  it.each([0, 240, 330, 345, 420, 500])('keeps everything within its width beside a row of %d', siblingWidth => {
    // "ben with a long name" has 20 characters and is 100 wide, more than the 76 a name may take
    // beside a picture of 20.
    const longNames = members.taskAssignees.map(id => `${id} with a long name`)
    const card = cardFor({ ...schedule, ...members, taskAssignees: longNames }, siblingWidth)!
    expect(card.width).toBeGreaterThanOrEqual(Math.max(200, siblingWidth))
    walkViewTree(card, ({ id }) => {
      // The small allowance is for rounding errors in the sums of widths.
      expect(rightOf(relativeRectOfSubview(id, card))).toBeLessThanOrEqual(card.width + 1e-9)
    })
    // The pill ends at the right edge, whatever the width of the card.
    expect(rightOf(relativeRectOfSubview('topic-task-duration-bg:t', card))).toBeCloseTo(card.width)
  })

  it('counts a member whose name has no room left beside the badge', () => {
    const taskAssignees = ['ann', 'benjamin', 'cleo', 'dorothea', 'emil', 'frida', 'gustav']
    // Small steps pass through widths where a name is just cut and those where it has to go.
    for (let width = 220; width <= 420; width += 5) {
      const card = cardFor({ taskAssignees }, width)!
      const contents = contentsOf(card)
      // Each shown member has exactly one picture, and there is no creator here, so the pictures
      // count the shown assignees.
      const countOfShown = contents.filter(content => content === avatar || content === '(photo)').length
      if (countOfShown < taskAssignees.length) expect(contents.at(-1)).toBe(`${taskAssignees.length - countOfShown}+`)
      // No progress is set, so there is no percentage and the bar is as wide as the card.
      expect(relativeRectOfSubview('topic-task-progress-bar-view:t', card).width).toBe(width)
    }
  })
})

// A missing language falls back to American English. "no language" is no valid language tag, so no
// format can be made and the result is null, which the optional call below turns into undefined.
it.each<[language: string | undefined, text: string | undefined]>([
  [undefined, 'May 4, 2026 - May 8, 2026'],
  ['de', '4. Mai 2026 - 8. Mai 2026'],
  ['ar', '4 مايو 2026 - 8 مايو 2026'],
  ['th', '4 พฤษภาคม 2026 - 8 พฤษภาคม 2026'],
  ['no language', undefined],
])('writes days in the language %s', (language, text) => {
  const written = taskDateRangeText(day(4), day(8), language)
  // Dates may hold marks of the writing direction.
  expect(written?.replace(/\p{Cf}/gu, '')).toBe(text)
  // One day alone gives no text in any of these languages.
  expect(taskDateRangeText(day(4), null, language)).toBeNull()
})
