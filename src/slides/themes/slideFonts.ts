import { declaredFonts } from '../../themes/declaredFonts'
import type { FontFaceParameters } from '../../toolkit/svg/fontFaces'
import { fontFamiliesOf, type SlideTheme } from './slideTheme'

/** Families that rules call by another name than the one they are declared under. */
const DECLARED_NAMES: ReadonlyMap<string, string> = new Map([['LumenhandRounded', 'Lumenhand Rounded']])

/** Rules and notes ask for no other weights. */
const USED_WEIGHTS = [400, 700]

/** The faces among the host's resources that a theme's slides may be set in; its other families are the system's. */
export function slideFontFacesOf(theme: SlideTheme): FontFaceParameters[] {
  return fontFamiliesOf(theme).flatMap(family => {
    const declared = declaredFonts.find(font => font.family === (DECLARED_NAMES.get(family) ?? family))
    return (declared?.faces ?? [])
      .filter(({ weight }) => USED_WEIGHTS.includes(weight))
      .map(({ weight, italic, file }) => ({
        family,
        weight,
        style: italic ? 'italic' : 'normal',
        source: `url("/fernwing/fonts/files/${file}")`,
      }))
  })
}
