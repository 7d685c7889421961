// The fonts that the page knows by name. Their files lie in the host's resources; a face whose file the host lacks falls
// back to the next family of the text.

export interface FontFaceFile {
  /** As shown to people, such as "Bold Italic". */
  readonly style: string
  /** 100 to 900. */
  readonly weight: number
  readonly italic: boolean
  /** The name of the file, without its folder. */
  readonly file: string
}

/**
 * One family with its faces in the order in which the styles were given.
 */
export interface FontFamily {
  readonly family: string
  readonly faces: readonly FontFaceFile[]
}

/**
 * The keys are both the style names and, but for respelling, the endings of file names. Several
 * share a weight, such as Book and Light at 300, so a weight alone doesn't tell the faces of a
 * family apart. The pixel cuts get lighter as their number grows.
 */
const weights = {
  Thin: 100,
  ExtraLight: 200,
  Light: 300,
  Book: 300,
  Regular: 400,
  Medium: 500,
  Semibold: 600,
  DemiBold: 600,
  Bold: 700,
  ExtraBold: 800,
  Black: 900,
  Heavy: 900,
  '5pixel': 900,
  '7pixel': 600,
  '9pixel': 500,
  '11pixel': 300,
}
type Cut = keyof typeof weights
/**
 * "Italic" alone is the slanted Regular; some families write "Regular Italic" instead, and their
 * file names differ accordingly.
 */
type Style = Cut | 'Italic' | `${Cut} Italic`

interface FamilyOptions {
  /** The one file of the family, which doesn't follow the rule for file names. */
  readonly singleFile?: string
  /** How file names spell a part of a style name. */
  readonly spelling?: readonly [part: string, spelt: string]
  /** Styles whose files are OpenType fonts. */
  readonly openType?: readonly Style[]
}

/** File names are made of the prefix and the style: "Arvo-BoldItalic.ttf". */
function family(name: string, prefix: string, styles: readonly Style[], options: FamilyOptions = {}): FontFamily {
  // A spelling given by a family replaces the default one, so such a family would lose the change
  // from Semibold to SemiBold. Those that give one here use DemiBold instead.
  const { singleFile, spelling: [part, spelt] = ['Semibold', 'SemiBold'], openType = [] } = options
  const fileOf = (style: Style) => {
    // Only the first match is replaced, which is enough as a part occurs once in a style.
    // "Semibold Italic" becomes "SemiboldItalic", then "SemiBoldItalic".
    const suffix = style.replaceAll(' ', '').replace(part, spelt)
    // The style is compared as a whole and before respelling: listing "Bold" as OpenType would
    // leave "Bold Italic" a ttf.
    return `${prefix}-${suffix}.${openType.includes(style) ? 'otf' : 'ttf'}`
  }
  return {
    family: name,
    faces: styles.map(style => {
      // "Bold Italic" leaves "Bold", while "Italic" leaves the empty text, which counts as Regular
      // below and so gets 400.
      const cut = style.replace(/ ?Italic$/, '') as Cut | ''
      return {
        style,
        weight: weights[cut || 'Regular'],
        italic: style.includes('Italic'),
        file: singleFile ?? fileOf(style),
      }
    }),
  }
}

/**
 * For files that call the slanted Regular just "Italic": Regular and Bold give Regular, Italic,
 * Bold and Bold Italic, hence "Arvo-Italic.ttf".
 */
const withItalics = (cuts: readonly Cut[]): readonly Style[] =>
  cuts.flatMap((cut): readonly Style[] => [cut, cut === 'Regular' ? 'Italic' : `${cut} Italic`])

/**
 * Unlike withItalics, it keeps the cut in the name, so the file ends in "-RegularItalic.ttf".
 * Swapping the two helpers would ask for other files.
 */
const withNamedItalics = (cuts: readonly Cut[]): readonly Style[] =>
  cuts.flatMap((cut): readonly Style[] => [cut, `${cut} Italic`])

const fourStyles = withItalics(['Regular', 'Bold'])
const semiboldStyles = ['Semibold', 'Bold', 'ExtraBold'] as const
/**
 * Nine cuts, each with its italic, make 18 faces.
 */
