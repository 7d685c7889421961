import { type Stop, stopAll } from '../state/observable'
import { closestTo, hasCommandKey, isSecondClick, listen } from './domEvents'

export interface Selector {
  /** A CSS selector. */
  readonly query: string
  readonly idAttribute: string
}

/** The callbacks are told the query of the selector that matched. */
export interface ClickSelectionOptions {
  readonly container: HTMLElement
  /** The first one that matches counts. */
  readonly selectors: readonly Selector[]
  readonly onNormalSelect: (id: string, query: string) => void
  readonly onToggleSelect: (id: string, query: string) => void
  readonly onRangeSelect: (anchorId: string, id: string, query: string) => void
  readonly onClearSelect: () => void
  readonly onDoubleSelect: (id: string, query: string) => void
}

/** Turns clicks into selections: plain, with Ctrl or Meta, with Shift from the last other click, double, or beside. */
export function useClickSelection({ container, selectors, ...report }: ClickSelectionOptions): Stop {
  let anchorId = ''

  function getTargetTrigger(event: MouseEvent): { readonly id: string; readonly query: string } {
    for (const { query, idAttribute } of selectors) {
      const element = closestTo(event, query)
      if (element) return { id: element.getAttribute(idAttribute) ?? '', query }
    }
    return { id: '', query: '' }
  }

  function handleClick(event: MouseEvent): void {
    if (isSecondClick(event)) return
    const { id, query } = getTargetTrigger(event)
    if (id && event.shiftKey) {
      anchorId ||= id
      report.onRangeSelect(anchorId, id, query)
      return
    }
    anchorId = id
    if (!id) report.onClearSelect()
    else if (hasCommandKey(event)) report.onToggleSelect(id, query)
    else report.onNormalSelect(id, query)
  }

  function handleDoubleClick(event: MouseEvent): void {
    const { id, query } = getTargetTrigger(event)
    if (!id) return
    anchorId = id
    report.onDoubleSelect(id, query)
  }

  return stopAll(listen(container, 'click', handleClick), listen(container, 'dblclick', handleDoubleClick))
}

/** Hears a press first, so also one that the pressed element keeps to itself. */
export function useClickOutside(element: Element, callback: (event: MouseEvent) => void): Stop {
  const handlePress = (event: MouseEvent) => {
    if (!event.composedPath().includes(element)) callback(event)
  }
  return listen(document, 'mousedown', handlePress, { capture: true })
}
