/*
 * Makes the task button and the priority badge of a topic, and finds them again in the finished
 * layout. A topic gets one of them at most, since the button needs a to-do and the badge a planned
 * task. Both makers return null if the topic calls for no such view or the instruments have no
 * image for it. The functions for the bounds look the views up by the ids the makers gave them, so
 * both sides take the ids from the same helpers.
 */
import { type Rect, zeroRect } from '../../../basics/geometry/rect'
import { expandSize, type Size } from '../../../basics/geometry/size'
import type { TaskPresentation } from '../../../document/schedule/taskIndex'
import type { LayoutInstruments } from '../../../layout/engine/instruments'
import type { TopicFigure, TopicModelAttributes } from '../../../layout/figures/topicFigure'
import type { TopicViewAttributes } from '../../../layout/figures/topicViewAttributes'
import { absoluteBoundsOfNodeSubview } from '../../../layout/queries/figureBounds'
import { hexColorOf } from '../../../layout/style/styleValues'
import { white } from '../../../toolkit/color/rgba'
import { TextAlignment, TextDecoration } from '../../../toolkit/text/textEnums'
import type { ImageView, TextView } from '../../../toolkit/view/viewRecord'
import { TaskButtonImageAppearance } from '../../../toolkit/vocabulary/imageSources'
import type { StackView } from '../stacking'

/** The checkbox or progress pie of a to-do; planned tasks have a card instead. */
export function makeTopicTaskButtonView(
  topicId: string,
  modelAttributes: Pick<TopicModelAttributes, 'taskPresentation' | 'todoStatus' | 'todoProgress'>,
  {
    viewAttributes,
    instruments,
  }: {
    readonly viewAttributes: Pick<TopicViewAttributes, 'taskIconFrontColor' | 'taskIconBackColor' | BadgeSizeKey>
    readonly instruments: Pick<LayoutInstruments, 'sourceForTaskImage'>
  },
): StackView | null {
  const appearance = taskButtonAppearanceOf(modelAttributes)
  if (appearance === null) return null
  // A to-do without a progress is asked for with 0. The progress goes along for a checkbox as
  // well.
  const source = instruments.sourceForTaskImage(appearance, {
    frontColor: hexColorOf(viewAttributes.taskIconFrontColor),
    backColor: hexColorOf(viewAttributes.taskIconBackColor),
    progress: modelAttributes.todoProgress ?? 0,
  })
  // Without an image there is no button at all, rather than an empty group that would take up room
  // in the row.
  if (source === null) return null
  const size = badgeSizeOf(viewAttributes)
  const image: ImageView = { id: `topic-task-button-image:${topicId}`, type: 'image', src: source, x: 0, y: 0, ...size }
  // The group has no place of its own yet; it gets one when the prefix is stacked. The image fills
  // it completely.
  return { id: idOfTaskButton(topicId), type: 'group', ...size, minimumWidth: size.width, subviews: [image] }
}

/**
 * Chooses the image from the presentation. The status counts for checkboxes alone: anything but
 * 'done', null included, gives the unchecked box.
 */
function taskButtonAppearanceOf({
  taskPresentation,
  todoStatus,
}: {
  readonly taskPresentation: TaskPresentation | null
  readonly todoStatus: TopicModelAttributes['todoStatus']
}): TaskButtonImageAppearance | null {
  switch (taskPresentation) {
    case 'todo-checkbox':
      return todoStatus === 'done'
        ? TaskButtonImageAppearance.TodoCheckboxChecked
        : TaskButtonImageAppearance.TodoCheckbox
    case 'todo-progress':
      return TaskButtonImageAppearance.TodoProgress
    // Planned tasks and topics without a task both end up here.
    default:
      return null
  }
}

