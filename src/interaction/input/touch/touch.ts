import type { EditRequest, PointerRequest } from '../../../editing/context/editRequest'
import { type DragRequestEmitter, makeDragRequestEmitter } from '../dragRequestEmitter'
import type { EventInterpreter, InterpreterContext } from '../eventInterpretation'
import { isTriggeredAtTextareaElement, prevent } from '../eventListeners'
import { makeContextMenuRecognizer } from './contextMenu'
import { makeDragRecognizer } from './drag'
import { makePanRecognizer } from './pan'
import { makePinchRecognizer } from './pinch'
import { makePointerTracker, type PointerTracker } from './pointerTracker'
import { makeTapRecognizer } from './tap'

export type TouchGesture = 'tap' | 'doubleTap' | 'drag' | 'pan' | 'pinch' | 'contextMenu'

export interface TouchInterpreterOptions {
  readonly disabledGestures?: readonly TouchGesture[]
  /** Whether a press drags at once what it is on. By default it has to be held first. */
  canPerformQuickLifting?(): boolean
  /** In milliseconds. */
  readonly longPressDelay?: number
  /** How far, on each axis, a finger may stray while it is held, and from where on it drags; in pixels. */
  readonly dragProximity?: number
  /** Leaves pens to the interpreter of the mouse. */
  readonly translatesPointerTypePenAsPointerTypeMouse?: boolean
}

/** What the recognizers of one viewport share. */
export interface TouchContext {
  readonly context: InterpreterContext
  readonly tracker: PointerTracker
  readonly dragRequestEmitter: DragRequestEmitter<PointerRequest>
  emit(request: EditRequest): void
}

export type GestureRecognizer = (event: PointerEvent) => void

/** Fingers and pens: taps, drags after a long press, panning with inertia, and zooming with two fingers. */
export function makeTouchInterpreter(options: TouchInterpreterOptions = {}): EventInterpreter {
  return context => {
    const { viewport, observeEvents, observeWindowLeft } = context
    const emit = (request: EditRequest) => context.onEditRequest?.(request)
    const tracker = makePointerTracker(context.locationOfEvent)
    const dragRequestEmitter = makeDragRequestEmitter<PointerRequest>(context, emit)
    tracker.listenPointerAction('reset', dragRequestEmitter.dispose)

    const shared: TouchContext = { context, tracker, dragRequestEmitter, emit }
    const isEnabled = (gesture: TouchGesture) => !options.disabledGestures?.includes(gesture)
    // The order counts: each recognizer sees what the ones before it have made of the same event.
    const recognizers: GestureRecognizer[] = []
    if (isEnabled('tap')) recognizers.push(makeTapRecognizer(shared, isEnabled('doubleTap')))
    if (isEnabled('drag')) recognizers.push(makeDragRecognizer(shared, options))
    if (isEnabled('pinch')) recognizers.push(makePinchRecognizer(shared))
    const pan = isEnabled('pan') ? makePanRecognizer(shared) : null
    if (pan) recognizers.push(pan.recognize)
    if (isEnabled('contextMenu')) recognizers.push(makeContextMenuRecognizer(shared))

    viewport.style.touchAction = 'none'
    const stops = [
      observeEvents(viewport, ['pointerdown', 'pointermove', 'pointerup', 'pointerleave', 'pointercancel'], event => {
        const isTouch =
          event.pointerType === 'touch' ||
          (event.pointerType === 'pen' && !options.translatesPointerTypePenAsPointerTypeMouse)
        if (!isTouch || isTriggeredAtTextareaElement(event)) return
        tracker.trackPointerBy(event)
        for (const recognize of recognizers) recognize(event)
      }),
      observeWindowLeft(tracker.resetPointers),
      observeEvents(viewport, ['touchcancel'], tracker.resetPointers),
      observeEvents(viewport, ['contextmenu'], prevent),
    ]
    return () => {
      pan?.stopGliding()
      dragRequestEmitter.dispose()
      for (const stop of stops) stop()
    }
  }
}
