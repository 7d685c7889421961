import {
  asapScheduler,
  combineLatest,
  debounceTime,
  filter,
  map,
  type Observable,
  observeOn,
  race,
  Subscription,
  throttle,
  timer,
} from 'rxjs'
import type { SupportingViews } from '../../interaction/handling/supportingViews'
import { makeBrowsingInterpreter } from '../../interaction/input/browsing'
import { makeMouseInterpreter } from '../../interaction/input/mouse'
import { makeTouchInterpreter } from '../../interaction/input/touch/touch'
import { makeScaleScrollChangeInterpreter } from '../../interaction/input/zoomCommands'
import { makeTextInputManager } from '../../interaction/text/textInputManager'
import { makeLayoutEngine } from '../../layout/engine/layoutEngine'
import type { LayoutInput } from '../../layout/engine/layoutInput'
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { makeReusabilityHelper } from '../../layout/store/reusability'
import { makeDefaultLayoutExtensions } from '../../plugins/defaultLayoutExtensions'
import { fernwingLang } from '../../themes/texts/languages'
import { centerOf } from '../../toolkit/geometry/rect'
import { nonNullable, publisher } from '../../toolkit/streams/streams'
import type { TextAttributes } from '../../toolkit/text/textSpan'
import { type ViewportMetrics, visibleAreaOf } from '../../toolkit/viewport/viewportMetrics'
import { makeDropInterpreterOfPage } from '../clipboard/externalDrops'
import { sendEvent } from '../hostEvents'
import { makeRichLinkOverlayLayer } from '../linkPreviews/overlay/overlayLayer'
import { createRichLinkOverlay } from '../linkPreviews/overlay/richLinkOverlay'
import { $linkPreviewRevision } from '../linkPreviews/pagePreviews'
import { makeSheetPreviews } from '../linkPreviews/sheetPreviews'
import { supportingViewComposersOfViewer } from '../modes/chainsOfMode'
import { $appBackgroundColor, $viewportInsets } from '../pageState'
import { subscribeQuickStyle } from '../panels/quickStylePanel'
import { taskModule } from '../providers/taskModule'
import type { SheetManager } from '../sheets/sheetManager'
import type { SheetState } from '../sheets/sheetState'
import { startDrawing } from './contentDrawing'
import { handleEditRequests } from './editRequestLoop'
import { completeFigureOf, exportSafeFigure, layoutOnceForExport } from './exportFigures'
import { makeFigureArrival } from './figureArrival'
import { makeInstrumentSources } from './instrumentSources'
import { makeLayoutTools } from './layoutTools'
import { makeScaledLayer } from './scaledLayer'
import { composerInputsOf, drawSupportingViews, followSupportingViews } from './supportingViews'
import {
  composingWithTextInput,
  connectTextInput,
  doesTypingAwaitLayout,
  makeKeyboardInterpreterOfPage,
  whenTypingAwaitsLayout,
} from './titleTyping'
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
  const $isActiveSheet = $activeSheetId.pipe(map(isActive))
  const subscriptions = new Subscription()
  const $inited = publisher(false)
  const lastRenderedCallbacks = new Set<() => void>()

  sendEvent('SheetFigurePending', { pending: true })
  const contentLayer = makeScaledLayer(document)
  const supportingLayer = makeScaledLayer(document)
  const overlayLayer = makeRichLinkOverlayLayer(document)
  const sheetElement = createSheetElement(id)
  /** What is really shown. The state's metrics are those of another time while an undo brings them back. */
  const $shownMetrics = publisher<ViewportMetrics>()
  const $typingAttributes = publisher<TextAttributes>({})
  const textInputManager = makeTextInputManager(document, attributes => $typingAttributes.next(attributes))
  const viewport = makeViewer(sheetElement, [contentLayer, supportingLayer], {
    overlayLayers: [overlayLayer],
    minimumZoomScale: 0.2,
    maximumZoomScale: 5,
    textInputManager,
    shouldShiftKeyFlipScrollDirection: true,
    onViewportMetricsChange(metrics) {
      $shownMetrics.next(metrics)
      $viewportMetrics.next(metrics)
    },
    onEditRequest(request) {
      // A drop that was still loading when the sheet was left has its session to end.
      if (isActive() || request.kind === 'dragEnd') state.$editRequest.next(request)
    },
    eventInterpreters: [
      makeBrowsingInterpreter(),
      makeKeyboardInterpreterOfPage(),
      makeDropInterpreterOfPage(isActive),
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
  const previews = makeSheetPreviews($sheet)
  const documentInput = () => previews.documentLayoutInputOf($sheet.value, layoutInputOfPage())
  const layoutInput = () =>
    isActive() ? previews.displayLayoutInputOf($sheet.value, layoutInputOfPage()) : documentInput()
  const figureArrival = makeFigureArrival<SheetFigure>({
    hasDrawn: () => $inited.value,
    isAwaited: () => doesTypingAwaitLayout(state),
    publish(figure) {
      $sheetFigure.next(figure)
      state.$editRequest.next({ kind: 'layout' })
    },
    preview: figure => drawing.drawPreview(figure),
  })
  const store = makeReusabilityHelper()
  const engine = makeLayoutEngine(
    figure => {
      // Loads may end later than the viewer.
      if (!subscriptions.closed) figureArrival.arrive(figure)
    },
    { ...sources, handleError: reportFailedLayout },
    extensions,
    store,
  )
  const $layoutInput = combineLatest([$sheet, taskModule.$taskMembers, $activeSheetId, $linkPreviewRevision]).pipe(
    map(layoutInput),
  )
  const { tools, $loadEnded } = makeLayoutTools(sources, contentLayer.element, extensions, store)
  const $supportingViews = publisher<SupportingViews>()

  const drawing = startDrawing({
    layer: contentLayer,
    sheetElement,
    $sheetFigure,
    $viewportMetrics: $shownMetrics,
    setContentBounds: viewport.setContentBounds,
    onDrawn: () => requestAnimationFrame(noteDrawing),
  })

  const overlay = createRichLinkOverlay({
    sheetId: id,
    layer: overlayLayer,
    $sheetFigure: $sheetFigure.pipe(nonNullable()),
    $viewportMetrics: $shownMetrics,
    $isActiveSheet,
    retry: previews.retry,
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
  subscriptions.add(previews.observeWhile($isActiveSheet))
  subscriptions.add(
    $layoutInput
      .pipe(
        filter(isActive),
        // What changes in one turn is laid out once, and the first change after a while without waiting.
        debounceTime(0, asapScheduler),
        throttle(() => race(timer(RENDER_SAMPLE), whenTypingAwaitsLayout(state)), { leading: true, trailing: true }),
      )
      .subscribe(input => {
        engine.layout(input)
        if (doesTypingAwaitLayout(state)) engine.flush()
      }),
  )
  subscriptions.add($layoutInput.subscribe(tools.layoutInstruments.refresh))
  subscriptions.add(
    combineLatest([supportingViewComposersOfViewer(), composerInputsOf(state, $layoutInput, tools, $loadEnded)])
      // Not in an operator: a composer that fails would end the stream for good.
      .subscribe(composingWithTextInput(views => $supportingViews.next(views))),
  )
  subscriptions.add(drawSupportingViews($supportingViews, { sheetElement, contentLayer, supportingLayer, ...drawing }))
  subscriptions.add(connectTextInput(textInputManager, $typingAttributes, $supportingViews, state, sheetManager))
  subscriptions.add(followSupportingViews($supportingViews, viewport, isActive))
  subscriptions.add(subscribeQuickStyle(state, isActive, tools, sendEvent))
  subscriptions.add(handleEditRequests(state, () => $shownMetrics.value ?? $viewportMetrics.value, tools))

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
        layoutOnceForExport(documentInput(), sources, extensions, timeout),
      ),
    dispose() {
      subscriptions.unsubscribe()
      figureArrival.dispose()
      drawing.dispose()
      overlay.dispose()
      viewport.dispose()
    },
  }
}

/** The host waits no longer. The document is whole, and its next change is laid out. */
function reportFailedLayout(error: unknown): void {
  console.error('The sheet could not be laid out:', error)
  sendEvent('SheetFigurePending', { pending: false })
}

/** What all sheets are laid out with. */
function layoutInputOfPage(): LayoutInput {
  return {
    language: fernwingLang,
    taskMembers: taskModule.getTaskMembers(),
    ...($appBackgroundColor.value && { appBackgroundColor: $appBackgroundColor.value }),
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
