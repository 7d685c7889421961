/*
 * Resolves the sheet's own style in two steps. The cascade brings together theme styles, the
 * user's attributes and defaults, and the computed style then turns its values into ones that can
 * be used directly. The cascade has to be in the sheet figure before a computed property is read.
 */
import { blendColors, rgbaToHex8 } from '../../toolkit/color/colorMath'
import { white } from '../../toolkit/color/rgba'
import { makeLazyPropertyRecord, type PropertyRules } from '../extensions/lazyPropertyRecord'
import type { RunContext } from '../figures/runContext'
import type { SheetComputedStyle, SheetStyleCascade, SheetStyleKey } from '../figures/sheetFigure'
import { resolveStyleCascade } from '../style/styleCascade'
import { hexColorValueOf } from '../style/styleValues'

/**
 * Serves twice: as the defaults of the cascade and as the last resort of the computed style.
 */
const DEFAULT_SHEET_STYLE: Readonly<Record<SheetStyleKey, string>> = {
  fillColor: '#ffffff',
  lineTapered: 'none',
  multiLineColors: 'none',
  colorList: '',
  cjkFontFamily: '',
}

export function computeSheetStyleCascade(context: RunContext): SheetStyleCascade {
  const { modelAttributes } = context.sheetFigure
  return resolveStyleCascade(
    {
      themeStyles: modelAttributes.themeStyles,
      userAttributes: modelAttributes,
      userClasses: modelAttributes.classes,
      defaultClasses: [modelAttributes.primaryClass],
      defaults: DEFAULT_SHEET_STYLE,
    },
    context,
    context.extensions.sheetExtensions?.styleCascade,
  )
}

export function computeSheetComputedStyle(context: RunContext): SheetComputedStyle {
  return makeLazyPropertyRecord(context, 'computedStyle', rules, context.extensions.sheetExtensions?.computedStyle)
}

const rules: PropertyRules<RunContext, 'computedStyle', SheetComputedStyle> = {
  fillColor: ({ sheetFigure }) => {
    const { value, defaultValue } = sheetFigure.styleCascade.fillColor
    // A value that is no color gives way to the default, and without a default to '#ffffff'.
    return hexColorValueOf(value) ?? defaultValue ?? DEFAULT_SHEET_STYLE.fillColor
  },
  // Builds on the computed fill color, not on the cascade's value. A missing app background counts
  // as white.
  blendedFillColor: ({ computedStyle, input }) =>
    rgbaToHex8(blendColors(computedStyle.fillColor, input.appBackgroundColor ?? white()) ?? white()),
  lineTapered: cascadeValueOf('lineTapered'),
  // An empty text becomes 'none' as well, which ?? would let through.
  multiLineColors: context => cascadeValueOf('multiLineColors')(context) || 'none',
  colorList: cascadeValueOf('colorList'),
  cjkFontFamily: cascadeValueOf('cjkFontFamily'),
}

function cascadeValueOf(key: SheetStyleKey): (context: RunContext) => string {
  return ({ sheetFigure }) => sheetFigure.styleCascade[key].value ?? DEFAULT_SHEET_STYLE[key]
}
