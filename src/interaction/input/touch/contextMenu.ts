/*
 * Waits for the "contextMenu" action of a long press and opens the menu at the release, unless a
 * drag, a pan, a pinch or a reset has disarmed it before.
 */
import { pointerRequestOf } from '../pointerRequest'
import type { TrackedPointer } from './pointerTracker'
import type { GestureRecognizer, TouchContext } from './touch'

/** A long press that is released in its place opens the menu, where there is one. */
export function makeContextMenuRecognizer({ context, tracker, emit }: TouchContext): GestureRecognizer {
  let isArmed = false
  let pressed: TrackedPointer | null = null

  tracker.listenPointerAction('contextMenu', () => {
    isArmed = true
  })
  for (const action of ['drag', 'browseDrag', 'pinchStart', 'reset'] as const) {
    tracker.listenPointerAction(action, () => {
      isArmed = false
      pressed = null
    })
  }

  return event => {
    if (event.type === 'pointerdown') {
      pressed = tracker.getPointerByEvent(event)
    } else if (event.type === 'pointerup' && isArmed && pressed && context.onContextMenu) {
      // Has to be read before the reset, whose listener above clears `pressed`. The reset also
      // ends a lift, so "dragEnd" goes out ahead of "aim" and "reach".
      const { location } = pressed
      tracker.publishPointerAction('reset')
      emit(pointerRequestOf('aim', event, location))
      emit(pointerRequestOf('reach', event, location))
      context.onContextMenu(location)
    }
  }
}
