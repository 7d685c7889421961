import { isStructurallyEqual } from '../../../src/basics/equality'
import type { SheetView } from '../../../src/document/views/sheetView'
import { schedulingSettingsOf, sheetToTaskJson } from '../../../src/tasks/editor/sheetToTaskJson'
import { zoomToCellWidth } from '../../../src/tasks/gantt/chart/zoom'
import type { Gantt } from '../../../src/tasks/gantt/createGantt'
import { DEFAULT_CONFIG, type GanttConfig } from '../../../src/tasks/gantt/state/config'
import type { GanttContexts } from '../../../src/tasks/gantt/state/inputs'
import type { TaskOperation } from '../../../src/tasks/graph/operations/taskOperation'
import type { TaskGraph } from '../../../src/tasks/graph/taskGraph'
import { recalcCanvasScaleByLimit } from '../../../src/toolkit/bridge/rasterising'
import type { EditorConnection } from '../connection'
import { readShownSheet } from '../files/shownSheet'
import type { Host } from '../host'
import { resumeWork } from '../input/focusBesideMap'
import { isReadOnly } from '../input/modes'
import { memberNames } from '../panels/tasks'
import { selectedTopicIds } from '../selection'
import { download } from '../shell/dialogs'
import { button, element, place } from '../shell/elements'
import { showMenu } from '../shell/menus'
import { guarded, say } from '../shell/messages'
import { daysAheadOf, marginFor } from './opening'
import { showPrintDialog } from './printDialog'
import { storeOperations } from './storeOperations'

type GanttModule = typeof import('../../../src/tasks/gantt/gantt')

/** The button that shows the active sheet's plan below the map. The chart is the built module, as any page would load it. */
export function offerGantt(host: Host): void {
  let hide: (() => void) | null = null
  const toggle = button(
    'Gantt',
    guarded(async () => {
      const module = await loadModule()
      hide?.()
      hide = hide ? null : showChart(host, module)
      toggle.ariaPressed = String(hide !== null)
    }),
    { ariaPressed: 'false' },
  )
  place('tools').append(toggle)
}

// Hidden from the server that compiles this file: it would send its own client along, which looks for a socket.
const importBuilt = new Function('path', 'return import(path)') as (path: string) => Promise<GanttModule>

let styles: Promise<unknown> | undefined

async function loadModule(): Promise<GanttModule> {
  const module = await importBuilt('/gantt/gantt.js').catch(() => {
    throw new Error('The chart is not built yet: run "npm run build -- gantt", and load this page again.')
  })
  styles ??= new Promise(done =>
    document.head.append(element('link', { rel: 'stylesheet', href: '/gantt/gantt.css', onload: done, onerror: done })),
  )
  await styles
  return module
}

function showChart(host: Host, { createGantt, TaskGraph }: GanttModule): () => void {
  const { editor } = host
  let sheet: SheetView | undefined
  let taskGraph = new TaskGraph()
  let contexts: GanttContexts | undefined
  let zoomLevel = 0
  const batch: TaskOperation[] = []
  const store = () => sheet && storeOperations(editor, sheet, taskGraph, batch.splice(0))

  const view = element('div', { className: 'chart' })
  const section = element('section', { id: 'gantt', ariaLabel: 'Gantt chart', tabIndex: -1 }, view)
  place('stage').append(section)
  const gantt = createGantt(view, {
    taskGraph,
    onTaskChange(operation) {
      // The operations of one gesture arrive in one go.
      if (batch.push(operation) === 1) queueMicrotask(store)
    },
    onContextsChange(latest) {
      contexts = latest
    },
    onZoomChange(level) {
      zoomLevel = level
    },
    onSelectedTaskChange: taskIds => selection.take(taskIds),
    onTaskContextmenu: ({ items, x, y }) =>
      showMenu([items.map(({ label, click }) => ({ label, run: click }))], { x, y, orAbove: y }),
  })
  section.prepend(makeTools(gantt, host, () => configOfCopy(zoomLevel)))
  const selection = shareSelection(editor, gantt, id => taskGraph.getTask(id) !== undefined)

  // A press on a name keeps the browser from moving the focus, which would leave the keys with the map.
  view.addEventListener('pointerdown', () => section.contains(document.activeElement) || section.focus())

  /** Else the graph announces an edit a frame later, when the map has gone on to what was pressed. */
  function storeNow(): void {
    taskGraph.flushPendingOperations()
    store()
  }
  document.addEventListener('mousedown', storeNow)

  let newestReading = 0
  let opened = { mapId: '', sheetId: '', margin: 0 }
  async function readSheet(): Promise<void> {
    const reading = ++newestReading
    const map = host.document.current()
    const read = await readShownSheet(editor, map)
    if (reading !== newestReading) return
    storeNow()
    sheet = read
    // The cache is blind to the order of tasks, which is that of the rows.
    const options = { workingDaySettings: sheet && schedulingSettingsOf(sheet), ignoreCache: true }
    const latest = TaskGraph.fromJson(sheet ? sheetToTaskJson(sheet, toAssignees) : [], options)

    const sheetId = sheet?.id ?? ''
    const daysAhead = daysAheadOf(latest)
    const isInView = map.id === opened.mapId && sheetId === opened.sheetId && daysAhead < opened.margin
    // A new graph closes the calendar in which a start is being chosen, and most changes of a map concern no task.
    if (isInView && isStructurallyEqual(planOf(latest), planOf(taskGraph))) return
    taskGraph = latest
    if (!isInView) {
      opened = { mapId: map.id, sheetId, margin: marginFor(daysAhead) }
      // For the plan that it shows, the chart looks for the beginning anew only after it has been drawn without rows.
      gantt.update({ taskGraph: new TaskGraph() })
      gantt.updateConfig({ spacingScale: opened.margin })
      await new Promise(resolve => setTimeout(resolve))
    }
    gantt.update({ taskGraph })
    selection.showThatOfMap()
  }
  void guarded(readSheet)()

  const showMode = () => gantt.update({ readonly: isReadOnly(host) })
  showMode()
  const stops = [
    editor.on('SetEditorMode', showMode),
    editor.on('UpdateContentJson', readSheet),
    editor.on('UpdateSheetId', readSheet),
    editor.on('UpdateSelectedTopics', selection.showThatOfMap),
    offerCellKeys(gantt, section, () => contexts?.canNavigateCellSelection === true),
  ]

  return () => {
    newestReading++
    taskGraph.flushPendingOperations()
    for (const stop of stops) stop()
    document.removeEventListener('mousedown', storeNow)
    gantt.unmount()
    section.remove()
    if (document.activeElement === document.body) resumeWork()
  }
}

