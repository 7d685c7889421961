import createPurifier, { type Config } from 'dompurify'
import { leadsOutOfArchive } from '../../document/archive/entryPaths'
import { safeLinkTarget } from '../svg/safeLink'
import { inertDocument, parseInertHTML } from './inertHTML'
import { AutolinkFlag, NOTE_STYLE_PROPERTIES } from './noteStyles'

// The one cleaner of markup that comes from files, the clipboard or other people's pages. It goes by lists of what may
// stay: nothing in them runs, takes input, styles anything outside itself or fetches anything but a picture.

/** A note with its text markup, lists, tables, pictures and safe links, fit to be put into a page. */
export function cleanNoteHTML(html: string): string {
  return parseCleanNote(html).innerHTML
}

/** The same as the children of an element, which is still inert. */
export function parseCleanNote(html: string): Element {
  return parseClean(html, noteList)
}

/** The root of a drawing, fit to be put into a page; null when the markup has none. It refers to nothing outside. */
export function parseCleanSVG(markup: string): SVGSVGElement | null {
  return parseClean(markup, drawingList).querySelector('svg')
}

interface AllowList {
  readonly elements: readonly string[]
  readonly attributes: readonly string[]
  /** What stays of a "style" attribute. */
  readonly styleProperties: readonly string[]
  readonly allowsValue: (name: string, value: string) => boolean
}

const names = (text: string) => text.trim().split(/\s+/)

const noteList: AllowList = {
  elements: names(`
    div p br hr h1 h2 h3 h4 h5 h6 blockquote pre address section article aside header footer main nav figure figcaption
    span a b strong i em u ins s strike del sub sup small big mark code kbd samp tt var q cite abbr ${AutolinkFlag}
    ul ol li dl dt dd table caption thead tbody tfoot tr th td img`),
  attributes: names('href src alt width height start colspan rowspan dir style'),
  styleProperties: NOTE_STYLE_PROPERTIES,
  allowsValue: (name, value) =>
    name === 'href' ? safeLinkTarget(value) !== null : name !== 'src' || !leadsOutOfArchive(value),
}

const paintProperties = names(`
  fill fill-opacity fill-rule stroke stroke-width stroke-opacity stroke-linecap stroke-linejoin stroke-miterlimit
  stroke-dasharray stroke-dashoffset paint-order vector-effect opacity color stop-color stop-opacity flood-color
  flood-opacity clip-path clip-rule mask filter marker-start marker-mid marker-end overflow visibility font-family
  font-size font-style font-weight letter-spacing text-anchor text-decoration dominant-baseline`)

const drawingList: AllowList = {
  // The markup is read within a "div".
  elements: names(`
    svg g defs path rect circle ellipse line polyline polygon text tspan image linearGradient radialGradient stop pattern
    clipPath mask marker filter feBlend feColorMatrix feComposite feDropShadow feFlood feGaussianBlur feOffset div`),
  attributes: [
    ...paintProperties,
    ...names(`
      xmlns id style viewBox preserveAspectRatio transform width height x y dx dy x1 y1 x2 y2 cx cy r rx ry fx fy d points
      pathLength href offset gradientUnits gradientTransform spreadMethod patternUnits patternTransform clipPathUnits
      maskUnits markerUnits markerWidth markerHeight refX refY orient filterUnits color-interpolation-filters in in2
      result mode type values operator stdDeviation`),
  ],
  styleProperties: paintProperties,
  allowsValue: (name, value) => (name === 'href' ? /^(#|data:image\/)/.test(value) : !refersOutside.test(value)),
}

// Escapes can spell the name of any function.
const refersOutside = /\\|url\((?!\s*["']?#)|(image|image-set|src)\(/i

let purifier: ReturnType<typeof createPurifier> | null = null

function parseClean(markup: string, list: AllowList): Element {
  const container = parseInertHTML(markup)
  // None of these shows. But each template makes the purifier slower, and it takes a text with "<" beside a comment for
  // hidden markup.
  for (const element of container.querySelectorAll('template, selectedcontent')) element.remove()
  const comments = document.createNodeIterator(container, NodeFilter.SHOW_COMMENT)
  while (comments.nextNode()) (comments.referenceNode as Comment).remove()
  // Else browsers look for its direction anew for each child that the purifier takes out of it.
  for (const element of container.querySelectorAll('bdi')) element.dir = 'ltr'
  purifier ??= createPurifier(window)
  purifier.removeAllHooks()
  purifier.addHook('uponSanitizeAttribute', (_element, attribute) => {
    if (attribute.attrName === 'style') attribute.attrValue = allowedStyle(attribute.attrValue, list)
    const isEmptyStyle = attribute.attrName === 'style' && attribute.attrValue === ''
    if (isEmptyStyle || !list.allowsValue(attribute.attrName, attribute.attrValue)) attribute.keepAttr = false
  })
  const settings = {
    ALLOWED_TAGS: [...list.elements],
    ALLOWED_ATTR: [...list.attributes],
    ALLOW_ARIA_ATTR: false,
    ALLOW_DATA_ATTR: false,
    // Pictures in the archive and links to other apps have schemes of their own.
    ALLOW_UNKNOWN_PROTOCOLS: true,
    RETURN_DOM: true,
    IN_PLACE: true,
  } satisfies Config
  return purifier.sanitize(container, settings) as Element
}

function allowedStyle(declarations: string, list: AllowList): string {
  const { style } = inertDocument().createElement('span')
  style.cssText = declarations
  return list.styleProperties
    .flatMap(name => {
      const value = style.getPropertyValue(name)
      return value && list.allowsValue(name, value) ? [`${name}: ${value};`] : []
    })
    .join(' ')
}