const nineCuts = withItalics(['Thin', 'ExtraLight', 'Light', 'Regular', 'Medium', ...semiboldStyles, 'Black'])
const sevenCuts = withItalics(['ExtraLight', 'Light', 'Regular', ...semiboldStyles, 'Black'])
const lightCuts = ['Regular', 'Light', 'ExtraLight', 'Thin'] as const
const tenCuts: readonly Style[] = withNamedItalics([
  'Heavy',
  'ExtraBold',
  'Bold',
  'DemiBold',
  'Medium',
  'Regular',
  'Book',
  'Light',
  'ExtraLight',
  'Thin',
])
/**
 * Upright cuts only; a family that has italics too wraps them in withNamedItalics, which makes 16
 * faces.
 */
const eightCuts: readonly Cut[] = ['ExtraBold', 'Bold', 'DemiBold', 'Medium', ...lightCuts]
/**
 * Turns "ExtraBold Italic" into the ending "ExtraboldItalic"; plain "Bold" keeps its capital.
 */
const lowerCaseB = { spelling: ['ExtraBold', 'Extrabold'] } as const

/**
 * Where singleFile is given, the prefix is never used and may be empty. That file would go to all
 * faces of the family, so these families list a single style.
 */
export const declaredFonts: readonly FontFamily[] = [
  family('Arvo', 'Arvo', fourStyles),
  family('Droid Serif', 'DroidSerif', fourStyles),
  family('Indie Flower', '', ['Regular'], { singleFile: 'IndieFlower.ttf' }),
  family('Lobster Two', 'LobsterTwo', fourStyles),
  family('Montserrat', 'Montserrat', nineCuts),
  family('Nunito', 'Nunito', sevenCuts),
  family('Nunito Sans', 'NunitoSans', sevenCuts),
  family('Open Sans', 'OpenSans', withItalics(['Light', 'Regular', ...semiboldStyles])),
  family('Poiret One', 'PoiretOne', ['Regular']),
  family('Raleway', 'Raleway', nineCuts),
  family('Raleway Dots', 'RalewayDots', ['Regular']),
  family('Roboto', 'Roboto', withItalics(['Thin', 'Light', 'Regular', 'Medium', 'Bold', 'Black'])),
  family('Roboto Condensed', 'RobotoCondensed', withItalics(['Light', 'Regular', 'Bold'])),
  family('Roboto Slab', 'RobotoSlab', ['Thin', 'Light', 'Regular', 'Bold']),
  family('Lumenhand', 'Lumenhand', tenCuts, lowerCaseB),
  family('Lumenhand Hand', 'LumenhandHand', ['Bold', 'DemiBold', 'Medium', ...lightCuts]),
  family('Lumenhand Condense', 'LumenhandCondensed', tenCuts, lowerCaseB),
  family('Kalam', 'Kalam', ['Bold', 'Light', 'Regular']),
  family('全瀨體', '', ['Regular'], { singleFile: 'allseto.ttf' }),
  family('Lumenhand semi-serif', 'Lumenhandsemi-serif', eightCuts),
  family('TenorSans', 'TenorSans', ['Regular']),
  family('Audiowide', 'Audiowide', ['Regular', 'Bold'], { openType: ['Bold'] }),
  family('Modak', 'Modak', ['Regular', 'Bold'], { openType: ['Bold'] }),
  family('SF-Pro', '', ['Regular'], { singleFile: 'SF-Pro.ttf' }),
  family('XiaolaiSC', 'XiaolaiSC', ['Regular']),
  family('Lumenhand Rounded', 'LumenhandRounded', withNamedItalics(eightCuts)),
  family('Lumenhand Handwriting', 'LumenhandHandwriting', eightCuts),
  family(
    'Lumenhand Serif Title',
    'LumenhandSerifTitle',
    ['Heavy', 'ExtraBold', 'Bold', 'DemiBold', 'Medium', 'Regular'],
    lowerCaseB,
  ),
  family('Lumenhand Display', 'LumenhandDisplay', ['Heavy', ...eightCuts], lowerCaseB),
  family('Lumenhand Mono', 'LumenhandMono', withNamedItalics(['Bold', 'DemiBold', 'Medium', ...lightCuts]), {
    spelling: ['Italic', 'italic'],
  }),
  family('Lumenhand Pixel', 'LumenhandPixel', ['5pixel', '7pixel', '9pixel', '11pixel']),
  family(
    'Lumenhand Slab',
    'LumenhandSlab',
    ['Heavy', 'ExtraBold', 'Bold', 'DemiBold', 'Medium', 'Regular', 'Book', 'Light', 'ExtraLight', 'Thin'],
    lowerCaseB,
  ),
]
