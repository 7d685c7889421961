import { LiteElement } from '@mathjax/src/js/adaptors/lite/Element.js'
import { type LiteAdaptor, liteAdaptor } from '@mathjax/src/js/adaptors/liteAdaptor.js'
import { RegisterHTMLHandler } from '@mathjax/src/js/handlers/html.js'
import { mathjax } from '@mathjax/src/js/mathjax.js'
import type { SvgFontData } from '@mathjax/src/js/output/svg/FontData.js'
import { SVG } from '@mathjax/src/js/output/svg.js'
import { toCSSColor } from '../svg/cssText'
import { withoutControlCharacters } from '../svg/xmlText'
import { removeHarmfulMarkup } from './markupCleaning'
import { adjustTeXInput, makeTeXInput } from './texPackages'
import { type EquationOptions, type EquationTypesetter, installTypesetter } from './typesetter'
import { limitWork } from './workLimit'

type FontClass = typeof SvgFontData
type FontExtension = Parameters<FontClass['addExtension']>[0]

let installed: { readonly fontClass: FontClass; readonly fontExtension: FontExtension | null } | null = null

/** Sets the page's typesetter up, once. Asking for it again is fine with the same fonts and an error with others. */
export function initEquationTypesetter(fontClass: FontClass, fontExtension: FontExtension | null = null): void {
  if (installed) {
    if (installed.fontClass === fontClass && installed.fontExtension === fontExtension) return
    throw new Error(
      'The equation typesetter was already set up with a different font configuration: ' +
        'every entry point must use the same font class and font extension.',
    )
  }
  installed = { fontClass, fontExtension }
  adjustTeXInput()
  limitWork()
  if (fontExtension) fontClass.addExtension(fontExtension)
  installTypesetter(makeTypesetter(fontClass))
}

function makeTypesetter(fontClass: FontClass): EquationTypesetter {
  const adaptor = liteAdaptor({ cjkCharWidth: 0.9, unknownCharWidth: 0.9 })
  // Tooltips and toggles listen to events on the page's elements. These here are markup only: nothing ever happens.
  Object.assign(LiteElement.prototype, { addEventListener: () => {} })
  RegisterHTMLHandler(adaptor)
  const output = new SVG<LiteElement, unknown, unknown>({ fontData: fontClass, fontCache: 'local' })
  // A new input for each formula: macros, colors and options that one defines must not change the next.
  const makeDocument = () => mathjax.document('', { InputJax: makeTeXInput(), OutputJax: output })
  const styleSheet = output.styleSheet(makeDocument())

  return {
    typeset: tex => makeDocument().convert(tex),
    finish: (node, options) => finish(adaptor, styleSheet, node, options),
  }
}

function finish(
  adaptor: LiteAdaptor,
  styleSheet: LiteElement,
  typesetNode: LiteElement,
  { baseFontSize, textColor, backgroundColor }: EquationOptions,
): string | null {
  const svg = adaptor.tags(typesetNode, 'svg', undefined, 1)[0]
  if (!svg || holdsError(adaptor, svg)) return null
  removeHarmfulMarkup(adaptor, svg)
  // A numbered equation wants the width of a line, which a picture doesn't have.
  if (adaptor.getAttribute(svg, 'width') === '100%')
    adaptor.setAttribute(svg, 'width', adaptor.getStyle(svg, 'min-width'))
  adaptor.append(svg, adaptor.clone(styleSheet))
  if (baseFontSize !== undefined) adaptor.setStyle(svg, 'font-size', `${baseFontSize}px`)
  if (textColor) adaptor.setStyle(svg, 'color', toCSSColor(textColor))
  if (backgroundColor) adaptor.setStyle(svg, 'background-color', toCSSColor(backgroundColor))
  return withoutControlCharacters(adaptor.serializeXML(svg))
}

function holdsError(adaptor: LiteAdaptor, svg: LiteElement): boolean {
  // The library's own search for elements takes time with the square of their number.
  const elements = [svg]
  for (const element of elements) {
    if (adaptor.getAttribute(element, 'data-mml-node') === 'merror') return true
    for (const child of adaptor.childNodes(element)) if ('attributes' in child) elements.push(child)
  }
  return false
}
