import { TextInputEventType } from '../../text/textInputManager'
import type { FocusState, InterpreterContext } from '../eventInterpretation'

/** The focus often passes through another element on its way. In milliseconds. */
const REPORT_DELAY = 10

/** Moves the focus between the canvas and the text input as edits begin and end, and reports it. Answers the stops. */
export function followFocus(context: InterpreterContext, staysOnCanvas: boolean): (() => void)[] {
  const { viewport, observeEvents, textInputManager, schedule } = context
  let hasInputFocus = false
  let hasCanvasFocus = false
  let isReportDue = false

  function focusState(): FocusState {
    if (hasInputFocus && textInputManager?.isActive()) return 'textInput'
    return hasInputFocus || hasCanvasFocus ? 'canvas' : 'none'
  }

  function report(): void {
    if (isReportDue) return
    isReportDue = true
    schedule(() => {
      isReportDue = false
      context.onFocusChange?.(focusState())
    }, REPORT_DELAY)
  }

  const stops = [
    observeEvents(viewport, ['focusin', 'focusout'], report),
    observeEvents(viewport, ['focus', 'blur'], ({ type }) => {
      hasCanvasFocus = type === 'focus'
      report()
      if (!hasCanvasFocus || staysOnCanvas) return
      schedule(() => {
        if (textInputManager?.hasInputTarget()) textInputManager.focus()
      })
    }),
  ]
  if (!textInputManager) return stops

  const { container } = textInputManager
  const { Activate, Deactivate, Focus, Blur } = TextInputEventType
  let isJustActivated = false
  return [
    ...stops,
    observeEvents(container, ['focus', Focus, 'blur', Blur], ({ type }) => {
      hasInputFocus = type === 'focus' || type === Focus
      report()
    }),
    observeEvents(container, [Activate], () => {
      isJustActivated = true
      textInputManager.focus()
      report()
    }),
    observeEvents(container, [Deactivate], () => {
      isJustActivated = false
      if (!staysOnCanvas && textInputManager.hasInputTarget()) textInputManager.focus()
      // This comes with every change of the selection, also while the person is in another sheet or in the host.
      else if (container.ownerDocument.activeElement === container) viewport.focus({ preventScroll: true })
      report()
    }),
    // After a tap the browser makes up a press of the mouse, which would take the focus or the selection from the
    // input that this very tap has opened.
    observeEvents(viewport, ['mousedown'], event => isJustActivated && event.preventDefault(), { capture: true }),
    observeEvents(
      viewport,
      ['pointerdown'],
      () => {
        isJustActivated = false
      },
      { capture: true },
    ),
  ]
}
