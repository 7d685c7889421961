import { type ComponentChildren, render } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import { listen } from '../pointer/domEvents'
import { stopAll } from '../state/observable'
import { calculatePopoverStyle, type Placement, type PopoverStyle } from './placement'

export interface PopoverOptions {
  readonly placement?: Placement
  /** The gap to the anchor, in pixels. */
  readonly offset?: number
  /** The layer that it opens in, or a selector for it; else the body. */
  readonly teleportTo?: Element | string
  /** Wins over the computed place. */
  readonly popoverStyle?: Partial<PopoverStyle>
}

export interface PopoverHandle {
  /** Answers what the content selects, or null when the popover is cancelled. */
  open<Value>(anchor: Element, content: (select: (value: Value) => void) => ComponentChildren): Promise<Value | null>
  /** Cancels the one that is open. */
  close(): void
}

/** Opens a panel beside an element, as a tree of its own that knows nothing of the chart. */
export function usePopover(options: PopoverOptions = {}): PopoverHandle {
  const { placement = 'bottom-center', offset = 4, teleportTo, popoverStyle } = options
  let cancel: (() => void) | null = null

  return {
    close: () => cancel?.(),
    open: <Value,>(anchor: Element, content: (select: (value: Value) => void) => ComponentChildren) =>
      new Promise<Value | null>(resolve => {
        const layer = getTeleportTarget(teleportTo)
        const [anchorBox, layerBox] = [anchor.getBoundingClientRect(), layer.getBoundingClientRect()]
        const style = { ...calculatePopoverStyle(anchorBox, placement, offset, layerBox), ...popoverStyle }
        const host = layer.appendChild(document.createElement('div'))

        function finish(value: Value | null): void {
          host.hidden = true
          ignoreRestOfClicks(layer)
          // The content may still be in the middle of handling its click.
          setTimeout(() => {
            render(null, host)
            host.remove()
            if (cancel === close) cancel = null
            resolve(value)
          })
        }
        const close = () => finish(null)
        cancel = close
        render(
          <Popover popoverStyle={style} onClose={close}>
            {content(finish)}
          </Popover>,
          host,
        )
      }),
  }
}

function getTeleportTarget(teleportTo: PopoverOptions['teleportTo']): Element {
  return (typeof teleportTo === 'string' ? document.querySelector(teleportTo) : teleportTo) ?? document.body
}

/** The second click of a double click whose first one closed the panel lands on what lay below. */
function ignoreRestOfClicks(layer: Element): void {
  const handle = (event: MouseEvent) => {
    if (event.detail > 1) event.stopPropagation()
    else if (event.type === 'mousedown') stop()
  }
  const types = ['mousedown', 'click', 'dblclick'] as const
  const stop = stopAll(...types.map(type => listen(layer, type, handle, { capture: true })))
}

interface PopoverProps {
  readonly popoverStyle: PopoverStyle
  readonly onClose: () => void
  readonly children: ComponentChildren
}

/** A click beside the panel, or Escape, closes it. What lies below doesn't scroll meanwhile. */
function Popover({ popoverStyle, onClose, children }: PopoverProps) {
  const overlay = useRef<HTMLDivElement>(null)
  const panel = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const prevent = (event: Event) => event.preventDefault()
    const handleClick = (event: MouseEvent) => {
      event.stopPropagation()
      // Else the second click of a double click would close what the first one has opened.
      if (event.detail <= 1) onClose()
    }
    return stopAll(
      listen(overlay.current!, 'click', handleClick),
      listen(overlay.current!, 'wheel', prevent, { passive: false }),
      listen(overlay.current!, 'touchmove', prevent, { passive: false }),
      listen(panel.current!, 'click', event => event.stopPropagation()),
      listen(document, 'keydown', ({ key }) => key === 'Escape' && onClose()),
    )
  }, [onClose])

  return (
    <>
      <div ref={overlay} class="gantt-popover-overlay" />
      <div ref={panel} class="gantt-popover" style={{ ...popoverStyle, position: 'absolute', zIndex: 1020 }}>
        {children}
      </div>
    </>
  )
}
