import { unique } from '../../basics/lists'
import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import { topicOf } from '../context/sheetChanges'

/** A box to tick, or the progress of the boxes below it. A planned task is none. */
export function isTodo(topic: TopicView | null): boolean {
  const presentation = topic?.taskPresentation
  return presentation === 'todo-checkbox' || presentation === 'todo-progress'
}

/** The to-dos among the topics, each once: those with a box first. */
export function filterTopicsWithTodo(topicIds: readonly string[], sheet: SheetView): readonly string[] {
  return unique([...presentedAs('todo-checkbox', topicIds, sheet), ...presentedAs('todo-progress', topicIds, sheet)])
}

/** The planned tasks among the topics. */
export function filterTopicsWithTask(topicIds: readonly string[], sheet: SheetView): readonly string[] {
  return presentedAs('planned-task', topicIds, sheet)
}

/** The to-dos among the topics, and all that are below those. */
export function todosWithin(topicIds: readonly string[], sheet: SheetView): readonly string[] {
  return unique(filterTopicsWithTodo(topicIds, sheet).flatMap(id => [id, ...topicOf(sheet, id)!.todoDescendants]))
}

function presentedAs(presentation: TopicView['taskPresentation'], ids: readonly string[], sheet: SheetView) {
  return ids.filter(id => topicOf(sheet, id)?.taskPresentation === presentation)
}
