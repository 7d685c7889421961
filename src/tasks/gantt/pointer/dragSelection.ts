import type { Point } from '../../../basics/geometry/point'
import { throttle } from '../../../toolkit/async/throttle'
import { type Stop, stopAll } from '../state/observable'
import { closestTo, hasCommandKey, isAfterRelease, listen } from './domEvents'

const THROTTLE_MS = 16

/** A press that has moved less than this, in pixels, is a click. */
const MIN_SELECTION_SIZE = 5

export interface DragSelectionOptions {
  readonly container: HTMLElement
  readonly selector: string
  readonly idAttribute: string
  readonly getSelectedIdsBeforeDrag: () => readonly string[]
  readonly onSelect: (ids: readonly string[]) => void
  /** False comes a task after the release, so that the click of that release still finds the drag running. */
  readonly onDragStateChange: (isDragging: boolean) => void
}

interface Drag {
  readonly origin: Point
  readonly startId: string | null
  /** The selection in which the band flips what it touches; empty when the band replaces it. */
  readonly base: ReadonlySet<string>
  readonly candidates: readonly Element[]
  band: DOMRect | null
  /** Null until there was a first report, which may be of an empty set. */
  reported: ReadonlySet<string> | null
}

/** Selects the elements that a rubber band touches, which begins on one of them. With Ctrl or Meta it flips them. */
export function useDragSelection(options: DragSelectionOptions): Stop {
  const { container, selector, idAttribute, onSelect, onDragStateChange } = options
  let drag: Drag | null = null
  const detectSoon = throttle(detectSelectedElements, THROTTLE_MS)

  function handlePress(event: MouseEvent): void {
    const pressed = closestTo(event, selector)
    if (!pressed) return
    detectSoon.cancel(false)
    drag = {
      origin: { x: event.clientX, y: event.clientY },
      startId: pressed.getAttribute(idAttribute),
      base: new Set(hasCommandKey(event) ? options.getSelectedIdsBeforeDrag() : []),
      candidates: [...container.querySelectorAll(selector)],
      band: null,
      reported: null,
    }
    event.preventDefault()
    event.stopPropagation()
  }

  function handleMove(event: MouseEvent): void {
    if (!drag) return
    if (isAfterRelease(event)) {
      handleRelease()
      return
    }
    const { clientX, clientY } = event
    const { x, y } = drag.origin
    const band = new DOMRect(x, y, clientX - x, clientY - y)
    if (!drag.band) {
      if (Math.max(Math.abs(band.width), Math.abs(band.height)) < MIN_SELECTION_SIZE) return
      onDragStateChange(true)
    }
    drag.band = band
    detectSoon()
  }

  function detectSelectedElements(): void {
    if (!drag?.band) return
    const { band, base, candidates, startId } = drag
    const touched = candidates.filter(
      each => each.isConnected && isRectIntersecting(each.getBoundingClientRect(), band),
    )
    const selected = new Set(base)
    for (const id of new Set([...touched.map(each => each.getAttribute(idAttribute)), startId])) {
      if (id && !selected.delete(id)) selected.add(id)
    }
    if (drag.reported && areSetsEqual(selected, drag.reported)) return
    drag.reported = selected
    onSelect([...selected])
  }

  function handleRelease(): void {
    detectSelectedElements()
    cleanup()
  }

  function cleanup(): void {
    drag = null
    detectSoon.cancel(false)
    setTimeout(() => onDragStateChange(false))
  }

  return stopAll(
    listen(container, 'mousedown', handlePress),
    listen(document, 'mousemove', handleMove),
    listen(document, 'mouseup', handleRelease),
    listen(document, 'visibilitychange', () => {
      if (drag && document.hidden) cleanup()
    }),
    cleanup,
  )
}

/** Also true for a band without width, as a straight drag makes. */
const isRectIntersecting = (a: DOMRect, b: DOMRect) =>
  a.left < b.right && a.right > b.left && a.top < b.bottom && a.bottom > b.top

const areSetsEqual = (a: ReadonlySet<string>, b: ReadonlySet<string>) =>
  a.size === b.size && [...a].every(id => b.has(id))
