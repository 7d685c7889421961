import type { StringTranslator } from '../async/translator'
import { makePreviewSVG } from '../svg/svgLayer'
import { makeSyncTextMeasurerForSVG } from '../svg/textMeasurer'
import { makeEquationFallbackPlaceholderView } from './placeholder'

const fontSize = 20

/** The markup of a standalone SVG that says "Invalid Equation" in the translator's language. */
export function makeFallbackSVG(translate: StringTranslator): string {
  const measureText = makeSyncTextMeasurerForSVG(document.body)
  const view = makeEquationFallbackPlaceholderView('equation-fallback', fontSize, translate, measureText)
  return new XMLSerializer().serializeToString(makePreviewSVG(view, document))
}
