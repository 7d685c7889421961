import type { Point } from '../../basics/geometry/point'
import type { EditRequest, ViewportRequest } from '../../editing/context/editRequest'
import type { TextInputManager } from '../text/textInputManager'
import { type AutoRevealer, makeAutoRevealer } from './autoRevealer'
import { makeDefaultEventInterpreters } from './defaultInterpreters'
import { makeEventListenerBinder, type ObserveEvents } from './eventListeners'
import type { ScrollingManager } from './scrollingManager'

/** Starts to read events and answers what ends it. */
export type EventInterpreter = (context: InterpreterContext) => () => void

/** What a held primary button or a long press moves: the thing under the pointer, or the whole view. */
export type DraggingMode = 'default' | 'viewport'

/** Where keys go: into a title that is edited, to the map, or elsewhere. */
export type FocusState = 'textInput' | 'canvas' | 'none'

export interface InterpretationOptions {
  readonly eventInterpreters?: readonly EventInterpreter[]
  readonly scrollingManager: ScrollingManager
  readonly textInputManager?: TextInputManager
  /** The wheel scrolls sideways while Shift is held. */
  readonly shouldShiftKeyFlipScrollDirection?: boolean
  getDraggingMode(): DraggingMode
  /** Tells of every change of the viewport metrics. */
  observeViewportChange(listener: () => void): () => void
  onViewportRequest(request: ViewportRequest): void
  /** Positions are in viewport coordinates. */
  onEditRequest?(request: EditRequest): void
  /** Where to open a menu; null closes an open one. */
  onContextMenu?(location: Point | null): void
  onFocusChange?(state: FocusState): void
  /** Sees each event before its interpreter does. */
  debugOriginalEvent?(event: Event): void
}

/** What the interpreters of one viewport share. */
export type InterpreterContext = Omit<InterpretationOptions, 'eventInterpreters' | 'debugOriginalEvent'> &
  AutoRevealer & {
    readonly viewport: HTMLElement
    readonly window: Window
    readonly sessionState: InterpreterSessionState
    readonly observeEvents: ObserveEvents
    /**
     * Tells when somebody has gone to another window, so that the release of a pointer may stay unheard. A framed page
     * can take the focus from the window as well, but not the pointers.
     */
    observeWindowLeft(listener: () => void): () => void
    /** Relative to the viewport's top-left corner, in pixels. */
    locationOfEvent(event: MouseEvent): Point
    /** Runs the callback later, unless the interpretation has ended by then. The delay is in milliseconds. */
    schedule(callback: () => void, delay?: number): void
  }

/** By these flags the interpreters stay out of each other's way. */
export interface InterpreterSessionState {
  /** Something on the sheet, or an item from outside, is being dragged. */
  duringDragging: boolean
  /** The view is being panned or zoomed. */
  duringBrowsing: boolean
}

/** Turns the input events of a viewport into requests. Answers what ends it. */
export function startInterpretingEvents(
  viewport: HTMLElement,
  { eventInterpreters = makeDefaultEventInterpreters(), debugOriginalEvent, ...receivers }: InterpretationOptions,
): () => void {
  const window = viewport.ownerDocument.defaultView
  if (!window) throw new Error('The viewport belongs to no window')
  const revealer = makeAutoRevealer(window, receivers.onViewportRequest)
  const timers = new Set<number>()
  const observeEvents = makeEventListenerBinder(debugOriginalEvent)
  const context: InterpreterContext = {
    ...receivers,
    ...revealer,
    viewport,
    window,
    sessionState: { duringDragging: false, duringBrowsing: false },
    observeEvents,
    observeWindowLeft: listener =>
      observeEvents(window, ['blur'], () => {
        if (!window.document.activeElement?.matches('iframe')) listener()
      }),
    locationOfEvent({ clientX, clientY }) {
      const { left, top } = viewport.getBoundingClientRect()
      return { x: clientX - left, y: clientY - top }
    },
    schedule(callback, delay = 0) {
      const timer = window.setTimeout(() => {
        timers.delete(timer)
        callback()
      }, delay)
      timers.add(timer)
    },
  }
  const stops = eventInterpreters.map(interpret => interpret(context))
  return () => {
    revealer.stopReveal()
    for (const stop of stops.splice(0)) stop()
    for (const timer of timers) window.clearTimeout(timer)
    timers.clear()
  }
}
