import { axisAround, cellCountOf } from '../chart/axis/timeAxis'
import { DEFAULT_CONFIG } from '../state/config'
import { type GanttInputs, withDefaults } from '../state/inputs'
import { type Stop, stopAll } from '../state/observable'
import { readRows } from '../state/rows'
import { px } from '../styles/classNames'
import { waitFrames } from './waiting'

/** A copy has an element for every cell of its axis. */
const MAX_CELLS = 4000

/** Shows a chart, and answers the function that takes it away. */
export type MountGantt = (element: Element, inputs: Partial<GanttInputs>) => Promise<Stop>

/** A chart of its own, read-only and as large as its plan, which the person doesn't see. */
export interface OffscreenCopy {
  readonly container: HTMLElement
  readonly root: HTMLElement
  readonly remove: Stop
}

/** Ends when the copy has been drawn. If it fails, nothing stays in the page. */
export async function mountCopy(
  mount: MountGantt,
  options: Partial<GanttInputs>,
  padding: number,
): Promise<OffscreenCopy> {
  const inputs = withDefaults({
    gridRenderMode: 'svg',
    isExportMode: true,
    initialConfig: { spacingScale: 1 },
    readonly: true,
    ...options,
  })
  refuseLongAxis(inputs)
  const container = document.body.appendChild(createOffscreenContainer())
  let remove: Stop = () => container.remove()
  try {
    remove = stopAll(await mount(container, inputs), remove)
    const root = container.querySelector<HTMLElement>('.gantt-root')!
    root.style.padding = px(padding)
    await waitFrames(15, 300)
    return { container, root, remove }
  } catch (error) {
    remove()
    throw error
  }
}

function refuseLongAxis({ taskGraph, supportHour, initialConfig }: GanttInputs): void {
  const unit = supportHour ? 'hour' : 'day'
  const spacing = initialConfig.spacingScale ?? DEFAULT_CONFIG.spacingScale
  if (cellCountOf(axisAround(readRows(taskGraph).tasks, unit, spacing, Date.now())) <= MAX_CELLS) return
  throw new Error(`The chart is too long to export or print: with today it spans more than ${MAX_CELLS} ${unit}s`)
}

function createOffscreenContainer(): HTMLElement {
  const container = document.createElement('div')
  // Left of the window too: behind a page without a background it would show.
  container.style.cssText = 'position: fixed; top: 0; right: 100%; z-index: -1; width: max-content'
  container.inert = true
  return container
}
