import type { ItemsRequest, PointerRequest } from '../../editing/context/editRequest'
import type { InterpreterContext } from './eventInterpretation'
import { translatedModifierKeysOfEvent } from './pointerRequest'

/** Repeats the last drag when the view moves under the resting pointer, or when a modifier key changes its meaning. */
export interface DragRequestEmitter<Request> {
  renewRequest(request: Request): void
  isActive(): boolean
  listen(): void
  dispose(): void
}

export function makeDragRequestEmitter<Request extends PointerRequest | ItemsRequest>(
  { window, observeEvents, observeViewportChange }: InterpreterContext,
  emit: (request: Request) => void,
): DragRequestEmitter<Request> {
  let latest: Request | null = null
  let stops: (() => void)[] = []
  return {
    renewRequest(request) {
      latest = request
    },
    isActive: () => stops.length > 0,
    listen() {
      stops = [
        observeEvents(window, ['keyup', 'keydown'], event => {
          if (latest) emit({ ...latest, ...translatedModifierKeysOfEvent(event) })
        }),
        observeViewportChange(() => {
          if (latest) emit(latest)
        }),
      ]
    },
    dispose() {
      for (const stop of stops.splice(0)) stop()
    },
  }
}

/** A window without focus hears no release: whatever moves the view by itself ends. */
export function onWindowBlur(
  { onViewportRequest, stopReveal }: InterpreterContext,
  { dragRequestEmitter }: { readonly dragRequestEmitter: { dispose(): void } },
): void {
  onViewportRequest({ kind: 'endViewportGesture' })
  dragRequestEmitter.dispose()
  stopReveal()
}
