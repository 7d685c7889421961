/*
 * Turns edit requests into the start, change and commit of a title edit. handlerFor binds one kind
 * of title to its steps, and makeTitleTextEditingRequestHandler picks the step that a request
 * runs. A step yields a function to call, or nothing if it doesn't apply, in which case the
 * handler returns the very context it was given. A session started by typing goes straight into
 * the text change, so the first key isn't lost.
 */
import type { EditContext } from '../../editing/context/editContext'
import type { ExecutorFactory } from '../../editing/context/executor'
import { isPointerTargetLocked } from '../../editing/context/lockedObjects'
import {
  makeExecutorForChangingLegendItemName,
  makeExecutorForCommittingLegendItemName,
  makeExecutorForStartingLegendItemNameEditing,
} from '../../editing/titles/legendItemNames'
import { matrixHeadTitleEditTarget, matrixLeadingHeadTitleEditTarget } from '../../editing/titles/matrixHeadTargets'
import {
  boundaryTitleEditTarget,
  relationshipTitleEditTarget,
  topicTitleEditTarget,
  zoneTitleEditTarget,
} from '../../editing/titles/richTitleTargets'
import type { TitleEditTarget } from '../../editing/titles/titleEditTarget'
import {
  concealTextInput,
  makeExecutorForChangingEditedPlainTitleText,
  makeExecutorForChangingEditedTitleText,
  makeExecutorForChangingTitleEditingSelection,
  makeExecutorForCommittingTitleEditing,
  makeExecutorForStartingTitleEditingOnPointerTarget,
  makeExecutorForStartingTitleEditingOnSelectedObject,
  revealTextInput,
  type TitleChangeStep,
  type TitleCommitStep,
} from '../../editing/titles/titleSteps'
import { spansWithStyleAttributes, styleFromTextAttributes } from '../../layout/style/text/textStyles'
import type { RequestHandler } from '../handling/requestHandler'

// Each handler acts only on its own kind of title, so that all of them stand side by side in one chain.

export const makeRequestHandlerForEditingTopicTitleText = () => handlerFor(topicTitleEditTarget)
export const makeRequestHandlerForEditingBoundaryTitleText = () => handlerFor(boundaryTitleEditTarget)
export const makeRequestHandlerForEditingRelationshipTitleText = () => handlerFor(relationshipTitleEditTarget)
export const makeRequestHandlerForEditingZoneTitleText = () => handlerFor(zoneTitleEditTarget)

/**
 * Matrix heads take the step for plain text in place of the default one.
 */
export const makeRequestHandlerForEditingMatrixHeadTitleText = () =>
  handlerFor(matrixHeadTitleEditTarget, makeExecutorForChangingEditedPlainTitleText)

export const makeRequestHandlerForEditingMatrixLeadingHeadTitleText = () =>
  handlerFor(matrixLeadingHeadTitleEditTarget, makeExecutorForChangingEditedPlainTitleText)

/**
 * Without the two optional steps, typing over a merely selected legend item starts nothing, and a
 * change of the text selection leaves the context as it is.
 */
export const makeRequestHandlerForEditingLegendItemByDoubleTappingLegendItem = () =>
  makeTitleTextEditingRequestHandler(
    makeExecutorForStartingLegendItemNameEditing,
    makeExecutorForChangingLegendItemName,
    makeExecutorForCommittingLegendItemName,
  )

/** Escape drops whatever runs, and writes nothing. */
export function makeRequestHandlerForCancelingAnyEditSession(): RequestHandler {
  // Asks for no kind of title, so one such handler serves all sessions.
  return (request, context) =>
    request.kind === 'cancel' && context.editSession ? { ...context, editSession: null, pointerTarget: null } : context
}

function handlerFor<Key, Model>(
  target: TitleEditTarget<Key, Model>,
  makeChangeStep: (target: TitleEditTarget<Key, Model>) => TitleChangeStep = makeExecutorForChangingEditedTitleText,
): RequestHandler {
  return makeTitleTextEditingRequestHandler(
    makeExecutorForStartingTitleEditingOnPointerTarget(target),
    makeChangeStep(target),
    makeExecutorForCommittingTitleEditing(target),
    makeExecutorForStartingTitleEditingOnSelectedObject(target),
    makeExecutorForChangingTitleEditingSelection(target),
  )
}

/** A double tap opens a title, and so does typing, which replaces it. Enter, Tab or a press elsewhere commit it. */
export function makeTitleTextEditingRequestHandler(
  startOnPointerTarget: ExecutorFactory,
  changeText: TitleChangeStep,
  commit: TitleCommitStep,
  startOnSelectedObject?: ExecutorFactory,
  changeSelection?: TitleChangeStep,
): RequestHandler {
  return (request, context, options) => {
    // A function, so that the lock is looked up just for double taps and presses. Keys go to the
    // session or the selected object, wherever the pointer rests.
    const isOnLockedObject = () => isPointerTargetLocked(context.pointerTarget, options.lockedObjects)
    // Undefined when the step has nothing to commit, which lets each case fall back to the
    // unchanged context. The folding of title texts is taken from the layout input and may be
    // missing.
    const committed = () => commit(context, { ...options, titleTextFolding: options.layoutInput?.titleTextFolding })?.()
    switch (request.kind) {
      case 'doubleTap':
        return isOnLockedObject() ? context : (startOnPointerTarget(context, options)?.() ?? context)
      case 'reach':
        // A press keeps the pointer target in the context, unlike Enter or Tab, which clear it
        // once something is committed.
        return isOnLockedObject() ? context : (committed() ?? context)
      case 'finish':
        return withoutPointerTarget(committed()) ?? context
      case 'selectionChange':
        return changeSelection?.(context, { ...options, selection: request.selection })?.() ?? context
      case 'input': {
        // A running session goes on; otherwise one is begun on the selected object. If neither is
        // possible, the key changes nothing.
        const started = context.editSession ? context : startOnSelectedObject?.(context, options)?.()
        if (!started) return context
        // Works on `started`, not on `context`, as a session that has just begun exists in the
        // former alone. If the change step doesn't apply, the original context is returned and the
        // begun session is dropped with it.
        const changed = changeText(started, {
          ...options,
          text: request.text,
          attributedText: spansWithStyleAttributes(request.textSpans),
          defaultAttributes: styleFromTextAttributes(request.defaultAttributes),
          selection: request.selection,
        })?.()
        // Only the first key scrolls to the title.
        const withRevealing = context.editSession ? concealTextInput : revealTextInput
        return withoutPointerTarget(changed && withRevealing(changed)) ?? context
      }
      default:
        return context
    }
  }
}

/**
 * Lets undefined through, so that the callers' `??` can still tell that nothing happened.
 */
function withoutPointerTarget(context: EditContext | undefined): EditContext | undefined {
  return context && { ...context, pointerTarget: null }
}
