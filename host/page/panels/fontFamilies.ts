import { declaredFonts } from '../../../src/themes/declaredFonts'

/** The resources have no files for these. */
const missingFonts: readonly string[] = [
  'Droid Serif',
  'Nunito',
  'Nunito Sans',
  'Open Sans',
  'Poiret One',
  'Raleway',
  'Raleway Dots',
  'Roboto',
  'Roboto Condensed',
  'Roboto Slab',
  '全瀨體',
  'SF-Pro',
  'XiaolaiSC',
  'Lumenhand Pixel',
]

/** The page leaves it to the app which fonts there are. None of these has East Asian characters. */
export const fontFamilies = declaredFonts.map(({ family }) => family).filter(family => !missingFonts.includes(family))
