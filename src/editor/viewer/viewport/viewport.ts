/*
 * Makes an element into a viewport, with layers that draw, a transparent layer that gives it
 * something to scroll, and interpreters for the input. Input, scrolling and the methods of the
 * returned object all end up as requests to one function, which holds the current state and lets a
 * handler derive the next one. If the metrics differ afterwards, the layers are updated first,
 * then the element is scrolled, and listeners are told last. The state is therefore the truth, and
 * the scroll position of the element follows it.
 */
import { isStructurallyEqual } from '../../../basics/equality'
import { type Insets, zeroInsets } from '../../../basics/geometry/insets'
import { type Point, zeroPoint } from '../../../basics/geometry/point'
import { type Rect, zeroRect } from '../../../basics/geometry/rect'
import type { EditRequest, ViewportRequest } from '../../../editing/context/editRequest'
import { sizeOfElement } from '../../../interaction/input/browsing'
import { makeEventHub } from '../../../interaction/input/eventHub'
import {
  type DraggingMode,
  type EventInterpreter,
  type InterpretationOptions,
  startInterpretingEvents,
} from '../../../interaction/input/eventInterpretation'
import { makeElementScrollingManager } from '../../../interaction/input/scrollingManager'
import { cssPx } from '../../../toolkit/svg/cssText'
import {
  initialViewportMetricsWith,
  transformFromViewport,
  type ViewportMetrics,
} from '../../../toolkit/viewport/viewportMetrics'
import { makeViewportRequestHandler, type ViewportState } from './viewportRequests'

/** Something drawn over the whole scrollable area. */
export interface ViewportLayer {
  readonly element: Element
  /**
   * Called only when the metrics have changed, and before the element scrolls to its new place.
   */
  updateForMetricsChange(metrics: ViewportMetrics): void
  /** Whether a node of the page belongs to the layer. */
  includes(node: Node): boolean
}

export type ViewportOptions = Pick<
  InterpretationOptions,
  'debugOriginalEvent' | 'shouldShiftKeyFlipScrollDirection' | 'textInputManager' | 'onFocusChange'
> & {
  readonly eventInterpreters?: readonly EventInterpreter[]
  /** Also told the first metrics, when the current work is done. */
  readonly onViewportMetricsChange?: (metrics: ViewportMetrics) => void
  /** Positions are in content coordinates. */
  readonly onEditRequest?: (request: EditRequest) => void
  /** Null closes an open menu. */
  readonly onContextMenu?: (
    place: { readonly locationInDOMElement: Point; readonly locationInContent: Point } | null,
  ) => void
  /** Drawn above all other layers. */
  readonly overlayLayers?: readonly ViewportLayer[]
  /**
   * The initial values are read once, for the first metrics. Later changes go through the methods
   * of the viewport.
   */
  readonly initialViewportInsets?: Insets
  readonly initialContentBounds?: Rect
  readonly initialZoomScale?: number
  readonly initialCenter?: Point
  readonly minimumZoomScale?: number
  readonly maximumZoomScale?: number
}

/** Shows a part of the content, and turns the person's input into requests. */
export interface Viewport {
  setContentBounds(bounds: Rect): void
  setViewportInsets(insets: Insets): void
  centerOn(point: Point, zoomScale?: number): void
  fitContent(margins: Insets): void
  focus(): void
  /** To be called whenever the element may have another size. */
  checkSize(): void
  /** Scrolls smoothly until an area of the content is visible. */
  reveal(area: Rect): void
  setDraggingMode(mode: DraggingMode | null | undefined): void
  /** Whether somebody is panning or pinching. */
  isMovedByHand(): boolean
  /** Scrolls back to where the metrics say that the viewport is. */
  restoreViewportState(): void
  includes(node: Node): boolean
  dispose(): void
}

