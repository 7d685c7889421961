/*
 * Joins the stage, layout, drawing, link previews and input of one sheet for as long as it is
 * open. A changed sheet is laid out, and its figure is either previewed or published to
 * `$sheetFigure`, from which the content and the link overlay are drawn. In the other direction,
 * input becomes edit requests in the state, which are handled with the metrics on show.
 * Subscriptions share one `Subscription`; once it is closed, late figures and frames are ignored
 * too.
 */
import { combineLatest, map, Subscription } from 'rxjs'
import type { Rect } from '../../basics/geometry/rect'
import type { SupportingViews } from '../../interaction/handling/supportingViews'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { nonNullable, publisher } from '../../toolkit/streams/streams'
import { createRichLinkOverlay } from '../linkPreviews/overlay/richLinkOverlay'
import { makeSheetPreviews } from '../linkPreviews/sheetPreviews'
import { supportingViewComposersOfViewer } from '../modes/chainsOfMode'
import { subscribeQuickStyle } from '../panels/quickStylePanel'
import type { SheetManager } from '../sheets/sheetManager'
import type { SheetState } from '../sheets/sheetState'
import type { ViewerPage } from '../sheets/sheetViewers'
import { startDrawing } from './contentDrawing'
import { type DrawingProgress, makeDrawingProgress } from './drawingProgress'
import { cancelDragWhenLeft, handleEditRequests } from './editRequestLoop'
import { makeFigureArrival } from './layout/figureArrival'
import { makeSheetLayouter, type SheetLayouter } from './layout/sheetLayouter'
import { followPage, keyTargetOf, makeSheetStage, restoreViewport } from './sheetStage'
import { composerInputsOf, drawSupportingViews, followSupportingViews } from './supportingViews'
import { composingWithTextInput, connectTextInput, doesTypingAwaitLayout } from './titleTyping'
import { keepTypedTextInView, revealAreaOrCaret } from './typedText'
import { zoomReportsOf } from './viewport/zoomReports'

/** One sheet in the page: laid out, drawn, and listening to the person's input. */
export type SheetViewer = DrawingProgress &
  Pick<SheetLayouter, 'runLayoutOnce' | 'figureForExport'> & {
    readonly sheetId: string
    /** The sheet's element. Its owner removes it from the page. */
    readonly viewport: HTMLElement
    dispose(): void
  }

