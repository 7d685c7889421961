import type { Observable } from 'rxjs'
import { map } from 'rxjs'
import type { CallbackPromise } from '../../toolkit/async/callbackPromise'
import { makeKeyedLoader } from '../../toolkit/async/loaders'
import { loadResourceAsDataURL } from '../../toolkit/bridge/rasterising'
import { prefixFernwing } from '../../toolkit/bridge/resources'
import { publisher } from '../../toolkit/streams/streams'
import { cssString } from '../../toolkit/svg/cssText'
import { type FontFaceParameters, toCSSFontFace } from '../../toolkit/svg/fontFaces'
import { type FontFace as FontRequest, matchingFontFor } from '../../toolkit/text/fonts'
import { isPageFontFamily, iterateFontsInfo } from './fontCatalogue'
import { getInformationIconFontFace, INFORMATION_ICON_FONT_FAMILY, setUpInfoIconFontFace } from './informationIconFont'

type FontDescription = FontRequest & { readonly style: string; readonly url: string }

export interface FontsOfFamily {
  readonly family: string
  readonly fonts: readonly Omit<FontDescription, 'url'>[]
}

export interface FontProvider {
  /** A style sheet that holds the fonts themselves, for exported pictures. Fails when a file cannot be fetched. */
  embedFonts(fonts: readonly FontRequest[]): Promise<string>
  readonly $allFonts: Observable<readonly FontsOfFamily[]>
  /** Changes what `$allFonts` tells, and nothing else. */
  setFonts(descriptions: readonly FontDescription[]): void
}

/** `pathOf` turns the path of a resource into the address that the page finds it at. */
export function makeBuiltinFontProvider(pathOf: (path: string) => string): FontProvider {
  const descriptions: FontDescription[] = []
  iterateFontsInfo((family, faces) => {
    for (const { style, weight, italic, src } of faces) {
      descriptions.push({ family, style, weight, italic, url: pathOf(src) })
    }
  })
  const $descriptions = publisher<readonly FontDescription[]>(descriptions)
  const descriptionsByFamily = byFamily(descriptions)

  async function embeddedFontOf(font: FontRequest): Promise<string | null> {
    if (font.family === INFORMATION_ICON_FONT_FAMILY) return getInformationIconFontFace()
    const face = matchingFontFor(font, descriptionsByFamily.get(font.family) ?? [])
    return face && toCSSFontFace(toFontFaceParameters({ ...face, url: await loadResourceAsDataURL(face.url) }))
  }

  return {
    async embedFonts(fonts) {
      const rules: string[] = []
      for (const font of fonts) {
        const rule = await embeddedFontOf(font)
        if (rule !== null) rules.push(rule)
      }
      return rules.join('\r\n')
    },

    $allFonts: $descriptions.pipe(map(groupedByFamily)),
    setFonts: changed => $descriptions.next(changed),
  }
}

export function toFontFaceParameters({ family, weight, italic, url }: FontDescription): FontFaceParameters {
  return { family, weight: String(weight), style: italic ? 'italic' : 'normal', source: `url("${url}")` }
}

function groupedByFamily(descriptions: readonly FontDescription[]): readonly FontsOfFamily[] {
  return Array.from(byFamily(descriptions), ([family, faces]) => ({
    family,
    fonts: faces.map(({ style, weight, italic }) => ({ family, style, weight, italic })),
  }))
}

/** Families in the order in which they first appear. */
function byFamily(descriptions: readonly FontDescription[]): ReadonlyMap<string, readonly FontDescription[]> {
  const families = new Map<string, FontDescription[]>()
  for (const face of descriptions) {
    const faces = families.get(face.family)
    if (faces) faces.push(face)
    else families.set(face.family, [face])
  }
  return families
}

let pageProvider: FontProvider | null = null

/** The fonts of the page, from the host's resources. */
export function pageFontProvider(): FontProvider {
  pageProvider ??= makeBuiltinFontProvider(path => {
    console.log('Loading font from assets:', path)
    return prefixFernwing(path)
  })
  return pageProvider
}

/**
 * Loads the face of the page that texts of this font are drawn in, for whoever measures them. It calls back also when
 * that fails: a text in a fallback font is better than no map.
 */
type PageFontLoader = (font: FontRequest) => CallbackPromise<null>

let pageLoader: PageFontLoader | null = null

/** All viewers share one loader, which answers at once for a face that is there already. */
export function makePirokFontLoader(): PageFontLoader {
  setUpInfoIconFontFace()
  pageLoader ??= makeKeyedLoader(
    ({ family, weight, italic }) =>
      done => {
        const finish = () => done(null)
        if (!isPageFontFamily(family)) finish()
        else
          document.fonts
            .load(`${italic ? 'italic' : 'normal'} ${weight} 16px ${cssString(family)}`)
            .then(finish, finish)
      },
    ({ family, weight, italic }) => `${family}::${weight}::${italic}`,
  )
  return pageLoader
}

/**
 * Starts to load what most maps are written in. Maps that are opened later needn't be laid out once more when it
 * arrives.
 */
export function preloadDefaultFonts(): void {
  const load = makePirokFontLoader()
  for (const weight of [400, 500, 700]) load({ family: 'Lumenhand', weight, italic: false })(() => {})
}
