import { asapScheduler, combineLatest, filter, fromEvent, type Observable, observeOn, Subscription } from 'rxjs'
import { centerOf } from '../../basics/geometry/rect'
import { makeBrowsingInterpreter } from '../../interaction/input/browsing'
import { makeMouseInterpreter } from '../../interaction/input/mouse'
import { makeTouchInterpreter } from '../../interaction/input/touch/touch'
import { makeScaleScrollChangeInterpreter } from '../../interaction/input/zoomCommands'
import { makeTextInputManager, type TextInputManager } from '../../interaction/text/textInputManager'
import { nonNullable, publisher } from '../../toolkit/streams/streams'
import type { TextAttributes } from '../../toolkit/text/textSpan'
import { type ViewportMetrics, visibleAreaOf } from '../../toolkit/viewport/viewportMetrics'
import { makeDropInterpreterOfPage } from '../clipboard/externalDrops'
import { makeRichLinkOverlayLayer, type RichLinkOverlayLayer } from '../linkPreviews/overlay/overlayLayer'
import { $viewportInsets } from '../pageState'
import type { SheetManager } from '../sheets/sheetManager'
import type { SheetState } from '../sheets/sheetState'
import { makeKeyboardInterpreterOfPage } from './titleTyping'
import { makeScaledLayer, type ScaledLayer } from './viewport/scaledLayer'
import { makeViewer, type Viewport } from './viewport/viewport'

/** The sheet's element with all that lies in it, before anything is drawn. */
export interface SheetStage {
  readonly sheetElement: HTMLElement
  readonly contentLayer: ScaledLayer
  readonly supportingLayer: ScaledLayer
  readonly overlayLayer: RichLinkOverlayLayer
  readonly viewport: Viewport
  /** What is really shown. The state's metrics are those of another time while an undo brings them back. */
  readonly $shownMetrics: Observable<ViewportMetrics> & { readonly value: ViewportMetrics | undefined }
  readonly textInputManager: TextInputManager
  readonly $typingAttributes: Observable<TextAttributes>
}

/** Adds the sheet's element to the page. What the person does in it arrives in the state as edit requests. */
export function makeSheetStage(state: SheetState, isActive: () => boolean): SheetStage {
  const { id, $viewportMetrics } = state
  const contentLayer = makeScaledLayer(document)
  const supportingLayer = makeScaledLayer(document)
  const overlayLayer = makeRichLinkOverlayLayer(document)
  const sheetElement = createSheetElement(id)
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
      if (isActive()) state.$editRequest.next(request)
    },
    eventInterpreters: [
      makeBrowsingInterpreter(),
      makeKeyboardInterpreterOfPage(),
      makeDropInterpreterOfPage(state, isActive),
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
  return {
    sheetElement,
    contentLayer,
    supportingLayer,
    overlayLayer,
    viewport,
    $shownMetrics,
    textInputManager,
    $typingAttributes,
  }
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

/** What keys on the map are for: the title that is edited there, or the sheet. */
export const keyTargetOf = ({ sheetElement, textInputManager }: SheetStage): HTMLElement =>
  textInputManager.isActive() ? textInputManager.container : sheetElement

/** What the host and the page want of the viewport. */
export function followPage(
  stage: SheetStage,
  { id, $centerOnRequest, $viewportEvent }: SheetState,
  { $activeSheetId, isActiveSheet }: SheetManager,
): Subscription {
  const { sheetElement, viewport } = stage
  const subscriptions = new Subscription()
  const sizeObserver = new ResizeObserver(viewport.checkSize)
  sizeObserver.observe(sheetElement)
  subscriptions.add(() => sizeObserver.disconnect())
  subscriptions.add($viewportEvent.subscribe(event => sheetElement.dispatchEvent(event)))
  // In WebKit nothing in the page has the focus once another frame has had it, and the body gets the keys.
  subscriptions.add(
    fromEvent<KeyboardEvent>(document.body, 'keydown')
      .pipe(filter(({ target }) => target === document.body && isActiveSheet(id)))
      .subscribe(event => {
        if (!keyTargetOf(stage).dispatchEvent(new KeyboardEvent(event.type, event))) event.preventDefault()
      }),
  )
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
export function restoreViewport(
  { $shownMetrics, viewport }: SheetStage,
  { $viewportMetrics }: SheetState,
): Subscription {
  return $viewportMetrics.pipe(observeOn(asapScheduler)).subscribe(() => {
    const wanted = $viewportMetrics.value
    if (!$shownMetrics.value || wanted === $shownMetrics.value) return
    if (wanted.viewportSize.width > 0) viewport.centerOn(centerOf(visibleAreaOf(wanted)), wanted.zoomScale)
    if ($viewportMetrics.value === wanted) $viewportMetrics.next($shownMetrics.value)
  })
}
