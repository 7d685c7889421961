/*
 * Mounts a viewport on the page, runs one interpreter on it under a fake clock and plays steps
 * against it as DOM events. Requests collect in one array that play empties, so a caller gets what
 * has come since the last call. Options of the caller replace the defaults, receivers included:
 * with another onEditRequest, edits no longer reach that array. The cleanup is tied to the running
 * test, so startInput has to be called inside one.
 */
import { onTestFinished, vi } from 'vitest'
import type { Point } from '../../basics/geometry/point'
import type { EditRequest, ViewportRequest } from '../../editing/context/editRequest'
import { makeEventHub } from './eventHub'
import { type EventInterpreter, type InterpretationOptions, startInterpretingEvents } from './eventInterpretation'

// Feeds interpreters with events and writes down what they make of them, one short line a request.

/** Times are in milliseconds, positions in pixels of the viewport; `finger` tells several ones apart. */
export type InputStep =
  | readonly [kind: 'down' | 'move' | 'up', x: number, y: number, details?: PointerDetails]
  | readonly [kind: 'leave' | 'cancel' | 'blur']
  | readonly [kind: 'wait', time: number]

type PointerDetails = Partial<Pick<PointerEventInit, 'button' | 'buttons' | 'shiftKey' | 'ctrlKey'>> & {
  readonly finger?: number
}

/**
 * With the viewport away from the window's corner, mixed-up coordinates show in the results: a
 * step at 10,20 is dispatched with clientX 40 and clientY 70.
 */
const VIEWPORT_LEFT = 30
const VIEWPORT_TOP = 50

export function startInput(
  interpreter: EventInterpreter,
  { pointerType = 'mouse', ...options }: Partial<InterpretationOptions> & { readonly pointerType?: string } = {},
) {
  // Time stands still until a wait step moves it. The clock of performance is faked too, because
  // pointer events are stamped with it.
  vi.useFakeTimers({
    toFake: ['setTimeout', 'clearTimeout', 'requestAnimationFrame', 'cancelAnimationFrame', 'performance'],
  })
  const viewport = document.createElement('div')
  Object.assign(viewport.style, {
    position: 'fixed',
    left: `${VIEWPORT_LEFT}px`,
    top: `${VIEWPORT_TOP}px`,
    width: '300px',
    height: '200px',
  })
  document.body.append(viewport)

  const requests: string[] = []
  const viewportChanges = makeEventHub()
  const stop = startInterpretingEvents(viewport, {
    eventInterpreters: [interpreter],
    scrollingManager: { scrollTo: () => undefined, suspend: () => undefined, followScroll: () => undefined },
    getDraggingMode: () => 'default',
    observeViewportChange: viewportChanges.subscribe,
    onEditRequest: request => requests.push(lineOf(request)),
    onViewportRequest: request => requests.push(lineOf(request)),
    // A null location, which closes a menu, leaves no line.
    onContextMenu: location => location && requests.push(`menu ${location.x},${location.y}`),
    ...options,
  })

  onTestFinished(() => {
    // Interpretation ends before the real timers return, so that the fake clock clears the timers
    // it has given out.
    stop()
    viewport.remove()
    vi.useRealTimers()
  })

  function pointer(type: string, x: number, y: number, { finger = 1, ...details }: PointerDetails = {}): void {
    const event = new PointerEvent(type, {
      pointerType,
      pointerId: finger,
      isPrimary: finger === 1,
      clientX: x + VIEWPORT_LEFT,
      clientY: y + VIEWPORT_TOP,
      bubbles: true,
      cancelable: true,
      ...details,
    })
    // The browser stamps events with real time. This own property follows the fake clock instead,
    // so a wait of 400 between two steps lies between their stamps as well.
    Object.defineProperty(event, 'timeStamp', { value: performance.now() })
    viewport.dispatchEvent(event)
  }

  function play(step: InputStep): void {
    switch (step[0]) {
      case 'wait':
        vi.advanceTimersByTime(step[1])
        break
      case 'blur':
        window.dispatchEvent(new Event('blur'))
        break
      case 'leave':
      case 'cancel':
        pointer(`pointer${step[0]}`, 0, 0)
        break
      case 'move':
        // A move holds the primary button unless the step's details say otherwise.
        pointer('pointermove', step[1], step[2], { buttons: 1, ...step[3] })
        break
      default:
        pointer(`pointer${step[0]}`, step[1], step[2], step[3])
        // A finger that is lifted is over nothing any more.
        if (step[0] === 'up' && pointerType === 'touch') pointer('pointerleave', step[1], step[2], step[3])
    }
  }

  return {
    viewport,
    changeViewport: viewportChanges.publish,
    /** Answers the requests that the steps have led to. */
    play(...steps: readonly InputStep[]): string[] {
      for (const step of steps) play(step)
      return requests.splice(0)
    },
    stop,
  }
}

/**
 * Parts that don't apply are false or null and fall out. A reveal of an area at 5,7 becomes
 * "reveal 5,7", and "endViewportGesture" becomes "end".
 */
export function lineOf(request: EditRequest | ViewportRequest): string {
  const place = placeOf(request)
  return [
    request.kind.replace('ViewportGesture', ''),
    place && `${rounded(place.x)},${rounded(place.y)}`,
    'magnifyingScale' in request && request.magnifyingScale !== 1 && `x${rounded(request.magnifyingScale)}`,
    'shift' in request && request.shift && 'shift',
    'ctrl' in request && request.ctrl && 'ctrl',
  ]
    .filter(Boolean)
    .join(' ')
}

function placeOf(request: EditRequest | ViewportRequest): Point | null {
  if ('x' in request) return request
  if ('pointerLocation' in request) return request.pointerLocation
  if ('viewportArea' in request) return request.viewportArea
  return 'viewportLocation' in request ? request.viewportLocation : null
}

/**
 * Two decimals hide floating-point noise: 0.30000000000000004 gives 0.3.
 */
const rounded = (value: number) => Math.round(value * 100) / 100
