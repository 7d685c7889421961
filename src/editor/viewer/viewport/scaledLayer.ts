import { makeSVGLayer, type SVGLayer } from '../../../toolkit/svg/svgLayer'
import type { ViewportMetrics } from '../../../toolkit/viewport/viewportMetrics'
import type { ViewportLayer } from './viewport'

export type ScaledLayer = Omit<SVGLayer, 'element'> & ViewportLayer

/**
 * An SVG layer for thousands of views. What moves and scales with the viewport is a plain box around the SVG: a change
 * to the SVG itself would have the browser lay out all its texts anew, with every step of a zoom.
 */
export function makeScaledLayer(document: Document): ScaledLayer {
  const layer = makeSVGLayer(document, { updateLayerElement: () => {}, updateLayerContentElement: () => {} })
  const { element: svg } = layer
  // The content lies all around the origin, outside of an SVG without a size of its own.
  svg.setAttribute('width', '1')
  svg.setAttribute('height', '1')
  svg.style.overflow = 'visible'

  const box = document.createElement('div')
  Object.assign(box.style, { position: 'absolute', left: '0', top: '0', transformOrigin: '0 0', pointerEvents: 'none' })
  box.append(svg)
  return {
    ...layer,
    element: box,
    updateForMetricsChange(metrics) {
      box.style.transform = cssTransformOfContent(metrics)
    },
    includes: node => node === box || layer.includes(node),
  }
}

/** Puts a box whose pixels are content units in its place on the scrollable area; for a transform origin of 0 0. */
export function cssTransformOfContent({ contentMargins, contentBounds, zoomScale }: ViewportMetrics): string {
  const x = contentMargins.left - contentBounds.x * zoomScale
  const y = contentMargins.top - contentBounds.y * zoomScale
  return `translate(${x}px, ${y}px) scale(${zoomScale})`
}
