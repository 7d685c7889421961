import {
  asapScheduler,
  asyncScheduler,
  combineLatest,
  debounceTime,
  filter,
  type Observable,
  observeOn,
  Subscription,
  throttleTime,
} from 'rxjs'
import { makeBrowsingInterpreter } from '../../interaction/input/browsing'
import { makeMouseInterpreter } from '../../interaction/input/mouse'
import { makeTouchInterpreter } from '../../interaction/input/touch/touch'
import { makeScaleScrollChangeInterpreter } from '../../interaction/input/zoomCommands'
import { makeLayoutEngine } from '../../layout/engine/layoutEngine'
import type { LayoutInput } from '../../layout/engine/layoutInput'
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { makeReusabilityHelper } from '../../layout/store/reusability'
import { makeDefaultLayoutExtensions } from '../../plugins/defaultLayoutExtensions'
import { fernwingLang } from '../../themes/texts/languages'
import { centerOf } from '../../toolkit/geometry/rect'
import { nonNullable, publisher } from '../../toolkit/streams/streams'
import { type ViewportMetrics, visibleAreaOf } from '../../toolkit/viewport/viewportMetrics'
import { sendEvent } from '../hostEvents'
import { $appBackgroundColor, $viewportInsets } from '../pageState'
import { taskModule } from '../providers/taskModule'
import type { SheetManager } from '../sheets/sheetManager'
import type { SheetState } from '../sheets/sheetState'
import { startDrawing } from './contentDrawing'
import { completeFigureOf, exportSafeFigure, layoutOnceForExport } from './exportFigures'
import { makeFigureArrival } from './figureArrival'
import { makeInstrumentSources } from './instrumentSources'
import { makeScaledLayer } from './scaledLayer'
import { makeViewer, type Viewport } from './viewport'
import { zoomReportsOf } from './zoomReports'

/** One sheet in the page: laid out, drawn, and listening to the person's input. */
export type SheetViewer = {
  readonly sheetId: string
  /** True from the frame on in which the sheet was first seen. */
  readonly $inited: Observable<boolean>
  isInited(): boolean
  /** The sheet's element. Its owner removes it from the page. */
  readonly viewport: HTMLElement
  /** Calls back once, after the next drawing of a figure that has all it needs. Answers what cancels that. */
  startLastRenderedCallback(callback: () => void): () => void
  /** Lays the sheet out even if it doesn't show. */
  runLayoutOnce(): Promise<void>
  /** A figure fit for files; after the time-out, in milliseconds, the best there is. */
  figureForExport(timeout?: number): Promise<SheetFigure | null>
  dispose(): void
}

/** Sheets that change are laid out at most this often, in milliseconds. */
const RENDER_SAMPLE = 8

