/*
 * Builds the HTML layer that holds the overlay's elements, and keeps it in step with the viewport.
 * The outer element takes the layer's size, while the inner one gets the transform, so items
 * placed inside can use sheet coordinates unchanged at any zoom.
 */
import { cssPx } from '../../../toolkit/svg/cssText'
import { cssTransformOfContent } from '../../viewer/viewport/scaledLayer'
import type { ViewportLayer } from '../../viewer/viewport/viewport'
import styles from './overlay.css?inline'

/** HTML over the drawing, moved and scaled with it. */
export type RichLinkOverlayLayer = ViewportLayer & {
  /** Inside it, a pixel is a unit of the sheet. */
  readonly contentElement: HTMLElement
}

export function makeRichLinkOverlayLayer(document: Document): RichLinkOverlayLayer {
  injectStyles(document)
  const element = makeBlock(document, 'rlo-layer')
  const contentElement = makeBlock(document, 'rlo-content-layer')
  element.dataset.viewerLayer = 'rich-link-overlay'
  element.append(contentElement)
  return {
    element,
    contentElement,
    updateForMetricsChange(metrics) {
      element.style.width = cssPx(metrics.layerSize.width)
      element.style.height = cssPx(metrics.layerSize.height)
      contentElement.style.transform = cssTransformOfContent(metrics)
    },
    includes: node => element.contains(node),
  }
}

export function makeBlock(document: Document, className: string, textContent = ''): HTMLElement {
  // The text is set as plain text, so markup in a failure message shows as characters.
  return Object.assign(document.createElement('div'), { className, textContent })
}

/**
 * Held weakly, so that remembering a document doesn't keep it in memory.
 */
const styledDocuments = new WeakSet<Document>()

function injectStyles(document: Document): void {
  if (styledDocuments.has(document)) return
  styledDocuments.add(document)
  document.head.append(Object.assign(document.createElement('style'), { textContent: styles }))
}
