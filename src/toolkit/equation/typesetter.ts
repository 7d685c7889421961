import type { LiteElement } from '@mathjax/src/js/adaptors/lite/Element.js'
import type { Rgba } from '../color/rgba'

export interface EquationOptions {
  /** In px. */
  readonly baseFontSize?: number
  readonly textColor?: Rgba
  readonly backgroundColor?: Rgba
}

/** The library behind the equations. It is large, so it comes in later and this file stays small. */
export interface EquationTypesetter {
  /** Throws for what it cannot read. Formulas know nothing of each other. */
  typeset(tex: string): LiteElement
  finish(typesetNode: LiteElement, options: EquationOptions): string | null
}

/** In characters. A longer one would keep the page busy for seconds. */
const LONGEST_FORMULA = 10_000

let typesetter: EquationTypesetter | null = null

export function isTypesetterReady(): boolean {
  return typesetter !== null
}

export function installTypesetter(installed: EquationTypesetter): void {
  typesetter = installed
}

/** Self-contained SVG markup of a TeX text; null for what cannot be typeset, and before the typesetter is loaded. */
export function makeEquationSVG(tex: string, options: EquationOptions = {}): string | null {
  if (!typesetter || tex.length > LONGEST_FORMULA) return null
  try {
    return typesetter.finish(typesetter.typeset(tex), options)
  } catch (error) {
    console.warn('Failed to typeset an equation:', error)
    return null
  }
}

export function finishEquationSvg(typesetNode: LiteElement, options: EquationOptions = {}): string | null {
  return typesetter?.finish(typesetNode, options) ?? null
}
