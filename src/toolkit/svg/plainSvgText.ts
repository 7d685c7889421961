/*
 * Replaces the foreignObject elements of a drawing in place with SVG text, or removes those that
 * yield none. For each, the first div or link inside gives the alignment and the fonts, and its
 * spans give the runs of text with their own styles. Styles are read from the style attribute
 * alone, not from style sheets, and are written as attributes.
 */
import { SVGNamespace } from './elements'

type InlineStyle = ReadonlyMap<string, string>

interface TextRun {
  readonly text: string
  readonly style: InlineStyle
}

/** For programs that draw SVG without HTML: every block of text becomes one line of SVG text in its middle. */
export function convertForeignObjectToSVGText(svg: Element): void {
  for (const foreignObject of [...svg.querySelectorAll('foreignObject')]) {
    const text = foreignObjectToText(foreignObject)
    if (text) foreignObject.replaceWith(text)
    else foreignObject.remove()
  }
}

/** Null for an object without size or text. */
function foreignObjectToText(foreignObject: Element): Element | null {
  // A missing or unreadable length counts as 0, which leads to the removal of the object.
  const lengthOf = (name: string) => Number.parseFloat(foreignObject.getAttribute(name) ?? '') || 0
  const [width, height] = [lengthOf('width'), lengthOf('height')]
  const block = foreignObject.querySelector('div, a')
  const runs = block ? extractTextSpans(block) : []
  if (width === 0 || height === 0 || !block || runs.length === 0) return null

  const create = (name: string) => foreignObject.ownerDocument.createElementNS(SVGNamespace, name)
  const blockStyle = inlineStyleOf(block)
  const text = create('text')
  const transform = foreignObject.getAttribute('transform')
  if (transform !== null) text.setAttribute('transform', transform)
  // A centered block 200 wide gets x 100 and the anchor middle; aligned right, x 200 and the
  // anchor end. Other alignments, or none, start at 0.
  const [anchor, share] = ANCHORS.get(blockStyle.get('text-align') ?? '') ?? ['start', 0]
  text.setAttribute('x', String(width * share))
  text.setAttribute('text-anchor', anchor)
  text.setAttribute('y', String(height / 2))
  text.setAttribute('dominant-baseline', 'central')
  applyFontAttrs(text, blockStyle)
  for (const run of runs) {
    // A single run is written into the text element itself; several become one tspan each, in
    // order.
    const element = runs.length === 1 ? text : text.appendChild(create('tspan'))
    applyFontAttrs(element, run.style, blockStyle)
    element.textContent = run.text
  }
  return text
}

/** By alignment: the anchor, and its place as a share of the width. */
const ANCHORS = new Map<string, readonly [string, number]>([
  ['center', ['middle', 0.5]],
  ['right', ['end', 1]],
  ['end', ['end', 1]],
])

function extractTextSpans(block: Element): TextRun[] {
  const runs = [...block.children]
    .filter(child => child.localName === 'span')
    .flatMap(span => {
      // A span that holds spans is opened up, so that no text is taken twice.
      if (span.querySelector('span')) return extractTextSpans(span)
      return span.textContent ? [{ text: span.textContent, style: inlineStyleOf(span) }] : []
    })
  // Without spans the whole text is one run. Its empty style lets the block's values through in
  // applyFontAttrs.
  return runs.length === 0 && block.textContent ? [{ text: block.textContent, style: new Map() }] : runs
}

/** The CSS property, the attribute that it becomes, and the value that needn't be said. */
const FONT_ATTRIBUTES = [
  ['font-family', 'font-family'],
  ['font-size', 'font-size'],
  ['font-weight', 'font-weight'],
  ['font-style', 'font-style', 'normal'],
  ['color', 'fill'],
  ['text-decoration', 'text-decoration', 'none'],
] as const

function applyFontAttrs(element: Element, style: InlineStyle, fallbackStyle?: InlineStyle): void {
  for (const [property, attribute, plain] of FONT_ATTRIBUTES) {
    const value = style.get(property) ?? fallbackStyle?.get(property)
    if (value !== undefined && value !== plain) element.setAttribute(attribute, value.replaceAll('"', "'"))
  }
}

const inlineStyleOf = (element: Element) => parseInlineStyle(element.getAttribute('style') ?? '')

function parseInlineStyle(text: string): InlineStyle {
  const style = new Map<string, string>()
  for (const declaration of text.split(';')) {
    const colon = declaration.indexOf(':')
    const [name, value] = [declaration.slice(0, colon).trim(), declaration.slice(colon + 1).trim()]
    // Without a colon the index is -1 and the slices are useless: bold would give the name bol and
    // the value bold. Of a property given twice the last value stays.
    if (colon >= 0 && name && value) style.set(name, value)
  }
  return style
}
