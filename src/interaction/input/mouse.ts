/*
 * Turns what a mouse does on the viewport into edit, viewport and context menu requests. The
 * handler made by makeMouseFollower() passes each event to press, release, move or leave, and what
 * these do depends on one shared variable, `gesture`, which holds the status and the data that the
 * next step needs. A press leads to "reached"; from there a release leads to a tap or the menu,
 * and a move to dragging or panning. The flags in `sessionState` are raised while a drag or a pan
 * lasts, so each way out of those two has to pass through stopDragging() or stopBrowsing().
 */
import { isPointNear, type Point } from '../../basics/geometry/point'
import type { PointerRequest } from '../../editing/context/editRequest'
import type { ModifierKeys } from '../../toolkit/vocabulary/modifierKeys'
import { type DragRequestEmitter, makeDragRequestEmitter, onWindowBlur } from './dragRequestEmitter'
import type { EventInterpreter, InterpreterContext } from './eventInterpretation'
import { isTriggeredAtTextareaElement, prevent } from './eventListeners'
import { pointerRequestOf, translatedModifierKeysOfEvent } from './pointerRequest'

export interface MouseInterpreterOptions {
  /** A click with the Control key opens the context menu. */
  readonly translatesCtrlClickAsContextMenu?: boolean
  /**
   * Unless this is true, pen events are passed over here.
   */
  readonly translatesPointerTypePenAsPointerTypeMouse?: boolean
}

/** How long a click waits for a second one, in milliseconds. */
export const singleTapDelay = 200
/** How far apart the two clicks of a double click may be on each axis, in pixels. */
export const doubleTapProximity = 2
/** How far a held button must be moved, on one axis, before something is dragged or the view is panned. */
export const browsingProximity = 2
/**
 * Tighter than `browsingProximity`: a Control click that slips farther than this, yet too little
 * to drag, ends as an ordinary tap.
 */
const contextMenuProximity = 1

/**
 * The handler takes whatever is not down, up or move for a leave, so a type added here needs a
 * branch there.
 */
export const listeningEventTypes = ['pointerdown', 'pointermove', 'pointerup', 'pointerleave'] as const

/**
 * `button` names the one button that changed, whereas `buttons` adds up all that are held; the two
 * numberings differ.
 */
const PRIMARY_BUTTON = 0
const SECONDARY_BUTTON = 2
// The values of `buttons`, which is a sum, while that button alone is held.
const PRIMARY_BUTTON_HELD = 1
/**
 * With both held the sum is 1 + 2 = 3, which equals neither constant, so a move out of "reached"
 * then starts nothing.
 */
const SECONDARY_BUTTON_HELD = 2

/**
 * The first click as it was made. A later single or double tap is reported with these keys, even
 * if others are held by then.
 */
interface Tap {
  readonly location: Point
  readonly keys: ModifierKeys
}

/**
 * Location, tap and grabbed element exist only in the statuses that need them, so the status has
 * to be checked before they are read.
 */
type MouseGesture =
  | { readonly status: 'idle' }
  | { readonly status: 'reached'; readonly location: Point; readonly button: number }
  /** A click that may still become a double click; in "reachedAgain" the second press is held. */
  | { readonly status: 'tapped' | 'reachedAgain'; readonly tap: Tap }
  | { readonly status: 'dragging' }
  | { readonly status: 'browsing'; readonly grabbed: EventTarget | null }

export function makeMouseInterpreter(options: MouseInterpreterOptions = {}): EventInterpreter {
  return context => {
    const { viewport, observeEvents, observeWindowLeft, textInputManager } = context
    const dragRequestEmitter = makeDragRequestEmitter<PointerRequest>(context, request =>
      context.onEditRequest?.(request),
    )
    const follow = makeMouseFollower(context, dragRequestEmitter, options)
    const stops = [
      observeEvents(viewport, listeningEventTypes, event => {
        const isMouse =
          event.pointerType === 'mouse' ||
          (event.pointerType === 'pen' && options.translatesPointerTypePenAsPointerTypeMouse === true)
        if (isMouse && !isTriggeredAtTextareaElement(event)) follow(event)
      }),
      observeWindowLeft(() => onWindowBlur(context, { dragRequestEmitter })),
      observeEvents(viewport, ['contextmenu'], prevent),
    ]
    if (textInputManager) {
      // Selecting text inside an edited title is no gesture on the map.
      const keepToTextInput = (event: Event) => {
        if (textInputManager.isActive()) event.stopPropagation()
      }
      // The menu event is in the list because the viewport listens for it separately.
      stops.push(observeEvents(textInputManager.container, [...listeningEventTypes, 'contextmenu'], keepToTextInput))
    }
    return () => {
      dragRequestEmitter.dispose()
      for (const stop of stops) stop()
    }
  }
}