/** "P1" and so on in a circle, for planned tasks with a priority. */
export function makeTaskPriorityBadgeView(
  topicId: string,
  {
    modelAttributes: { taskPresentation, taskPriority },
    viewAttributes,
    instruments,
  }: {
    readonly modelAttributes: Pick<TopicModelAttributes, 'taskPresentation' | 'taskPriority'>
    readonly viewAttributes: PriorityTextStyle & Pick<TopicViewAttributes, BadgeSizeKey>
    readonly instruments: Pick<LayoutInstruments, 'sourceForTaskImage' | 'measureText'>
  },
): StackView | null {
  // The comparison is with null, so a priority of 0 would still get a badge, with "P0".
  if (taskPriority === null || taskPresentation !== 'planned-task') return null
  const source = instruments.sourceForTaskImage(TaskButtonImageAppearance.TaskPriority, { priority: taskPriority })
  if (source === null) return null
  const size = badgeSizeOf(viewAttributes)
  const circle: ImageView = { id: `topic-task-priority-circle:${topicId}`, type: 'image', src: source, ...size }
  const text = priorityTextView(topicId, taskPriority, viewAttributes)
  // The text has to be measured before it can be placed, as its position depends on what is left
  // of the badge.
  const textSize = instruments.measureText(text)
  // The circle comes first so that the text is drawn over it. The group keeps the size of the
  // badge even if the text is larger, in which case the text's position turns negative and it
  // sticks out on all sides.
  return {
    id: idOfTaskPriority(topicId),
    type: 'group',
    ...size,
    minimumWidth: size.width,
    subviews: [
      circle,
      {
        ...text,
        ...textSize,
        // Slightly past the middle, where the text looks centred.
        x: (size.width - textSize.width) / 1.9,
        y: (size.height - textSize.height) / 1.9,
      },
    ],
  }
}

type PriorityTextStyle = Pick<
  TopicViewAttributes,
  'taskPriorityFontFamily' | 'taskPriorityFontWeight' | 'titleTextFontFamily' | 'titleTextFontSize'
>

function priorityTextView(topicId: string, priority: number, attributes: PriorityTextStyle): TextView {
  // The priority's own fonts come first and the title's serve as fallbacks. The size follows the
  // title, so 20 gives 12, while the badge around it depends on the marker size alone.
  return {
    id: `topic-task-priority-text:${topicId}`,
    type: 'text',
    content: [{ text: `P${priority}` }],
    fontFamily: [...attributes.taskPriorityFontFamily, ...attributes.titleTextFontFamily],
    fontSize: (attributes.titleTextFontSize * 3) / 5,
    fontWeight: attributes.taskPriorityFontWeight,
    fontItalic: false,
    textColor: white(),
    textDecoration: TextDecoration.None,
    textAlignment: TextAlignment.Center,
  }
}

type BadgeSizeKey = 'markerImageSize' | 'markerBorderLineWidth'

/** Task images are as large as a marker with its ring. */
function badgeSizeOf({ markerImageSize, markerBorderLineWidth }: Pick<TopicViewAttributes, BadgeSizeKey>): Size {
  // The ring counts on both sides: 18 × 18 with a ring of 3 gives 24 × 24. This keeps buttons,
  // priorities and markers equally high in the row.
  return expandSize(markerImageSize, 2 * markerBorderLineWidth, 2 * markerBorderLineWidth)
}

/**
 * These ids tie the makers to the lookups below. Building one by hand elsewhere would break the
 * lookup as soon as the pattern changed.
 */
const idOfTaskButton = (topicId: string): string => `topic-task-button:${topicId}`
const idOfTaskPriority = (topicId: string): string => `topic-planned-task-priority:${topicId}`

/**
 * What a lookup needs of a figure that has already been laid out.
 */
type PlacedTopic = Pick<TopicFigure, 'topicId' | 'anchorPoint' | 'node' | 'nodeContent'>

/** In sheet coordinates; the zero rect for a topic without the button. */
export function absoluteBoundsOfTopicTaskButton(figure: PlacedTopic): Rect {
  // The view is checked first, so the search by id runs only for a button that exists.
  return figure.nodeContent.taskButtonView
    ? absoluteBoundsOfNodeSubview(figure, idOfTaskButton(figure.topicId))
    : zeroRect
}

/** In sheet coordinates; the zero rect for a topic without the badge. */
export function absoluteBoundsOfTopicTaskPriority(figure: PlacedTopic): Rect {
  return figure.nodeContent.taskPriorityView
    ? absoluteBoundsOfNodeSubview(figure, idOfTaskPriority(figure.topicId))
    : zeroRect
}
