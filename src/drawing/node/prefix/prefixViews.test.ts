/*
 * Checks the views before a title with plain objects in place of the layout's instruments, so
 * sizes and places follow from the numbers given here.
 */
import { expect, it } from 'vitest'
import { rgba, white } from '../../../toolkit/color/rgba'
import { isGroupView } from '../../../toolkit/view/viewTree'
import { makeTopicMarkerGroupView, topicMarkerBadgeView } from './markers'
import { makeTaskPriorityBadgeView, makeTopicTaskButtonView } from './taskViews'

/**
 * A picture of 18 with a ring of 3 on both sides makes each badge 24 wide and high.
 */
const viewAttributes = {
  markerImageSize: { width: 18, height: 18 },
  markerBorderLineWidth: 3,
  taskIconFrontColor: rgba(0, 0, 0),
  taskIconBackColor: rgba(255, 255, 255, 0),
  taskPriorityFontFamily: ['Lumenhand UI'],
  taskPriorityFontWeight: 700,
  titleTextFontFamily: ['Sans'],
  titleTextFontSize: 18,
}

it('markers overlap, the first on top', () => {
  const badges = ['a', 'b', 'c'].map(id => topicMarkerBadgeView('t', id, id, { width: 18, height: 18 }, 3, white()))
  const group = makeTopicMarkerGroupView('t', badges, -9)
  // Each badge starts 24 - 9 = 15 after the one before. The last starts at 30 and ends at 54, so
  // the spacing after it doesn't count.
  expect(group).toMatchObject({ width: 54, height: 24, minimumWidth: 54 })
  // The list is in drawing order: 'a' comes last and so lies on top, though it stands first from
  // the left.
  expect(group && isGroupView(group) && group.subviews.map(({ id, x }) => [id, x])).toEqual([
    ['topic-marker:t:c', 30],
    ['topic-marker:t:b', 15],
    ['topic-marker:t:a', 0],
  ])
  expect(makeTopicMarkerGroupView('t', [], -9)).toBeNull()
})

// Each row holds the presentation, the status and the expected image. The second and third show
// that the status matters to a checkbox, and the last two that other presentations get no button.
it.each([
  ['todo-checkbox', 'todo', 'todo-checkbox'],
  ['todo-checkbox', 'done', 'todo-checkbox-checked'],
  ['todo-progress', 'todo', 'todo-progress'],
  ['planned-task', null, null],
  [null, null, null],
] as const)('the button of a task presented as %s with the status %s is %s', (taskPresentation, todoStatus, image) => {
  // Records what the maker asks for, as the colours and the progress don't show in the view.
  const asked: unknown[] = []
  const sourceForTaskImage = (id: string, options: unknown): string => {
    asked.push(options)
    return id
  }
  const instruments = { sourceForTaskImage }
  const button = makeTopicTaskButtonView(
    't',
    { taskPresentation, todoStatus, todoProgress: 0.4 },
    { viewAttributes, instruments },
  )
  if (image === null) expect(button).toBeNull()
  else {
    expect(button).toMatchObject({ width: 24, height: 24, subviews: [{ src: image }] })
    // There is exactly one request. The colours arrive as hex with the alpha last, so the
    // transparent back colour ends in 00. The progress is sent for a checkbox too.
    expect(asked).toEqual([{ frontColor: '#000000FF', backColor: '#FFFFFF00', progress: 0.4 }])
  }
})

it('only planned tasks show their priority', () => {
  const badgeFor = (taskPresentation: 'planned-task' | 'todo-checkbox', taskPriority: number | null) =>
    makeTaskPriorityBadgeView('t', {
      modelAttributes: { taskPresentation, taskPriority },
      viewAttributes,
      instruments: { sourceForTaskImage: id => id, measureText: () => ({ width: 5, height: 14.5 }) },
    })
  // The text is measured as 5 × 14.5, so it starts at (24 - 5) / 1.9 = 10 and (24 - 14.5) / 1.9 =
  // 5. Its font size is three fifths of the title's 18.
  expect(badgeFor('planned-task', 2)).toMatchObject({
    width: 24,
    subviews: [{ src: 'task-priority' }, { content: [{ text: 'P2' }], fontSize: 10.8, x: 10, y: 5 }],
  })
  // A priority alone isn't enough, nor is a planned task without one.
  expect(badgeFor('todo-checkbox', 2)).toBeNull()
  expect(badgeFor('planned-task', null)).toBeNull()
})