/** Puts a sheet into the page. Only the active sheet is laid out when it changes, and takes input. */
export function createViewer(
  state: SheetState,
  sheetManager: SheetManager,
  { send, linkPreviews }: ViewerPage,
): SheetViewer {
  const { id, $sheetFigure } = state
  const isActive = () => sheetManager.isActiveSheet(id)
  // Says `false` again when the active sheet changes from one other sheet to another, so listeners
  // must bear repeated values.
  const $isActiveSheet = sheetManager.$activeSheetId.pipe(map(isActive))
  const $supportingViews = publisher<SupportingViews>()
  const subscriptions = new Subscription()
  /** Loads and frames may end later than the viewer. */
  const whileOpen =
    <Value>(take: (value: Value) => void) =>
    (value: Value) => {
      // Asked at each call, not when the function is wrapped, as the viewer may close in between.
      if (!subscriptions.closed) take(value)
    }
  /** The host waits no longer. The document is whole, and its next change is laid out. */
  function reportFailedLayout(error: unknown): void {
    console.error('The sheet could not be laid out:', error)
    send('SheetFigurePending', { pending: false })
  }

  // Sent before anything can be laid out or fail, so that `pending: false` can't overtake it.
  send('SheetFigurePending', { pending: true })
  const stage = makeSheetStage(state, isActive)
  const { sheetElement, contentLayer, viewport, $shownMetrics } = stage
  const previews = makeSheetPreviews(state.$sheet, linkPreviews)
  const figureArrival = makeFigureArrival<SheetFigure>({
    isAwaited: () => doesTypingAwaitLayout(state),
    publish(figure) {
      // The figure goes first: whoever handles the `layout` request then finds it in the state.
      $sheetFigure.next(figure)
      state.$editRequest.next({ kind: 'layout' })
    },
    // `drawing` is declared further down, and reading it before that would throw. It is ready in
    // time because no layout is asked for until `followChanges`.
    preview: figure => drawing.drawPreview(figure),
  })
  // `noteDrawing` is taken out here so that the returned viewer doesn't offer it.
  const { noteDrawing, ...progress } = makeDrawingProgress(figureArrival, send)
  const { tools, ...layouter } = makeSheetLayouter(state, sheetManager, {
    element: contentLayer.element,
    previews,
    onFigure: whileOpen(figureArrival.arrive),
    onFailed: reportFailedLayout,
  })
  const drawing = startDrawing({
    layer: contentLayer,
    sheetElement,
    $sheetFigure,
    $viewportMetrics: $shownMetrics,
    setContentBounds: viewport.setContentBounds,
    // Progress is noted in an animation frame after the drawing, unless the viewer has been closed
    // by then.
    onDrawn: () => requestAnimationFrame(whileOpen(noteDrawing)),
    onFailed: reportFailedLayout,
  })
  const overlay = createRichLinkOverlay({
    sheetId: id,
    sheetElement,
    layer: stage.overlayLayer,
    $sheetFigure: $sheetFigure.pipe(nonNullable()),
    $viewportMetrics: $shownMetrics,
    $isActiveSheet,
    focusMap: () => keyTargetOf(stage).focus({ preventScroll: true }),
    retry: previews.retry,
  })
  const $composerInputs = composerInputsOf(state, layouter.$layoutInput, tools, layouter.$loadEnded)

  subscriptions.add(followPage(stage, state, sheetManager))
  subscriptions.add(restoreViewport(stage, state))
  subscriptions.add(zoomReportsOf($shownMetrics).subscribe(report => send('UpdateZoomScale', report)))
  subscriptions.add(previews.observeWhile($isActiveSheet))
  // The first input passes a debounce, so the first layout runs after the subscriptions below are
  // in place.
  subscriptions.add(layouter.followChanges())
  // Composes the views again whenever the composers or their inputs change. The subscriptions
  // below draw the result, connect it to the text input and move the viewport.
  subscriptions.add(
    combineLatest([supportingViewComposersOfViewer(), $composerInputs])
      // Not in an operator: a composer that fails would end the stream for good.
      .subscribe(composingWithTextInput(views => $supportingViews.next(views))),
  )
  subscriptions.add(drawSupportingViews($supportingViews, { ...stage, ...drawing }))
  subscriptions.add(connectTextInput(stage, $supportingViews, state, sheetManager, send))
  subscriptions.add(keepTypedTextInView($supportingViews, stage))
  const reveal = (area: Rect) => revealAreaOrCaret(stage, area)
  subscriptions.add(followSupportingViews($supportingViews, { ...viewport, reveal }, isActive))
  subscriptions.add(subscribeQuickStyle(state, isActive, tools, send))
  // During an undo the state may hold metrics of another time, so the shown ones are preferred.
  // The state's serve until the viewport has reported some.
  subscriptions.add(handleEditRequests(state, () => $shownMetrics.value ?? state.$viewportMetrics.value, tools))
  subscriptions.add(cancelDragWhenLeft(state, $isActiveSheet))

  return {
    ...progress,
    sheetId: id,
    viewport: sheetElement,
    runLayoutOnce: layouter.runLayoutOnce,
    figureForExport: layouter.figureForExport,
    // The subscriptions end first, which makes `whileOpen` drop whatever still arrives during the
    // other steps. Figure arrival needs its own disposal, because its timers publish and preview
    // without asking `whileOpen`.
    dispose() {
      subscriptions.unsubscribe()
      figureArrival.dispose()
      drawing.dispose()
      overlay.dispose()
      viewport.dispose()
    },
  }
}
