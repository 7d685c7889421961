import { batch, type Signal } from '@preact/signals'
import { clamp } from '../../../../basics/numbers'
import { throttle } from '../../../../toolkit/async/throttle'
import {
  closestTo,
  hasSelectionKey,
  isAfterRelease,
  isSecondary,
  isSecondClick,
  listen,
  locate,
  MOVE_THROTTLE_MS,
} from '../../pointer/domEvents'
import { type Stop, stopAll } from '../../state/observable'
import { hasEditableTimes, rowById } from '../../state/rows'
import { cellWidthOf } from '../../state/sizes'
import type { Chart } from '../chartState'
import { applyDrag, canLink, getLinkType, getTaskMoveMode, type MoveMode, previewOfDrag } from './barEdits'
import { type Bar, progressAt } from './barGeometry'

const LINK_MARKER = '.gantt-task-link-marker'

/** A running drag: it previews each place of the pointer, in client pixels, and edits the graph once, at its end. */
interface Drag {
  moveTo(x: number): void
  finish(): void
}

/** Moving a bar, its edges and its progress. `pendingMode` tells what a press would do, or does. */
export function listenForDrags(layer: HTMLElement, chart: Chart, pendingMode: Signal<MoveMode | null>): Stop {
  let drag: Drag | null = null
  let unhandledMove: MouseEvent | null = null
  const handleMoveSoon = throttle(handleMove, MOVE_THROTTLE_MS)
  const isIgnored = (event: MouseEvent) => isSecondary(event) || hasSelectionKey(event)

  function handleMouseDown(event: MouseEvent): void {
    const pressed = isIgnored(event) ? null : barUnder(event, layer, chart)
    if (!pressed || pressed.row.taskType === 'SUMMARY') return
    unhandledMove = null
    pendingMode.value = modeAt(event, pressed)
    if (closestTo(event, '.gantt-task-progress-marker')) {
      drag = dragProgress(chart, pressed.bar, event.clientX, pressed.node.getBoundingClientRect().left)
    } else if (pendingMode.value) drag = dragBar(chart, pressed.bar, pendingMode.value, event.clientX)
  }

  function handleMove(): void {
    const event = unhandledMove
    unhandledMove = null
    if (!event) return
    if (drag) drag.moveTo(event.clientX)
    else {
      const hovered = barUnder(event, layer, chart)
      if (hovered) pendingMode.value = modeAt(event, hovered)
    }
  }

  /** Whatever keys are down: a bar that missed its release would stick to the pointer. */
  function handleMouseUp(event: MouseEvent): void {
    if (!drag || isSecondary(event)) return
    handleMove()
    const ended = drag
    drag = null
    batch(() => {
      // First, so that the bar goes back also when the graph refuses.
      chart.movingDiffData.value = null
      ended.finish()
    })
  }

  function clearBarState(): void {
    handleMoveSoon.cancel()
    pendingMode.value = null
    chart.linkFrom.value = null
    chart.movingDiffData.value = null
  }

  return stopAll(
    listen(layer, 'mousedown', handleMouseDown),
    listen(layer, 'mousemove', event => {
      if (isAfterRelease(event)) handleMouseUp(event)
      if (isIgnored(event)) return
      unhandledMove = event
      handleMoveSoon()
    }),
    listen(window, 'mouseup', handleMouseUp),
    clearBarState,
  )
}

/** A click on a link marker begins a link; a click on a second one makes it, and any other click drops it. */
export function listenForLinks(layer: HTMLElement, chart: Chart): Stop {
  return listen(layer, 'click', event => {
    if (isSecondClick(event) || hasSelectionKey(event)) return
    const source = chart.linkFrom.value
    chart.linkFrom.value = null
    const marker = closestTo(event, LINK_MARKER)
    const row = barUnder(event, layer, chart)?.row
    if (chart.inputs.readonly || !marker || !row || row.hasConflictDependency) return
    const isStart = marker.classList.contains('is-left')
    if (!source) chart.linkFrom.value = { id: row.id, fromStart: isStart }
    else if (canLink(chart.inputs.taskGraph, source.id, row.id)) {
      const type = getLinkType(source.fromStart, isStart)
      chart.plan.edit(graph => graph.addDependency(source.id, row.id, { type, lag: 0 }))
    }
  })
}

function dragBar(chart: Chart, pressed: Bar, mode: MoveMode, pressX: number): Drag {
  const { config, store, plan } = chart
  let distance = 0
  return {
    moveTo(x) {
      const preview = previewOfDrag(pressed, mode, x - pressX, cellWidthOf(config, store))
      if (!preview) return
      distance = x - pressX
      chart.movingDiffData.value = preview
    },
    finish() {
      const units = Math.round(distance / cellWidthOf(config, store))
      const bar = chart.barOf(pressed.id)
      if (bar && units !== 0) plan.edit(graph => applyDrag(graph, bar, mode, units, store.minUnit))
    },
  }
}

function dragProgress(chart: Chart, bar: Bar, pressX: number, barLeft: number): Drag {
  let { progress } = bar
  return {
    moveTo(x) {
      const offset = clamp(x - barLeft, 0, bar.width)
      // The marker is wider than a percent, and is seldom pressed in its very middle.
      progress = x === pressX ? bar.progress : progressAt(bar, offset, chart.inputs.taskGraph)
      chart.movingDiffData.value = { id: bar.id, progress, progressShare: offset / bar.width }
    },
    finish() {
      if (progress !== bar.progress) chart.plan.edit(graph => graph.updateTaskProgress(bar.id, progress))
    },
  }
}

/** Elements of the page around the chart may have a "data-id" too. */
export function barUnder(event: Event, container: Element, chart: Chart) {
  const { node, id } = locate(event)
  const row = rowById(chart.plan.rows, id)
  const bar = chart.barOf(id)
  return node && container.contains(node) && row && bar ? { node, row, bar } : null
}

/** Null where a press drags nothing: the link markers beside the edges are there for clicks. */
function modeAt(event: MouseEvent, { node, row }: NonNullable<ReturnType<typeof barUnder>>): MoveMode | null {
  if (!hasEditableTimes(row) || closestTo(event, LINK_MARKER)) return null
  const { left, width } = node.getBoundingClientRect()
  return getTaskMoveMode(event.clientX - left, width)
}
