import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import { ExtensionProviders } from '../../document/vocabulary/extensionIds'
import { TopicType } from '../../document/vocabulary/topicType'
import { TopicQuickStyleClass } from '../../toolkit/vocabulary/topicClass'
import type { ExecutorFactory } from '../context/executor'
import { unlockedTopicsOf } from '../context/selections'
import { topicOf, updateTopicsExtension } from '../context/sheetChanges'
import { crossOutTopics, setTopicsQuickStyleClass } from '../styles/quickStyles'
import { interrupted } from '../titles/inPlaceEditing'
import { isTodo, todosWithin } from './todoTopics'

/** Makes to-dos of the selected topics that have no task yet. */
export const makeExecutorForAddingTopicsTodo = changingTasks(
  topic => topic.taskPresentation === null && topic.topicType !== TopicType.Callout,
  (ids, sheet) => setTopicsTaskStatus(ids, sheet, { status: 'todo' }),
)

export const makeExecutorForRemovingTopicsTodo = changingTasks(isTodo, (ids, sheet) =>
  setTopicsTaskStatus(ids, sheet, null),
)

export const makeExecutorForCheckingTopicsTodo = changingTasks(
  topic => isTodo(topic) && topic.todoProgress !== 1,
  (ids, sheet) => setTodosChecked(ids, sheet, true),
)

export const makeExecutorForUncheckingTopicsTodo = changingTasks(
  topic => isTodo(topic) && topic.todoProgress !== 0,
  (ids, sheet) => setTodosChecked(ids, sheet, false),
)

const crossOutTodos = changingTasks(isTodo, crossOutTopics)

/** Crosses out the selected to-dos and those below them, which are no to-dos afterwards. */
export const makeExecutorForCancelingTopicsTodo: ExecutorFactory = (context, options) =>
  options.sheetFigure ? crossOutTodos(context, options) : null

/** Ticks, or unticks, the boxes of the to-dos and of all to-dos below them. */
export function setTodosChecked(topicIds: readonly string[], sheet: SheetView, isChecked: boolean): SheetView {
  const boxes = todosWithin(topicIds, sheet).filter(id => {
    const topic = topicOf(sheet, id)
    return topic?.taskPresentation === 'todo-checkbox' && topic.todoProgress !== (isChecked ? 1 : 0)
  })
  return setTopicsTaskStatus(boxes, sheet, { status: isChecked ? 'done' : 'todo' })
}

/** Replaces what the topics store of a task; null removes it. Those that get a status are crossed out no longer. */
export function setTopicsTaskStatus(
  topicIds: readonly string[],
  sheet: SheetView,
  content: { readonly status: 'todo' | 'done' } | null,
): SheetView {
  const written = updateTopicsExtension(sheet, topicIds, ExtensionProviders.Task, () => ({ content }))
  if (content === null) return written
  const crossedOut = topicIds.filter(id => topicOf(sheet, id)?.classes[0] === TopicQuickStyleClass.CrossOut)
  return setTopicsQuickStyleClass(crossedOut, null, written)
}

/** A command for those of the selected topics that it concerns. */
export function changingTasks(
  concerns: (topic: TopicView) => boolean,
  change: (topicIds: readonly string[], sheet: SheetView) => SheetView,
): ExecutorFactory {
  return (context, options) => {
    const isConcerned = (id: string) => {
      const topic = topicOf(context.sheet, id)
      return topic !== null && concerns(topic)
    }
    const selected = unlockedTopicsOf(context.selection, options)
    if (!selected?.some(isConcerned)) return null
    return () => {
      const before = interrupted(context, options)
      return { ...before, sheet: change(selected.filter(isConcerned), before.sheet) }
    }
  }
}
