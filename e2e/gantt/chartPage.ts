import type { Locator, Page } from 'playwright-core'
import { expect } from 'vitest'
import type { Gantt } from '../../src/tasks/gantt/createGantt'
import type { GanttInputs } from '../../src/tasks/gantt/state/inputs'
import type { TaskJson } from '../../src/tasks/graph/records/taskJson'
import type { FromJsonOptions, TaskGraph } from '../../src/tasks/graph/taskGraph'
import type { OpenHost } from '../openHost'

/** What the embedding page keeps for a test. */
export interface ChartWindow {
  module: typeof import('../../src/tasks/gantt/gantt')
  graph: TaskGraph
  gantt: Gantt
  /** The payloads of the chart's events so far, by the name of their input. */
  heard: Record<string, unknown[]>
}

declare const window: ChartWindow

export const poll = <Value>(read: () => Promise<Value>) => expect.poll(read, { timeout: 25_000, interval: 20 })

/** The axis always includes today. The clock goes on running from that time, in every page that is opened. */
export const setToday = (page: Page, time: number) =>
  page.addInitScript(now => {
    const offset = now - performance.timeOrigin
    Date.now = () => Math.round(performance.timeOrigin + performance.now() + offset)
  }, time)

/** Opens a bare page that embeds the built chart, 1,200 by 500 pixels large. */
export async function openChart(
  { page, url }: OpenHost,
  forest: readonly TaskJson[],
  inputs: Partial<GanttInputs> = {},
  workingDaySettings?: FromJsonOptions['workingDaySettings'],
): Promise<void> {
  const body = `<!doctype html><link rel="stylesheet" href="/gantt/gantt.css">
    <script type="module">window.module = await import('/gantt/gantt.js')</script>
    <body><div id="chart" data-id="a" style="width: 1180px; height: 500px"></div>`
  await page.route('**/embedding.html', route => route.fulfill({ contentType: 'text/html', body }), { times: 1 })
  await page.goto(`${url}embedding.html`)
  await page.waitForFunction(() => window.module)
  await page.evaluate(
    text => {
      const [json, given, settings] = JSON.parse(text)
      const events = ['TaskChange', 'TaskEdit', 'SelectedTaskChange', 'TaskContextmenu', 'ContextsChange', 'ZoomChange']
      window.heard = Object.fromEntries(events.map(name => [`on${name}`, []]))
      const listeners = Object.entries(window.heard).map(([name, list]) => [name, (value: unknown) => list.push(value)])
      window.graph = window.module.TaskGraph.fromJson(json, { workingDaySettings: settings })
      const all = { taskGraph: window.graph, ...Object.fromEntries(listeners), ...given }
      window.gantt = window.module.createGantt(document.getElementById('chart')!, all)
    },
    JSON.stringify([forest, inputs, workingDaySettings]),
  )
}

/** The parts of a page's chart, and the mouse on them. */
export function chartIn(page: Page) {
  const bar = (id: string) => page.locator(`.gantt-task[data-id="${id}"]`)
  const cell = (id: string, column: string) => page.locator(`[data-row-id="${id}"][data-column-id="${column}"]`)
  const boxOf = async (part: Locator) => (await part.boundingBox())!

  /** Presses that share of the way along the part, and moves by so many pixels. */
  async function hold(part: Locator, share: number, right: number, down = 0): Promise<void> {
    const { x, y, width, height } = await boxOf(part)
    const from = { x: x + share * width, y: y + height / 2 }
    await page.mouse.move(from.x, from.y)
    await page.mouse.down()
    await page.mouse.move(from.x + right, from.y + down, { steps: 3 })
  }

  return {
    bar,
    cell,
    boxOf,
    hold,
    async drag(...gesture: Parameters<typeof hold>): Promise<void> {
      await hold(...gesture)
      await page.mouse.up()
    },
    selectedRows: () =>
      page.locator('.gantt-grid .gantt-grid-row.is-selected').evaluateAll(rows => rows.map(row => row.dataset.id)),
  }
}