export function makeViewer(
  element: HTMLElement,
  layers: readonly ViewportLayer[],
  options: ViewportOptions = {},
): Viewport {
  const {
    onViewportMetricsChange,
    onEditRequest,
    onContextMenu,
    textInputManager,
    overlayLayers = [],
    minimumZoomScale = 1,
    maximumZoomScale = 1,
  } = options
  // The text input follows the metrics and counts as part of the viewport like any layer, but it
  // brings two elements, which are appended separately.
  const allLayers = [...layers, ...overlayLayers, ...(textInputManager ? [textInputManager] : [])]
  const scrollLayer = makeScrollLayer(element.ownerDocument)
  // Later elements lie above earlier ones: the scroll layer covers the drawing and takes its
  // input, while the overlays stay above the scroll layer.
  element.append(...layers.map(layer => layer.element), scrollLayer, ...overlayLayers.map(layer => layer.element))
  if (textInputManager) element.append(textInputManager.style, textInputManager.container)

  let draggingMode: DraggingMode = 'default'
  let state: ViewportState = {
    metrics: initialViewportMetricsWith(
      sizeOfElement(element),
      options.initialViewportInsets ?? zeroInsets,
      options.initialContentBounds ?? zeroRect,
      options.initialZoomScale ?? 1,
      options.initialCenter ?? zeroPoint,
    ),
    gestureSession: null,
  }
  /** A fit that was asked for before there was any content. */
  let awaitedFit: ViewportRequest | null = null
  const handleRequest = makeViewportRequestHandler({ minimumZoomScale, maximumZoomScale })
  const viewportChanges = makeEventHub()
  const scrollingManager = makeElementScrollingManager(element, scrollRequest => {
    // An element that is resized may scroll by itself before anyone calls `checkSize`. Nobody looked elsewhere then.
    const { width, height } = state.metrics.viewportSize
    // If the metrics say 500 by 500 and the element is now 500 by 300, the scroll request is
    // dropped and the new size is adapted to instead.
    const viewportSize = sizeOfElement(element)
    if (viewportSize.width === width && viewportSize.height === height) request(scrollRequest)
    else request({ kind: 'adaptToViewportSizeChange', viewportSize })
  })

  function request(viewportRequest: ViewportRequest): void {
    const former = state.metrics
    // Content without a width gives no scale to fit it with. The request is kept until there are
    // bounds, and a later fit replaces an earlier one.
    if (viewportRequest.kind === 'fitContent' && former.contentBounds.width === 0) {
      awaitedFit = viewportRequest
      return
    }
    // The state is replaced even if the metrics stay equal, because a gesture session may have
    // begun or ended. In that case nobody is told.
    state = handleRequest(state, viewportRequest)
    const { metrics } = state
    if (metrics === former || isStructurallyEqual(metrics, former)) return
    for (const layer of allLayers) layer.updateForMetricsChange(metrics)
    // The scroll layer must have its new size before the element scrolls, since a browser limits
    // scrolling to what there is. In an element 500 wide, a layer of 1000 allows no location
    // beyond 500; 800 can be reached only once the layer has grown.
    if (metrics.layerSize !== former.layerSize) sizeScrollLayer(metrics)
    const isSmooth = viewportRequest.kind === 'reveal' && 'smooth' in viewportRequest && viewportRequest.smooth
    scrollingManager.scrollTo(metrics.viewportLocation, { smooth: isSmooth === true })
    viewportChanges.publish()
    onViewportMetricsChange?.(metrics)
  }

  function sizeScrollLayer({ layerSize }: ViewportMetrics): void {
    scrollLayer.style.width = cssPx(layerSize.width)
    scrollLayer.style.height = cssPx(layerSize.height)
  }

  // Reads the metrics at each call, so a point is converted with the scale and location of that
  // moment.
  const toContent = (point: Point): Point => transformFromViewport(point, state.metrics)
  const stopInterpreting = startInterpretingEvents(element, {
    observeViewportChange: viewportChanges.subscribe,
    onViewportRequest: request,
    ...(onEditRequest && {
      onEditRequest: (editRequest: EditRequest) => onEditRequest(transformPointerRequest(editRequest, toContent)),
    }),
    ...(onContextMenu && {
      onContextMenu: (location: Point | null) =>
        onContextMenu(location && { locationInDOMElement: location, locationInContent: toContent(location) }),
    }),
    ...(options.debugOriginalEvent && { debugOriginalEvent: options.debugOriginalEvent }),
    eventInterpreters: options.eventInterpreters,
    shouldShiftKeyFlipScrollDirection: options.shouldShiftKeyFlipScrollDirection ?? false,
    // Asked for anew through a function, so a mode that is set later holds without starting the
    // interpretation again.
    getDraggingMode: () => draggingMode,
    onFocusChange: options.onFocusChange,
    textInputManager,
    scrollingManager,
  })

  element.style.touchAction = 'auto'
  sizeScrollLayer(state.metrics)
  // By then the caller has the viewport in hand. The metrics are read when this runs, so they
  // include requests made in the same turn, which have already been told once by themselves.
  queueMicrotask(() => onViewportMetricsChange?.(state.metrics))
  // An element needs a tab index to take the focus. One that the page has set is left alone, here
  // and on disposal.
  const hadTabIndex = element.hasAttribute('tabindex')
  if (!hadTabIndex) element.tabIndex = 0

  const includes = (node: Node) => node === element || allLayers.some(layer => layer.includes(node))
  return {
    // The bounds go first, because a fit is put off for as long as the metrics have content
    // without a width.
    setContentBounds(contentBounds) {
      request({ kind: 'adaptToContentBoundsChange', contentBounds })
      if (awaitedFit) request(awaitedFit)
      awaitedFit = null
    },
    setViewportInsets: viewportInsets => request({ kind: 'adaptToViewportInsetsChange', viewportInsets }),
    centerOn: (preferredVisibleAreaCenter, preferredZoomScale) =>
      request({
        kind: 'centerOn',
        preferredVisibleAreaCenter,
        ...(preferredZoomScale !== undefined && { preferredZoomScale }),
      }),
    fitContent: margins => request({ kind: 'fitContent', margins }),
    // A focus that is already inside, such as in the text input, stays where it is; taking it away
    // would interrupt typing.
    focus() {
      const { activeElement } = element.ownerDocument
      if (!activeElement || !includes(activeElement)) element.focus()
    },
    checkSize: () => request({ kind: 'adaptToViewportSizeChange', viewportSize: sizeOfElement(element) }),
    reveal: area => request({ kind: 'reveal', area, smooth: true }),
    setDraggingMode(mode) {
      draggingMode = mode ?? 'default'
    },
    isMovedByHand: () => state.gestureSession !== null,
    // Goes past `request`, which doesn't scroll when the metrics stay the same.
    restoreViewportState: () => scrollingManager.scrollTo(state.metrics.viewportLocation),
    includes,
    dispose() {
      stopInterpreting()
      if (!hadTabIndex) element.removeAttribute('tabindex')
    },
  }
}

/** Lies over the drawing, takes the input, and is what makes the element scroll. */
function makeScrollLayer(document: Document): HTMLElement {
  // Has no size until the metrics give it one. Though transparent, it receives pointer events, and
  // `touchAction` keeps the browser from panning or zooming by itself when a touch begins here.
  const layer = document.createElement('div')
  Object.assign(layer.style, {
    position: 'absolute',
    left: '0',
    top: '0',
    background: 'transparent',
    pointerEvents: 'auto',
    touchAction: 'none',
  })
  return layer
}

/** A request at a point, at the point's transform; any other request as it is. */
export function transformPointerRequest(request: EditRequest, transform: (point: Point) => Point): EditRequest {
  // Both coordinates are needed for a point. The result is a copy, so the request that came in
  // keeps its own coordinates.
  if (!('x' in request) || !('y' in request)) return request
  const { x, y } = transform({ x: request.x, y: request.y })
  return { ...request, x, y }
}