/** Puts a sheet into the page. Only the active sheet is laid out when it changes, and takes input. */
export function createViewer(state: SheetState, sheetManager: SheetManager): SheetViewer {
  const { id, $sheet, $sheetFigure, $viewportMetrics } = state
  const { $activeSheetId } = sheetManager
  const isActive = () => sheetManager.isActiveSheet(id)
  const subscriptions = new Subscription()
  const $inited = publisher(false)
  const lastRenderedCallbacks = new Set<() => void>()

  sendEvent('SheetFigurePending', { pending: true })
  const contentLayer = makeScaledLayer(document)
  const sheetElement = createSheetElement(id)
  /** What is really shown. The state's metrics are those of another time while an undo brings them back. */
  const $shownMetrics = publisher<ViewportMetrics>()
  const viewport = makeViewer(sheetElement, [contentLayer], {
    minimumZoomScale: 0.2,
    maximumZoomScale: 5,
    shouldShiftKeyFlipScrollDirection: true,
    onViewportMetricsChange(metrics) {
      $shownMetrics.next(metrics)
      $viewportMetrics.next(metrics)
    },
    onEditRequest(request) {
      if (isActive()) state.$editRequest.next(request)
    },
    eventInterpreters: [
      makeBrowsingInterpreter(),
      makeMouseInterpreter({ translatesPointerTypePenAsPointerTypeMouse: false }),
      makeTouchInterpreter({
        translatesPointerTypePenAsPointerTypeMouse: false,
        canPerformQuickLifting() {
          const target = state.$pointerTarget.value
          return target !== null && 'quickLiftingEnabled' in target && target.quickLiftingEnabled
        },
      }),
      makeScaleScrollChangeInterpreter(isActive, () => $viewportMetrics.value),
    ],
  })

  const sources = makeInstrumentSources(contentLayer.element, sheetManager)
  const extensions = layoutExtensionsOfPage()
  const layoutInput = (): LayoutInput => ({
    sheet: $sheet.value,
    language: fernwingLang,
    taskMembers: taskModule.getTaskMembers(),
    ...($appBackgroundColor.value && { appBackgroundColor: $appBackgroundColor.value }),
  })
  const figureArrival = makeFigureArrival<SheetFigure>({
    hasDrawn: () => $inited.value,
    publish(figure) {
      $sheetFigure.next(figure)
      state.$editRequest.next({ kind: 'layout' })
    },
    preview: figure => drawing.drawPreview(figure),
  })
  const engine = makeLayoutEngine(
    figure => {
      // Loads may end later than the viewer.
      if (!subscriptions.closed) figureArrival.arrive(figure)
    },
    sources,
    extensions,
    makeReusabilityHelper(),
  )

  const drawing = startDrawing({
    layer: contentLayer,
    sheetElement,
    $sheetFigure,
    $viewportMetrics: $shownMetrics,
    setContentBounds: viewport.setContentBounds,
    onDrawn: () => requestAnimationFrame(noteDrawing),
  })

  function noteDrawing(): void {
    if (subscriptions.closed) return
    if (figureArrival.isAllLoaded()) {
      const callbacks = [...lastRenderedCallbacks]
      lastRenderedCallbacks.clear()
      for (const callback of callbacks) callback()
    }
    if ($inited.value) return
    $inited.next(true)
    sendEvent('SheetFigurePending', { pending: false })
  }

  subscriptions.add(followPage(sheetElement, viewport, state, sheetManager))
  subscriptions.add(restoreViewport($viewportMetrics, $shownMetrics, viewport))
  subscriptions.add(zoomReportsOf($shownMetrics).subscribe(report => sendEvent('UpdateZoomScale', report)))
  subscriptions.add(
    combineLatest([$sheet, taskModule.$taskMembers, $activeSheetId])
      .pipe(
        filter(isActive),
        // What changes in one turn is laid out once, and the first change after a while without waiting.
        debounceTime(0, asapScheduler),
        throttleTime(RENDER_SAMPLE, asyncScheduler, { leading: true, trailing: true }),
      )
      .subscribe(() => engine.layout(layoutInput())),
  )

  return {
    sheetId: id,
    $inited,
    isInited: () => $inited.value,
    viewport: sheetElement,
    startLastRenderedCallback(callback) {
      figureArrival.expectAnother()
      lastRenderedCallbacks.add(callback)
      return () => void lastRenderedCallbacks.delete(callback)
    },
    runLayoutOnce: async () => engine.layout(layoutInput()),
    figureForExport: async (timeout = 5000) =>
      exportSafeFigure(await completeFigureOf($sheetFigure, timeout), () =>
        layoutOnceForExport(layoutInput(), sources, extensions, timeout),
      ),
    dispose() {
      subscriptions.unsubscribe()
      figureArrival.dispose()
      drawing.dispose()
      viewport.dispose()
    },
  }
}

let layoutExtensions: LayoutExtensions | null = null

/** One record for all sheets: what the layout has found out about it holds for the next one too. */
function layoutExtensionsOfPage(): LayoutExtensions {
  layoutExtensions ??= makeDefaultLayoutExtensions()
  return layoutExtensions
}

/** The element is found through its viewer: ids come from files, and may be those of other elements. */
function createSheetElement(id: string): HTMLElement {
  const element = document.createElement('div')
  element.id = id
  element.className = 'sheet'
  element.tabIndex = 0
  document.getElementById('container')?.append(element)
  return element
}

/** What the host and the page want of the viewport. */
function followPage(
  sheetElement: HTMLElement,
  viewport: Viewport,
  { id, $centerOnRequest, $viewportEvent }: SheetState,
  { $activeSheetId, isActiveSheet }: SheetManager,
): Subscription {
  const subscriptions = new Subscription()
  const sizeObserver = new ResizeObserver(viewport.checkSize)
  sizeObserver.observe(sheetElement)
  subscriptions.add(() => sizeObserver.disconnect())
  subscriptions.add($viewportEvent.subscribe(event => sheetElement.dispatchEvent(event)))
  subscriptions.add(
    combineLatest([$viewportInsets, $activeSheetId])
      .pipe(filter(() => isActiveSheet(id)))
      .subscribe(([insets]) => viewport.setViewportInsets(insets)),
  )
  subscriptions.add(
    $centerOnRequest
      .pipe(
        nonNullable(),
        filter(() => isActiveSheet(id)),
      )
      .subscribe(point => viewport.centerOn(point)),
  )
  return subscriptions
}

/** Undo puts former metrics into the state: the viewport goes back to what was seen then. */
function restoreViewport(
  $viewportMetrics: SheetState['$viewportMetrics'],
  $shownMetrics: { readonly value: ViewportMetrics | undefined },
  viewport: Viewport,
): Subscription {
  return $viewportMetrics.pipe(observeOn(asapScheduler)).subscribe(() => {
    const wanted = $viewportMetrics.value
    if (!$shownMetrics.value || wanted === $shownMetrics.value) return
    if (wanted.viewportSize.width > 0) viewport.centerOn(centerOf(visibleAreaOf(wanted)), wanted.zoomScale)
    if ($viewportMetrics.value === wanted) $viewportMetrics.next($shownMetrics.value)
  })
}
