import { type EditContext, isCommitted } from '../../editing/context/editContext'
import type { ExecutorFactory, ExecutorOptions } from '../../editing/context/executor'
import { hasRemovedLocked } from '../../editing/context/lockedObjects'
import { isRunningDrag } from '../../interaction/handling/dragGesture'
import { fernwingLang } from '../../themes/texts/languages'
import { $lockedObjects, $sheetCommand, currentEditor, requireEditor } from '../pageState'
import { getViewerTranslator } from '../providers/viewerTranslator'
import {
  getSheetStateValue,
  type SheetState,
  type SheetStateValue,
  updatePartialSheetState,
} from '../sheets/sheetState'

/** A command as the editor runs it. One that only tells the host something, or does its work later, answers nothing. */
// biome-ignore lint/suspicious/noConfusingVoidType: a function without a result must fit.
export type Action = (value: SheetStateValue, options: ExecutorOptions) => (() => EditContext | void) | null

/** What every command is told about the page. */
export function executorOptionsFor({ sheetFigure }: Pick<SheetStateValue, 'sheetFigure'>): ExecutorOptions {
  return { sheetFigure, $T: getViewerTranslator(), language: fernwingLang, lockedObjects: $lockedObjects.value }
}

/** Runs a command on the shown sheet, and takes over what it answers. False when it doesn't apply. */
export function execActionFrom(action: Action): boolean {
  const state = requireEditor().getCurrentSheetState()
  // An edit that has reached the sheet is over for the next command, even if the layout doesn't show it yet.
  if (isCommitted(state.$editSession.value)) state.$editSession.next(null)
  const value = getSheetStateValue(state)
  const execute = action(value, executorOptionsFor(value))
  const result = execute?.()
  if (result) takeOverEdit(state, value, result)
  if (execute) $sheetCommand.next()
  return execute !== null
}

/** The same for a command that takes a payload, or options of its own. */
export function execWithPayload<Payload, Options = unknown>(
  factory: ExecutorFactory<Payload, Options>,
  payload: NoInfer<Payload>,
  ...[options]: Partial<Options> extends Options ? [options?: NoInfer<Options>] : [options: NoInfer<Options>]
): void {
  execActionFrom((value, runOptions) => {
    const execute = factory(value, { ...runOptions, ...(options as Options) })
    return () => execute?.(payload) ?? value
  })
}

/**
 * Takes over what an edit answers, unless that would take away what a colleague is working on. What was typed into a title
 * that it has ended is an undo step apart.
 */
export function takeOverEdit(state: SheetState, before: EditContext, answer: EditContext): void {
  // An open title takes some commands by itself, and has moved its session on by now.
  if (answer === before) return
  if (hasRemovedLocked(before.sheet, answer.sheet, $lockedObjects.value)) {
    if (isRunningDrag(before.editSession)) state.$editSession.next(null)
    return
  }
  const { sheet, typedSheet } = answer
  if (typedSheet && typedSheet !== sheet) {
    state.$sheet.next(typedSheet)
    currentEditor()?.endTypedStep()
  }
  updatePartialSheetState(state, answer)
  if (typedSheet === sheet) currentEditor()?.endTypedStep()
}
