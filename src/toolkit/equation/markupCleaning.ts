import type { LiteElement } from '@mathjax/src/js/adaptors/lite/Element.js'
import type { LiteAdaptor } from '@mathjax/src/js/adaptors/liteAdaptor.js'
import { safeLinkTarget } from '../svg/safeLink'

/**
 * Takes out of typeset markup what a formula from a file could do harm with: link targets that run or carry content,
 * styles that fetch something, ids that stand for elements of the page. The markup is also put into pages as it is.
 */
export function removeHarmfulMarkup(adaptor: LiteAdaptor, element: LiteElement): void {
  const isLink = adaptor.kind(element) === 'a'
  for (const { name, value } of adaptor.allAttributes(element)) {
    const text = String(value)
    if (isHref(name)) {
      const isAllowed = isLink ? safeLinkTarget(text) !== null : text.startsWith('#')
      if (!isAllowed) adaptor.removeAttribute(element, name)
    } else if (name === 'style') {
      adaptor.setAttribute(element, name, withoutFetchingDeclarations(text))
    } else if (!isHarmlessAttribute(name, text)) {
      adaptor.removeAttribute(element, name)
    }
  }
  if (isLink) {
    // A link followed in place would give the other site the view that talks to the host.
    adaptor.setAttribute(element, 'target', '_blank')
    adaptor.setAttribute(element, 'rel', 'noopener')
  }
  for (const child of [...adaptor.childNodes(element)]) {
    if (tooltipElements.has(adaptor.kind(child))) adaptor.remove(child)
    else if ('attributes' in child) removeHarmfulMarkup(adaptor, child)
  }
}

// Images show no tooltips, and the library writes the text of a title unescaped: it could go on as markup.
const tooltipElements = new Set(['title', 'foreignObject'])

function isHref(name: string): boolean {
  return name === 'href' || name.endsWith(':href')
}

// Formulas also make up names, which may be none in XML: the whole image would be unreadable.
const attributeName = /^(?!on)(?:xmlns:|xlink:)?[\w.-]+$/i
const idOfGlyph = /^MJX-/
// Every part quotes all that is in it: a deeply nested formula of a few thousand letters becomes megabytes.
const quoteOfSource = /^data-latex/

function isHarmlessAttribute(name: string, text: string): boolean {
  if (!attributeName.test(name) || (name === 'id' && !idOfGlyph.test(text))) return false
  if (quoteOfSource.test(name)) return false
  return name.startsWith('data-') || isHarmlessCSS(text)
}

function withoutFetchingDeclarations(style: string): string {
  return style.split(';').filter(isHarmlessCSS).join(';')
}

const harmlessFunctions = new Set(
  'calc,hsl,hsla,matrix,max,min,rgb,rgba,rotate,scale,skewX,skewY,translate'.split(',').concat(''),
)

// Several functions besides url() fetch, and escapes can spell any of them: what isn't known to be harmless goes.
function isHarmlessCSS(text: string): boolean {
  if (text.includes('\\')) return false
  return Array.from(text.matchAll(/([\w-]*)\(/g)).every(([, name = '']) => harmlessFunctions.has(name))
}
