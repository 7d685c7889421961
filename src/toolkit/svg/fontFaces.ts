import type { CallbackPromise } from '../async/callbackPromise'
import { cssString } from './cssText'

/** The families of texts that the system draws in its own font. */
export const FONT_FALLBACK_FAMILIES: readonly string[] = ['Lumenhand', 'Helvetica', 'Arial', 'sans-serif']

export type FontFaceParameters = {
  readonly family: string
  readonly weight?: string | number
  readonly style?: string
  /** A CSS `src` value, such as a `url(…)` with a format. */
  readonly source: string
}

/** The `@font-face` rule of a face. */
export function toCSSFontFace({ family, weight, style, source }: FontFaceParameters): string {
  return [
    '@font-face {',
    `  font-family: ${cssString(family, "'")};`,
    `  font-weight: ${weight ?? 'normal'};`,
    `  font-style: ${style ?? 'normal'};`,
    `  src: ${source};`,
    '}',
  ].join('\n')
}

/** What the loader needs of the page's font set and of the faces that it makes. */
type LoadableFace<Face> = { load(): Promise<Face> }
type FaceSet<Face> = { add(face: Face): unknown }
type FaceConstructor<Face> = new (
  family: string,
  source: string,
  descriptors: { weight?: string; style?: string },
) => Face

/** Loads every face of a family into the font set and then calls back. */
export type FontLoader = (font: { readonly family: string }) => (done: () => void) => void

/**
 * A loader of font families. It calls back also when a face fails to load: layouts wait for the answer, and a text in
 * a fallback font is better than no map.
 */
export function makeFontLoader<Face extends LoadableFace<Face>>(
  fontSet: FaceSet<Face>,
  FontFaceConstructor: FaceConstructor<Face>,
  facesOf: (family: string) => CallbackPromise<readonly FontFaceParameters[]>,
): FontLoader {
  const loadFace = async ({ family, source, weight, style }: FontFaceParameters) => {
    try {
      const face = new FontFaceConstructor(family, source, {
        ...(weight !== undefined && { weight: String(weight) }),
        ...(style !== undefined && { style }),
      })
      fontSet.add(await face.load())
    } catch (error) {
      console.warn(`Failed to load a face of the font ${family}:`, error)
    }
  }
  return ({ family }) =>
    done =>
      facesOf(family)(faces => {
        if (faces.length === 0) done()
        else void Promise.all(faces.map(loadFace)).then(() => done())
      })
}
