import {
  asapScheduler,
  combineLatest,
  debounceTime,
  distinctUntilChanged,
  map,
  type Observable,
  Subscription,
} from 'rxjs'
import { composeContentViews } from '../../layout/composition/contentViews'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { computeContentRenderableArea } from '../../layout/queries/figureBounds'
import type { Rgba } from '../../toolkit/color/rgba'
import { type Rect, zeroRect } from '../../toolkit/geometry/rect'
import { deepCompare, nonNullable, publisher } from '../../toolkit/streams/streams'
import { toCSSColor } from '../../toolkit/svg/cssText'
import type { SVGLayer } from '../../toolkit/svg/svgLayer'
import { renderingAreaOf, type ViewportMetrics } from '../../toolkit/viewport/viewportMetrics'

/**
 * Sides of the tiles by which content is drawn, in content units. Nothing is composed anew within a tile; with tiles of
 * several screens, the step into the next one would take several frames.
 */
const renderableAreaTileWidth = 1000

export type ContentDrawing = {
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
}: {
  readonly layer: Pick<SVGLayer, 'render'>
  readonly sheetElement: HTMLElement
  readonly $sheetFigure: Observable<SheetFigure | null>
  readonly $viewportMetrics: Observable<ViewportMetrics>
  setContentBounds(bounds: Rect): void
  onDrawn(): void
}): ContentDrawing {
  let shownBounds: Rect = zeroRect
  let shownBackground: Rgba | null = null
  const $renderableArea = publisher<Rect>()

  function draw(figure: SheetFigure, visibleArea: Rect): void {
    const { bounds, views, backgroundColor } = composeContentViews(figure, { visibleArea })
    if (!deepCompare(bounds, shownBounds)) {
      shownBounds = bounds
      setContentBounds(bounds)
    }
    layer.render(views)
    if (!deepCompare(backgroundColor, shownBackground)) {
      shownBackground = backgroundColor
      sheetElement.style.backgroundColor = toCSSColor(backgroundColor) ?? ''
    }
    onDrawn()
  }

  const subscriptions = new Subscription()
  subscriptions.add(
    $viewportMetrics
      .pipe(
        map(metrics => computeContentRenderableArea(renderingAreaOf(metrics), renderableAreaTileWidth)),
        distinctUntilChanged<Rect>(deepCompare),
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
