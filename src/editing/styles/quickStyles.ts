/*
 * Puts a style class on topics and clears the style of their own that could hide it. The executor
 * narrows the selection to topics that accept such a class, then either sets the class or crosses
 * the topics out, which builds on the same setter.
 */
import { unique } from '../../basics/lists'
import type { SheetView } from '../../document/views/sheetView'
import { ExtensionProviders } from '../../document/vocabulary/extensionIds'
import { TopicClass, TopicQuickStyleClass } from '../../toolkit/vocabulary/topicClass'
import { todosWithin } from '../content/todoTopics'
import type { ExecutorFactory } from '../context/executor'
import { plainTopicsOf } from '../context/selections'
import { updateTopics, updateTopicsExtension } from '../context/sheetChanges'
import { resetElements } from './styleResets'

/** Gives the selected topics a style class in place of their own style; no class takes theirs away. */
export const makeExecutorForApplyingTopicStyleClass: ExecutorFactory<void, { readonly styleClass?: string | null }> = (
  context,
  { sheetFigure, styleClass = null },
) => {
  // Without a sheet figure no primary class is known, so no topic passes and the executor answers
  // null.
  const ids = plainTopicsOf(context.selection)?.filter(id =>
    acceptsQuickStyle(sheetFigure?.topicFigureByTopicId.get(id)?.modelAttributes.primaryClass),
  )
  if (context.editSession || !ids?.length) return null
  return () => ({
    ...context,
    sheet:
      styleClass === TopicQuickStyleClass.CrossOut
        ? crossOutTopics(ids, context.sheet)
        : setTopicsQuickStyleClass(ids, styleClass, context.sheet),
  })
}

export function acceptsQuickStyle(primaryClass: string | undefined): boolean {
  return (
    primaryClass === TopicClass.MainTopic ||
    primaryClass === TopicClass.Subtopic ||
    primaryClass === TopicClass.FloatingTopic
  )
}

export function setTopicsQuickStyleClass(
  ids: readonly string[],
  className: string | null,
  sheet: SheetView,
): SheetView {
  // The list of classes is replaced as a whole, so a topic has at most this one afterwards. Null
  // and an empty name both leave it empty.
  const classified = updateTopics(sheet, ids, { classes: className ? [className] : [] })
  return resetElements(classified, 'topic', ids, 'style', 'titleSpans')
}

/** A to-do that is crossed out is one no longer, and takes the to-dos below it along. */
export function crossOutTopics(ids: readonly string[], sheet: SheetView): SheetView {
  // The to-dos are gathered first, from the sheet as it was. A selected topic may be among them,
  // hence the removal of duplicates below.
  const todos = todosWithin(ids, sheet)
  const crossedOut = setTopicsQuickStyleClass(unique([...ids, ...todos]), TopicQuickStyleClass.CrossOut, sheet)
  return updateTopicsExtension(crossedOut, todos, ExtensionProviders.Task, () => null)
}
