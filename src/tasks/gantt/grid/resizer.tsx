/*
 * Turns a drag of the handle into widths for its owner, who keeps the width and passes it back as
 * a prop. A press puts the listeners on the window, so the drag goes on when the pointer leaves
 * the handle. A release, a cancelled pointer, a move without a button or an unmount ends it
 * through endDrag.
 */
import { useLayoutEffect, useRef } from 'preact/hooks'
import { throttle } from '../../../toolkit/async/throttle'
import { isAfterRelease, listen, MOVE_THROTTLE_MS } from '../pointer/domEvents'
import { type Stop, stopAll } from '../state/observable'

interface ResizerProps {
  readonly width: number
  readonly minWidth: number
  readonly maxWidth: number
  readonly onChange: (width: number) => void
}

/** The handle along the grid's right edge. Beyond the bounds the width stays what it last was. */
export function Resizer({ width, minWidth, maxWidth, onChange }: ResizerProps) {
  const stopDrag = useRef<Stop | null>(null)
  useLayoutEffect(() => endDrag, [])

  function beginDrag({ clientX: startX }: MouseEvent): void {
    // Drops the listeners of a drag still running, whose stop function would otherwise be
    // overwritten.
    endDrag()
    const handleMove = throttle((event: MouseEvent) => {
      if (isAfterRelease(event)) {
        endDrag()
        return
      }
      // Both width and startX date from the press, so rounding doesn't add up: 300 wide, pressed
      // at 310 and moved to 350 gives 340.
      const wanted = width + event.clientX - startX
      if (wanted >= minWidth && wanted <= maxWidth) onChange(wanted)
    }, MOVE_THROTTLE_MS)
    document.body.style.cursor = 'ew-resize'
    stopDrag.current = stopAll(
      listen(window, 'mousemove', handleMove),
      listen(window, 'mouseup', endDrag),
      listen(window, 'pointercancel', endDrag),
      handleMove.cancel,
    )
  }

  function endDrag(): void {
    if (!stopDrag.current) return
    stopDrag.current()
    stopDrag.current = null
    document.body.style.cursor = 'default'
  }

  return <div class="gantt-resizer" onPointerDown={beginDrag} />
}