/** Selects the same tasks in the chart and in the map: the menus and the panels act on what that has selected. */
function shareSelection(editor: EditorConnection, gantt: Gantt, isTask: (id: string) => boolean) {
  let selectedIds: readonly string[] = []
  const tasksInMap = () => selectedTopicIds(editor).filter(isTask)
  return {
    /** Those that the person has selected in the chart. No command selects several topics in the map. */
    take(taskIds: readonly string[]): void {
      selectedIds = taskIds
      const [id, ...others] = taskIds
      if (taskIds.join() === tasksInMap().join()) return
      if (id !== undefined && others.length === 0) editor.send('SelectTopic', { id })
      else editor.send('DeselectAll')
    },
    showThatOfMap(): void {
      const hasSelection = selectedTopicIds(editor).length > 0
      if (hasSelection && tasksInMap().join() !== selectedIds.join()) gantt.selectTask(tasksInMap())
    },
  }
}

const planOf = (graph: TaskGraph) => [graph.getWorkingDaySettings(), graph.toJson(), graph.getAllInvalidDependencies()]

const directionsByKey = new Map<string, Parameters<Gantt['navigateCellSelection']>[0]>([
  ['ArrowUp', 'up'],
  ['ArrowDown', 'down'],
  ['ArrowLeft', 'left'],
  ['ArrowRight', 'right'],
])

/** The arrows move the chart's selected cell, and Enter edits it, while nothing else in the page has the keys. */
function offerCellKeys(gantt: Gantt, section: HTMLElement, canNavigate: () => boolean): () => void {
  function hear(event: KeyboardEvent): void {
    const direction = directionsByKey.get(event.key)
    const isForChart = event.target === section || event.target === document.body
    if (!isForChart || !canNavigate() || !(direction || event.key === 'Enter')) return
    event.preventDefault()
    if (direction) gantt.navigateCellSelection(direction)
    else gantt.editCell()
  }
  window.addEventListener('keydown', hear)
  return () => window.removeEventListener('keydown', hear)
}

const namesById = new Map(Object.entries(memberNames))
const toAssignees = (ids: readonly string[]) => ids.map(id => ({ id, name: namesById.get(id) ?? id, avatarUrl: '' }))

/** Pictures and prints are made from a chart of their own, which doesn't know how far this one is zoomed. */
function configOfCopy(zoomLevel: number): Partial<GanttConfig> {
  const { cellWidth, zoom } = DEFAULT_CONFIG
  return { spacingScale: 1, cellWidth: { ...cellWidth, day: zoomToCellWidth(zoomLevel, zoom.min, zoom.max) } }
}

function makeTools(gantt: Gantt, host: Host, initialConfig: () => Partial<GanttConfig>): HTMLElement {
  const dark = button('Dark', () => showDark(dark.ariaPressed !== 'true'))
  function showDark(isDark: boolean): void {
    dark.ariaPressed = String(isDark)
    gantt.update({ dark: isDark })
  }
  showDark(matchMedia('(prefers-color-scheme: dark)').matches)

  async function exportPicture(): Promise<void> {
    say('Drawing the chart…')
    const { blob, warnings = [] } = await gantt.exportChart({
      format: 'png',
      padding: 16,
      canvasScaleLimiter: recalcCanvasScaleByLimit,
      initialConfig: initialConfig(),
    })
    download(`${host.document.current().name}.png`, blob)
    say(warnings.join('. '))
  }

  return element(
    'div',
    { className: 'row' },
    button('−', gantt.zoomOut, { ariaLabel: 'Narrower days' }),
    button('+', gantt.zoomIn, { ariaLabel: 'Wider days' }),
    dark,
    button('PNG', guarded(exportPicture)),
    button('Print…', () => showPrintDialog(gantt, initialConfig())),
  )
}
