import type { ViewPatch, ViewRecord } from '../view/viewRecord'
import type { ViewportMetrics } from '../viewport/viewportMetrics'
import { SVGNamespace, XMLNamespace } from './elements'
import { type FrameRequest, makeAnimationController, makeTransitionPhaseReconciler } from './rendering/opacityAnimation'
import { applyViewPatches, elementOfView, renderViewsIntoElement, wasCreatedFor } from './rendering/viewRendering'
import { withoutControlCharacters } from './xmlText'

/** Runs a job now or later. */
export type Scheduler = (job: () => void) => void

/** A value, or a function that gives it when a job gets to run. */
type Input<Value> = Value | (() => Value)

export interface SVGLayer {
  readonly element: SVGSVGElement
  updateForMetricsChange(metrics: ViewportMetrics): void
  render(views: Input<readonly ViewRecord[]>): void
  renderPatches(patches: Input<readonly ViewPatch[]>): void
  /** The element that shows a view since the last full render. */
  getElementById(viewId: string): Element | null
  /** Whether a node of the page belongs to the layer. */
  includes(node: Node): boolean
}

export interface SVGLayerOptions {
  /** Called once for full renders and once for patches; without it jobs run at once. */
  readonly debouncerFactory?: () => Scheduler
  readonly idPrefix?: string
  readonly updateLayerElement?: (element: SVGSVGElement, metrics: ViewportMetrics) => void
  readonly updateLayerContentElement?: (element: SVGGElement, metrics: ViewportMetrics) => void
  readonly rendersHyperlinks?: boolean
}

/** A long-lived SVG that is kept in step with lists of view records. */
export function makeSVGLayer(document: Document, options: SVGLayerOptions = {}): SVGLayer {
  const {
    debouncerFactory = () => job => job(),
    idPrefix = generateIdPrefix(),
    updateLayerElement = resizeToLayer,
    updateLayerContentElement = placeContent,
    rendersHyperlinks = false,
  } = options
  const scheduleRender = debouncerFactory()
  const schedulePatches = debouncerFactory()

  const element = createSVG(document)
  element.style.position = 'absolute'
  element.style.pointerEvents = 'none'
  const content = document.createElementNS(SVGNamespace, 'g')
  element.append(content)

  let lastInput: Input<readonly ViewRecord[]> = []
  const window = document.defaultView
  const requestFrame: FrameRequest | null = window && (callback => window.requestAnimationFrame(callback))
  const controller = requestFrame && makeAnimationController(requestFrame)
  const phases = controller && makeTransitionPhaseReconciler(controller, () => render(lastInput))

  function render(input: Input<readonly ViewRecord[]>): void {
    lastInput = input
    scheduleRender(() => {
      const views = evaluate(input)
      const shownViews = phases ? phases.reconcile(views) : views
      renderViewsIntoElement(content, shownViews, { idPrefix, rendersHyperlinks }, controller)
    })
  }

  return {
    element,
    updateForMetricsChange(metrics) {
      updateLayerElement(element, metrics)
      updateLayerContentElement(content, metrics)
    },
    render,
    renderPatches: input => schedulePatches(() => applyViewPatches(content, evaluate(input), controller)),
    getElementById: viewId => elementOfView(content, viewId),
    includes: node => node === element || node === content || wasCreatedFor(content, node),
  }
}

function evaluate<Value extends readonly unknown[]>(input: Input<Value>): Value {
  return typeof input === 'function' ? input() : input
}

function createSVG(document: Document): SVGSVGElement {
  const element = document.createElementNS(SVGNamespace, 'svg')
  element.setAttribute('xmlns', SVGNamespace)
  element.setAttribute('version', '1.1')
  return element
}

function resizeToLayer(element: SVGSVGElement, { layerSize }: ViewportMetrics): void {
  writeIfChanged(element, 'width', String(layerSize.width))
  writeIfChanged(element, 'height', String(layerSize.height))
}

function placeContent(element: SVGGElement, { contentMargins, contentBounds, zoomScale }: ViewportMetrics): void {
  writeIfChanged(
    element,
    'transform',
    `translate(${contentMargins.left}, ${contentMargins.top}) scale(${zoomScale}, ${zoomScale}) ` +
      `translate(${-contentBounds.x}, ${-contentBounds.y})`,
  )
}

// Even the same value would have the browser lay out the whole drawing anew, with every step of a scroll.
function writeIfChanged(element: Element, name: string, value: string): void {
  if (element.getAttribute(name) !== value) element.setAttribute(name, value)
}

let generatedPrefixes = 0

// The random part keeps prefixes apart when markup of several pages ends up in one document.
function generateIdPrefix(): string {
  generatedPrefixes++
  return `vk${generatedPrefixes}-${Math.random().toFixed(6).slice(2)}-`
}

export interface PreviewOptions {
  readonly idPrefix?: string
  readonly rendersHyperlinks?: boolean
  /** A style sheet to put into the SVG. */
  readonly style?: string
}

/** A standalone SVG of one view tree, for previews and image export. */
export function makePreviewSVG(view: ViewRecord, document: Document, options: PreviewOptions = {}): SVGSVGElement {
  const { idPrefix = generateIdPrefix(), rendersHyperlinks = false, style = '' } = options
  const element = createSVG(document)
  const width = view.width ?? 0
  const height = view.height ?? 0
  element.setAttribute('viewBox', `0 0 ${width} ${height}`)
  element.setAttribute('width', String(width))
  element.setAttribute('height', String(height))
  // Chinese and Japanese letter forms differ, and the SVG leaves the page that says which to use.
  const language = document.documentElement.lang
  if (language) element.setAttributeNS(XMLNamespace, 'xml:lang', language)
  const root = document.createElementNS(SVGNamespace, 'g')
  element.append(root)
  renderViewsIntoElement(root, [view], { idPrefix, rendersHyperlinks })
  if (style.trim() !== '') {
    const styleElement = document.createElementNS(SVGNamespace, 'style')
    styleElement.setAttribute('type', 'text/css')
    styleElement.append(document.createTextNode(style))
    const definitions = document.createElementNS(SVGNamespace, 'defs')
    definitions.append(styleElement)
    element.prepend(definitions)
  }
  removeControlCharacters(element, document)
  return element
}

function removeControlCharacters(root: Element, document: Document): void {
  // To look at each attribute takes longer than to draw, and hardly any map has such characters.
  const { outerHTML } = root
  if (withoutControlCharacters(outerHTML) === outerHTML) return
  const texts = document.createTreeWalker(root, NodeFilter.SHOW_TEXT)
  for (let node = texts.nextNode(); node; node = texts.nextNode()) cleanValue(node)
  for (const element of root.querySelectorAll('*')) for (const attribute of element.attributes) cleanValue(attribute)
}

function cleanValue(node: Node): void {
  const text = node.nodeValue ?? ''
  const cleaned = withoutControlCharacters(text)
  if (cleaned !== text) node.nodeValue = cleaned
}

/** The source when an image element can load it, else null. */
export function validateImageSource(document: Document, source: string | null | undefined): Promise<string | null> {
  if (!source) return Promise.resolve(null)
  return new Promise(resolve => {
    const image = document.createElement('img')
    image.onload = () => resolve(source)
    image.onerror = () => resolve(null)
    image.src = source
  })
}