function makeMouseFollower(
  context: InterpreterContext,
  dragRequestEmitter: DragRequestEmitter<PointerRequest>,
  { translatesCtrlClickAsContextMenu = false }: MouseInterpreterOptions,
): (event: PointerEvent) => void {
  const { sessionState, scrollingManager, onViewportRequest } = context
  let gesture: MouseGesture = { status: 'idle' }

  function emit(kind: PointerRequest['kind'], event: PointerEvent, location: Point, keys?: ModifierKeys): void {
    context.onEditRequest?.(pointerRequestOf(kind, event, location, keys))
  }

  function press(event: PointerEvent, location: Point): void {
    const { button } = event
    // A second press near the first sends no new "aim" or "reach". One farther off first settles
    // the waiting click, so that its "singleTap" precedes the requests of the new press. With a
    // limit of 2, a click at (100, 100) followed by one at (110, 100) makes two single taps.
    if (gesture.status === 'tapped') {
      if (button === PRIMARY_BUTTON && isPointNear(location, gesture.tap.location, doubleTapProximity)) {
        gesture = { status: 'reachedAgain', tap: gesture.tap }
        return
      }
      if (button === PRIMARY_BUTTON) emit('singleTap', event, gesture.tap.location, gesture.tap.keys)
    } else {
      abandonGesture()
    }
    if (button !== PRIMARY_BUTTON && button !== SECONDARY_BUTTON) return
    if (button === PRIMARY_BUTTON) {
      // Where Control asks for the menu, it is reported as not held, so the press doesn't count as
      // a chord.
      const keys = translatedModifierKeysOfEvent(event, translatesCtrlClickAsContextMenu)
      emit('aim', event, location, keys)
      emit('reach', event, location, keys)
    }
    context.onContextMenu?.(null)
    gesture = { status: 'reached', location, button }
  }

  /** While a button is held, further ones cause no press: the release got lost, most likely outside the page. */
  function abandonGesture(): void {
    if (gesture.status === 'dragging') {
      stopDragging()
      // There is no "drop", because the place of the lost release is unknown.
      context.onEditRequest?.({ kind: 'dragEnd' })
    } else if (gesture.status === 'browsing') {
      stopBrowsing(gesture.grabbed)
    }
    gesture = { status: 'idle' }
  }

  function release(event: PointerEvent, location: Point): void {
    const { button } = event
    const isSecondary = button === SECONDARY_BUTTON
    // This comes before the check of the button: the browser sends one pointerup, when the last
    // button goes up, and that needn't be the button that began the drag.
    if (gesture.status === 'dragging') {
      // Stopping first means that no repeated drag request can follow the "drop", and that its
      // receiver finds `duringDragging` lowered.
      stopDragging()
      emit('drop', event, location)
      gesture = { status: 'idle' }
    } else if (button !== PRIMARY_BUTTON && !isSecondary) {
      return
    } else if (gesture.status === 'browsing') {
      stopBrowsing(gesture.grabbed)
    } else if (gesture.status === 'reached') {
      if (isSecondary || gesture.button === SECONDARY_BUTTON) {
        // The press of the secondary button sent no "reach", so it is made up for here, ahead of
        // the menu.
        emit('reach', event, location)
        context.schedule(() => context.onContextMenu?.(location))
        gesture = { status: 'idle' }
      } else if (
        translatesCtrlClickAsContextMenu &&
        event.ctrlKey &&
        isPointNear(location, gesture.location, contextMenuProximity)
      ) {
        context.onContextMenu?.(location)
        gesture = { status: 'idle' }
      } else {
        tap(event, location)
      }
    } else if (gesture.status === 'reachedAgain' && !isSecondary) {
      // Kept in a constant, since tap() replaces the gesture that holds it.
      const first = gesture.tap
      if (isPointNear(location, first.location, doubleTapProximity)) {
        emit('doubleTap', event, location, first.keys)
        gesture = { status: 'idle' }
      } else {
        emit('singleTap', event, first.location, first.keys)
        tap(event, location)
        emit('aim', event, location)
      }
    }
  }

  // Sends "tap" at once and "singleTap" when no second click has come in time. If the second press
  // comes nearby after 150 ms, the status is "reachedAgain" when the timer fires at 200 ms, and
  // only the release decides what is sent.
  function tap(event: PointerEvent, location: Point): void {
    const own: Tap = { location, keys: translatedModifierKeysOfEvent(event) }
    gesture = { status: 'tapped', tap: own }
    emit('tap', event, location, own.keys)
    context.schedule(() => {
      // Compares the object, not its place: the timer of an earlier click must not end a later
      // one. If one click is settled early and another follows at 150 ms, the first timer finds a
      // foreign tap at 200 ms and returns.
      if (gesture.status !== 'tapped' || gesture.tap !== own) return
      emit('singleTap', event, location, own.keys)
      gesture = { status: 'idle' }
    }, singleTapDelay)
  }

  function move(event: PointerEvent, location: Point): void {
    switch (gesture.status) {
      case 'idle':
        emit('aim', event, location)
        break
      case 'reached': {
        if (isPointNear(location, gesture.location, browsingProximity)) return
        // The secondary button pans in either dragging mode, the primary one only in the mode
        // "viewport".
        const isPanning =
          event.buttons === SECONDARY_BUTTON_HELD ||
          (event.buttons === PRIMARY_BUTTON_HELD && context.getDraggingMode() === 'viewport')
        if (isPanning && !sessionState.duringBrowsing) {
          startBrowsing(event, location)
        } else if (event.buttons === PRIMARY_BUTTON_HELD && !sessionState.duringDragging) {
          capturePointer(event)
          // Lifts at the place of the press, as the pointer may have left the pressed element by
          // now.
          startDragging(event, gesture.location)
        }
        break
      }
      case 'tapped':
        // A pointer that moves away can't complete a double click, so the wait is cut short.
        if (isPointNear(location, gesture.tap.location, doubleTapProximity)) return
        emit('singleTap', event, gesture.tap.location, gesture.tap.keys)
        emit('aim', event, location)
        gesture = { status: 'idle' }
        break
      case 'reachedAgain':
        // Tests one bit, so a further held button does no harm: 3 & 1 is 1.
        if ((event.buttons & PRIMARY_BUTTON_HELD) === 0 || sessionState.duringDragging) return
        if (!isPointNear(location, gesture.tap.location, browsingProximity)) startDragging(event, gesture.tap.location)
        break
      case 'browsing':
        if ((event.buttons & (PRIMARY_BUTTON_HELD | SECONDARY_BUTTON_HELD)) === 0) return
        onViewportRequest({ kind: 'changeViewportGesture', pointerLocation: location, magnifyingScale: 1 })
        break
      case 'dragging': {
        const request = pointerRequestOf('drag', event, location)
        // The emitter gets the newest request before it begins to listen, and listens once per
        // drag.
        dragRequestEmitter.renewRequest(request)
        if (!dragRequestEmitter.isActive()) dragRequestEmitter.listen()
        context.onEditRequest?.(request)
        context.startReveal(location)
      }
    }
  }

  // Leaving ends a pan but not a drag: the status stays "dragging", and moves go on as drags when
  // the pointer returns.
  function leave(): void {
    if (gesture.status === 'browsing') stopBrowsing(gesture.grabbed)
    else context.onEditRequest?.({ kind: gesture.status === 'dragging' ? 'dragOut' : 'aimOut' })
  }

  function startDragging(event: PointerEvent, from: Point): void {
    sessionState.duringDragging = true
    emit('lift', event, from)
    gesture = { status: 'dragging' }
  }

  function stopDragging(): void {
    sessionState.duringDragging = false
    dragRequestEmitter.dispose()
    context.stopReveal()
  }

  function startBrowsing(event: PointerEvent, location: Point): void {
    capturePointer(event)
    sessionState.duringBrowsing = true
    context.onEditRequest?.({ kind: 'aimOut' })
    // Has to precede the start of the gesture, since it may report a corrected viewport location
    // from which the gesture then counts.
    scrollingManager.suspend()
    // Starts from the present place and not from that of the press, so the view doesn't jump by
    // the distance already moved.
    onViewportRequest({ kind: 'startViewportGesture', pointerLocation: location })
    onViewportRequest({ kind: 'changeViewportGesture', pointerLocation: location, magnifyingScale: 1 })
    setCursor(event.target, 'grabbing')
    gesture = { status: 'browsing', grabbed: event.target }
  }

  function stopBrowsing(grabbed: EventTarget | null): void {
    gesture = { status: 'idle' }
    onViewportRequest({ kind: 'endViewportGesture' })
    sessionState.duringBrowsing = false
    // An empty value removes the inline style, and the style sheets decide about the cursor again.
    setCursor(grabbed, '')
  }

  return event => {
    const location = context.locationOfEvent(event)
    if (event.type === 'pointerdown') press(event, location)
    else if (event.type === 'pointerup') release(event, location)
    else if (event.type === 'pointermove') move(event, location)
    else leave()
  }
}

/** The release is heard outside the page too. The browser ends the capture by itself. */
function capturePointer({ target, pointerId }: PointerEvent): void {
  try {
    if (target instanceof Element) target.setPointerCapture(pointerId)
  } catch {
    // Events that the host makes up belong to no pointer that the browser knows.
  }
}

function setCursor(target: EventTarget | null, cursor: string): void {
  if (target instanceof HTMLElement || target instanceof SVGElement) target.style.cursor = cursor
}
