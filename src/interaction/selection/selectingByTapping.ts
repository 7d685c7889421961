/*
 * Turns presses and taps into a new selection by asking the merged extensions. An extension
 * answers with a function that yields the new context, and it is called at once; no answer leads
 * to a default, which differs between press and tap.
 */
import type { EditContext } from '../../editing/context/editContext'
import { isPointerTargetUnselectable } from '../../editing/context/lockedObjects'
import type { RequestHandler, RequestHandlingOptions } from '../handling/requestHandler'
import { mergeSelectionRequestHandlingExtensions, type SelectionRequestHandlingExtension } from './selectionExtensions'

/**
 * A press selects what is under the pointer, or nothing: the next key would change what was selected before. With Shift
 * or Control it adds or removes, and never clears.
 */
export function makeRequestHandleForChangingSelectionByTapping(
  extensions: readonly SelectionRequestHandlingExtension[],
): RequestHandler {
  const extension = mergeSelectionRequestHandlingExtensions(extensions)
  return (request, context, options) => {
    if (request.kind !== 'reach' && request.kind !== 'tap') return context
    const isModified = request.shift || request.ctrl
    if (isPointerTargetUnselectable(context.pointerTarget, options.lockedObjects)) {
      // On something locked, only a plain press clears the selection.
      return isModified || request.kind === 'tap' ? context : { ...context, selection: null }
    }
    // With a modifier the press has already added or removed the object, and doing so again on the
    // tap would undo it. An unanswered tap keeps the context, unlike an unanswered press.
    if (request.kind === 'tap') return isModified ? context : (extension.selectOnTap?.(context, options)?.() ?? context)
    if (isModified) return extendSelection(extension, request.shift, context, options)
    return extension.selectOnReach?.(context, options)?.() ?? { ...context, selection: null }
  }
}

/** For multi-select mode, in which every tap adds or removes. */
export function makeRequestHandlerForTogglingSelectionByTapping(
  extensions: readonly SelectionRequestHandlingExtension[],
): RequestHandler {
  const extension = mergeSelectionRequestHandlingExtensions(extensions)
  return (request, context, options) =>
    request.kind === 'tap' ? extendSelection(extension, request.shift, context, options) : context
}

function extendSelection(
  { handleSequentialSelection, handleMultiSelection }: SelectionRequestHandlingExtension,
  prefersRun: boolean,
  context: EditContext,
  options: RequestHandlingOptions,
): EditContext {
  const selectRun = prefersRun ? handleSequentialSelection?.(context, options) : null
  // Without a run, Shift acts like Control and toggles the single object.
  return (selectRun ?? handleMultiSelection?.(context, options))?.() ?? context
}
