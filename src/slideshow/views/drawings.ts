import { parseCleanSVG } from '../../toolkit/notes/cleaner'
import { makeSvgElement } from './elements'

// A talk shows the same few icons and shapes over and over, and cleaning one takes a millisecond.
const cleanDrawings = new Map<string, SVGSVGElement | null>()

/** A new element for SVG markup, which may come from another person's page; an empty one for what is no drawing. */
export function makeDrawing(markup: string): SVGSVGElement {
  if (!cleanDrawings.has(markup)) cleanDrawings.set(markup, parseCleanSVG(markup))
  const drawing = cleanDrawings.get(markup)
  return drawing ? document.importNode(drawing, true) : makeSvgElement('svg')
}

let definitionCount = 0

/** An id for a marker or a clip path. A box id won't do: it may hold blanks and brackets, which `url()` can't. */
export function nextDefinitionId(prefix: string): string {
  return `${prefix}-${++definitionCount}`
}

/** Adds the clip path to the drawing and clips one of its elements by it. */
export function clipByPath(drawing: SVGSVGElement, clipped: Element, pathData: string): void {
  const id = nextDefinitionId('clip-path')
  drawing.append(makeSvgElement('clipPath', { id }, makeSvgElement('path', { d: pathData, 'stroke-width': 21 })))
  clipped.setAttribute('clip-path', `url(#${id})`)
}
