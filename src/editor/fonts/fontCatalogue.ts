import { declaredFonts, type FontFaceFile, type FontFamily } from '../../themes/declaredFonts'
import { cssString } from '../../toolkit/svg/cssText'

export type CatalogueFace = Omit<FontFaceFile, 'file'> & {
  /** Relative to the folder of the host's resources. */
  readonly src: string
  readonly preview: string
  readonly format: 'truetype'
}

/** Whose files come with the app, so that exported pictures can hold them. */
const packagedFamilies = new Set([
  'Arvo',
  'Indie Flower',
  'Lobster Two',
  'Montserrat',
  'Lumenhand',
  'Lumenhand Hand',
  'Lumenhand Condense',
  'Kalam',
  'Lumenhand semi-serif',
  'Audiowide',
  'Modak',
  'Lumenhand Rounded',
  'Lumenhand Handwriting',
  'Lumenhand Serif Title',
  'Lumenhand Display',
  'Lumenhand Mono',
  'Lumenhand Slab',
])

/** What the buttons and task cards of topics are written in: two weights of the system's own font. */
const interfaceFont: FontFamily = {
  family: 'Lumenhand UI',
  faces: declaredFonts
    .filter(({ family }) => family === 'Lumenhand')
    .flatMap(({ faces }) => faces.filter(({ weight, italic }) => !italic && (weight === 400 || weight === 700))),
}

/** The fonts that exported pictures can hold, by family. */
export const fontsMetaData: ReadonlyMap<string, readonly CatalogueFace[]> = new Map(
  [...declaredFonts.filter(({ family }) => packagedFamilies.has(family)), interfaceFont].map(({ family, faces }) => [
    family,
    faces.map(catalogueFaceOf),
  ]),
)

function catalogueFaceOf({ style, weight, italic, file }: FontFaceFile): CatalogueFace {
  const baseName = file.replace(/\.[^.]*$/, '')
  return {
    style,
    weight,
    italic,
    src: `fonts/files/${file}`,
    preview: `fonts/previews/${baseName}.svg`,
    format: 'truetype',
  }
}

export function iterateFontsInfo(callback: (family: string, faces: readonly CatalogueFace[]) => void): void {
  fontsMetaData.forEach((faces, family) => {
    callback(family, faces)
  })
}

/** The families that texts of the page are drawn in where the host has their files. */
const pageFonts: readonly FontFamily[] = [...declaredFonts, interfaceFont]
const pageFamilies: ReadonlySet<string> = new Set(pageFonts.map(({ family }) => family))

/** Layouts wait for these families and for no others: texts are measured in the font that they are drawn in. */
export function isPageFontFamily(family: string): boolean {
  return pageFamilies.has(family)
}

/** The style sheet that lets texts of the page use the declared fonts. Browsers load a file when a text needs it. */
export function declaredFontFaceRules(): string {
  return pageFonts
    .flatMap(({ family, faces }) =>
      faces.map(
        ({ file, weight, italic }) =>
          `@font-face { font-family: ${cssString(family)}; ` +
          `src: url(/fernwing/fonts/files/${file}) format("truetype"); ` +
          `font-weight: ${weight}; font-style: ${italic ? 'italic' : 'normal'}; }`,
      ),
    )
    .join('\n')
}

/** To be called once, when the page starts. */
export function declarePageFonts(document: Document): void {
  const style = document.createElement('style')
  style.textContent = declaredFontFaceRules()
  document.head.append(style)
}
