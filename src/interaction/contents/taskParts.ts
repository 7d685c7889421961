/*
 * Hit tests the button, priority and card of a task, and routes taps on them. A button whose
 * presentation is not 'planned-task' is a to-do box, and tapping it toggles the to-do; other hits
 * open the task editor. The presentation is put into the target during hit testing, and both
 * handlers ask isTodoBox about it, so the same target never leads to both.
 */
import { setTodosChecked } from '../../editing/content/todos'
import type { PointerTarget } from '../../editing/context/editContext'
import { isTopicLocked } from '../../editing/context/lockedObjects'
import { topicOf } from '../../editing/context/sheetChanges'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import type { HitTester } from '../handling/hitTesting'
import type { RequestHandler } from '../handling/requestHandler'
import type { SupportingViewComposer } from '../handling/supportingViews'
import { magnifyNodePart, makeHitTesterForNodePart, makeRequestHandlerForTappingNodePart } from './nodeParts'

/**
 * Button and priority share this expansion, so changing the button's value also changes how far a
 * finger may miss the priority.
 */
const touchExpansionOf = ({ nodeContent }: TopicFigure) => nodeContent.taskButtonViewTouchHitRegionExpansion

export function makeHitTesterForTopicTaskButton(): HitTester {
  return makeHitTesterForNodePart({
    viewOf: ({ nodeContent }) => nodeContent.taskButtonView,
    touchExpansionOf,
    // The presentation travels with the target because isTodoBox sees the target alone, not the
    // figure.
    targetOf: ({ topicId, modelAttributes }) => ({
      kind: 'task-button',
      topicId,
      presentation: modelAttributes.taskPresentation,
    }),
  })
}

export function makeHitTesterForTopicTaskPriority(): HitTester {
  return makeHitTesterForNodePart({
    viewOf: ({ nodeContent }) => nodeContent.taskPriorityView,
    touchExpansionOf,
    targetOf: ({ topicId }) => ({ kind: 'task-priority', topicId }),
  })
}

export function makeHitTesterForTopicTaskCard(): HitTester {
  return makeHitTesterForNodePart({
    viewOf: ({ nodeContent }) => nodeContent.taskView,
    targetOf: ({ topicId }) => ({ kind: 'task-card', topicId }),
  })
}

export interface CheckingTopicTaskOptions {
  /** Is told the new state. */
  readonly onCheckTopicTaskButton?: (todo: { readonly topicId: string; readonly checked: boolean }) => void
}

/** Ticks a to-do, or takes the tick away, without waiting whether a second tap follows. */
export function makeRequestHandlerForCheckingTopicTaskButtonBySingleTapping({
  onCheckTopicTaskButton,
}: CheckingTopicTaskOptions = {}): RequestHandler {
  return (request, context, { sheetFigure, lockedObjects }) => {
    const { sheet, editSession, pointerTarget } = context
    // This waits for 'tap', whereas the editor's handler takes 'singleTap' and 'doubleTap'.
    if (request.kind !== 'tap' || editSession || !sheetFigure || !isTodoBox(pointerTarget)) return context
    const { topicId } = pointerTarget
    // The sheet is asked as well as the target: a topic that is gone from it or has no task
    // presentation is left unchanged.
    if (!topicOf(sheet, topicId)?.taskPresentation || isTopicLocked(topicId, lockedObjects)) return context
    // Just a progress of exactly 1 counts as ticked. From 0.5, or with no progress at all, the tap
    // ticks the to-do; from 1 it takes the tick away.
    const checked = sheetFigure.topicFigureByTopicId.get(topicId)?.modelAttributes.todoProgress !== 1
    const changed = { ...context, sheet: setTodosChecked([topicId], sheet, checked) }
    // The host is told after the new sheet is built but before it is returned, so the context it
    // could read at this moment may still be the old one.
    onCheckTopicTaskButton?.({ topicId, checked })
    return changed
  }
}

function isTodoBox(target: PointerTarget | null): target is PointerTarget & { readonly kind: 'task-button' } {
  // A target without a presentation also counts as a box; the checking handler then stops at its
  // look into the sheet.
  return target?.kind === 'task-button' && target.presentation !== 'planned-task'
}

export function makeRequestHandlerForOpeningTopicTaskEditorBySingleTapping(
  onStartEditingTopicTask: (topic: { readonly topicId: string }) => void,
): RequestHandler {
  return makeRequestHandlerForTappingNodePart({
    targets: ['task-card', 'task-priority', 'task-button'],
    taps: ['singleTap', 'doubleTap'],
    onTap(target) {
      const { topicId } = target
      // Boxes are left to the checking handler, or a tap would tick the to-do and open the editor
      // as well.
      if (!isTodoBox(target)) onStartEditingTopicTask({ topicId })
    },
  })
}

export function makeSupportingViewComposerForTaskButtonPreview(): SupportingViewComposer {
  return ({ sheetFigure, pointerTarget }) => {
    if (pointerTarget?.kind !== 'task-button') return {}
    const figure = sheetFigure?.topicFigureByTopicId.get(pointerTarget.topicId)
    return magnifyNodePart(figure, figure?.nodeContent.taskButtonView, 'topic-task-button-preview:')
  }
}
