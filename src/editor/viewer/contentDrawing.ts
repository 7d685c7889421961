import {
  asapScheduler,
  combineLatest,
  debounceTime,
  distinctUntilChanged,
  map,
  type Observable,
  Subscription,
} from 'rxjs'
import { isStructurallyEqual } from '../../basics/equality'
import { inset, insetsOf } from '../../basics/geometry/insets'
import { type Rect, zeroRect } from '../../basics/geometry/rect'
import { composeContentViews } from '../../layout/composition/contentViews'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { computeContentRenderableArea } from '../../layout/queries/figureBounds'
import type { Rgba } from '../../toolkit/color/rgba'
import { nonNullable, publisher } from '../../toolkit/streams/streams'
import { toCSSColor } from '../../toolkit/svg/cssText'
import type { SVGLayer } from '../../toolkit/svg/svgLayer'
import { mayShowIn } from '../../toolkit/view/viewTree'
import { renderingAreaOf, type ViewportMetrics } from '../../toolkit/viewport/viewportMetrics'

/**
 * Sides of the tiles by which content is drawn, in pixels. Nothing is composed anew within a tile. The browser goes
 * through all that is drawn whenever anything in it changes. With tiles as large as the window, much of that is unseen,
 * and a step into the next tile takes several frames.
 */
const renderableAreaTileWidth = 250

/** How far around the tiles views stay in the page, in content units: a topic may have thousands of siblings. */
const reachAroundTiles = 2000

export interface ContentDrawing {
  /** The tiles that are drawn, in content coordinates. */
  readonly $renderableArea: Observable<Rect>
  /** Draws a figure that isn't published yet. */
  drawPreview(figure: SheetFigure): void
  dispose(): void
}

/** Draws each published figure, as far as the viewport shows it, and tells what the viewport has to know. */
export function startDrawing({
  layer,
  sheetElement,
  $sheetFigure,
  $viewportMetrics,
  setContentBounds,
  onDrawn,
  onFailed,
}: {
  readonly layer: Pick<SVGLayer, 'render'>
  readonly sheetElement: HTMLElement
  readonly $sheetFigure: Observable<SheetFigure | null>
  readonly $viewportMetrics: Observable<ViewportMetrics>
  setContentBounds(bounds: Rect): void
  onDrawn(): void
  /** Parts of a figure are computed when they are first drawn, and may fail only then. The next figure is drawn again. */
  onFailed(error: unknown): void
}): ContentDrawing {
  let shownBounds: Rect = zeroRect
  let shownBackground: Rgba | null = null
  const $renderableArea = publisher<Rect>()

  function draw(figure: SheetFigure, visibleArea: Rect): void {
    let content: ReturnType<typeof composeContentViews>
    try {
      content = composeContentViews(figure, { visibleArea })
    } catch (error) {
      onFailed(error)
      return
    }
    const { bounds, views, backgroundColor } = content
    if (!isStructurallyEqual(bounds, shownBounds)) {
      shownBounds = bounds
      setContentBounds(bounds)
    }
    const nearbyArea = inset(visibleArea, insetsOf(-reachAroundTiles))
    layer.render(views.filter(view => mayShowIn(nearbyArea, view)))
    if (!isStructurallyEqual(backgroundColor, shownBackground)) {
      shownBackground = backgroundColor
      sheetElement.style.backgroundColor = toCSSColor(backgroundColor) ?? ''
    }
    onDrawn()
  }

  const subscriptions = new Subscription()
  subscriptions.add(
    $viewportMetrics
      .pipe(
        map(metrics => computeContentRenderableArea(renderingAreaOf(metrics), tileWidthAt(metrics.zoomScale))),
        distinctUntilChanged<Rect>(isStructurallyEqual),
      )
      .subscribe(area => $renderableArea.next(area)),
  )
  subscriptions.add(
    combineLatest([$sheetFigure.pipe(nonNullable(), distinctUntilChanged()), $renderableArea])
      // Changes that are made in one turn are drawn once.
      .pipe(debounceTime(0, asapScheduler))
      .subscribe(([figure, area]) => draw(figure, area)),
  )

  return {
    $renderableArea,
    drawPreview(figure) {
      if ($renderableArea.value) draw(figure, $renderableArea.value)
    },
    dispose: () => subscriptions.unsubscribe(),
  }
}

/** In content units. A map that is zoomed out keeps its tiles for a while: other ones would have it composed anew. */
function tileWidthAt(zoomScale: number): number {
  return renderableAreaTileWidth * 2 ** Math.max(0, Math.round(-Math.log2(zoomScale)))
}
